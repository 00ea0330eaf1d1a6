using System;
using System.Collections.Generic;
using System.Linq;
using System.Threading.Tasks;
using Brimhold.Engine;
using Brimhold.Sdk.Foundation.Web;
using Brimhold.Sdk.Panels;
using ORN.Base.Foundation.UI;
using ORN.Base.Foundation.UI.Framework;
using ORN.Core.UI;
using ORN.Foundation.Wrappers.Helpers;
using Xunit;

namespace Brimhold.Sdk.Tests.Foundation.Ui;

public sealed class WebPageTests : IDisposable
{
    private const string Welcome = """
        <!doctype html><html><head><title>Terms</title><style>p { color: red }</style></head><body>
        <h1>Terms of the hold</h1><p>Be <b>kind</b> to your
        neighbours &amp; their <i>dragons</i>.</p><ul><li>No fire indoors</li><li>1 &lt; 2</li></ul><hr>
        <p>Read on in <a href="/more">the second scroll</a>.</p><p>شروط الخدمة هنا</p>
        <p><a href='javascript:setTitle("Rules")'>Name this page</a></p><p><a href=/login>Sign in</a></p></body></html>
        """;

    private readonly PanelStage stage = new();
    private readonly TinyServer server = new(Answer);

    public void Dispose()
    {
        stage.Dispose();
        server.Dispose();
    }

    private static Task Answer(TinyServer.Received request, System.IO.Stream stream)
    {
        var path = request.Head.Split(' ')[1];
        return TinyServer.Write(stream, path switch
        {
            "/" => Page(Welcome),
            "/more" => Page("<title>More</title><p>The end.</p>"),
            "/endless" => Page(string.Concat(Enumerable.Repeat("<div>", 100_000))),
            // Nobody listens there: this is how a sign-in comes back.
            "/login" => "HTTP/1.1 302 Found\r\nLocation: http://127.0.0.1:9/?code=7\r\nContent-Length: 0\r\n\r\n",
            _ => "HTTP/1.1 404 Not Found\r\nContent-Length: 0\r\n\r\n",
        });
        static string Page(string html) => $"HTTP/1.1 200 OK\r\nContent-Type: text/html\r\nContent-Length: {System.Text.Encoding.UTF8.GetByteCount(html)}\r\n\r\n{html}";
    }

    private static GameObject? Part(string name) => PanelStage.Find("ORNCommonBrower." + name);

    private static string PageTexts() => string.Join("|", Part("Browser.GUI")!.GetComponentsInChildren<ORNHyperlinkText>().Select(text => text.text));

    private ORNIWindowsWebViewUI Window() => ORNUIFramework.Instance.GetWindowsWebViewUI()!;

    private void TouchLink(string name)
    {
        var label = Part("Browser.GUI")!.GetComponentsInChildren<ORNHyperlinkText>().First(text => text.Links.Any(link => link.name.Contains(name)));
        if (label.GetComponentInParent<Button>() is { } button)
            button.Clicked.Raise();
        else
            label.onHrefClick.Raise(label.Links[0].name);
    }

    [Fact]
    public void APageIsReadAndItsLinksLeadOnAndBack()
    {
        var window = Window();
        WebviewDialogHelperWindows.RegisterFunctions(window);
        window.Open(server.Address);
        stage.Ui.Stage.Until(() => PageTexts().Contains("Terms of the hold"));
        stage.Seconds(0.5f);
        stage.Picture("page");
        Assert.Contains("Be <b>kind</b> to your neighbours & their <i>dragons</i>.", PageTexts());
        Assert.DoesNotContain("color: red", PageTexts());
        Assert.Null(Part("Panel.Back"));
        Assert.Null(Part("LoadingIcon"));
        Assert.Equal("Terms", Part("Panel.Title")!.GetComponent<Text>()!.text);
        TouchLink("setTitle");
        Assert.Equal("Rules", Part("Panel.Title")!.GetComponent<Text>()!.text);

        TouchLink("/more");
        stage.Ui.Stage.Until(() => PageTexts().Contains("The end."));
        Assert.Equal(server.Address + "more", window.GetCurrentLoadedUrl());
        stage.Touch("ORNCommonBrower.Panel.Back");
        stage.Ui.Stage.Until(() => PageTexts().Contains("Terms of the hold"));
        Assert.Null(Part("Panel.Back"));
    }

