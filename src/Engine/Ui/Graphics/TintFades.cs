using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>Graphics whose tint changes over time. A new fade of a graphic takes the place of the old one.</summary>
internal static class TintFades
{
    private struct Fade
    {
        public Graphic Graphic;
        public Color From, To;
        public float Time, Seconds;
        public bool Unscaled;
    }

    private static readonly List<Fade> Running = [];

    public static void Start(Graphic graphic, Color to, float seconds, bool unscaled)
    {
        for (var i = Running.Count - 1; i >= 0; i--)
        {
            if (ReferenceEquals(Running[i].Graphic, graphic))
                Running.RemoveAt(i);
        }
        if (seconds <= 0 || graphic.Tint.Equals(to))
            graphic.Tint = to;
        else
            Running.Add(new Fade { Graphic = graphic, From = graphic.Tint, To = to, Seconds = seconds, Unscaled = unscaled });
    }

    public static void Advance()
    {
        for (var i = Running.Count - 1; i >= 0; i--)
        {
            var fade = Running[i];
            fade.Time += fade.Unscaled ? Time.UnscaledDeltaTime : Time.DeltaTime;
            if (fade.Graphic.IsDestroyed || fade.Time >= fade.Seconds)
                Running.RemoveAt(i);
            else
                Running[i] = fade;
            if (!fade.Graphic.IsDestroyed)
                fade.Graphic.Tint = fade.Time >= fade.Seconds ? fade.To : Color.Lerp(fade.From, fade.To, fade.Time / fade.Seconds);
        }
    }

    public static void Reset() => Running.Clear();
}
