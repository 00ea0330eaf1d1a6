using System;
using System.Diagnostics;

namespace Brimhold.Engine;

/// <summary>The clocks of the loop. Constant within a frame, but for <see cref="RealTime"/>; readable from any thread.</summary>
public static class Time
{
    public const float FixedStep = 0.02f;
    private const float LongestDelta = 1f / 3;

    private static readonly long began = Stopwatch.GetTimestamp();
    private static double fixedDebt;
    private static double held = double.NaN;

    /// <summary>The one that the frame began with: a click or an answer may set another before the fixed steps run.</summary>
    private static float frameScale = 1;

    /// <summary>Seconds since the last frame, times <see cref="Scale"/>.</summary>
    public static float DeltaTime { get; private set; }

    public static float UnscaledDeltaTime { get; private set; }

    /// <summary>Scaled seconds since the start.</summary>
    public static double GameTime { get; private set; }

    public static double UnscaledTime { get; private set; }

    /// <summary>The clock of the fixed steps, without scale.</summary>
    public static double FixedUnscaledTime { get; private set; }

    public static int FrameCount { get; private set; }

    /// <summary>Seconds since the program's start; runs on within the frame.</summary>
    public static double RealTime => double.IsNaN(held) ? Stopwatch.GetElapsedTime(began).TotalSeconds : held;

    /// <summary>0 lets game time stand still; the updates go on with a delta of 0. At most 100, or a frame's fixed steps would never end.</summary>
    public static float Scale
    {
        get;
        set => field = float.IsFinite(value) ? Math.Clamp(value, 0, 100) : field;
    } = 1;

    /// <summary>Frames per second; 0 or less means as many as possible.</summary>
    public static int TargetFrameRate { get; set; } = 60;

    /// <summary>Stops <see cref="RealTime"/> until the engine ends and moves it on, for tests that must not race the clock.</summary>
    internal static void HoldRealTime(double movedOn = 0) => held = RealTime + movedOn;

    internal static void BeginFrame(float delta)
    {
        // After a long stop (a breakpoint, a sleeping machine) the game goes on instead of leaping ahead.
        UnscaledDeltaTime = Math.Clamp(delta, 0, LongestDelta);
        frameScale = Scale;
        DeltaTime = UnscaledDeltaTime * frameScale;
        UnscaledTime += UnscaledDeltaTime;
        GameTime += DeltaTime;
        fixedDebt += DeltaTime;
        FrameCount++;
    }

    internal static bool TakeFixedStep()
    {
        if (fixedDebt < FixedStep - 1e-6)
            return false;
        fixedDebt -= FixedStep;
        FixedUnscaledTime += FixedStep / frameScale;
        return true;
    }

    internal static void Reset()
    {
        DeltaTime = UnscaledDeltaTime = 0;
        GameTime = UnscaledTime = FixedUnscaledTime = fixedDebt = 0;
        FrameCount = 0;
        held = double.NaN;
        Scale = 1;
        TargetFrameRate = 60;
    }
}
