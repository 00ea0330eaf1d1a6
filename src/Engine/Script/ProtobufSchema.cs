using System;
using System.Collections.Generic;
using System.Globalization;
using System.Linq;
using Google.Protobuf;
using Google.Protobuf.Reflection;
using FieldType = Google.Protobuf.Reflection.FieldDescriptorProto.Types.Type;
using Label = Google.Protobuf.Reflection.FieldDescriptorProto.Types.Label;

namespace Brimhold.Engine;

/// <summary>The message definitions that scripts have loaded.</summary>
internal sealed class ProtobufSchema
{
    private readonly Dictionary<string, Message> messages = [];
    private readonly Dictionary<string, Dictionary<string, int>> enumerations = [];

    public sealed class Message(string name, bool isMapEntry)
    {
        public string Name { get; } = name;
        public bool IsMapEntry { get; } = isMapEntry;
        /// <summary>In order of their numbers, as they are written.</summary>
        public Field[] Fields = [];
        public Dictionary<int, Field> ByNumber = [];
    }

    public sealed class Field
    {
        public required string Name;
        public required int NameNumber, Number;
        public required FieldType Type;
        public required bool IsRepeated, IsPacked;
        public Message? Message;
        public Dictionary<string, int>? Enumeration;
        /// <summary>What a script gets for an absent field: a number, bool or text; null for nothing.</summary>
        public object? Default;

        public bool IsMap => Message is { IsMapEntry: true };

        public WireFormat.WireType WireType => Type switch
        {
            FieldType.Double or FieldType.Fixed64 or FieldType.Sfixed64 => WireFormat.WireType.Fixed64,
            FieldType.Float or FieldType.Fixed32 or FieldType.Sfixed32 => WireFormat.WireType.Fixed32,
            FieldType.String or FieldType.Bytes or FieldType.Message => WireFormat.WireType.LengthDelimited,
            FieldType.Group => WireFormat.WireType.StartGroup,
            _ => WireFormat.WireType.Varint,
        };
    }

    /// <summary>Adds the files of a descriptor set. They may refer to messages that were loaded before.</summary>
    public void Load(ReadOnlySpan<byte> bytes)
    {
        var files = FileDescriptorSet.Parser.ParseFrom(bytes).File;
        var found = new List<(Message message, DescriptorProto source, bool isProto3)>();
        foreach (var file in files)
        {
            var scope = file.Package.Length > 0 ? $".{file.Package}." : ".";
            Name(scope, file.MessageType, file.EnumType, file.Syntax == "proto3", found);
        }
        foreach (var (message, source, isProto3) in found)
        {
            message.Fields = [.. source.Field.Select(f => Resolve(f, isProto3)).OrderBy(f => f.Number)];
            message.ByNumber = message.Fields.ToDictionary(f => f.Number);
        }
    }

    public Message Find(string name) =>
        messages.TryGetValue(name.StartsWith('.') ? name : "." + name, out var message)
            ? message
            : throw new LuaUsageException($"there is no message '{name}'");

    public int? Value(string enumeration, string name) =>
        enumerations.TryGetValue(enumeration.StartsWith('.') ? enumeration : "." + enumeration, out var values)
            ? values.TryGetValue(name, out var value) ? value : null
            : throw new LuaUsageException($"there is no enumeration '{enumeration}'");

    private void Name(string scope, IEnumerable<DescriptorProto> types, IEnumerable<EnumDescriptorProto> enums, bool isProto3,
        List<(Message, DescriptorProto, bool)> found)
    {
        foreach (var type in enums)
            enumerations[scope + type.Name] = type.Value.DistinctBy(v => v.Name).ToDictionary(v => v.Name, v => v.Number);
        foreach (var type in types)
        {
            var message = new Message((scope + type.Name)[1..], type.Options?.MapEntry == true);
            messages[scope + type.Name] = message;
            found.Add((message, type, isProto3));
            Name($"{scope}{type.Name}.", type.NestedType, type.EnumType, isProto3, found);
        }
    }

    private Field Resolve(FieldDescriptorProto source, bool isProto3)
    {
        var isRepeated = source.Label == Label.Repeated;
        var isNumber = source.Type is not (FieldType.String or FieldType.Bytes or FieldType.Message or FieldType.Group);
        var field = new Field
        {
            Name = source.Name,
            NameNumber = LuaHost.NameNumber(source.Name),
            Number = source.Number,
            Type = source.Type,
            IsRepeated = isRepeated,
            IsPacked = isRepeated && isNumber && (source.Options?.HasPacked == true ? source.Options.Packed : isProto3),
            Message = source.Type is FieldType.Message or FieldType.Group ? Find(source.TypeName) : null,
            Enumeration = source.Type == FieldType.Enum ? enumerations.GetValueOrDefault(source.TypeName) : null,
        };
        // Fields of which the sender may leave out the zero read as zero; those with a presence of their own as nothing.
        var isImplied = isProto3 && !source.Proto3Optional && !source.HasOneofIndex;
        if (!isRepeated && field.Message == null && (isImplied || source.HasDefaultValue))
            field.Default = DefaultOf(source, field);
        return field;
    }

    private static object DefaultOf(FieldDescriptorProto source, Field field)
    {
        var text = source.DefaultValue;
        return source.Type switch
        {
            FieldType.Bool => text == "true",
            FieldType.String or FieldType.Bytes => text,
            FieldType.Enum => text.Length == 0 ? 0L : field.Enumeration?.GetValueOrDefault(text) ?? 0L,
            FieldType.Float or FieldType.Double => text switch
            {
                "" => 0.0,
                "inf" => double.PositiveInfinity,
                "-inf" => double.NegativeInfinity,
                _ => double.Parse(text, CultureInfo.InvariantCulture),
            },
            FieldType.Uint64 or FieldType.Fixed64 when text.Length > 0 => unchecked((long)ulong.Parse(text, CultureInfo.InvariantCulture)),
            _ => text.Length == 0 ? 0L : long.Parse(text, CultureInfo.InvariantCulture),
        };
    }
}
