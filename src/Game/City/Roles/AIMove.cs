using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Game.City;

/// <summary>Leads one role along a path, leg by leg. It turns at each point and stands exactly on the last one.</summary>
public class AIMove(Transform? transform, InnerCityRole? role)
{
    private const float Arrived = 1e-4f, SmallestTurn = 0.001f, Displaced = 0.01f, SameHeading = 0.999f;

    /// <summary>What is left of the path, the next point first.</summary>
    public List<Vector3> pathList = [];

    private readonly Transform? m_Transofrm = transform;
    private Vector3 m_vMoveTo, m_vStep, m_vDelta;
    private Vector3 expected, heading;
    private bool m_bMoveing, isGivenUp;
    private float m_fSpeedUp = 1;

    /// <summary>World units in a second.</summary>
    public float m_fSpeed { get; set; } = 20;

    public float SpeedUp
    {
        set => m_fSpeedUp = value;
    }

    public bool IsEnd => pathList.Count == 0 && !m_bMoveing;

    /// <param name="time">Seconds.</param>
    public void Update(float time)
    {
        if (!m_Transofrm)
            return;
        if (m_bMoveing)
            TakeUpFromHere();
        if (!m_bMoveing && pathList.Count > 0 && !Begin(true) && pathList.Count == 0)
        {
            End();
            return;
        }
        if (time == 0 || !m_bMoveing)
            return;
        Step(time);
        if (m_vDelta.SqrLength <= Arrived)
        {
            if (pathList.Count == 0)
            {
                End();
                return;
            }
            if (Begin(false))
                Step(time);
            else if (pathList.Count == 0)
            {
                End();
                return;
            }
        }
        Place((m_Transofrm.Position + m_vStep) with { y = m_Transofrm.Position.y });
    }

    /// <summary>The points that are left are forgotten; a leg that is under way is finished with the next walk.</summary>
    public void GiveUp()
    {
        pathList.Clear();
        isGivenUp = m_bMoveing;
    }

    /// <summary>Where the leg under way leads; null while he stands.</summary>
    public Vector3? LegEnd => m_bMoveing ? m_vMoveTo : null;

    public void EndLeg() => (m_bMoveing, m_vStep) = (false, Vector3.Zero);

    private bool Begin(bool onlyRealTurns)
    {
        var place = m_Transofrm!.Position;
        m_vMoveTo = pathList[0];
        pathList.RemoveAt(0);
        m_bMoveing = !m_vMoveTo.Equals(place);
        if (m_bMoveing)
            Aim(place, onlyRealTurns);
        else
            m_vStep = Vector3.Zero;
        return m_bMoveing;
    }

    private void Aim(Vector3 place, bool onlyRealTurns)
    {
        m_vMoveTo.y = place.y;
        m_vDelta = m_vMoveTo - place;
        (expected, isGivenUp) = (place, false);
        if (!onlyRealTurns || Math.Abs(m_vDelta.x) > SmallestTurn || Math.Abs(m_vDelta.z) > SmallestTurn)
            m_Transofrm!.Rotation = Quaternion.LookRotation(m_vDelta);
        heading = m_Transofrm!.Forward;
    }

    private void Step(float time)
    {
        m_vStep = m_Transofrm!.Forward * (m_fSpeed * m_fSpeedUp * time);
        m_vDelta.x = Rest(m_vStep.x, m_vDelta.x);
        m_vDelta.z = Rest(m_vStep.z, m_vDelta.z);
    }

    private static float Rest(float step, float way) => Math.Abs(step) >= Math.Abs(way) ? 0 : way - step;

    /// <summary>In the middle of a leg somebody may have put the role elsewhere or turned it, and it would never arrive.</summary>
    private void TakeUpFromHere()
    {
        var place = m_Transofrm!.Position;
        float x = place.x - expected.x, z = place.z - expected.z;
        var isPlaced = x * x + z * z > Displaced;
        if (isPlaced && isGivenUp)
            EndLeg();
        else if (isPlaced || Vector3.Dot(m_Transofrm.Forward, heading) < SameHeading)
            Aim(place, true);
    }

    private void Place(Vector3 place)
    {
        expected = place;
        role?.SetPosition(place, false);
    }

    /// <summary>Whoever is told may send the role on, so it must have arrived by then.</summary>
    private void End()
    {
        EndLeg();
        Place(m_vMoveTo);
        role?.OnWayEnd();
    }
}
