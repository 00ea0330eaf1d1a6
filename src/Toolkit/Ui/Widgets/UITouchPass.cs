using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Game.Ui;

/// <summary>Lets presses, releases and clicks also reach what lies below the element.</summary>
public class UITouchPass : Behaviour, IPointerDown, IPointerUp, IPointerClick
{
    /// <summary>Whether only elements of the interface get them, not things of the scene.</summary>
    public bool TargetToUI;

    private readonly List<PointerHit> hits = [];
    private bool passing;

    public void OnPressed(PointerEvent e) => PassEvent(e, EventKinds.Down, e);

    public void OnReleased(PointerEvent e) => PassEvent(e, EventKinds.Up, e);

    public void OnClicked(PointerEvent e)
    {
        PassEvent<ISubmit, EventData>(e, EventKinds.Submit, e);
        PassEvent(e, EventKinds.Click, e);
    }

    /// <summary>Sent to the nearest element below, or to the first above that one which handles the kind.</summary>
    private void PassEvent<T, TData>(PointerEvent pointer, EventKind<T, TData> kind, TData data) where T : class where TData : EventData
    {
        // What lies below may belong to this object, and the event would come back.
        if (passing || EventSystem.Current is not { } events)
            return;
        events.Raycast(pointer, hits);
        var own = hits.FindIndex(hit => hit.GameObject == GameObject);
        if (own < 0)
            return;
        var below = hits.FindIndex(own, hit => hit.GameObject != GameObject && (!TargetToUI || hit.GameObject?.Transform is RectTransform));
        if (below < 0)
            return;
        passing = true;
        try
        {
            kind.SendUp(hits[below].GameObject, data);
        }
        finally
        {
            passing = false;
        }
    }
}
