using System;

namespace Brimhold.Engine;

/// <summary>A rectangle as four edges, for tests in large numbers.</summary>
internal struct Box(float left, float bottom, float right, float top) : IEquatable<Box>
{
    /// <summary>Rounding errors of neighbours that only touch.</summary>
    private const float Slack = 0.01f;

    public float Left = left, Bottom = bottom, Right = right, Top = top;

    public static Box Empty => new(float.PositiveInfinity, float.PositiveInfinity, float.NegativeInfinity, float.NegativeInfinity);

    public static Box Everywhere => new(float.NegativeInfinity, float.NegativeInfinity, float.PositiveInfinity, float.PositiveInfinity);

    public static Box Of(Rect rect) => new(rect.XMin, rect.YMin, rect.XMax, rect.YMax);

    public readonly bool IsEmpty => !(Left < Right && Bottom < Top);

    public readonly Rect ToRect() => Rect.MinMax(Left, Bottom, Right, Top);

    /// <summary>Boxes that only touch don't overlap.</summary>
    public readonly bool Overlaps(in Box o) =>
        o.Right > Left + Slack && o.Left < Right - Slack && o.Top > Bottom + Slack && o.Bottom < Top - Slack;

    public readonly bool Encloses(in Box o) => o.Left >= Left && o.Right <= Right && o.Bottom >= Bottom && o.Top <= Top;

    public readonly Box Intersect(in Box o) =>
        new(Math.Max(Left, o.Left), Math.Max(Bottom, o.Bottom), Math.Min(Right, o.Right), Math.Min(Top, o.Top));

    public readonly bool Equals(Box o) => Left == o.Left && Bottom == o.Bottom && Right == o.Right && Top == o.Top;

    public override readonly bool Equals(object? other) => other is Box box && Equals(box);

    public override readonly int GetHashCode() => HashCode.Combine(Left, Bottom, Right, Top);

    public void Add(in Box o)
    {
        Left = Math.Min(Left, o.Left);
        Bottom = Math.Min(Bottom, o.Bottom);
        Right = Math.Max(Right, o.Right);
        Top = Math.Max(Top, o.Top);
    }
}
