using System;
using System.Runtime.Intrinsics;

namespace Brimhold.Engine;

/// <summary>
/// A rectangle for tests in large numbers. It keeps left, bottom, -right and -top, so that growing takes the smaller
/// of each number, cutting the larger one, and a test is a single comparison of four numbers.
/// </summary>
internal readonly struct Box : IEquatable<Box>
{
    /// <summary>Rounding errors of neighbours that only touch.</summary>
    private const float Slack = 0.01f;

    private readonly Vector128<float> edges;

    private Box(Vector128<float> edges) => this.edges = edges;

    public Box(float left, float bottom, float right, float top) => edges = Vector128.Create(left, bottom, -right, -top);

    public static Box Empty => new(Vector128.Create(float.PositiveInfinity));

    public static Box Everywhere => new(Vector128.Create(float.NegativeInfinity));

    public static Box Of(Rect rect) => new(rect.XMin, rect.YMin, rect.XMax, rect.YMax);

    public Vector4 ToVector4() => new(edges[0], edges[1], -edges[2], -edges[3]);

    public Rect ToRect() => Rect.MinMax(edges[0], edges[1], -edges[2], -edges[3]);

    public bool IsEmpty => !Vector128.LessThanAll(edges + Turned, Vector128<float>.Zero);

    /// <summary>Boxes that only touch don't overlap.</summary>
    public bool Overlaps(in Box other) => Vector128.LessThanAll(edges + other.Turned, Vector128.Create(-Slack));

    public bool Encloses(in Box other) => Vector128.LessThanOrEqualAll(edges, other.edges);

    public Box Add(in Box other) => new(Vector128.Min(edges, other.edges));

    public Box Add(float x, float y) => new(Vector128.Min(edges, Vector128.Create(x, y, -x, -y)));

    public Box Intersect(in Box other) => new(Vector128.Max(edges, other.edges));

    public Box Grow(float distance) => new(edges - Vector128.Create(distance));

    public bool Equals(Box other) => edges.Equals(other.edges);

    public override bool Equals(object? other) => other is Box box && Equals(box);

    public override int GetHashCode() => edges.GetHashCode();

    private Vector128<float> Turned => Vector128.Shuffle(edges, Vector128.Create(2, 3, 0, 1));
}
