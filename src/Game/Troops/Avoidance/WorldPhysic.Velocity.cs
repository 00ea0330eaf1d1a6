using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Game.Troops.Avoidance;

// Which way a walker may go. Each neighbour forbids him the velocities on one side of a line; each of two walkers does half of what keeps
// them apart. Of what is left he takes what comes nearest to his wish.
public partial class WorldPhysic
{
    /// <summary>Seconds in which those who overlap part.</summary>
    private const float m_fTimeStep = 0.25f;

    private const float EscapeFactor = 5;

    /// <summary>To the right, in radians. Else two who walk straight towards each other stand face to face for ever.</summary>
    private const float Sidestep = 0.01f;

    /// <summary>A limit of velocities: allowed is what lies to the left of a point, looking along a direction.</summary>
    public readonly record struct Line(Vector3 direction, Vector3 point)
    {
        /// <returns>how far a velocity lies on the wrong side; below 0 on the right one</returns>
        internal float Violation(Vector3 velocity) => RVOMath.det(direction, point - velocity);
    }

    private readonly List<Line> m_vOrcaLines = [];
    private readonly List<RVONode> m_vDynamicNodes = [];
    private readonly ScanerObser m_ObsScaner = new();

    /// <param name="prefNormalVelocity">His wish; more than 1 counts as 1 when he must give way.</param>
    /// <param name="maxSpeed">What a wish of 1 means.</param>
    /// <param name="timeHorizon">For how many seconds he keeps clear of others.</param>
    /// <param name="timeHorizonObs">The same for obstacles.</param>
    /// <returns>his wish as it is when nobody is near</returns>
    public Vector3 ComputerNewVelocity(
        int nodeId, Vector3 prefNormalVelocity, out bool isCollisioned, float maxSpeed, float timeHorizon, float timeHorizonObs)
    {
        isCollisioned = false;
        if (GetNode(nodeId) is not { } node)
            return Vector3.Zero;
        var speed = maxSpeed > 0 ? maxSpeed : 1;
        isCollisioned = FindNeighbors(node, speed, timeHorizonObs);
        var wish = prefNormalVelocity;
        var trap = isCollisioned && RVOMath.IsZeroXZ(wish) ? m_ObsScaner.FindInside() : null;
        if (trap is not null)
        {
            speed *= EscapeFactor;
            wish = speed * (trap.GetNearestPointOnPolygon(node.m_vPosition, node.m_fPhysicRadius) - node.m_vPosition);
        }
        AddObstacleLines(node, timeHorizonObs);
        var obstacleLines = m_vOrcaLines.Count;
        foreach (var other in m_vDynamicNodes)
            m_vOrcaLines.Add(LineAgainst(node, other, timeHorizon));
        if (m_vOrcaLines.Count == 0)
            return wish;
        var direction = wish.SqrLength > 1 ? wish.Normalized : wish;
        if (trap is null)
            direction = direction * MathF.Cos(Sidestep) + RVOMath.RightOf(direction) * MathF.Sin(Sidestep);
        var velocity = Vector3.Zero;
        var failed = linearProgram2(m_vOrcaLines, speed, direction * speed, false, ref velocity);
        if (failed < m_vOrcaLines.Count)
            linearProgram3(m_vOrcaLines, obstacleLines, failed, speed, ref velocity);
        return node.m_Velocity = RVOMath.OnGround(velocity);
    }

    /// <summary>Whether a walker touches another one, or stands in an obstacle.</summary>
    public bool IsNodeCollisioned(int nodeId, float timeHorizonObs, float maxSpeed) =>
        GetNode(nodeId) is { } node && FindNeighbors(node, maxSpeed > 0 ? maxSpeed : 1, timeHorizonObs);

    /// <returns>whether he touches one of them</returns>
    private bool FindNeighbors(RVONode node, float speed, float timeHorizonObs)
    {
        m_vOrcaLines.Clear();
        m_vDynamicNodes.Clear();
        ComputeObstacleNeighbors(m_ObsScaner, node, RVOMath.sqr(speed * timeHorizonObs + node.m_fPhysicRadius));
        QueryRadius(node, node.m_fPhysicRadius, m_vDynamicNodes, node);
        return m_vDynamicNodes.Count > 0 || m_ObsScaner.IsInsideAny;
    }

    private void AddObstacleLines(RVONode node, float timeHorizonObs)
    {
        foreach (var (_, obstacle) in m_ObsScaner.Neighbors)
        {
            if (obstacle.IsCircle)
                m_vOrcaLines.Add(PartingLine(node, obstacle.point, obstacle.radius, Vector3.Zero, Vector3.Right));
            else if (!m_ObsScaner.IsInside(obstacle) && LineAgainst(node, obstacle, 1 / timeHorizonObs) is { } line)
                m_vOrcaLines.Add(line);
        }
    }

    private static Line LineAgainst(RVONode node, RVONode other, float timeHorizon)
    {
        var rel = RVOMath.OnGround(other.m_vPosition - node.m_vPosition);
        float sqrDistance = rel.SqrLength, reach = node.m_fPhysicRadius + other.m_fPhysicRadius;
        if (sqrDistance <= reach * reach)
        {
            // On the very same spot one goes left and one right.
            return PartingLine(node, other.m_vPosition, other.m_fPhysicRadius, other.m_vSpeed, node.m_nID < other.m_nID ? Vector3.Left : Vector3.Right);
        }
        var relVelocity = RVOMath.OnGround(node.m_vSpeed - other.m_vSpeed);
        var w = relVelocity - rel / timeHorizon;
        var along = Vector3.Dot(w, rel);
        if (along < 0 && along * along > reach * reach * w.SqrLength)
        {
            var length = w.Length;
            return LineBeside(node, w / length, reach / timeHorizon - length);
        }
        var leg = MathF.Sqrt(sqrDistance - reach * reach);
        var direction = RVOMath.det(rel, w) > 0 ? LeftLeg(rel, leg, reach) : -RightLeg(rel, leg, reach);
        var change = direction * Vector3.Dot(relVelocity, direction) - relVelocity;
        return new Line(direction, RVOMath.OnGround(node.m_vSpeed) + change * 0.5f);
    }

    /// <summary>Against one who overlaps the walker already.</summary>
    /// <param name="whenSame">Where the walker goes when nothing else decides it.</param>
    private static Line PartingLine(RVONode node, Vector3 place, float radius, Vector3 speed, Vector3 whenSame)
    {
        var w = RVOMath.OnGround(node.m_vSpeed - speed - (place - node.m_vPosition) / m_fTimeStep);
        var length = w.Length;
        return LineBeside(node, length > RVOMath.RVOEPSILON ? w / length : whenSame, (node.m_fPhysicRadius + radius) / m_fTimeStep - length);
    }

    /// <param name="change">How much faster both together must go that way.</param>
    private static Line LineBeside(RVONode node, Vector3 away, float change) =>
        new(RVOMath.RightOf(away), RVOMath.OnGround(node.m_vSpeed) + away * (change * 0.5f));

    // The tangents from the walker to a circle of that radius.
    private static Vector3 LeftLeg(Vector3 rel, float leg, float radius) =>
        new Vector3(rel.x * leg - rel.z * radius, 0, rel.x * radius + rel.z * leg) / rel.SqrLength;

    private static Vector3 RightLeg(Vector3 rel, float leg, float radius) =>
        new Vector3(rel.x * leg + rel.z * radius, 0, -rel.x * radius + rel.z * leg) / rel.SqrLength;
}
