using System;

namespace Brimhold.Engine;

/// <summary>Content and scripts use the numbers.</summary>
public enum PathKind
{
    Straight = 0,
    /// <summary>A curve through all points.</summary>
    Smooth = 1,
}

/// <summary>Leads a local position from where it is through a list of points.</summary>
internal sealed class PathTween : Tween
{
    private const int StepsPerPart = 16;

    private readonly Transform target;
    private readonly PathKind kind;

    /// <summary>The start comes first; it is known when the tween begins.</summary>
    private readonly Vector3[] points;

    /// <summary>How long the way is up to each step, so that long and short parts are walked at one pace.</summary>
    private readonly float[] lengths;

    public PathTween(Transform target, ReadOnlySpan<Vector3> points, float seconds, PathKind kind) : base(seconds, target)
    {
        this.target = target;
        this.kind = kind;
        this.points = [default, .. points];
        lengths = new float[points.Length * StepsPerPart + 1];
    }

    private protected override void Begin()
    {
        points[0] = target.LocalPosition;
        var last = points[0];
        for (var i = 1; i < lengths.Length; i++)
        {
            var next = PointAt(i / (float)StepsPerPart);
            lengths[i] = lengths[i - 1] + (next - last).Length;
            last = next;
        }
    }

    private protected override void Apply(float part)
    {
        if (points.Length < 2)
            return;
        var wanted = Maths.Clamp01(part) * lengths[^1];
        var step = Array.BinarySearch(lengths, wanted);
        if (step < 0)
            step = Math.Clamp(~step - 1, 0, lengths.Length - 2);
        var way = step + 1 < lengths.Length ? lengths[step + 1] - lengths[step] : 0;
        target.LocalPosition = PointAt((step + (way > 0 ? (wanted - lengths[step]) / way : 0)) / StepsPerPart);
    }

    /// <param name="place">The number of a point, and a part of the way to the next one.</param>
    private Vector3 PointAt(float place)
    {
        var index = Math.Min((int)place, points.Length - 2);
        var t = place - index;
        Vector3 from = points[index], to = points[index + 1];
        if (kind == PathKind.Straight)
            return from + (to - from) * t;
        // The direction at a point is that between its neighbours; at both ends the way runs out straight.
        var before = index > 0 ? points[index - 1] : from;
        var after = index + 2 < points.Length ? points[index + 2] : to;
        Vector3 leave = (to - before) * 0.5f, arrive = (after - from) * 0.5f;
        var rest = 1 - t;
        return rest * rest * ((1 + 2 * t) * from + t * leave) + t * t * ((3 - 2 * t) * to - rest * arrive);
    }
}
