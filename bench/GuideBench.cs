/*
 * Measures what waiting guides add to a frame. Run builds 200 elements with guide IDs, hands 50
 * guides to the guide system and enables it. Both sides run 50 frames, but only the first also
 * calls Update and OnTrigger, so the ratio shows the cost of those two calls.
 */
using System.Linq;
using Brimhold.Engine;
using Framework.Guide;

namespace Brimhold.Bench;

/// <summary>
/// Frames of a screen with 200 elements while 50 guides wait for their triggers, against the same frames without them. Each frame also
/// opens a screen that no guide waits for.
/// </summary>
public static class GuideBench
{
    private const int Guides = 50, Elements = 200, Frames = 50, Opened = 10002, Closed = 10003;
    private const float Step = 1 / 60f;

    public static void Run()
    {
        using var host = new EngineHost(new HostOptions { Graphics = false });
        var canvas = new GameObject("Canvas", typeof(RectTransform), typeof(Canvas));
        for (var i = 1; i <= Elements; i++)
        {
            var element = new GameObject($"Element {i}", typeof(RectTransform), typeof(Image), typeof(GuideGuid));
            element.Transform.SetParent(canvas.Transform, false);
            element.GetComponent<GuideGuid>()!.guid = i;
        }
        // The new elements get their first frame here, outside the measurement.
        host.RunFrame(Step);

        var system = GuideSystem.getInstance();
        system.datas = Enumerable.Range(1, Guides).ToDictionary(id => id, Guide);
        system.ResetRefresh(null, true);
        system.Enable(true);
        Measure.Ratio("An idle guide", () =>
        {
            for (var i = 0; i < Frames; i++)
            {
                host.RunFrame(Step);
                system.Update(Step);
                // The guides wait for 10002 and this raises 10003, so the system has to look
                // without starting any. The list from VariableList.Get is part of the measured
                // cost.
                system.OnTrigger(Closed, null, false, VariableList.Get(2));
            }
        }, () =>
        {
            for (var i = 0; i < Frames; i++)
                host.RunFrame(Step);
        });
        // Leaves the system disabled for whatever runs afterwards with this instance.
        system.Enable(false);
    }

    private static GuideGroup Guide(int id)
    {
        var guide = new GuideGroup { Guid = id, Tag = (ushort)id };
        // The trigger leads to the step through nextGuid 2, so the two numbers must match.
        guide.vTriggers.Add(new TriggerNode { Guid = 1, type = Opened, nextGuid = 2 });
        guide.vSteps.Add(new StepNode { Guid = 2 });
        guide.Init(true);
        return guide;
    }
}
