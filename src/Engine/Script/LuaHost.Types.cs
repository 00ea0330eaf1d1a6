using System;
using System.Collections;
using System.Collections.Generic;
using System.Linq;
using System.Reflection;
using System.Runtime.InteropServices;
using Brimhold.Formats.Content;

namespace Brimhold.Engine;

/// <summary>A public type that scripts can neither name nor look into, or a single member that they don't see.</summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Struct | AttributeTargets.Interface |
    AttributeTargets.Method | AttributeTargets.Constructor | AttributeTargets.Property | AttributeTargets.Field)]
public sealed class HiddenFromScriptsAttribute : Attribute;

/// <summary>Which types scripts see, and how their members become functions of Lua.</summary>
public sealed unsafe partial class LuaHost
{
    private const int Method = 1, Property = 2, Constant = 3;

    /// <summary>What scripts may use of the runtime: values and collections, nothing that reaches the system.</summary>
    private static readonly Type[] runtimeTypes =
    [
        typeof(object), typeof(string), typeof(bool), typeof(char), typeof(byte), typeof(sbyte), typeof(short), typeof(ushort), typeof(int),
        typeof(uint), typeof(long), typeof(ulong), typeof(float), typeof(double), typeof(decimal), typeof(Math), typeof(Guid), typeof(Random),
        typeof(DateTime), typeof(DateTimeOffset), typeof(DateTimeKind), typeof(DayOfWeek), typeof(TimeSpan), typeof(Array), typeof(Exception),
        typeof(System.Text.StringBuilder), typeof(IDisposable), typeof(IEnumerable), typeof(ICollection), typeof(IList), typeof(IDictionary),
        typeof(List<>), typeof(Dictionary<,>), typeof(HashSet<>), typeof(Queue<>), typeof(Stack<>), typeof(KeyValuePair<,>),
        typeof(IEnumerable<>), typeof(ICollection<>), typeof(IList<>), typeof(IDictionary<,>), typeof(IReadOnlyCollection<>),
        typeof(IReadOnlyList<>), typeof(IReadOnlyDictionary<,>), typeof(Nullable<>),
    ];

    /// <summary>
    /// Under these addresses the metatable of a type's table, or of a structure's, holds the type's number. Names could be forged.
    /// </summary>
    private static readonly nint typeKey = Marshal.AllocHGlobal(1), recordKey = Marshal.AllocHGlobal(1);

    private readonly HashSet<Assembly> assemblies = [];
    private readonly HashSet<Type> singleTypes = [];
    private readonly Dictionary<string, Type> fullNames = [];
    private readonly Dictionary<string, List<Type>> simpleNames = [];
    private List<string>? visibleNames;
    private readonly List<Type> numbered = [];
    private readonly Dictionary<Type, int> numbers = [];
    private readonly Dictionary<Type, int> classes = [];
    private readonly Dictionary<Type, int> types = [];

    /// <summary>References of functions of the Lua side: those that make instances' behaviour, types and modules, and access to tables.</summary>
    internal int classFactory, typeFactory, moduleFactory, getReference, setReference, entriesReference;

    /// <summary>
    /// Asked about each object before a script calls a library with it or on it: one that contains itself would end the process by
    /// the library's recursion.
    /// </summary>
    public Func<object, bool>? IsSound { get; set; }

    /// <summary>Lets scripts use the public types of an assembly.</summary>
    public void AddAssembly(Assembly assembly)
    {
        if (assemblies.Add(assembly))
            AddNames(assembly.GetExportedTypes());
    }

    /// <summary>Lets scripts use single types of an assembly that is not for them as a whole.</summary>
    public void AddTypes(params IEnumerable<Type> more)
    {
        foreach (var type in more)
        {
            if (singleTypes.Add(type))
                AddNames([type]);
        }
    }

    private List<string> VisibleNames => visibleNames ??= [.. simpleNames.Where(n => n.Value.Exists(IsVisible)).Select(n => n.Key)];

    private void AddNames(IEnumerable<Type> added)
    {
        visibleNames = null;
        foreach (var type in added)
        {
            fullNames[type.FullName!.Split('`')[0].Replace('+', '.')] = type;
            if (type.IsNested)
                continue;
            var name = type.Name.Split('`')[0];
            if (!simpleNames.TryGetValue(name, out var sharing))
                simpleNames.Add(name, sharing = []);
            sharing.Add(type);
        }
    }

