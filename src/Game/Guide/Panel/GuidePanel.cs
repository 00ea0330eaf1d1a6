using Brimhold.Engine;

namespace Framework.Guide;

/// <summary>
/// Shows what the guide wants: a darkened screen with a hole, a finger, a tip. <see cref="UIGuideSerialize"/> has the elements; what is
/// missing there is left out. The guide's nodes set it up, and it follows its target in every frame.
/// </summary>
public partial class GuidePanel
{
    private const int TopOrder = 30000;

    /// <summary>A step or an execute node is being shown.</summary>
    public bool m_bDoing;

    private UIGuideSerialize? m_Serialize;
    private RectTransform? m_pRootUI;
    private Canvas? m_pRootUICanvas;
    private Camera? m_pUICamera;
    private int m_nDefaultOrder = TopOrder;
    private bool m_bVisible;
    private SeqNode? skippable;

    // What scripts change themselves, as far as it is there.

    public RectTransform? TargetContainer => Elements?.TargetContainer;

    public GameObject? BgMask => Mask?.GameObject;

    public RichText? AvatarTipLabel => Elements?.AvatarTipLabel;

    public RichText? AvatarTitleLabel => Elements?.AvatarTitleLabel;

    public RectTransform? DialogArrow => Elements?.DialogArrow;

    /// <summary>Free for any picture; hidden until scripts show it.</summary>
    public Image? GuideImage => Elements?.GuideImage;

    public Image? ContinueImage => Elements?.ContinueImage;

    public Text? GuideText => Elements?.GuideText;

    /// <summary>Hears the taps for a target that stands in the world.</summary>
    public EventTriggerListener? SimulationClickListener
    {
        get
        {
            if (!m_SimulationClickListener && Elements?.SimulationClickImage is { IsDestroyed: false } image)
                m_SimulationClickListener = image.GetComponent<EventTriggerListener>();
            return m_SimulationClickListener;
        }
    }

    /// <inheritdoc cref="m_bDoing"/>
    public bool bDoing { set => m_bDoing = value; }

    internal bool IsShown => m_bVisible;

    public void Awake(Canvas rootCanvas, Camera? uiCamera, UIGuideSerialize serialize)
    {
        (m_pRootUICanvas, m_pUICamera, m_Serialize) = (rootCanvas, uiCamera, serialize);
        m_pRootUI = rootCanvas.RectTransform;
        m_nDefaultOrder = serialize.Canvas ? serialize.Canvas.SortingOrder : TopOrder;
        // It lies over the target, whose touches it would take.
        if (Writer is { } cover)
            cover.RaycastTarget = false;
        ResetData();
    }

    /// <summary>Shows it with nothing on it.</summary>
    public void Show()
    {
        m_bVisible = true;
        ResetData();
        Activate();
    }

    /// <summary>Shows it with what the nodes before have put there for the same step.</summary>
    public void Open()
    {
        if (!m_bVisible || !m_bDoing)
            Show();
    }

    public void Hide()
    {
        m_bVisible = false;
        ResetData();
        SetDefaultOrder();
        m_bDoing = false;
        if (Elements is { } all)
            all.GameObject.CustomSetActive(false);
    }

    public void ClearData()
    {
        ResetData();
        m_bDoing = false;
    }

    public void ResetData()
    {
        skippable = null;
        if (Elements is not { } all)
        {
            ClearWidget();
            return;
        }
        foreach (var finger in all.Fingers)
        {
            finger.CustomSetActive(false);
            if (finger)
                finger.Rotation = Quaternion.Identity;
        }
        if (Mask is { } mask)
        {
            mask.SetSpeed(0);
            mask.SetShapeScale(Vector2.One);
            mask.EnablePenetrate(false, 0, -1, null, true);
            mask.SetTarget(null);
            mask.SetShape(GuideHighlightMask.EShape.None);
            mask.GameObject.CustomSetActive(false);
        }
        if (all.TargetContainer)
            all.TargetContainer.DetachChildren();
        ClearWidget();
        ClearTipDock();
        ResetPictures(all);
        hits.Clear();
    }

    /// <summary>Its place among the other layers of the interface.</summary>
    public void SetOrder(int order)
    {
        if (Elements?.Canvas is { IsDestroyed: false } canvas)
            canvas.SortingOrder = order;
    }

    public void SetDefaultOrder() => SetOrder(m_nDefaultOrder);

    /// <summary>One frame.</summary>
    /// <param name="fFrame">Seconds.</param>
    public void Update(float fFrame)
    {
        if (!m_bVisible || Elements is not { } all)
            return;
        var isSeen = Search();
        ListenTipDockWidget();
        PassTipTime(fFrame);
        Follow(all, isSeen);
        Watch(fFrame);
    }

