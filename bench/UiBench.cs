/*
 * Measures three kinds of UI work on a grid of 500 rows, which Fill builds from four elements
 * each: a layout with nothing changed, one with a new text on a single label, and one with the
 * whole content shifted. Run hands each case to Measure.Ratio together with a plain baseline, and
 * Repeat does either side 20 times per call. The lambdas share one counter, which keeps texts and
 * offsets changing.
 */
using System;
using Brimhold.Engine;

namespace Brimhold.Bench;

/// <summary>A screen of 2,000 elements: what it costs while it stands, and while something on it changes.</summary>
public static class UiBench
{
    private const int Rows = 500, Repeats = 20;

    public static void Run()
    {
        using var host = new EngineHost(new HostOptions { Graphics = false });
        var canvas = new GameObject("Canvas", typeof(Canvas)).Transform;
        var content = Rect(canvas, Vector2.Zero, Vector2.One);
        var labels = Fill(content);
        // The new elements get their first layout in this frame, so that the first measurement
        // finds a screen that already stands.
        host.RunFrame(0.01f);
        var count = 0;

        Measure.Ratio("the layout of a standing screen, against asking each element whether it has changed",
            () => Repeat(Canvas.ForceUpdate), () => Repeat(() => count += CountChanged(labels)), 101);

        var generator = new TextGenerator();
        Measure.Ratio("a new text on one of 500 labels, against only laying out that text", () => Repeat(() =>
        {
            labels[250].text = Number(count++);
            Canvas.ForceUpdate();
        }), () => Repeat(() =>
        {
            // The size is the one Fill gives each label, so both sides set their text into the
            // same space.
            generator.Populate(Number(count++), labels[250].GetSettings(), new Vector2(60, 20));
            _ = generator.Vertices.Length;
        }), 101);

        // 2,000 elements with four corners each: 8,000 points.
        var corners = new Vector3[Rows * 4 * 4];
        var moved = new Vector3[corners.Length];
        Measure.Ratio("scrolling all elements, against a loop that moves as many corners", () => Repeat(() =>
        {
            content.AnchoredPosition = new Vector2(0, count++ % 40);
            Canvas.ForceUpdate();
        }), () => Repeat(() =>
        {
            var matrix = Matrix4x4.Translate(new Vector3(0, count++ % 40, 0));
            for (var i = 0; i < corners.Length; i++)
                moved[i] = matrix.MultiplyPoint3x4(corners[i]);
        }), 41);
    }

    private static int CountChanged(Text[] labels)
    {
        var changed = 0;
        foreach (var label in labels)
        {
            for (var at = label.Transform; at.Parent is { } above && at.ChildCount == 0; at = above)
                changed += at.Position.x > 1e6f ? 1 : 0;
        }
        return changed;
    }

    private static void Repeat(Action work)
    {
        for (var i = 0; i < Repeats; i++)
            work();
    }

    /// <summary>
    /// Three digits for counts from 0 up: 0 gives 100, 899 gives 999, and 900 starts again at 100.
    /// </summary>
    private static string Number(int count) => (count % 900 + 100).ToString();

    private static Text[] Fill(RectTransform content)
    {
        var labels = new Text[Rows];
        for (var i = 0; i < Rows; i++)
        {
            // Ten columns 70 apart and 50 rows 24 apart, centred on the parent: element 123 lies
            // at x = 210 - 315 = -105 and y = 288 - 588 = -300.
            var row = Rect(content, new Vector2(i % 10 * 70 - 315, i / 10 * 24 - 588), new Vector2(66, 22));
            row.GameObject.AddComponent<Image>().Color = Color.Grey;
            Rect(row, new Vector2(-20, 0), new Vector2(16, 16)).GameObject.AddComponent<Image>();
            Rect(row, new Vector2(20, 0), new Vector2(8, 8)).GameObject.AddComponent<Image>().Color = Color.Red;
            labels[i] = Rect(row, Vector2.Zero, new Vector2(60, 20)).GameObject.AddComponent<Text>();
            labels[i].text = Number(i);
        }
        return labels;
    }

    private static RectTransform Rect(Transform parent, Vector2 position, Vector2 size)
    {
        var rect = (RectTransform)new GameObject("Element", typeof(RectTransform)).Transform;
        rect.SetParent(parent, false);
        (rect.AnchoredPosition, rect.SizeDelta) = (position, size);
        return rect;
    }
}