    [Fact]
    public void APageThatDoesNotComeCanBeAskedForAgain()
    {
        var window = Window();
        var failures = new List<string>();
        window.AddFetchError(failures.Add);
        window.Open(server.Address + "login");
        stage.Ui.Stage.Until(() => Part("Error.Panel") != null);
        stage.Seconds(0.3f);
        stage.Picture("page-failed");
        Assert.Contains("http://127.0.0.1:9/?code=7", Assert.Single(failures));
        Assert.Equal("http://127.0.0.1:9/?code=7", window.GetCurrentLoadedUrl());
        Assert.Equal("Try again", Part("Error.Panel.Reload.Text")!.GetComponent<Text>()!.text);
        stage.Touch("ORNCommonBrower.Error.Panel.Reload");
        Assert.Null(Part("Error.Panel"));
        stage.Ui.Stage.Until(() => failures.Count == 2);
        Assert.Null(Part("Panel.Back"));
    }

    /// <summary>Read to its end, it would take the whole game with it.</summary>
    [Fact]
    public void APageWithoutEndIsAFailure()
    {
        Window().Open(server.Address + "endless");
        stage.Ui.Stage.Until(() => Part("Error.Panel") != null);
    }

    [Fact]
    public void GoingBackLeavesAFailureBehind()
    {
        Window().Open(server.Address);
        stage.Ui.Stage.Until(() => PageTexts().Contains("Terms of the hold"));
        TouchLink("/login");
        stage.Ui.Stage.Until(() => Part("Error.Panel") != null);
        stage.Touch("ORNCommonBrower.Panel.Back");
        stage.Ui.Stage.Until(() => Part("Error.Panel") == null);
        Assert.Contains("Terms of the hold", PageTexts());
    }

    /// <summary>Fitting it to a language that runs to the left replaces its labels.</summary>
    [Fact]
    public void APanelOfTheGamesOwnShowsTitlesInArabicAndTellsWhenItGoes()
    {
        PanelWorkshop.Prepare(stage.Ui.Canvas.GameObject, "ar");
        var template = ORNUILoader.InstantiateUIPrefab<ORNWindowsWebViewPanel>("ORNSDK/Prefabs/Tools/WindowsWebView")!;
        var window = new ORNWindowsWebViewUIImpl(template);
        var closed = 0;
        window.SetOnClose(() => closed++);
        window.Open(server.Address);
        stage.Ui.Stage.Until(() => PageTexts().Contains("Terms of the hold"));
        Assert.Equal("Terms", Part("Panel.Title")!.GetComponent<Text>()!.text);
        EngineObject.DestroyNow(Part("Panel.Title")!.GetComponentInParent<ORNWindowsWebViewPanel>()!.GameObject);
        Assert.Equal(1, closed);
    }

    [Fact]
    public void TheWindowCanBeTurnedWhileAPageIsOpen()
    {
        var window = UiStage.Add<RectTransform>(stage.Ui.Canvas, "Window", 0, 0, 3413, 1920);
        var page = EngineObject.Copy(MarloWindowsWebViewUI.PackagedTemplate!, window);
        page.SetActive(true);
        foreach (var (width, height) in new[] { (3413, 1920), (1080, 1920), (2560, 1920), (1080, 2340) })
        {
            window.SizeDelta = new Vector2(width, height);
            stage.Ui.Frame(2);
            var frame = (RectTransform)Part("Panel.Header")!.Transform.Parent!;
            foreach (var corner in new[] { new Vector3(frame.Rect.XMin, frame.Rect.YMin, 0), new Vector3(frame.Rect.XMax, frame.Rect.YMax, 0) })
            {
                var point = window.InverseTransformPoint(frame.TransformPoint(corner));
                Assert.True(window.Rect.Contains(new Vector2(point.x, point.y)), $"{point} lies outside of {width} x {height}");
            }
        }
    }

    /// <summary>Whoever wants to hear of it gets half a second; a second touch in that time is one too many.</summary>
    [Fact]
    public void APageClosesOnce()
    {
        var heard = new List<string>();
        var window = (ORNWindowsWebViewUIImpl)Window();
        window.onWillClose = () => heard.Add("will");
        window.SetOnClickClose(() => heard.Add("click"));
        window.SetOnClose(() => heard.Add("closed"));
        window.clickCloseInterceptorDelegate = () => heard.Count > 0 || Note("asked");
        bool Note(string what)
        {
            heard.Add(what);
            return false;
        }
        window.Open(server.Address);
        stage.Ui.Stage.Until(() => PageTexts().Contains("Terms of the hold")); // for which the panel grows, and its button moves
        stage.Seconds(0.2f);
        stage.Touch("ORNCommonBrower.Panel.Close");
        Assert.Equal(["asked"], heard);
        stage.Touch("ORNCommonBrower.Panel.Close");
        stage.Touch("ORNCommonBrower.Panel.Close");
        stage.Ui.Press(KeyCode.Escape);
        Assert.Equal(["asked", "will", "click"], heard);
        stage.Ui.Stage.Until(() => Part("Browser.GUI") == null);
        Assert.Equal(["asked", "will", "click", "closed"], heard);
    }

