using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Hud;

/// <summary>
/// A group of texts, pictures and numbers at one place of the scene. It belongs to a root canvas above it, which names what all of them
/// are drawn with, and is drawn where that canvas lists it.
/// </summary>
public class HudSubCanvasRenderer : Behaviour
{
    public List<HudComponentBase?> componets = [];
    public HudCanvasRenderer? canvasRenderer;
    private readonly Dictionary<string, HudComponent> componetDir = [];
    private HudRendererBatch? slotBatch;
    private Transform m_trans = null!;
    private int mTransId = -1;
    private bool isCollecting;

    public Transform trans => m_trans;

    /// <summary>Its place in the batch; -1 while it has none.</summary>
    public int transId => mTransId;

    public int rootId => canvasRenderer ? canvasRenderer.transId : -1;

    public AtlasMapping? atlasMapping => canvasRenderer && canvasRenderer.atlasMapping ? canvasRenderer.atlasMapping : null;

    public FontAsset? fontAsset => canvasRenderer && canvasRenderer.fontAsset ? canvasRenderer.fontAsset : null;

    public Material? material => canvasRenderer && canvasRenderer.material ? canvasRenderer.material : null;

    public virtual HudRendererBatch? rendererBatch => canvasRenderer ? canvasRenderer.rendererBatch : null;

    public void ExecuteAwake()
    {
        if (!canvasRenderer)
            return;
        if (rendererBatch is { } batch)
        {
            slotBatch = batch;
            mTransId = batch.AddTransform(m_trans, this is HudCanvasRenderer);
            // It counts from being enabled on, which a switched-off canvas isn't.
            batch.SetTransformDisable(mTransId);
        }
        foreach (var component in componets)
        {
            if (component is null)
                continue;
            component.parent = this;
            if (component is not HudComponent named)
                continue;
            if (!string.IsNullOrEmpty(named.m_Name))
                componetDir[named.m_Name] = named;
            named.Awake();
        }
    }

    public void ExecuteDestroy()
    {
        if (slotBatch is null || mTransId == -1)
            return;
        RemoveData();
        slotBatch.RemoveTransform(mTransId);
        mTransId = -1;
        foreach (var component in componets)
            component?.Destroy();
        // The others of this root have lost their instances, too.
        if (canvasRenderer != this)
            TriggerReorder();
    }

    /// <summary>Takes the instances of the whole root out of the batch.</summary>
    public void RemoveData()
    {
        if (!canvasRenderer || rendererBatch is not { } batch)
            return;
        batch.RemoveData(rootId);
        canvasRenderer.ForgetSlots();
    }

    public void TriggerReorder()
    {
        if (canvasRenderer)
            rendererBatch?.TriggerReorder(canvasRenderer);
    }

    /// <summary>Gives all instances to the batch, the last ones first: it draws the newest of a root first.</summary>
    public virtual void OnReorder()
    {
        // Content may list a canvas within itself.
        if (isCollecting)
            return;
        isCollecting = true;
        try
        {
            for (var i = componets.Count - 1; i >= 0; i--)
                componets[i]?.OnReorder();
        }
        finally
        {
            isCollecting = false;
        }
    }

    public Dictionary<string, HudComponent> GetHudComponents() => componetDir;

    /// <returns>null when there is none of that name and kind</returns>
    public T? GetHudComponent<T>(string name) where T : HudComponent => componetDir.GetValueOrDefault(name) as T;

    internal void ForgetSlots()
    {
        if (isCollecting)
            return;
        isCollecting = true;
        foreach (var component in componets)
            component?.ForgetSlots();
        isCollecting = false;
    }

    private protected virtual void Begin() => ExecuteAwake();

    protected override void Awake()
    {
        m_trans = Transform;
        Begin();
    }

    protected override void OnDestroy() => ExecuteDestroy();

    protected override void OnEnable()
    {
        // A pool has kept it while all labels ended with their scene.
        if (slotBatch is { IsOver: true })
        {
            // Canvases below may stay off, and in the next batch their old places are somebody else's.
            ForgetSlots();
            foreach (var component in componets)
                component?.Destroy();
            mTransId = -1;
            Begin();
        }
        if (rendererBatch is not { } batch)
            return;
        batch.SetTransformEnable(mTransId, m_trans);
        foreach (var component in componets)
            component?.Enable();
    }

    protected override void OnDisable()
    {
        if (rendererBatch is not { } batch)
            return;
        batch.SetTransformDisable(mTransId);
        foreach (var component in componets)
            component?.Disable();
    }
}
