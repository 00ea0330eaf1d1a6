using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Hud;

/// <summary>
/// Draws lines over the ground, such as those of marching troops. They are named by numbers that hold until the head-up display is left;
/// by <see cref="LeaveCount"/> their owners tell whether that has happened.
/// </summary>
public partial class HUDLineRender
{
    private static HUDLineRender? _instance;

    /// <summary>By number. The second picture of a line hangs on the first.</summary>
    private readonly Dictionary<int, HUDVertex> _vertexDict = [];
    private readonly FrameUpdateManager.OnUpdate update;
    private HUDLineMesh? _hudMesh;
    private CommandList? m_cmdBuffer;
    private bool m_bOpenUI, m_bMeshDirty;
    private Matrix4x4 seenFrom;

    public HUDLineRender() => update = UpdateLogic;

    public static HUDLineRender Instance => _instance ??= new HUDLineRender();

    /// <summary>How often all lines have been forgotten.</summary>
    public int LeaveCount { get; private set; }

    internal HUDLineMesh? Mesh => _hudMesh;

    internal CommandList Commands => m_cmdBuffer ??= CommandList.Take("HUD lines");

    public void OnEnterGame()
    {
        // Nothing may stay of a session that ended without leaving.
        if (_hudMesh is not null)
            OnLeaveGame();
        HudDrawing.Show(HudLevel.Lines, Commands);
        _hudMesh = new HUDLineMesh();
        m_bOpenUI = m_bMeshDirty = false;
        FrameUpdateManager.AddLateUpdate(null, 0, update);
    }

    public void OnLeaveGame()
    {
        FrameUpdateManager.DelLateUpdate(update);
        HudDrawing.Hide(HudLevel.Lines);
        foreach (var line in _vertexDict.Values)
            ReleaseLine(line);
        _vertexDict.Clear();
        _hudMesh?.Release();
        _hudMesh = null;
        Commands.Clear();
        LeaveCount++;
    }

    public void SetAtlasID(int atlasId) => _hudMesh?.SetAtlasIDForMapHud(atlasId, 3);

    public void OnOpenUI()
    {
        m_bOpenUI = m_bMeshDirty = true;
        Commands.Clear();
    }

    public void OnCloseUI()
    {
        m_bOpenUI = false;
        m_bMeshDirty = true;
    }

    public void SetDirty()
    {
        _hudMesh?.VertexDirty();
        m_bMeshDirty = true;
    }

    public void UpdateLogic(float delta)
    {
        if (_hudMesh is null || HUDMesh.GetHUDMainCamera() is not { } camera)
            return;
        var view = camera.CullingMatrix;
        if (_hudMesh.SpriteNumb > 0 && view != seenFrom)
        {
            seenFrom = view;
            SetDirty();
        }
        if (!m_bMeshDirty)
            return;
        m_bMeshDirty = false;
        _hudMesh.UpdateLogic();
        Commands.Clear();
        if (!m_bOpenUI && _hudMesh.AtlasID != 0)
            _hudMesh.RecordTo(Commands);
    }

    private static void ReleaseLine(HUDVertex line)
    {
        if (line.m_pNext is { } cap)
            HUDVertex.Drop(cap);
        line.m_pNext = null;
        HUDVertex.Drop(line);
    }
}
