using System;
using System.Collections.Concurrent;
using System.Reflection;

namespace Brimhold.Engine;

/// <summary>Finds the member that a call across the bridge means and converts what passes.</summary>
internal static class JavaCalls
{
    private const BindingFlags OfObject = BindingFlags.Public | BindingFlags.Instance;
    private const BindingFlags OfClass = BindingFlags.Public | BindingFlags.Static | BindingFlags.FlattenHierarchy;

    // From narrow to wide: a number passes where its own type or a wider one is wanted.
    private static readonly Type[] widening = [typeof(byte), typeof(short), typeof(int), typeof(long), typeof(float), typeof(double)];

    /// <summary>What was called once is called again, and finding it takes longer than most calls.</summary>
    private static readonly ConcurrentDictionary<(Type Type, string Name, BindingFlags Kind), Overload[]> methods = new();

    private readonly record struct Overload(MethodBase Method, Type[] Parameters);

    public static object Create(Type type, object?[] arguments)
    {
        if (Pick(Overloads(type.GetConstructors()), arguments) is not var (constructor, converted))
            throw Missing("constructor", type, "<init>", arguments);
        return ((ConstructorInfo)constructor).Invoke(BindingFlags.DoNotWrapExceptions, null, converted, null);
    }

    /// <param name="target">null calls a static method</param>
    public static object? Call(Type type, object? target, string name, object?[] arguments)
    {
        var candidates = methods.GetOrAdd((type, name, target == null ? OfClass : OfObject),
            static key => Overloads(key.Type.GetMember(key.Name, MemberTypes.Method, key.Kind)));
        if (Pick(candidates, arguments) is var (method, converted))
            return ((MethodInfo)method).Invoke(target, BindingFlags.DoNotWrapExceptions, null, converted, null);
        if (arguments.Length > 0 || target == null)
            throw Missing("method", type, name, arguments);
        // What every Java object and every member of an enumeration has.
        return (name, target) switch
        {
            ("toString", _) => target.ToString() ?? "",
            ("name", Enum) => target.ToString(),
            ("ordinal", Enum) => Convert.ToInt32(target),
            _ => throw Missing("method", type, name, arguments),
        };
    }

    public static object? Get(Type type, object? target, string name) => Member(type, target, name) switch
    {
        FieldInfo field => field.GetValue(target),
        PropertyInfo property => property.GetValue(target, BindingFlags.DoNotWrapExceptions, null, null, null),
        _ => throw Missing("field", type, name, []),
    };

    public static void Set(Type type, object? target, string name, object? value)
    {
        var member = Member(type, target, name);
        var wanted = (member as FieldInfo)?.FieldType ?? (member as PropertyInfo)?.PropertyType;
        if (wanted == null || !TryConvert(value, wanted, out var converted, out _))
            throw Missing("field", type, name, [value]);
        if (member is FieldInfo field)
            field.SetValue(target, converted);
        else
            ((PropertyInfo)member!).SetValue(target, converted, BindingFlags.DoNotWrapExceptions, null, null, null);
    }

    public static T Result<T>(object? value, Type type, string member)
    {
        if (TryConvert(value, typeof(T), out var result, out _))
            return (T)result!;
        throw new JavaException($"{JavaClasses.NameOf(type)}.{member} gives {value?.GetType().Name ?? "null"}, not {typeof(T).Name}");
    }

    private static MemberInfo? Member(Type type, object? target, string name)
    {
        var found = type.GetMember(name, MemberTypes.Field | MemberTypes.Property, target == null ? OfClass : OfObject);
        return found.Length > 0 ? found[0] : null;
    }

    private static Overload[] Overloads(MemberInfo[] members) => Array.ConvertAll(members,
        member => new Overload((MethodBase)member, Array.ConvertAll(((MethodBase)member).GetParameters(), parameter => parameter.ParameterType)));

    /// <summary>The overload that takes these arguments with the fewest conversions.</summary>
    private static (MethodBase, object?[])? Pick(Overload[] candidates, object?[] arguments)
    {
        (MethodBase, object?[])? best = null;
        var bestCost = int.MaxValue;
        foreach ((var method, var parameters) in candidates)
        {
            if (parameters.Length != arguments.Length)
                continue;
            var converted = new object?[arguments.Length];
            int cost = 0, i = 0;
            for (; i < arguments.Length && TryConvert(arguments[i], parameters[i], out converted[i], out var one); i++)
                cost += one;
            if (i < arguments.Length || cost >= bestCost)
                continue;
            (best, bestCost) = ((method, converted), cost);
        }
        return best;
    }

    private static bool TryConvert(object? value, Type wanted, out object? result, out int cost)
    {
        cost = 0;
        result = value;
        if (value == null)
            return !wanted.IsValueType;
        if (wanted == typeof(JavaObject))
        {
            if (value is not JavaObject)
                result = new JavaObject(value);
            return true;
        }
        if (value is JavaObject handle)
            result = value = handle.Target;
        var given = value.GetType();
        if (given == wanted)
            return true;
        cost = wanted == typeof(object) ? widening.Length : 1;
        if (wanted.IsInstanceOfType(value))
            return true;
        int from = Array.IndexOf(widening, given), to = Array.IndexOf(widening, wanted);
        if (from >= 0 && from < to)
        {
            cost = to - from;
            result = Convert.ChangeType(value, wanted);
            return true;
        }
        if (value is not Array source || wanted.GetElementType() is not { } element)
            return false;
        var copy = Array.CreateInstance(element, source.Length);
        for (var i = 0; i < source.Length; i++)
        {
            if (!TryConvert(source.GetValue(i), element, out var item, out _))
                return false;
            copy.SetValue(item, i);
        }
        result = copy;
        return true;
    }

    private static JavaException Missing(string kind, Type type, string name, object?[] arguments) =>
        new($"{JavaClasses.NameOf(type)} has no {kind} {name}({string.Join(", ", Array.ConvertAll(arguments, a => a?.GetType().Name ?? "null"))})");
}
