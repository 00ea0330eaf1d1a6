using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Media;

/// <summary>Tells scripts how a film is getting on.</summary>
public class VideoPlayerHelper : Behaviour
{
    public VideoPlayer? vp;

    private Action<VideoPlayer>? onPointReached;
    private Action<VideoPlayer, string>? onErrorReceived;
    private Action<VideoPlayer>? onPrepareCompleted;

    // Each of these subscribes once more: called twice without cleaning, the callback comes twice.

    /// <summary>The film has come to its end, whether it begins again or not.</summary>
    public void SetVideoPlayerLoopPointReached(Action<VideoPlayer>? onPointReached)
    {
        this.onPointReached = onPointReached;
        if (vp)
            vp.LoopPointReached += PlayVideoLoop;
    }

    public void SetVideoPlayerError(Action<VideoPlayer, string>? callback)
    {
        onErrorReceived = callback;
        if (vp)
            vp.Failed += PlayVideoError;
    }

    public void SetVideoPlayerPrepare(Action<VideoPlayer>? callback)
    {
        onPrepareCompleted = callback;
        if (vp)
            vp.Prepared += PlayVideoPrepareComplete;
    }

    public void CleanVideoPlayerLoopPointReached()
    {
        onPointReached = null;
        if (vp is not null)
            vp.LoopPointReached -= PlayVideoLoop;
    }

    public void Clean()
    {
        CleanVideoPlayerLoopPointReached();
        onErrorReceived = null;
        onPrepareCompleted = null;
        if (vp is null)
            return;
        vp.Failed -= PlayVideoError;
        vp.Prepared -= PlayVideoPrepareComplete;
    }

    public void PlayVideoLoop(VideoPlayer vp) => onPointReached?.Invoke(vp);

    public void PlayVideoError(VideoPlayer vp, string message) => onErrorReceived?.Invoke(vp, message);

    public void PlayVideoPrepareComplete(VideoPlayer vp) => onPrepareCompleted?.Invoke(vp);

    protected override void OnDestroy()
    {
        Clean();
        vp = null;
    }
}

/// <summary>Lets an animation lead through the film on its object.</summary>
public class PlayVideoOnEditor : Behaviour
{
    /// <summary>0 is the first picture, 1 the last; anything else leaves the film alone.</summary>
    public float CurrNormalized;

    private float LastNormalized;
    private VideoPlayer? vp;

    protected override void Start() => vp = GetComponent<VideoPlayer>();

    protected override void Update()
    {
        if (CurrNormalized is not (>= 0 and <= 1) || CurrNormalized == LastNormalized)
            return;
        LastNormalized = CurrNormalized;
        vp?.Frame = FrameAt(CurrNormalized, vp.FrameCount);
    }

    internal static long FrameAt(float part, long count) => (long)Math.Round((double)part * count);
}
