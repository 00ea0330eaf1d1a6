using System;
using System.Collections;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using ORN.Core.UI;

namespace Brimhold.Sdk.Foundation.Web;

/// <summary>
/// Shows web pages as texts with links, in its rectangle: this program has no browser of its own. A link on a line of its own is a button. The
/// player can have the page in the system's browser. Hosts that are led to a realm on this machine are reached only here.
/// </summary>
[Needs(typeof(RectTransform))]
public class PageView : Behaviour
{
    private const string BrowserLink = "browser";
    private const int BlocksAtOnce = 16, BlocksInFrame = 4;
    private const int MostRedirects = 20, Patience = 30, LongestPage = 4 << 20;

    private static readonly Color sheet = Colour("#F5EDDB"), ink = Colour("#3A2A1C"), headingInk = Colour("#7A4A18");
    private static readonly ORNHyperlinkText.ORNHyperlinkTextStyle linkStyle = new() { CustomColor = "#33568F", EnableBoldface = true };
    private static readonly ORNHyperlinkText.ORNHyperlinkTextStyle buttonStyle = new() { CustomColor = "#F5EDDB", EnableBoldface = true };
    private static readonly ORNHyperlinkText.ORNHyperlinkTextStyle addressStyle = new() { CustomColor = "#8A7455" };

    /// <summary>How much is left of a text whose link has called the game.</summary>
    private const float Called = 0.5f;

    private const float LineSpacing = 1.15f;

    private readonly List<string> history = [];
    private ScrollView? view;
    private ORNHyperlinkText? footer;
    private WebRequest? request;
    private Routine? filling;

    [Stored] private int fontSize = 34;

    private float FooterHeight => fontSize * 1.6f;

    /// <summary>Asked for every address; false keeps the view where it is.</summary>
    public Func<string, bool>? MayLoad { get; set; }

    /// <summary>Gets what a page's link calls: a name and the text of a JSON array.</summary>
    public Action<string, string>? FunctionCalled { get; set; }

    public string? UserAgent { get; set; }

    /// <summary>The page that is shown or on its way; empty at first.</summary>
    public string Address { get; private set; } = "";

    public string Title { get; private set; } = "";

    public bool CanGoBack => history.Count > 1;

    /// <summary>The height at which nothing has to be scrolled.</summary>
    public float WholeHeight => view ? ((RectTransform)Transform).Rect.height - view.Viewport!.Rect.height + view.Content!.Rect.height : 0;

    /// <summary>Another page is on its way.</summary>
    public event Action? Navigated;

    /// <summary>Status and address.</summary>
    public event Action<int, string>? PageFinished;

    /// <summary>Address and what went wrong. An address of this machine that nobody listens at fails like any other.</summary>
    public event Action<string, string>? LoadingFailed;

    /// <param name="headers">For this address alone, not for those that the page leads to.</param>
    public void Load(string address, IReadOnlyDictionary<string, string>? headers = null) => Go(address, headers, true, 0);

    public void GoBack()
    {
        if (!CanGoBack)
            return;
        history.RemoveAt(history.Count - 1);
        Go(history[^1], null, false, 0);
    }

    /// <summary>Ends a transfer without a word.</summary>
    public void Stop()
    {
        var running = request;
        request = null;
        running?.Dispose();
    }

    protected override void OnDestroy() => Stop();

    private static Color Colour(string text) => Color.TryParse(text, out var color) ? color : Color.White;

    private void Go(string address, IReadOnlyDictionary<string, string>? headers, bool isNew, int redirects)
    {
        if (MayLoad?.Invoke(address) == false)
            return;
        Stop();
        // A page that is asked for again is no way back to itself.
        if (isNew && history.LastOrDefault() != address)
            history.Add(address);
        Address = address;
        Navigated?.Invoke();
        if (!Uri.TryCreate(address, UriKind.Absolute, out var uri) || uri.Scheme is not ("http" or "https"))
        {
            LoadingFailed?.Invoke(address, "This is no address of the web");
            return;
        }
        var sent = new WebRequest(address) { Timeout = Patience, LongestAnswer = LongestPage, FollowsRedirects = false };
        if (!string.IsNullOrEmpty(UserAgent))
            sent.SetHeader("User-Agent", UserAgent);
        foreach ((var name, var value) in headers ?? new Dictionary<string, string>())
            sent.SetHeader(name, value);
        request = sent;
        sent.completed += _ =>
        {
            if (request != sent)
                return;
            request = null;
            Take(sent, uri, redirects);
        };
        sent.Send();
    }

    private void Take(WebRequest answer, Uri uri, int redirects)
    {
        if (answer.Status is >= 300 and < 400 && answer.GetResponseHeader("Location") is { } location && Uri.TryCreate(uri, location, out var next))
        {
            if (redirects == MostRedirects)
                LoadingFailed?.Invoke(uri.AbsoluteUri, "The page leads in a circle");
            else
            {
                // Should the next address be refused, the view is where it was.
                history.RemoveAt(history.Count - 1);
                Address = history.LastOrDefault() ?? "";
                Go(next.AbsoluteUri, null, true, redirects + 1);
            }
            return;
        }
        if (answer.IsNetworkError || (answer.IsHttpError && answer.Data.Length == 0))
        {
            LoadingFailed?.Invoke(Address, answer.Error);
            return;
        }
        var kind = answer.GetResponseHeader("Content-Type") ?? "text/html";
        PageText page;
        try
        {
            page = kind.Contains("html", StringComparison.OrdinalIgnoreCase) ? PageText.Read(answer.Text, uri) : PageText.OfPlainText(answer.Text, uri);
        }
        catch (Exception e)
        {
            LoadingFailed?.Invoke(Address, e.Message);
            return;
        }
        Show(page);
        PageFinished?.Invoke(answer.Status, Address);
    }

