using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Framework.Guide;

/// <summary>
/// The steps that every guide knows: what each shows, and by which input it is done. A step reads its settings from its ports by their
/// places; missing ones are 0 or empty.
/// </summary>
public static class GuideStepHandler
{
    private const float NoLength = 1e-15f;

    /// <summary>The port of a tap that says that any click will do, because its time is over.</summary>
    private const int AnyClick = 15;

    private static readonly List<PointerHit> hits = [];

    /// <summary>From the middle of the screen, as all places of slides.</summary>
    private static Vector2 ms_TouchBeginPos;
    private static PointerEvent? ms_PointerEventData;

    /// <summary>The step that has seen the present touch begin. One from before it counts for nothing.</summary>
    private static StepNode? touched;

    /// <summary>The touch was moved, or has been taken as a click already.</summary>
    private static bool touchIsNoTap;

    /// <summary>The step whose finger and mask are there.</summary>
    private static StepNode? shown;

    /// <returns>Whether there was anything to set up.</returns>
    public static bool OnGuideExecuteNode(StepNode step)
    {
        touched = null;
        if (Panel is not { } panel)
            return false;
        switch ((GuideStepType)step.type)
        {
            case GuideStepType.ClickUI:
                OnClickUIExcude(step, panel);
                if (step._Ports.Count > AnyClick)
                    step._Ports[AnyClick].fillValue = 0;
                break;
            case GuideStepType.Slide:
                OnSliderExcude(step, panel);
                break;
            case GuideStepType.SlideCheckDirection:
                OnSliderCheckDirectionExcude(step, panel);
                break;
            case GuideStepType.SlideCheckDirectionImmediately:
                OnSliderCheckDirectionImmediatelyExcude(step, panel);
                break;
            case GuideStepType.ClickZoom:
                OnSlickZoomExcude(step, panel);
                break;
            case GuideStepType.ClickAnywhere:
                OnClickAnywhereExcude(step, panel);
                break;
            default:
                return false;
        }
        panel.m_bDoing = true;
        shown = step;
        return true;
    }

    /// <summary>
    /// The guide goes on. When scripts have ended the step instead of the player, its mask would otherwise stay and let only the old target be
    /// touched. What was there for a pause, or for a step of the scripts' own, makes room for what the next one shows. A step that passes at
    /// once leaves it to the next one.
    /// </summary>
    public static void OnGuideLeaveNode(StepNode step)
    {
        if (Panel is not { } panel || (step.IsAutoNext() && step.GetAutoNextTime() <= 0))
            return;
        if (shown == step && !step.IsAutoNext())
            Finish(true, panel);
        panel.m_bDoing = false;
    }

    /// <returns>Whether the input completes the step.</returns>
    public static bool OnGuideCheckSign(StepNode step, CallbackParam param)
    {
        if (Panel is not { } panel)
            return false;
        switch ((GuideStepType)step.type)
        {
            case GuideStepType.ClickUI:
                return OnClickUISign(step, param, panel);
            case GuideStepType.Slide:
                return Finish(OnSlideSign(step, param, panel), panel);
            case GuideStepType.SlideCheckDirection:
                return Finish(OnSlideCheckDirectionSign(step, param, panel), panel);
            case GuideStepType.SlideCheckDirectionImmediately:
                return Finish(OnSlideCheckDirectionImmediatelySign(step, param, panel), panel);
            case GuideStepType.ClickZoom:
                return Finish(OnClickZoomSign(step, param, panel), panel);
            case GuideStepType.ClickAnywhere:
                var isDone = OnClickAnywhereSign(step, param, panel);
                panel.m_bDoing = false;
                return Finish(isDone, panel);
            case GuideStepType.WaitGameobjectActive:
                return WaitGameobjectActive(step);
            case GuideStepType.WaitGameobjectCanClick:
                return WaitGameobjectCanClick(step);
            default:
                return false;
        }
    }

    /// <summary>The guide leaves a step by itself.</summary>
    /// <returns>Whether nobody else needs to know.</returns>
    public static bool OnGuideNodeAutoNext(StepNode step)
    {
        if (Panel is not { } panel)
            return false;
        if (step._Ports.Count == 0)
            return true;
        if (!step.IsAutoNext() || step.GetAutoNextTime() <= 0)
            return false;
        if (step.type == (int)GuideStepType.ClickUI && step._Ports.Count > AnyClick)
            step._Ports[AnyClick].fillValue = 1;
        Finish(true, panel);
        return false;
    }

