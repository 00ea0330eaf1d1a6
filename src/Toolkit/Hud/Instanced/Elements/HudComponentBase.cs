using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Hud;

public enum HudType
{
    Text = 0,
    Image = 1,
    Num = 2,
    Sub = 3,
}

/// <summary>
/// A part of a canvas, as content lists it there. What is set before the canvas has awakened is kept, and built when it does.
/// </summary>
[Serializable]
public class HudComponentBase
{
    public HudType m_HudType;

    /// <summary>The canvas that lists it. Content may leave it out.</summary>
    public HudSubCanvasRenderer? parent;

    /// <summary>It has awakened, and its canvas is still there.</summary>
    [NotStored] public bool isinit;

    public HudType hudType => m_HudType;

    public HudRendererBatch? rendererBatch => parent is null ? null : parent.rendererBatch;

    public int transId => parent is null ? -1 : parent.transId;

    public int rootId => parent is null ? -1 : parent.rootId;

    public AtlasMapping? atlasMapping => parent is null ? null : parent.atlasMapping;

    public FontAsset? fontAsset => parent is null ? null : parent.fontAsset;

    public Material? material => parent is null ? null : parent.material;

    public void Awake()
    {
        if (isinit || rendererBatch is null)
            return;
        isinit = true;
        OnAwake();
    }

    public void Enable()
    {
        if (rendererBatch is null)
            return;
        Awake();
        OnEnable();
    }

    public void Disable()
    {
        if (isinit && rendererBatch is not null)
            OnDisable();
    }

    /// <summary>Its canvas ends, while scripts may still hold it.</summary>
    public virtual void Destroy() => isinit = false;

    /// <summary>Gives its instances to the batch anew; the last is drawn first.</summary>
    public virtual void OnReorder()
    {
    }

    /// <summary>The batch has dropped its instances.</summary>
    internal virtual void ForgetSlots()
    {
    }

    protected virtual void OnAwake()
    {
    }

    protected virtual void OnEnable()
    {
    }

    protected virtual void OnDisable()
    {
    }
}

/// <summary>Stands in a canvas's list for a whole canvas below it, which is drawn at this place.</summary>
[Serializable]
public class HudSub : HudComponentBase
{
    /// <summary>For editors only.</summary>
    public Texture2D? m_icon;

    public HudSubCanvasRenderer? m_SubRender;

    public HudSub() => m_HudType = HudType.Sub;

    /// <summary>A canvas of another root stands at places that this one's batch may not know.</summary>
    private HudSubCanvasRenderer? Canvas =>
        m_SubRender && parent is not null && m_SubRender != parent && m_SubRender.canvasRenderer == parent.canvasRenderer ? m_SubRender : null;

    public override void OnReorder() => Canvas?.OnReorder();

    internal override void ForgetSlots() => Canvas?.ForgetSlots();
}
