using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Hud;

/// <summary>
/// All pictures of one atlas, or all letters, in one mesh. Each corner is stored as its point of the world and an offset in pixels,
/// which the shader adds after the projection: so a moving camera alone changes nothing here.
/// </summary>
public partial class HUDMesh
{
    private const string MeshName = "hud_mesh";

    private static Camera? s_mainCamera;
    private static bool s_bEnterGame;

    protected static float s_fCameraScaleX { get; } = 1;

    protected static float s_fCameraScaleY { get; } = 1;

    public Mesh? m_Mesh;
    public Material? m_mat;
    protected UIFont? mFont;

    /// <summary>The point of the world, four times for each picture.</summary>
    public BetterList<Vector3> mVerts = new();

    /// <summary>In pixels from there.</summary>
    public BetterList<Vector2> mOffset = new();
    public BetterList<Vector2> mUvs = new();
    public BetterList<Color32> mCols = new();

    /// <summary>Three for each triangle.</summary>
    public BetterList<int> mIndices = new();

    protected float m_Scale = 1;

    /// <summary>In the order in which they are drawn, with gaps where some have left.</summary>
    protected readonly BetterList<HUDVertex?> m_SpriteVertex = new();
    private int m_nOldSpriteNumb;
    private bool m_bQueryTexture;
    private int mAtlasID;
    private bool mDirty, placesDirty;
    private bool mHaveNullVertex;

    /// <summary>Lower ones are drawn first.</summary>
    public int Layer { get; set; }

    /// <summary>0 for letters.</summary>
    public int AtlasID => mAtlasID;

    /// <summary>Gaps count, too.</summary>
    public int SpriteNumb => m_SpriteVertex.size;

    public int OldSpriteNumb => m_nOldSpriteNumb;

    public bool IsDirty() => mDirty || placesDirty;

    /// <summary>Pictures have come, gone or changed; that some have moved doesn't count.</summary>
    internal bool HasChanged => mDirty;

    public void VertexDirty() => mDirty = true;

    internal void PlacesDirty() => placesDirty = true;

    /// <summary>The caller notes the mesh in the picture.</summary>
    public void PushHUDVertex(HUDVertex v)
    {
        v.Anchor.Join(this);
        Append(v);
    }

    /// <summary>For one whose anchor knows the mesh.</summary>
    internal void Append(HUDVertex v)
    {
        v.m_hudVertexIndex = m_SpriteVertex.size;
        m_SpriteVertex.Add(v);
        mDirty = true;
        if (m_bQueryTexture || mAtlasID == 0)
            return;
        m_bQueryTexture = true;
        OnLoadHudAtlas();
    }

    public void EraseHUDVertex(HUDVertex v)
    {
        var at = v.m_hudVertexIndex;
        if ((uint)at >= (uint)m_SpriteVertex.size || m_SpriteVertex.buffer![at]?.ID != v.ID)
        {
            at = m_SpriteVertex.size - 1;
            while (at >= 0 && m_SpriteVertex.buffer![at]?.ID != v.ID)
                at--;
        }
        if (at < 0)
            return;
        m_SpriteVertex.buffer![at] = null;
        mDirty = mHaveNullVertex = true;
    }

    /// <summary>The pictures themselves belong to others.</summary>
    public void CleanAllVertex()
    {
        m_SpriteVertex.ClearAnSetNull();
        mDirty = true;
        mHaveNullVertex = false;
    }

    public void FastClearVertex() => CleanAllVertex();

    /// <summary>Builds the mesh anew if a picture has changed.</summary>
    public void UpdateLogic()
    {
        if (placesDirty && !mDirty)
            mDirty = !FollowAnchors();
        placesDirty = false;
        if (!mDirty)
            return;
        mDirty = false;
        if (mHaveNullVertex)
        {
            mHaveNullVertex = false;
            m_SpriteVertex.ClearNullItem();
        }
        UpdateMesh();
        m_nOldSpriteNumb = m_SpriteVertex.size;
    }

