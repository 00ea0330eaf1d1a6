using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>Lets presses, releases and clicks also reach what lies below the element.</summary>
public class UITouchPass : Behaviour, IPointerDown, IPointerUp, IPointerClick
{
    /// <summary>Whether only elements of the interface get them, not things of the scene.</summary>
    public bool TargetToUI;

    private readonly List<PointerHit> hits = [];

    /// <summary>What each finger has come down on: who has taken the press until it is let go, and who would get the click.</summary>
    private readonly Dictionary<PointerEvent, (GameObject? Taker, GameObject? Clickable)> presses = [];
    private bool passing;

    public void OnPressed(PointerEvent e)
    {
        if (passing)
            return;
        var below = FindBelow(e);
        var taker = EventKinds.Down.FindHandler(below);
        presses[e] = (taker, EventKinds.Click.FindHandler(below));
        Pass(taker, EventKinds.Down, e);
    }

    public void OnReleased(PointerEvent e)
    {
        if (passing)
            return;
        var taker = LetGo(e);
        var other = EventKinds.Up.FindHandler(FindBelow(e));
        // A button that wasn't pressed has nothing to let go, but somebody may wait for releases alone.
        if (other != taker && (!taker || EventKinds.Down.FindHandler(other) != other))
            Pass(other, EventKinds.Up, e);
    }

    public void OnClicked(PointerEvent e)
    {
        if (passing)
            return;
        var below = FindBelow(e);
        // As without a veil: who comes down on one button and lets go over another one clicks neither.
        if (presses.Remove(e, out var press) && press.Clickable != EventKinds.Click.FindHandler(below))
            return;
        Pass(EventKinds.Submit.FindHandler(below), EventKinds.Submit, e);
        Pass(EventKinds.Click.FindHandler(below), EventKinds.Click, e);
    }

    protected override void OnDisable()
    {
        foreach (var finger in new List<PointerEvent>(presses.Keys))
            LetGo(finger);
        presses.Clear();
    }

    private GameObject? LetGo(PointerEvent finger)
    {
        if (!presses.TryGetValue(finger, out var press) || !press.Taker)
            return null;
        presses[finger] = (null, press.Clickable);
        Pass(press.Taker, EventKinds.Up, finger);
        return press.Taker;
    }

    private GameObject? FindBelow(PointerEvent pointer)
    {
        EventSystem.Current?.Raycast(pointer, hits);
        var own = hits.FindIndex(hit => hit.GameObject == GameObject);
        var below = own < 0 ? -1 : hits.FindIndex(own, hit => hit.GameObject != GameObject && (!TargetToUI || hit.GameObject?.Transform is RectTransform));
        var found = below < 0 ? null : hits[below].GameObject;
        hits.Clear();
        return found;
    }

    private void Pass<T, TData>(GameObject? target, EventKind<T, TData> kind, TData data) where T : class where TData : EventData
    {
        // What lies below may belong to this object, and the event would come back.
        passing = true;
        try
        {
            kind.Send(target, data);
        }
        finally
        {
            passing = false;
        }
    }
}
