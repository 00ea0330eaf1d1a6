using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Framework.Guide;

/// <summary>
/// Darkens the screen but for a hole, and takes all pointers. What happens within the target's rectangle is handed to the target; its
/// material draws the hole.
/// </summary>
public class GuideHighlightMask : Image, IWidgetEvents, IEventRelay
{
    private const float WorldHole = 100;

    private static readonly int _CenterID = Shader.PropertyId("_Center");
    private static readonly int _SliderXID = Shader.PropertyId("_SliderX");
    private static readonly int _SliderYID = Shader.PropertyId("_SliderY");
    private static readonly int _MaskTypeID = Shader.PropertyId("_MaskType");

    /// <summary>Who has got the press of each finger. He is let go wherever the finger leaves, and whatever the target is by then.</summary>
    private readonly Dictionary<PointerEvent, RectTransform> presses = [];
    private RectTransform? m_target;
    private Vector2 m_3DTargetPos;
    private EShape m_eShape;
    private bool m_bPenetrate;
    private int m_PenetrateGUID;
    private int m_nListIndex = -1;
    private string? m_PenetrateTag;
    private RectTransform? m_PenetrateTarget;
    private Vector2 m_toSize;
    private float m_fSpeed;
    private Vector2 m_ShapeScale = Vector2.One;
    private RectTransform? m_RootRectTrans;

    public enum EShape
    {
        None = 0,
        Box = 1,
        Circle = 2,
        Diamond = 3,
        SmallCircle = 4,
    }

    /// <param name="canvas">In whose space the hole's centre is given.</param>
    /// <param name="camera">Not used.</param>
    public void SetRootCavas(Canvas? canvas, Camera? camera)
    {
        if (canvas)
            m_RootRectTrans = (RectTransform)canvas.Transform;
    }

    /// <summary>The hole of a new target shrinks from the size of the screen.</summary>
    public void SetTarget(RectTransform? target)
    {
        m_3DTargetPos = default;
        if (ReferenceEquals(target, m_target))
            return;
        m_target = m_PenetrateTarget = target;
        m_toSize = new Vector2(Graphics.Width, Graphics.Height) / 2;
        DrawHole();
    }

    public RectTransform? GetTarget() => m_PenetrateTarget ? m_PenetrateTarget : m_target ? m_target : null;

    /// <param name="bPenetrate">The guide hears of what happens within the target, in the name of the widget that follows.</param>
    /// <param name="bFindTarget">The widget gets the events itself, and tells the guide itself.</param>
    public void EnablePenetrate(bool bPenetrate, int target, int listIndex, string? targetTag, bool bFindTarget)
    {
        (m_bPenetrate, m_PenetrateGUID, m_nListIndex, m_PenetrateTag, m_PenetrateTarget) = (bPenetrate, target, listIndex, targetTag, null);
        if (target <= 0 || !bFindTarget || GuideGuidUtl.FindGuide(target, targetTag) is not { } widget)
            return;
        (m_PenetrateGUID, m_PenetrateTag, m_PenetrateTarget) = (0, null, widget.Transform as RectTransform);
    }

    /// <param name="speed">The share of the way that the hole shrinks in a second; 0 for at once.</param>
    public void SetSpeed(float speed) => m_fSpeed = speed;

    public void SetShape(EShape shape) => m_eShape = shape;

    public void SetShapeScale(Vector2 scale) => m_ShapeScale = scale;

    /// <summary>Where the hole is while there is no target, in the space of the root canvas.</summary>
    public void Set3DTarget(Vector2 position) => m_3DTargetPos = position;

    /// <summary>The target's middle in the space of the root canvas.</summary>
    public Vector4 CenterWorldPos()
    {
        if (!m_RootRectTrans || !m_target)
            return default;
        var middle = m_RootRectTrans.InverseTransformPoint(m_target.TransformPoint(m_target.Rect.Center));
        return new Vector4(middle.x, middle.y, 0, 0);
    }

    public void OnUIWidgetTrigger(EventData e, EUIWidgetTriggerType type)
    {
        if (type != EUIWidgetTriggerType.None && m_bPenetrate && m_PenetrateGUID != 0)
            GuideSystem.getInstance().OnUIWidgetTrigger(m_PenetrateGUID, m_nListIndex, m_PenetrateTag, type, null);
    }

    /// <summary>Nothing below it is touched, also not through the hole.</summary>
    public override bool Accepts(Vector2 screenPoint, Camera? camera) => true;

    public bool LeadsTo(Transform element, Vector2 screenPoint) =>
        GetTarget() is { } target && target.IsChildOf(element) && RectTools.Contains(target, screenPoint, Canvas?.EventCamera);

    protected override void Update() => DrawHole();

    private void DrawHole()
    {
        if (!Material.HasProperty(_CenterID))
            return;
        if (m_target)
        {
            Shrink(HalfOf(m_target));
            Draw(CenterWorldPos(), m_toSize * m_ShapeScale, m_eShape);
        }
        else if (m_3DTargetPos.SqrLength < 1e-10f)
            Draw(default, default, EShape.None);
        else
            Draw(new Vector4(m_3DTargetPos.x, m_3DTargetPos.y, 0, 0), m_ShapeScale * WorldHole, m_eShape);
    }

    /// <summary>In units of the root canvas: screens may be scaled.</summary>
    private Vector2 HalfOf(RectTransform target)
    {
        var half = target.Rect.Size / 2;
        if (!m_RootRectTrans)
            return half;
        var (own, root) = (target.LossyScale, m_RootRectTrans.LossyScale);
        return root.x == 0 || root.y == 0 ? half : new Vector2(half.x * own.x / root.x, half.y * own.y / root.y);
    }

    private void Shrink(Vector2 half) => m_toSize = m_fSpeed > 0 ? m_toSize + (half - m_toSize) * Math.Clamp(m_fSpeed * Time.DeltaTime, 0, 1) : half;

    private void Draw(Vector4 centre, Vector2 half, EShape shape)
    {
        Material.SetVector(_CenterID, centre);
        Material.SetFloat(_SliderXID, half.x);
        Material.SetFloat(_SliderYID, half.y);
        Material.SetInt(_MaskTypeID, (int)shape);
    }

    void IWidgetEvents.Handle(EUIWidgetTriggerType type, EventData e)
    {
        var (target, pointer) = (GetTarget(), e as PointerEvent);
        var isPressed = pointer is not null && GuideEvents.FollowsPress(type);
        if (pointer is not null && type == EUIWidgetTriggerType.Down)
            presses.Remove(pointer);
        else if (isPressed)
            target = presses.GetValueOrDefault(pointer!); // none for who came down on the dark, also if there is a hole by now
        if (!target)
            return;
        // Keys and selections have no place.
        var isInside = pointer is null || RectTools.Contains(target, pointer.Position, pointer.EnterCamera);
        var lets = isPressed && type is EUIWidgetTriggerType.Up or EUIWidgetTriggerType.EndDrag;
        if (!isInside && !lets || type == EUIWidgetTriggerType.Click && pointer is { IsDragging: true })
            return;
        if (pointer is not null && type == EUIWidgetTriggerType.Down)
            presses[pointer] = target;
        // The guide may go on at once, and the next step may have no mask.
        var isReported = isInside && target == GetTarget() && m_bPenetrate && m_PenetrateGUID != 0;
        if (isReported)
            OnUIWidgetTrigger(e, type);
        EventTriggerListener.Reported = isReported ? e : null;
        GuideEvents.Send(type, target.GameObject, e);
        EventTriggerListener.Reported = null;
    }
}
