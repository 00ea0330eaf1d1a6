using Brimhold.Engine;

namespace Brimhold.Toolkit.Hud;

// The update in each frame: titles follow their targets, and what has changed is noted for drawing.
public partial class HUDTitleRender
{
    /// <summary>For scripts that move the camera late in the frame. The usual update of that frame then does nothing.</summary>
    public void OnUpdateCameara()
    {
        m_nCameraUpdateVer++;
        if (m_nCameraUpdateVer == m_nBaseUpdateVer)
            return;
        BaseUpdateLogic();
        m_nCameraUpdateVer = m_nBaseUpdateVer;
    }

    public void UpdateLogic(float delta)
    {
        m_nUpdateVer++;
        if (m_nUpdateVer == m_nBaseUpdateVer)
            return;
        BaseUpdateLogic();
        m_nUpdateVer = m_nBaseUpdateVer;
    }

    private void BaseUpdateLogic()
    {
        m_nBaseUpdateVer++;
        if (HUDMesh.GetHUDMainCamera() is not { enabled: true } camera)
            return;
        if (screen != (Screen.Width, Screen.Height))
        {
            screen = (Screen.Width, Screen.Height);
            HUDUtility.RefreshIsLandscape(Screen.Width > Screen.Height);
        }
        var place = camera.Transform.Position;
        var turn = camera.Transform.LocalEulerAngles;
        const float still = 1e-6f;
        var hasMoved = (place - m_vLastCameraPos).SqrLength > still || (turn - m_vLastEulerAngles).SqrLength > still;
        var refill = m_bMeshDirty;
        if (camera != m_oldCamera)
        {
            m_oldCamera = camera;
            hasMoved = refill = true;
        }
        if (hasMoved)
        {
            (m_vLastCameraPos, m_vLastEulerAngles) = (place, turn);
            m_fLastCheckMoveTime = Time.GameTime;
        }
        else if (Time.GameTime > m_fLastCheckMoveTime + PatienceToSweep)
            SwitchDynamieStatic();

        var talks = HUDTalkRender.Instance;
        talks.UpdateLogic(hasMoved, place);
        m_StaticBatcher.UpdateLogic(hasMoved, place);
        m_MainStaticBatcher.UpdateLogic(hasMoved, place);
        refill |= talks.IsMeshDirty() || m_StaticBatcher.IsDirty || m_MainStaticBatcher.IsDirty;
        foreach (var batcher in m_titleBatchers)
        {
            if (batcher is null)
                continue;
            batcher.UpdateLogic(hasMoved, place);
            refill |= batcher.IsDirty;
        }
        if (!refill && m_bOpenUI == m_bOldOpenUI)
            return;
        m_bOldOpenUI = m_bOpenUI;
        m_bMeshDirty = false;
        FillMeshRender();
    }

    /// <summary>Releases titles whose unit has gone.</summary>
    private void SwitchDynamieStatic()
    {
        m_fLastCheckMoveTime = Time.GameTime;
        foreach (var (id, title) in m_HudTitles)
        {
            if (title.IsLost)
                m_DelayReleaseTitles.Add(id);
        }
        for (var i = m_DelayReleaseTitles.size - 1; i >= 0; i--)
            ReleaseTitle(m_DelayReleaseTitles.buffer![i]);
        m_DelayReleaseTitles.Clear();
    }

    /// <summary>Notes anew what is drawn: later things cover earlier ones.</summary>
    public void FillMeshRender()
    {
        Commands.Clear();
        if (m_bOpenUI)
            return;
        m_SignGridRender?.RenderTo(Commands);
        m_StaticBatcher.TitleMeshRenderTo(Commands);
        m_MainStaticBatcher.TitleMeshRenderTo(Commands);
        foreach (var batcher in m_titleBatchers)
            batcher?.TitleMeshRenderTo(Commands);
        HUDTalkRender.Instance.TryRenderTalk(Commands);
    }

    /// <summary>The signs of the map lie below all titles. Who sets them fills the list once they are built.</summary>
    public void SetSignGridRender(HUDRender? render)
    {
        m_SignGridRender = render;
        if (render is null)
            FillMeshRender();
    }

    public void ReleaseCmmmandBuffer() => m_cmdBuffer?.Clear();
}
