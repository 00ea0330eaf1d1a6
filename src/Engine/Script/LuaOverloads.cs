/*
 * Sends a Lua call to one of several C# methods that share a name. Join gives null for no choices,
 * a directly compiled method for a single plain one, and otherwise an Invoke that picks at run
 * time. Invoke sums up the arguments' shapes in one number and looks for an earlier choice under
 * it; failing that, it compares costs of the plain choices, then of the generic ones, and raises a
 * usage error when none fits. Shapes and costs must agree: arguments of equal shape have to cost
 * the same, or a remembered choice would be wrong for a later call. The caches have no locks, so
 * threads must not share an instance at the same time.
 */
using System;
using System.Collections.Generic;
using System.Linq;
using System.Reflection;

namespace Brimhold.Engine;

/// <summary>One of several methods of a name, with what a call needs to know to choose it.</summary>
internal sealed class LuaOverload
{
    private LuaMethod? compiled;

    public LuaOverload(MethodBase method)
    {
        Method = method;
        // Out parameters aren't given by the script, so they count for neither Types nor Needed.
        // For (string a, int b = 0, params object[] c), Types holds string and int, Needed is 1
        // and IsOpen is true.
        var parameters = method.GetParameters().Where(p => !p.IsOut).ToArray();
        IsOpen = parameters is [.., var last] && last.IsDefined(typeof(ParamArrayAttribute));
        if (IsOpen)
            parameters = parameters[..^1];
        Types = [.. parameters.Select(p => p.ParameterType.IsByRef ? p.ParameterType.GetElementType()! : p.ParameterType)];
        Needed = parameters.Count(p => !p.HasDefaultValue);
    }

    /// <summary>The empty constructor of a structure, which is no method.</summary>
    public LuaOverload(LuaMethod constructor)
    {
        // Method stays null here, so whatever reads Method has to allow for that; Compiled doesn't
        // reach it, as the field is already set.
        compiled = constructor;
        Types = [];
    }

    public MethodBase? Method { get; }

    /// <summary>A generic method needs its types first.</summary>
    public bool IsGeneric => Method is { IsGenericMethodDefinition: true };

    /// <summary>
    /// Compiled on first use, so a variant that no call picks costs nothing. A generic definition
    /// can't go this way: FindGeneric closes it with types first.
    /// </summary>
    public LuaMethod Compiled => compiled ??= LuaMembers.Compile(Method!, false);

    /// <summary>What each argument must become.</summary>
    public Type[] Types { get; }

    /// <summary>How many arguments can't be left out.</summary>
    public int Needed { get; }

    /// <summary>Whether an array takes any further arguments.</summary>
    public bool IsOpen { get; }

    /// <summary>What a call must give, such as "(type T, string name, [number size])".</summary>
    public override string ToString()
    {
        if (Method is null)
            return "()";
        var types = IsGeneric ? Method.GetGenericArguments().Select(t => $"type {t.Name}") : [];
        // Reads the method's own parameters rather than Types, so that names, defaults and a
        // closing params array show up in the text.
        var values = Method.GetParameters().Where(p => !p.IsOut).Select(p =>
        {
            var text = $"{NameOf(p.ParameterType.IsByRef ? p.ParameterType.GetElementType()! : p.ParameterType)} {p.Name}";
            return p.HasDefaultValue ? $"[{text}]" : text;
        });
        return $"({string.Join(", ", types.Concat(values))})";
    }

    /// <summary>
    /// Enums come first because GetTypeCode gives the code of their underlying type, which would
    /// make them integers. The codes from SByte to UInt64 are adjacent and cover the eight integer
    /// types.
    /// </summary>
    private static string NameOf(Type type) => Type.GetTypeCode(type) switch
    {
        _ when type.IsEnum || type == typeof(char) => type.Name,
        TypeCode.Boolean => "boolean",
        TypeCode.Single or TypeCode.Double or TypeCode.Decimal => "number",
        >= TypeCode.SByte and <= TypeCode.UInt64 => "integer",
        _ => LuaRead.NameOf(type),
    };
}

