using Brimhold.Engine;

namespace Framework.Guide;

// Sees to it that no guide keeps a player from playing.
public partial class GuidePanel
{
    /// <summary>Seconds for which a guide may wait for what isn't there.</summary>
    private const float Patience = 90;

    private float stuckFor;

    private void Watch(float seconds)
    {
        var guide = GuideSystem.getInstance();
        if (guide.DoingSeqNode is not StepNode step || step.GetAutoNextTime() > 0 || !IsStuck(step))
        {
            stuckFor = 0;
            return;
        }
        stuckFor += seconds;
        if (stuckFor < Patience)
            return;
        stuckFor = 0;
        guide.GiveUp(step.type == (int)GuideStepType.ClickUI
            ? $"there is no widget {m_ListenGuideGuid} \"{m_ListenGuideGuidTag}\" to touch"
            : "nothing could be touched, and what it waits for hasn't come");
    }

    private bool IsStuck(StepNode step) => (GuideStepType)step.type switch
    {
        GuideStepType.ClickUI => m_bDoing && (m_ListenGuideGuid == 0 || isMissing),
        >= GuideStepType.Slide and <= GuideStepType.ClickAnywhere => false,
        _ => Mask is { IsActiveAndEnabled: true } mask && !mask.GetTarget(),
    };
}
