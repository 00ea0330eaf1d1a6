using System;

namespace Brimhold.Engine;

/// <summary>A curve through points, which things can travel along at an even pace.</summary>
public sealed class SmoothPath : Behaviour
{
    private const int StepsPerPart = 16;

    /// <summary>In the object's own space.</summary>
    [Stored] private Vector3[] points = [];
    [Stored] private bool loops;

    /// <summary>How long the way is up to each step.</summary>
    private float[]? lengths;

    public Vector3[] Points
    {
        get => (Vector3[])points.Clone();
        set => (points, lengths) = ((Vector3[])value.Clone(), null);
    }

    /// <summary>Whether it leads from the last point back to the first.</summary>
    public bool Loops
    {
        get => loops;
        set => (loops, lengths) = (value, null);
    }

    /// <summary>In the units of the object's own space.</summary>
    public float Length => Lengths[^1];

    private int Parts => Math.Max(0, loops ? points.Length : points.Length - 1);

    private float[] Lengths => lengths ??= Measure();

    /// <summary>The place in the world that is that far along the way.</summary>
    public Vector3 PlaceAt(float distance) => Transform.TransformPoint(PointAt(StepAt(distance)));

    /// <summary>Where the way leads there, in the world; zero for a path without length.</summary>
    public Vector3 DirectionAt(float distance)
    {
        var step = StepAt(distance);
        var last = (float)Parts;
        Vector3 from = PointAt(Math.Max(0, step - 0.02f)), to = PointAt(Math.Min(last, step + 0.02f));
        return Transform.TransformVector(to - from).Normalized;
    }

    private float[] Measure()
    {
        var measured = new float[Parts * StepsPerPart + 1];
        var last = PointAt(0);
        for (var i = 1; i < measured.Length; i++)
        {
            var next = PointAt(i / (float)StepsPerPart);
            measured[i] = measured[i - 1] + (next - last).Length;
            last = next;
        }
        return measured;
    }

    /// <returns>the number of a point, and a part of the way to the next one</returns>
    private float StepAt(float distance)
    {
        var wanted = loops && Length > 0 ? Maths.Repeat(distance, Length) : Math.Clamp(distance, 0, Length);
        var step = Array.BinarySearch(Lengths, wanted);
        if (step >= 0)
            return step / (float)StepsPerPart;
        step = ~step - 1;
        return (step + (wanted - Lengths[step]) / (Lengths[step + 1] - Lengths[step])) / StepsPerPart;
    }

    private Vector3 PointAt(float step)
    {
        if (Parts == 0)
            return points.Length > 0 ? points[0] : Vector3.Zero;
        var index = Math.Min((int)step, Parts - 1);
        var t = step - index;
        Vector3 from = Point(index), to = Point(index + 1);
        // The direction at a point is that between its neighbours.
        Vector3 leave = (to - Point(index - 1)) * 0.5f, arrive = (Point(index + 2) - from) * 0.5f;
        var rest = 1 - t;
        return rest * rest * ((1 + 2 * t) * from + t * leave) + t * t * ((3 - 2 * t) * to - rest * arrive);
    }

    private Vector3 Point(int index) =>
        points[loops ? (index + points.Length) % points.Length : Math.Clamp(index, 0, points.Length - 1)];
}
