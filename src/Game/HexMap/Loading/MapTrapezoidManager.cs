using Brimhold.Engine;
using Quarn.Runtime;

namespace HexTiles;

/// <summary>Knows which part of the map's ground the camera sees, and answers whether something lies in it.</summary>
public class MapTrapezoidManager : TSingleton<MapTrapezoidManager>
{
    /// <summary>Where the view's corners and its centre meet the ground, in the world.</summary>
    public Vector3 pointOnMap_lb, pointOnMap_rb, pointOnMap_lt, pointOnMap_rt, pointOnMap_c;

    /// <summary>How far the corners of what counts as seen lie outside the view, in world units.</summary>
    public int ViewTrapezoidExt = 8;

    /// <summary>The rectangle around the view on the ground: x, and z as y.</summary>
    public Rect ViewRect;

    /// <summary>By how much <see cref="ViewRect"/> is larger on each side, in world units.</summary>
    public int ViewRectExt = 5;

    /// <summary>The cell in the middle of the view.</summary>
    public HexCoords HexCoordsOnMap_c;

    /// <summary>How many cells it is from there to the farthest corner.</summary>
    public int EyeHexRange;

    public CullMode ViewCullMode;

    public void InitMap(HexTileMap worldMap)
    {
    }

    /// <returns>whether the view was measured anew: the camera has turned or gone far enough, or it is forced</returns>
    public bool UpdateCameraView(bool bForce) => false;

    /// <summary>Where the ray through a point of the view meets the ground.</summary>
    public void GetPointOnMapByViewPort(out Vector3 point, Camera camera, Vector3 viewport) => point = default;

    public bool PointInView(Vector3 point) => false;

    /// <param name="rect">On the ground: x, and z as y.</param>
    public bool Overlaps(Rect rect) => false;

    /// <param name="delta">How many cells farther than the farthest corner still count as seen.</param>
    public bool InView(HexCoords hexCoords, int delta) => false;
}
