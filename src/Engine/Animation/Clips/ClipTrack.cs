using System;

namespace Brimhold.Engine;

/// <summary>
/// Changes one value of one component over time. The curves are those of the value's parts: a single number has x only, a
/// colour's red to alpha are x to w. A part without a curve stays as it is.
/// </summary>
[Serializable]
public sealed class ClipTrack
{
    /// <summary>From the object that plays the clip down to the one that changes, as "a/b"; empty for itself.</summary>
    public string path = "";

    /// <summary>The component's class, or GameObject.</summary>
    public string component = nameof(Transform);

    /// <summary>A public field or property, whatever its case: localPosition, alpha, enabled.</summary>
    public string member = "";

    public Curve? x, y, z, w;

    /// <summary>For a member that is a sprite: the pictures that follow each other, in order of time.</summary>
    public SpriteKey[] sprites = [];

    internal float End
    {
        get
        {
            var end = sprites.Length > 0 ? sprites[^1].time : 0;
            foreach (var curve in (ReadOnlySpan<Curve?>)[x, y, z, w])
            {
                if (curve is { KeyCount: > 0 })
                    end = Math.Max(end, curve.Keys[^1].time);
            }
            return end;
        }
    }

    internal void Sample(float time, ref Vector4 value)
    {
        if (x is { KeyCount: > 0 })
            value.x = x.Evaluate(time);
        if (y is { KeyCount: > 0 })
            value.y = y.Evaluate(time);
        if (z is { KeyCount: > 0 })
            value.z = z.Evaluate(time);
        if (w is { KeyCount: > 0 })
            value.w = w.Evaluate(time);
    }

}

[Serializable]
public struct SpriteKey(float time, Sprite? sprite)
{
    public float time = time;
    public Sprite? sprite = sprite;

    /// <returns>the index of the key that counts at that time</returns>
    internal static int Find(SpriteKey[] keys, float time)
    {
        var index = 0;
        while (index + 1 < keys.Length && keys[index + 1].time <= time)
            index++;
        return index;
    }
}
