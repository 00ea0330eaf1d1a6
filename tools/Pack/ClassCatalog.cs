using System;
using System.Collections.Generic;
using System.Globalization;
using System.IO;
using System.Linq;
using System.Reflection;
using System.Reflection.Metadata;
using System.Reflection.PortableExecutable;

namespace Brimhold.Pack;

/// <summary>A class as its assembly describes it.</summary>
internal sealed class ClassInfo
{
    public required string Name { get; init; }

    /// <summary>With name space; nested classes follow the one around them after a dot.</summary>
    public required string FullName { get; init; }

    public required string? Base { get; init; }
    public required bool IsAbstract { get; init; }

    /// <summary>Marked as data, so that fields of this class are stored.</summary>
    public required bool IsRecord { get; init; }

    public required bool IsValueType { get; init; }

    public required bool IsEnum { get; init; }

    /// <summary>Their names. Those of an enumeration are its members.</summary>
    public required HashSet<string> Constants { get; init; }

    /// <summary>What the class states as its constant of that name: the number by which cutscenes know their clips and events.</summary>
    public required int? TypeId { get; init; }

    public Dictionary<string, ClassField> Fields { get; } = [];
}

/// <param name="IsMarked">The field is stored because it says so, whatever its class.</param>
/// <param name="NamesAsset">Its text is the name of an asset.</param>
/// <param name="NamesSound">Its text is the name of a sound event.</param>
internal sealed record ClassField(string Name, FieldType Type, bool IsStored, bool IsMarked, bool NamesAsset, bool NamesSound);

/// <summary>What the checks need to know of a type: its full name, and what a list or array holds.</summary>
internal sealed record FieldType(string Name, FieldType? Element = null)
{
    /// <summary>A type that depends on how a generic class is used; anything may stand there.</summary>
    public static readonly FieldType Unknown = new("?");
}

/// <summary>
/// The classes of the built program, read from the assemblies' metadata: none of their code runs here.
/// </summary>
internal sealed class ClassCatalog
{
    private const string Engine = "Brimhold.Engine";

    private readonly Dictionary<string, ClassInfo> byFullName = [];
    private readonly Dictionary<string, List<ClassInfo>> byAnyName = [];

    public static ClassCatalog Read(string folder)
    {
        var catalog = new ClassCatalog();
        foreach (var file in ListFiles(folder))
        {
            using var assembly = new PEReader(File.OpenRead(Path.Combine(folder, file)));
            catalog.Add(assembly.GetMetadataReader());
        }
        return catalog;
    }

    /// <summary>The engine's assembly and those that use it.</summary>
    public static IEnumerable<string> ListFiles(string folder) =>
        Directory.EnumerateFiles(folder, "*.dll").Where(UsesEngine).Select(f => Path.GetFileName(f)!).Order(StringComparer.Ordinal);

    public bool IsEmpty => byFullName.Count == 0;

    public IEnumerable<ClassInfo> All => byFullName.Values;

    /// <summary>By simple or full name. Several classes may share a simple one.</summary>
    public IReadOnlyList<ClassInfo> Named(string name) => byAnyName.GetValueOrDefault(name) ?? [];

    public ClassInfo? Find(string fullName) => byFullName.GetValueOrDefault(fullName);

    public bool Is(ClassInfo type, string wanted) => Chain(type).Any(t => t.FullName == wanted);

    /// <summary>Whether the class or one above it is marked as data.</summary>
    public bool IsRecord(ClassInfo type) => Chain(type).Any(t => t.IsRecord);

    /// <summary>The field of that name; one of a derived class hides those above it.</summary>
    public ClassField? FindField(ClassInfo type, string name) =>
        Chain(type).Select(t => t.Fields.GetValueOrDefault(name)).FirstOrDefault(f => f is not null);

    /// <summary>The names of all stored fields. Whether a component is enabled is written beside them.</summary>
    public IEnumerable<string> StoredFields(ClassInfo type) =>
        Chain(type).SelectMany(t => t.Fields.Values).Where(f => f.IsStored && f.Name != "isEnabled").Select(f => f.Name);