    public static void OnClickUIExcude(StepNode step, GuidePanel panel)
    {
        if (step._Ports.Count == 0)
            return;
        var isMasked = step.Int(9) != 0;
        panel.SetCurStepNode(step);
        panel.WidgetListen(step, (EFingerType)step.Int(4), new Vector3(0, 0, step.Int(5)), new Vector2(step.Int(6), step.Int(7)),
            step.Int(0), step.Int(2) - 1, step.Str(1), step.Int(8) != 0, step.Str(3), isMasked);
        if (!isMasked)
        {
            panel.SetMaskActive(false);
            return;
        }
        panel.SetMaskSpeed(step.Part(13));
        panel.SetMaskShape((EMaskType)step.Int(10));
        panel.SetMaskShapeScale(step.Scale(12));
        panel.SetMaskActive(true);
        panel.SetMaskColor(step.Color(11));
    }

    public static void OnSliderExcude(StepNode step, GuidePanel panel)
    {
        panel.Open();
        panel.GetFinger(EFingerType.Slide);
    }

    public static void OnSliderCheckDirectionExcude(StepNode step, GuidePanel panel) => OnSliderExcude(step, panel);

    public static void OnSliderCheckDirectionImmediatelyExcude(StepNode step, GuidePanel panel) => OnSliderExcude(step, panel);

    public static void OnSlickZoomExcude(StepNode step, GuidePanel panel)
    {
        panel.Open();
        var isWorld = step.Is(2);
        var place = Place(step);
        // A place on the screen is given in pixels, and the finger stands in the panel.
        if (!isWorld && panel.ScreenPosToUIPos(new Vector2(place.x, place.y), out var local))
            place = new Vector3(local.x, local.y, 0);
        panel.ClickZoom((EFingerType)step.Int(0), new Vector3(0, 0, step.Int(1)), place, isWorld, step.Part(6));
    }

    public static void OnClickAnywhereExcude(StepNode step, GuidePanel panel) => panel.Open();

    public static bool OnClickUISign(StepNode step, CallbackParam param, GuidePanel panel)
    {
        if (param.triggerType != EUIWidgetTriggerType.Click)
            return false;
        if (!step.Is(AnyClick) && !IsMeant(step, param))
            return false;
        return Finish(true, panel);
    }

    public static bool OnSlideSign(StepNode step, CallbackParam param, GuidePanel panel)
    {
        if (!FollowsTouch(step, param) || param.touchType != ETouchType.End)
            return false;
        touched = null;
        return IsInZone(step, 2, ms_TouchBeginPos, panel) && IsInZone(step, 6, MousePosToScreenPos(param.mousePos), panel);
    }

    public static bool OnSlideCheckDirectionSign(StepNode step, CallbackParam param, GuidePanel panel)
    {
        if (!FollowsTouch(step, param) || param.touchType != ETouchType.End)
            return false;
        touched = null;
        return IsInDirection(step, param);
    }

    public static bool OnSlideCheckDirectionImmediatelySign(StepNode step, CallbackParam param, GuidePanel panel) =>
        FollowsTouch(step, param) && param.touchType == ETouchType.Move && IsInDirection(step, param);

    public static bool OnClickZoomSign(StepNode step, CallbackParam param, GuidePanel panel)
    {
        if (!FollowsTouch(step, param))
            return false;
        var centre = Place(step);
        var radius = step.Part(6);
        if (!step.Is(2))
            return (param.mousePos - new Vector2(centre.x, centre.y)).SqrLength <= radius * radius;
        if (!(Camera.Main is { } camera && camera))
            return false;
        var ray = camera.ScreenPointToRay(new Vector3(param.mousePos.x, param.mousePos.y, 0));
        Vector3 floor = default;
        return RayInsectionFloor(ref floor, ray.Origin, ray.Direction, centre.y) && (floor - centre).SqrLength <= radius * radius;
    }

    /// <summary>Done by a click on a widget, or by a tap where there is none. One that only completes the text doesn't count.</summary>
    public static bool OnClickAnywhereSign(StepNode step, CallbackParam param, GuidePanel panel)
    {
        var isClick = param.triggerType == EUIWidgetTriggerType.Click;
        if (isClick)
            touchIsNoTap = true;
        else if (FollowsTouch(step, param) && param.touchType == ETouchType.End)
        {
            touched = null;
            isClick = !touchIsNoTap;
        }
        return isClick && (!panel.IsShowingDialog || panel.OnDialogClick());
    }

