using System;
using System.Collections.Generic;
using System.Diagnostics;

namespace Brimhold.Engine;

/// <summary>The places in a frame at which the engine's systems do their work, in this order.</summary>
internal enum FramePhase
{
    Input,
    Events,
    Completions,
    /// <summary>After the hooks of each fixed step.</summary>
    FixedStep,
    Animate,
    Layout,
    Render,
    FrameEnd,
}

public sealed record HostOptions
{
    public string Title { get; init; } = "Brimhold";

    /// <summary>0 opens the window as the player has left it; at first it has a phone's shape, as tall as the display allows.</summary>
    public int Width { get; init; }

    public int Height { get; init; }

    /// <summary>A PNG picture for the title bar and the list of windows.</summary>
    public byte[]? Icon { get; init; }

    /// <summary>
    /// A script plays: the window has the usual size, whatever a player has chosen, and gets its picture also when nobody sees it.
    /// </summary>
    public bool IsScripted { get; init; }

    public bool Graphics { get; init; } = true;

    /// <summary>null: only when there is no display.</summary>
    public bool? Offscreen { get; init; }

    /// <summary>null: the user's data folder, or what BRIMHOLD_DATA says.</summary>
    public string? DataFolder { get; init; }

    /// <summary>null: the packaged content beside the program.</summary>
    public string? ContentFolder { get; init; }

    /// <summary>A built-in scene that is going to be loaded first: it is read and decoded while the window opens.</summary>
    public string? FirstScene { get; init; }
}

/// <summary>The window, the loop and the systems that work in it. One at a time in a process.</summary>
public sealed partial class EngineHost : IDisposable
{
    /// <summary>The last seconds before a frame, for which a plain wait isn't exact enough.</summary>
    private const double PreciseWait = 0.002;

    private readonly List<Action>[] phases = new List<Action>[Enum.GetValues<FramePhase>().Length];
    private readonly List<Action> closing = [];
    private readonly Window? window;
    private long lastFrame;
    private bool paused, hasShown;
    private bool closed;
    private int? exitCode;

    public EngineHost(HostOptions options)
    {
        if (Current is not null)
            throw new InvalidOperationException("An engine host is open already");
        Options = options;
        for (var i = 0; i < phases.Length; i++)
            phases[i] = [];
        MainThread.Enter();
        Time.Reset();
        Folders.Use(options.DataFolder, options.ContentFolder);
        // The window takes its time, too.
        ClassNames.ReadAhead();
        if (options.FirstScene is { } first)
            SceneSource.Begin(first);
        if (options.Graphics)
        {
            window = new Window(options, options.Offscreen ?? !HasDisplay);
            Graphics.Open(window.Gl, window.Width, window.Height);
        }
        Current = this;
        InstallSystems();
        lastFrame = Stopwatch.GetTimestamp();
    }

    public static EngineHost? Current { get; private set; }

    public HostOptions Options { get; }

    internal Window? Window => window;

    /// <summary>The code given to <see cref="Quit"/>; null while the loop may go on.</summary>
    public int? ExitCode => exitCode;

    /// <summary>Raised at each frame's end, when its picture is complete and not yet shown.</summary>
    public event Action? FrameFinished;

    /// <summary>Runs frames until somebody quits or closes the window.</summary>
    /// <returns>The exit code.</returns>
    public int Run()
    {
        while (exitCode is null)
        {
            RunFrame();
            Pace();
        }
        return exitCode.Value;
    }

    /// <summary>One frame, in the fixed order of its phases.</summary>
    /// <param name="delta">Seconds since the last frame; null measures them.</param>
    public void RunFrame(float? delta = null)
    {
        var now = Stopwatch.GetTimestamp();
        Time.BeginFrame(delta ?? (float)Stopwatch.GetElapsedTime(lastFrame, now).TotalSeconds);
        lastFrame = now;
        if (window is not null)
            FollowWindow(window);
        RunPhase(FramePhase.Input);
        RunPhase(FramePhase.Events);
        MainThread.RunPosted();
        RunPhase(FramePhase.Completions);
        while (Time.TakeFixedStep())
        {
            HookLists.RunFixedUpdate();
            RunPhase(FramePhase.FixedStep);
        }
        HookLists.RunStart();
        HookLists.RunUpdate();
        TimedCalls.Run();
        RoutineRunner.Run(frameEnd: false);
        RunPhase(FramePhase.Animate);
        HookLists.RunLateUpdate();
        RunPhase(FramePhase.Layout);
        RunPhase(FramePhase.Render);
        RoutineRunner.Run(frameEnd: true);
        LifeCycle.RunPendingDestroys();
        SceneManager.RunPending();
        RunPhase(FramePhase.FrameEnd);
        FrameFinished?.Invoke();
        if (window is null || closed || RenderSystem.IsWindowUnseen)
            return;
        if (!window.IsOffscreen)
            Graphics.CopyToWindow();
        window.Show();
        hasShown = true;
    }

