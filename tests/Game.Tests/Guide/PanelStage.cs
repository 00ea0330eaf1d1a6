using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using Framework.Guide;
using static Brimhold.Engine.Tests.UiStage;
using TouchInput = Framework.Guide.TouchInput;

namespace Brimhold.Game.Tests.Guide;

/// <summary>A screen of 400 x 400 with the guide's panel over it. Fingers reach the guide as they do in the game.</summary>
internal sealed class PanelStage : IDisposable
{
    private readonly TouchInput touches = new();
    private readonly List<ArgvPort> ports = [];

    public PanelStage()
    {
        Ui = new UiStage(400, 400);
        Guides = new GuideStage(Ui.Stage);
        var root = MakeCanvas("GuidePanel", Ui.Canvas.Transform);
        Place(root, Ui.Canvas.Transform, 0, 0, 400, 400);
        root.OverrideSorting = true;
        root.SortingOrder = 100;
        Elements = root.GameObject.AddComponent<UIGuideSerialize>();
        Elements.Canvas = root;
        Elements.BgMask = Add<GuideHighlightMask>(root, "Mask", 0, 0, 400, 400);
        Elements.TargetContainer = Add<Image>(root, "Target", 0, 0, 10, 10).RectTransform;
        Elements.uiPenetrate = Add<Image>(root, "Layer", 0, 0, 10, 10).GameObject.AddComponent<UIPenetrate>();
        Elements.Fingers = [.. Enumerable.Range(0, 4).Select(i => (Transform)Add<CanvasGroup>(root, $"Finger{i}", 0, 0, 0, 0).Transform)];
        Elements.SimulationClickImage = Add<Image>(root, "WorldTarget", 0, 0, 40, 40).RectTransform;
        Elements.SimulationClickImage.Pivot = new Vector2(0.5f, 0.5f);
        Elements.SimulationClickImage.GameObject.AddComponent<EventTriggerListener>();
        Elements.GuideAvatarTip = Add<CanvasGroup>(root, "Tip", 0, 0, 400, 400).Transform;
        var box = Add<CanvasGroup>(Elements.GuideAvatarTip, "Box", 0, 0, 400, 100).Transform;
        var middle = (RectTransform)box;
        middle.Pivot = middle.AnchorMin = middle.AnchorMax = new Vector2(0.5f, 0.5f);
        Elements.DescBgs = [box];
        Elements.AvatarTipLabel = Add<RichText>(box, "Text", 0, 0, 300, 40);
        Elements.AvatarTipLabel.FontSize = 20;
        Elements.AvatarTipLabel.LineSpacing = 0;
        Elements.AvatarTipLabel.RaycastTarget = false;
        Elements.GuideText = Add<Text>(root, "Words", 0, 0, 0, 0);
        Elements.SkipBtn = Add<Image>(root, "Skip", 350, 350, 50, 50);
        Panel = new GuidePanel();
        Panel.Awake(Ui.Canvas, null, Elements);
        GuideStage.System.SetGuidePanel(Panel);
        Panel.Hide();
        touches.Init();
        touches.OnMouseDown = touch => GuideStage.System.OnTouchBegin(touch.touchID, touch.position, touch.deltaPosition);
        touches.OnMouseMove = touch => GuideStage.System.OnTouchMove(touch.touchID, touch.position, touch.deltaPosition);
        touches.OnMouseUp = touch => GuideStage.System.OnTouchEnd(touch.touchID, touch.position, touch.deltaPosition);
        new GameObject("Frames").AddComponent<Frames>().Then = () =>
        {
            GuideStage.System.Update(Time.DeltaTime);
            touches.Update(0);
        };
    }

    public UiStage Ui { get; }

    public GuideStage Guides { get; }

    public GuidePanel Panel { get; }

    public UIGuideSerialize Elements { get; }

    /// <summary>Where the guide stands; 0 when there is none.</summary>
    public static int At => GuideStage.System.DoingSeqNode?.Guid ?? 0;

    /// <summary>A step with these settings, numbers and texts.</summary>
    public StepNode Step(int id, int next, GuideStepType type, params object[] ports) => Fill(new StepNode { Guid = id, type = (int)type, nextGuid = next }, ports);

    public ExcudeNode Deed(int id, int next, GuideExcudeType type, params object[] ports) => Fill(new ExcudeNode { Guid = id, type = (int)type, nextGuid = next }, ports);

    /// <summary>A step that ends with a tap on this widget, or on what lies <paramref name="below"/> it.</summary>
    /// <param name="item">Of a list, counted from 1; 0 means the list itself.</param>
    public StepNode Tap(int id, int next, int widget, string tag = "", int item = 0, string below = "", EFingerType finger = EFingerType.Click,
        int offsetX = 0, int offsetY = 0, bool isCopied = false, bool isMasked = false, EMaskType mask = EMaskType.None) =>
        Step(id, next, GuideStepType.ClickUI, widget, tag, item, below, (int)finger, 0, offsetX, offsetY, isCopied ? 1 : 0, isMasked ? 1 : 0, (int)mask);

    /// <summary>A step that ends with a tap near a place on the screen.</summary>
    public StepNode TapNear(int id, int next, int x, int y, int radius) =>
        Step(id, next, GuideStepType.ClickZoom, 0, 0, 0, x * 1000, y * 1000, 0, radius * 1000);

    /// <summary>A step that ends with a slide to the right.</summary>
    public StepNode SlideRight(int id, int next, bool atOnce = false, int degrees = 30) =>
        Step(id, next, atOnce ? GuideStepType.SlideCheckDirectionImmediately : GuideStepType.SlideCheckDirection, 0, 0, 100, 0, 0, degrees);

    /// <summary>Words that are written letter by letter.</summary>
    public ExcudeNode Tell(int id, int next, string words, int speed = 1) =>
        Deed(id, next, GuideExcudeType.Tips, 0, "", words, 0, 0, 0, 0, 0, 1, speed);

    public Image Button(string name, int guid, float x, float y = 100, Action? clicked = null)
    {
        var button = Add<Image>(Ui.Canvas, name, x, y, 40, 40);
        button.GameObject.AddComponent<Button>().Clicked.Add(clicked ?? (static () => { }));
        var marker = button.GameObject.AddComponent<GuideGuid>();
        marker.guid = guid;
        GuideGuidUtl.OnAdd(marker, false);
        return button;
    }

    /// <summary>Starts a guide of these nodes.</summary>
    public void Run(params BaseNode[] nodes)
    {
        var group = Guides.Add(1, nodes[0].Guid, nodes);
        group.vPorts.AddRange(ports);
        group.Init(true);
        GuideStage.System.OnTrigger(group.vTriggers[0], null, true, null);
        Ui.Frame();
    }

    public void Dispose()
    {
        Guides.Dispose();
        GuideStage.System.SetGuidePanel(null);
    }

    private T Fill<T>(T node, object[] settings) where T : TypedNode
    {
        node.argvGuids = [.. Enumerable.Range(ports.Count + 1, settings.Length)];
        ports.AddRange(settings.Select((setting, i) => new ArgvPort { guid = node.argvGuids[i], value = setting as int? ?? 0, strValue = setting as string }));
        return node;
    }

    private sealed class Frames : Behaviour
    {
        public Action? Then;

        protected override void Update() => Then?.Invoke();
    }
}
