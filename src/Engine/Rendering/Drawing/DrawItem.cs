namespace Brimhold.Engine;

/// <summary>One thing to draw: a part of a mesh with a material at a place.</summary>
public struct DrawItem
{
    public Mesh Mesh;
    public int SubMesh;
    public Material Material;
    /// <summary>Read while the frame is drawn, so it must stay as it is until then.</summary>
    public MaterialBlock? Block;
    public Matrix4x4 Matrix;
    /// <summary>When above 0, takes the place of the material's render queue.</summary>
    public int Queue;
    /// <summary>0 to 31; cameras leave out the layers that their culling mask lacks.</summary>
    public int Layer;
    public int SortingLayer;
    public int SortingOrder;
    /// <summary>From the camera along its view direction; farther transparent items are drawn first.</summary>
    public float Distance;
    /// <summary>Keeps the order of items that are equal otherwise.</summary>
    public int Sequence;

    /// <summary>When above 0, copies that are in the stream already take the place of <see cref="Matrix"/>.</summary>
    internal int CopyCount;
    internal int FirstCopy;
    internal bool IgnoresShadows;
    /// <summary>Its shadow changes from frame to frame.</summary>
    internal bool Moves;
}

/// <summary>Something that isn't a renderer but gets drawn, such as the canvases.</summary>
internal interface IDrawSource
{
    /// <param name="camera">null: the screen overlay, which is drawn last, in pixels from the lower left.</param>
    void Collect(Camera? camera, DrawList list);
}
