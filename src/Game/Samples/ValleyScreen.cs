/*
 * Start wires the buttons and fills the chronicle from News; after that, clicks and Update drive
 * the screen. The chronicle button only flips open, and Update moves slide towards it frame by
 * frame and places the panel accordingly. News and written text both end in AddRow, which copies
 * the template row.
 */
using Brimhold.Engine;

namespace Brimhold.Game.Samples;

/// <summary>The screen over the valley: a chronicle to scroll and write in, and buttons that lead the view to places.</summary>
public sealed class ValleyScreen : Behaviour
{
    /// <summary>
    /// Seconds for the whole way between hidden and shown.
    /// </summary>
    private const float SlideTime = 0.28f;

    private static readonly (string Who, string What)[] News =
    [
        ("Harbour master", "Three ships from the southern isles have dropped anchor below the castle."),
        ("斥候隊長", "北方山口已經積雪，商隊改走河谷的舊路。"),
        ("หัวหน้าหมู่บ้าน", "ปีนี้ข้าวสาลีออกรวงดี เราจะส่งเสบียงขึ้นปราสาทก่อนฤดูหนาว"),
        ("Captain of the guard", "The watch on the east tower has been doubled. All is quiet."),
        ("森林看守人", "林中的老橡树下发现了一条通往矿洞的小径。"),
        ("Miller", "The mill wheel turns again. Bring your grain before the full moon!"),
    ];

    [Stored] private Button? castle;
    [Stored] private Button? village;
    [Stored] private Button? chronicle;
    [Stored] private RectTransform? panel;
    [Stored] private RectTransform? rows;
    [Stored] private ScrollView? messages;
    [Stored] private InputField? words;
    [Stored] private Button? send;
    [Stored] private GameObject? row;

    /// <summary>
    /// The panel's y as the scene lays it out, read once in Start before anything moves it; the
    /// upper end of the slide.
    /// </summary>
    private float shownAt;
    /// <summary>
    /// 0 is hidden and 1 is shown. It begins in agreement with open, so nothing slides at first.
    /// </summary>
    private float slide = 1;
    private bool open = true;

    protected override void Start()
    {
        shownAt = panel!.AnchoredPosition.y;
        castle!.Clicked.Add(() => LookAt(new Vector3(-6, 6, 14)));
        village!.Clicked.Add(() => LookAt(new Vector3(14, 1, -5)));
        chronicle!.Clicked.Add(() => open = !open);
        send!.Clicked.Add(Send);
        words!.Submitted.Add(_ => Send());
        foreach (var (who, what) in News)
            AddRow(who, what);
    }

    protected override void Update()
    {
        var wanted = open ? 1f : 0f;
        if (slide == wanted)
            return;
        slide = Maths.MoveTowards(slide, wanted, Time.UnscaledDeltaTime / SlideTime);
        // Eases both ends while slide itself stays linear: 0.25 becomes 0.0625 * 2.5, about 0.16,
        // and 0.5 stays 0.5.
        var eased = slide * slide * (3 - 2 * slide);
        // Taken anew in each moving frame, so a changed height counts: a panel 300 high hides at
        // -320.
        var hidden = -panel!.Rect.height - 20;
        panel.AnchoredPosition = new Vector2(panel.AnchoredPosition.x, Maths.Lerp(hidden, shownAt, eased));
    }

    private static void LookAt(Vector3 place) => GameObject.FindFirst<ValleyCamera>()?.GoTo(place);

    private void Send()
    {
        var text = words!.text.Trim();
        if (text.Length == 0)
            return;
        words.text = "";
        AddRow("Elira", text);
        // The new row has to count in the layout before the list is scrolled to its end.
        LayoutRebuilder.RebuildNow(rows!);
        messages!.VerticalPosition = 0;
    }

    private void AddRow(string who, string what)
    {
        var added = EngineObject.Copy(row!, rows);
        added.Transform.Find("Column/Who")!.GetComponent<Text>()!.text = who;
        var label = added.Transform.Find("Column/What")!.GetComponent<Text>()!;
        // Switched off before the text is set, so that tags somebody types show as plain
        // characters.
        label.SupportsTags = false;
        label.text = what;
    }
}
