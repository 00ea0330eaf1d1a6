using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Script;

/// <summary>Gives an object of the scene the table that stands for it in the scripts.</summary>
public class MonoLua : Behaviour
{
    /// <summary>Belongs to this component from then on.</summary>
    public LuaTable? lua { get; set; }

    protected override void OnDestroy() => lua?.Dispose();
}

/// <summary>Tells a table of the scripts which other one has come into this object's area. It needs a 2D collider beside it.</summary>
public class LuaTrigger2D : Behaviour
{
    private LuaTable? _lua;
    private Action<LuaTable?, LuaTable?>? _enterTriggerAct;

    /// <param name="lua">Belongs to this component from then on. Its function <c>OnTriggerEnter2D</c> gets both tables.</param>
    public void Bind(LuaTable lua)
    {
        _lua = lua;
        _enterTriggerAct = lua.Get<Action<LuaTable?, LuaTable?>>("OnTriggerEnter2D");
    }

    protected override void OnVolumeEntered2D(Collider2D other)
    {
        if (other.GetComponent<MonoLua>() is { } entered)
            _enterTriggerAct?.Invoke(_lua, entered.lua);
    }

    protected override void OnDestroy() => _lua?.Dispose();
}
