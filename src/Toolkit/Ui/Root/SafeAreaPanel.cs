using Brimhold.Engine;
using Quarn.Modular.UI;

namespace Brimhold.Toolkit.Ui;

/// <summary>Keeps a panel clear of notches, and on the part of the window that screens use. Of nested ones only the outermost moves.</summary>
public class SafeAreaPanel : Behaviour
{
    /// <summary>Keeps the panel in the middle: what is cut off on one side is cut off on the other, too.</summary>
    public bool IsMirror;

    private RectTransform? m_rectTransform;
    private Vector2 originalAnchorMin;
    private Vector2 originalAnchorMax;
    private UIRoot? uiRoot;

    /// <summary>Called by the root.</summary>
    /// <param name="offset_L">The share of the screen that is cut off below or, in a wide window, at the left.</param>
    /// <param name="offset_R">Above or at the right.</param>
    public void FitNotchScreen(float offset_L, float offset_R)
    {
        if (!uiRoot || !m_rectTransform || uiRoot.SafeRect.width == 0)
            return;
        if (IsMirror)
            offset_L = offset_R = System.Math.Max(offset_L, offset_R);
        var (min, max) = (originalAnchorMin, originalAnchorMax);
        var safe = uiRoot.SafeRect;
        if (UIRoot.CurOrientation == ScreenOrientation.Portrait)
        {
            min = new Vector2(safe.XMin, min.y + offset_L);
            max = new Vector2(safe.XMax, max.y - offset_R);
        }
        else
        {
            min.x = System.Math.Max(min.x + offset_L, safe.XMin);
            max.x = System.Math.Min(max.x - offset_R, safe.XMax);
        }
        m_rectTransform.AnchorMin = min;
        m_rectTransform.AnchorMax = max;
    }

    protected override void OnEnable()
    {
        if (m_rectTransform || Transform is not RectTransform rect)
            return;
        m_rectTransform = rect;
        if (GameObject.GetComponentsInParent<SafeAreaPanel>(true).Length > 1)
            return;
        originalAnchorMin = rect.AnchorMin;
        originalAnchorMax = rect.AnchorMax;
        if (!UIRoot.HasInstance())
            return;
        uiRoot = UIRoot.Instance;
        uiRoot.RegisterToFitNotchScreen(this);
    }

    protected override void OnDestroy()
    {
        if (uiRoot)
            uiRoot.RemoveFromFitNotchScreen(this);
        uiRoot = null;
        m_rectTransform = null;
    }
}

/// <inheritdoc/>
public class OpenSafeAreaPanel : SafeAreaPanel;
