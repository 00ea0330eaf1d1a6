using Brimhold.Engine;

namespace OpenScripts.GameApp.Line;

/// <summary>
/// A curve from the parent to the object, drawn by a line renderer. Scripts ask for its points and hand them to the line.
/// </summary>
public class BezierCurveParentStart : Behaviour
{
    /// <summary>The object's own unless set.</summary>
    public LineRenderer? lineRenderer;

    /// <summary>The first two bend the curve; in the object's own space.</summary>
    public Vector3[] ControlPointArr = [];

    public int SegmentCount = 50;

    /// <summary>A note for scripts.</summary>
    public float Length;

    private Transform? parentTransform => Transform.Parent;

    public Vector3 CalculateCubicBezierPoint(float t, Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3)
    {
        var u = 1 - t;
        return u * u * u * p0 + 3 * u * u * t * p1 + 3 * u * t * t * p2 + t * t * t * p3;
    }

    /// <param name="t">0 at the parent, 1 at the object.</param>
    /// <returns>For a line in the world the way from the object to the point, else the point in the world.</returns>
    public Vector3 GetCubicBezierPoint(float t)
    {
        if (!lineRenderer || !parentTransform || ControlPointArr.Length < 2)
            return Transform.Position;
        t = Maths.Clamp01(t);
        var (first, second) = (ControlPointArr[0], ControlPointArr[1]);
        if (!lineRenderer.InWorld)
            return Transform.TransformPoint(CalculateCubicBezierPoint(t, -Transform.LocalPosition, first, second, default));
        var end = Transform.Position;
        return CalculateCubicBezierPoint(t, parentTransform.Position, Transform.TransformPoint(first), Transform.TransformPoint(second), end) - end;
    }

    public void SetLineRendererEnabled(bool enabled)
    {
        if (lineRenderer)
            lineRenderer.enabled = enabled;
    }

    protected override void Start()
    {
        if (!lineRenderer)
            lineRenderer = GetComponent<LineRenderer>();
        if (lineRenderer)
            lineRenderer.PointCount = SegmentCount;
    }
}
