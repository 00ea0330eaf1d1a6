using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Hud;

/// <summary>
/// The meshes of one part of the head-up display: one for each atlas and layer, and one for letters, which lie over all others.
/// Meshes that have emptied wait here for their next use.
/// </summary>
public class HUDRender
{
    private static readonly Comparison<HUDMesh> byLayer = static (a, b) => a.Layer - b.Layer;

    private readonly BetterList<HUDMesh> m_MeshList = new();
    private readonly BetterList<HUDMesh> m_ValidList = new();
    private HUDMesh? m_MeshFont;

    /// <summary>The letters' mesh while it is in use.</summary>
    public HUDMesh? m_curFontMesh;

    /// <summary>What was recorded last no longer fits.</summary>
    public bool m_bMeshDirty;

    public HUDMesh QueryMesh(int nAtlasID, int layer)
    {
        if (FindLast(m_ValidList, nAtlasID, layer) is { } used)
            return used;
        m_bMeshDirty = true;
        if (FindLast(m_MeshList, nAtlasID, layer) is { } idle)
        {
            m_ValidList.Add(idle);
            idle.SetAtlasID(nAtlasID);
            return idle;
        }
        var made = new HUDMesh { Layer = layer };
        made.SetAtlasID(nAtlasID);
        m_MeshList.Add(made);
        m_ValidList.Add(made);
        SortMeshList();
        return made;
    }

    public HUDMesh FontMesh()
    {
        if (m_curFontMesh is not null)
            return m_curFontMesh;
        if (m_MeshFont is null)
        {
            m_MeshFont = new HUDMesh();
            m_MeshList.Add(m_MeshFont);
        }
        m_curFontMesh = m_MeshFont;
        m_ValidList.Add(m_MeshFont);
        m_bMeshDirty = true;
        m_MeshFont.SetFont(CAtlasMng.instance.GetHUDTitleFont(0));
        return m_MeshFont;
    }

    public void OnChangeFont(UIFont? uiFont) => m_MeshFont?.SetFont(uiFont);

    /// <summary>Builds the meshes that have changed. Once in a frame, before they are recorded.</summary>
    public void FillMesh()
    {
        for (var i = m_ValidList.size - 1; i >= 0; i--)
        {
            var mesh = m_ValidList.buffer![i];
            if (!mesh.IsDirty())
                continue;
            m_bMeshDirty |= mesh.HasChanged;
            mesh.UpdateLogic();
            if (mesh.SpriteNumb > 0)
                continue;
            m_ValidList.RemoveAt(i);
            if (ReferenceEquals(mesh, m_curFontMesh))
                m_curFontMesh = null;
            else
                mesh.CleanAllVertex();
        }
    }

    /// <summary>Sprites from the lowest layer on, then letters.</summary>
    public void RenderTo(CommandList cmdBuffer)
    {
        m_bMeshDirty = false;
        Record(cmdBuffer, letters: false);
        Record(cmdBuffer, letters: true);
    }

    public void OnCacelRender() => m_bMeshDirty = false;

    /// <summary>Takes all meshes out of use, without a word to the pictures in them.</summary>
    public void FastClearVertex()
    {
        // Otherwise what was recorded would stay on the screen.
        m_bMeshDirty |= m_ValidList.size > 0;
        foreach (var mesh in m_ValidList.buffer.AsSpan(0, m_ValidList.size))
            mesh.FastClearVertex();
        m_ValidList.ClearAnSetNull();
        m_curFontMesh = null;
    }

    public void Release()
    {
        foreach (var mesh in m_MeshList.buffer.AsSpan(0, m_MeshList.size))
            mesh.Release();
        m_MeshList.ClearAnSetNull();
        m_ValidList.ClearAnSetNull();
        m_MeshFont = m_curFontMesh = null;
    }

    /// <summary>Draws those with higher ranks later from now on.</summary>
    /// <returns>false when pictures have come or gone, so that all must be put in anew</returns>
    internal bool SortByAnchors()
    {
        var meshes = m_ValidList.buffer.AsSpan(0, m_ValidList.size);
        foreach (var mesh in meshes)
        {
            if (mesh.HasChanged)
                return false;
        }
        foreach (var mesh in meshes)
            mesh.SortByAnchors();
        return true;
    }

    /// <summary>Every mesh in use empties.</summary>
    internal void CleanAllVertex()
    {
        foreach (var mesh in m_ValidList.buffer.AsSpan(0, m_ValidList.size))
        {
            if (mesh.SpriteNumb > 0)
                mesh.CleanAllVertex();
        }
    }

    public void SortMeshList()
    {
        if (m_ValidList.size > 1)
            m_ValidList.Sort(byLayer);
    }

    private static HUDMesh? FindLast(BetterList<HUDMesh> list, int nAtlasID, int layer)
    {
        for (var i = list.size - 1; i >= 0; i--)
        {
            if (list.buffer![i] is var mesh && mesh.AtlasID == nAtlasID && mesh.Layer == layer)
                return mesh;
        }
        return null;
    }

    private void Record(CommandList commands, bool letters)
    {
        for (var i = 0; i < m_ValidList.size; i++)
        {
            var mesh = m_ValidList.buffer![i];
            if (mesh.AtlasID == 0 == letters)
                mesh.RecordTo(commands);
        }
    }
}
