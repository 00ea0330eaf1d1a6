using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Hud;

/// <summary>
/// The pictures of one title or talk bubble. They lie in slots, each a chain from its head on, and are named by slot and place in the
/// chain. What a slot means is up to the class that derives from this one.
/// </summary>
public partial class HUDTitleBase
{
    /// <summary>From the camera; there a picture of the usual scale has its own size on the screen.</summary>
    private const float UsualDistance = 95;

    /// <summary>The point of the world that all pictures are measured from.</summary>
    public Vector3 m_vPos;
    public float m_fScale = 5.6f;

    /// <summary>Height over the target.</summary>
    public float m_fOffsetY;
    protected readonly BetterList<HUDVertex> m_vexterList = new();
    private readonly HUDAnchor anchor = new();

    /// <summary>Makes up for the distance to the camera.</summary>
    public float m_fScaleRate = 1;

    protected HUDVertex? _getHudVertex(int index, int subIndex, bool bCreate)
    {
        if (index >= m_vexterList.size)
        {
            if (!bCreate)
                return null;
            var head = NewPicture();
            m_vexterList.Add(head);
            return head;
        }
        var vertex = m_vexterList.buffer![index];
        for (; subIndex > 0; subIndex--)
        {
            if (vertex.m_pNext is null)
                return bCreate ? vertex.m_pNext = NewPicture() : null;
            vertex = vertex.m_pNext;
        }
        return vertex;
    }

    private HUDVertex NewPicture() => HUDVertex.QueryVertex(anchor);

    public HUDVertex PushChar(
        in CharacterInfo chInfo, int index, int subIndex, char ch, float x, float y,
        Color32 clrLeftUp, Color32 clrLeftDown, Color32 clrRightUp, Color32 clrRightDown)
    {
        var letter = _getHudVertex(index, subIndex, true)!;
        // Letters live in another mesh than sprites.
        if (letter.AtlasID != 0)
            letter.Detach();
        letter.SpriteID = 0;
        letter.bShow = true;
        letter.ch = ch;
        letter.Offset = letter.Own = new Vector2(x, y);
        (letter.clrLU, letter.clrLD, letter.clrRU, letter.clrRD) = (clrLeftUp, clrLeftDown, clrRightUp, clrRightDown);
        letter.InitChar(chInfo);
        letter.hudMesh?.VertexDirty();
        return letter;
    }

    /// <summary>A copy behind a letter. Its distance from there grows and shrinks with the text.</summary>
    public HUDVertex PushShadow(in CharacterInfo chInfo, int index, int subIndex, char ch, float x, float y, Color32 clrShadow, float fMoveX, float fMoveY) =>
        PushChar(chInfo, index, subIndex, ch, x + fMoveX, y + fMoveY, clrShadow, clrShadow, clrShadow, clrShadow);

    public HUDVertex PushSprite(int index, int subIndex, int nSpriteID, int nWidth, int nHeight, float x, float y)
    {
        var picture = _getHudVertex(index, subIndex, true)!;
        picture.SpriteID = nSpriteID;
        picture.bShow = true;
        picture.Offset = picture.Own = new Vector2(x, y);
        InitSprite(picture, nWidth, nHeight);
        return picture;
    }

    /// <summary>Tints the picture if it shows this sprite.</summary>
    public void SetSpriteColor(int index, int subIndex, int nSpriteID, Color32 color)
    {
        if (_getHudVertex(index, subIndex, false) is not { } picture || picture.SpriteID != nSpriteID)
            return;
        picture.SetColor(color);
        picture.hudMesh?.VertexDirty();
    }

    public void SetSize(int index, int subIndex, int count, int nWidth, int nHeight)
    {
        for (var picture = _getHudVertex(index, subIndex, false); picture is not null && count > 0; picture = picture.m_pNext, count--)
            InitSprite(picture, nWidth, nHeight);
    }

    public void SpritesShow(int index, int subIndex, int count, bool bShow)
    {
        for (var picture = _getHudVertex(index, subIndex, false); picture is not null && count > 0; picture = picture.m_pNext, count--)
        {
            if (picture.bShow != bShow)
                picture.hudMesh?.VertexDirty();
            picture.bShow = bShow;
        }
    }

    public void OffsetXY(int index, int subIndex, int count, float x, float y)
    {
        for (var picture = _getHudVertex(index, subIndex, false); picture is not null && count > 0; picture = picture.m_pNext, count--)
        {
            picture.Offset = new Vector2(x, y - picture.height * 0.5f);
            picture.hudMesh?.VertexDirty();
        }
    }

    /// <summary>Moves the first pictures from there on and drops those behind them.</summary>
    /// <param name="bAdjustHeight">false: each goes down by half its height as well.</param>
    public void SetOffsetXYAndClearLeftSprite(int index, int subIndex, int count, float dx, float dy, bool bAdjustHeight)
    {
        HUDVertex? last = null;
        var picture = _getHudVertex(index, subIndex, false);
        for (; picture is not null && count > 0; picture = picture.m_pNext, count--)
        {
            picture.Offset.x += dx;
            if (dy != 0)
                picture.Offset.y += bAdjustHeight ? dy : dy - picture.height * 0.5f;
            picture.hudMesh?.VertexDirty();
            last = picture;
        }
        if (last is null)
            return;
        last.m_pNext = null;
        DropChain(picture);
    }

