using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Game.WorldMap;

// The clouds dissolve one after another, those next to the viewer first. Cutscenes lead it, or it runs by itself.
public partial class ClusterCloudEffect
{
    private readonly List<int> m_vDissloveOrder = [];
    private float[] distances = [], along = [];
    private bool m_bDisslove, m_bAutoPlayDisslove, m_bEyeLook;
    private float m_fDissloveTime, m_fDissloveGap = 0.1f, m_fDissloveDuration = 0.5f;
    private Curve? m_DissloveRoateCurve;
    private Vector3 m_DissloveDirection = Vector3.Forward, m_EyeLookPos;

    internal IReadOnlyList<int> DissloveOrder => m_vDissloveOrder;

    private float DissloveDuration => MathF.Max(m_fDissloveDuration, 0.01f);

    public void EnableDisslove(bool bDisslove)
    {
        m_fDissloveTime = 0;
        if (bDisslove)
            CalculateDissloveOrder();
        m_bDisslove = bDisslove;
    }

    /// <summary>Counts only while the clouds dissolve.</summary>
    public void SetDissloveTime(float fTime)
    {
        if (m_bDisslove)
            m_fDissloveTime = fTime;
    }

    /// <param name="dissloveGap">Seconds from one cloud to the next.</param>
    /// <param name="dissloveDuration">Seconds that each one takes.</param>
    /// <param name="eyeLoockPos">Takes the camera's place from now on.</param>
    /// <param name="rotateCurve">How far a cloud turns meanwhile.</param>
    /// <param name="bAutoPlay">Whether time runs by itself.</param>
    public void SetDissloveParam(
        float dissloveGap, float dissloveDuration, Vector3 eyeLoockPos, Vector3 dissloveDir, Curve? rotateCurve, bool bAutoPlay = true)
    {
        (m_fDissloveGap, m_fDissloveDuration, m_EyeLookPos, m_bEyeLook) = (dissloveGap, dissloveDuration, eyeLoockPos, true);
        (m_DissloveDirection, m_DissloveRoateCurve, m_bAutoPlayDisslove) = (dissloveDir, rotateCurve, bAutoPlay);
    }

    public bool isDisslove() => m_bDisslove;

    private void CalculateDissloveOrder()
    {
        if (localOffsets == null)
            return;
        var count = localOffsets.Length;
        if (distances.Length < count)
            (distances, along) = (new float[count], new float[count]);
        var eye = m_bEyeLook ? m_EyeLookPos : Camera.Main is { } camera ? camera.Transform.Position : default;
        var way = m_DissloveDirection.Normalized;
        m_vDissloveOrder.Clear();
        for (var i = 0; i < count; i++)
        {
            var place = PlaceOf(i);
            (distances[i], along[i]) = (Vector3.Distance(place, eye), Vector3.Dot(place, way));
            m_vDissloveOrder.Add(i);
        }
        m_vDissloveOrder.Sort((a, b) => Compare(distances, a, b));
        // Those at about the same distance go along the direction. "About the same" alone is no order that a sort could follow.
        for (int first = 0, next; first < count; first = next)
        {
            for (next = first + 1; next < count && Maths.Approximately(distances[m_vDissloveOrder[first]], distances[m_vDissloveOrder[next]]); next++)
            {
            }
            m_vDissloveOrder.Sort(first, next - first, Comparer<int>.Create((a, b) => Compare(along, a, b)));
        }

        static int Compare(float[] keys, int a, int b) => keys[a].CompareTo(keys[b]) is var order and not 0 ? order : a.CompareTo(b);
    }

    /// <returns>whether effects may begin</returns>
    private bool UpdateDisslove()
    {
        if (!m_bDisslove || m_arrColorExposures == null)
            return !m_bDisslove;
        if (m_bAutoPlayDisslove)
            m_fDissloveTime += Time.FixedStep;
        var ordered = m_vDissloveOrder.Count == m_arrColorExposures.Length;
        for (var i = 0; i < m_arrColorExposures.Length; i++)
        {
            ref var values = ref m_arrColorExposures[ordered ? m_vDissloveOrder[i] : i];
            values.y = Maths.Clamp01((m_fDissloveTime - m_fDissloveGap * i) / DissloveDuration);
            if (m_DissloveRoateCurve is { KeyCount: > 0 } turn)
                values.z = turn.Evaluate(values.y);
        }
        return m_fDissloveTime < DissloveDuration;
    }
}
