using System;
using System.Collections.Concurrent;
using System.Collections.Generic;
using System.Linq;
using System.Reflection;
using System.Runtime.CompilerServices;

namespace Brimhold.Engine;

/// <summary>What is stored of a type: worked out once, then read, copied and written without reflection.</summary>
internal sealed class StoredFields
{
    private const BindingFlags Any = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic;

    private static readonly ConcurrentDictionary<Type, StoredFields> content = new();
    private static readonly ConcurrentDictionary<Type, StoredFields> plainData = new();

    private readonly Dictionary<string, StoredField> byName = [];
    private readonly bool hasConstructor;

    private StoredFields(Type type, bool plainData)
    {
        Type = type;
        var found = Candidates(type)
            .Select(f => (Field: f, Kind: FieldKind.Of(f.FieldType, plainData || f.IsDefined(typeof(StoredAttribute)), plainData)))
            .Where(f => f.Kind is not null)
            .ToArray();
        var distances = FieldPlace.Distances(type, [.. found.Select(f => f.Field)]);
        All = [.. found.Select((f, i) => new StoredField(f.Field, distances[i], f.Kind!))];
        // A derived class may reuse the name of a private field above it; the derived one is meant then.
        foreach (var field in All)
            byName[field.Name] = field;
        hasConstructor = type.IsValueType || type.GetConstructor(Any, Type.EmptyTypes) is not null;
        EnabledFlag = All.FirstOrDefault(f => f.Name == "isEnabled" && f.Info.FieldType == typeof(bool));
    }

    public Type Type { get; }

    /// <summary>Those of base classes first, each class's own in the order of its text.</summary>
    public StoredField[] All { get; }

    /// <summary>The engine's own switch of behaviours, renderers and colliders, which files state beside the fields.</summary>
    public StoredField? EnabledFlag { get; }

    /// <summary>For components and data assets: public fields and marked private ones. Plain classes count when they are marked.</summary>
    public static StoredFields Of(Type type) => content.TryGetValue(type, out var known) ? known : content.GetOrAdd(type, t => new StoredFields(t, false));

    /// <summary>For the client's own data: nothing needs a mark but what must be left out.</summary>
    public static StoredFields OfPlainData(Type type) =>
        plainData.TryGetValue(type, out var known) ? known : plainData.GetOrAdd(type, t => new StoredFields(t, true));

    /// <summary>A new object, from the constructor without arguments when there is one, so that fields have their first values.</summary>
    public object Create() => hasConstructor ? Activator.CreateInstance(Type, nonPublic: true)! : RuntimeHelpers.GetUninitializedObject(Type);

    public StoredField? Find(string name) => byName.GetValueOrDefault(name);

    private static IEnumerable<FieldInfo> Candidates(Type type)
    {
        var chain = new Stack<Type>();
        for (var at = type; at is not null && !IsOfRuntime(at); at = at.BaseType)
            chain.Push(at);
        return chain.SelectMany(t => t
            .GetFields(Any | BindingFlags.DeclaredOnly)
            .OrderBy(f => f.MetadataToken)
            .Where(IsStored));
    }

    private static bool IsStored(FieldInfo field)
    {
        if (field.IsDefined(typeof(StoredAttribute)))
            return true;
        return field.IsPublic && !field.IsInitOnly && !field.IsDefined(typeof(NotStoredAttribute)) && !field.IsDefined(typeof(NonSerializedAttribute));
    }

    internal static bool IsOfRuntime(Type type) => type.Assembly == typeof(object).Assembly || type.Namespace is "System" || type.Namespace?.StartsWith("System.") == true;
}

internal sealed record StoredField(FieldInfo Info, nint Distance, FieldKind Kind)
{
    public string Name => Info.Name;
}