    /// <summary>Moves the heads of the slots from the first up to the last, which stays.</summary>
    public void Offset(int nStart, int nEnd, float dx, float dy)
    {
        for (var i = nStart; i < nEnd && i < m_vexterList.size; i++)
        {
            var head = m_vexterList.buffer![i];
            head.Offset += new Vector2(dx, dy);
            head.hudMesh?.VertexDirty();
        }
    }

    /// <summary>Keeps the first pictures of a slot. With none left the slot goes, too, and all later ones move up.</summary>
    public void ClearLeftSprite(int index, int useCount)
    {
        if ((uint)index >= (uint)m_vexterList.size)
            return;
        if (useCount <= 0)
        {
            DropChain(m_vexterList.buffer![index]);
            m_vexterList.RemoveAt(index);
            return;
        }
        if (_getHudVertex(index, useCount - 1, false) is not { } last)
            return;
        var dropped = last.m_pNext;
        last.m_pNext = null;
        DropChain(dropped);
    }

    public void ClearSprite()
    {
        for (var i = m_vexterList.size - 1; i >= 0; i--)
            DropChain(m_vexterList.buffer![i]);
        m_vexterList.ClearAnSetNull();
        anchor.ForgetMeshes();
    }

    /// <summary>All pictures leave their meshes.</summary>
    public void PrepareRebuildMesh()
    {
        anchor.ForgetMeshes();
        foreach (var head in Heads)
        {
            for (var picture = head; picture is not null; picture = picture.m_pNext)
                picture.Detach();
        }
    }

    /// <summary>Puts all pictures that aren't in a mesh yet into those of the renderer.</summary>
    /// <param name="anew">The meshes have been emptied, and no picture is in any.</param>
    internal void Attach(HUDRender meshes, bool anew = false)
    {
        HUDMesh? last = null;
        foreach (var head in Heads)
        {
            for (var picture = head; picture is not null; picture = picture.m_pNext)
            {
                if (!anew && picture.hudMesh is { } present)
                {
                    present.VertexDirty();
                    continue;
                }
                // Blank ones, whose sprite doesn't exist, have no place anywhere.
                if (picture.AtlasID == 0 && picture.ch == 0)
                    continue;
                // Neighbours mostly share their mesh.
                if (last is null || last.AtlasID != picture.AtlasID)
                {
                    last = picture.AtlasID != 0 ? meshes.QueryMesh(picture.AtlasID, 0) : meshes.FontMesh();
                    anchor.Join(last);
                }
                picture.hudMesh = last;
                last.Append(picture);
            }
        }
    }

    /// <summary>All pictures follow the title's place and size.</summary>
    public void OnChangeScreenPos()
    {
        anchor.WorldPos = m_vPos;
        SetScale(m_fScale * m_fScaleRate);
    }

    public void SetScale(float fScale)
    {
        anchor.Scale = fScale;
        anchor.TellMeshes();
    }

    /// <summary>Its place among those that are drawn together; the last one lies on top.</summary>
    internal int Rank
    {
        set => anchor.Rank = value;
    }

    /// <summary>Keeps the size on the screen, however far away the camera is.</summary>
    protected float FitDistance(Vector3 vCameraPos)
    {
        var distance = Vector3.Distance(m_vPos, vCameraPos);
        m_fScaleRate = distance / UsualDistance;
        return distance;
    }

    /// <summary>The letters have moved within the font's picture.</summary>
    protected static void RebuildLetters(ReadOnlySpan<HUDVertex> heads, UIFont font)
    {
        foreach (var head in heads)
        {
            for (var picture = head; picture is not null; picture = picture.m_pNext)
            {
                if (picture.ch == 0 || !font.GetCharacterInfo(picture.ch, out var glyph))
                    continue;
                picture.RebuildCharUV(glyph);
                picture.hudMesh?.VertexDirty();
            }
        }
    }

    /// <summary>Puts a new picture before the others of a slot.</summary>
    public void AddVexterHead(int index)
    {
        if ((uint)index >= (uint)m_vexterList.size)
            return;
        var head = NewPicture();
        head.m_pNext = m_vexterList.buffer![index];
        m_vexterList.buffer[index] = head;
    }

    public void ErashHUDVertex(HUDVertex vertex) => vertex.Detach();

    public virtual void CaleCameraScale(Vector3 vCameraPos)
    {
    }

    /// <summary>All, slot by slot.</summary>
    internal IEnumerable<HUDVertex> Pictures
    {
        get
        {
            for (var i = 0; i < m_vexterList.size; i++)
            {
                for (var picture = m_vexterList.buffer![i]; picture is not null; picture = picture.m_pNext)
                    yield return picture;
            }
        }
    }

    protected ReadOnlySpan<HUDVertex> Heads => m_vexterList.buffer.AsSpan(0, m_vexterList.size);

    /// <summary>A picture from another atlas belongs into another mesh.</summary>
    private static void InitSprite(HUDVertex picture, int nWidth, int nHeight)
    {
        var (wasLetter, before) = (picture.ch != 0, picture.AtlasID);
        picture.InitSprite(nWidth, nHeight, true);
        if (picture.AtlasID == 0)
            picture.Blank();
        if (wasLetter || picture.AtlasID != before)
            picture.Detach();
        else
            picture.hudMesh?.VertexDirty();
    }

    private static void DropChain(HUDVertex? picture)
    {
        while (picture is not null)
        {
            var next = picture.m_pNext;
            HUDVertex.Drop(picture);
            picture = next;
        }
    }
}