    /// <summary>Writes all pictures that are shown.</summary>
    public virtual void FillVertex()
    {
        var pictures = m_SpriteVertex.buffer.AsSpan(0, m_SpriteVertex.size);
        var most = pictures.Length;
        // The lists never get larger than they must be; who counts has to look at every picture.
        if (4 * most > (mVerts.buffer?.Length ?? 0))
        {
            most = 0;
            foreach (var picture in pictures)
                most += picture is { bShow: true } ? 1 : 0;
        }
        PrepareWrite(4 * most);
        groups.Clear();
        owners.Clear();
        corners.CleanPreWrite(4 * most);
        Span<Vector2> shapes = corners.buffer, uvs = mUvs.buffer;
        Span<Color32> colors = mCols.buffer;
        HUDAnchor? anchor = null;
        var at = 0;
        for (var i = 0; i < pictures.Length; i++)
        {
            if (pictures[i] is not { } picture)
                continue;
            if (!ReferenceEquals(anchor, picture.Anchor))
            {
                anchor = picture.Anchor;
                owners.Add(new Group(anchor, i));
                groups.Add(new Group(anchor, at));
            }
            if (picture.m_hudVertexIndex != i)
                picture.m_hudVertexIndex = i;
            if (!picture.bShow)
                continue;
            var offset = picture.Offset;
            var shape = shapes.Slice(at, 4);
            (shape[0], shape[1], shape[2], shape[3]) = (picture.vecRU + offset, picture.vecRD + offset, picture.vecLD + offset, picture.vecLU + offset);
            var uv = uvs.Slice(at, 4);
            (uv[0], uv[1], uv[2], uv[3]) = (picture.uvRU, picture.uvRD, picture.uvLD, picture.uvLU);
            var color = colors.Slice(at, 4);
            (color[0], color[1], color[2], color[3]) = (picture.clrRD, picture.clrRU, picture.clrLU, picture.clrLD);
            at += 4;
        }
        mVerts.size = mOffset.size = mUvs.size = mCols.size = corners.size = at;
        if (at > 0)
            PlaceGroups();
        else
            Blank();
    }

    private void Blank()
    {
        mVerts.buffer.AsSpan().Clear();
        mOffset.buffer.AsSpan().Clear();
        mUvs.buffer.AsSpan().Clear();
        mCols.buffer.AsSpan().Clear();
    }

    /// <summary>Empties the lists and makes room for this many corners. Without any, what was there is blanked.</summary>
    protected void PrepareWrite(int nVertexNumb)
    {
        if (nVertexNumb == 0)
            Blank();
        mVerts.CleanPreWrite(nVertexNumb);
        mOffset.CleanPreWrite(nVertexNumb);
        mUvs.CleanPreWrite(nVertexNumb);
        mCols.CleanPreWrite(nVertexNumb);
    }

    /// <summary>
    /// Fills the lists and hands them to the engine, spare room included: its corners all lie on the last one, so that nothing
    /// of it is seen and the triangles needn't change with every picture that comes or goes.
    /// </summary>
    protected void UpdateMesh()
    {
        var before = mVerts.size;
        FillVertex();
        int written = mVerts.size, room = mVerts.buffer?.Length ?? 0;
        if (written > 0 && written < room)
        {
            RepeatPlaces(written);
            Repeat(mUvs, written);
            Repeat(mCols, written);
        }
        mVerts.size = mOffset.size = mUvs.size = mCols.size = room;
        var changed = room != before;
        // For the spare room, too: it may be filled later.
        if (changed)
            AdjustIndexs(room);
        var mesh = MakeMesh();
        if (mVerts.buffer is null)
            return;
        if (mesh.VertexCount != room)
        {
            mesh.Clear();
            changed = true;
        }
        mesh.SetPositions(mVerts.buffer);
        mesh.SetUvs(0, mUvs.buffer);
        mesh.SetUvs(1, mOffset.buffer);
        mesh.SetColors(mCols.buffer);
        if (changed)
            mesh.SetTriangles(mIndices.buffer);
    }

