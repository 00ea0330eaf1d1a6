/*
 * Delivers a clip event to the components of an object through reflection. Send walks the
 * components, and Call looks up the fitting methods of each one's type, picks one and invokes it
 * with the event's text or number. Lookups are kept by type and name, so reflection searches only
 * at the first call of each pair. Exceptions from a called method are logged and don't stop the
 * walk.
 */
using System;
using System.Collections.Generic;
using System.Linq;
using System.Reflection;

namespace Brimhold.Engine;

/// <summary>Calls public methods by the names that clips and timelines know them by.</summary>
internal static class NamedCall
{
    /// <summary>
    /// Parameter is null for a method that takes nothing, otherwise string, int or float.
    /// </summary>
    private sealed record Method(MethodInvoker Invoker, Type? Parameter);

    private static readonly Dictionary<(Type, string), Method[]> known = [];
    private static readonly HashSet<string> missing = [];

    /// <summary>Calls the method on every component of the object that has it. None at all is told once for each name.</summary>
    /// <param name="source">What the event belongs to, for messages.</param>
    public static void Send(GameObject target, ClipEvent call, EngineObject source)
    {
        var called = false;
        // A called method may destroy the object or change its components, so both are checked
        // anew on each pass.
        for (var i = 0; !target.destroyed && i < target.ComponentCount; i++)
            called |= Call(target.ComponentAt(i), call);
        // The key leaves out the target, so a second object lacking the same method stays silent
        // until Reset.
        if (!called && missing.Add($"{source.Name}/{call.method}"))
            EngineLog.Warn($"\"{source.Name}\" calls {call.method}, which no component of \"{target.Name}\" has");
    }

    public static void Reset() => missing.Clear();

    private static bool Call(Component component, ClipEvent call)
    {
        var methods = Find(component.GetType(), call.method);
        if (methods.Length == 0)
            return false;
        var method = methods.Length == 1 ? methods[0] : Choose(methods, call);
        try
        {
            if (method.Parameter is null)
                method.Invoker.Invoke(component);
            else
                method.Invoker.Invoke(component, Argument(method.Parameter, call));
        }
        catch (Exception e)
        {
            EngineLog.Exception(e, $"{component.GetType().Name}.{call.method} of \"{component.Name}\", called by a clip");
        }
        // A method that threw still counts as found, which keeps the warning in Send away.
        return true;
    }

    /// <summary>Where a name has several methods, the one that takes what the event holds.</summary>
    private static Method Choose(Method[] methods, ClipEvent call)
    {
        // Text goes before the number: 0 without text wants no parameter, 2 an int, 2.5 a float.
        var wanted = call.text.Length > 0 ? typeof(string) : call.number == 0 ? null : call.number == (int)call.number ? typeof(int) : typeof(float);
        return Array.Find(methods, m => m.Parameter == wanted) ?? methods[0];
    }

    private static object Argument(Type type, ClipEvent call)
    {
        if (type == typeof(string))
            return call.text;
        // An int parameter cuts the fraction off, so 2.7 arrives as 2.
        return type == typeof(int) ? (object)(int)call.number : (float)call.number;
    }

    private static Method[] Find(Type type, string name)
    {
        if (NamedCall.known.TryGetValue((type, name), out var known))
            return known;
        var methods = type.GetMethods(BindingFlags.Instance | BindingFlags.Public)
            .Where(m => m.Name == name && !m.ContainsGenericParameters)
            .Select(m => (Info: m, Parameters: m.GetParameters()))
            .Where(m => m.Parameters.Length == 0 || m.Parameters is [var only] && (only.ParameterType == typeof(string) || only.ParameterType == typeof(int) || only.ParameterType == typeof(float)))
            .Select(m => new Method(MethodInvoker.Create(m.Info), m.Parameters.Length == 0 ? null : m.Parameters[0].ParameterType));
        // Empty results are stored too.
        return NamedCall.known[(type, name)] = [.. methods];
    }
}
