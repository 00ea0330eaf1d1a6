using System;
using Brimhold.Engine;

namespace Brimhold.Game.Troops.Avoidance;

public partial class WorldPhysic
{
    /// <summary>
    /// What an edge forbids a walker: all velocities that bring him to it within the time horizon. They fill a wedge between two legs, cut
    /// off towards the walker. His limit runs along the side of it that is nearest to his velocity.
    /// </summary>
    /// <returns>null when other edges forbid the same</returns>
    private Line? LineAgainst(RVONode node, RVOObstacle obstacle, float invTime)
    {
        RVOObstacle left = obstacle, right = obstacle.next!;
        var radius = node.m_fPhysicRadius;
        Vector3 toLeft = RVOMath.OnGround(left.point - node.m_vPosition), toRight = RVOMath.OnGround(right.point - node.m_vPosition);
        if (IsCovered(toLeft * invTime, toRight * invTime, radius * invTime))
            return null;
        var sqrRadius = radius * radius;
        var edge = toRight - toLeft;
        var along = -Vector3.Dot(toLeft, edge) / edge.SqrLength;
        var touchesLine = (toLeft + edge * along).SqrLength <= sqrRadius;

        // He touches it already, and must not go on towards it.
        if (along < 0 && toLeft.SqrLength <= sqrRadius)
            return left.IsConvex ? new Line(RVOMath.LeftOf(toLeft).Normalized, Vector3.Zero) : null;
        if (along > 1 && toRight.SqrLength <= sqrRadius)
        {
            // The next edge sees to a corner that lies on its side.
            return right.IsConvex && RVOMath.det(toRight, right.unitDir) >= 0 ? new Line(RVOMath.LeftOf(toRight).Normalized, Vector3.Zero) : null;
        }
        if (along is >= 0 and <= 1 && touchesLine)
            return new Line(-left.unitDir, Vector3.Zero);

        // Seen from nearly along the edge, only its nearer corner counts.
        if (touchesLine)
        {
            var nearer = along < 0 ? left : right;
            if (!nearer.IsConvex)
                return null;
            (left, right) = (nearer, nearer);
            toLeft = toRight = along < 0 ? toLeft : toRight;
        }
        var leftLeg = left.IsConvex ? LeftLeg(toLeft, MathF.Sqrt(toLeft.SqrLength - sqrRadius), radius) : -obstacle.unitDir;
        var rightLeg = right.IsConvex ? RightLeg(toRight, MathF.Sqrt(toRight.SqrLength - sqrRadius), radius) : obstacle.unitDir;

        // A leg that leads into the neighbouring edge gives way to that edge, which forbids it itself.
        var isLeftForeign = left.IsConvex && RVOMath.det(leftLeg, -left.prev!.unitDir) >= 0;
        if (isLeftForeign)
            leftLeg = -left.prev!.unitDir;
        var isRightForeign = right.IsConvex && RVOMath.det(rightLeg, right.unitDir) <= 0;
        if (isRightForeign)
            rightLeg = right.unitDir;
        return NearestSide();

        Line? NearestSide()
        {
            var velocity = RVOMath.OnGround(node.m_vSpeed);
            Vector3 leftEnd = toLeft * invTime, rightEnd = toRight * invTime, cutOff = rightEnd - leftEnd;
            var isCorner = left == right;
            var onCutOff = isCorner ? 0.5f : Vector3.Dot(velocity - leftEnd, cutOff) / cutOff.SqrLength;
            float onLeft = Vector3.Dot(velocity - leftEnd, leftLeg), onRight = Vector3.Dot(velocity - rightEnd, rightLeg);
            if ((onCutOff < 0 && onLeft < 0) || (isCorner && onLeft < 0 && onRight < 0))
                return Around(leftEnd);
            if (onCutOff > 1 && onRight < 0)
                return Around(rightEnd);
            var fromCutOff = isCorner || onCutOff is < 0 or > 1 ? float.PositiveInfinity : (velocity - leftEnd - cutOff * onCutOff).SqrLength;
            var fromLeft = onLeft < 0 ? float.PositiveInfinity : (velocity - leftEnd - leftLeg * onLeft).SqrLength;
            var fromRight = onRight < 0 ? float.PositiveInfinity : (velocity - rightEnd - rightLeg * onRight).SqrLength;
            if (fromCutOff <= fromLeft && fromCutOff <= fromRight)
                return Beside(leftEnd, -obstacle.unitDir);
            if (fromLeft <= fromRight)
                return isLeftForeign ? null : Beside(leftEnd, leftLeg);
            return isRightForeign ? null : Beside(rightEnd, -rightLeg);

            Line Around(Vector3 end)
            {
                var away = (velocity - end).Normalized;
                return new Line(RVOMath.RightOf(away), end + away * (radius * invTime));
            }
        }

        Line Beside(Vector3 end, Vector3 direction) => new(direction, end + RVOMath.LeftOf(direction) * (radius * invTime));
    }

    /// <summary>Whether one of the lines so far forbids both ends of an edge, and with them all of it.</summary>
    private bool IsCovered(Vector3 leftEnd, Vector3 rightEnd, float radius)
    {
        foreach (var line in m_vOrcaLines)
        {
            if (RVOMath.det(leftEnd - line.point, line.direction) - radius >= -RVOMath.RVOEPSILON &&
                RVOMath.det(rightEnd - line.point, line.direction) - radius >= -RVOMath.RVOEPSILON)
                return true;
        }
        return false;
    }
}
