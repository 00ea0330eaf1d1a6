using System;
using System.IO;
using Google.Protobuf;
using FieldType = Google.Protobuf.Reflection.FieldDescriptorProto.Types.Type;

namespace Brimhold.Engine;

/// <summary>
/// The scripts' module "pb": tables to messages and back, by definitions that the scripts load.
/// Enumerations are integers, also accepted by name; maps and repeated fields are tables.
/// </summary>
internal sealed class ProtobufModule
{
    private const int MostNested = 100;

    private readonly ProtobufSchema schema = new();

    public static void Install(LuaHost host)
    {
        var module = new ProtobufModule();
        host.AddModule("pb", "return ...", ("load", module.Load), ("encode", module.Encode), ("decode", module.Decode), ("enum", module.Enumeration));
    }

    private int Load(LuaHost host, nint state)
    {
        schema.Load(LuaRead.Bytes(state, 1));
        LuaApi.PushBoolean(state, 1);
        return 1;
    }

    private int Enumeration(LuaHost host, nint state)
    {
        host.PushAny(state, schema.Value(LuaRead.String(state, 1), LuaRead.String(state, 2)));
        return 1;
    }

    private int Encode(LuaHost host, nint state)
    {
        var message = schema.Find(LuaRead.String(state, 1));
        if (LuaApi.Kind(state, 2) != LuaKind.Table)
            throw LuaRead.Mismatch(state, 2, "table");
        var bytes = Write(host, state, message, 2, 0);
        LuaHost.PushBytes(state, bytes.Span);
        return 1;
    }

    private static ByteString Write(LuaHost host, nint state, ProtobufSchema.Message message, int table, int depth)
    {
        if (depth > MostNested || LuaApi.Reserve(state, 10) == 0)
            throw new LuaUsageException($"{message.Name} is nested too deeply");
        using var stream = new MemoryStream();
        using (var output = new CodedOutputStream(stream, leaveOpen: true))
        {
            foreach (var field in message.Fields)
            {
                host.PushName(state, field.NameNumber);
                if (LuaApi.RawGet(state, table) != LuaKind.Nil)
                {
                    try
                    {
                        WriteField(host, state, output, field, LuaApi.Top(state), depth);
                    }
                    catch (LuaArgumentException e)
                    {
                        throw e.Within(table, field.Name);
                    }
                }
                LuaApi.Pop(state);
            }
        }
        return UnsafeByteOperations.UnsafeWrap(stream.GetBuffer().AsMemory(0, (int)stream.Length));
    }

    private static void WriteField(LuaHost host, nint state, CodedOutputStream output, ProtobufSchema.Field field, int value, int depth)
    {
        if (!field.IsRepeated)
        {
            WriteTagged(host, state, output, field, value, depth);
            return;
        }
        if (LuaApi.Kind(state, value) != LuaKind.Table)
            throw LuaRead.Mismatch(state, value, "table");
        if (field.IsMap)
        {
            using var map = new LuaTable(host, host.Reference(state, value));
            map.ForEach((s, key, item) =>
            {
                using var entry = new MemoryStream();
                using (var part = new CodedOutputStream(entry, leaveOpen: true))
                {
                    WriteTagged(host, s, part, field.Message!.ByNumber[1], key, depth);
                    WriteTagged(host, s, part, field.Message.ByNumber[2], item, depth);
                }
                output.WriteTag(field.Number, WireFormat.WireType.LengthDelimited);
                output.WriteBytes(ByteString.CopyFrom(entry.GetBuffer(), 0, (int)entry.Length));
            });
            return;
        }
        var count = (int)LuaApi.RawLength(state, value);
        if (field.IsPacked && count > 0)
        {
            using var items = new MemoryStream();
            using (var part = new CodedOutputStream(items, leaveOpen: true))
                ForEachItem(i => WriteValue(host, state, part, field, i, depth));
            output.WriteTag(field.Number, WireFormat.WireType.LengthDelimited);
            output.WriteBytes(ByteString.CopyFrom(items.GetBuffer(), 0, (int)items.Length));
            return;
        }
        ForEachItem(i => WriteTagged(host, state, output, field, i, depth));

        void ForEachItem(Action<int> write)
        {
            for (var i = 1; i <= count; i++)
            {
                LuaApi.RawGet(state, value, i);
                write(LuaApi.Top(state));
                LuaApi.Pop(state);
            }
        }
    }

