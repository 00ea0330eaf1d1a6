/*
 * Builds and runs a full-screen panel with a bar of tabs, and the small button that opens it.
 * Awake makes only the button; the panel itself is built hidden by the first Show or AddTab. A tab
 * is a name, a button in the bar and a callback that is told when to show or hide its content, and
 * all switching goes through Choose and Tell. The field shown outlives hiding, so the panel opens
 * again on the same tab.
 */
using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>
/// A panel over the whole screen for those who build and test the game: commands and values, the log, and tabs of others.
/// Once it is there, a small button at the edge of the screen opens it.
/// </summary>
public sealed partial class DeveloperPanel : Behaviour
{
    /// <summary>
    /// Both canvases can share one order because Show and Hide switch one off as they switch the
    /// other on.
    /// </summary>
    private const int Order = 32000;
    private const float BarHeight = 96;

    private sealed record Tab(string Name, Action<bool> Show, Button Handle);

    private readonly List<Tab> tabs = [];
    private Canvas? opener;
    private Canvas? panel;
    private RectTransform bar = null!;
    private RectTransform body = null!;
    private Tab? shown;

    public bool IsShown => panel && panel.GameObject.ActiveSelf;

    /// <summary>Whether the small button is there while the panel is hidden.</summary>
    public bool HasOpener
    {
        get;
        set
        {
            // While the panel is open the button stays hidden whatever is set here; Hide applies
            // the stored value later.
            field = value;
            opener?.GameObject.SetActive(value && !IsShown);
        }
    } = true;

    public void Show()
    {
        if (!panel)
            Build();
        panel!.GameObject.SetActive(true);
        opener!.GameObject.SetActive(false);
        // Hide has told the tab that it is hidden but left it in shown, so it must be told again
        // here. On first opening the choice falls on the first tab in the list.
        Choose(shown ?? tabs[0]);
    }

    public void Hide()
    {
        if (!IsShown)
            return;
        Tell(shown, false);
        panel!.GameObject.SetActive(false);
        opener!.GameObject.SetActive(HasOpener);
    }

    /// <summary>Adds a tab, or gives the one of that name another callback. What it shows is up to the callback.</summary>
    /// <param name="show">Gets whether the tab is shown now.</param>
    public void AddTab(string name, Action<bool> show)
    {
        // Build calls this method for its own tabs. That doesn't recurse, since Build assigns
        // panel before anything else.
        if (!panel)
            Build();
        // A replaced tab goes to the end of the bar. If it was the shown one, nothing is chosen
        // until the next Choose.
        RemoveTab(name);
        var handle = WidgetFactory.Button(bar, name);
        // Many tabs share the width.
        var width = handle.GameObject.AddComponent<LayoutElement>();
        (width.MinWidth, width.PreferredWidth) = (100, 240);
        var label = handle.GetComponentInChildren<Text>(true)!;
        (label.BestFit, label.BestFitMaxSize) = (true, label.FontSize);
        var tab = new Tab(name, show, handle);
        handle.Clicked.Add(() => Choose(tab));
        tabs.Add(tab);
        Colour(tab);
    }

    public void RemoveTab(string name)
    {
        if (tabs.Find(t => t.Name == name) is not { } tab)
            return;
        if (shown == tab)
        {
            // When the panel is hidden, Hide has already told the tab, so it isn't told twice.
            if (IsShown)
                Tell(tab, false);
            shown = null;
        }
        tabs.Remove(tab);
        DestroyNow(tab.Handle.GameObject);
    }

    protected internal override void Awake()
    {
        opener = WidgetFactory.Screen("Opener", Order);
        opener.Transform.SetParent(Transform, false);
        var button = WidgetFactory.Button(opener.Transform, "DEV");
        var rect = button.RectTransform;
        rect.AnchorMin = rect.AnchorMax = rect.Pivot = new Vector2(0, 0.5f);
        rect.SizeDelta = new Vector2(60, 36);
        button.GetComponentInChildren<Text>()!.FontSize = 17;
        rect.AnchoredPosition = new Vector2(0, 320);
        button.GameObject.AddComponent<CanvasGroup>().Alpha = 0.6f;
        button.Clicked.Add(Show);
    }

    private void Build()
    {
        // Must come first, as AddTab tests this field; bar and body must exist before the tabs are
        // added at the end.
        panel = WidgetFactory.Screen("Panel", Order);
        panel.Transform.SetParent(Transform, false);
        panel.GameObject.SetActive(false);
        var ground = WidgetFactory.Panel(panel.Transform);
        ground.Color = WidgetFactory.Ground with { a = 0.97f };
        WidgetFactory.Stretch(ground, 0, 0, 0, 0);

        bar = new GameObject("Tabs", typeof(RectTransform)) { Layer = ground.GameObject.Layer }.GetComponent<RectTransform>()!;
        bar.SetParent(ground.Transform, false);
        bar.AnchorMin = new Vector2(0, 1);
        bar.AnchorMax = Vector2.One;
        bar.OffsetMin = new Vector2(16, -BarHeight);
        // Leaves room for the close button, which takes 96 from the right edge: 80 of width and 16
        // of margin.
        bar.OffsetMax = new Vector2(-120, 0);
        var row = bar.GameObject.AddComponent<HorizontalGroup>();
        row.Spacing = 12;
        row.ChildAlignment = TextAnchor.MiddleLeft;
        row.ChildControlHeight = row.ChildForceExpandWidth = row.ChildForceExpandHeight = false;

        var close = WidgetFactory.Button(ground.Transform, "X");
        close.RectTransform.AnchorMin = close.RectTransform.AnchorMax = close.RectTransform.Pivot = Vector2.One;
        close.RectTransform.SizeDelta = new Vector2(80, 64);
        close.RectTransform.AnchoredPosition = new Vector2(-16, -16);
        close.Clicked.Add(Hide);

        body = new GameObject("Body", typeof(RectTransform)) { Layer = ground.GameObject.Layer }.GetComponent<RectTransform>()!;
        body.SetParent(ground.Transform, false);
        WidgetFactory.Stretch(body, 16, 16, 16, BarHeight);

        AddTab("Commands", ShowCommands);
        AddTab("Log", ShowLog);
    }

    /// <summary>
    /// Choosing the tab that is already shown sends it true again without a false, so callbacks
    /// must bear a repeated true; the command list uses it to refresh.
    /// </summary>
    private void Choose(Tab tab)
    {
        if (shown != tab)
            Tell(shown, false);
        shown = tab;
        // Every handle is coloured from shown, so this has to follow the assignment.
        tabs.ForEach(Colour);
        Tell(tab, true);
    }

    private void Colour(Tab tab) => tab.Handle.GetComponent<Image>()!.Color = tab == shown ? WidgetFactory.Accent : WidgetFactory.FaintInk;

    /// <summary>
    /// Callbacks may come from other code. A failure is logged and goes no further, so a broken tab
    /// can't keep the panel from switching or closing. A null tab is passed over, which covers the
    /// time before the first choice.
    /// </summary>
    private static void Tell(Tab? tab, bool isShown)
    {
        try
        {
            tab?.Show(isShown);
        }
        catch (Exception e)
        {
            EngineLog.Exception(e, $"the tab \"{tab!.Name}\" of the developer panel");
        }
    }
}
