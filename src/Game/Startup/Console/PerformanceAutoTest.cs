/*
 * Takes one sample of the frame time per Update while a test runs, and shows a button that starts
 * or stops it. StartTest resets samples and clocks; StopTest, called by the button, by other code
 * or by Update at the time limit, sorts the samples, trims both ends and writes the result that
 * Draw then shows.
 */
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;

namespace Brimhold.Game.Startup;

/// <summary>Measures how long frames take, for a minute or until it is stopped, and reports to the log and on the screen.</summary>
public class PerformanceAutoTest : Behaviour
{
    private const int FramesOfLabel = 30;

    /// <summary>In seconds.</summary>
    public float maxTimer = 60;
    /// <summary>
    /// Governs only the line for each frame; the result is logged in any case.
    /// </summary>
    public bool bLog = true;
    public bool bShow = true;

    /// <summary>How many of the shortest and longest frames don't count.</summary>
    public int minMaxValueRemoveCount = 10;

    private readonly List<float> samples = [];
    private bool isRunning;
    private double lastTime;
    private int lastFrame;
    private float runningTime;
    private float frameMilliseconds;
    private string label = "";
    private string report = "";

    public bool IsRunning => isRunning;

    public void StartTest()
    {
        samples.Clear();
        runningTime = 0;
        (lastTime, lastFrame) = (Time.RealTime, Time.FrameCount);
        isRunning = true;
    }

    public void StopTest()
    {
        isRunning = false;
        Report();
    }

    protected override void OnEnable() => ToolGui.Add(Draw);

    protected override void OnDisable() => ToolGui.Remove(Draw);

    protected override void Update()
    {
        // Also keeps the divisor below from being zero in the frame in which the test began.
        if (!isRunning || Time.FrameCount == lastFrame)
            return;
        // The mean over the frames since the last sample: 0.05 s over 2 frames gives 25 ms.
        frameMilliseconds = (float)((Time.RealTime - lastTime) / (Time.FrameCount - lastFrame) * 1000);
        (lastTime, lastFrame) = (Time.RealTime, Time.FrameCount);
        if (bLog)
            EngineLog.Write($"{frameMilliseconds} ms/帧");
        runningTime += Time.DeltaTime;
        if (runningTime < maxTimer)
        {
            // The frame that reaches maxTimer ends the test and is not sampled.
            samples.Add(frameMilliseconds);
            return;
        }
        StopTest();
        // Only after StopTest, whose report still needs the time.
        runningTime = 0;
    }

    private void Draw(ToolGui gui)
    {
        if (isRunning ? gui.Button("停止测试") : gui.Button("开始测试"))
        {
            if (isRunning)
                StopTest();
            else
                StartTest();
        }
        if (!bShow)
            return;
        if (label.Length == 0 || Time.FrameCount % FramesOfLabel == 0)
            label = $"{frameMilliseconds} ms/帧";
        gui.Label(!isRunning && report.Length > 0 ? report : label);
    }

    private void Report()
    {
        var counted = samples.Order().ToList();
        // With 10 to drop at each end, 21 samples leave one; 20 or fewer are all kept, after a
        // warning.
        if (counted.Count <= 2 * minMaxValueRemoveCount)
            EngineLog.Error("数据量不足，建议重新测试！");
        else
            counted = counted[minMaxValueRemoveCount..^minMaxValueRemoveCount];
        report = "";
        // Average and the indexing below would throw on an empty list.
        if (counted.Count == 0)
            return;
        var (mean, least, most) = (counted.Average(), counted[0], counted[^1]);
        EngineLog.Error($"CPU平均每帧耗时： {mean}ms ，每帧最小耗时：{least}ms ，每帧最大耗时: {most}，测试总时间： {runningTime}s");
        report = $"平均每帧耗时： {mean}ms ，每帧最小耗时：{least}ms ，每帧最大耗时: {most}，测试总时间： {runningTime}s";
    }
}
