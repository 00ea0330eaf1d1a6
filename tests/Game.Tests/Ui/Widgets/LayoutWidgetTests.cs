using System;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Engine.Tests.Assets;
using Brimhold.Toolkit.Ui;
using Xunit;
using Assert = Xunit.Assert;

namespace Brimhold.Game.Tests.Ui;

public sealed class LayoutWidgetTests : IDisposable
{
    private readonly UiStage stage = new();
    private readonly ContentFolder content = new();

    public void Dispose()
    {
        stage.Dispose();
        content.Dispose();
    }

    private static string Show(Vector2 v) => FormattableString.Invariant($"{MathF.Round(v.x) + 0f},{MathF.Round(v.y) + 0f}");

    /// <summary>An element of 100 x 40 in a parent of 400 x 300, with a component whose fields are given.</summary>
    private GameObject Make(string component, string fields, string rect = "", string others = "")
    {
        content.Write("Made.template.json", $$"""
            { "objects": [ { "name": "Made", "components": [ { "type": "RectTransform", "fields": { "sizeDelta": { "x": 100, "y": 40 } {{rect}} } },
              {{others}} { "type": "{{component}}", "fields": { {{fields}} } } ] } ] }
            """);
        var bundle = Engine.Assets.OpenLoose(content.Path);
        var made = EngineObject.Copy(bundle.Load<GameObject>("Made")!, UiStage.Add<RectTransform>(stage.Canvas, "parent", 0, 0, 400, 300));
        bundle.Unload(false);
        return made;
    }

    [Theory]
    [InlineData("\"r\": 100, \"signFlag\": true", 3, "50,87 0,100 -50,87")]
    [InlineData("\"r\": 100", 3, "-50,-87 0,-100 50,-87")]
    [InlineData("\"r\": 100, \"signFlag\": true, \"auto\": true", 4, "92,38 38,92 -38,92 -92,38")]
    [InlineData("\"r\": 100", 0, "")]
    public void ChildrenLieOnAnArc(string fields, int count, string expected)
    {
        var arc = Make("UIArcAdaption", fields);
        void AddChild(string name) => UiStage.Add<RectTransform>(arc.Transform, name, 0, 0, 10, 10);
        for (var i = 0; i < count; i++)
            AddChild("child");
        AddChild("hidden");
        arc.Transform.GetChild(count).GameObject.SetActive(false);
        AddChild("small");
        arc.Transform.GetChild(count + 1).LocalScale = Vector3.Zero;
        arc.GetComponent<UIArcAdaption>()!.Adaption();
        Assert.Equal(expected, string.Join(" ", Enumerable.Range(0, count).Select(i => Show((Vector2)arc.Transform.GetChild(i).LocalPosition))));
    }

    /// <summary>One second of rest, two for the way: the place after each second.</summary>
    [Theory]
    [InlineData("\"completeTotalTime\": 2", 300, "0 0.5 1 1 1 0.5 0")]
    [InlineData("\"useSpeed\": true, \"speed\": 100", 300, "0 0.5 1 1 1 0.5 0")]
    [InlineData("\"completeTotalTime\": 2, \"noBackScroll\": true", 300, "0 0.5 1 1 0 0.5 1")]
    [InlineData("\"completeTotalTime\": 2", 100, "0 0 0 0 0 0 0")]
    [InlineData("\"completeTotalTime\": 2, \"horizontalScroll\": false", 300, "0 0.5 1 1 1 0.5 0")]
    public void ATickerGoesToItsEndAndBack(string fields, float length, string expected)
    {
        var ticker = Make("UIAutoScroll", fields).GetComponent<UIAutoScroll>()!;
        var isUpright = fields.Contains("horizontalScroll");
        ticker.Content = UiStage.Add<Image>(ticker, "content", 0, 0, isUpright ? 100 : length, isUpright ? length : 40).RectTransform;
        ticker.VerticalPosition = 1;
        InputQueue.PointerMoved(200, 150);
        var places = new float[7];
        for (var i = 0; i < places.Length; i++)
        {
            InputQueue.Wheel(i % 2 == 0 ? 3 : -3, 0); // changes nothing
            stage.Frame(20, 0.05f);
            places[i] = MathF.Round((isUpright ? 1 - ticker.VerticalPosition : ticker.HorizontalPosition) * 2) / 2;
        }
        Assert.Equal(expected, string.Join(" ", places.Select(p => p.ToString(System.Globalization.CultureInfo.InvariantCulture))));
    }

