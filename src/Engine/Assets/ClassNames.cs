using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Reflection;
using System.Reflection.Metadata;
using System.Reflection.Metadata.Ecma335;
using System.Runtime.Loader;
using System.Threading;
using System.Threading.Tasks;

namespace Brimhold.Engine;

/// <summary>
/// Finds the program's classes by the names that content uses: the simple name, or the full one where two classes share it.
/// There are thousands, of which content names few, so a class is loaded only when it is found. Open to all threads.
/// </summary>
internal static class ClassNames
{
    private static readonly Lock gate = new();
    private static readonly Dictionary<string, List<NamedClass>> known = [];
    private static readonly HashSet<Assembly> read = [];
    private static int seenAssemblies = -1;

    /// <returns>null when no class of that name derives from the wanted one.</returns>
    public static Type? Find(string name, Type wanted)
    {
        lock (gate)
        {
            ReadAssemblies();
            return known.GetValueOrDefault(name)?.Find(named => wanted.IsAssignableFrom(named.Type))?.Type;
        }
    }

    /// <summary>Reads the classes on another thread, so that the first content need not wait for it.</summary>
    public static void ReadAhead() => Task.Run(() =>
    {
        lock (gate)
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
            if (!read.Add(assembly) || !UsesEngine(assembly))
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

    private static unsafe void AddTypes(Assembly assembly)
    {
        if (!assembly.TryGetRawMetadata(out var blob, out var length))
            return;
        var metadata = new MetadataReader(blob, length);
        foreach (var handle in metadata.TypeDefinitions)
        {
            var type = metadata.GetTypeDefinition(handle);
            var name = metadata.GetString(type.Name);
            // The compiler's own classes have names that nobody else can write.
            if (name[0] == '<' || (type.Attributes & TypeAttributes.Interface) != 0 || type.GetGenericParameters().Count > 0)
                continue;
            var named = new NamedClass(assembly.ManifestModule, MetadataTokens.GetToken(handle));
            // A nested class answers to its own name, with that of the class around it, and with all.
            Add(name, named);
            if (type.IsNested)
            {
                while (type.IsNested)
                {
                    type = metadata.GetTypeDefinition(type.GetDeclaringType());
                    name = $"{metadata.GetString(type.Name)}.{name}";
                }
                Add(name, named);
            }
            if (!type.Namespace.IsNil)
                Add($"{metadata.GetString(type.Namespace)}.{name}", named);
        }
    }

    private static void Add(string name, NamedClass named)
    {
        if (!known.TryGetValue(name, out var classes))
            known.Add(name, classes = []);
        classes.Add(named);
    }

    private sealed class NamedClass(Module module, int token)
    {
        private bool isLoaded;

        /// <summary>null, after one logged line, when the class can't be loaded.</summary>
        public Type? Type
        {
            get
            {
                if (isLoaded)
                    return field;
                isLoaded = true;
                try
                {
                    field = module.ResolveType(token);
                }
                catch (Exception e) when (e is TypeLoadException or IOException or BadImageFormatException)
                {
                    EngineLog.Warn($"A class of {module.Assembly.GetName().Name} can't be loaded: {e.Message}");
                }
                return field;
            }
        }
    }
}
