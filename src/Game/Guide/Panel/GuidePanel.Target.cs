using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Framework.Guide;

// What the guide points at.
public partial class GuidePanel
{
    private const float NoLength = 1e-5f;
    private const float NoScale = 1e-10f;

    /// <summary>Where a finger waits whose target can't be seen.</summary>
    public static readonly Vector3 INVAILD_POS = new(-9000, -9000, -9000);

    private static readonly Vector3[] ms_contersArray = new Vector3[4];

    private readonly Vector3[] contersArray1 = new Vector3[4];
    private readonly List<PointerHit> hits = new(4);
    private PointerEvent? m_pTestEventData;
    private StepNode? m_CurStepNode;
    private EFingerType m_fingerType = EFingerType.None;
    private Vector3 m_FingerOffset;

    /// <summary>Finger and mask follow it: the target itself or its copy above the mask.</summary>
    private Transform? m_pGuideWidget;
    private Transform? m_pOriGuideWidget;
    private EventTriggerListener? m_pGuideTriggerListen;
    private EventTriggerListener? m_SimulationClickListener;
    private bool m_bTopCloneWidget;

    /// <summary>The target is still being looked for.</summary>
    private bool m_bListenGuideWidget;
    private int m_ListenGuideGuid;
    private string? m_ListenGuideGuidTag;
    private string? m_SearchListenName;
    private int m_nListIndex = -1;
    private bool hasScrolled;

    /// <summary>The target isn't there at all; else it is only covered or out of view.</summary>
    private bool isMissing;

    /// <summary>The target stands in the world.</summary>
    private bool m_bConvertUIPos;

    /// <summary>The mask is there only while the target can be touched.</summary>
    private bool m_bMaskSelfWidget;

    /// <summary>Tells of clicks on targets that don't tell the guide themselves.</summary>
    private EventSystem? clicks;

    public void SetCurStepNode(StepNode? step) => m_CurStepNode = step;

    /// <summary>Points at a widget as soon as it is there and can be touched.</summary>
    /// <param name="angle">Of the finger, in degrees.</param>
    /// <param name="clickIndex">An item of a list; below 0 for the widget itself.</param>
    /// <param name="bTop">A copy of the widget is shown above the mask.</param>
    /// <param name="searchName">What is meant below the widget; empty for the widget.</param>
    /// <param name="bMaskSelf">The mask is there only while the widget can be touched.</param>
    public void WidgetListen(StepNode? stepNode, EFingerType type, Vector3 angle, Vector2 offset, int clickUI, int clickIndex, string? widgetTag,
        bool bTop, string? searchName, bool bMaskSelf)
    {
        Mask?.SetTarget(null);
        ClearWidget();
        m_CurStepNode = stepNode;
        (m_ListenGuideGuid, m_nListIndex, m_ListenGuideGuidTag) = (clickUI, clickIndex, widgetTag);
        (m_bTopCloneWidget, m_SearchListenName, m_bMaskSelfWidget) = (bTop, searchName, bMaskSelf);
        (m_bListenGuideWidget, hasScrolled) = (true, false);
        SetFinger(type, angle, new Vector3(offset.x, offset.y, 0));
        ListenWidget();
        m_bVisible = true;
        Activate();
        // The frame in which it begins is seen, too.
        if (clickUI != 0 && Elements is { } all)
            Follow(all, m_pGuideWidget);
    }

    /// <inheritdoc cref="WidgetListen"/>
    public void SetFinger(EFingerType type, Vector3 angle, Vector3 offset)
    {
        if (Point(type, angle))
            m_FingerOffset = offset;
    }

    /// <summary>Points at a place.</summary>
    /// <param name="position">In the root canvas, or in the world.</param>
    /// <param name="radius">Not shown.</param>
    public void ClickZoom(EFingerType type, Vector3 angle, Vector3 position, bool is3D, float radius)
    {
        if (!Point(type, angle))
            return;
        if (is3D)
            WorldPosToUIPos(position, true, ref position);
        Finger(type)!.LocalPosition = position;
    }

    /// <summary>Shows the finger that slides; it finds its way itself.</summary>
    public void SlideFinger(Vector2 start, Vector2 end, int speed) => GetFinger(EFingerType.Slide);

    /// <summary>Shows this finger and no other.</summary>
    public Transform? GetFinger(EFingerType type)
    {
        var fingers = Elements?.Fingers ?? [];
        for (var i = 0; i < fingers.Length; i++)
            fingers[i].CustomSetActive(i == (int)type);
        return Finger(type);
    }