    [Fact]
    public void AnArrowShowsWhetherTheListIsOpen()
    {
        var made = WidgetFactory.Dropdown(stage.Canvas.Transform, "a", "b").GameObject;
        var old = made.GetComponent<Dropdown>()!;
        var (template, label) = (old.Template, old.CaptionLabel);
        EngineObject.DestroyNow(old);
        var list = made.AddComponent<DropDownEx>();
        (list.Template, list.CaptionLabel, list.m_Arrow) = (template, label, UiStage.Add<RectTransform>(list, "arrow", 0, 0, 10, 10));
        list.AddOptions(["a", "b"]);
        list.Open();
        Assert.Equal(-1, list.m_Arrow.LocalScale.y);
        list.Close();
        Assert.Equal(1, list.m_Arrow.LocalScale.y);
    }

    private static string Corner(GameObject element)
    {
        var corners = new Vector3[4];
        ((RectTransform)element.Transform).GetWorldCorners(corners);
        return Show((Vector2)corners[0]);
    }

    /// <summary>Where the element's lower left lies on its usual side, on the other one, and back.</summary>
    [Theory]
    [InlineData("UIQuarterMirror", "\"insetW\": 70, \"insetH\": 50", "20,230 280,230")]
    [InlineData("UIQuarterMirror", "\"insetW\": 70, \"insetH\": 50, \"_axis\": \"Vertical\", \"mirrorType\": \"LowerLeft\"", "20,30 20,230")]
    [InlineData("UIRelativeMirror", "\"Inset\": 15", "15,130 285,130")]
    [InlineData("UIRelativeMirror", "\"Inset\": 15, \"defaultEdge\": \"Right\"", "285,130 15,130")]
    [InlineData("UIRelativeMirror", "\"Inset\": 15, \"_axis\": \"Vertical\", \"defaultEdge\": \"Top\"", "150,245 150,15")]
    [InlineData("UIRelativeMirror", "\"Inset\": 115, \"mirrorPivot\": true", "65,130 235,130")]
    public void AnElementChangesSides(string component, string fields, string expected)
    {
        var made = Make(component, fields);
        var mirror = made.GetComponent<UIMirror>()!;
        var group = UiStage.Add<RectTransform>(stage.Canvas, "group", 0, 0, 1, 1).GameObject.AddComponent<UIMirrorGroup>();
        group.groups.Add(mirror);
        group.Mirror(false);
        var places = Corner(made);
        group.Mirror(true);
        places += " " + Corner(made);
        Assert.Equal(expected, places);
        group.Mirror(false);
        Assert.Equal(expected.Split(' ')[0], Corner(made));
        // Only a change counts.
        made.Transform.LocalPosition += new Vector3(3, 0, 0);
        var moved = Corner(made);
        group.Mirror(false);
        Assert.Equal(moved, Corner(made));
    }

    [Theory]
    [InlineData("Text", "Horizontal", "MiddleLeft 0,0.5", "MiddleRight 1,0.5")]
    [InlineData("Text", "Vertical", "UpperCenter 0.7,0", "LowerCenter 0.7,1")]
    [InlineData("RichText", "Horizontal", "515 0,0.5", "518 1,0.5")]
    [InlineData("RichText", "Vertical", "770 0.7,0", "1538 0.7,1")]
    public void ATextBeginsAtTheOtherSide(string text, string axis, string usual, string mirrored)
    {
        var made = Make("UIMirrorText", $"\"_axis\": \"{axis}\"", ", \"pivot\": { \"x\": 0.7, \"y\": 0.5 }", $$"""{ "type": "{{text}}" },""");
        string Look()
        {
            var pivot = ((RectTransform)made.Transform).Pivot;
            var alignment = made.GetComponent<Text>()?.Alignment.ToString() ?? ((int)made.GetComponent<RichText>()!.Alignment).ToString();
            return FormattableString.Invariant($"{alignment} {pivot.x},{pivot.y}");
        }
        made.GetComponent<UIMirror>()!.Mirror(false);
        Assert.Equal(usual, Look());
        made.GetComponent<UIMirror>()!.Mirror(true);
        Assert.Equal(mirrored, Look());
    }

    [Fact]
    public void APictureIsTurnedOver()
    {
        var made = Make("UIScaleMirror", "", ", \"localScale\": { \"x\": 2, \"y\": 1, \"z\": 1 }");
        var mirror = made.GetComponent<UIMirror>()!;
        foreach (var (side, x) in new[] { (true, -2), (false, 2), (true, -2) })
        {
            mirror.Mirror(side);
            Assert.Equal(new Vector3(x, 1, 1), made.Transform.LocalScale);
        }
    }
}