    /// <summary>The simple names of all classes that are the wanted one.</summary>
    public IEnumerable<string> NamesOf(string wanted) => byFullName.Values.Where(t => !t.IsAbstract && Is(t, wanted)).Select(t => t.Name);

    private IEnumerable<ClassInfo> Chain(ClassInfo type)
    {
        for (var at = type; at is not null; at = at.Base is null ? null : Find(at.Base))
            yield return at;
    }

    private static bool UsesEngine(string path)
    {
        try
        {
            using var assembly = new PEReader(File.OpenRead(path));
            if (!assembly.HasMetadata)
                return false;
            var reader = assembly.GetMetadataReader();
            return reader.IsAssembly && (reader.GetString(reader.GetAssemblyDefinition().Name) == Engine
                || reader.AssemblyReferences.Any(r => reader.GetString(reader.GetAssemblyReference(r).Name) == Engine));
        }
        catch (BadImageFormatException)
        {
            // A native library.
            return false;
        }
    }

    private void Add(MetadataReader reader)
    {
        var types = new TypeReader(reader);
        foreach (var handle in reader.TypeDefinitions)
        {
            var type = reader.GetTypeDefinition(handle);
            if ((type.Attributes & TypeAttributes.Interface) != 0)
                continue;
            var parent = type.BaseType.IsNil ? null : types.NameOf(type.BaseType);
            var isEnum = parent == "System.Enum";
            var fields = type.GetFields().Select(reader.GetFieldDefinition).ToArray();
            var info = new ClassInfo
            {
                Name = reader.GetString(type.Name),
                FullName = types.NameOf(handle),
                Base = parent,
                IsAbstract = (type.Attributes & TypeAttributes.Abstract) != 0,
                IsRecord = (type.Attributes & (TypeAttributes)0x2000) != 0 || fields.Any(f => types.Has(f.GetCustomAttributes(), "StoredAttribute")),
                IsValueType = parent is "System.ValueType" || isEnum,
                IsEnum = isEnum,
                Constants = [.. fields.Where(f => (f.Attributes & FieldAttributes.Literal) != 0).Select(f => reader.GetString(f.Name))],
                TypeId = fields.Where(f => (f.Attributes & FieldAttributes.Literal) != 0 && reader.GetString(f.Name) == nameof(ClassInfo.TypeId))
                    .Select(f => reader.GetConstant(f.GetDefaultValue()))
                    .Select(c => (int?)Convert.ToInt32(reader.GetBlobReader(c.Value).ReadConstant(c.TypeCode), CultureInfo.InvariantCulture))
                    .FirstOrDefault(),
            };
            foreach (var field in fields.Where(f => (f.Attributes & FieldAttributes.Static) == 0))
                AddField(info, reader, types, field);
            byFullName[info.FullName] = info;
            foreach (var name in NamesOf(info, reader.GetString(type.Namespace), types.OuterNamespace(type)))
            {
                if (!byAnyName.TryGetValue(name, out var known))
                    byAnyName.Add(name, known = []);
                known.Add(info);
            }
        }
    }

    private static IEnumerable<string> NamesOf(ClassInfo info, string ownNamespace, string outerNamespace)
    {
        var space = ownNamespace.Length > 0 ? ownNamespace : outerNamespace;
        var inside = space.Length > 0 ? info.FullName[(space.Length + 1)..] : info.FullName;
        return new[] { info.Name, inside, info.FullName }.Distinct();
    }

    private static void AddField(ClassInfo info, MetadataReader reader, TypeReader types, FieldDefinition field)
    {
        var name = reader.GetString(field.Name);
        var attributes = field.GetCustomAttributes();
        var marked = types.Has(attributes, "StoredAttribute");
        var open = (field.Attributes & FieldAttributes.FieldAccessMask) == FieldAttributes.Public
            && (field.Attributes & (FieldAttributes.InitOnly | (FieldAttributes)0x80)) == 0
            && !types.Has(attributes, "NotStoredAttribute");
        info.Fields[name] = new ClassField(
            name, field.DecodeSignature(types, null), marked || open, marked, types.Has(attributes, "NamesAssetAttribute"), types.Has(attributes, "NamesSoundAttribute"));
    }
}
