using Brimhold.Engine;
using Quarn.Modular.UI;

namespace Brimhold.Toolkit.Ui;

/// <summary>A node that knows where it stands beside the element that it belongs to.</summary>
public class UIAnchor : UINode, IPointerDown, IPointerUp, IPointerExit, IPointerClick
{
    public UIAnchorHelper.Alignment alignment;
    public UIAnchorHelper.AlignmentMirror alignmentMirror;

    /// <summary>In units of the canvas.</summary>
    public Vector2 offset;

    public virtual void OnPointerDown(PointerEvent eventData)
    {
    }

    public virtual void OnPointerUp(PointerEvent eventData)
    {
    }

    public virtual void OnPointerExit(PointerEvent eventData)
    {
    }

    public virtual void OnPointerClick(PointerEvent eventData)
    {
    }

    void IPointerDown.OnPressed(PointerEvent e) => OnPointerDown(e);
    void IPointerUp.OnReleased(PointerEvent e) => OnPointerUp(e);
    void IPointerExit.OnPointerLeft(PointerEvent e) => OnPointerExit(e);
    void IPointerClick.OnClicked(PointerEvent e) => OnPointerClick(e);
}