    /// <summary>The engine's mesh, which scene objects may show, too; made if there is none.</summary>
    protected Mesh MakeMesh() =>
        m_Mesh ? m_Mesh : m_Mesh = new Mesh { Name = MeshName, IsDynamic = true, Flags = ObjectFlags.NeverSaved | ObjectFlags.KeepWhenUnused };

    /// <summary>Draws it where its corners are. Nothing happens without any.</summary>
    internal void RecordTo(CommandList commands)
    {
        if (SpriteNumb > 0 && mVerts.size > 0 && m_Mesh && m_mat && m_mat.Shader)
            commands.DrawMesh(m_Mesh, Matrix4x4.Identity, m_mat);
    }

    private static void Repeat<T>(BetterList<T> list, int written) => list.buffer.AsSpan(written).Fill(list.buffer![written - 1]);

    protected void AdjustIndexs(int nVertexCount)
    {
        mIndices.CleanPreWrite(mVerts.size / 4 * 6);
        Span<int> triangles = mIndices.buffer;
        var at = 0;
        for (var first = 0; first < nVertexCount; first += 4)
        {
            ReadOnlySpan<int> quad = [first, first + 1, first + 2, first + 2, first + 3, first];
            quad.CopyTo(triangles[at..]);
            at += quad.Length;
        }
        // Triangles without a surface.
        triangles[at..].Fill(Math.Max(0, nVertexCount - 1));
        mIndices.size = at;
    }

    /// <summary>Writes one letter without a picture of its own.</summary>
    public void PushChar(
        Vector3 vWorld, float fScreenX, float fScreenY, float fLocalX, float fLocalY, char ch,
        Color clrLeftUp, Color clrLeftDown, Color clrRightUp, Color clrRightDown)
    {
        if (!mFont || !mFont.GetCharacterInfo(ch, out var glyph))
            return;
        float left = fLocalX * m_Scale + fScreenX, right = (fLocalX + glyph.MaxX - glyph.MinX) * m_Scale + fScreenX;
        float low = fLocalY * m_Scale + fScreenY, high = (fLocalY + HUDVertex.GetCharHeight(glyph)) * m_Scale + fScreenY;
        Add(vWorld, new Vector2(right, low), glyph.UvBottomRight, clrRightDown);
        Add(vWorld, new Vector2(right, high), glyph.UvTopRight, clrRightUp);
        Add(vWorld, new Vector2(left, high), glyph.UvTopLeft, clrLeftUp);
        Add(vWorld, new Vector2(left, low), glyph.UvBottomLeft, clrLeftDown);
    }

    protected void Add(Vector3 place, Vector2 offset, Vector2 uv, Color32 color)
    {
        mVerts.Add(place);
        mOffset.Add(offset);
        mUvs.Add(uv);
        mCols.Add(color);
    }

    public void Release()
    {
        CleanAllVertex();
        // Who still draws from the lists draws nothing.
        mVerts.size = mOffset.size = mUvs.size = mCols.size = mIndices.size = 0;
        groups.ClearAnSetNull();
        owners.ClearAnSetNull();
        EngineObject.DestroyNow(m_Mesh);
        EngineObject.DestroyNow(m_mat);
        m_Mesh = null;
        m_mat = null;
    }

    /// <summary>The camera whose picture the head-up display belongs to, once a game scene is there.</summary>
    public static Camera? GetHUDMainCamera()
    {
        if (!s_mainCamera && s_bEnterGame)
            s_mainCamera = Camera.Main;
        return s_mainCamera ? s_mainCamera : null;
    }

    public static void OnEnterGame()
    {
        s_bEnterGame = true;
        // That of the scene before may only be switched off.
        s_mainCamera = null;
        GetHUDMainCamera();
    }

    public static void OnLeaveGame()
    {
        s_bEnterGame = false;
        s_mainCamera = null;
    }
}
