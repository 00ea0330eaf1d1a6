using System;
using System.Collections.Concurrent;
using System.Collections.Generic;
using System.Text;
using KeraLua;

namespace Brimhold.Engine;

/// <summary>
/// An interpreter for scripts. They reach the public members of registered assemblies by name; see <see cref="ScriptPrelude"/>.
/// Belongs to the main thread. Several may live side by side.
/// </summary>
/// <remarks>
/// A Lua error jumps over native frames and a C# exception can't cross them. So every C# function that Lua calls returns,
/// with a marker on failure that the Lua side turns into an error, and C# enters Lua only through protected calls.
/// </remarks>
[HiddenFromScripts]
public sealed unsafe partial class LuaHost : IDisposable
{
    private readonly Lua lua;
    internal readonly LuaWatch watch;
    private readonly List<Func<string, byte[]?>> loaders = [];
    private readonly ConcurrentQueue<int> released = [];
    private readonly string folder;
    private readonly int handlerReference;
    private int mostCallbacks = 256, mostObjects = 4096;
    private bool closeRequested;
    private int depth;

    /// <summary>The thread of Lua that is running: a coroutine's calls must not go to the main one.</summary>
    internal nint state;

    /// <param name="folder">Files and databases open only below it; null is the client's data folder.</param>
    public LuaHost(string? folder = null)
    {
        this.folder = System.IO.Path.GetFullPath(folder ?? Folders.PersistentData);
        lua = new Lua(openLibs: false) { Encoding = Encoding.UTF8 };
        state = lua.Handle;
        watch = new LuaWatch(this, state);
        lua.OpenLibs();
        LuaApi.NewTable(state, 0, 1);
        LuaApi.NewTable(state, 0, 1);
        lua.PushString("v");
        lua.SetField(-2, "__mode");
        LuaApi.SetMetaTable(state, -2);
        objectCache = LuaApi.Ref(state, LuaApi.Registry);
        LuaFields.Check(lua);
        handlerReference = ScriptPrelude.Install(this, lua);
        LuaApi.SetTop(state, 0);
        LuaApi.RawGet(state, LuaApi.Registry, handlerReference);
        frame = 1;
        if (LuaApi.Reserve(state, 1000) == 0)
            throw new LuaException("There is no room for the scripts' stack");
        AddTypes(runtimeTypes);
        ProtobufModule.Install(this);
        SqliteModule.Install(this);
    }

    public bool IsDisposed { get; private set; }

    /// <summary>Bytes that the scripts' own values take.</summary>
    public long MemoryUsed => lua.GarbageCollector(LuaGC.Count, 0) * 1024L + lua.GarbageCollector(LuaGC.Countb, 0);

    /// <summary>
    /// Answers <c>require</c> for modules that are not built in. A loader gets the exact module name, dots included,
    /// and returns the script's bytes, or null to leave it to the next one.
    /// </summary>
    public void AddLoader(Func<string, byte[]?> loader) => loaders.Add(loader);

    /// <summary>Runs a script and returns its results. A failure is raised.</summary>
    /// <param name="name">Names the script in messages.</param>
    public object?[] Run(string code, string name) => Run(Encoding.UTF8.GetBytes(code), name);

    /// <inheritdoc cref="Run(string, string)"/>
    public object?[] Run(ReadOnlySpan<byte> code, string name)
    {
        using var call = BeginCall();
        if (Load(code, name) != 0)
            throw new LuaException(ReadText(state, -1));
        return call.Invoke(0);
    }

    /// <summary>A global value; the type's default when it is missing. A function may be read as a delegate.</summary>
    public T? Get<T>(string global)
    {
        using var globals = Globals;
        return globals.Get<T>(global);
    }

    public void Set<T>(string global, T value)
    {
        using var globals = Globals;
        globals.Set(global, value);
    }

