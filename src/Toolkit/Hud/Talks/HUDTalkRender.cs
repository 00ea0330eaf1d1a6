using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Hud;

/// <summary>Shows talk bubbles, one over each unit. The titles' renderer updates and draws them.</summary>
public class HUDTalkRender
{
    private static HUDTalkRender? s_HUDTalkRenderIns;

    private readonly List<HUDTalk> m_TalkList = [];
    private bool m_bMeshDirty;
    private bool m_bHideAllTalk;

    public static HUDTalkRender Instance => s_HUDTalkRenderIns ??= new HUDTalkRender();

    internal IReadOnlyList<HUDTalk> Talks => m_TalkList;

    /// <param name="fShowTime">Seconds; less than one stands for the usual time.</param>
    /// <param name="fOffsetY">The height in the world; 0 stands for the usual one.</param>
    public void ShowTalk(Transform? tf, string szTalk, float fShowTime, float fOffsetY)
    {
        if (!tf)
            return;
        EraseTalk(tf);
        var settings = HudSetting.Instance;
        var talk = new HUDTalk
        {
            m_tf = tf,
            m_vPos = tf.Position,
            m_fOffsetY = fOffsetY == 0 ? settings.m_fTalkOffsetY : fOffsetY,
            m_fStartTime = Time.GameTime,
            m_fEndTime = Time.GameTime + (fShowTime < 1 ? settings.m_fTalkShowTime : fShowTime),
        };
        // Listed first: its letters may move while it is laid out.
        m_TalkList.Add(talk);
        talk.ShowTalk(szTalk);
        if (HUDMesh.GetHUDMainCamera() is { } camera)
            talk.CheckPos(true, camera.Transform.Position);
        m_bMeshDirty = true;
    }

    public void EraseTalk(Transform? tf)
    {
        for (var i = m_TalkList.Count - 1; i >= 0; i--)
        {
            if (!ReferenceEquals(m_TalkList[i].m_tf, tf))
                continue;
            m_TalkList[i].Empty();
            m_TalkList[i].m_fEndTime = 0;
        }
        m_bMeshDirty = true;
    }

    public void UpdateLogic(bool bCameraDirty, Vector3 vCameraPos)
    {
        for (var i = m_TalkList.Count - 1; i >= 0; i--)
        {
            var talk = m_TalkList[i];
            talk.CheckPos(bCameraDirty, vCameraPos);
            if (talk.m_bHaveHyperlink)
                talk.UpdateGif(ref m_bMeshDirty, Time.DeltaTime);
            if (talk.m_fEndTime < Time.GameTime && talk.HasSprites)
            {
                m_bMeshDirty = true;
                talk.Empty();
            }
            talk.FillMesh();
        }
    }

    /// <summary>Draws all bubbles and forgets those whose time is over.</summary>
    /// <returns>whether there was anything to draw</returns>
    public bool TryRenderTalk(CommandList cmdBuffer)
    {
        m_bMeshDirty = false;
        if (m_bHideAllTalk)
            return false;
        for (var i = m_TalkList.Count - 1; i >= 0; i--)
        {
            if (m_TalkList[i].m_fEndTime >= Time.GameTime)
                continue;
            m_TalkList[i].ReleaseTalk();
            m_TalkList.RemoveAt(i);
        }
        foreach (var talk in m_TalkList)
            talk.Render(cmdBuffer);
        return m_TalkList.Count > 0;
    }

    public void OnAllFontChanged(UIFont uiFont)
    {
        foreach (var talk in m_TalkList)
            talk.RebuildCharUV(uiFont);
        m_bMeshDirty = true;
    }

    public void ShowAllTalk(bool show)
    {
        m_bMeshDirty |= m_bHideAllTalk == show;
        m_bHideAllTalk = !show;
    }

    public void OnLeaveGame()
    {
        foreach (var talk in m_TalkList)
            talk.ReleaseTalk();
        m_TalkList.Clear();
    }

    /// <summary>For the end of a session: nothing hides the talk of the next one.</summary>
    internal void Forget() => m_bHideAllTalk = false;

    public bool IsHideAllTalk() => m_bHideAllTalk;

    public bool IsMeshDirty() => m_bMeshDirty || (!m_bHideAllTalk && m_TalkList.Exists(static talk => talk.IsDirty));
}
