using Brimhold.Engine;

namespace Brimhold.Bench;

/// <summary>Frames in which a long list scrolls, beside the same frames with a short one.</summary>
public static class ListBench
{
    public static void Run()
    {
        using var host = new EngineHost(new HostOptions { Graphics = false });
        var canvas = WidgetFactory.Screen("Screen");
        RecyclingList longList = Make(canvas, 10_000), shortList = Make(canvas, 100);
        Measure.Ratio("scrolling through 10,000 rows, against 100 rows", () => Scroll(host, longList), () => Scroll(host, shortList));
    }

    private static RecyclingList Make(Canvas canvas, int rows)
    {
        var view = WidgetFactory.ScrollView(canvas.Transform);
        // The cells are placed by the list, not by the groups that a usual scroll view has.
        EngineObject.DestroyNow(view.Content!.GetComponent<SizeFitter>());
        EngineObject.DestroyNow(view.Content.GetComponent<VerticalGroup>());
        var row = WidgetFactory.Panel(view.Transform, "Row");
        WidgetFactory.Label(row.Transform, "");
        row.GameObject.SetActive(false);
        var list = view.GameObject.AddComponent<RecyclingList>();
        list.Template = row.GameObject;
        list.SizeOf = static index => 40 + index % 5 * 8;
        list.Show(rows, static cell => cell.GetComponentInChildren<Text>()!.text = cell.Index % 2 == 0 ? "An even row" : "An odd row");
        return list;
    }

    private static void Scroll(EngineHost host, RecyclingList list)
    {
        for (var i = 0; i < 60; i++)
        {
            list.Scroll.Content!.AnchoredPosition = new Vector2(0, 500 + i * 23);
            host.RunFrame(1 / 60f);
        }
    }
}
