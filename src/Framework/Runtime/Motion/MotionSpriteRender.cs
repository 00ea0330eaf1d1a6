/*
 * Passes the motion operations on to a SpriteRenderFrame, which does the playing and turning
 * itself. SetMotion gives the frame, and Reset then enters its clips in the clip data. While there
 * is no frame, the calls to it are left out.
 */
namespace Quarn.Runtime.Driving.Motion;

/// <summary>Plays clips of sprites that are drawn from several sides.</summary>
public class MotionSpriteRender : Motion, IMotionTransform
{
    private SpriteRenderFrame? mRenderFrame;

    public void SetMotion(SpriteRenderFrame? renderFrame)
    {
        // Null keeps the earlier frame.
        if (renderFrame)
            mRenderFrame = renderFrame;
    }

    public override void Reset()
    {
        Clear();
        if (!mRenderFrame)
            return;
        // The frame fills this table in its Awake or in SetSpriteAnimData; before that it is empty
        // and no clip is entered.
        foreach (var clip in mRenderFrame.SpriteAnimClipInfos.Values)
            mMotionClipData.AddClipInfo(clip.name, clip.fps, 1, 0);
    }

    public override void Stop()
    {
        // Only pauses: the present picture stays until the next Play.
        if (mRenderFrame)
            mRenderFrame.Stop();
    }

    public void LookAt(float x, float y, float z)
    {
        if (mRenderFrame)
            mRenderFrame.LookAt(x, y, z);
    }

    public void SetDirection(float x, float y, float z)
    {
        if (mRenderFrame)
            mRenderFrame.SetDirection(x, y, z);
    }

    public void LookAt2D(float x, float y)
    {
        if (mRenderFrame)
            mRenderFrame.LookAt2D(x, y);
    }

    protected override void OnPlay(string clipName, float speed)
    {
        if (mRenderFrame)
            mRenderFrame.Play(clipName, speed);
    }

    protected override void OnCrossFade(string clipName, float fadeLength)
    {
    }
}
