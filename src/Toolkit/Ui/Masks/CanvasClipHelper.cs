using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>
/// Hands the clipping of a rectangular mask on to everything below its object, also to what lies on canvases of its own,
/// which the mask doesn't reach by itself.
/// </summary>
public class CanvasClipHelper : MaskableGraphic
{
    /// <summary>The nearest one above unless set.</summary>
    [Stored] private RectMask? _rectMask2D;

    private readonly List<MaskableGraphic> _maskableGraphicsList = [];
    private readonly List<MaskableGraphic> m_tmpMaskableGraphicsList = new(2);
    private RectMask? mask;
    private Rect m_ClipRect;
    private bool m_ValidRect;

    public override void SetClipRect(Rect clipRect, bool valid)
    {
        base.SetClipRect(clipRect, valid);
        // A mask that lets go of the helper leaves the others as they are.
        if (!IsActiveAndEnabled)
            return;
        (m_ClipRect, m_ValidRect) = (clipRect, valid);
        Clip(_maskableGraphicsList);
    }

    public override void SetClipSoftness(Vector2 softness)
    {
        base.SetClipSoftness(softness);
        foreach (var graphic in _maskableGraphicsList)
        {
            if (graphic && graphic != this)
                graphic.SetClipSoftness(softness);
        }
    }

    protected override void BuildMesh(MeshBuilder builder)
    {
    }

    protected override void Awake()
    {
        GameObject.GetComponentsInChildren(true, _maskableGraphicsList);
        RaycastTarget = false;
    }

    protected override void OnEnable()
    {
        // A row may have been lent to another list meanwhile.
        mask = _rectMask2D ? _rectMask2D : GetComponentInParent<RectMask>();
        if (mask)
            mask.Add(this);
        else if (m_ValidRect)
            SetClipRect(default, false);
        RichText.Rebuilt += OnTextRebuilt;
    }

    protected override void OnDisable()
    {
        if (mask)
            mask.Remove(this);
        RichText.Rebuilt -= OnTextRebuilt;
    }

    /// <summary>A text may have got parts of its own.</summary>
    private void OnTextRebuilt(RichText text)
    {
        if (!_maskableGraphicsList.Contains(text))
            return;
        text.GameObject.GetComponentsInChildren(false, m_tmpMaskableGraphicsList);
        Clip(m_tmpMaskableGraphicsList);
        foreach (var graphic in m_tmpMaskableGraphicsList)
        {
            if (!_maskableGraphicsList.Contains(graphic))
                _maskableGraphicsList.Add(graphic);
        }
        m_tmpMaskableGraphicsList.Clear();
    }

    private void Clip(List<MaskableGraphic> graphics)
    {
        foreach (var graphic in graphics)
        {
            if (!graphic || graphic == this)
                continue;
            graphic.SetClipRect(m_ClipRect, m_ValidRect);
            if (mask)
                graphic.SetClipSoftness(mask.Softness);
        }
    }
}
