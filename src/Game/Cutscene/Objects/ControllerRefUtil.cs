using System.Collections.Generic;
using Brimhold.Engine;
using Quarn.Runtime;

namespace Brimhold.Game.Cutscene;

/// <summary>Counts who moves a camera, so that only the last one puts it back.</summary>
public static class ControllerRefUtil
{
    /// <summary>By instance id.</summary>
    private static readonly Dictionary<int, int> ms_vControllRefs = new(2);

    /// <summary>Who has moved it last, as long as anybody controls it.</summary>
    private static readonly Dictionary<int, ACutsceneDriver> msVMovers = new(2);

    static ControllerRefUtil() => GameSession.Ended += () =>
    {
        ms_vControllRefs.Clear();
        msVMovers.Clear();
    };

    public static void Controll(Component? component)
    {
        if (component)
            ms_vControllRefs[component.InstanceId] = ControllRef(component) + 1;
    }

    public static void UnControll(Component? component)
    {
        // One that has been destroyed meanwhile is forgotten, too.
        if (component is null)
            return;
        var left = ms_vControllRefs.GetValueOrDefault(component.InstanceId) - 1;
        if (left > 0)
        {
            ms_vControllRefs[component.InstanceId] = left;
            return;
        }
        ms_vControllRefs.Remove(component.InstanceId);
        msVMovers.Remove(component.InstanceId);
    }

    /// <summary>For those who control it, and don't only keep what they have reached.</summary>
    internal static void Moves(Component component, ACutsceneDriver mover) => msVMovers[component.InstanceId] = mover;

    internal static bool HasMovedLast(Component component, ACutsceneDriver mover) => msVMovers.GetValueOrDefault(component.InstanceId) == mover;

    public static int ControllRef(Component? component) => component ? ms_vControllRefs.GetValueOrDefault(component.InstanceId) : 0;

    public static bool IsControlling(Component? component) => ControllRef(component) > 0;
}