/// <summary>Several methods of one name: each call goes to the one whose parameters fit the arguments best.</summary>
internal sealed class LuaOverloads
{
    /// <summary>
    /// A parameter costs at most 10 and an open array 20 once, so the sum of a fitting choice stays
    /// far below Impossible.
    /// </summary>
    private const int Impossible = 1000, MostTold = 6;

    private readonly LuaOverload[] plain;
    private readonly LuaOverload[] generic;
    /// <summary>
    /// Closed generic methods by definition and type names, so that each combination is compiled
    /// once.
    /// </summary>
    private readonly Dictionary<(MethodBase, string), LuaMethod> closed = [];
    private readonly Dictionary<ulong, LuaMethod> chosen = [];
    /// <summary>
    /// The last remembered choice, tried before the dictionary. It starts at 0, a number Invoke
    /// excludes, so latest isn't read while it is null.
    /// </summary>
    private ulong latestShapes;
    private LuaMethod? latest;
    /// <summary>
    /// Stack index of the first argument that counts for the choice; a method's slot 1 is passed
    /// over.
    /// </summary>
    private readonly int first;

    private LuaOverloads(List<LuaOverload> choices, bool isMethod)
    {
        plain = [.. choices.Where(c => !c.IsGeneric)];
        generic = [.. choices.Where(c => c.IsGeneric)];
        first = isMethod ? 2 : 1;
    }

    public static LuaMethod? Join(List<LuaOverload> choices, bool isMethod) => choices switch
    {
        [] => null,
        [{ IsGeneric: false } single] => single.Method is { } method ? LuaMembers.Compile(method, true) : single.Compiled,
        _ => new LuaMethod(new LuaOverloads(choices, isMethod).Invoke),
    };

    private int Invoke(LuaHost host, nint state)
    {
        var count = LuaApi.Top(state) - first + 1;
        // Must come before FindGeneric, which takes types off the stack and so changes the shapes.
        var shapes = Shapes(host, state, count);
        if (shapes != 0 && shapes == latestShapes)
            return latest!.Invoke(host, state);
        if (shapes != 0 && chosen.TryGetValue(shapes, out var known))
        {
            (latestShapes, latest) = (shapes, known);
            return known.Invoke(host, state);
        }
        LuaOverload? best = null;
        var lowest = Impossible;
        foreach (var choice in plain)
        {
            var cost = Cost(host, state, choice, first, count);
            // Strictly less, so of equal costs the earlier choice in the list wins.
            if (cost < lowest)
                (best, lowest) = (choice, cost);
        }
        // Generic choices aren't remembered here: every type argument has the same shape 11, so
        // the number can't tell which types were given.
        if (best != null && shapes != 0)
            chosen.Add(shapes, best.Compiled);
        // Generic choices are tried when no plain one fits, whatever they would cost.
        return (best?.Compiled ?? FindGeneric(host, state, count) ?? throw NoneFits(state, count)).Invoke(host, state);
    }

    /// <returns>What a call with the arguments on the stack has gone to; null when that isn't known any more.</returns>
    public LuaInvoker? ChosenFor(LuaHost host, nint state) => chosen.GetValueOrDefault(Shapes(host, state, LuaApi.Top(state) - first + 1))?.Invoke;

    /// <summary>All that the choice depends on in one number; 0 when it doesn't fit.</summary>
    private ulong Shapes(LuaHost host, nint state, int count)
    {
        if (count > 5)
            return 0;
        // The leading 1 keeps the count in the number: no arguments give 1, a single nil gives
        // 0x1000. The integer 5 and the text "ab" give 0x1003, then 0x1003009. Five shapes of 12
        // bits and the 1 take 61 bits, a sixth would overflow.
        var shapes = 1ul;
        for (var i = 0; i < count; i++)
        {
            var shape = Shape(host, state, first + i);
            if (shape > 0xFFF)
                return 0;
            shapes = shapes << 12 | (uint)shape;
        }
        return shapes;
    }

