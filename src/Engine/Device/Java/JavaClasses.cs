using System;
using System.Collections.Concurrent;
using System.Reflection;

namespace Brimhold.Engine;

/// <summary>The Java name under which a C# class answers the bridge. Its public members carry the Java members' exact names.</summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Enum, AllowMultiple = true, Inherited = false)]
public sealed class JavaNameAttribute(string name) : Attribute
{
    public string Name { get; } = name;
}

/// <summary>The C# classes that answer for Java ones, by Java name. Open to all threads.</summary>
[HiddenFromScripts]
public static class JavaClasses
{
    private static readonly ConcurrentDictionary<string, Type> known = new();

    static JavaClasses() => AddFrom(typeof(JavaClasses).Assembly);

    public static void Add(string name, Type type) => known[name] = type;

    /// <summary>Adds every class of an assembly that is marked with <see cref="JavaNameAttribute"/>.</summary>
    public static void AddFrom(Assembly assembly)
    {
        foreach (var type in assembly.GetTypes())
        {
            foreach (var mark in type.GetCustomAttributes<JavaNameAttribute>(false))
                Add(mark.Name, type);
        }
    }

    public static bool Has(string name) => known.ContainsKey(name);

    internal static Type Find(string name) =>
        known.TryGetValue(name, out var type) ? type : throw new JavaException($"java.lang.ClassNotFoundException: {name}");

    internal static string NameOf(Type type) => type.GetCustomAttribute<JavaNameAttribute>(false)?.Name ?? type.Name;
}
