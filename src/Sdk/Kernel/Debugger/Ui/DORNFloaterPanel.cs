using System;
using Brimhold.Engine;
using ORN.Base.Foundation.Extensions.Components;
using ORN.Debugger.Utils;
using ORN.Foundation.Wrappers.Helpers;

namespace ORN.Debugger.UI;

/// <summary>The root of what is seen of the debugger. Its units are those of a screen of 720 by 1280, or lying of 1280 by 720.</summary>
public class DORNFloaterPanelCanvas : Behaviour
{
    private DORNFloaterPanel? floaterPanel;
    private DORNMainPanel? mainPanel;
    private bool isPortrait;

    protected override void Awake()
    {
        DORNLogUtils.Debug("DGFloaterPanelCanvas", "Awake - rename DORNCanvas");
        GameObject.Name = "DORNCanvas";
        Fit(ApplicationHelper.IsPortrait());
        floaterPanel = GameObject.BindScriptComponent<DORNFloaterPanel>("DORNFloaterPanel");
        mainPanel = GameObject.BindScriptComponent<DORNMainPanel>("DORNMainPanel");
        floaterPanel?.ClickDelegate = () =>
        {
            mainPanel?.GameObject.SetActive(true);
            mainPanel?.RefreshUI();
        };
    }

    protected override void Update()
    {
        if (ApplicationHelper.IsPortrait() == isPortrait)
            return;
        Fit(!isPortrait);
        floaterPanel?.Move(default);
        if (mainPanel is { GameObject.ActiveInHierarchy: true })
            mainPanel.RefreshUI();
    }

    private void Fit(bool portrait)
    {
        isPortrait = portrait;
        GetComponent<CanvasScaler>()?.ReferenceSize = portrait ? new Vector2(720, 1280) : new Vector2(1280, 720);
    }
}

/// <summary>The button that floats above everything. It can be dragged to where it isn't in the way.</summary>
public class DORNFloaterPanel : Behaviour, IDrag, IPointerDown
{
    private const string TAG = "DGFloaterPanel";

    private RectTransform? dragTarget;
    private Canvas? canvas;
    private Button? floaterButton;

    public Action? ClickDelegate { get; set; }

    public virtual void OnDragged(PointerEvent e) => Move(e.Delta / (canvas ? canvas.ScaleFactor : 1));

    public virtual void OnPressed(PointerEvent e) => dragTarget?.SetAsLastSibling();

    /// <summary>As far as the screen goes.</summary>
    internal void Move(Vector2 way)
    {
        if (!dragTarget)
            return;
        Vector2 room = ApplicationHelper.IsPortrait() ? new Vector2(640, 1200) : new Vector2(1200, 640), place = dragTarget.AnchoredPosition + way;
        dragTarget.AnchoredPosition = new Vector2(Math.Clamp(place.x, 0, room.x), Math.Clamp(place.y, -room.y, 0));
    }

    protected override void Awake()
    {
        DORNLogUtils.Debug(TAG, $"Screen : {Screen.Width} - {Screen.Height}");
        dragTarget = (RectTransform)Transform;
        canvas = GetComponentInParent<Canvas>();
        floaterButton = GameObject.BindChildComponent(floaterButton, "FloaterPanel.Button");
        floaterButton?.Clicked.Add(() => ClickDelegate?.Invoke());
        Move(default);
    }
}
