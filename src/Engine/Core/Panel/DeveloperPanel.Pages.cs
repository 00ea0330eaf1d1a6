/*
 * Fills the body of the developer panel with a list of commands and a live view of the log, each
 * switched by a callback that Build hands to AddTab. The command view is destroyed on hiding and
 * built from the PanelEntries service on showing, while the log view is built once and then
 * switched on and off. Log lines go from PanelLog through Update into the lines array, from which
 * the recycling list fills its cells. ShowLog loads nothing itself: it forgets the shown version,
 * and the next look in Update does the loading.
 */
using System.Globalization;
using System.Linq;

namespace Brimhold.Engine;

// The panel's own two tabs.
public sealed partial class DeveloperPanel
{
    private const int LineHeight = 44;
    private const float LogSeconds = 0.25f;

    private ScrollView? commands;
    private RecyclingList? log;
    private PanelLog.Line[] lines = [];
    private int shownVersion = -1;
    private double nextLook;

    /// <summary>
    /// Looks for new log lines at most four times a second, and only while the list is active.
    /// Unscaled time keeps the log moving when the game's time is stopped.
    /// </summary>
    protected internal override void Update()
    {
        if (!log || !log.IsActiveAndEnabled || Time.UnscaledTime < nextLook)
            return;
        nextLook = Time.UnscaledTime + LogSeconds;
        var kept = PanelServices.Get<PanelLog>();
        if (kept.Version == shownVersion)
            return;
        shownVersion = kept.Version;
        lines = kept.GetLines();
        // Has to be read before the reload, which can change the scroll position. A reader at the
        // end follows new lines; one who has scrolled up keeps the place.
        var atEnd = log.Scroll.VerticalPosition < 0.01f || !log.IsInitialised;
        log.Reload(keepPlace: true);
        if (atEnd)
            log.JumpTo(lines.Length - 1, 1);
    }

    /// <summary>Built anew each time: entries may have come since.</summary>
    private void ShowCommands(bool isShown)
    {
        // Runs for hiding and for showing alike, because choosing the open tab again sends true
        // without a false before it; otherwise a second view would lie over the first.
        if (commands)
            DestroyNow(commands.GameObject);
        if (!isShown)
            return;
        commands = AddView(arranged: true);
        var content = commands.Content!;
        // The interface can only add entries; listing, setting and running them need the class
        // itself, so the registered service must be a PanelEntries.
        var service = (PanelEntries)PanelServices.Get<ILuaService>();
        foreach (var group in service.Entries.GroupBy(static e => (e.Category, e.Group)))
        {
            var (category, name) = group.Key;
            var heading = WidgetFactory.Label(content, name.Length > 0 ? $"{category}  ·  {name}" : category, 30);
            heading.Color = WidgetFactory.Accent;
            var methods = group.Where(static e => e.Value is null).OrderBy(static e => e.Priority).ToList();
            foreach (var method in methods)
            {
                // Arguments stand above the button that uses them, in the order in which Run
                // passes them.
                foreach (var value in service.ValuesOf(method))
                    AddValue(content, service, value);
                AddMethod(content, service, method);
            }
            // What is left are values whose snippet no method of this group shares. With a method
            // on snippet A and values on A and B, the A value stands above the method and the B
            // value comes here.
            foreach (var value in group.Where(v => v.Value is not null && !methods.Exists(m => m.Snippet == v.Snippet)).OrderBy(static e => e.Priority))
                AddValue(content, service, value);
        }
        if (service.Entries.Count == 0)
            WidgetFactory.Label(content, "There are no commands.").Color = WidgetFactory.FaintInk;
    }

    private ScrollView AddView(bool arranged)
    {
        var view = WidgetFactory.ScrollView(body, arranged);
        WidgetFactory.Stretch(view, 0, 0, 0, 0);
        // Fields must stand out from it.
        view.GetComponent<Image>()!.Color = WidgetFactory.Ground;
        return view;
    }