    public static bool WaitGameobjectActive(StepNode step) =>
        GuideGuidUtl.FindGuide(step.Int(0), step.Str(1)) is not { } widget || widget.GameObject.ActiveInHierarchy == step.Is(1);

    /// <summary>Whether there is anything to touch where the widget is.</summary>
    public static bool WaitGameobjectCanClick(StepNode step)
    {
        if (GuideGuidUtl.FindGuide(step.Int(0), step.Str(1)) is not { } widget)
            return true;
        if (EventSystem.Current is not { } events)
            return false;
        // A widget of the interface is seen by the interface's camera.
        var camera = widget.GetComponentInParent<Canvas>() is { } canvas ? canvas.EventCamera : Camera.Main;
        ms_PointerEventData ??= new PointerEvent();
        ms_PointerEventData.Position = RectTools.WorldToScreen(camera, widget.Transform.Position);
        events.Raycast(ms_PointerEventData, hits);
        var isThere = hits.Count > 0;
        hits.Clear();
        return isThere;
    }

    public static Vector2 MousePosToScreenPos(Vector2 mousePos) => mousePos - new Vector2(Screen.Width, Screen.Height) * 0.5f;

    /// <param name="retPos">Where the line through the point meets the floor, also if that lies behind it.</param>
    public static bool RayInsectionFloor(ref Vector3 retPos, Vector3 pos, Vector3 dir, float floorY)
    {
        retPos = default;
        if (dir.y == 0)
            return false;
        retPos = pos + dir * ((floorY - pos.y) / dir.y);
        return true;
    }

    private static GuidePanel? Panel => GuideSystem.getInstance().GetGuidePanel();

    private static bool Finish(bool isDone, GuidePanel panel)
    {
        if (!isDone)
            return false;
        touched = shown = null;
        panel.ResetData();
        panel.m_bDoing = false;
        return true;
    }

    /// <returns>Whether the input belongs to a touch that began in this step.</returns>
    private static bool FollowsTouch(StepNode step, CallbackParam param)
    {
        if (param.touchType == ETouchType.None)
            return false;
        var place = MousePosToScreenPos(param.mousePos);
        if (param.touchType == ETouchType.Begin)
            (touched, ms_TouchBeginPos, touchIsNoTap) = (step, place, false);
        else if (Vector2.Distance(place, ms_TouchBeginPos) >= (EventSystem.Current?.DragThreshold ?? 0))
            touchIsNoTap = true;
        return touched == step;
    }

    /// <summary>
    /// A widget that tells of its click itself has the name of its object as its tag, and one that was clicked through the mask the tag
    /// by which the step finds it.
    /// </summary>
    private static bool IsMeant(StepNode step, CallbackParam param)
    {
        if (param.widgetGuid != step.Int(0) || (param.listIndex != -1 && param.listIndex != step.Int(2) - 1))
            return false;
        var tag = step.Str(1);
        return string.IsNullOrEmpty(param.widgetTag) || string.IsNullOrEmpty(tag) || param.widgetTag == tag
            || (GuideGuidUtl.FindGuide(param.widgetGuid, tag) is { } widget && widget.Name == param.widgetTag);
    }

    /// <param name="first">The port that says whether the zone lies in the world; its x, y or z, and radius follow.</param>
    private static bool IsInZone(StepNode step, int first, Vector2 place, GuidePanel panel)
    {
        var centre = new Vector2(step.Int(first + 1), step.Int(first + 2));
        long radius = step.Int(first + 3);
        if (!step.Is(first))
            return (place - centre).SqrLength <= radius * radius;
        var world = panel.ScreenToWorldPoint(new Vector3(place.x, place.y, 0));
        return new Vector3(world.x - centre.x, world.y, world.z - centre.y).SqrLength <= radius * radius;
    }

    private static bool IsInDirection(StepNode step, CallbackParam param)
    {
        var wanted = new Vector2(step.Int(2) - step.Int(0), step.Int(3) - step.Int(1));
        var moved = MousePosToScreenPos(param.mousePos) - ms_TouchBeginPos;
        var length = MathF.Sqrt(wanted.SqrLength * moved.SqrLength);
        var angle = length < NoLength ? 0 : MathF.Acos(Math.Clamp(Vector2.Dot(wanted, moved) / length, -1, 1)) * Maths.RadToDeg;
        return angle <= step.Int(5);
    }

    /// <summary>The middle of a tap zone.</summary>
    private static Vector3 Place(StepNode step) => new(step.Part(3), step.Part(4), step.Part(5));
}
