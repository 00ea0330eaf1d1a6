using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Game.Cutscene;

/// <summary>A place on a curved way, and how the line is drawn there.</summary>
public struct PathPoint
{
    /// <summary>In the world, like the angles, which are degrees.</summary>
    public Vector3 position;
    public Vector3 eulerAngle;
    public Vector3 scale;
    /// <summary>Where the line comes from, as seen from the point.</summary>
    public Vector3 inTan;
    /// <summary>Where it goes on to.</summary>
    public Vector3 outTan;
}

/// <summary>A curved way through points, along which one gets on evenly.</summary>
public struct PathCurve : IDisposable
{
    private const float ChordLength = 0.05f;
    private const int CoarseChords = 10, FewestChords = 20, MostChords = 200, SearchChords = 30;

    /// <summary>From here on one has arrived.</summary>
    private const float Arrived = 0.98f;

    private PathPoint[]? m_vPoints;
    private List<float>? m_SegmentLengths;
    private float m_TotalLength;

    /// <summary>A state on the way.</summary>
    public struct Point
    {
        public static readonly Point DEF = new() { rot = Quaternion.Identity, scale = Vector3.One, useRot = true };

        public Vector3 position;
        public Quaternion rot;
        public Vector3 scale;
        /// <summary>false where the way has no direction.</summary>
        public bool useRot;
    }

    public void Set(PathPoint[]? vPoints)
    {
        m_vPoints = vPoints;
        m_TotalLength = 0;
        m_SegmentLengths?.Clear();
        if (vPoints is { Length: > 2 })
            CalculateCurveLengths(vPoints);
    }

    public void CalculateCurveLengths(PathPoint[] points)
    {
        m_SegmentLengths ??= ListPool<float>.Get();
        m_SegmentLengths.Clear();
        m_TotalLength = 0;
        for (var i = 0; i + 1 < points.Length; i++)
        {
            // A damaged point has no length that could be divided into chords.
            var chords = MathF.Ceiling(LengthOf(points, i, CoarseChords) / ChordLength);
            var length = LengthOf(points, i, chords < MostChords ? Math.Max((int)chords, FewestChords) : MostChords);
            m_SegmentLengths.Add(length);
            m_TotalLength += length;
        }
    }

    /// <summary>Finds the place that lies so far from the way's beginning.</summary>
    /// <param name="segIdx">-1 when the lengths aren't known.</param>
    public readonly void GetUniformT(PathPoint[] points, float distance, out int segIdx, out float localT)
    {
        (segIdx, localT) = (-1, 0);
        if (m_SegmentLengths is not { Count: > 0 } lengths)
            return;
        segIdx = 0;
        while (segIdx < lengths.Count - 1 && distance > lengths[segIdx])
            distance -= lengths[segIdx++];
        var from = points[segIdx].position;
        for (var k = 0; k < SearchChords; k++)
        {
            var to = Bezier(points, segIdx, (k + 1) / (float)SearchChords);
            var chord = Vector3.Distance(from, to);
            if (distance <= chord)
            {
                localT = (k + (chord > 0 ? distance / chord : 0)) / SearchChords;
                return;
            }
            distance -= chord;
            from = to;
        }
        localT = 1;
    }

    /// <param name="normalTime">0 at the beginning of the way, 1 at its end.</param>
    /// <param name="bPathFoward">Looks along the way, not as the points say.</param>
    /// <returns>false without a way.</returns>
    public readonly bool Evaluate(float normalTime, ref Point point, bool bPathFoward)
    {
        point = Point.DEF;
        if (m_vPoints is not { } points)
            return false;
        var t = Maths.Clamp01(normalTime);
        if (points.Length == 0)
            return true;
        if (points.Length == 1 || points.Length > 2 && t >= Arrived)
        {
            ref readonly var last = ref points[^1];
            (point.position, point.rot, point.scale) = (last.position, Quaternion.Euler(last.eulerAngle), last.scale);
            return true;
        }
        var index = 0;
        if (points.Length > 2)
            GetUniformT(points, t * m_TotalLength, out index, out t);
        ref readonly var from = ref points[index];
        ref readonly var to = ref points[index + 1];
        point.position = Bezier(points, index, t);
        point.scale = Vector3.Lerp(from.scale, to.scale, t);
        if (!bPathFoward)
        {
            point.rot = Quaternion.Lerp(Quaternion.Euler(from.eulerAngle), Quaternion.Euler(to.eulerAngle), t);
            return true;
        }
        var ahead = Bezier(points, index, MathF.Min(t + 0.01f, 1)) - point.position;
        point.useRot = ahead != default;
        if (point.useRot)
            point.rot = Quaternion.LookRotation(ahead);
        return true;
    }

    public void Dispose()
    {
        ListPool<float>.Release(m_SegmentLengths);
        m_SegmentLengths = null;
    }

    private static Vector3 Bezier(PathPoint[] points, int segment, float t)
    {
        ref readonly var from = ref points[segment];
        ref readonly var to = ref points[segment + 1];
        return CutsceneUtil.Bezier(from.position, from.position + from.outTan, to.position + to.inTan, to.position, t);
    }

    private static float LengthOf(PathPoint[] points, int segment, int chords)
    {
        var length = 0f;
        var from = points[segment].position;
        for (var k = 1; k <= chords; k++)
        {
            var to = Bezier(points, segment, k / (float)chords);
            length += Vector3.Distance(from, to);
            from = to;
        }
        return length;
    }
}
