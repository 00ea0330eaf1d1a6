/*
 * Lets a cutscene start others and stop, pause or resume them. The four events carry only a type
 * number and a name, and share one driver, which tells them apart by their class. A start binds
 * the new guid to the track as an object id marked by its userType; an order without a name
 * searches the track's bound outputs for such ids, so it reaches only what has been started and
 * bound there before.
 */
using Framework.AT.Runtime;

namespace Brimhold.Game.Cutscene;

/// <summary>Starts another cutscene beside this one, or tells it to stop, pause or go on.</summary>
public abstract class ACutsceneStatusCutsceneEvent : ABaseEvent
{
    /// <summary>Empty for those that this group has started.</summary>
    public string? cutsceneName;

    public override ACutsceneDriver CreateDriver() => new CutsceneCutsceneEventDriver();
}

public class CutscenePlayCutsceneEvent : ACutsceneStatusCutsceneEvent
{
    public const ushort TypeId = 5;

    public override ushort GetIdType() => TypeId;
}

public class CutsceneStopCutsceneEvent : ACutsceneStatusCutsceneEvent
{
    public const ushort TypeId = 6;

    public override ushort GetIdType() => TypeId;
}

public class CutscenePauseCutsceneEvent : ACutsceneStatusCutsceneEvent
{
    public const ushort TypeId = 7;

    public override ushort GetIdType() => TypeId;
}

public class CutsceneResumeCutsceneEvent : ACutsceneStatusCutsceneEvent
{
    public const ushort TypeId = 8;

    public override ushort GetIdType() => TypeId;
}

public class CutsceneCutsceneEventDriver : ACutsceneDriver
{
    /// <summary>Marks the object id that stands for a cutscene.</summary>
    private const byte CutsceneUserType = 100;

    public override bool OnEventTrigger(CutsceneTrack track, IBaseEvent happens)
    {
        // Without a manager nothing happens, yet the answer is true, as it is for a name that
        // isn't found.
        if (happens is not ACutsceneStatusCutsceneEvent order || track.GetCutscene()?.GetCutsceneManager() is not { } manager)
            return true;
        if (order is CutscenePlayCutsceneEvent)
            Play(manager, track, order.cutsceneName);
        else if (string.IsNullOrEmpty(order.cutsceneName))
            OrderOwn(manager, track, order);
        else if (manager.Find(order.cutsceneName) is { } named)
            Order(manager, named.GetGUID(), order);
        return true;
    }

    private static void Play(CutsceneManager manager, CutsceneTrack track, string? name)
    {
        if (string.IsNullOrEmpty(name))
            return;
        var guid = manager.CreateFrom(track.GetCutscene()!, name);
        if (guid < 0)
            return;
        manager.PlayCutscene(guid);
        track.BindTrackData(new ObjId(guid, CutsceneUserType));
    }

    private static void OrderOwn(CutsceneManager manager, CutsceneTrack track, ACutsceneStatusCutsceneEvent order)
    {
        var bound = track.GetBindOutputDatas();
        // With no bound list the comparison with null is false, so the loop doesn't run.
        for (var i = 0; i < bound?.Count; i++)
        {
            // Find takes the first marked id, so each bound set passes the order to one cutscene
            // at most. A missing list gives 0 and is passed over.
            var started = bound[i].outputDatas.GetObjIds()?.Find(id => id.userType == CutsceneUserType).id ?? 0;
            if (started != 0)
                Order(manager, started, order);
        }
    }

    /// <summary>
    /// The last arm takes whatever is neither stop nor pause. Starts have been sorted out before,
    /// so that is resume; a new subclass would land there too.
    /// </summary>
    private static bool Order(CutsceneManager manager, int guid, ACutsceneStatusCutsceneEvent order) => order switch
    {
        CutsceneStopCutsceneEvent => manager.StopCutscene(guid),
        CutscenePauseCutsceneEvent => manager.PauseCutscene(guid),
        _ => manager.ResumeCutscene(guid),
    };
}