    /// <summary>
    /// The integer ranges are those at which IntegerCost changes its answer, and one-byte strings
    /// stand apart because a char takes them. A new distinction in Cost needs its own shape here.
    /// Numbers from 16 on stand for types, so a type numbered above 4079 exceeds 12 bits and the
    /// call is chosen afresh.
    /// </summary>
    private static int Shape(LuaHost host, nint state, int index) => LuaApi.Kind(state, index) switch
    {
        LuaKind.Nil => 0,
        LuaKind.Boolean => 1,
        LuaKind.Number when LuaApi.IsInteger(state, index) == 0 => 2,
        LuaKind.Number => LuaRead.Int64(state, index) switch
        {
            >= 0 and <= 127 => 3,
            >= 0 and <= int.MaxValue => 4,
            >= 0 and <= uint.MaxValue => 5,
            >= int.MinValue and < 0 => 6,
            _ => 7,
        },
        LuaKind.String => LuaApi.RawLength(state, index) == 1 ? 8 : 9,
        LuaKind.Function => 10,
        LuaKind.Table => host.TypeAt(state, index) != null ? 11 : host.RecordAt(state, index) is { } record ? 16 + host.NumberOf(record) : 12,
        LuaKind.UserData when host.ObjectAt(state, index) is { } value => 16 + host.NumberOf(value.GetType()),
        _ => 13,
    };

    /// <summary>Takes the leading types off the stack and gives the method made for them.</summary>
    private LuaMethod? FindGeneric(LuaHost host, nint state, int count)
    {
        // Collects the whole leading run of types. A choice uses as many as it has type
        // parameters; the rest count as ordinary arguments.
        var types = new List<Type>();
        while (types.Count < count && host.TypeAt(state, first + types.Count) is { } type)
            types.Add(type);
        LuaOverload? best = null;
        var lowest = Impossible;
        foreach (var choice in generic)
        {
            var wanted = choice.Method!.GetGenericArguments().Length;
            var cost = wanted <= types.Count ? Cost(host, state, choice, first + wanted, count - wanted) : Impossible;
            if (cost < lowest)
                (best, lowest) = (choice, cost);
        }
        if (best == null)
            return null;
        var arguments = types.GetRange(0, best.Method!.GetGenericArguments().Length).ToArray();
        // Each removal moves the next type down to the same index. Afterwards the values start at
        // first, where the closed method expects them.
        foreach (var _ in arguments)
            LuaApi.Remove(state, first);
        var key = (best.Method, string.Join(',', arguments.Select(t => t.AssemblyQualifiedName)));
        if (!closed.TryGetValue(key, out var method))
            closed.Add(key, method = LuaMembers.Compile(((MethodInfo)best.Method).MakeGenericMethod(arguments), false));
        return method;
    }

    /// <summary>
    /// Adds up the cost of each given argument. Leaving out an optional parameter costs 1, so for
    /// one argument (int) beats (int, int = 0) by 0 to 1. Arguments that go into the open array
    /// aren't looked at.
    /// </summary>
    private static int Cost(LuaHost host, nint state, LuaOverload choice, int first, int count)
    {
        var types = choice.Types;
        if (count < choice.Needed || count > types.Length && !choice.IsOpen)
            return Impossible;
        // Of two that fit, the one without further parameters is meant.
        var cost = choice.IsOpen ? 20 : types.Length - Math.Min(count, types.Length);
        for (var i = 0; i < types.Length && i < count && cost < Impossible; i++)
            cost += Cost(host, state, first + i, types[i]);
        return cost;
    }

