using System;
using System.Collections.Generic;
using System.Linq;
using System.Reflection;
using System.Runtime.Loader;
using System.Threading;
using System.Threading.Tasks;

namespace Brimhold.Engine;

/// <summary>
/// Finds the program's classes by the names that content uses: the simple name, or the full one where two classes share it.
/// Open to all threads.
/// </summary>
internal static class ClassNames
{
    private static readonly Lock Gate = new();
    private static readonly Dictionary<string, List<Type>> Known = [];
    private static readonly HashSet<Assembly> Read = [];
    private static int seenAssemblies = -1;

    /// <returns>null when no class of that name derives from the wanted one.</returns>
    public static Type? Find(string name, Type wanted)
    {
        lock (Gate)
        {
            ReadAssemblies();
            return Known.GetValueOrDefault(name)?.Find(wanted.IsAssignableFrom);
        }
    }

    /// <summary>Reads the classes on another thread, so that the first content need not wait for it.</summary>
    public static void ReadAhead() => Task.Run(() =>
    {
        lock (Gate)
            ReadAssemblies();
    });

    /// <summary>Assemblies come in when their first class is used, which for content's classes may be now.</summary>
    private static void ReadAssemblies()
    {
        var loaded = AppDomain.CurrentDomain.GetAssemblies();
        if (loaded.Length == seenAssemblies)
            return;
        var waiting = new Queue<Assembly>(loaded);
        while (waiting.TryDequeue(out var assembly))
        {
            if (!UsesEngine(assembly) || !Read.Add(assembly))
                continue;
            AddTypes(assembly);
            foreach (var reference in assembly.GetReferencedAssemblies().Where(r => r.Name!.StartsWith("Brimhold.", StringComparison.Ordinal)))
                waiting.Enqueue(AssemblyLoadContext.Default.LoadFromAssemblyName(reference));
        }
        seenAssemblies = AppDomain.CurrentDomain.GetAssemblies().Length;
    }

    private static bool UsesEngine(Assembly assembly)
    {
        var engine = typeof(ClassNames).Assembly;
        return assembly == engine || !assembly.IsDynamic && assembly.GetReferencedAssemblies().Any(r => r.Name == engine.GetName().Name);
    }

    private static void AddTypes(Assembly assembly)
    {
        Type?[] types;
        try
        {
            types = assembly.GetTypes();
        }
        catch (ReflectionTypeLoadException e)
        {
            EngineLog.Warn($"Some classes of {assembly.GetName().Name} can't be loaded: {e.LoaderExceptions.FirstOrDefault()?.Message}");
            types = e.Types;
        }
        foreach (var type in types)
        {
            if (type is null || type.IsInterface || type.ContainsGenericParameters)
                continue;
            // A nested class answers to its own name, with that of the class around it, and with all.
            Add(type.Name, type);
            var full = type.FullName!.Replace('+', '.');
            if (type.DeclaringType is not null && type.Namespace is not null)
                Add(full[(type.Namespace.Length + 1)..], type);
            if (full != type.Name)
                Add(full, type);
        }
    }

    private static void Add(string name, Type type)
    {
        if (!Known.TryGetValue(name, out var types))
            Known.Add(name, types = []);
        types.Add(type);
    }
}