    /// <summary>Ends the loop after this frame.</summary>
    public void Quit(int code = 0) => exitCode ??= code;

    /// <summary>The last finished frame; null on a host without graphics.</summary>
    public Picture? ReadFrame() => window is null ? null : Graphics.ReadFrame();

    public void Resize(int width, int height)
    {
        window?.SetSize(width, height);
        if (window is not null)
            Graphics.Resize(window.Width, window.Height);
    }

    public void Dispose()
    {
        if (closed)
            return;
        closed = true;
        HookLists.RunForAll(Hook.OnApplicationQuit, static b => b.OnApplicationQuit());
        SceneManager.Reset();
        for (var i = closing.Count - 1; i >= 0; i--)
            Guarded(closing[i], "closing the engine");
        HookLists.Reset();
        RoutineRunner.Reset();
        TimedCalls.Reset();
        LifeCycle.Reset();
        Graphics.Close();
        window?.Dispose();
        MainThread.Leave();
        Current = null;
    }

    /// <summary>Adds a system's work to a phase of every frame.</summary>
    internal void OnPhase(FramePhase phase, Action work) => phases[(int)phase].Add(work);

    /// <summary>Called when the host closes, last added first; static state goes back to its beginning here.</summary>
    internal void OnClose(Action work) => closing.Add(work);

    private static bool HasDisplay =>
        !OperatingSystem.IsLinux()
        || !string.IsNullOrEmpty(Environment.GetEnvironmentVariable("WAYLAND_DISPLAY"))
        || !string.IsNullOrEmpty(Environment.GetEnvironmentVariable("DISPLAY"));

    private void FollowWindow(Window shown)
    {
        if (Input.HasLeftField)
            shown.TextArea = null;
        Input.HasLeftField = false;
        shown.TextArea = Input.TextArea;
        MotionSensor.IsWanted = Input.SensesMotion;
        shown.PumpEvents();
        if (shown.CloseRequested)
            Quit();
        Graphics.Resize(shown.Width, shown.Height);
        // Some desktops show a window only once it has a picture.
        RenderSystem.IsWindowUnseen = shown.IsMinimised && hasShown && !Options.IsScripted;
        if (paused == shown.IsMinimised)
            return;
        paused = shown.IsMinimised;
        shown.KeepAwake(!paused);
        HookLists.RunForAll(Hook.OnApplicationPause, paused ? static b => b.OnApplicationPause(true) : static b => b.OnApplicationPause(false));
    }

    private void RunPhase(FramePhase phase)
    {
        foreach (var work in phases[(int)phase])
        {
            try
            {
                work();
            }
            catch (Exception e)
            {
                EngineLog.Exception(e, $"the frame's phase {phase}");
            }
        }
    }

    private static void Guarded(Action work, string doing)
    {
        try
        {
            work();
        }
        catch (Exception e)
        {
            EngineLog.Exception(e, doing);
        }
    }

    /// <summary>Waits for the rest of the frame's time; a minimised window needs few frames.</summary>
    private void Pace()
    {
        var rate = paused ? 10 : Time.TargetFrameRate;
        if (rate <= 0)
            return;
        // The precise wait wakes up each millisecond, which would warm a phone on which nothing happens.
        if (Left() is > PreciseWait and var most)
            SDL.SDL3.SDL_DelayNS((ulong)((most - PreciseWait) * 1e9));
        if (Left() is > 0 and var rest)
            SDL.SDL3.SDL_DelayPrecise((ulong)(rest * 1e9));

        double Left() => 1.0 / rate - Stopwatch.GetElapsedTime(lastFrame).TotalSeconds;
    }
}
