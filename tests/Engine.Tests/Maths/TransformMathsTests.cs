/*
 * Pins down the conventions of the maths types: left-handed axes with z forward, Euler angles
 * applied z, x, y, and matrices that multiply column vectors. Rotations come first, then matrices
 * and projections, then rays, boxes and rectangles. Many expected values are worked out by hand or
 * by a second route through the same library, and compared with a small tolerance because the
 * results are rounded floats. Code that builds or reads transforms depends on these conventions,
 * so a changed sign or order here reaches far.
 */
using System;
using Xunit;

namespace Brimhold.Engine.Tests;

public sealed class TransformMathsTests
{
    /// <summary>
    /// Compares the length of the difference, so the tolerance is a distance and not a limit for
    /// each axis.
    /// </summary>
    private static void Near(Vector3 expected, Vector3 actual, float within = 1e-4f) =>
        Assert.True((expected - actual).Length <= within, $"expected {expected}, got {actual}");

    [Theory]
    [InlineData(0, 90, 0, 1, 0, 0)]      // turning right
    [InlineData(90, 0, 0, 0, -1, 0)]     // looking down
    [InlineData(0, 0, 90, 0, 0, 1)]      // rolling keeps the direction
    [InlineData(90, 90, 0, 0, -1, 0)]    // x before y: down stays down
    public void EulerAnglesTurnForwardInTheLeftHandedWay(float x, float y, float z, float fx, float fy, float fz) =>
        Near(new(fx, fy, fz), Quaternion.Euler(x, y, z) * Vector3.Forward);

    /// <summary>
    /// In a product of quaternions the rightmost turns first: 20 about z, then 30 about x, then 50
    /// about y.
    /// </summary>
    [Fact]
    public void EulerAnglesTurnAboutZThenXThenY()
    {
        var steps = Quaternion.AngleAxis(50, Vector3.Up) * Quaternion.AngleAxis(30, Vector3.Right) * Quaternion.AngleAxis(20, Vector3.Forward);
        Assert.True(steps == Quaternion.Euler(30, 50, 20));
    }

    /// <summary>
    /// Goes through 25 values for each axis, 15,625 rotations, including x = 90 and -90, where y
    /// and z turn about the same line. Many triples then mean the same rotation, so the rotations
    /// are compared and not the angles.
    /// </summary>
    [Fact]
    public void EulerAnglesReadBackAsTheSameRotationBetween0And360()
    {
        for (var x = -180; x <= 180; x += 15)
            for (var y = -180; y <= 180; y += 15)
                for (var z = -180; z <= 180; z += 15)
                {
                    var q = Quaternion.Euler(x, y, z);
                    var read = q.EulerAngles;
                    Assert.InRange(Quaternion.Angle(q, Quaternion.Euler(read)), 0, 0.01f);
                    for (var axis = 0; axis < 3; axis++)
                        Assert.True(read[axis] is >= 0 and < 360, $"({x}, {y}, {z}) reads as {read}");
                }
    }

    [Fact]
    public void LookRotationCoversDirectionsWithoutAnUp()
    {
        // A direction this short counts as none and gives the identity.
        Assert.Equal(Quaternion.Identity, Quaternion.LookRotation(new(0, 1e-6f, 0), Vector3.Up));
        // Here the direction runs along the given up, which leaves the roll undefined. The result
        // must still look the right way.
        Near(Vector3.Up, Quaternion.LookRotation(Vector3.Up, Vector3.Up) * Vector3.Forward);
        Near(Vector3.Back, Quaternion.LookRotation(Vector3.Back, Vector3.Back) * Vector3.Forward);
        var tilted = Quaternion.LookRotation(new(1, 2, 3), Vector3.Up);
        Near(new Vector3(1, 2, 3).Normalized, tilted * Vector3.Forward);
        // With the world's up given, the right axis stays level however steep the view.
        Assert.Equal(0, (tilted * Vector3.Right).y, 1e-5f);
    }

    [Fact]
    public void SlerpTurnsEvenlyTheShorterWay()
    {
        Quaternion from = Quaternion.Euler(0, 350, 0), to = Quaternion.Euler(0, 90, 0);
        // From 350 to 90 the shorter way is 100 degrees through 0, so a quarter is 25 degrees.
        Assert.Equal(25, Quaternion.Angle(from, Quaternion.Slerp(from, to, 0.25f)), 1e-2f);
        // 350 + 60 = 410, which reads back as 50.
        Assert.Equal(50, Quaternion.Slerp(from, to, 0.6f).EulerAngles.y, 1e-2f);
        // Shares above 1 are held at 1, so this ends at the target.
        Assert.Equal(0, Quaternion.Angle(to, Quaternion.Slerp(from, to, 7)), 1e-2f);
        // Lerp isn't even along the way, but by symmetry it meets Slerp at the half: 350 + 50 is
        // 40.
        Assert.InRange(Quaternion.Lerp(from, to, 0.5f).EulerAngles.y, 39.9f, 40.1f);
    }

