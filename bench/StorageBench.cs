using System;
using System.Buffers.Binary;
using System.IO;
using System.Text;
using Brimhold.Engine;

namespace Brimhold.Bench;

/// <summary>
/// What it costs to set a preference and save after each one. Beside it stands a file that is kept open and gets each value at its end,
/// behind the name's bytes: the least that a value costs that outlives the process.
/// </summary>
public static class StorageBench
{
    public static void Run()
    {
        var folder = Directory.CreateTempSubdirectory("brimhold-bench-").FullName;
        using (new EngineHost(new HostOptions { Graphics = false, DataFolder = folder }))
        using (var plain = File.OpenHandle(Path.Combine(folder, "plain"), FileMode.Create, FileAccess.Write))
        {
            var large = new string('x', 300_000);
            var record = new byte[large.Length + 100];
            var count = 0;
            var end = 0L;
            "small"u8.CopyTo(record);
            Preferences.SetString("large", large);
            Against("100 small values, with a large one among the preferences", 100, () => Preferences.SetInt("small", count++), () =>
            {
                BinaryPrimitives.WriteInt32LittleEndian(record.AsSpan(5), count++);
                Append(9);
            });
            Against("10 values of 300 kB", 10, () => Preferences.SetString("large", large + count++),
                () => Append(5 + Encoding.UTF8.GetBytes(large + count++, record.AsSpan(5))));

            void Append(int length)
            {
                RandomAccess.Write(plain, record.AsSpan(0, length), end);
                end += length;
            }
        }
        Directory.Delete(folder, true);
    }

    private static void Against(string what, int times, Action set, Action append) => Measure.Ratio(what,
        () =>
        {
            for (var i = 0; i < times; i++)
            {
                set();
                Preferences.Save();
            }
        },
        () =>
        {
            for (var i = 0; i < times; i++)
                append();
        }, 51);
}