    public void SetMaskActive(bool active) => Mask?.GameObject.CustomSetActive(active);

    /// <param name="color">Its alpha says how dark the screen is.</param>
    public void SetMaskColor(Color color)
    {
        if (Mask is { } mask)
            mask.Color = color;
    }

    public void SetMaskShape(EMaskType shape) => Mask?.SetShape((GuideHighlightMask.EShape)shape);

    /// <inheritdoc cref="GuideHighlightMask.SetSpeed"/>
    public void SetMaskSpeed(float speed) => Mask?.SetSpeed(speed);

    public void SetMaskShapeScale(Vector2 scale) => Mask?.SetShapeScale(scale);

    /// <summary>Lets a widget be touched through the mask.</summary>
    public void SetPenetrateEnable(bool enable, int targetGuid, string? targetTag) => Mask?.EnablePenetrate(enable, targetGuid, -1, targetTag, true);

    /// <summary>Offers to skip the guide at a node.</summary>
    public void ShowSkipBtn(SeqNode? node)
    {
        if (node is null || ReferenceEquals(node, skippable) || Elements?.SkipBtn is not { IsDestroyed: false } button)
            return;
        skippable = node;
        button.GameObject.CustomSetActive(true);
        EventTriggerListener.Get(button.GameObject)!.onClick = (_, _) => OnStuckSkipGuide(node);
    }

    public void OnStuckSkipGuide(SeqNode node)
    {
        if (GuideSystem.getInstance().IsEnableStuckSkip)
            GuideSystem.getInstance().OnStuckSkipGuide(node.GetTag());
    }

    public Vector3 WorldToScreenPoint(Vector3 world) => m_pUICamera ? m_pUICamera.WorldToScreen(world) : world;

    public Vector3 ScreenToWorldPoint(Vector3 screen) => m_pUICamera ? m_pUICamera.ScreenToWorld(screen) : screen;

    /// <summary>Where in the interface a place of the game's world is seen.</summary>
    /// <param name="bLocal">In the space of the root canvas, and point keeps its z; else in the interface's world.</param>
    /// <param name="camera">null for the main camera.</param>
    public bool WorldPosToUIPos(Vector3 world, bool bLocal, ref Vector3 point, Camera? camera = null)
    {
        camera = camera ? camera : Camera.Main;
        if (!camera || !m_pRootUI)
            return false;
        var screen = RectTools.WorldToScreen(camera, world);
        if (!bLocal)
            return RectTools.ScreenToWorld(m_pRootUI, screen, m_pUICamera, out point);
        if (!ScreenPosToUIPos(screen, out var local))
            return false;
        point = new Vector3(local.x, local.y, point.z);
        return true;
    }

    /// <summary>The place in the root canvas that lies at a pixel.</summary>
    public bool ScreenPosToUIPos(Vector2 screen, out Vector2 local)
    {
        local = default;
        return m_pRootUI && RectTools.ScreenToLocal(m_pRootUI, screen, m_pUICamera, out local);
    }

    private UIGuideSerialize? Elements => m_Serialize ? m_Serialize : null;

    private GuideHighlightMask? Mask => Elements?.BgMask is { IsDestroyed: false } mask ? mask : null;

    private void Activate()
    {
        if (Elements is not { } all)
            return;
        Mask?.SetRootCavas(m_pRootUICanvas, m_pUICamera);
        all.GameObject.CustomSetActive(true);
    }

    private static void ResetPictures(UIGuideSerialize all)
    {
        if (all.GuideImage)
        {
            all.GuideImage.GameObject.CustomSetActive(false);
            Place(all.GuideImage.RectTransform, Vector3.Zero);
        }
        if (all.DialogArrow)
        {
            Place(all.DialogArrow, Vector3.Zero);
            all.DialogArrow.AnchoredPosition = new Vector2(0, -5.7f);
            all.DialogArrow.CustomSetActive(true);
        }
        all.GuideDescWidget.CustomSetActive(false);
        if (all.GuideText is { IsDestroyed: false } text)
        {
            text.enabled = false;
            text.Color = Color.White;
            text.RectTransform.SizeDelta = default;
            text.Transform.LocalPosition = default;
            text.FontSize = 23;
            text.text = "";
        }
        if (all.ContinueImage is { IsDestroyed: false } more)
        {
            more.SetNativeSize();
            var size = more.RectTransform.SizeDelta;
            more.RectTransform.AnchoredPosition = new Vector2(-size.x / 2, size.y / 2);
            more.enabled = false;
        }
        if (all.SkipBtn)
            all.SkipBtn.GameObject.CustomSetActive(false);
    }

    private static void Place(Transform element, Vector3 position)
    {
        element.LocalPosition = position;
        element.LocalRotation = Quaternion.Identity;
        element.LocalScale = Vector3.One;
    }
}
