using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>Keeps a value of the scripts alive for C#. Without disposal it ends with the garbage collector.</summary>
public abstract class LuaReference : IDisposable
{
    private readonly nint identity;
    private int reference;

    private protected LuaReference(LuaHost host, int reference)
    {
        Host = host;
        this.reference = reference;
        identity = host.IdentityOf(reference);
    }

    ~LuaReference() => Host.Release(reference);

    public LuaHost Host { get; }

    public void Dispose()
    {
        if (reference == 0)
            return;
        Host.Release(reference);
        reference = 0;
        GC.SuppressFinalize(this);
    }

    /// <summary>Whether both stand for the same value of the scripts.</summary>
    public override bool Equals(object? other) => other is LuaReference r && r.Host == Host && r.identity == identity && reference != 0 && r.reference != 0;

    public override int GetHashCode() => identity.GetHashCode();

    internal void Push(LuaHost host, nint state)
    {
        if (host != Host)
            throw new InvalidOperationException("The value belongs to another interpreter");
        ObjectDisposedException.ThrowIf(reference == 0, this);
        host.RequireOpen();
        LuaApi.RawGet(state, LuaApi.Registry, reference);
    }
}

/// <summary>A function of the scripts.</summary>
public sealed class LuaFunction : LuaReference
{
    internal LuaFunction(LuaHost host, int reference) : base(host, reference)
    {
    }

    /// <summary>Calls it with any values and returns all results. A failure is raised.</summary>
    public object?[] Call(params ReadOnlySpan<object?> arguments)
    {
        using var call = Host.BeginCall();
        Push(Host, call.State);
        if (LuaApi.Reserve(call.State, arguments.Length + 8) == 0)
            throw new ArgumentException("Too many arguments");
        foreach (var argument in arguments)
            Host.PushAny(call.State, argument);
        return call.Invoke(arguments.Length);
    }

    /// <summary>The function as a delegate, the same one each time. Its failures are logged and give no result.</summary>
    public T As<T>() where T : Delegate
    {
        using var call = Host.BeginCall();
        Push(Host, call.State);
        return LuaCallback.At(Host, call.State, LuaApi.Top(call.State)).As<T>();
    }
}

/// <summary>A table of the scripts. Reading and writing honour its metatable, so classes of the scripts work.</summary>
public sealed class LuaTable : LuaReference
{
    internal LuaTable(LuaHost host, int reference) : base(host, reference)
    {
    }

    /// <summary>The border up to which the table is a list counted from 1.</summary>
    public int Length
    {
        get
        {
            using var call = Host.BeginCall();
            Push(Host, call.State);
            return (int)LuaApi.RawLength(call.State, -1);
        }
    }

    /// <summary>Keys are whatever a script uses, mostly texts and integers.</summary>
    public object? this[object key]
    {
        get => Get<object>(key);
        set => Set(key, value);
    }

    /// <summary>The type's default when there is nothing. A function may be read as a delegate.</summary>
    public T? Get<T>(object key)
    {
        using var call = Host.BeginCall();
        LuaApi.RawGet(call.State, LuaApi.Registry, Host.getReference);
        Push(Host, call.State);
        Host.PushAny(call.State, key);
        call.Run(2, 1);
        return LuaApi.Kind(call.State, call.FirstResult) == LuaKind.Nil ? default : LuaConverter<T>.Read(Host, call.State, call.FirstResult);
    }

    /// <summary>Null removes the entry.</summary>
    public void Set<T>(object key, T value)
    {
        using var call = Host.BeginCall();
        LuaApi.RawGet(call.State, LuaApi.Registry, Host.setReference);
        Push(Host, call.State);
        Host.PushAny(call.State, key);
        LuaConverter<T>.Push(Host, call.State, value);
        call.Run(3, 0);
    }

    /// <summary>All entries as they are now.</summary>
    public List<KeyValuePair<object, object?>> Entries()
    {
        var entries = new List<KeyValuePair<object, object?>>();
        ForEach((state, key, value) => entries.Add(new(Host.ReadAny(state, key)!, Host.ReadAny(state, value))));
        return entries;
    }

    /// <summary>Shows each entry on the stack: its key and its value by index.</summary>
    internal void ForEach(Action<nint, int, int> visit)
    {
        using var call = Host.BeginCall();
        LuaApi.RawGet(call.State, LuaApi.Registry, Host.entriesReference);
        Push(Host, call.State);
        call.Run(1, 2);
        int keys = call.FirstResult, values = keys + 1, count = (int)LuaApi.RawLength(call.State, keys);
        for (var i = 1; i <= count; i++)
        {
            LuaApi.RawGet(call.State, keys, i);
            LuaApi.RawGet(call.State, values, i);
            visit(call.State, values + 1, values + 2);
            LuaApi.SetTop(call.State, values);
        }
    }
}
