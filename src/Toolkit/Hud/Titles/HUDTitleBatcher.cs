/*
 * Keeps titles sorted by their distance to the camera and their pictures in one HUDRender, in the
 * same order, so that near titles cover far ones. PushTitle and EraseTitle change the list between
 * updates. UpdateLogic then closes gaps, lets titles follow their targets, sorts, rebuilds the
 * meshes if the order has changed, and adds titles that aren't in them yet. TitleMeshRenderTo
 * draws the result. A title's m_nBatcherIndex is its place in the list and is renewed with each
 * update.
 */
using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Hud;

/// <summary>Titles that are drawn together, the farthest first.</summary>
public class HUDTitleBatcher
{
    /// <summary>Updates with moving titles between two sorts.</summary>
    private const int PatienceToSort = 10;

    private readonly BetterList<HUDTitleInfo?> m_ValidTitles = new();
    private readonly HUDRender m_MeshRender = new();
    private bool m_bNeedSort;
    private bool m_bRebuildMesh;
    private bool m_bHaveNullTitle;
    /// <summary>
    /// Updates with a move since the last sort; the eleventh brings the next one.
    /// </summary>
    private int m_nSortVeresion;
    private int m_nMaxSortCount;

    /// <summary>A title has moved since the last update.</summary>
    public bool m_bTitleMove;
    public bool m_bShow { get; private set; } = true;

    internal HUDRender Meshes => m_MeshRender;

    internal bool IsDirty => m_MeshRender.m_bMeshDirty;

    public void Show(bool bShow) => m_bShow = bShow;

    public void TitleMeshRenderTo(CommandList cmdBuffer)
    {
        if (m_bShow)
            m_MeshRender.RenderTo(cmdBuffer);
        else
            m_MeshRender.OnCacelRender();
    }

    public void UpdateLogic(bool bCameraDirty, Vector3 vCameraPos)
    {
        // Must come first: the steps below take each entry for a title and don't look for null.
        if (m_bHaveNullTitle)
        {
            m_bHaveNullTitle = false;
            m_ValidTitles.ClearNullItem();
        }
        if (m_ValidTitles.size > 0)
            FollowTargets(bCameraDirty, vCameraPos);
        m_nSortVeresion += m_bTitleMove ? 1 : 0;
        m_bTitleMove = false;
        if (m_bNeedSort || m_nSortVeresion > PatienceToSort)
        {
            m_bNeedSort = false;
            m_nSortVeresion = 0;
            SortByDistance();
        }
        if (m_bRebuildMesh)
        {
            m_bRebuildMesh = false;
            RebuildMeshes();
        }
        var titles = m_ValidTitles.buffer.AsSpan(0, m_ValidTitles.size);
        for (var i = 0; i < titles.Length; i++)
        {
            // Closing gaps and sorting shift titles, so their places are noted again before
            // EraseTitle relies on them.
            titles[i]!.m_nBatcherIndex = i;
            InitTitleHUDMesh(titles[i]!);
        }
        m_MeshRender.FillMesh();
    }

    public void PushTitle(HUDTitleInfo title)
    {
        title.m_pBatcher = this;
        title.m_nBatcherIndex = m_ValidTitles.size;
        m_ValidTitles.Add(title);
        // The title stands at the end, whatever its distance, until the next update sorts it in.
        m_bNeedSort = true;
    }

    /// <summary>Also puts its pictures into the meshes at once.</summary>
    public void SwitchPushTitle(HUDTitleInfo title)
    {
        PushTitle(title);
        InitTitleHUDMesh(title);
    }

    public void EraseTitle(HUDTitleInfo title)
    {
        title.EraseSpriteFromMesh();
        title.m_pBatcher = null;
        var titles = m_ValidTitles.buffer.AsSpan(0, m_ValidTitles.size);
        var at = title.m_nBatcherIndex;
        // The cast to uint catches a negative index along with one that is too large. If another
        // title stands there, the list is searched.
        if ((uint)at >= (uint)titles.Length || !ReferenceEquals(titles[at], title))
            at = titles.LastIndexOf(title);
        if (at < 0)
            return;
        // A gap is left so that the other titles keep their places until the next update.
        titles[at] = null;
        m_bHaveNullTitle = true;
    }

