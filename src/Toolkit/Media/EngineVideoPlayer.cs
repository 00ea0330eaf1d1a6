/*
 * Drives one VideoPlayer component per film. Both open methods close the former film first, then
 * Begin gets a component, hooks four handlers to it and marks the film as open, and only then does
 * the caller give it a source. From there the handlers carry the course on: they store length,
 * size and state, then let Tell decide what listeners hear. A film's end or an error leads to
 * CloseVideo, which drops the component, and without one the controls do nothing and the questions
 * answer false, 0 or null.
 */
using Brimhold.Engine;

namespace Brimhold.Toolkit.Media;

/// <summary>Plays films with the engine's own player, which comes with the film and goes with it.</summary>
public class EngineVideoPlayer : FilmPlayer
{
    private const float UsualFrameRate = 30;

    /// <summary>
    /// Begin copies this into each new film's player. SetLooping changes only the present player,
    /// so the next film starts with this value again.
    /// </summary>
    [Stored] private bool m_Loop;

    private VideoPlayer? m_VideoPlayer;
    /// <summary>
    /// CloseVideo clears the first three. hasPlayed stays true for good, because it tells Begin
    /// that a component found on the object may be a former film's, waiting to be destroyed.
    /// </summary>
    private bool m_bReadyStarted, m_bPrepared, hasEnded, hasPlayed;

    protected override bool HasPlayer => m_VideoPlayer;

    protected override bool HasPicture => m_VideoPlayer is { Texture: not null };

    /// <summary>
    /// Frame is below 0 while no picture has been decoded. A paused film keeps its picture, since
    /// IsPlaying also accepts a prepared one.
    /// </summary>
    public override Texture? GetTexture(int index) => m_VideoPlayer && m_VideoPlayer.Frame >= 0 && IsPlaying() ? m_VideoPlayer.Texture : null;

    public override void Play()
    {
        if (m_VideoPlayer)
            m_VideoPlayer.Play();
    }

    public override void Pause()
    {
        if (m_VideoPlayer)
            m_VideoPlayer.Pause();
    }

    public override void Stop()
    {
        if (m_VideoPlayer)
            m_VideoPlayer.Stop();
    }

    public override void SetLooping(bool bLooping)
    {
        if (m_VideoPlayer)
            m_VideoPlayer.Loop = bLooping;
    }

    public override bool IsLooping() => m_VideoPlayer && m_VideoPlayer.Loop;

    /// <summary>Also true for a film that is ready, and so for one that is paused.</summary>
    public override bool IsPlaying() => m_VideoPlayer && (m_VideoPlayer.IsPlaying || m_VideoPlayer.IsPrepared);

    public override bool IsPaused() => m_VideoPlayer && m_VideoPlayer.IsPaused;

    public override bool IsPrepared() => m_bPrepared;

    public override bool IsFinished() => m_bReadyStarted && hasEnded;

    /// <summary>A clip has no address, so only its size and its end are told.</summary>
    public override bool CanPlay() => m_VideoPlayer && m_VideoPlayer.Address.Length > 0;

    /// <summary>
    /// A film without an address, such as a clip, needs only its length. One with an address must
    /// also know both sides of its picture.
    /// </summary>
    public override bool HasMetaData() => m_DurationMs > 0 && (!CanPlay() || (m_Width > 0 && m_Height > 0));

    public override float GetCurrentTimeMs() => m_VideoPlayer ? (float)(m_VideoPlayer.Time * 1000) : 0;

    /// <summary>Pictures per second.</summary>
    public override float GetPlaybackRate() => m_VideoPlayer ? m_VideoPlayer.FrameRate is > 0 and var rate ? (float)rate : UsualFrameRate : 0;

    public long GetTextureFrameCount() => m_VideoPlayer ? m_VideoPlayer.Frame : 0;

    public override void Seek(float timeMs)
    {
        if (m_VideoPlayer)
            m_VideoPlayer.Time = timeMs / 1000;
    }

    public override void SetVolume(float volume)
    {
        if (m_VideoPlayer)
            m_VideoPlayer.Volume = volume;
    }

    public override float GetVolume() => m_VideoPlayer ? m_VideoPlayer.Volume : 0;

    public override bool OpenVideo(VideoClip? videoClip)
    {
        // Closing resets the length, the error and the alpha curve too, so a curve for the new
        // film has to be set after opening it.
        CloseVideo();
        if (!videoClip)
            return false;
        var player = Begin(videoClip.Name);
        player.Clip = videoClip;
        player.Play();
        return true;
    }

