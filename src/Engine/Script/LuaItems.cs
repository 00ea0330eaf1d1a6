using System;
using System.Collections;
using System.Collections.Concurrent;
using System.Collections.Generic;
using System.Linq;
using System.Reflection;

namespace Brimhold.Engine;

/// <summary>Lists, arrays and dictionaries in the scripts' own notation: <c>list[0]</c>, <c>#list</c>, <c>pairs(list)</c>.</summary>
internal static class LuaItems
{
    /// <returns>null when the type has no items.</returns>
    public static LuaInvoker? Getter(Type type)
    {
        if (type.IsSZArray)
            return Make(nameof(GetElement), type.GetElementType()!);
        if (DictionaryOf(type) is { } pair)
            return Make(nameof(GetValue), pair);
        return Indexer(type, "get_Item");
    }

    public static LuaInvoker? Setter(Type type)
    {
        if (type.IsSZArray)
            return Make(nameof(SetElement), type.GetElementType()!);
        if (DictionaryOf(type) is { } pair)
            return Make(nameof(SetValue), pair);
        return Indexer(type, "set_Item");
    }

    /// <summary>Whether items are found by anything else than numbers.</summary>
    public static bool TakesTexts(Type type)
    {
        var keys = DictionaryOf(type) is { } pair ? [pair[0]] : type.GetMethods().Where(IsItemGetter).Select(m => m.GetParameters()[0].ParameterType);
        return keys.Any(key => key == typeof(char) || !key.IsPrimitive && !key.IsEnum);
    }

    private static bool IsItemGetter(MethodInfo method) => method.Name == "get_Item" && method.IsSpecialName;

    /// <returns>The property that tells how many items there are.</returns>
    public static PropertyInfo? Counter(Type type) =>
        typeof(IEnumerable).IsAssignableFrom(type) ? type.GetProperty("Count", typeof(int)) : null;

    public static int Count(LuaHost host, nint state)
    {
        var items = host.ObjectAt(state, 1)!;
        LuaApi.PushInteger(state, items is ICollection collection ? collection.Count : (int)Counter(items.GetType())!.GetValue(items)!);
        return 1;
    }

    private static LuaInvoker? Indexer(Type type, string accessor)
    {
        var choices = type.GetMethods().Where(m => m.Name == accessor && m.IsSpecialName)
            .Select(m => new LuaOverload(m)).ToList();
        return LuaOverloads.Join(choices, true)?.Invoke;
    }

    private static Type[]? DictionaryOf(Type type) =>
        type.GetInterfaces().FirstOrDefault(i => i.IsConstructedGenericType && i.GetGenericTypeDefinition() == typeof(IDictionary<,>))?.GetGenericArguments();

    private static LuaInvoker Make(string method, params Type[] arguments) =>
        typeof(LuaItems).GetMethod(method, BindingFlags.NonPublic | BindingFlags.Static)!.MakeGenericMethod(arguments).CreateDelegate<LuaInvoker>();

    private static int GetElement<T>(LuaHost host, nint state)
    {
        LuaConverter<T>.Push(host, state, ((T[])host.ObjectAt(state, 1)!)[LuaRead.Int32(state, 2)]);
        return 1;
    }

    private static int SetElement<T>(LuaHost host, nint state)
    {
        ((T[])host.ObjectAt(state, 1)!)[LuaRead.Int32(state, 2)] = LuaConverter<T>.Read(host, state, 3);
        return 0;
    }

    /// <summary>A missing key gives nil, as in a table.</summary>
    private static int GetValue<TKey, TValue>(LuaHost host, nint state) where TKey : notnull
    {
        if (!((IDictionary<TKey, TValue>)host.ObjectAt(state, 1)!).TryGetValue(LuaConverter<TKey>.Read(host, state, 2), out var value))
            return 0;
        LuaConverter<TValue>.Push(host, state, value);
        return 1;
    }

    /// <summary>Setting nil removes the key, as in a table.</summary>
    private static int SetValue<TKey, TValue>(LuaHost host, nint state) where TKey : notnull
    {
        var map = (IDictionary<TKey, TValue>)host.ObjectAt(state, 1)!;
        var key = LuaConverter<TKey>.Read(host, state, 2);
        if (LuaConverter.IsNothing(state, 3))
            map.Remove(key);
        else
            map[key] = LuaConverter<TValue>.Read(host, state, 3);
        return 0;
    }

    /// <summary>A loop of a script over a collection: each step gives place and item, or key and value.</summary>
    public abstract class Walk
    {
        private static readonly ConcurrentDictionary<Type, Func<IEnumerable, Walk>> kinds = [];

        public static Walk Over(IEnumerable items) => kinds.GetOrAdd(items.GetType(), Choose)(items);

        public abstract int Step(LuaHost host, nint state);

        private static Func<IEnumerable, Walk> Choose(Type type)
        {
            var kinds = type.GetInterfaces().Where(i => i.IsConstructedGenericType && i.GetGenericTypeDefinition() == typeof(IEnumerable<>))
                .Select(i => i.GetGenericArguments()[0]).ToList();
            if (kinds.Find(k => k.IsConstructedGenericType && k.GetGenericTypeDefinition() == typeof(KeyValuePair<,>)) is { } pair)
                return Make(nameof(OverPairs), pair.GetGenericArguments());
            if (typeof(IDictionary).IsAssignableFrom(type))
                return items => new Pairs<object, object?>(items.Cast<DictionaryEntry>().Select(e => KeyValuePair.Create(e.Key, e.Value)));
            return kinds.Count > 0 ? Make(nameof(OverItems), kinds[0]) : items => new Items<object?>(items.Cast<object?>());

            static Func<IEnumerable, Walk> Make(string method, params Type[] arguments) =>
                typeof(Walk).GetMethod(method, BindingFlags.NonPublic | BindingFlags.Static)!.MakeGenericMethod(arguments).CreateDelegate<Func<IEnumerable, Walk>>();
        }

        private static Walk OverPairs<TKey, TValue>(IEnumerable items) => new Pairs<TKey, TValue>((IEnumerable<KeyValuePair<TKey, TValue>>)items);

        private static Walk OverItems<T>(IEnumerable items) => new Items<T>((IEnumerable<T>)items);

        private sealed class Pairs<TKey, TValue>(IEnumerable<KeyValuePair<TKey, TValue>> pairs) : Walk
        {
            private readonly IEnumerator<KeyValuePair<TKey, TValue>> enumerator = pairs.GetEnumerator();

            public override int Step(LuaHost host, nint state)
            {
                if (!enumerator.MoveNext())
                    return End(enumerator);
                LuaConverter<TKey>.Push(host, state, enumerator.Current.Key);
                LuaConverter<TValue>.Push(host, state, enumerator.Current.Value);
                return 2;
            }
        }

        private sealed class Items<T>(IEnumerable<T> items) : Walk
        {
            private readonly IEnumerator<T> enumerator = items.GetEnumerator();
            private int index;

            public override int Step(LuaHost host, nint state)
            {
                if (!enumerator.MoveNext())
                    return End(enumerator);
                LuaApi.PushInteger(state, index++);
                LuaConverter<T>.Push(host, state, enumerator.Current);
                return 2;
            }
        }

        private static int End(IDisposable enumerator)
        {
            enumerator.Dispose();
            return 0;
        }
    }
}
