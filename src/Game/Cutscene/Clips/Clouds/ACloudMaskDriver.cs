using Brimhold.Game.WorldMap;

namespace Brimhold.Game.Cutscene;

/// <summary>A clip that opens the clouds over the world by drawing into one of its masks.</summary>
public abstract class ACloudMaskClip : ABaseClip
{
    /// <summary>As <see cref="WorldMaskManager"/> knows it.</summary>
    public string cloudMaskName = "";
    /// <summary>By which shaders read the mask.</summary>
    public string maskShaderName = "_CloudUnlockMaskTex";
    public int blurIteration = 1;
    public float blurStrength = 1;
    /// <summary>What is open already stays so.</summary>
    public bool bAdditive = true;
}

/// <summary>Uses the mask while its clip lasts. One that keeps its state leaves the clouds open for good.</summary>
public abstract class ACloudMaskDriver : ACutsceneDriver
{
    public override bool OnClipEnter(CutsceneTrack track, in FrameData frame)
    {
        var clip = (ACloudMaskClip)frame.clip!;
        if (!string.IsNullOrEmpty(clip.cloudMaskName) && CanDraw(clip))
            WorldMaskManager.ApplayMaskData(clip.cloudMaskName, clip.maskShaderName, true);
        return true;
    }

    public override bool OnFrameClip(CutsceneTrack track, in FrameData frame)
    {
        var clip = (ACloudMaskClip)frame.clip!;
        if (frame.eStatus != EPlayableStatus.Pause && !string.IsNullOrEmpty(clip.cloudMaskName) && CanDraw(clip) && Draw(track, frame))
            WorldMaskManager.BlurMask(clip.cloudMaskName, clip.blurIteration, clip.blurStrength);
        return true;
    }

    public override bool OnClipLeave(CutsceneTrack track, in FrameData frame)
    {
        var clip = (ACloudMaskClip)frame.clip!;
        if (!string.IsNullOrEmpty(clip.cloudMaskName) && CanDraw(clip) && frame.CanRestore())
            WorldMaskManager.ReleaseMask(clip.cloudMaskName, false);
        return true;
    }

    /// <summary>Whether the clip has anything to draw at all.</summary>
    private protected virtual bool CanDraw(ACloudMaskClip clip) => true;

    /// <returns>false when nothing was drawn.</returns>
    private protected abstract bool Draw(CutsceneTrack track, in FrameData frame);
}
