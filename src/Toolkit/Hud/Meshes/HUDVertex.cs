using Brimhold.Engine;

namespace Brimhold.Toolkit.Hud;

/// <summary>
/// A picture that faces the screen: a point of the world, and corners in pixels from there. They come from a pool and go back to it.
/// The names of corners and colours disagree about up and down: a corner 0 to 3 is <see cref="vecRU"/> with <see cref="clrRD"/>,
/// <see cref="vecRD"/> with <see cref="clrRU"/>, <see cref="vecLD"/> with <see cref="clrLU"/>, <see cref="vecLU"/> with <see cref="clrLD"/>.
/// On the screen these are the lower right, upper right, upper left and lower left.
/// </summary>
public class HUDVertex
{
    private static HUDVertex? s_InvalidList;
    private static int s_nInvalidCount;
    private static int s_nVertexID;

    /// <summary>In the pool or in a chain of the owner's.</summary>
    public HUDVertex? m_pNext;
    private readonly int m_nID = ++s_nVertexID;
    private HUDAnchor? own;
    public bool bShow;
    public Vector2 vecRU, vecRD, vecLD, vecLU;
    public Vector2 uvRD, uvRU, uvLU, uvLD;
    public Color32 clrRD, clrRU, clrLU, clrLD;

    /// <summary>The other end of a line.</summary>
    public Vector3 DirVec;

    /// <summary>From the point, before scaling.</summary>
    public Vector2 Offset;

    /// <summary>Of the offset the part within the item that the picture belongs to. The rest is the item's place.</summary>
    internal Vector2 Own;

    /// <summary>The pieces of a line.</summary>
    public int nDelta;
    public int SpriteID;

    /// <summary>0 for a letter.</summary>
    public int AtlasID;

    /// <summary>0 for a sprite.</summary>
    public char ch;
    public short width, height;
    public HUDMesh? hudMesh;

    /// <summary>Where it was last seen in its mesh.</summary>
    internal int m_hudVertexIndex;
    public HUDGif? hudGif;

    private HUDVertex()
    {
    }

    /// <summary>Its own, or that of all pictures of a title.</summary>
    internal HUDAnchor Anchor { get; private set; } = HUDAnchor.None;

    public Vector3 WorldPos
    {
        get => Anchor.WorldPos;
        set => Anchor.WorldPos = value;
    }

    /// <summary>Added after scaling.</summary>
    public Vector2 Move
    {
        get => Anchor.Move;
        set => Anchor.Move = value;
    }

    public float Scale
    {
        get => Anchor.Scale;
        set => Anchor.Scale = value;
    }

    internal static int FreeCount => s_nInvalidCount;

    /// <summary>The same for as long as the program runs, whoever uses it.</summary>
    public int ID => m_nID;

    public static HUDVertex QueryVertex()
    {
        var taken = QueryVertex(HUDAnchor.None);
        taken.own ??= new HUDAnchor();
        taken.own.Reset();
        taken.Anchor = taken.own;
        return taken;
    }

    /// <summary>One that goes with others.</summary>
    internal static HUDVertex QueryVertex(HUDAnchor anchor)
    {
        var taken = s_InvalidList;
        if (taken is null)
            taken = new HUDVertex();
        else
        {
            s_InvalidList = taken.m_pNext;
            s_nInvalidCount--;
            taken.m_pNext = null;
        }
        taken.bShow = true;
        taken.Anchor = anchor;
        return taken;
    }

    /// <summary>Gives it back, blank. It must have left its mesh before.</summary>
    public static void ReleaseVertex(HUDVertex? p)
    {
        if (p is null)
            return;
        p.hudGif = null;
        p.own?.ForgetMeshes(); // they go with their scene
        p.Anchor = HUDAnchor.None;
        p.DirVec = default;
        p.Offset = default;
        p.nDelta = p.SpriteID = p.AtlasID = 0;
        p.ch = '\0';
        p.Blank();
        p.bShow = false;
        p.m_pNext = s_InvalidList;
        s_InvalidList = p;
        s_nInvalidCount++;
    }

    /// <summary>Shows nothing, wherever it is.</summary>
    internal void Blank()
    {
        width = height = 0;
        vecRU = vecRD = vecLD = vecLU = default;
        uvRU = uvRD = uvLD = uvLU = default;
    }

    /// <summary>Leaves its mesh and goes back to the pool.</summary>
    internal static void Drop(HUDVertex vertex)
    {
        vertex.Detach();
        ReleaseVertex(vertex);
    }

