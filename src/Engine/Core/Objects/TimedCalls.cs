using System;
using System.Collections.Generic;
using System.Reflection;

namespace Brimhold.Engine;

/// <summary>Calls that components want by a method's name at a later time. They end with their component, not when it is switched off.</summary>
internal static class TimedCalls
{
    private sealed record Call(Behaviour Owner, string Name, Action Method, float Every)
    {
        public bool IsCancelled { get; set; }
    }

    // Calls of one moment come in the order in which they were asked for.
    private static readonly PriorityQueue<Call, (double Due, int Order)> waiting = new();
    private static readonly Dictionary<(Type, string), MethodInfo?> methods = [];
    private static int order;

    /// <param name="every">Seconds between repeats; 0 calls once.</param>
    public static void Add(Behaviour owner, string name, float seconds, float every)
    {
        if (Find(owner.GetType(), name) is { } method)
            Wait(new Call(owner, name, method.CreateDelegate<Action>(owner), every), Time.GameTime + Math.Max(0, seconds));
    }

    /// <param name="name">null means all.</param>
    public static void Cancel(Behaviour owner, string? name)
    {
        foreach (var (call, _) in waiting.UnorderedItems)
        {
            if (ReferenceEquals(call.Owner, owner) && (name is null || call.Name == name))
                call.IsCancelled = true;
        }
    }

    public static bool Has(Behaviour owner, string name)
    {
        foreach (var (call, _) in waiting.UnorderedItems)
        {
            if (ReferenceEquals(call.Owner, owner) && call.Name == name && !call.IsCancelled)
                return true;
        }
        return false;
    }

    public static void Run()
    {
        // What is asked for from here on waits for the next frame, however soon it is due.
        var newest = order;
        while (waiting.TryPeek(out var call, out var place) && place.Due <= Time.GameTime && place.Order <= newest)
        {
            waiting.Dequeue();
            if (call.IsCancelled || call.Owner.destroyed)
                continue;
            // A long frame makes up for no missed repeats.
            if (call.Every > 0)
                Wait(call, Math.Max(place.Due + call.Every, Time.GameTime));
            try
            {
                call.Method();
            }
            catch (Exception e)
            {
                EngineLog.Exception(e, $"{call.Owner.GetType().Name}.{call.Name} of \"{call.Owner.Name}\", called by the clock");
            }
        }
    }

    public static void Reset() => waiting.Clear();

    private static void Wait(Call call, double due) => waiting.Enqueue(call, (due, ++order));

    /// <summary>The method may be private, as it often is. One that isn't there is told once.</summary>
    private static MethodInfo? Find(Type type, string name)
    {
        if (methods.TryGetValue((type, name), out var known))
            return known;
        MethodInfo? method = null;
        for (var at = type; at is not null && method is null; at = at.BaseType)
            method = at.GetMethod(name, BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly, Type.EmptyTypes);
        if (method?.ReturnType != typeof(void))
            method = null;
        if (method is null)
            EngineLog.Error($"{type.Name} has no method {name}() to call later");
        return methods[(type, name)] = method;
    }
}
