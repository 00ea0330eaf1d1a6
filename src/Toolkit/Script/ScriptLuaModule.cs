using System;
using System.Collections;
using System.Collections.Generic;
using System.Reflection;
using Brimhold.Engine;
using Brimhold.Toolkit.Resources;
using Brimhold.Toolkit.Settings;
using ORN.Base.Foundation.UI.Framework;
using Quarn;
using Quarn.Modular;
using Quarn.Modular.Ioc;
using Quarn.Runtime.Memory;

namespace Brimhold.Toolkit.Script;

/// <summary>
/// Runs the game's scripts: the module "main" at the start, then their update functions in every frame.
/// The interpreter of the previous run lives on until the new one runs, since the call that ended it may still be on its way back.
/// </summary>
[HiddenFromScripts]
public partial class ScriptLuaModule : UpdateModule, IScriptLuaService
{
    private static LuaHost? _lastLuaEnv;
    private static ScriptLuaModule? _luaModule;

    [Autowired] private IAssetLocalHelper? _assetHelper = null;

    private LuaHost? _env;
    private Action<float>? _updateFunc;
    private Action? _lateUpdateFunc;
    private Action<float>? _fixedUpdateFunc;
    private ResourceLoader? _loader;

    /// <summary>
    /// Whose classes the scripts see; the root object adds its own. The platform's SDK is none of them: scripts come over the network, and
    /// it reads files and signs requests. They reach it through <see cref="Plateform.PlateformInterface"/>.
    /// </summary>
    public static HashSet<Assembly> Assemblies { get; } =
        [typeof(GameObject).Assembly, typeof(ModuleBase).Assembly, typeof(ScriptLuaModule).Assembly];

    /// <summary>Asked before the scripts when the player wants to go back; says whether it has closed something.</summary>
    internal static Func<bool>? BackKeyPressed { get; set; }

    /// <summary>null before the game core has one, and after its end.</summary>
    public static ScriptLuaModule? LuaModule => _luaModule ??= IoCRepository.Instance.Get<ScriptLuaModule>();

    public virtual LuaHost? Env => _env;

    public virtual LuaTable? NewTable() => _env?.NewTable();

    public virtual LuaTable? Require(string fileName) =>
        _env?.Run($"return require('{fileName}')", "chunk") is [LuaTable module, ..] ? module : null;

    public void UnLoadAssetbundle(string name) => _loader?.UnLoadAssetbundle(name);

    protected override void OnInit()
    {
        base.OnInit();
        MemoryMonitor.RegisterClean(_cleanLowMemory);
    }

    protected override void OnDispose()
    {
        base.OnDispose();
        MemoryMonitor.UnRegisterClean(_cleanLowMemory);
        _luaModule = null;
    }

    /// <summary>A failure of the scripts while they start reaches the caller.</summary>
    protected override void OnStart()
    {
        base.OnStart();
        _loader = ResourceLoader.Create();
        ReleaseLastLuaEnv(true);
        CreateLuaEnv();
    }

    protected override void OnEnd()
    {
        base.OnEnd();
        var events = LuaEventMgr.Instance;
        events.CallFunc((int)LuaEventDefine.LUA_STOP);
        Function<Action>("Dispose")?.Invoke();
        events.CallFunc((int)LuaEventDefine.APPLICATION_QUIT);
        events.RemoveAllListeners();
        _luaModule = null;
        _updateFunc = _fixedUpdateFunc = null;
        _lateUpdateFunc = null;
        ResourceLoader.Destroy(_loader);
        _loader = null;
        // One that still waits has been waiting since before the last start, so nothing runs in it any more.
        ReleaseLastLuaEnv(false);
        _lastLuaEnv = _env;
        _env = null;
    }

    protected override void OnUpdate(float deltaTime)
    {
        if (Input.KeyPressed(KeyCode.Escape))
        {
            if (Input.KeyHeld(KeyCode.LeftShift))
                IGameRoot.Running?.ReturnLoginScene();
            else if (!UIStackManager.Instance.OnBackKeyPressed() && BackKeyPressed?.Invoke() != true) // the platform's panels lie above the game's
                LetScriptsGoBack();
        }
        base.OnUpdate(deltaTime);
        _env?.Tick();
        _updateFunc?.Invoke(deltaTime);
    }

    protected override void OnLateUpdate()
    {
        base.OnLateUpdate();
        _lateUpdateFunc?.Invoke();
    }

    protected override void OnFixedUpdate()
    {
        base.OnFixedUpdate();
        _fixedUpdateFunc?.Invoke(Time.FixedStep);
    }

    private static void LetScriptsGoBack()
    {
        var panels = UIStackManager.Instance;
        var werePanelsOpen = !panels.IsEmpty;
        LuaEventMgr.Instance.CallFunc((int)LuaEventDefine.LUA_ExitGameForAndroid);
        // What they have opened would hear of the same press, and close.
        if (!werePanelsOpen && !panels.IsEmpty)
            Input.UseKey(KeyCode.Escape);
    }

    private void CreateLuaEnv()
    {
        if (_env != null)
            return;
        _env = new LuaHost();
        foreach (var assembly in Assemblies)
            _env.AddAssembly(assembly);
        DatabaseHelper.Serve(_env);
        _env.AddLoader(name => LoadLuaFile(ref name));
        _env.Run("return require('main')", "chunk");
        using (var main = _env.Get<object>("main") as LuaFunction)
            (main ?? throw new LuaException("The script 'main' defines no function 'main'")).Call();
        // The scripts may already have returned to the login screen.
        if (_env == null)
            return;
        _updateFunc = Function<Action<float>>("UpdateFunc");
        _lateUpdateFunc = Function<Action>("LateUpdateFunc");
        _fixedUpdateFunc = Function<Action<float>>("FixedUpdateFunc");
    }

    /// <summary>A global function of the scripts, whose failures are logged and give no result; null when there is none.</summary>
    internal T? Function<T>(string global) where T : Delegate
    {
        using var function = _env?.Get<object>(global) as LuaFunction;
        return function?.As<T>();
    }

    /// <summary>Scripts are text assets by the very name that <c>require</c> gets.</summary>
    private byte[]? LoadLuaFile(ref string fileName)
    {
        byte[]? bytes = null;
        _loader?.LoadAsset(fileName, asset => bytes = (asset as TextAsset)?.Bytes, ResourceLoadMethod.Sync);
        return bytes;
    }

    private void _cleanLowMemory() => _env?.CollectGarbage();

    /// <summary>Ends the interpreter of the previous run.</summary>
    /// <param name="bDelay">After the next frame, when the new one has begun.</param>
    public static void ReleaseLastLuaEnv(bool bDelay)
    {
        if (_lastLuaEnv is not { } last)
            return;
        last.Tick();
        if (!bDelay || IGameRoot.Running?.StartRoutine(ReleaseLater(last)) == null)
            Release(last);
    }

    private static IEnumerator ReleaseLater(LuaHost last)
    {
        yield return WaitFrameEnd.Shared;
        yield return null;
        Release(last);
    }

    private static void Release(LuaHost last)
    {
        if (last.IsDisposed)
            return;
        // Objects that only the old scripts held are let go first, so that unloading finds what nobody uses any more.
        last.CollectGarbage();
        GC.Collect();
        GC.WaitForPendingFinalizers();
        last.Tick();
        EngineMemory.UnloadUnused();
        last.Dispose();
        if (_lastLuaEnv == last)
            _lastLuaEnv = null;
    }
}
