using System.Collections.Generic;
using Brimhold.Engine;
using Quarn.Runtime.Collections;

namespace Brimhold.Toolkit.Hud;

/// <summary>
/// Owns all titles over units and buildings, updates them once in a frame and draws them over the scene, with the talk bubbles on
/// top. Titles are named by numbers that are never used twice.
/// </summary>
public partial class HUDTitleRender
{
    /// <summary>Seconds in which the camera must stand still before titles are looked through for those whose unit has gone.</summary>
    private const double PatienceToSweep = 2;

    private readonly Dictionary<int, HUDTitleInfo> m_HudTitles = [];
    private readonly BetterList<int> m_DelayReleaseTitles = new();
    private readonly FrameUpdateManager.OnUpdate update;
    private int m_nHudID;

    /// <summary>Of buildings: those of others, and the player's own.</summary>
    private readonly HUDTitleBatcher m_StaticBatcher = new(), m_MainStaticBatcher = new();
    private HUDRender? m_SignGridRender;
    private Vector3 m_vLastCameraPos, m_vLastEulerAngles;
    private CommandList? m_cmdBuffer;
    private Camera? m_oldCamera;
    private (int, int) screen;
    private double m_fLastCheckMoveTime;
    private bool m_bOpenUI, m_bOldOpenUI;
    private int m_nUpdateVer, m_nCameraUpdateVer, m_nBaseUpdateVer;
    private bool m_bMeshDirty;

    public HUDTitleRender() => update = UpdateLogic;

    public static HUDTitleRender Instance { get; } = new();

    internal CommandList Commands => m_cmdBuffer ??= CommandList.Take("HUD titles");

    /// <summary>Over the target as it stands now.</summary>
    /// <inheritdoc cref="RegisterTitlePos"/>
    public int RegisterTitle(Transform tf, float fOffsetY, bool isBuild, bool bIsMain, int layer) =>
        RegisterTitlePos(tf, tf.Position, fOffsetY, isBuild, bIsMain, layer);

    /// <param name="tf">What the title follows and goes with; without it, it stays at the place until it is released.</param>
    /// <param name="fOffsetY">Height over the target.</param>
    /// <param name="layer">Not for buildings; higher ones cover lower ones.</param>
    /// <returns>the title's number</returns>
    public int RegisterTitlePos(Transform? tf, Vector3 position, float fOffsetY, bool isBuild, bool bIsMain, int layer)
    {
        var title = ClassPoolMgr.AutoCreate<HUDTitleInfo>();
        title.m_tf = tf;
        title.bStaticPos = !tf;
        title.m_fOffsetY = fOffsetY;
        title.bMain = bIsMain;
        if (HUDMesh.GetHUDMainCamera() is not null)
            position.y += HudSetting.Instance.m_fTitleOffsetY + fOffsetY;
        title.m_vPos = position;
        title.m_nTitleID = ++m_nHudID;
        m_HudTitles.Add(title.m_nTitleID, title);
        title.m_fLastMoveTime = Time.GameTime;
        (isBuild ? BuildingBatcher(bIsMain) : LayerBatcher(layer)).PushTitle(title);
        FrameUpdateManager.AddLateUpdate(null, 0, update);
        return title.m_nTitleID;
    }

    public void ReleaseTitle(int titleId)
    {
        if (!m_HudTitles.TryGetValue(titleId, out var title))
            return;
        if (title.m_nTitleID != titleId)
        {
            EngineLog.Error("非法释放头顶");
            return;
        }
        title.m_pBatcher?.EraseTitle(title);
        title.OnRelease();
        ClassPoolMgr.Recycle(title);
        m_HudTitles.Remove(titleId);
    }

    public HUDTitleInfo? GetTitle(int titleId) => m_HudTitles.GetValueOrDefault(titleId);

    /// <summary>Of everybody.</summary>
    public void ShowAllTitle(bool show)
    {
        HudSetting.Instance.HideAllTitle = !show;
        m_bMeshDirty = true;
    }

    /// <summary>Something covers the world.</summary>
    public void OnOpenUI()
    {
        m_bOpenUI = m_bMeshDirty = true;
        ReleaseCmmmandBuffer();
    }

    public void OnCloseUI()
    {
        m_bOpenUI = false;
        m_bMeshDirty = true;
    }

    public void OnEndMovie()
    {
        m_bOpenUI = false;
        HudSetting.Instance.HideAllTitle = false;
        m_bMeshDirty = true;
    }

    public void SetDirty() => m_bMeshDirty = true;

    /// <summary>All titles take their new size with the next update.</summary>
    internal void OnScreenChanged() => m_oldCamera = null;

    /// <summary>The scene is there. Titles that were kept come back.</summary>
    public void OnEnterGame()
    {
        HUDMesh.OnEnterGame();
        m_nUpdateVer = m_nCameraUpdateVer = m_nBaseUpdateVer = 0;
        HudDrawing.Show(HudLevel.Titles, Commands);
        foreach (var title in m_HudTitles.Values)
        {
            if (title.m_pBatcher is not null)
                continue;
            BuildingBatcher(title.bMain).PushTitle(title);
            title.RebuildCharUV();
        }
        m_bMeshDirty = true;
        FrameUpdateManager.AddLateUpdate(null, 0, update);
        Font.TextureRebuilt -= OnAllFontChanged;
        Font.TextureRebuilt += OnAllFontChanged;
        HudNumberRender.Instance.OnEnterGame();
    }

    /// <summary>Titles are kept, but nothing of them is left in the scene. Talk and numbers end.</summary>
    public void OnLeaveGame()
    {
        foreach (var title in m_HudTitles.Values)
            title.m_pBatcher?.EraseTitle(title);
        HudDrawing.Hide(HudLevel.Titles);
        HUDMesh.OnLeaveGame();
        m_oldCamera = null;
        HUDTalkRender.Instance.OnLeaveGame();
        HudNumberRender.Instance.OnLeaveGame();
        FrameUpdateManager.DelLateUpdate(update);
        m_StaticBatcher.ReleaseMeshes();
        m_MainStaticBatcher.ReleaseMeshes();
        foreach (var batcher in m_titleBatchers)
            batcher?.ReleaseMeshes();
        ReleaseCmmmandBuffer();
        ForgetLayers();
    }

    /// <summary>For the end of a session: no title is left, and nothing hides those to come.</summary>
    internal void Forget()
    {
        foreach (var id in (int[])[.. m_HudTitles.Keys])
            ReleaseTitle(id);
        foreach (var id in (int[])[.. m_HudClicks.Keys])
            UnRegisterHudClickItem(id);
        m_bOpenUI = false;
        DynamicTitleShow(true);
        TitleShowSelf(false);
        Font.TextureRebuilt -= OnAllFontChanged;
    }

    public void TitleRebuildFontUI()
    {
        foreach (var title in m_HudTitles.Values)
            title.RebuildFontUI();
    }

    private HUDTitleBatcher BuildingBatcher(bool isMain) => isMain ? m_MainStaticBatcher : m_StaticBatcher;

    private void OnAllFontChanged(Font font)
    {
        if (!font || CAtlasMng.instance.GetHUDTitleFont(0) is not { } titleFont || titleFont.dynamicFont != font)
            return;
        m_StaticBatcher.OnAllFontChanged(titleFont);
        m_MainStaticBatcher.OnAllFontChanged(titleFont);
        foreach (var batcher in m_titleBatchers)
            batcher?.OnAllFontChanged(titleFont);
        HUDTalkRender.Instance.OnAllFontChanged(titleFont);
        HudNumberRender.Instance.OnAllFontChanged(titleFont);
    }
}
