using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

[Flags]
internal enum TintParts
{
    Color = 1,
    Alpha = 2,
    Both = Color | Alpha,
}

/// <summary>Tints that change over time. A new fade takes over its part of the graphic's tint and leaves the other to the old one.</summary>
internal static class TintFades
{
    private struct Fade
    {
        public Graphic Graphic;
        public TintParts Parts;
        public Color From, To;
        public float Time, Seconds;
        public bool Unscaled;
    }

    private static readonly List<Fade> running = [];

    public static void Start(Graphic graphic, TintParts parts, Color to, float seconds, bool unscaled)
    {
        for (var i = running.Count - 1; i >= 0; i--)
        {
            var old = running[i];
            if (!ReferenceEquals(old.Graphic, graphic))
                continue;
            old.Parts &= ~parts;
            if (old.Parts == 0)
                running.RemoveAt(i);
            else
                running[i] = old;
        }
        if (seconds <= 0)
            graphic.Tint = Replace(graphic.Tint, to, parts);
        else
            running.Add(new Fade { Graphic = graphic, Parts = parts, From = graphic.Tint, To = to, Seconds = seconds, Unscaled = unscaled });
    }

    public static void Advance()
    {
        for (var i = running.Count - 1; i >= 0; i--)
        {
            var fade = running[i];
            fade.Time += fade.Unscaled ? Time.UnscaledDeltaTime : Time.DeltaTime;
            running[i] = fade;
            if (!fade.Graphic.IsDestroyed)
                fade.Graphic.Tint = Replace(fade.Graphic.Tint, Color.Lerp(fade.From, fade.To, fade.Time / fade.Seconds), fade.Parts);
            if (fade.Graphic.IsDestroyed || fade.Time >= fade.Seconds)
                running.RemoveAt(i);
        }
    }

    public static void Reset() => running.Clear();

    private static Color Replace(Color old, Color next, TintParts parts)
    {
        var color = (parts & TintParts.Color) != 0 ? next : old;
        return color with { a = (parts & TintParts.Alpha) != 0 ? next.a : old.a };
    }
}
