/*
 * Times scrolling through four kinds of list with 10,000 rows against the same list with 100, then
 * markers that follow moving objects against positions set by hand. Compare builds two views and
 * one row template, lets a Show method attach the list, and moves both through Scroll. All lists
 * fill their rows through Fill, whose counter shows how many rows a scroll touched. Everything
 * lives on one canvas, so each comparison switches its views off before the next begins.
 */
using System;
using Brimhold.Engine;
using Brimhold.Toolkit.Settings;
using Brimhold.Toolkit.Ui;
using OpenScripts.GameApp.LODMap.Tools.InfiniteScrollView;

namespace Brimhold.Bench;

/// <summary>The game's lists of 10,000 rows, beside ones of 100, and 300 markers that follow the scene.</summary>
public static class GameListBench
{
    private const int Many = 10_000, Few = 100, Markers = 300, Frames = 60;

    /// <summary>
    /// Counts the calls of Fill. Compare sets it to zero after the timing, so the printed number
    /// belongs to a single scroll.
    /// </summary>
    private static int filled;

    private static readonly string[] Names = ["Smithy", "Watchtower", "Granary", "Chapel", "Stables"];

    public static void Run()
    {
        using var host = new EngineHost(new HostOptions { Graphics = false });
        var canvas = new GameObject("Canvas", typeof(RectTransform)).AddComponent<Canvas>().Transform;
        Compare(host, canvas, "equal rows", ShowEqual);
        Compare(host, canvas, "a grid", static (view, row, count) => Show<InfiniteScrollView2>(view, row, count));
        Compare(host, canvas, "items of own length", ShowVariable);
        Compare(host, canvas, "rows that are measured", ShowIrregular);
        MeasureMarkers(host, canvas);
    }

    private static void Compare(EngineHost host, Transform canvas, string what, Action<ScrollView, GameObject, int> show)
    {
        // Both lists share one row template, so they differ only in their count.
        var (many, few, row) = (MakeView(canvas), MakeView(canvas), MakeRow(canvas));
        show(many, row, Many);
        show(few, row, Few);
        Measure.Ratio($"scrolling {Many:N0} rows, against {Few}: {what}", () => Scroll(host, many), () => Scroll(host, few), 41);
        filled = 0;
        Scroll(host, many);
        Console.WriteLine($"  {filled} rows were filled in {Frames} frames");
        many.GameObject.SetActive(false);
        few.GameObject.SetActive(false);
    }

    /// <summary>Forth and back by 3,000 units, with the speed of a flick.</summary>
    private static void Scroll(EngineHost host, ScrollView view)
    {
        for (var i = 0; i < Frames; i++)
        {
            // The offset rises by 100 a frame to 3,000 at frame 30 and falls again to 100 at frame
            // 59. The next scroll starts at 0.
            view.Content!.AnchoredPosition = new Vector2(0, 100 * Math.Min(i, Frames - i));
            host.RunFrame(0.01f);
        }
    }

    private static void ShowEqual(ScrollView view, GameObject row, int count)
    {
        // This list sits on the view itself, while those of Show sit on the content. Its prefab,
        // sizes and refresh callback are set before Init gets the count.
        var list = view.GameObject.AddComponent<UIWarpContent>();
        (list.arrangement, list.scrollRect, list.content, list.goItemPrefab) = (UIWarpContent.Arrangement.Vertical, view, view.Content, row);
        (list.cellWidth, list.cellHeight) = (600, 100);
        list.BindOnRefresh(static (cell, index, _) => Fill(cell, index));
        list.Init(count, null);
    }

    private static void ShowVariable(ScrollView view, GameObject row, int count)
    {
        var list = Show<InfiniteScrollView_Variable>(view, row, count);
        // Every seventh item is 130 high instead of 100, starting with item 0. That makes 1,429 of
        // 10,000 items and 15 of 100, so both lists have the same mix.
        for (var i = 0; i < count; i += 7)
            list.SetItemSize(i, new Vector2(600, 130));
    }

    private static T Show<T>(ScrollView view, GameObject row, int count) where T : InfiniteScrollView2
    {
        var list = view.Content!.GameObject.AddComponent<T>();
        (list.constraint, list.cellSize) = (InfiniteScrollView2.InfiniteScrollViewConstraint.FixedColumnCount, new Vector2(600, 100));
        // Attached before Init, so that items shown while it runs would be filled and counted as
        // well.
        list.OnItemShow += static (item, id) => Fill(item, id);
        list.Init(count, row, false, false);
        return list;
    }

