using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>Lets a panel cover what no notch or rounded corner does, as it is when the panel is made.</summary>
public class UIAdapter : Behaviour
{
    /// <summary>As the panel was drawn.</summary>
    public Vector2 oldAnchorMin;
    public Vector2 oldAnchorMax;

    /// <summary>As it is now.</summary>
    public Vector2 anchorMin;
    public Vector2 anchorMax;

    private Rect LastSafeArea;

    protected override void Awake()
    {
        if (Transform is not RectTransform panel)
            return;
        oldAnchorMin = panel.AnchorMin;
        oldAnchorMax = panel.AnchorMax;
        Refresh(panel);
    }

    private void Refresh(RectTransform panel)
    {
        var safe = Screen.SafeArea;
        if (safe.Equals(LastSafeArea))
            return;
        LastSafeArea = safe;
        var screen = new Vector2(Screen.Width, Screen.Height);
        panel.AnchorMin = anchorMin = safe.Min / screen;
        panel.AnchorMax = anchorMax = safe.Max / screen;
    }
}

/// <summary>Lets an element of a <see cref="UIAdapter"/>'s panel reach out to the screen's edges again, where it touches those of the panel.</summary>
public class IgnoreUIAdapter : Behaviour
{
    /// <summary>The nearest one above unless set.</summary>
    public UIAdapter? adapter;

    private readonly Vector3[] PanelCorner = new Vector3[4];

    // The panel's adapter has done its work by then.
    protected override void Start()
    {
        if (!adapter)
            adapter = GetComponentInParent<UIAdapter>();
        if (!adapter || Transform is not RectTransform panel || adapter.Transform is not RectTransform { Parent: RectTransform screen } outer)
            return;
        // All in units of the interface: the canvas may hang anywhere in the world, and has more or fewer units than the screen has pixels.
        panel.GetWorldCorners(PanelCorner);
        var (own, its) = (outer.InverseTransformPoint(PanelCorner[2]), outer.Rect.Max);
        var cut = (adapter.oldAnchorMax - adapter.anchorMax) * screen.Rect.Size;
        panel.OffsetMax += new Vector2(own.x + cut.x > its.x ? cut.x : 0, own.y + cut.y > its.y ? cut.y : 0);
        (own, its) = (outer.InverseTransformPoint(PanelCorner[0]), outer.Rect.Min);
        cut = (adapter.oldAnchorMin - adapter.anchorMin) * screen.Rect.Size;
        panel.OffsetMin += new Vector2(own.x + cut.x < its.x ? cut.x : 0, own.y + cut.y < its.y ? cut.y : 0);
    }
}