    private static void WriteTagged(LuaHost host, nint state, CodedOutputStream output, ProtobufSchema.Field field, int value, int depth)
    {
        output.WriteTag(field.Number, field.WireType);
        WriteValue(host, state, output, field, value, depth);
    }

    private static void WriteValue(LuaHost host, nint state, CodedOutputStream output, ProtobufSchema.Field field, int value, int depth)
    {
        switch (field.Type)
        {
            case FieldType.Double: output.WriteDouble(LuaRead.Double(state, value)); break;
            case FieldType.Float: output.WriteFloat(LuaRead.Single(state, value)); break;
            case FieldType.Int64: output.WriteInt64(LuaRead.Int64(state, value)); break;
            case FieldType.Uint64: output.WriteUInt64(LuaRead.UInt64(state, value)); break;
            case FieldType.Int32: output.WriteInt32(LuaRead.Int32(state, value)); break;
            case FieldType.Uint32: output.WriteUInt32(LuaRead.UInt32(state, value)); break;
            case FieldType.Sint32: output.WriteSInt32(LuaRead.Int32(state, value)); break;
            case FieldType.Sint64: output.WriteSInt64(LuaRead.Int64(state, value)); break;
            case FieldType.Fixed32: output.WriteFixed32(LuaRead.UInt32(state, value)); break;
            case FieldType.Fixed64: output.WriteFixed64(LuaRead.UInt64(state, value)); break;
            case FieldType.Sfixed32: output.WriteSFixed32(LuaRead.Int32(state, value)); break;
            case FieldType.Sfixed64: output.WriteSFixed64(LuaRead.Int64(state, value)); break;
            case FieldType.Bool: output.WriteBool(LuaRead.Boolean(state, value)); break;
            case FieldType.Enum: output.WriteEnum(ReadEnumeration(state, value, field)); break;
            case FieldType.String or FieldType.Bytes: output.WriteBytes(ByteString.CopyFrom(LuaRead.Bytes(state, value))); break;
            case FieldType.Message when LuaApi.Kind(state, value) == LuaKind.Table:
                output.WriteBytes(Write(host, state, field.Message!, value, depth + 1));
                break;
            case FieldType.Message:
                throw LuaRead.Mismatch(state, value, "table");
            default:
                throw new LuaUsageException($"field '{field.Name}' has a kind that is no longer in use");
        }
    }

    private static int ReadEnumeration(nint state, int value, ProtobufSchema.Field field) =>
        LuaApi.Kind(state, value) != LuaKind.String ? LuaRead.Int32(state, value)
        : field.Enumeration?.TryGetValue(LuaRead.String(state, value), out var number) == true ? number
        : throw LuaRead.Mismatch(state, value, "name of the enumeration");

    private int Decode(LuaHost host, nint state)
    {
        var message = schema.Find(LuaRead.String(state, 1));
        var bytes = LuaRead.Bytes(state, 2).ToArray();
        using var input = new CodedInputStream(bytes);
        Read(host, state, message, input, bytes, bytes.Length, 0);
        return 1;
    }

    /// <summary>Leaves the message as a table on the stack.</summary>
    private static void Read(LuaHost host, nint state, ProtobufSchema.Message message, CodedInputStream input, byte[] bytes, int end, int depth)
    {
        if (depth > MostNested || LuaApi.Reserve(state, 10) == 0)
            throw new LuaUsageException($"{message.Name} is nested too deeply");
        LuaApi.NewTable(state, 0, message.Fields.Length);
        var table = LuaApi.Top(state);
        foreach (var field in message.Fields)
        {
            if (field.Default == null && !field.IsRepeated)
                continue;
            host.PushName(state, field.NameNumber);
            if (field.IsRepeated)
                LuaApi.NewTable(state, 0, 0);
            else
                host.PushAny(state, field.Default);
            LuaApi.RawSet(state, table);
        }
        // Received bodies come in longer arrays that are filled up with zeros, and no tag begins with one.
        while (input.Position < end && bytes[input.Position] != 0)
        {
            var tag = input.ReadTag();
            if (!message.ByNumber.TryGetValue((int)(tag >> 3), out var field))
            {
                input.SkipLastField();
                continue;
            }
            host.PushName(state, field.NameNumber);
            if (field.IsRepeated)
            {
                LuaApi.PushCopy(state, -1);
                LuaApi.RawGet(state, table);
                ReadItems(host, state, field, input, bytes, WireFormat.GetTagWireType(tag), depth);
                LuaApi.Pop(state, 2);
            }
            else
            {
                ReadValue(host, state, field, input, bytes, depth);
                LuaApi.RawSet(state, table);
            }
        }
        if (input.Position > end || depth > 0 && input.Position < end)
            throw new InvalidDataException($"{message.Name} is damaged");
    }

