using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>A drop-down list with an arrow that points up while the list is open.</summary>
public class DropDownEx : RichDropdown
{
    public RectTransform? m_Arrow;

    protected override GameObject CreateBlocker(Canvas root)
    {
        Point(-1);
        return base.CreateBlocker(root);
    }

    protected override void DestroyBlocker(GameObject blocker)
    {
        base.DestroyBlocker(blocker);
        Point(1);
    }

    private void Point(float height)
    {
        if (m_Arrow)
            m_Arrow.SetLocalScaleY(height);
    }
}
