/*
 * Times the writing and then the reading of the same records through CSerialize and through the
 * standard binary writer and reader. The write comparison must come first, because it fills the
 * buffer and the stream that the read comparison goes through. All sides share one static record.
 */
using System.IO;
using System.Text;
using Brimhold.Framework.Serialize;

namespace Brimhold.Bench;

/// <summary>The binary archive against BinaryWriter and BinaryReader over a memory stream, with 100,000 mixed values.</summary>
public static class ArchiveBench
{
    /// <summary>
    /// Eight fields in each record make 8 * 12,500 = 100,000 values.
    /// </summary>
    private const int Records = 12_500;

    private struct Record
    {
        public int Number;
        public byte Tiny;
        public bool Flag;
        public short Small;
        public long Big;
        public float Real;
        public double Precise;
        public string Name;
    }

    /// <summary>
    /// Reading stores into this record too, so it gets back the values that were written. Name must
    /// not be null, as BinaryWriter refuses a null string.
    /// </summary>
    private static Record record = new() { Number = 70_000, Flag = true, Real = 1.5f, Name = "Pine forest (north)" };

    public static void Run()
    {
        var ar = new CSerialize(SerializeType.write);
        var stream = new MemoryStream();
        var writer = new BinaryWriter(stream, Encoding.UTF8);
        var reader = new BinaryReader(stream, Encoding.UTF8);
        Measure.Ratio("CSerialize, write", () =>
        {
            ar.ResetStream(SerializeType.write);
            for (var i = 0; i < Records; i++)
                Transfer(ar);
        }, () =>
        {
            // Going back to the start overwrites the last round's bytes, so the stream does not
            // grow from round to round.
            stream.Position = 0;
            for (var i = 0; i < Records; i++)
                Write(writer);
        }, rounds: 101);
        var bytes = ar.GetBuffer();
        var size = ar.GetBufferSize();
        Measure.Ratio("CSerialize, read", () =>
        {
            var reading = CSerialize.ReadStream(bytes, size);
            for (var i = 0; i < Records; i++)
                Transfer(reading);
        }, () =>
        {
            stream.Position = 0;
            for (var i = 0; i < Records; i++)
                Read(reader);
        }, rounds: 101);
    }

    /// <summary>
    /// One method serves both directions: the fields go by reference, and the mode of the archive
    /// decides whether they are read or filled.
    /// </summary>
    private static void Transfer(CSerialize ar)
    {
        ar.ReadWriteValue(ref record.Number);
        ar.ReadWriteValue(ref record.Tiny);
        ar.ReadWriteValue(ref record.Flag);
        ar.ReadWriteValue(ref record.Small);
        ar.ReadWriteValue(ref record.Big);
        ar.ReadWriteValue(ref record.Real);
        ar.ReadWriteValue(ref record.Precise);
        ar.ReadWriteValue(ref record.Name);
    }

    private static void Write(BinaryWriter writer)
    {
        writer.Write(record.Number);
        writer.Write(record.Tiny);
        writer.Write(record.Flag);
        writer.Write(record.Small);
        writer.Write(record.Big);
        writer.Write(record.Real);
        writer.Write(record.Precise);
        writer.Write(record.Name);
    }

    /// <summary>
    /// Nothing in the stream tells the fields apart, so order and widths must match Write exactly.
    /// </summary>
    private static void Read(BinaryReader reader)
    {
        record.Number = reader.ReadInt32();
        record.Tiny = reader.ReadByte();
        record.Flag = reader.ReadBoolean();
        record.Small = reader.ReadInt16();
        record.Big = reader.ReadInt64();
        record.Real = reader.ReadSingle();
        record.Precise = reader.ReadDouble();
        record.Name = reader.ReadString();
    }
}