    /// <summary>Adds to the table on top of the stack.</summary>
    private static void ReadItems(LuaHost host, nint state, ProtobufSchema.Field field, CodedInputStream input, byte[] bytes, WireFormat.WireType wire, int depth)
    {
        var list = LuaApi.Top(state);
        if (field.IsMap)
        {
            ReadValue(host, state, field, input, bytes, depth);
            host.PushName(state, field.Message!.ByNumber[2].NameNumber);
            LuaApi.RawGet(state, -2);
            host.PushName(state, field.Message.ByNumber[1].NameNumber);
            LuaApi.RawGet(state, -3);
            LuaApi.Rotate(state, -2, 1);
            // A damaged entry may lack its key.
            if (LuaApi.Kind(state, -2) != LuaKind.Nil)
                LuaApi.RawSet(state, list);
            LuaApi.SetTop(state, list);
            return;
        }
        var next = (long)LuaApi.RawLength(state, list) + 1;
        var isPacked = wire == WireFormat.WireType.LengthDelimited && field.WireType != WireFormat.WireType.LengthDelimited;
        var end = isPacked ? input.ReadLength() + input.Position : 0;
        if (end > bytes.Length)
            throw new InvalidDataException($"{field.Name} is damaged");
        do
        {
            if (isPacked && input.Position >= end)
                return;
            ReadValue(host, state, field, input, bytes, depth);
            LuaApi.RawSet(state, list, next++);
        }
        while (isPacked);
    }

    private static void ReadValue(LuaHost host, nint state, ProtobufSchema.Field field, CodedInputStream input, byte[] bytes, int depth)
    {
        switch (field.Type)
        {
            case FieldType.Double: LuaApi.PushNumber(state, input.ReadDouble()); break;
            case FieldType.Float: LuaApi.PushNumber(state, input.ReadFloat()); break;
            case FieldType.Int64: LuaApi.PushInteger(state, input.ReadInt64()); break;
            case FieldType.Uint64: LuaApi.PushInteger(state, unchecked((long)input.ReadUInt64())); break;
            case FieldType.Int32: LuaApi.PushInteger(state, input.ReadInt32()); break;
            case FieldType.Uint32: LuaApi.PushInteger(state, input.ReadUInt32()); break;
            case FieldType.Sint32: LuaApi.PushInteger(state, input.ReadSInt32()); break;
            case FieldType.Sint64: LuaApi.PushInteger(state, input.ReadSInt64()); break;
            case FieldType.Fixed32: LuaApi.PushInteger(state, input.ReadFixed32()); break;
            case FieldType.Fixed64: LuaApi.PushInteger(state, unchecked((long)input.ReadFixed64())); break;
            case FieldType.Sfixed32: LuaApi.PushInteger(state, input.ReadSFixed32()); break;
            case FieldType.Sfixed64: LuaApi.PushInteger(state, input.ReadSFixed64()); break;
            case FieldType.Bool: LuaApi.PushBoolean(state, input.ReadBool() ? 1 : 0); break;
            case FieldType.Enum: LuaApi.PushInteger(state, input.ReadEnum()); break;
            case FieldType.String or FieldType.Bytes: LuaHost.PushBytes(state, input.ReadBytes().Span); break;
            case FieldType.Message:
                var end = input.ReadLength() + input.Position;
                if (end > bytes.Length)
                    throw new InvalidDataException($"{field.Name} is damaged");
                Read(host, state, field.Message!, input, bytes, (int)end, depth + 1);
                break;
            default:
                input.SkipLastField();
                LuaApi.PushNil(state);
                break;
        }
    }
}