    public void OnAllFontChanged(UIFont uiFont)
    {
        // This can run between an erasure and the next update, so there may be gaps.
        foreach (var title in m_ValidTitles.buffer.AsSpan(0, m_ValidTitles.size))
            title?.RebuildCharUV();
        m_MeshRender.OnChangeFont(uiFont);
    }

    internal void ReleaseMeshes() => m_MeshRender.Release();

    private void FollowTargets(bool bCameraDirty, Vector3 vCameraPos)
    {
        var offset = HudSetting.Instance.m_fTitleOffsetY;
        for (var i = m_ValidTitles.size - 1; i >= 0; i--)
        {
            var title = m_ValidTitles.buffer![i]!;
            title.m_nBatcherIndex = i;
            if (title.m_tf)
                title.ApplyMove(bCameraDirty, vCameraPos, offset);
            else if (title.bStaticPos)
                title.StayInPlace(bCameraDirty, vCameraPos);
            else if (title.m_bInitHUDMesh)
                title.EraseSpriteFromMesh();
            title.RefreshTitleInfo();
        }
    }

    /// <summary>Mostly they are in order already. Equally distant ones keep theirs.</summary>
    private void SortByDistance()
    {
        var titles = m_ValidTitles.buffer.AsSpan(0, m_ValidTitles.size);
        var moves = 0;
        for (var i = 1; i < titles.Length; i++)
        {
            var title = titles[i]!;
            var at = i;
            // Distances 5, 9, 7 become 9, 5, 7 and then 9, 7, 5, which makes two moves. Being
            // strict, the comparison doesn't let equal ones pass each other.
            for (; at > 0 && titles[at - 1]!.m_fDistToCamera < title.m_fDistToCamera; at--)
                titles[at] = titles[at - 1];
            titles[at] = title;
            moves += i - at;
        }
        if (moves == 0)
            return;
        m_nMaxSortCount = Math.Max(m_nMaxSortCount, moves);
        for (var i = 0; i < titles.Length; i++)
        {
            var title = titles[i]!;
            // FollowTargets has just numbered the titles, so the index still holds the place
            // before the sort. Whenever the order changes, at least one title has moved back.
            m_bRebuildMesh |= i > title.m_nBatcherIndex;
            title.m_nBatcherIndex = title.Rank = i;
        }
    }

    /// <summary>Pictures are drawn in the order in which they came into their mesh.</summary>
    private void RebuildMeshes()
    {
        var isNew = false;
        foreach (var title in m_ValidTitles.buffer.AsSpan(0, m_ValidTitles.size))
            isNew |= !title!.m_bInitHUDMesh;
        // Sorting what is in the meshes is enough only if each title is in them. Otherwise they
        // are emptied and filled again from the farthest title on.
        if (!isNew && m_MeshRender.SortByAnchors())
            return;
        m_MeshRender.FastClearVertex();
        foreach (var title in m_ValidTitles.buffer.AsSpan(0, m_ValidTitles.size))
            InitTitleHUDMesh(title!, anew: true);
    }

    /// <param name="anew">The meshes have been emptied.</param>
    private void InitTitleHUDMesh(HUDTitleInfo title, bool anew = false)
    {
        // After the meshes are emptied the titles still carry their mark, so anew has to override
        // it.
        if ((title.m_bInitHUDMesh && !anew) || title.IsLost)
            return;
        // A hidden title is marked too, though nothing is attached, so later updates pass it by.
        title.m_bInitHUDMesh = true;
        if (!title.m_bNeedHide)
            title.Attach(m_MeshRender, anew);
    }
}