    public void ClearWidget()
    {
        ListenToClicks(null);
        if (m_bTopCloneWidget)
        {
            if (m_pGuideWidget && m_pGuideWidget != m_pOriGuideWidget)
                EngineObject.Destroy(m_pGuideWidget.GameObject);
            m_pOriGuideWidget.CustomSetActive(true);
        }
        m_bTopCloneWidget = m_bListenGuideWidget = m_bConvertUIPos = m_bMaskSelfWidget = false;
        (m_pGuideWidget, m_pOriGuideWidget, m_pGuideTriggerListen, m_CurStepNode) = (null, null, null, null);
        (m_ListenGuideGuid, m_ListenGuideGuidTag, m_SearchListenName, m_nListIndex) = (0, null, null, -1);
        (m_fingerType, m_FingerOffset) = (EFingerType.None, default);
        SetSimulationClickImageActive(false);
        // It still hands on the click by which the guide has got here.
        if (Elements?.uiPenetrate is { IsDestroyed: false } layer)
            layer.GameObject.CustomSetActive(false);
    }

    public void SetSimulationClickImageActive(bool active) => Elements?.SimulationClickImage.CustomSetActive(active);

    public void SetSimulationClickImagePosition(Vector3 position)
    {
        if (Elements?.SimulationClickImage is { IsDestroyed: false } image)
            image.Position = position;
    }

    /// <summary>Its clicks are told as clicks on this widget.</summary>
    public void SetSimulationClickImageEventTriggerListenerGuid(GuideGuid? widget)
    {
        if (SimulationClickListener is { IsDestroyed: false } listener)
            listener.SetGuideGuid(widget);
    }

    public void SetGridBoxMgrScrollToIndex(GuideGuid? widget, int index)
    {
        if (index >= 0 && widget && widget.GetComponent<IGuideScroll>() is { } list)
            list.ScrollToIndex(index, 0);
    }

    public Transform? GetListIndexTransform(GuideGuid? widget, int index) => index < 0 || !widget ? null : widget.GetWidget(index);

    /// <summary>Whether the player sees something and nothing but the panel itself lies over it.</summary>
    public bool IsCheckInViewAdnCanHit(Transform? target)
    {
        if (!target)
            return false;
        return target is RectTransform rect ? IsOnTop(rect) : IsBeforeCamera(target.Position);
    }

    /// <summary>The pivot of a widget may lie at its edge.</summary>
    private static Vector3 MiddleOf(Transform target) => target is RectTransform rect ? rect.TransformPoint(rect.Rect.Center) : target.Position;

    private static bool IsBeforeCamera(Vector3 position)
    {
        if (!(Camera.Main is { } camera && camera))
            return false;
        var place = camera.WorldToViewport(position);
        var way = position - camera.Transform.Position;
        var direction = way.Length <= NoLength ? Vector3.Zero : way / way.Length;
        return place.x is >= -0.1f and <= 1.1f && place.y is >= -0.1f and <= 1.1f && Vector3.Dot(direction, camera.Transform.Forward) > 0;
    }

    private bool IsOnTop(RectTransform target)
    {
        if (!m_pRootUI || EventSystem.Current is not { } events)
            return false;
        m_pRootUI.GetWorldCorners(ms_contersArray);
        target.GetWorldCorners(contersArray1);
        var (root, own) = (ms_contersArray, contersArray1);
        if (own[0].x > root[2].x || own[2].x < root[0].x || own[0].y > root[2].y || own[2].y < root[0].y)
            return false;
        m_pTestEventData ??= new PointerEvent();
        m_pTestEventData.Position = RectTools.WorldToScreen(m_pUICamera, MiddleOf(target));
        events.Raycast(m_pTestEventData, hits);
        foreach (var hit in hits)
        {
            if (!IsOwnLayer(hit.GameObject))
                return hit.GameObject && hit.GameObject.Transform.IsChildOf(target);
        }
        return false;
    }

    /// <summary>Those of the panel's own layers that lie over the target without hiding it.</summary>
    private bool IsOwnLayer(GameObject? hit) => Elements is { } all && hit
        && ((all.BgMask && hit == all.BgMask.GameObject) || (all.uiPenetrate && hit == all.uiPenetrate.GameObject)
            || (all.TargetContainer && hit == all.TargetContainer.GameObject));

    private Transform? Finger(EFingerType type) =>
        Elements?.Fingers is { } fingers && (uint)type < fingers.Length && fingers[(int)type] is { IsDestroyed: false } finger ? finger : null;

    private bool Point(EFingerType type, Vector3 angle)
    {
        m_fingerType = type;
        if (GetFinger(type) is { } finger)
        {
            finger.Rotation = Quaternion.Euler(angle);
            return true;
        }
        EngineLog.Warn("获取不到手势类型:" + type);
        return false;
    }

