using System;
using Brimhold.Engine;
using Brimhold.Game.Startup;
using Quarn.Modular;

namespace Brimhold.Game.Script;

/// <summary>
/// Runs the game's scripts: the module "main" at the start, then their update functions in every frame.
/// The interpreter of the previous run lives on until the new one runs, since the call that ended it may still be on its way back.
/// </summary>
[HiddenFromScripts]
public partial class ScriptLuaModule : UpdateModule, IScriptLuaService
{


    private LuaHost? _env = null;
    private ResourceLoader? _loader = null;

    public static ScriptLuaModule? LuaModule => null;

    public virtual LuaHost? Env => _env;

    public virtual LuaTable? NewTable() => _env?.NewTable();

    public virtual LuaTable? Require(string fileName) => throw new NotImplementedException();

    public void DoAllTableFiles() => throw new NotImplementedException();

    public void UndoAllTableFiles() => throw new NotImplementedException();

    public void UnLoadAssetbundle(string name) => _loader?.UnLoadAssetbundle(name);

    public static void ReleaseLastLuaEnv(bool bDelay) => throw new NotImplementedException();
}
