using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Hud;

/// <summary>A text in a frame over a unit. The frame's cells have the first nine slots, then each letter, shadow and icon has one.</summary>
public partial class HUDTalk : HUDTitleBase
{
    private const int FrameSlots = 9;

    public Transform? m_tf;
    private readonly HUDRender m_MeshRender = new();

    /// <summary>The small animations in the text.</summary>
    private readonly BetterList<HUDVertex> m_HyperlinkNode = new();
    public double m_fStartTime;

    /// <summary>0: it is to go.</summary>
    public double m_fEndTime;
    private string m_szTalk = "";

    public bool m_bHaveHyperlink => m_HyperlinkNode.size > 0;

    internal bool IsDirty => m_MeshRender.m_bMeshDirty;

    internal bool HasSprites => m_vexterList.size > 0;

    /// <summary>Follows the unit, at a height of its own.</summary>
    public void CheckPos(bool bCameraDirty, Vector3 vCameraPos)
    {
        // Nobody is seen to say it, or a pool has him.
        if (!m_tf || !m_tf.GameObject.ActiveInHierarchy)
        {
            m_fEndTime = 0;
            return;
        }
        var place = m_tf.Position with { y = m_fOffsetY };
        if (!bCameraDirty && (place - m_vPos).SqrLength < 0.000001f)
            return;
        m_vPos = place;
        if (HUDMesh.GetHUDMainCamera() is null)
            return;
        FitDistance(vCameraPos);
        OnChangeScreenPos();
    }

    /// <param name="bMeshDirth">Becomes true when another picture is shown.</param>
    public void UpdateGif(ref bool bMeshDirth, float deltaTime)
    {
        var changed = false;
        foreach (var picture in m_HyperlinkNode.buffer.AsSpan(0, m_HyperlinkNode.size))
        {
            if (picture.hudGif is not { } animation)
                continue;
            animation.Update(deltaTime);
            if (animation.GetSpriteID() == picture.SpriteID)
                continue;
            changed = bMeshDirth = true;
            picture.Detach();
            picture.SpriteID = animation.GetSpriteID();
            picture.InitSprite(picture.width, picture.height, true);
        }
        if (changed)
            Attach(m_MeshRender);
    }

    public void RebuildCharUV(UIFont uiFont)
    {
        uiFont.PrepareQueryText(m_szTalk);
        RebuildLetters(Heads, uiFont);
        m_MeshRender.OnChangeFont(uiFont);
    }

    public void FillMesh() => m_MeshRender.FillMesh();

    public void Render(CommandList cmdBuffer) => m_MeshRender.RenderTo(cmdBuffer);

    public void ReleaseTalk()
    {
        Empty();
        m_MeshRender.Release();
    }

    /// <summary>Gives all pictures back.</summary>
    internal void Empty()
    {
        m_HyperlinkNode.ClearAnSetNull();
        ClearSprite();
    }
}
