using Brimhold.Engine;

namespace Brimhold.Toolkit.Hud;

/// <summary>
/// The root of a label, or of several that belong together. It names what they are drawn with; all roots that name the same share their
/// draws. One that lies outside the view is left out whole, so its bounds must hold all that it shows.
/// </summary>
public class HudCanvasRenderer : HudSubCanvasRenderer
{
    /// <summary>For editors only.</summary>
    public bool drawGizmos;

    /// <summary>The bounds, a hundred units for one of the world.</summary>
    public Vector2 center, size = new(100, 100);

    public Mesh? mesh;
    public new Material? material;
    public new AtlasMapping? atlasMapping;
    public new FontAsset? fontAsset;
    private HudRendererBatch? m_rendererBatch;

    public override HudRendererBatch? rendererBatch => m_rendererBatch;

    public override void OnReorder()
    {
        // It may have ended while it waited.
        if (transId == -1)
            return;
        RemoveData();
        base.OnReorder();
    }

    private protected override void Begin()
    {
        canvasRenderer = this;
        m_rendererBatch = HudRendererCenter.GetRendererBatch(material, mesh, atlasMapping, fontAsset);
        if (m_rendererBatch is null)
            HudRendererCenter.Tell($"The label {Name} can't be drawn: it names no material or no mesh");
        m_rendererBatch?.AddExpansionNotif(ExpansionNotif);
        base.Begin();
        m_rendererBatch?.SetBounds(transId, center, size);
    }

    protected override void OnDestroy()
    {
        m_rendererBatch?.RemoveExpansionNotif(ExpansionNotif);
        base.OnDestroy();
    }

    private void ExpansionNotif() => TriggerReorder();
}
