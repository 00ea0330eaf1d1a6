using System;
using System.Globalization;

namespace Brimhold.Engine;

/// <summary>Starts tweens of what is usually changed over time. Durations are in seconds, ends are those of the whole way.</summary>
public static class Tweens
{
    public static Tween Value(Action<float> setter, float from, float to, float seconds) =>
        new ValueTween<float>(seconds, setter.Target as EngineObject, null, setter, to, Maths.LerpUnclamped) { From = from };

    public static Tween Scale(Transform target, Vector3 to, float seconds) =>
        new ValueTween<Vector3>(seconds, target, () => target.LocalScale, v => target.LocalScale = v, to, Vector3.LerpUnclamped);

    public static Tween Move(Transform target, Vector3 to, float seconds) =>
        new ValueTween<Vector3>(seconds, target, () => target.Position, v => target.Position = v, to, Vector3.LerpUnclamped);

    public static Tween LocalMove(Transform target, Vector3 to, float seconds) =>
        new ValueTween<Vector3>(seconds, target, () => target.LocalPosition, v => target.LocalPosition = v, to, Vector3.LerpUnclamped);

    /// <param name="degrees">Euler angles; the turn takes the shorter way.</param>
    public static Tween LocalRotate(Transform target, Vector3 degrees, float seconds) =>
        new ValueTween<Quaternion>(seconds, target, () => target.LocalRotation, v => target.LocalRotation = v, Quaternion.Euler(degrees), Quaternion.Slerp);

    /// <summary>Moves the local position through the points at an even pace.</summary>
    public static Tween LocalPath(Transform target, ReadOnlySpan<Vector3> points, float seconds, PathKind kind = PathKind.Smooth) =>
        new PathTween(target, points, seconds, kind);

    public static Tween AnchoredMove(RectTransform target, Vector2 to, float seconds) =>
        new ValueTween<Vector2>(seconds, target, () => target.AnchoredPosition, v => target.AnchoredPosition = v, to, static (a, b, t) => a + (b - a) * t);

    public static Tween Color(Graphic target, Color to, float seconds) =>
        new ValueTween<Color>(seconds, target, () => target.Color, v => target.Color = v, to, Blend);

    /// <summary>Adds the difference to the present colour bit by bit, so that several of these at once add up.</summary>
    public static Tween BlendColor(Graphic target, Color to, float seconds)
    {
        var change = to - target.Color;
        var added = default(Color);
        return new ValueTween<float>(seconds, target, null, part =>
        {
            var next = change * part;
            target.Color += next - added;
            added = next;
        }, 1, Maths.LerpUnclamped);
    }

    /// <summary>Runs through the colours of a gradient; the alpha stays.</summary>
    public static Tween Gradient(Graphic target, Gradient colors, float seconds) => new ValueTween<float>(seconds, target, null, part =>
    {
        var color = colors.Evaluate(part);
        target.Color = color with { a = target.Color.a };
    }, 1, Maths.LerpUnclamped).SetEase(Ease.Linear);

    public static Tween Fade(Graphic target, float to, float seconds) =>
        new ValueTween<float>(seconds, target, () => target.Color.a, v => target.Color = target.Color with { a = v }, to, Maths.LerpUnclamped);

    public static Tween Fade(CanvasGroup target, float to, float seconds) =>
        new ValueTween<float>(seconds, target, () => target.Alpha, v => target.Alpha = v, to, Maths.LerpUnclamped);

    public static Tween Fill(Image target, float to, float seconds) =>
        new ValueTween<float>(seconds, target, () => target.FillAmount, v => target.FillAmount = v, to, Maths.LerpUnclamped);

    /// <summary>Types a text over the present one, letter by letter.</summary>
    /// <param name="tags">Tags stay whole and take no time.</param>
    /// <param name="scramble">What stands in place of the letters that are still to come.</param>
    /// <param name="letters">For <see cref="Scramble.Custom"/>.</param>
    public static Tween Type(TextGraphic target, string to, float seconds, bool tags = true, Scramble scramble = Scramble.None, string? letters = null) =>
        new TypingTween(target, to, seconds, tags, scramble, letters).SetEase(Ease.Linear);

    /// <summary>Shows whole numbers from one to another.</summary>
    /// <param name="separators">Groups the digits as the culture does; null is that of the player.</param>
    public static Tween Count(TextGraphic target, int from, int to, float seconds, bool separators = false, CultureInfo? culture = null) =>
        new ValueTween<double>(seconds, target, null, v => target.text = Math.Round(v).ToString(separators ? "N0" : "F0", separators ? culture : CultureInfo.InvariantCulture), to, static (a, b, t) => a + (b - a) * t) { From = from };

    /// <summary>Ends all tweens with that id or target, and the tween itself if it is one. Nothing ends none.</summary>
    /// <param name="complete">Lets them jump to their end first, without the calls that belong to it.</param>
    /// <returns>how many there were</returns>
    public static int Kill(object? idOrTarget, bool complete = false)
    {
        // Most tweens have no id, or no target, which would count as this one.
        if (idOrTarget is null)
            return 0;
        var count = 0;
        foreach (var tween in AnimationSystem.Tweens.Members)
        {
            if (tween is null || !tween.Is(idOrTarget))
                continue;
            tween.Kill(complete);
            count++;
        }
        return count;
    }

    private static Color Blend(Color a, Color b, float t) => a + (b - a) * t;
}
