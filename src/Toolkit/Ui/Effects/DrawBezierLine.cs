using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>Lays a smooth line through points in the world and can move an object along it.</summary>
public class DrawBezierLine : Behaviour
{
    /// <summary>The line goes through its children.</summary>
    public Transform? BasePoint;

    /// <summary>Points of the line for each child.</summary>
    public int baseCount = 50;

    /// <summary>What moves along the line.</summary>
    public Transform? mobile;

    /// <summary>Notes of the author; not used.</summary>
    public Transform[] KeyPoints = [];

    private LineRenderer? m_pLineRender;
    private List<Vector3> m_vBasePoints = [];
    private List<Vector3> m_vAllPoints = [];
    private float m_fTotalTime;
    private float m_fCurTime;
    private float m_fSpeed;
    private float m_flength;
    private bool m_bIsRun;

    /// <summary>Seconds for the whole way. A motion that is under way changes its pace at once; without a time nothing moves.</summary>
    public float TotalTime
    {
        get => m_fTotalTime;
        set
        {
            m_fTotalTime = value;
            CalcSpeed();
        }
    }

    /// <summary>How much had passed at the last <see cref="Run"/>.</summary>
    public float CurTime { get => m_fCurTime; set => m_fCurTime = value; }

    /// <param name="fTime">Seconds that are left.</param>
    public void Run(float fTime)
    {
        m_fCurTime = m_fTotalTime - fTime;
        m_flength = m_fTotalTime > 0 ? m_fCurTime / m_fTotalTime * m_vAllPoints.Count : 0;
        m_bIsRun = true;
    }

    public void Stop() => m_bIsRun = false;

    /// <summary>Back to the start, without a time.</summary>
    public void Reset() => m_fTotalTime = m_fCurTime = m_fSpeed = m_flength = 0;

    public void CalcSpeed() => m_fSpeed = m_fTotalTime > 0 ? m_vAllPoints.Count / m_fTotalTime : 0;

    /// <summary>Draws the line anew, through the children as they are now.</summary>
    public void InitPoint()
    {
        if (!BasePoint)
            return;
        m_vBasePoints.Clear();
        m_vAllPoints.Clear();
        foreach (var child in BasePoint)
            m_vBasePoints.Add(child.Position);
        GetTrackPoint(m_vBasePoints);
        CalcSpeed();
    }

    /// <summary>Draws a line through the points and adds it to the way of the moving object.</summary>
    public void GetTrackPoint(List<Vector3> points)
    {
        if (!m_pLineRender || points.Count == 0)
            return;
        var controls = PathControlPointGenerator(points);
        var line = new Vector3[Math.Max(0, baseCount) * points.Count];
        for (var i = 0; i < line.Length; i++)
            line[i] = Interp(controls, (float)i / line.Length);
        m_pLineRender.SetPoints(line);
        m_vAllPoints.AddRange(line);
    }

    /// <summary>The points with one more at each end, which tell the line where to come from and where to go.</summary>
    public Vector3[] PathControlPointGenerator(List<Vector3> points)
    {
        if (points.Count < 2)
            return [points[0], points[0], points[0], points[0]];
        var isClosed = points[0] == points[^1];
        return [isClosed ? points[^2] : points[0] * 2 - points[1], .. points, isClosed ? points[1] : points[^1] * 2 - points[^2]];
    }

    /// <param name="t">0 to 1 over the whole line.</param>
    public Vector3 Interp(Vector3[] controls, float t)
    {
        var sections = controls.Length - 3;
        var section = Math.Min((int)MathF.Floor(t * sections), sections - 1);
        var u = t * sections - section;
        var (a, b, c, d) = (controls[section], controls[section + 1], controls[section + 2], controls[section + 3]);
        return ((b * 3 - a - c * 3 + d) * (u * u * u) + (a * 2 - b * 5 + c * 4 - d) * (u * u) + (c - a) * u + b * 2) * 0.5f;
    }

    protected override void Awake()
    {
        m_pLineRender = GetComponent<LineRenderer>();
        if (!m_pLineRender)
            return;
        m_bIsRun = true;
        InitPoint();
        Reset();
    }

    protected override void Update()
    {
        if (!m_bIsRun || m_vAllPoints.Count == 0)
            return;
        m_flength += Time.DeltaTime * m_fSpeed;
        var last = m_vAllPoints.Count - 1;
        if (m_flength >= last)
            (m_flength, m_bIsRun) = (last, false);
        // On the points alone, a slow object would go in jerks.
        var at = Math.Max(0, m_flength);
        var place = Vector3.Lerp(m_vAllPoints[(int)at], m_vAllPoints[Math.Min((int)at + 1, last)], at - (int)at);
        if (mobile && mobile.Position != place)
            mobile.Position = place;
    }

    protected override void OnDestroy()
    {
        m_vBasePoints = [];
        m_vAllPoints = [];
    }
}