    internal bool IsVisible(Type type)
    {
        if (type.IsArray)
            return IsVisible(type.GetElementType()!);
        if (type.IsConstructedGenericType)
            return IsVisible(type.GetGenericTypeDefinition());
        return type.IsVisible && !type.IsDefined(typeof(HiddenFromScriptsAttribute), true) &&
            (assemblies.Contains(type.Assembly) || singleTypes.Contains(type) || typeof(Delegate).IsAssignableFrom(type));
    }

    private int FindType(LuaHost host, nint state)
    {
        PushType(state, FindType(LuaRead.String(state, 1)));
        return 1;
    }

    private Type FindType(string name)
    {
        if (fullNames.TryGetValue(name, out var type) && IsVisible(type))
            return type;
        var found = simpleNames.GetValueOrDefault(name, []).Where(IsVisible).ToList();
        // The client's own types go before those of the runtime.
        if (found.Count > 1)
            found.RemoveAll(singleTypes.Contains);
        return found switch
        {
            [] => throw new LuaUsageException($"there is no type '{name}'{NearNames.After(name, VisibleNames, onlyAlike: true)}"),
            [var single] => single,
            _ => throw new LuaUsageException($"several types are called '{name}': {string.Join(", ", found.Select(t => t.FullName))}"),
        };
    }

    internal int NumberOf(Type type)
    {
        if (!numbers.TryGetValue(type, out var number))
        {
            numbers.Add(type, number = numbered.Count);
            numbered.Add(type);
        }
        return number;
    }

    /// <summary>Pushes the metatable that all instances of a type share.</summary>
    internal void PushClass(nint state, Type type)
    {
        if (classes.TryGetValue(type, out var reference))
        {
            LuaApi.RawGet(state, LuaApi.Registry, reference);
            return;
        }
        using (var call = BeginCall())
        {
            LuaApi.RawGet(call.State, LuaApi.Registry, classFactory);
            LuaApi.PushInteger(call.State, NumberOf(type));
            PushString(call.State, type.Name);
            PushTraits(call.State, type);
            call.Run(3, 1);
            if (LuaRecord.Fits(type))
            {
                LuaApi.PushInteger(call.State, NumberOf(type));
                LuaApi.RawSetHidden(call.State, call.FirstResult, recordKey);
            }
            reference = Reference(call.State, call.FirstResult);
        }
        classes.Add(type, reference);
        LuaApi.RawGet(state, LuaApi.Registry, reference);
    }

    private void PushTraits(nint state, Type type)
    {
        LuaApi.NewTable(state, 0, 8);
        if (!LuaRecord.Fits(type))
            Set("finalize", () => PushFunction(state, "collect", Finalize));
        if (LuaItems.Getter(type) != null)
            Set("items", () => LuaApi.PushBoolean(state, 1));
        if (LuaItems.TakesTexts(type))
            Set("named", () => LuaApi.PushBoolean(state, 1));
        if (typeof(ICollection).IsAssignableFrom(type) || LuaItems.Counter(type) != null)
            Set("count", () => PushFunction(state, "#", LuaItems.Count));
        if (typeof(IEnumerable).IsAssignableFrom(type))
            Set("iterable", () => LuaApi.PushBoolean(state, 1));
        if (typeof(Delegate).IsAssignableFrom(type))
            Set("callable", () => LuaApi.PushBoolean(state, 1));
        if (type.IsValueType)
            Set("equality", () => LuaApi.PushBoolean(state, 1));
        foreach (var method in type.GetMethods(BindingFlags.Public | BindingFlags.Static))
        {
            if (method.IsSpecialName && method.Name.StartsWith("op_", StringComparison.Ordinal) && IsVisible(type))
                Set(method.Name, () => LuaApi.PushBoolean(state, 1));
        }
        if (LuaRecord.IsVector(type))
        {
            Set("vector", () =>
            {
                var fields = LuaRecord.Fields(type);
                LuaApi.NewTable(state, fields.Length, 0);
                for (var i = 0; i < fields.Length; i++)
                {
                    PushString(state, fields[i].Name);
                    LuaApi.RawSet(state, -2, i + 1);
                }
            });
        }

        void Set(string name, Action push)
        {
            PushString(state, name);
            push();
            LuaApi.RawSet(state, -3);
        }
    }