    /// <summary>0 for the type that a value has by itself, more for each step away from it.</summary>
    private static int Cost(LuaHost host, nint state, int index, Type type)
    {
        // Dearer than any other fitting type, so object is the last resort.
        if (type == typeof(object))
            return 10;
        // Nil fits int? but not int, so the wrapper is remembered in inner while the rest compares
        // the type within.
        var inner = type.IsValueType ? Nullable.GetUnderlyingType(type) : null;
        type = inner ?? type;
        if (type.IsGenericParameter || type.ContainsGenericParameters)
            return 5;
        switch (LuaApi.Kind(state, index))
        {
            case LuaKind.Nil:
                return type.IsValueType && inner == null ? Impossible : 0;
            case LuaKind.Boolean:
                return type == typeof(bool) ? 0 : Impossible;
            case LuaKind.Number:
                return LuaApi.IsInteger(state, index) != 0 ? IntegerCost(LuaRead.Int64(state, index), type) : FloatCost(type);
            case LuaKind.String:
                return type == typeof(string) ? 0 : type == typeof(byte[]) ? 1 : type == typeof(char) && LuaApi.RawLength(state, index) == 1 ? 2 : Impossible;
            case LuaKind.Function:
                return typeof(Delegate).IsAssignableFrom(type) ? 0 : type == typeof(LuaFunction) ? 1 : Impossible;
            case LuaKind.Table when host.TypeAt(state, index) != null:
                return type == typeof(Type) ? 0 : Impossible;
            case LuaKind.Table when host.RecordAt(state, index) is { } record:
                return type == record ? 0 : LuaRecord.Fits(type) ? 5 : Impossible;
            case LuaKind.Table:
                return type == typeof(LuaTable) ? 0 : LuaRecord.Fits(type) ? 2 : type.IsArray || type.IsConstructedGenericType ? 1 : Impossible;
            case LuaKind.UserData when host.ObjectAt(state, index) is { } value && type.IsInstanceOfType(value):
                // Counts steps up the base classes. An interface is met nowhere on that way, so it
                // costs the full length including object: 2 for a class directly below object. The
                // cap of 9 keeps it cheaper than object.
                var distance = 0;
                for (var current = value.GetType(); current != type && current != null; current = current.BaseType)
                    distance++;
                return Math.Min(distance, 9);
            default:
                return Impossible;
        }
    }

    /// <summary>
    /// Enums go first, as their type code is that of the underlying integer. For 3000000000 an int
    /// is impossible, a long costs 1 and a uint 2, so the long wins.
    /// </summary>
    private static int IntegerCost(long value, Type type) => type.IsEnum ? 4 : Type.GetTypeCode(type) switch
    {
        TypeCode.Int32 => value is >= int.MinValue and <= int.MaxValue ? 0 : Impossible,
        TypeCode.Int64 => 1,
        TypeCode.UInt32 => value is >= 0 and <= uint.MaxValue ? 2 : Impossible,
        TypeCode.UInt64 => 3,
        TypeCode.Int16 or TypeCode.UInt16 or TypeCode.Byte or TypeCode.SByte => value is >= 0 and <= 127 ? 5 : 6,
        TypeCode.Double => 7,
        TypeCode.Single => 8,
        TypeCode.Decimal => 9,
        _ => Impossible,
    };

    /// <summary>
    /// Integer parameters are ruled out even for a whole float such as 2.0, though LuaRead would
    /// convert it.
    /// </summary>
    private static int FloatCost(Type type) => type.IsEnum ? Impossible : Type.GetTypeCode(type) switch
    {
        TypeCode.Double => 0,
        TypeCode.Single => 1,
        TypeCode.Decimal => 2,
        _ => Impossible,
    };

    /// <summary>
    /// Returned rather than thrown, so that Invoke can throw it within its expression. With nine
    /// variants, six are listed, followed by "and 3 more".
    /// </summary>
    private LuaUsageException NoneFits(nint state, int count)
    {
        // An empty stack with first at 2 makes count -1, which Range would refuse.
        var given = string.Join(", ", Enumerable.Range(first, Math.Max(count, 0)).Select(i => LuaRead.KindName(state, i)));
        var all = plain.Concat(generic).Select(c => c.ToString()).ToList();
        var more = all.Count > MostTold ? $" and {all.Count - MostTold} more" : "";
        return new LuaUsageException($"no variant takes ({given}), only {string.Join(", ", all.Take(MostTold))}{more}");
    }
}
