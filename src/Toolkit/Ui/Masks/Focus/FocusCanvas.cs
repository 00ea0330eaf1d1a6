using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>Measures elements in the units of the canvas that a hole is cut into.</summary>
public readonly struct FocusCanvas(Canvas canvas)
{
    private readonly RectTransform rect = (RectTransform)canvas.Transform;

    /// <summary>None for a canvas over the screen, whose world is the screen's pixels.</summary>
    private readonly Camera? camera = canvas.GetComponent<Camera>();

    public void GetCorners(Vector3[] corners) => rect.GetWorldCorners(corners);

    /// <summary>(0, 0) for a point that can't be seen.</summary>
    public Vector2 WordToCanvasPos(Vector3 world)
    {
        RectTools.ScreenToLocal(rect, new Vector2(world.x, world.y), camera, out var local);
        return local;
    }

    /// <summary>The middle of an element.</summary>
    public Vector4 CenterOf(Vector3[] corners)
    {
        var middle = WordToCanvasPos(new Vector3((corners[0].x + corners[3].x) / 2, (corners[0].y + corners[1].y) / 2));
        return new Vector4(middle.x, middle.y, 0, 0);
    }

    /// <summary>Of the circle around an element.</summary>
    public float RadiusOf(Vector3[] corners) => Vector2.Distance(WordToCanvasPos(corners[0]), WordToCanvasPos(corners[2])) / 2;

    public Vector2 HalfSizeOf(Vector3[] corners)
    {
        var first = WordToCanvasPos(corners[0]);
        return new Vector2(Vector2.Distance(first, WordToCanvasPos(corners[3])), Vector2.Distance(first, WordToCanvasPos(corners[1]))) / 2;
    }

    public float Distance(Vector3 corner, Vector4 center) => Vector2.Distance(WordToCanvasPos(corner), new Vector2(center.x, center.y));

    /// <summary>Makes half sizes large enough to reach all corners of the canvas.</summary>
    public void Enclose(Vector3[] corners, Vector4 center, ref float x, ref float y)
    {
        for (var i = 0; i < corners.Length; i++)
        {
            ref var size = ref i % 2 == 0 ? ref x : ref y;
            size = MathF.Max(size, Distance(corners[i], center));
        }
    }

    /// <summary>Brings a size nearer to where it will end.</summary>
    /// <returns>whether it still changes</returns>
    public static bool Approach(ref float current, float target, ref float velocity, float smoothTime)
    {
        var next = Maths.SmoothDamp(current, target, ref velocity, smoothTime, Time.DeltaTime);
        if (Maths.Approximately(next, current))
            return false;
        current = next;
        return true;
    }
}
