using System.Collections.Generic;
using Brimhold.Engine;
using Quarn.Base;
using Quarn.Runtime.Collections;

namespace Brimhold.Toolkit.Hud;

/// <summary>
/// What floats over one unit or building: lines of texts, sprites and bars, one above the other. Scripts say what stands there; the
/// settings of each kind of item say where and how it looks. Changes are laid out with the next update.
/// </summary>
public partial class HUDTitleInfo : HUDTitleBase, IClear
{
    /// <summary>What it follows.</summary>
    public Transform? m_tf;

    /// <summary>It stands at a place of the world and stays until it is released.</summary>
    public bool bStaticPos;

    /// <summary>It belongs to the player.</summary>
    public bool bMain;
    public float m_fDistToCamera;

    /// <summary>Its pictures are in the batcher's meshes.</summary>
    public bool m_bInitHUDMesh;
    public bool m_bNeedHide;
    public bool m_bLineDirty;
    private bool m_bDirty;

    private readonly Dictionary<int, HUDTitleLine> _linesDict = [];

    /// <summary>By their kind.</summary>
    private readonly Dictionary<int, HUDTitleItem> _itemDict = [];

    /// <summary>By the kind of the item.</summary>
    private readonly Dictionary<int, int> _itemClickIdDict = [];
    public HUDTitleBatcher? m_pBatcher;

    /// <summary>Where it was last seen there.</summary>
    public int m_nBatcherIndex;
    public double m_fLastMoveTime;
    public int m_nTitleID;

    /// <summary>Its unit has gone. It isn't seen any more, and is released once the camera rests.</summary>
    internal bool IsLost => !m_tf && !bStaticPos;

    internal HUDTitleItem? Item(int titleType) => _itemDict.GetValueOrDefault(titleType);

    internal HUDTitleLine? Line(int nLine) => _linesDict.GetValueOrDefault(nLine);

    /// <summary>Adds a line or moves it.</summary>
    /// <param name="titleBgType">The kind of its background; 0 for none.</param>
    public void AddTitleLine(int nLine, int offsetY, int offsetX, int titleBgType, int spriteID)
    {
        if (!_linesDict.TryGetValue(nLine, out var line))
            _linesDict.Add(nLine, line = ClassPoolMgr.AutoCreate<HUDTitleLine>());
        line.m_fOffsetY = offsetY;
        line.m_fOffsetX = offsetX;
        line.bDirty = m_bLineDirty = true;
        if (titleBgType <= 0 || !HudSetting.Instance.titleAttibuteDict.ContainsKey(titleBgType))
            return;
        AddTitleLineItem(nLine, titleBgType, true);
        if (spriteID == 0)
            return;
        // Nobody would move the old one any more.
        if (line.bgId != titleBgType)
            RemoveTitleItem(line.bgId);
        PushSprite(titleBgType, spriteID, 0, "", asBackground: true);
    }

    /// <summary>Makes an empty item. Each kind is there once and stays on its first line.</summary>
    public void AddTitleLineItem(int nLine, int titleType, bool bBG)
    {
        if (_itemDict.ContainsKey(titleType) || !HudSetting.Instance.titleAttibuteDict.ContainsKey(titleType))
            return;
        var item = ClassPoolMgr.AutoCreate<HUDTitleItem>();
        (item.m_nType, item.m_nLine, item.m_nStart) = (titleType, nLine, -1);
        _itemDict.Add(titleType, item);
    }

    /// <summary>Shows a text, or the sprite when there is no text.</summary>
    public void PushTitleItem(int titleType, string? szText, int spriteID, int bgID, int fontIndex)
    {
        if (spriteID != 0 && string.IsNullOrEmpty(szText))
            PushSprite(titleType, spriteID, bgID, "", asBackground: false);
        else if (!string.IsNullOrEmpty(szText))
            PushText(titleType, szText, bgID, fontIndex);
    }

    /// <param name="color">Hexadecimal, without "#".</param>
    public void PushTitleItemAndColor(int titleType, int spriteID, int bgID, string? color) =>
        PushSprite(titleType, spriteID, bgID, color, asBackground: false);

