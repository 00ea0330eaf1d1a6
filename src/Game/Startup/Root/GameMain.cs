using System;
using System.Collections;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Script;
using Brimhold.Toolkit.Settings;
using Quarn.Base;
using Quarn.Modular;
using Quarn.Modular.Database;
using Quarn.Modular.Ioc;
using Quarn.Runtime;
using Quarn.Runtime.Logging;

namespace Brimhold.Game.Startup;

/// <summary>
/// The root of the running client: drives the base core and then the game core in every frame, and brings what other threads queue
/// to the main thread.
/// </summary>
public partial class GameMain : MonoSingleton<GameMain>, IGameRoot
{
    private const float m_fUpdateInterval = 3;
    private const int SlowWindowsBeforeDecline = 10;

    /// <summary>Whether the content is brought up to date at the start.</summary>
    public bool bRunUpdate;

    [Stored] public Camera? MainCamera;
    [Stored] public Camera? SceneCamera;
    [Stored] public GameObject? loadingViewUI;
    [Stored] public GameObject? sysMsgPopUI;

    protected AbsCoreBuilder? gameBuilder;

    private AbsCoreBuilder? baseBuilder;
    private Core? baseCore;
    private Core? gameCore;
    private UpdateScene? updateScene;

    // Guards the queue and the pause flag, which other threads reach, too.
    private readonly object gate = new();
    private readonly Queue<Action> queue = new();
    private bool bPauseStatus;

    private bool isMinimised;
    private double m_fLastInterval;
    private int m_nFrames;
    private int m_nLowFpsCount;
    private double m_fFps;

    /// <summary>Runs the action in one of the next frames, each frame one. Safe from any thread.</summary>
    public void RunInMainThread(Action a)
    {
        lock (gate)
            queue.Enqueue(a);
    }

    /// <summary>Lets queued actions run although the application is paused. Safe from any thread.</summary>
    public void RunInMainThreadSendSdkCallBack()
    {
        EngineLog.Write("RunInMainThreadSendSdkCallBack ");
        lock (gate)
            bPauseStatus = false;
    }

    /// <summary>Lets the object join the game's updates; nothing happens before there is a game core.</summary>
    public static void AddUpdate(IUpdate update) => Live?.GameCore?.AddUpdate(update);

    public static void RemoveUpdate(IUpdate update) => Live?.GameCore?.RemoveUpdate(update);

    /// <returns>null without a root.</returns>
    public static Routine? BeginRoutine(IEnumerator routine) => Live?.StartRoutine(routine);

    public static void EndRoutine(Routine? handle)
    {
        if (handle != null)
            Live?.StopRoutine(handle);
    }

    /// <summary>Ends both cores; they stay initialised until the root goes.</summary>
    public new void Destroy()
    {
        GameSession.Try(() => gameCore?.End());
        baseCore?.End();
    }

    public virtual void ReturnLoginScene() => EngineLog.Write("---must be override");

    void IGameRoot.TellMissing(string file) => StartFailure.Show(file);

    void IGameRoot.ShowVersion(string version) => LaunchLoadingMgr.SetVerString(version);

    void IGameRoot.AdvanceLaunchBar() => LaunchLoadingMgr.UpdateLoadingProgress(1);

    private static GameMain? Live => HasInstance() ? This : null;

    /// <summary>Also while it is being built: the scripts, which run by then, already use its services.</summary>
    public Core? GameCore => gameCore ?? gameBuilder?.Core;

    protected override void OnInit()
    {
        IGameRoot.Running = this;
        GameHelper.RootBegins();
        ScriptLuaModule.Assemblies.Add(typeof(GameMain).Assembly);
        bRunUpdate = true;
        Screen.VerticalSync = false;
        Time.TargetFrameRate = 60;
        Time.Scale = 1; // the last game may have ended while its scripts had stopped it
        Screen.NeverSleeps = true;
        StartRoutine(execGameInit());
    }

    protected override void OnDispose()
    {
        IGameRoot.Running = null;
        lock (gate)
            queue.Clear();
        base.OnDispose();
        if (updateScene != null)
            EngineObject.Destroy(updateScene.GameObject);
        updateScene = null;
        GameSession.Try(() => GameCore?.Dispose());
        gameCore = null;
        GameSession.Try(() => (baseCore ?? baseBuilder?.Core)?.Dispose());
        baseCore = null;
        LogManager.Destroy();
        StopAllRoutines();
    }

    protected override void Update()
    {
        RunQueued();
        baseCore?.Update(Time.DeltaTime);
        gameCore?.Update(Time.DeltaTime);
        ShowUpdateSceneLoading();
        CheckFpsStat();
    }

    protected override void LateUpdate()
    {
        baseCore?.LateUpdate();
        gameCore?.LateUpdate();
    }

    protected override void FixedUpdate()
    {
        baseCore?.FixedUpdate();
        gameCore?.FixedUpdate();
    }

    protected override void OnApplicationPause(bool pauseStatus)
    {
        EngineLog.Write("--OnApplicationPause " + pauseStatus);
        LuaEventMgr.Instance.CallFunc((int)LuaEventDefine.APPLICATION_PAUSE, pauseStatus);
        isMinimised = pauseStatus;
        lock (gate)
            bPauseStatus = pauseStatus;
        // Closed while the system may end the process at any moment.
        var database = IoCRepository.Instance.Get<DatabaseModule>();
        if (pauseStatus)
        {
            database?.End();
            if (SoundEngine.IsInitialised)
                SoundEngine.Suspend();
            return;
        }
        database?.Start();
        if (SoundEngine.IsInitialised)
        {
            SoundEngine.Wake();
            SoundEngine.RenderOnce();
        }
    }

    protected override void OnApplicationQuit() => GameSession.End(Destroy);

    private void RunQueued()
    {
        Action? next = null;
        lock (gate)
        {
            if (!bPauseStatus)
                queue.TryDequeue(out next);
        }
        try
        {
            next?.Invoke();
        }
        catch (Exception e)
        {
            EngineLog.Exception(e, "an action for the main thread"); // the frame's updates go on
        }
    }

    /// <summary>A device that stays slow for half a minute gets a lower frame rate, which it can hold evenly.</summary>
    private void CheckFpsStat()
    {
        m_nFrames++;
        var now = Time.UnscaledTime;
        if (isMinimised)
        {
            // The system gives the game little time then, which says nothing about the device.
            m_nFrames = m_nLowFpsCount = 0;
            m_fLastInterval = now;
            return;
        }
        if (now <= m_fLastInterval + m_fUpdateInterval)
            return;
        m_fFps = m_nFrames / (now - m_fLastInterval);
        m_nFrames = 0;
        m_fLastInterval = now;
        var threshold = Time.TargetFrameRate - 10;
        if (m_fFps >= threshold)
        {
            m_nLowFpsCount = 0;
            return;
        }
        if (++m_nLowFpsCount < SlowWindowsBeforeDecline)
            return;
        m_nLowFpsCount = 0;
        var lower = threshold >= 60 ? 45 : threshold >= 45 ? 30 : 0;
        if (lower == 0)
            return;
        EngineLog.Write("targetFrameRate Decline:" + lower);
        Time.TargetFrameRate = lower;
    }
}