    private static void ShowIrregular(ScrollView view, GameObject row, int count)
    {
        var list = view.GameObject.AddComponent<IrregularList>();
        list.cellPrefab = row;
        // The callback sets each row's height after filling it: 70, 85, 100, 115 or 130 by index,
        // so row 7 gets 100. The average is 100, as high as the equal rows.
        list.Init(null, static (cell, index, _) =>
        {
            Fill(cell, index);
            ((RectTransform)cell.Transform).SetSize(RectAxis.Vertical, 70 + index % 5 * 15);
        });
        list.ShowList(count, true, false);
    }

    private static void Fill(GameObject row, int index)
    {
        // Child 0 is the text only because MakeRow adds Name before Picture. The names repeat
        // every five rows, so index 7 shows Granary.
        row.Transform.GetChild(0).GetComponent<Text>()!.text = Names[index % Names.Length];
        filled++;
    }

    private static void MeasureMarkers(EngineHost host, Transform canvas)
    {
        var scene = new GameObject("Scene camera").AddComponent<Camera>();
        scene.Transform.Position = new Vector3(0, 40, -60);
        scene.Transform.LookAt(Vector3.Zero);
        var ui = new GameObject("UI camera").AddComponent<Camera>();
        (GameConfig.Instance.worldCamera, GameConfig.Instance.uiCamera) = (scene, ui);
        var root = canvas.GetComponent<Canvas>()!;
        (root.RenderMode, root.Camera) = (CanvasMode.Camera, ui);
        var template = MakeRow(canvas);
        var (targets, marks, byHand) = (new Transform[Markers], new Transform[Markers], new Transform[Markers]);
        for (var i = 0; i < Markers; i++)
        {
            targets[i] = new GameObject("Target").Transform;
            // Copies for both sides hang on the same canvas, so each ForceUpdate has the same
            // elements before it. They are switched on below because MakeRow leaves the template
            // off.
            byHand[i] = EngineObject.Copy(template, canvas).Transform;
            marks[i] = EngineObject.Copy(template, canvas).Transform;
            byHand[i].GameObject.SetActive(true);
            marks[i].GameObject.SetActive(true);
            UIFollow.SetUIFollow(marks[i].GameObject, targets[i], false, false);
        }
        host.RunFrame(0.01f);
        // Both actions advance this one clock, so the targets have moved before each update and
        // neither side can profit from unchanged positions.
        var time = 0f;
        Measure.Ratio($"{Markers} markers that follow moving objects, against moving as many by hand", () =>
        {
            MoveAll(targets, time += 0.01f);
            // Only the late rebuild of the follow manager and the canvas update are timed, not a
            // whole engine frame.
            Canvas.RebuildLate(UIFollowManager.Instance);
            Canvas.ForceUpdate();
        }, () =>
        {
            MoveAll(targets, time += 0.01f);
            for (var i = 0; i < Markers; i++)
                byHand[i].LocalPosition = new Vector3(targets[i].Position.x * 10, targets[i].Position.z * 10, 0);
            Canvas.ForceUpdate();
        }, 101);
        // Targets 0 and 1 stand 3 apart and sway by less than that against each other, so equal
        // marker positions mean that the markers weren't placed.
        if (marks[0].LocalPosition == marks[1].LocalPosition)
            throw new InvalidOperationException("The markers don't follow");
    }

    private static void MoveAll(Transform[] targets, float time)
    {
        // Targets stand in rows of 20, 3 units apart, and sway by up to 1 along x. Target 47 is in
        // column 7 of row 2, so it sways around x = -9 at z = -14.
        for (var i = 0; i < targets.Length; i++)
            targets[i].Position = new Vector3(i % 20 * 3 - 30 + MathF.Sin(time + i), 0, i / 20 * 3 - 20);
    }

    private static ScrollView MakeView(Transform canvas)
    {
        var view = AddRect("View", canvas, 600, 900).GameObject.AddComponent<ScrollView>();
        view.Viewport = AddRect("Viewport", view.Transform, 600, 900);
        view.Content = AddRect("Content", view.Viewport, 600, 900);
        // The content hangs from its top left corner, so the growing y in Scroll moves it up and
        // brings later rows into view.
        view.Content.AnchorMin = view.Content.AnchorMax = view.Content.Pivot = new Vector2(0, 1);
        return view;
    }

    private static GameObject MakeRow(Transform canvas)
    {
        var row = AddRect("Row", canvas, 600, 100);
        AddRect("Name", row, 400, 40).GameObject.AddComponent<Text>();
        AddRect("Picture", row, 80, 80).GameObject.AddComponent<Image>();
        // The template itself must not show. Whoever copies it has to switch the copy on.
        row.GameObject.SetActive(false);
        return row.GameObject;
    }

    private static RectTransform AddRect(string name, Transform parent, float width, float height)
    {
        var rect = (RectTransform)new GameObject(name, typeof(RectTransform)).Transform;
        rect.SetParent(parent, false);
        rect.SizeDelta = new Vector2(width, height);
        return rect;
    }
}