    private static void AddMethod(RectTransform content, PanelEntries service, PanelEntry method)
    {
        var row = AddRow(content, method.Tip);
        var button = WidgetFactory.Button(row, method.Name);
        PlaceRight(button.RectTransform, 380);
        button.Clicked.Add(() => service.Run(method));
    }

    /// <summary>
    /// The control follows the type of the value: a toggle for a flag, a field for a number or
    /// text. Each control is filled before its handler is attached, so building the list sets and
    /// runs nothing.
    /// </summary>
    private static void AddValue(RectTransform content, PanelEntries service, PanelEntry value)
    {
        var row = AddRow(content, value.Name);
        if (value.Value is bool flag)
        {
            var toggle = WidgetFactory.Toggle(row, "");
            PlaceRight((RectTransform)toggle.Transform, 380);
            toggle.SetSilently(flag);
            toggle.ValueChanged.Add(isOn => service.Set(value, isOn));
            return;
        }
        var field = WidgetFactory.InputField(row);
        PlaceRight((RectTransform)field.Transform, 380);
        field.ContentType = value.Value is int ? ContentType.Integer : ContentType.Standard;
        field.SetSilently(string.Create(CultureInfo.InvariantCulture, $"{value.Value}"));
        // Set refuses a value of another type, so the text is parsed for number entries. Input
        // such as "1.5", an empty text or 3000000000, which is too large for an int, puts back the
        // entry's present value, not the one it had when the row was built.
        field.EditingEnded.Add(text =>
        {
            if (value.Value is string)
                service.Set(value, text);
            else if (int.TryParse(text, CultureInfo.InvariantCulture, out var number))
                service.Set(value, number);
            else
                field.SetSilently(string.Create(CultureInfo.InvariantCulture, $"{value.Value}"));
        });
    }

    private static RectTransform AddRow(RectTransform content, string text)
    {
        var row = new GameObject(text, typeof(RectTransform)) { Layer = content.GameObject.Layer }.GetComponent<RectTransform>()!;
        row.SetParent(content, false);
        row.SizeDelta = new Vector2(0, 72);
        var label = WidgetFactory.Label(row, text);
        label.BestFit = true;
        label.BestFitMinSize = 16;
        label.BestFitMaxSize = label.FontSize;
        // The 400 kept free on the right hold the 380 wide control and a gap of 20.
        WidgetFactory.Stretch(label, 8, 0, 400, 0);
        return row;
    }

    private static void PlaceRight(RectTransform element, float width)
    {
        // With anchors and pivot all at the middle of the right edge, a zero position sets the
        // element flush right and centred in height.
        element.AnchorMin = element.AnchorMax = element.Pivot = new Vector2(1, 0.5f);
        element.SizeDelta = new Vector2(width, 64);
        element.AnchoredPosition = default;
    }

    private void ShowLog(bool isShown)
    {
        if (!log && isShown)
        {
            var view = AddView(arranged: false);
            log = view.GameObject.AddComponent<RecyclingList>();
            var line = WidgetFactory.Label(view.Content!, "", 22);
            line.Wrap = false;
            var rect = line.RectTransform;
            rect.AnchorMin = new Vector2(0, 1);
            rect.AnchorMax = Vector2.One;
            rect.SizeDelta = new Vector2(0, LineHeight);
            line.GameObject.SetActive(false);
            log.Template = line.GameObject;
            // Reads the field at each call, so a new array counts as soon as Update assigns it;
            // Reload must follow to refill the cells.
            log.CountOf = () => lines.Length;
            log.Fill = cell =>
            {
                var (text, _, kind) = lines[cell.Index];
                var label = cell.GetComponent<Text>()!;
                // Log text may contain angle brackets, which are to appear as written.
                label.SupportsTags = false;
                label.text = text;
                label.Color = kind switch
                {
                    LogKind.Plain => WidgetFactory.Ink,
                    LogKind.Warning => WidgetFactory.Accent,
                    _ => new Color(1, 0.5f, 0.42f),
                };
            };
        }
        if (log)
            log.GameObject.SetActive(isShown);
        shownVersion = -1;
    }
}