    /// <summary>Pushes the table that stands for the type itself.</summary>
    internal void PushType(nint state, Type type)
    {
        if (!types.TryGetValue(type, out var reference))
        {
            using (var call = BeginCall())
            {
                LuaApi.RawGet(call.State, LuaApi.Registry, typeFactory);
                LuaApi.PushInteger(call.State, NumberOf(type));
                PushString(call.State, type.Name);
                if (LuaRecord.Fits(type))
                    PushClass(call.State, type);
                else
                    LuaApi.PushNil(call.State);
                call.Run(3, 1);
                LuaApi.GetMetaTable(call.State, call.FirstResult);
                LuaApi.PushInteger(call.State, NumberOf(type));
                LuaApi.RawSetHidden(call.State, -2, typeKey);
                reference = Reference(call.State, call.FirstResult);
            }
            types.Add(type, reference);
        }
        LuaApi.RawGet(state, LuaApi.Registry, reference);
    }

    /// <returns>The type that a table stands for, or null.</returns>
    internal Type? TypeAt(nint state, int index) => Numbered(state, index, typeKey);

    /// <returns>The structure that a table holds the fields of, or null.</returns>
    internal Type? RecordAt(nint state, int index) => Numbered(state, index, recordKey);

    private Type? Numbered(nint state, int index, nint key)
    {
        if (LuaApi.Kind(state, index) != LuaKind.Table || LuaApi.GetMetaTable(state, index) == 0)
            return null;
        var found = LuaApi.RawGetHidden(state, -1, key) == LuaKind.Number ? numbered[(int)LuaApi.ToInteger(state, -1, null)] : null;
        LuaApi.Pop(state, 2);
        return found;
    }

    /// <summary>
    /// Looks a member up, once for each type and name. Gives its kind, the functions that serve it, and a vector's class when the
    /// first of them gives the parts of one.
    /// </summary>
    private int Bind(LuaHost host, nint state)
    {
        var type = numbered[LuaRead.Int32(state, 1)];
        var name = LuaRead.String(state, 2);
        var isStatic = LuaRead.Boolean(state, 3);
        if (name == "[]")
            return PushAccessors(state, name, new LuaAccessors(LuaItems.Getter(type), LuaItems.Setter(type)));
        var member = LuaMembers.Find(this, type, name, isStatic);
        switch (member)
        {
            case null:
                LuaApi.PushInteger(state, 0);
                return 1;
            case LuaMethod method:
                LuaApi.PushInteger(state, Method);
                PushFunction(state, name, method.Invoke, !isStatic);
                LuaApi.PushNil(state);
                return 3 + PushVector(state, method.Vector);
            case LuaAccessors accessors:
                return PushAccessors(state, name, accessors);
            default:
                LuaApi.PushInteger(state, Constant);
                PushAny(state, member is LuaConstant constant ? constant.Value : member);
                return 2;
        }
    }

    /// <summary>The end of the message for whoever has misspelt a member.</summary>
    private int NearMembers(LuaHost host, nint state)
    {
        var members = LuaMembers.NamesOf(this, numbered[LuaRead.Int32(state, 1)], LuaRead.Boolean(state, 3));
        PushString(state, NearNames.After(LuaRead.String(state, 2), members, onlyAlike: true));
        return 1;
    }

    private int PushAccessors(nint state, string name, LuaAccessors accessors)
    {
        LuaApi.PushInteger(state, Property);
        foreach (var accessor in (ReadOnlySpan<LuaInvoker?>)[accessors.Get, accessors.Set])
        {
            if (accessor == null)
                LuaApi.PushNil(state);
            else
                PushFunction(state, name, accessor, true);
        }
        return 3 + PushVector(state, accessors.Vector);
    }

    private int PushVector(nint state, Type? type)
    {
        if (type == null)
            return 0;
        PushClass(state, type);
        return 1;
    }

    private static int Iterate(LuaHost host, nint state)
    {
        host.PushObject(state, LuaItems.Walk.Over((IEnumerable)host.ObjectAt(state, 1)!));
        return 1;
    }

    private static int Step(LuaHost host, nint state) => ((LuaItems.Walk)host.ObjectAt(state, 1)!).Step(host, state);
}
