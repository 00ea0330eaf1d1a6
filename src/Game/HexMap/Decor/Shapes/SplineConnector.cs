using System.Collections.Generic;
using Brimhold.Engine;

namespace HexTiles;

/// <summary>Gathers the markers at the ends and sides of a ribbon that other ribbons are joined to.</summary>
public class SplineConnector : Behaviour
{
    public int VertsInShape = 7;
    public List<Transform> BeginVextexes = [], EndVextexes = [], LeftVextexes = [], RightVextexes = [];
    public RamSpline? BeginningSpline, EndingSpline, LeftSpline, RightSpline;
    public E_ConnectPosition ConnectPos;
    public GameObject? beginningObject, endingObject, leftObject, rightObject;

    protected override void Start() => Match();

    /// <summary>Finds the markers by the names of the objects that hold them.</summary>
    public void Match()
    {
        ClearMarkers();
        for (var i = 0; i < Transform.ChildCount; i++)
        {
            var child = Transform.GetChild(i).GameObject;
            if (child.Name.Contains("begin"))
                Gather(beginningObject = child, BeginVextexes);
            else if (child.Name.Contains("end"))
                Gather(endingObject = child, EndVextexes);
            else if (child.Name.Contains("left"))
                Gather(leftObject = child, LeftVextexes);
            else if (child.Name.Contains("right"))
                Gather(rightObject = child, RightVextexes);
        }
    }

    /// <summary>Finds the markers by their order, after a first child that is none: begin, end, left, right.</summary>
    public void Init()
    {
        if (BeginVextexes.Count > 0)
            return;
        ClearMarkers();
        for (var i = 1; i < Transform.ChildCount; i++)
        {
            var markers = ((i - 1) / VertsInShape) switch
            {
                0 => BeginVextexes,
                1 => EndVextexes,
                2 => LeftVextexes,
                _ => RightVextexes,
            };
            markers.Add(Transform.GetChild(i));
        }
    }

    /// <returns>The markers of the end or side that is joined to this ribbon; null when none is.</returns>
    public List<Transform>? GetVertexes(RamSpline spline)
    {
        if (BeginningSpline == spline)
            return BeginVextexes;
        if (EndingSpline == spline)
            return EndVextexes;
        if (LeftSpline == spline)
            return LeftVextexes;
        return RightSpline == spline ? RightVextexes : null;
    }

    private void ClearMarkers()
    {
        BeginVextexes.Clear();
        EndVextexes.Clear();
        LeftVextexes.Clear();
        RightVextexes.Clear();
    }

    private static void Gather(GameObject holder, List<Transform> markers)
    {
        for (var i = 0; i < holder.Transform.ChildCount; i++)
            markers.Add(holder.Transform.GetChild(i));
    }
}
