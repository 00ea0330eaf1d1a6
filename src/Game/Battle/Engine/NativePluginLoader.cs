using System;
using System.Collections.Generic;
using System.Linq;
using System.Reflection;
using System.Runtime.InteropServices;
using Brimhold.Engine;

namespace Brimhold.Game.Battle;

/// <summary>
/// Puts functions of native libraries into the fields that are marked for them. The libraries come with the program, never from a download.
/// </summary>
[HiddenFromScripts]
public class NativePluginLoader : Behaviour
{
    public const string EXT = ".dll";

    private static NativePluginLoader? _singleton;

    private readonly Dictionary<string, nint> _loadedPlugins = [];

    /// <summary>The fields that hold functions of the libraries, with what was in them before.</summary>
    private readonly List<(FieldInfo Field, object? Before)> filled = [];

    private string _path = "";

    public static NativePluginLoader singleton => _singleton ? _singleton : new GameObject("PluginLoader").AddComponent<NativePluginLoader>();

    /// <summary>Where the libraries' files are.</summary>
    public static string LibraryFolder { get; internal set; } = Folders.ApplicationData + "/Plugins/x86_64/libs/";

    private protected virtual NativePluginLoader? Single
    {
        get => _singleton;
        set => _singleton = value;
    }

    /// <exception cref="DllNotFoundException">A library can't be loaded.</exception>
    public void LoadAll() => Load(AppDomain.CurrentDomain.GetAssemblies().SelectMany(TypesOf));

    /// <summary>Closes the libraries; their functions are gone from the fields first.</summary>
    public void UnloadAll()
    {
        foreach (var (field, before) in filled)
            field.SetValue(null, before);
        filled.Clear();
        foreach (var module in _loadedPlugins.Values)
            SystemLibrary.FreeLibrary(module);
        _loadedPlugins.Clear();
    }

    internal void Load(IEnumerable<Type> types)
    {
        foreach (var type in types)
        {
            if (type.GetCustomAttribute<PluginAttr>() is not { } plugin)
                continue;
            if (!_loadedPlugins.TryGetValue(plugin.pluginName, out var module))
            {
                var file = _path + plugin.pluginName + EXT;
                module = SystemLibrary.LoadLibrary(file);
                if (module == 0)
                    throw new DllNotFoundException("Failed to load plugin [" + file + "]");
                _loadedPlugins.Add(plugin.pluginName, module);
            }
            foreach (var field in type.GetFields(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic))
            {
                if (field.GetCustomAttribute<PluginFunctionAttr>() is { } function)
                    Fill(field, module, plugin.pluginName, function.functionName);
            }
        }
    }

    protected override void Awake()
    {
        if (Single is { IsDestroyed: false })
        {
            EngineLog.Error($"Created multiple {GetType().Name} objects. Destroying duplicate created on GameObject [{Name}]");
            Destroy(this);
            return;
        }
        Single = this;
        GameObject.DontDestroyOnLoad();
        _path = LibraryFolder;
    }

    protected override void OnDestroy()
    {
        UnloadAll();
        if (ReferenceEquals(Single, this))
            Single = null;
    }

    private static Type[] TypesOf(Assembly assembly)
    {
        try
        {
            return assembly.GetTypes();
        }
        catch (ReflectionTypeLoadException)
        {
            return []; // parts of it need what isn't installed
        }
    }

    private void Fill(FieldInfo field, nint module, string plugin, string name)
    {
        // A second time would take the library's own function for what was there before.
        if (filled.Exists(known => known.Field == field))
            return;
        var function = SystemLibrary.GetProcAddress(module, name);
        if (function == 0)
        {
            EngineLog.Error($"Failed to find function [{name}] in plugin [{plugin}]. Err: [{SystemLibrary.GetLastError()}]");
            return;
        }
        filled.Add((field, field.GetValue(null)));
        field.SetValue(null, Marshal.GetDelegateForFunctionPointer(function, field.FieldType));
    }
}

/// <summary>The same for the authors' tools.</summary>
[HiddenFromScripts]
public class NativePluginLoaderForEditor : NativePluginLoader
{
    private static NativePluginLoader? editorSingleton;

    public static new NativePluginLoaderForEditor singleton =>
        editorSingleton is NativePluginLoaderForEditor { IsDestroyed: false } known
            ? known
            : new GameObject("PluginLoader").AddComponent<NativePluginLoaderForEditor>();

    private protected override NativePluginLoader? Single
    {
        get => editorSingleton;
        set => editorSingleton = value;
    }
}

/// <inheritdoc/>
[HiddenFromScripts]
public class OpenNativePluginLoader : NativePluginLoader;
