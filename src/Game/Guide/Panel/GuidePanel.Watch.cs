/*
 * Counts the seconds for which the running step has nothing the player could touch, and has the
 * guide system give the step up when the limit is reached. The panel's Update calls Watch last,
 * after the search for the target, so IsStuck judges by this frame's result. Time in which the
 * player is busy elsewhere isn't counted, and a step that is no longer stuck starts again from
 * zero.
 */
using Brimhold.Engine;
using Brimhold.Game.Cutscene;
using Quarn.Modular.UI;

namespace Framework.Guide;

// Sees to it that no guide keeps a player from playing.
public partial class GuidePanel
{
    /// <summary>Seconds for which a guide may wait for what isn't there.</summary>
    private const float Patience = 90;

    private const float SecondsBetweenLooks = 1;

    private float stuckFor;
    private float nextLook;
    private bool isBusy;

    private void Watch(float seconds)
    {
        var guide = GuideSystem.getInstance();
        if (guide.DoingSeqNode is not StepNode step || step.GetAutoNextTime() > 0 || !IsStuck(step))
        {
            // With nextLook at 0, the next stuck frame looks at once instead of trusting an old
            // isBusy.
            stuckFor = nextLook = 0;
            return;
        }
        nextLook -= seconds;
        // The look casts rays, so its answer is kept for about a second rather than sought in each
        // frame.
        if (nextLook <= 0)
            (nextLook, isBusy) = (SecondsBetweenLooks, IsPlayerBusy());
        // The count is held here, not reset: 60 seconds before a cutscene still leave 30 after it.
        if (isBusy)
            return;
        stuckFor += seconds;
        if (stuckFor < Patience)
            return;
        stuckFor = 0;
        guide.GiveUp(step.type == (int)GuideStepType.ClickUI
            ? $"there is no widget {m_ListenGuideGuid} \"{m_ListenGuideGuidTag}\" to touch"
            : "nothing could be touched, and what it waits for hasn't come");
    }

    /// <summary>
    /// The range relies on the numeric order of GuideStepType.
    /// </summary>
    private bool IsStuck(StepNode step) => (GuideStepType)step.type switch
    {
        GuideStepType.ClickUI => m_bDoing && (m_ListenGuideGuid == 0 || isMissing),
        >= GuideStepType.Slide and <= GuideStepType.ClickAnywhere => false,
        _ => Mask is { IsActiveAndEnabled: true } mask && !mask.GetTarget(),
    };

    /// <summary>He watches a cutscene, or has something before him that the mask doesn't keep him from touching.</summary>
    private bool IsPlayerBusy()
    {
        if (CutsceneModule.Manager?.IsAnyGoingOn == true)
            return true;
        if (Mask is not { IsActiveAndEnabled: true } mask || mask.GetComponentInParent<GraphicRaycaster>() is not { } own || EventSystem.Current is not { } events)
            return false;
        for (var i = 0; i < Raycaster.Active.Count; i++)
        {
            if (Raycaster.Active[i] is GraphicRaycaster other && !IsBelow(other, own) && IsAbove(other.Canvas, mask, events))
                return true;
        }
        return false;
    }

    /// <summary>As a whole. A screen may have a thousand elements, too many to look at each.</summary>
    private static bool IsBelow(GraphicRaycaster other, GraphicRaycaster own)
    {
        var (a, b) = (other.SortingCanvas, own.SortingCanvas);
        // Orders compare only within one camera and layer; otherwise the rays must decide. Order
        // 100 under 30000 is passed over without a ray.
        return other.EventCamera == own.EventCamera && a.SortingLayer == b.SortingLayer && a.SortingOrder < b.SortingOrder;
    }

    private bool IsAbove(Canvas canvas, GuideHighlightMask mask, EventSystem events)
    {
        m_pTestEventData ??= new PointerEvent();
        foreach (var graphic in canvas.Graphics)
        {
            // The guide's own finger or tip over the mask must not count as something before the
            // player.
            if (!graphic.IsActiveAndEnabled || !graphic.RaycastTarget || graphic.Transform.IsChildOf(m_Serialize!.Transform))
                continue;
            if (UIRoot.HasInstance() && UIRoot.Instance.IsMask(graphic))
                continue;
            m_pTestEventData.Position = RectTools.WorldToScreen(canvas.EventCamera, MiddleOf(graphic.Transform));
            events.Raycast(m_pTestEventData, hits);
            var own = hits.FindIndex(hit => hit.GameObject == graphic.GameObject);
            var cover = hits.FindIndex(hit => hit.GameObject == mask.GameObject);
            // Without both hits at this point there is nothing to compare, so the next graphic is
            // tried.
            if (own < 0 || cover < 0)
                continue;
            // Hits come front first, so the lower index is what a touch reaches.
            if (own < cover)
                return true;
            // Then the whole canvas lies below.
            if (hits[own].SortingOrder != hits[cover].SortingOrder)
                return false;
        }
        return false;
    }
}