    [Fact]
    public void MatricesAndTheirPartsAgree()
    {
        Vector3 position = new(3, -4, 5), scale = new(2, 3, 0.5f), point = new(0.3f, 0.7f, -2);
        var rotation = Quaternion.Euler(20, 130, 250);
        var m = Matrix4x4.TRS(position, rotation, scale);

        // TRS scales first, then turns, then moves.
        Near(position + rotation * Vector3.Scale(scale, point), m.MultiplyPoint3x4(point));
        Near(point, m.Inverse.MultiplyPoint(m.MultiplyPoint(point)));
        Near(scale, m.LossyScale);
        Assert.InRange(Quaternion.Angle(rotation, m.Rotation), 0, 0.05f);
        // The index is row, then column, so the position is in the last column.
        Assert.Equal(position.y, m[1, 3]);

        var other = Matrix4x4.TRS(new(1, 2, 3), Quaternion.Euler(5, 6, 7), Vector3.One);
        // The right-hand matrix is applied first.
        Near(m.MultiplyPoint(other.MultiplyPoint(point)), (m * other).MultiplyPoint(point));
        // A scale of 0 can't be undone; Inverse then returns the zero matrix and doesn't throw.
        Assert.Equal(default, Matrix4x4.Scale(new(1, 0, 1)).Inverse);
    }

    [Fact]
    public void ProjectionsPutNearAtMinusOneAndFarAtOne()
    {
        var view = Matrix4x4.Perspective(60, 2, 0.5f, 100);
        // Half the height of the view at distance 1, for the full vertical angle of 60 degrees.
        // Half the width is twice that, from the aspect of 2.
        var top = MathF.Tan(30 * Maths.DegToRad);
        Near(new(1, 1, -1), view.MultiplyPoint(new(0.5f * top * 2, 0.5f * top, 0.5f)));
        // Looser than the rest, as rounding weighs more at a distance of 100.
        Near(new(-1, -1, 1), view.MultiplyPoint(new(-100 * top * 2, -100 * top, 100)), 1e-3f);

        var flat = Matrix4x4.Ortho(-4, 4, 0, 2, 1, 11);
        // The left, bottom, near corner goes to -1 on all three axes.
        Near(new(-1, -1, -1), flat.MultiplyPoint(new(-4, 0, 1)));
        Near(new(0, 1, 1), flat.MultiplyPoint(new(0, 2, 11)));
    }

    [Fact]
    public void RaysMeetBoxesAndPlanes()
    {
        var box = new Bounds(new(0, 0, 10), new(2, 4, 6));
        Assert.True(box.Raycast(new(Vector3.Zero, new(0, 0, 5)), out var distance));
        // The box reaches from z = 7 to 13. The ray's direction was given with length 5, so the
        // result shows that distances are in world units and not in multiples of it.
        Assert.Equal(7, distance, 1e-4f);
        Assert.False(box.Raycast(new(Vector3.Zero, Vector3.Back), out _));
        // The box is only 1 wide to each side of its centre, so a ray at x = 1.5 passes it.
        Assert.False(box.Raycast(new(new(1.5f, 0, 0), Vector3.Forward), out _));
        // A ray that starts inside hits at once, with distance 0.
        Assert.True(box.Raycast(new(new(0, 0, 9), Vector3.Right), out distance));
        Assert.Equal(0, distance);

        // Seen from above, clockwise: the normal points up.
        var ground = new Plane(new(0, 1, 0), new(0, 1, 1), new(1, 1, 0));
        Near(Vector3.Up, ground.Normal);
        Assert.True(ground.Raycast(new(new(0, 5, 0), new(0, -1, 1)), out distance));
        // The ray falls from 5 to 1 and goes forward as far as it falls, which makes 4 * sqrt 2
        // along the slope.
        Assert.Equal(4 * MathF.Sqrt(2), distance, 1e-4f);
        // A ray parallel to the plane never meets it.
        Assert.False(ground.Raycast(new(new(0, 5, 0), Vector3.Forward), out _));
    }

    [Fact]
    public void SettingOneEdgeKeepsTheOpposite()
    {
        var box = new Bounds(Vector3.Zero, new(2, 2, 2)) { Min = new(-3, -1, 0) };
        Near(Vector3.One, box.Max);
        Near(new(-3, -1, 0), box.Min);

        var rect = new Rect(1, 2, 3, 4) { XMin = 0, YMax = 10 };
        // The rectangle covered x 1 to 4 and y 2 to 6. Moving XMin to 0 widens it to 4, and moving
        // YMax to 10 makes it 8 high.
        Assert.Equal(new Rect(0, 2, 4, 8), rect);
        // The lower edges belong to the rectangle, the upper ones don't, so neighbours that touch
        // never both contain a point.
        Assert.True(rect.Contains(new(0, 2)));
        Assert.False(rect.Contains(new(4, 5)));
        Assert.False(rect.Contains(new(1, 10)));
    }

    [Fact]
    public void TurnedBoxesStayInsideTheirNewBounds()
    {
        var box = new Bounds(new(1, 0, 0), new(2, 2, 2));
        var turned = box.Transformed(Matrix4x4.Rotate(Quaternion.Euler(0, 45, 0)));
        // Turned by 45 degrees, both half sides add to x: cos 45 + sin 45 = sqrt 2. The turn is
        // about y, so the height stays.
        Assert.Equal(MathF.Sqrt(2), turned.Extents.x, 1e-4f);
        Assert.Equal(1, turned.Extents.y, 1e-4f);
    }
}