    internal void Detach()
    {
        hudMesh?.EraseHUDVertex(this);
        hudMesh = null;
    }

    /// <summary>Shows the sprite <see cref="SpriteID"/>. One that doesn't exist leaves everything as it was.</summary>
    /// <param name="nWidth">0: the sprite's own.</param>
    /// <param name="clrReset">Untinted.</param>
    public void InitSprite(int nWidth, int nHeight, bool clrReset)
    {
        ch = '\0';
        AtlasID = 0;
        var atlases = CAtlasMng.instance;
        if (atlases.GetSafeSpriteByID(SpriteID) is not { } sprite)
            return;
        AtlasID = sprite.m_nAtlasID;
        width = (short)(nWidth > 0 ? nWidth : (int)(sprite.outer.width + 0.5f));
        height = (short)(nHeight > 0 ? nHeight : (int)(sprite.outer.height + 0.5f));
        var place = ToTexCoords(sprite.outer, atlases.GetAtlasByID(AtlasID));
        vecRU = new Vector2(width, 0);
        vecRD = new Vector2(width, height);
        vecLD = new Vector2(0, height);
        vecLU = default;
        uvRU = new Vector2(place.XMax, place.y);
        uvRD = new Vector2(place.XMax, place.YMax);
        uvLD = new Vector2(place.x, place.YMax);
        uvLU = new Vector2(place.x, place.y);
        if (clrReset)
            SetColor(new Color32(255, 255, 255));
    }

    public void InitChar(in CharacterInfo chInfo)
    {
        width = (short)GetCharWidth(chInfo);
        height = (short)GetCharHeight(chInfo);
        AtlasID = 0;
        vecRU = new Vector2(chInfo.MaxX, chInfo.MinY);
        vecRD = new Vector2(chInfo.MaxX, chInfo.MaxY);
        vecLD = new Vector2(chInfo.MinX, chInfo.MaxY);
        vecLU = new Vector2(chInfo.MinX, chInfo.MinY);
        RebuildCharUV(chInfo);
    }

    /// <summary>The letter has moved within the font's picture.</summary>
    public void RebuildCharUV(in CharacterInfo chInfo)
    {
        uvRU = chInfo.UvBottomRight;
        uvRD = chInfo.UvTopRight;
        uvLD = chInfo.UvTopLeft;
        uvLU = chInfo.UvBottomLeft;
    }

    /// <summary>Becomes one cell of a frame.</summary>
    public void SlicedFill(int nWidth, int nHeight, float fOffsetX, float fOffsetY, float uvL, float uvT, float uvR, float uvB)
    {
        vecLU = new Vector2(fOffsetX, fOffsetY);
        vecRU = new Vector2(fOffsetX + nWidth, fOffsetY);
        vecRD = new Vector2(fOffsetX + nWidth, fOffsetY + nHeight);
        vecLD = new Vector2(fOffsetX, fOffsetY + nHeight);
        uvRU = new Vector2(uvR, uvT);
        uvRD = new Vector2(uvR, uvB);
        uvLD = new Vector2(uvL, uvB);
        uvLU = new Vector2(uvL, uvT);
        ch = '\0';
        SetColor(new Color32(255, 255, 255));
        hudMesh?.VertexDirty();
    }

    public void UpdateColorAlpha(float alpha) => SetAlpha((byte)(int)(alpha * 255));

    internal void SetAlpha(byte alpha) => clrRD.a = clrRU.a = clrLU.a = clrLD.a = alpha;

    internal void SetColor(Color32 color) => clrRD = clrRU = clrLU = clrLD = color;

    /// <summary>From pixels, measured from above, to parts of the texture, measured from below.</summary>
    public static Rect ConvertToTexCoords(Rect rect, int width, int height) =>
        width == 0 || height == 0
            ? rect
            : new Rect(rect.x / width, 1 - rect.YMax / height, rect.width / width, rect.height / height);

    internal static Rect ToTexCoords(Rect rect, UITexAtlas? atlas) =>
        atlas is { m_Coordinates: Coordinates.Pixels } ? ConvertToTexCoords(rect, atlas.texWidth, atlas.texHeight) : rect;

    public static int GetCharWidth(in CharacterInfo chInfo) => chInfo.Advance;

    internal static int GetCharHeight(in CharacterInfo chInfo) => chInfo.MaxY - chInfo.MinY;

    public override int GetHashCode() => m_nID;
}