    /// <summary>Empties the item, which can be filled again.</summary>
    public void RemoveTitleItem(int titleType)
    {
        if (!_itemDict.TryGetValue(titleType, out var item) || !item.IsPlaced)
            return;
        if (_linesDict.TryGetValue(item.m_nLine, out var line))
        {
            line.RemoveTitleType(titleType);
            line.bDirty = true;
            if (!line.bLockSize)
            {
                line.width -= item.AddedWidth;
                if (line._items.Count == 0)
                    line.width = line.height = 0;
            }
        }
        var slot = item.m_nStart;
        ClearLeftSprite(slot, 0);
        foreach (var other in _itemDict.Values)
        {
            if (other.m_nStart > slot)
                other.m_nStart--;
        }
        RemoveTitleClick(titleType);
        item.Empty();
        m_bLineDirty = true;
    }

    public void ShowTitle(bool bShow)
    {
        if (m_bNeedHide == !bShow)
            return;
        m_bNeedHide = !bShow;
        if (bShow)
            m_bInitHUDMesh = false;
        else
            PrepareRebuildMesh();
        foreach (var clickId in _itemClickIdDict.Values)
            HUDTitleRender.Instance.EnableHudClickItem(clickId, bShow);
        m_bLineDirty |= bShow; // the plates of empty lines stay hidden
    }

    public void SetOffsetY(float fOffsetY)
    {
        m_bDirty |= System.MathF.Abs(fOffsetY - m_fOffsetY) > 1e-4f;
        m_fOffsetY = fOffsetY;
    }

    public void OnScale() => m_bDirty = true;

    public void RefreshTitleInfo()
    {
        if (!m_bLineDirty)
            return;
        m_bLineDirty = false;
        AdjustLayoutLine();
    }

    /// <summary>Follows the target. A title that stands still before a camera that does costs next to nothing.</summary>
    public void ApplyMove(bool bCameraDirty, Vector3 vCameraPos, float fOffsetY)
    {
        var place = m_tf!.Position;
        place.y += m_tf.LocalScale.y * (m_fOffsetY + fOffsetY);
        if (!bCameraDirty && !m_bDirty && m_bInitHUDMesh && (place - m_vPos).SqrLength <= 1e-5f)
            return;
        MoveTo(place, vCameraPos);
    }

    /// <summary>A title without a target only keeps its size.</summary>
    internal void StayInPlace(bool bCameraDirty, Vector3 vCameraPos)
    {
        if (bCameraDirty || m_bDirty || !m_bInitHUDMesh)
            MoveTo(m_vPos, vCameraPos);
    }

    private void MoveTo(Vector3 place, Vector3 vCameraPos)
    {
        if (m_pBatcher is not null)
            m_pBatcher.m_bTitleMove = true;
        m_fLastMoveTime = Time.GameTime;
        m_bDirty = false;
        m_vPos = place;
        m_fDistToCamera = FitDistance(vCameraPos);
        OnChangeScreenPos();
        if (_itemClickIdDict.Count > 0)
            MoveClicks();
    }

    /// <summary>The letters have moved within the font's picture.</summary>
    public void RebuildCharUV()
    {
        foreach (var item in _itemDict.Values)
        {
            if (item.m_szValidText.Length == 0 || CAtlasMng.instance.GetHUDTitleFont(item.FontIndex) is not { } font)
                continue;
            font.PrepareQueryText(item.m_szValidText);
            RebuildLetters(Heads.Slice(item.m_nStart, 1), font);
        }
    }

    public void RebuildFontUI() => RebuildCharUV();

    /// <summary>Its pictures leave the batcher's meshes.</summary>
    public void EraseSpriteFromMesh()
    {
        // Some may be there even when the title has to be put in again.
        m_bInitHUDMesh = false;
        PrepareRebuildMesh();
    }

    public virtual void Clear()
    {
        m_tf = null;
        bStaticPos = bMain = m_bInitHUDMesh = m_bLineDirty = m_bDirty = false;
        m_fDistToCamera = 0;
        m_nBatcherIndex = m_nTitleID = 0;
        m_fLastMoveTime = 0;
        m_fScaleRate = 1;
        ClearSprite();
        foreach (var item in _itemDict.Values)
        {
            if (item.clickID != 0)
                HUDTitleRender.Instance.UnRegisterHudClickItem(item.clickID);
            ClassPoolMgr.Recycle(item);
        }
        foreach (var line in _linesDict.Values)
            ClassPoolMgr.Recycle(line);
        _itemDict.Clear();
        _linesDict.Clear();
        _itemClickIdDict.Clear();
    }

    public void OnRelease()
    {
        Clear();
        m_bNeedHide = false;
        m_tf = null;
    }
}