    /// <summary>Otherwise the first page could never be closed again, and later ones got no folder.</summary>
    [Fact]
    public void EachBrowserIsReleasedOnceHoweverItsPanelGoes()
    {
        var template = ORNUILoader.InstantiateUIPrefab<ORNMarloWindowsWebViewPanel>("ORNSDK/Prefabs/Tools/WindowsWebView")!;
        var area = template.GameObject.GetComponentInChildren<ORNWindowsWebViewUIComponent>(true)!.GameObject;
        EngineObject.DestroyNow(area.GetComponent<ORNBrowserView>());
        area.AddComponent<Probe>();
        Probe.Calls.Clear();
        var window = new ORNWindowsWebViewUIImpl(template);
        window.Open("a");
        Assert.Equal("folder a", Probe.Take());
        window.Open("b");
        Assert.Equal("released folder b", Probe.Take());
        stage.Ui.Frame(2);
        Assert.Single(GameObject.FindAll<ORNMarloWindowsWebViewPanel>());
        EngineObject.DestroyNow(GameObject.FindAll<ORNMarloWindowsWebViewPanel>()[0].GameObject);
        Assert.Equal("released", Probe.Take());
        window.Open("c");
        Assert.Equal("folder c", Probe.Take());
        window.Close();
        window.Close();
        Assert.Equal("released", Probe.Take());
    }

    [Fact]
    public void ThePlatformsDialogTellsWhenItIsSeenAndWhenItIsGone()
    {
        var heard = new List<string>();
        WebviewDialogHelper.Show(server.Address, null, new WebviewDialogStateListener(() => heard.Add("shown"), () => heard.Add("closed")), null, null, null, null, null, 0, 0, true);
        stage.Ui.Stage.Until(() => heard.Count == 1);
        stage.Ui.Press(KeyCode.Escape);
        stage.Ui.Stage.Until(() => heard.Count == 2);
        Assert.Equal(["shown", "closed"], heard);
    }

    [Theory]
    [InlineData("<form action=/a><input type=hidden name=x value='1 2'><button name=go value=y>Go</button></form>", "<a href=https://b.example/a?x=1%202&go=y>Go</a>")]
    [InlineData("<form action=/a><input name=x><button>Go</button></form>", "Go")]
    [InlineData("<title>T</title>a<script>b()</script><br>c", "a\nc")]
    [InlineData("<a href='#top'>up</a> <a href='mailto:x'>mail</a>", "up mail")]
    [InlineData("<p>&lt;b&gt; 1", "<\u2060b> 1")]
    [InlineData("<ol start=3><li>a<ol><li>b</ol><li>c</ol><ul><li>d</ul>", "3.  a|1.  b|4.  c|•  d")]
    [InlineData("<a href='/x y'><b></b></a>", "")]
    // A link or bold letters around blocks are around each of them.
    [InlineData("<a href=/n>\n <div>\n <h2>News</h2>\n <p>Of <b>today</b></p> </div>\n</a> and", "<a href=https://b.example/n>News</a>|<a href=https://b.example/n>Of <b>today</b></a>|and")]
    [InlineData("<b>a<p>b</p><i><p>c</p></i>d</b>", "<b>a</b>|<b>b</b>|<b><i>c</i></b>|<b>d</b>")]
    [InlineData("x<b> y </b>z<i> </i>", "x <b>y </b>z")]
    [InlineData("<ul><li>\n<p>a</p><p>•</p></li><li></li><li><a href=/b><p>b</p></a><ol><li><div>c</div></ol></ul>d", "•  a|•|•  <a href=https://b.example/b>b</a>|1.  c|d")]
    [InlineData("<details><summary>Why?</summary>So.</details><table><caption>T</caption><tr><td>1<td>2</table>", "Why?|So.|T|1    2")]
    public void PagesBecomeTexts(string html, string text) =>
        Assert.Equal(text, string.Join("|", PageText.Read(html, new Uri("https://b.example/p")).Content.Select(block => block.Text)));

    [Theory]
    [InlineData("<a href=/terms>شروط</a> Brimhold", true)]
    [InlineData("<b>Brimhold</b> شروط", false)]
    [InlineData("&lt;b&gt; شروط", false)]
    public void ATextBeginsWhereItsFirstWordIsRead(string html, bool isRight) =>
        Assert.Equal(isRight, PageText.Read(html, new Uri("https://b.example/p")).Content[0].RunsToLeft);

    private sealed class Probe : ORNWindowsWebViewUIComponent
    {
        public static readonly List<string> Calls = [];

        public static string Take()
        {
            var all = string.Join(' ', Calls);
            Calls.Clear();
            return all;
        }

        public override void SetUrl(string url) => Calls.Add(url);
        public override void SetProfilePath(string path) => Calls.Add("folder");
        public override void UnloadNative() => Calls.Add("released");
    }
}
