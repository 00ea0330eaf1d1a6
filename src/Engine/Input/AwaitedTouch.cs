using System;

namespace Brimhold.Engine;

/// <summary>A touch of a part of the interface, made as soon as a player could: it is in view, stands still, and nothing lies over it.</summary>
internal sealed class AwaitedTouch(string name)
{
    /// <summary>Seconds that it takes to aim.</summary>
    private const double Aiming = 0.15;
    private const float Still = 3; // pixels

    /// <summary>Seconds after which nobody would wait in silence.</summary>
    private const double Late = 5;

    public string Name => name;

    private Vector2 last = new(-1, -1);
    private double since;

    /// <summary>When its turn came; negative: not yet.</summary>
    private double began = -1;
    private string obstacle = "";
    private bool hasTold;

    /// <summary>All later touches of the script wait behind this one.</summary>
    public void TellWhenLate()
    {
        if (began < 0)
            began = Time.UnscaledTime;
        if (hasTold || Time.UnscaledTime - began < Late)
            return;
        hasTold = true;
        EngineLog.Warn($"The input script waits for \"{name}\" to touch it: {obstacle}");
    }

    /// <param name="place">Pixels from the lower left.</param>
    /// <returns>Whether it can be touched now.</returns>
    public bool IsThere(out Vector2 place)
    {
        place = default;
        if (GameObject.Find(name)?.Transform is not RectTransform part || part.GetComponentInParent<Canvas>() is not { } canvas)
            return IsHeldUp("nothing that is shown has this name");
        place = RectTools.WorldToScreen(canvas.EventCamera, part.TransformPoint(part.Rect.Center));
        if (Vector2.Distance(place, last) > Still)
            (last, since) = (place, Time.UnscaledTime);
        if (Time.UnscaledTime - since < Aiming)
            return IsHeldUp("it moves");
        if (!new Rect(0, 0, Screen.Width, Screen.Height).Contains(place))
            return IsHeldUp("it is out of view");
        return IsFree(part, place) || IsHeldUp("something lies over it");
    }

    private bool IsHeldUp(string by)
    {
        obstacle = by;
        return false;
    }

    /// <summary>What takes no touches itself, such as a hand that points at something, says only where.</summary>
    private static bool IsFree(RectTransform part, Vector2 place) =>
        !Array.Exists(part.GetComponentsInChildren<Graphic>(), graphic => graphic.RaycastTarget) || EventSystem.Current?.IsOnTop(part, place) == true;
}