    /// <summary>The table of global values; a new reference each time.</summary>
    public LuaTable Globals
    {
        get
        {
            RequireOpen();
            LuaApi.RawGet(state, LuaApi.Registry, 2);
            return new LuaTable(this, LuaApi.Ref(state, LuaApi.Registry));
        }
    }

    public LuaTable NewTable()
    {
        RequireOpen();
        LuaApi.NewTable(state, 0, 0);
        return new LuaTable(this, LuaApi.Ref(state, LuaApi.Registry));
    }

    /// <summary>Releases what C# no longer holds. To be called once per frame.</summary>
    public void Tick()
    {
        if (IsDisposed)
            return;
        while (released.TryDequeue(out var reference))
            LuaApi.Unref(state, LuaApi.Registry, reference);
        LoosenDestroyed(100);
        // To Lua a handle is a few bytes, whatever C# keeps behind it: so their number drives the collector, too.
        if (slots.Count > mostObjects && lua.GarbageCollector(LuaGC.Step, 200) != 0)
            mostObjects = Math.Max(4096, slots.Count * 2);
        if (callbacks.Count < mostCallbacks)
            return;
        foreach (var (function, callback) in callbacks)
        {
            if (!callback.TryGetTarget(out _))
                callbacks.Remove(function);
        }
        mostCallbacks = Math.Max(256, callbacks.Count * 2);
    }

    /// <summary>A full collection of the scripts' values.</summary>
    public void CollectGarbage()
    {
        if (IsDisposed)
            return;
        Tick();
        LoosenDestroyed(objects.Count);
        lua.GarbageCollector(LuaGC.Collect, 0);
    }

    /// <summary>Ends the interpreter; inside a call from a script, as soon as that has returned.</summary>
    public void Dispose()
    {
        if (IsDisposed)
            return;
        if (depth > 0)
        {
            closeRequested = true;
            return;
        }
        IsDisposed = true;
        watch.Dispose();
        lua.Dispose();
        ForgetFunctions();
        objects.Clear();
        slots.Clear();
    }

    /// <summary>May be called by a finaliser.</summary>
    internal void Release(int reference)
    {
        if (!IsDisposed)
            released.Enqueue(reference);
    }

    internal void RequireOpen()
    {
        if (IsDisposed)
            throw Ended();
    }

    private static ObjectDisposedException Ended() => new(nameof(LuaHost), "The script interpreter has ended");

    /// <summary>Leaves the compiled script or the error on the stack.</summary>
    private int Load(ReadOnlySpan<byte> code, string name)
    {
        // Scripts of editors that mark UTF-8 files.
        if (code.StartsWith("\uFEFF"u8))
            code = code[3..];
        fixed (byte* bytes = code)
        fixed (byte* label = Encoding.UTF8.GetBytes($"={name}\0"))
        fixed (byte* textOnly = "t\0"u8)
            return LuaApi.Load(state, bytes, (nuint)code.Length, label, textOnly);
    }

    /// <summary>Makes a built-in module for <c>require</c>.</summary>
    /// <param name="code">Gets the table of functions and returns the module.</param>
    internal void AddModule(string name, string code, params (string name, LuaInvoker function)[] functions)
    {
        using var call = BeginCall();
        LuaApi.RawGet(call.State, LuaApi.Registry, moduleFactory);
        PushString(call.State, name);
        PushString(call.State, code);
        LuaApi.NewTable(call.State, 0, functions.Length);
        foreach (var (key, function) in functions)
        {
            PushString(call.State, key);
            PushFunction(call.State, key, function);
            LuaApi.RawSet(call.State, -3);
        }
        call.Run(3, 0);
    }

    /// <summary>What <c>require</c> asks: the compiled module, or why there is none.</summary>
    private int FindModule(LuaHost host, nint state)
    {
        var name = LuaRead.String(state, 1);
        foreach (var loader in loaders)
        {
            if (loader(name) is not { } code)
                continue;
            if (Load(code, name) != 0)
                throw new LuaException(ReadText(state, -1));
            return 1;
        }
        PushString(state, $"no script named '{name}'");
        return 1;
    }
}