    /// <returns>Whether the target can be touched, as far as it is known.</returns>
    private bool Search()
    {
        if (m_bListenGuideWidget)
        {
            ListenWidget();
            return true;
        }
        if (m_pOriGuideWidget is null)
            return true;
        if (!m_pOriGuideWidget || IsInOtherItem(m_pOriGuideWidget))
        {
            // It was built anew, or comes back later.
            LookAgain();
            return false;
        }
        isMissing = !m_pOriGuideWidget.GameObject.ActiveInHierarchy;
        var isSeen = IsCheckInViewAdnCanHit(m_pOriGuideWidget);
        if (m_bMaskSelfWidget)
            SetMaskActive(isSeen);
        return isSeen;
    }

    private void LookAgain()
    {
        if (m_bTopCloneWidget && m_pGuideWidget)
            EngineObject.Destroy(m_pGuideWidget.GameObject);
        (m_pGuideWidget, m_pOriGuideWidget, m_pGuideTriggerListen) = (null, null, null);
        (m_bListenGuideWidget, hasScrolled) = (true, false);
        Mask?.SetTarget(null);
        if (m_bMaskSelfWidget)
            SetMaskActive(false);
    }

    private void ListenWidget()
    {
        if (m_ListenGuideGuid == 0 || !m_bListenGuideWidget)
            return;
        var widget = GuideGuidUtl.FindGuide(m_ListenGuideGuid, m_ListenGuideGuidTag);
        var canHit = IsCheckInViewAdnCanHit(widget?.Transform);
        var source = canHit ? SourceOf(widget!) : null;
        isMissing = canHit ? !source : !widget || !widget.GameObject.ActiveInHierarchy;
        // Without a hole the mask would only keep the player from going on.
        if (m_bMaskSelfWidget)
            SetMaskActive(source);
        if (!source)
            return;
        m_bConvertUIPos = widget!.ConvertUIPos;
        m_pOriGuideWidget = m_pGuideWidget = source;
        if (m_bTopCloneWidget && Elements?.TargetContainer is { IsDestroyed: false } container)
            ShowCopy(source, widget, container);
        m_bListenGuideWidget = false;
        ListenToClicks(EventSystem.Current);
        if (!m_bConvertUIPos)
            return;
        SetSimulationClickImageActive(true);
        SetSimulationClickImageEventTriggerListenerGuid(widget);
    }

    /// <summary>The widget, its item or what is below; null while that isn't there.</summary>
    private Transform? SourceOf(GuideGuid widget)
    {
        if (!widget.GameObject.ActiveInHierarchy && m_CurStepNode is { bOption: false, bSuccessedListenerBreak: false })
            widget.GameObject.SetActive(true);
        var source = widget.Transform;
        if (m_nListIndex >= 0 && IsList(widget))
        {
            source = GetListIndexTransform(widget, m_nListIndex);
            if (!source || (!hasScrolled && !IsCheckInViewAdnCanHit(source)))
            {
                // While the player drags it, the list follows him.
                if (Input.ButtonHeld(0) || Input.TouchCount > 0)
                    return null;
                hasScrolled = source;
                SetGridBoxMgrScrollToIndex(widget, m_nListIndex);
                return null;
            }
        }
        if (!string.IsNullOrWhiteSpace(m_SearchListenName))
            source = Below(source, m_SearchListenName);
        return source && source.GameObject.ActiveSelf ? source : null;
    }

    /// <summary>A long list shows one item after the other in the same row.</summary>
    private bool IsInOtherItem(Transform target) => m_nListIndex >= 0 && GuideGuidUtl.FindGuide(m_ListenGuideGuid, m_ListenGuideGuidTag) is { } widget
        && IsList(widget) && !(GetListIndexTransform(widget, m_nListIndex) is { } item && target.IsChildOf(item));

    private static bool IsList(GuideGuid widget) => widget.listViewComp ? widget.listViewComp is IGuideScroll or ScrollView : widget.GetComponent<IGuideScroll>() is not null;

    /// <param name="name">A name, a path, or the name of a listener at any depth.</param>
    private static Transform? Below(Transform from, string name) => from.Find(name) is { } found
        ? found
        : Array.Find(from.GetComponentsInChildren<EventTriggerListener>(true), listener => listener.Name == name)?.Transform;

    private void ShowCopy(Transform source, GuideGuid widget, RectTransform container)
    {
        var copy = EngineObject.Copy(source.GameObject, container);
        EngineObject.DestroyNow(copy.GetComponent<GuideGuid>());
        GuideGuidUtl.OnAdd(widget, false);
        copy.AddComponent<UITouchIngore>();
        m_pGuideWidget = copy.Transform;
        LayOver(copy.Transform, source);
        m_pGuideTriggerListen = copy.GetComponentInChildren<EventTriggerListener>(true);
    }

