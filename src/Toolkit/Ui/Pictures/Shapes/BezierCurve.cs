using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>
/// Lets a line renderer follow a chain of cubic curves through moving objects. Each curve has four control points, of which the last is
/// also the first of the next curve.
/// </summary>
public class BezierCurve : Behaviour
{
    private const int SEGMENT_COUNT = 50;

    public List<Transform> controlPoints = [];

    /// <summary>That of the object itself unless set.</summary>
    public LineRenderer? lineRenderer;

    /// <summary>The sorting layer that the line is drawn on.</summary>
    public int layerOrder;

    private int curveCount;
    private bool init;

    /// <summary>Adds control points and begins to draw. Points that don't complete a curve are left out.</summary>
    public void Init(IEnumerable<Transform> transforms)
    {
        if (!init)
            controlPoints = [];
        controlPoints.AddRange(transforms);
        curveCount = (controlPoints.Count - 1) / 3;
        init = true;
    }

    protected override void Start()
    {
        if (!lineRenderer)
            lineRenderer = GetComponent<LineRenderer>();
        if (lineRenderer)
            lineRenderer.SortingLayer = layerOrder;
    }

    protected override void Update()
    {
        if (!init || curveCount < 1 || !lineRenderer || !controlPoints.TrueForAll(static point => point))
            return;
        var count = curveCount * SEGMENT_COUNT;
        if (lineRenderer.PointCount != count)
            lineRenderer.PointCount = count;
        for (var i = 0; i < count; i++)
            lineRenderer.SetPoint(i, PointAt(i / SEGMENT_COUNT * 3, (i % SEGMENT_COUNT + 1f) / SEGMENT_COUNT));
    }

    private Vector3 PointAt(int first, float t)
    {
        var u = 1 - t;
        return controlPoints[first].Position * (u * u * u) + controlPoints[first + 1].Position * (3 * u * u * t)
            + controlPoints[first + 2].Position * (3 * u * t * t) + controlPoints[first + 3].Position * (t * t * t);
    }
}
