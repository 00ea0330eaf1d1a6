using System;
using System.Collections.Generic;
using System.Linq;
using System.Reflection;

namespace Brimhold.Engine;

/// <param name="Method">null for the empty constructor of a structure.</param>
/// <param name="Compiled">null for a generic method, which needs its types first.</param>
internal sealed record LuaOverload(MethodBase? Method, LuaMethod? Compiled)
{
    public ParameterInfo[] Parameters { get; } = Method?.GetParameters().Where(p => !p.IsOut).ToArray() ?? [];
}

/// <summary>Several methods of one name: each call goes to the one whose parameters fit the arguments best.</summary>
internal sealed class LuaOverloads
{
    private const int Impossible = 1000;

    private readonly LuaOverload[] plain;
    private readonly LuaOverload[] generic;
    private readonly Dictionary<(MethodBase, string), LuaMethod> closed = [];
    private readonly int first;

    private LuaOverloads(List<LuaOverload> choices, bool isMethod)
    {
        plain = [.. choices.Where(c => c.Compiled != null)];
        generic = [.. choices.Where(c => c.Compiled == null)];
        first = isMethod ? 2 : 1;
    }

    public static LuaMethod? Join(List<LuaOverload> choices, bool isMethod) => choices switch
    {
        [] => null,
        [{ Compiled: { } single }] => single,
        _ => new LuaMethod(new LuaOverloads(choices, isMethod).Invoke, -1, choices.Max(c => c.Compiled?.Results ?? 1)),
    };

    private int Invoke(LuaHost host, nint state)
    {
        var count = LuaApi.Top(state) - first + 1;
        LuaMethod? best = null;
        var lowest = Impossible;
        foreach (var choice in plain)
        {
            var cost = Cost(host, state, choice, first, count);
            if (cost < lowest)
                (best, lowest) = (choice.Compiled, cost);
        }
        return (best ?? FindGeneric(host, state, count) ?? throw NoneFits(state, count)).Invoke(host, state);
    }

    /// <summary>Takes the leading types off the stack and gives the method made for them.</summary>
    private LuaMethod? FindGeneric(LuaHost host, nint state, int count)
    {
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
        foreach (var _ in arguments)
            LuaApi.Remove(state, first);
        var key = (best.Method, string.Join(',', arguments.Select(t => t.AssemblyQualifiedName)));
        if (!closed.TryGetValue(key, out var method))
            closed.Add(key, method = LuaMembers.Compile(((MethodInfo)best.Method).MakeGenericMethod(arguments)));
        return method;
    }

    private static int Cost(LuaHost host, nint state, LuaOverload choice, int first, int count)
    {
        var parameters = choice.Parameters;
        var isOpen = parameters is [.., var last] && last.IsDefined(typeof(ParamArrayAttribute));
        if (count > parameters.Length && !isOpen)
            return Impossible;
        var cost = isOpen ? 20 : 0;
        for (var i = 0; i < parameters.Length && cost < Impossible; i++)
        {
            if (isOpen && i == parameters.Length - 1)
                break;
            cost += i < count
                ? Cost(host, state, first + i, parameters[i].ParameterType)
                : parameters[i].HasDefaultValue ? 1 : Impossible;
        }
        return cost;
    }

    /// <summary>0 for the type that a value has by itself, more for each step away from it.</summary>
    private static int Cost(LuaHost host, nint state, int index, Type type)
    {
        if (type.IsByRef)
            type = type.GetElementType()!;
        if (type == typeof(object))
            return 10;
        type = Nullable.GetUnderlyingType(type) ?? type;
        if (type.IsGenericParameter || type.ContainsGenericParameters)
            return 5;
        switch (LuaApi.Kind(state, index))
        {
            case LuaKind.Nil:
                return type.IsValueType ? Impossible : 0;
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
                var distance = 0;
                for (var current = value.GetType(); current != type && current != null; current = current.BaseType)
                    distance++;
                return Math.Min(distance, 9);
            default:
                return Impossible;
        }
    }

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

    private static int FloatCost(Type type) => type.IsEnum ? Impossible : Type.GetTypeCode(type) switch
    {
        TypeCode.Double => 0,
        TypeCode.Single => 1,
        TypeCode.Decimal => 2,
        _ => Impossible,
    };

    private LuaUsageException NoneFits(nint state, int count) =>
        new($"no variant takes ({string.Join(", ", Enumerable.Range(first, Math.Max(count, 0)).Select(i => LuaRead.KindName(state, i)))})");
}