    private void ListenToClicks(EventSystem? events)
    {
        clicks?.Clicked.Remove(OnClicked);
        clicks = events;
        events?.Clicked.Add(OnClicked);
    }

    /// <summary>A plain button doesn't know of guides, so its clicks are told in its name.</summary>
    private void OnClicked(GameObject clicked)
    {
        if (!m_pOriGuideWidget || !(clicked.Transform.IsChildOf(m_pOriGuideWidget) || clicked == Elements?.uiPenetrate?.GameObject))
            return;
        foreach (var listener in m_pOriGuideWidget.GetComponentsInChildren<EventTriggerListener>(true))
        {
            if (listener.TellsGuide)
                return;
        }
        GuideSystem.getInstance().OnUIWidgetTrigger(m_ListenGuideGuid, m_nListIndex, m_ListenGuideGuidTag, EUIWidgetTriggerType.Click, null);
    }

    private void Follow(UIGuideSerialize all, bool isSeen)
    {
        // The others stay where they are, but the mask would let nothing be touched without its target.
        var follows = m_fingerType is EFingerType.Click or EFingerType.Effect;
        var finger = follows ? Finger(m_fingerType) : null;
        if (!m_pGuideWidget)
        {
            if (follows && m_ListenGuideGuid == 0)
                ShowSkipBtn(GuideSystem.getInstance().DoingSeqNode);
            else if (finger)
                finger.Position = INVAILD_POS;
            return;
        }
        var place = MiddleOf(m_pGuideWidget);
        if (m_bConvertUIPos && WorldPosToUIPos(place, false, ref place))
            SetSimulationClickImagePosition(place);
        if (finger)
        {
            finger.Position = place;
            finger.LocalPosition = isSeen ? finger.LocalPosition + m_FingerOffset : INVAILD_POS;
        }
        FollowWithLayers(all);
        FollowWithMask(finger, place);
    }

    private void FollowWithLayers(UIGuideSerialize all)
    {
        var source = m_pOriGuideWidget ? m_pOriGuideWidget : m_pGuideWidget!;
        if (all.uiPenetrate)
        {
            if (m_pGuideTriggerListen)
                m_pGuideTriggerListen.SetParentrate(all.uiPenetrate);
            all.uiPenetrate.SearchListenName = m_SearchListenName;
            all.uiPenetrate.TriggerGo = source.GameObject;
            LayOver(all.uiPenetrate.Transform, source);
            // The target itself takes its touches, and the mask hands them on; only a copy can't.
            all.uiPenetrate.GameObject.CustomSetActive(m_bTopCloneWidget);
        }
        if (all.TargetContainer)
            LayOver(all.TargetContainer, source);
        if (m_bTopCloneWidget && m_pGuideWidget != source)
            LayOver(m_pGuideWidget!, source);
    }

    private void FollowWithMask(Transform? finger, Vector3 place)
    {
        if (Mask is not { } mask)
            return;
        if (!mask.IsActiveAndEnabled)
            mask.SetTarget(null);
        else if (m_pGuideWidget is RectTransform target)
        {
            mask.SetTarget(target);
            mask.EnablePenetrate(true, m_ListenGuideGuid, m_nListIndex, m_ListenGuideGuidTag, false);
        }
        else if (finger is RectTransform rect)
            mask.Set3DTarget(rect.AnchoredPosition);
        else if (m_pRootUI && m_pRootUI.InverseTransformPoint(place) is var local)
            mask.Set3DTarget(new Vector2(local.x, local.y));
    }

    /// <summary>Gives an element the place, size and scale of another one, wherever both hang.</summary>
    private static void LayOver(Transform element, Transform target)
    {
        if (element is not RectTransform own || target is not RectTransform other)
            return;
        (own.AnchorMin, own.AnchorMax, own.Pivot) = (other.AnchorMin, other.AnchorMax, other.Pivot);
        own.SetSize(RectAxis.Horizontal, other.Rect.width);
        own.SetSize(RectAxis.Vertical, other.Rect.height);
        own.SetPositionAndRotation(other.Position, other.Rotation);
        var (scale, above) = (other.LossyScale, own.Parent ? own.Parent.LossyScale : Vector3.One);
        own.LocalScale = scale.SqrLength < NoScale || above.x == 0 || above.y == 0 ? Vector3.One : new Vector3(scale.x / above.x, scale.y / above.y, 1);
    }
}
