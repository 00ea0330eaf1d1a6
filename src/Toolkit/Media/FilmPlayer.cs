/*
 * Holds the state that film players share and decides when listeners hear of it. A derived player
 * calls BeginCourse when it opens a film and Tell whenever a step may have been reached; Tell puts
 * that step to the player's own answers through IsReached and raises it if its flag is still down.
 * Closing and Error have no such test and go straight through Raise. FindFile turns the path asked
 * for into a full one before a player opens it.
 */
using System;
using System.IO;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Media;

/// <summary>What all players of films have in common: they tell each step of a film's course once.</summary>
public abstract class FilmPlayer : Behaviour, IMediaPlayer
{
    protected string m_VideoPath = "";
    /// <summary>
    /// Milliseconds; 0 as long as the length isn't known.
    /// </summary>
    protected float m_DurationMs;
    protected int m_Width, m_Height;
    /// <summary>
    /// m_VideoOpened is true from BeginCourse until CloseVideo, which raises Closing only while it
    /// is set.
    /// </summary>
    protected bool m_VideoOpened, m_AutoStartTriggered;
    protected bool m_EventFired_MetaDataReady, m_EventFired_ReadyToPlay, m_EventFired_Started, m_EventFired_FirstFrameReady, m_EventFired_FinishedPlaying;
    protected ErrorCode _lastError;
    protected Curve? m_AlphaCurve;
    /// <summary>
    /// Made when Events is first read. Until then Tell leaves its flags down, so a step still
    /// pending can be told to a listener who comes later.
    /// </summary>
    private MediaPlayerEvent? m_events;

    public MediaPlayerEvent Events => m_events ??= new();

    /// <summary>Whether there is something that could play at all.</summary>
    protected abstract bool HasPlayer { get; }

    /// <summary>At least one picture has been shown.</summary>
    protected abstract bool HasPicture { get; }

    public string GetVideoPath() => m_VideoPath;
    public float GetDurationMs() => m_DurationMs;
    public int GetVideoWidth() => m_Width;
    public int GetVideoHeight() => m_Height;
    public bool IsEnable() => enabled;
    public void Enable(bool bEnable) => enabled = bEnable;
    /// <summary>
    /// Closing a film drops the curve, and opening one closes the former, so set it after opening.
    /// </summary>
    public void SetCurveAlpha(Curve? alpha) => m_AlphaCurve = alpha;
    public void AddListener(Action<IMediaPlayer, MediaPlayerEvent.EventType, ErrorCode> pEvent) => Events.AddListener(pEvent);
    public void RemoveListener(Action<IMediaPlayer, MediaPlayerEvent.EventType, ErrorCode> pEvent) => Events.RemoveListener(pEvent);

    public abstract Texture? GetTexture(int index);
    public abstract void Pause();
    public abstract void Stop();
    public abstract void Play();
    public abstract void SetLooping(bool bLooping);
    public abstract bool IsLooping();
    public abstract bool IsPlaying();
    public abstract bool IsPaused();
    public abstract bool IsFinished();
    public abstract bool IsPrepared();
    public abstract bool CanPlay();
    public abstract bool HasMetaData();
    public abstract float GetCurrentTimeMs();
    public abstract float GetPlaybackRate();
    public abstract void Seek(float timeMs);
    public abstract void SetVolume(float volume);
    public abstract float GetVolume();
    public abstract void Dispose();
    public abstract bool OpenVideoFromFile(string path, bool bPersistentRoot, bool bAutoPlay, long offset, string? httpHeaderJson);
    public abstract bool OpenVideo(VideoClip? videoClip);
    public abstract void CloseVideo();

    public void Rewind() => Seek(0);
    public void SeekFast(float timeMs) => Seek(timeMs);

    /// <summary>Films run at their own pace and the right way up; this is for players that can do more.</summary>
    public void SetPlaybackRate(float rate)
    {
    }

    /// <inheritdoc cref="SetPlaybackRate"/>
    public void SetFlipY(bool bFlipY)
    {
    }

    public bool IsFlipY() => false;

    /// <summary>
    /// At 2000 ms of a film of 8000 ms the curve is read at 0.25 with normalTime, otherwise at 2.
    /// </summary>
    public float GetAlhpa(bool normalTime)
    {
        if (!HasPlayer || m_AlphaCurve is null || !IsPlaying())
            return 1;
        if (!normalTime)
            return m_AlphaCurve.Evaluate(GetCurrentTimeMs() / 1000);
        // An unknown length of 0 can't be divided by, so the film counts as fully visible.
        return m_DurationMs > 0 ? m_AlphaCurve.Evaluate(GetCurrentTimeMs() / m_DurationMs) : 1;
    }

    /// <summary>
    /// Releases the player without raising Closing.
    /// </summary>
    protected override void OnDestroy() => Dispose();

    /// <returns>null for what leads out of the folder</returns>
    protected static string? FindFile(string path, bool inPersistentData)
    {
        // The slash at the end keeps a neighbour out: without it "/data/films2/a" would pass as
        // lying in "/data/films".
        var folder = Path.GetFullPath(inPersistentData ? Folders.PersistentData : Folders.PackagedContent) + "/";
        // Joined as text, so a path with a leading slash stays below the folder, while ".." is
        // resolved before the comparison. Whether the file exists isn't checked.
        var full = Path.GetFullPath(folder + path);
        if (full.StartsWith(folder, StringComparison.Ordinal))
            return full;
        EngineLog.Error($"The film \"{path}\" lies outside of the game's folders, so it isn't played");
        return null;
    }

    /// <summary>Another film begins, whose course is told anew.</summary>
    protected void BeginCourse()
    {
        // m_EventFired_FinishedPlaying is missing here because the players clear it themselves:
        // one as it begins a film, the other while a film plays.
        m_EventFired_MetaDataReady = m_EventFired_ReadyToPlay = m_EventFired_Started = m_EventFired_FirstFrameReady = m_AutoStartTriggered = false;
        m_VideoOpened = true;
    }

    protected void Raise(MediaPlayerEvent.EventType type, ErrorCode code = ErrorCode.None) => m_events?.Invoke(this, type, code);

    /// <summary>Tells a step if it has been reached and not been told yet.</summary>
    protected void Tell(MediaPlayerEvent.EventType type, ref bool isTold)
    {
        // A step not reached yet leaves its flag down, so callers may simply ask again in the next
        // frame.
        if (isTold || m_events is null || !HasPlayer || !IsReached(type))
            return;
        // Set before raising, so that a listener who causes another Tell doesn't hear the same
        // step twice.
        isTold = true;
        Raise(type);
    }

    /// <summary>
    /// Steps not listed count as not reached, so Tell can't raise them.
    /// </summary>
    private bool IsReached(MediaPlayerEvent.EventType type) => type switch
    {
        MediaPlayerEvent.EventType.MetaDataReady => HasMetaData(),
        MediaPlayerEvent.EventType.ReadyToPlay => !IsPlaying() && CanPlay(),
        MediaPlayerEvent.EventType.Started => IsPlaying(),
        MediaPlayerEvent.EventType.FirstFrameReady => HasPicture && CanPlay(),
        MediaPlayerEvent.EventType.FinishedPlaying => !IsLooping() && CanPlay() && IsFinished(),
        _ => false,
    };
}
