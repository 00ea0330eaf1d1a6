using System;
using Brimhold.Engine;

namespace Framework.Guide;

/// <summary>The finger of the panel that shows how to slide: it goes the way that the present step wants, again and again.</summary>
public class GuideSlideFinger : Behaviour
{
    private const float Appear = 0.2f, Slide = 0.8f, Rest = 0.25f, Vanish = 0.2f, Pause = 0.2f;

    /// <summary>Half of the way that shows a mere direction, in units of the interface.</summary>
    private const float HalfWay = 190;

    public RectTransform? hand;

    /// <summary>Lies behind the hand, its end on the right.</summary>
    public RectTransform? trail;
    public CanvasGroup? group;

    private Vector2 from;
    private Vector2 to;
    private float time;

    protected override void OnEnable()
    {
        time = 0;
        (from, to) = GuideSystem.getInstance().DoingSeqNode is StepNode step ? WayOf(step) : Along(Vector2.Right);
        Move();
    }

    protected override void Update()
    {
        time = (time + Time.DeltaTime) % (Appear + Slide + Rest + Vanish + Pause);
        Move();
    }

    private (Vector2 From, Vector2 To) WayOf(StepNode step)
    {
        if ((GuideStepType)step.type is GuideStepType.SlideCheckDirection or GuideStepType.SlideCheckDirectionImmediately)
            return Along(new Vector2(step.Int(2) - step.Int(0), step.Int(3) - step.Int(1)));
        // Zones on the screen are given in pixels from its middle.
        var canvas = GetComponentInParent<Canvas>();
        if (step.type != (int)GuideStepType.Slide || step.Is(2) || step.Is(6) || !canvas)
            return Along(Vector2.Right);
        var scale = 1 / canvas.ScaleFactor;
        return (new Vector2(step.Int(3), step.Int(4)) * scale, new Vector2(step.Int(7), step.Int(8)) * scale);
    }

    private static (Vector2 From, Vector2 To) Along(Vector2 direction)
    {
        var half = direction.SqrLength > 0 ? direction / direction.Length * HalfWay : new Vector2(HalfWay, 0);
        return (-half, half);
    }

    private void Move()
    {
        var part = Math.Clamp((time - Appear) / Slide, 0, 1);
        var eased = part * part * (3 - 2 * part);
        var way = to - from;
        var place = from + way * eased;
        if (hand)
            hand.AnchoredPosition = place;
        if (trail)
        {
            trail.AnchoredPosition = place;
            trail.LocalEulerAngles = new Vector3(0, 0, MathF.Atan2(way.y, way.x) * Maths.RadToDeg);
            trail.SizeDelta = new Vector2(way.Length * eased, trail.SizeDelta.y);
        }
        if (group)
            group.Alpha = Math.Clamp(Math.Min(time / Appear, (Appear + Slide + Rest + Vanish - time) / Vanish), 0, 1);
    }
}