    /// <param name="offset">Not used, nor are the headers.</param>
    public override bool OpenVideoFromFile(string path, bool bPersistentRoot, bool bAutoPlay, long offset, string? httpHeaderJson)
    {
        // The former film goes before the path is checked, so a refused path leaves nothing open.
        CloseVideo();
        if (FindFile(path, bPersistentRoot) is not { } file)
            return false;
        var player = Begin(path);
        player.Address = file;
        if (bAutoPlay)
            player.Play();
        return true;
    }

    public override void CloseVideo()
    {
        if (m_VideoOpened)
        {
            m_VideoOpened = false; // first, for a listener may close it, too
            Raise(MediaPlayerEvent.EventType.Closing);
        }
        // Reset only after Closing was raised, so that its listeners can still read the film's
        // length and size.
        _lastError = ErrorCode.None;
        (m_DurationMs, m_Width, m_Height) = (0, 0, 0);
        m_bReadyStarted = m_bPrepared = hasEnded = false;
        Dispose();
        m_AlphaCurve = null;
    }

    /// <summary>
    /// Raises no event and leaves m_VideoOpened alone; CloseVideo is the way to end a film that
    /// listeners should hear about.
    /// </summary>
    public override void Dispose()
    {
        if (m_VideoPlayer)
        {
            m_VideoPlayer.Stop();
            Destroy(m_VideoPlayer);
        }
        m_VideoPlayer = null;
    }

    protected override void Update()
    {
        if (!m_VideoPlayer)
            return;
        // Seconds become milliseconds: a length of 12.5 gives 12500. Read anew in each frame, so a
        // length that changes after preparation is still taken over.
        m_DurationMs = (float)(m_VideoPlayer.Length * 1000);
        if (m_VideoOpened && !m_AutoStartTriggered && CanPlay())
            m_AutoStartTriggered = true;
    }

    private VideoPlayer Begin(string path)
    {
        // The first may stand there already, with its author's settings. Those of former films are there until the frame's end.
        var player = (hasPlayed ? null : GetComponent<VideoPlayer>()) ?? GameObject.AddComponent<VideoPlayer>();
        (m_VideoPlayer, hasPlayed) = (player, true);
        player.PlayOnEnable = false;
        player.Stop();
        player.Clip = null;
        player.Loop = m_Loop;
        // Hooked up before the caller sets a source or plays, so that no event of the new film is
        // missed.
        player.Failed += OnPlayerError;
        player.Prepared += OnPlayerPrepareCompleted;
        player.Started += OnPlayerStarted;
        player.LoopPointReached += OnPlayerEnded;
        m_VideoPath = path;
        // BeginCourse leaves this flag alone, so it is cleared here.
        m_EventFired_FinishedPlaying = false;
        BeginCourse();
        return player;
    }

    private void OnPlayerPrepareCompleted(VideoPlayer source)
    {
        m_bPrepared = true;
        // Length and size must be stored before the first Tell, which asks HasMetaData about them.
        m_DurationMs = (float)(source.Length * 1000);
        (m_Width, m_Height) = (source.Width, source.Height);
        Tell(MediaPlayerEvent.EventType.MetaDataReady, ref m_EventFired_MetaDataReady);
        Tell(MediaPlayerEvent.EventType.ReadyToPlay, ref m_EventFired_ReadyToPlay);
    }

    private void OnPlayerStarted(VideoPlayer source)
    {
        m_bReadyStarted = true;
        m_DurationMs = (float)(source.Length * 1000);
        Tell(MediaPlayerEvent.EventType.Started, ref m_EventFired_Started);
        Tell(MediaPlayerEvent.EventType.FirstFrameReady, ref m_EventFired_FirstFrameReady);
    }

    private void OnPlayerEnded(VideoPlayer source)
    {
        // A looping film goes on from frame 1, and listeners hear nothing of the turn.
        if (source.Loop)
        {
            source.Frame = 1;
            return;
        }
        // Must be set before Tell, which reaches it through IsFinished. Where CanPlay is false, as
        // for a clip, FinishedPlaying is held back and the end is heard as Closing alone.
        hasEnded = true;
        Tell(MediaPlayerEvent.EventType.FinishedPlaying, ref m_EventFired_FinishedPlaying);
        CloseVideo();
    }

    /// <summary>The engine has written the reason to the log.</summary>
    private void OnPlayerError(VideoPlayer source, string message)
    {
        _lastError = ErrorCode.LoadFailed;
        // The code travels with the event, because CloseVideo sets _lastError back to None.
        Raise(MediaPlayerEvent.EventType.Error, _lastError);
        Tell(MediaPlayerEvent.EventType.FinishedPlaying, ref m_EventFired_FinishedPlaying);
        CloseVideo();
    }
}