    private void Show(PageText page)
    {
        Title = page.Title;
        var shown = view ? view : view = MakeView();
        ShowAddress();
        for (var i = shown.Content!.ChildCount - 1; i >= 0; i--)
            DestroyNow(shown.Content.GetChild(i).GameObject);
        shown.Content.AnchoredPosition = default;
        shown.StopMovement();
        StopRoutine(filling);
        filling = StartRoutine(Fill(shown.Content, page.Content));
    }

    /// <summary>What can be seen first comes first. A long page would otherwise hold up the game.</summary>
    private IEnumerator Fill(RectTransform list, IReadOnlyList<PageBlock> blocks)
    {
        for (var i = 0; i < blocks.Count; i++)
        {
            if (i >= BlocksAtOnce && i % BlocksInFrame == 0)
                yield return null;
            Add(list, blocks[i]);
        }
    }

    private ScrollView MakeView()
    {
        var made = WidgetFactory.ScrollView(Transform);
        WidgetFactory.Stretch(made, 0, FooterHeight, 0, 0);
        made.GetComponent<Image>()!.Color = sheet;
        made.VerticalBar!.GetComponent<Image>()!.Color = Color.Clear;
        made.VerticalBar.TargetGraphic!.Color = headingInk with { a = 0.4f };
        var list = made.Content!.GetComponent<VerticalGroup>()!;
        list.ChildControlHeight = true;
        list.Spacing = fontSize * 0.6f;
        list.Padding = new Padding(fontSize * 3 / 2, fontSize, fontSize, fontSize);
        return made;
    }

    /// <summary>Below the page stands whose it is. A touch there opens it in the system's browser.</summary>
    private void ShowAddress()
    {
        if (!footer)
        {
            footer = Make("Address", Transform).AddComponent<ORNHyperlinkText>();
            var place = footer.RectTransform;
            (place.AnchorMin, place.AnchorMax, place.Pivot) = (default, new Vector2(1, 0), default);
            (place.OffsetMin, place.OffsetMax) = (new Vector2(fontSize, 0), new Vector2(-fontSize, FooterHeight));
            footer.FontSize = fontSize * 5 / 8;
            footer.Alignment = TextAnchor.MiddleCenter;
            footer.Wrap = false;
            footer.SetHyperlinkTextStyles(new() { [BrowserLink] = addressStyle });
            footer.onHrefClick.Add(_ => Application.OpenAddress(Address));
        }
        footer.SetTextCustom($"<a href={BrowserLink}>{new Uri(Address).Host}  ↗</a>");
    }

    private GameObject Make(string name, Transform parent)
    {
        var made = new GameObject(name, typeof(RectTransform)) { Layer = GameObject.Layer };
        made.Transform.SetParent(parent, false);
        return made;
    }

    private void Add(Transform list, PageBlock block)
    {
        // A heading belongs to what comes after it.
        if (block.Kind == BlockKind.Heading && list.ChildCount > 0)
            Make("Space", list).AddComponent<LayoutElement>().PreferredHeight = fontSize * 0.2f;
        var made = Make(block.Kind.ToString(), list);
        if (block.Kind == BlockKind.Rule)
        {
            made.AddComponent<Image>().Color = headingInk with { a = 0.4f };
            made.AddComponent<LayoutElement>().PreferredHeight = 2;
            return;
        }
        var target = block.Target;
        var isButton = target.Length > 0;
        var label = (isButton ? MakeButton(made, () => Touch(target)) : made).AddComponent<ORNHyperlinkText>();
        var isHeading = block.Kind == BlockKind.Heading;
        label.FontSize = isHeading ? fontSize * (13 - Math.Min(block.Level, 3)) / 10 : fontSize;
        label.FontStyle = isHeading ? FontStyle.Bold : FontStyle.Normal;
        label.Color = isHeading ? headingInk : ink;
        label.LineSpacing = LineSpacing;
        label.Overflow = true;
        label.RaycastTarget = !isButton;
        label.Alignment = isButton || block.Level == 1 ? TextAnchor.UpperCenter : block.RunsToLeft ? TextAnchor.UpperRight : TextAnchor.UpperLeft;
        label.SetTextCustom(block.Text);
        label.SetHyperlinkTextStyles(label.Links.Select(link => link.name).Distinct().ToDictionary(link => link, _ => isButton ? buttonStyle : linkStyle));
        label.onHrefClick.Add(Touch);

        void Touch(string link)
        {
            // The page stays, and nothing else would show that the game has heard.
            if (PageFunction.Is(link))
                (made.GetComponent<CanvasGroup>() ?? made.AddComponent<CanvasGroup>()).Alpha = Called;
            Follow(link);
        }
    }

    /// <returns>what its words belong on</returns>
    private GameObject MakeButton(GameObject made, Action onClick)
    {
        var face = made.AddComponent<Image>();
        face.Sprite = BuiltIn.Load<Sprite>("launch/ButtonBlue");
        face.Type = ImageType.Sliced;
        face.PixelsPerUnitMultiplier = 0.67f;
        var room = made.AddComponent<VerticalGroup>();
        room.ChildControlHeight = true;
        room.Padding = new Padding(fontSize, fontSize, fontSize * 3 / 5, fontSize * 9 / 10);
        made.AddComponent<Button>().Clicked.Add(onClick);
        return Make("Label", made.Transform);
    }

    private void Follow(string link)
    {
        if (!PageFunction.Is(link))
            Load(link);
        else if (PageFunction.TryRead(link, out var name, out var arguments))
            FunctionCalled?.Invoke(name, arguments);
    }
}
