using Brimhold.Engine;
using Quarn.Runtime.Collections;

namespace Brimhold.Game.Hud;

/// <summary>Stand-in: the lists of a mesh of the head-up display, which will build them.</summary>
public class HUDMesh
{
    public Material? m_mat;
    public TBetterList<Vector3> mVerts = new();

    /// <summary>Added to the positions.</summary>
    public TBetterList<Vector2> mOffset = new();

    public TBetterList<Vector2> mUvs = new();
    public TBetterList<Color32> mCols = new();

    /// <summary>Three for each triangle.</summary>
    public TBetterList<int> mIndices = new();
}
