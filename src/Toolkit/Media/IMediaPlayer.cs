using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Media;

public enum ErrorCode
{
    None = 0,
    LoadFailed = 100,
    DecodeFailed = 200,
}

/// <summary>Plays one film. Whoever gets one from <see cref="VideoController"/> doesn't own it: it goes when its film has ended.</summary>
public interface IMediaPlayer
{
    /// <summary>The path or the clip's name, as it was asked for.</summary>
    string GetVideoPath();

    /// <param name="index">Always 0.</param>
    /// <returns>The present picture, or null.</returns>
    Texture? GetTexture(int index);

    void SetFlipY(bool bFlipY);
    bool IsFlipY();
    bool IsEnable();
    void Enable(bool bEnable);
    void Pause();
    void Stop();
    void Play();
    void SetLooping(bool bLooping);
    bool IsLooping();
    bool IsPlaying();
    bool IsPaused();
    bool IsFinished();
    bool IsPrepared();
    float GetDurationMs();
    float GetCurrentTimeMs();
    void SetPlaybackRate(float rate);
    float GetPlaybackRate();
    void Seek(float timeMs);

    /// <summary>Lets the film appear and fade in its course; see <see cref="GetAlhpa"/>.</summary>
    void SetCurveAlpha(Curve? alpha);

    /// <param name="normalTime">The curve runs from 0 to 1 over the film, else in seconds.</param>
    float GetAlhpa(bool normalTime);

    void Dispose();

    /// <param name="path">Below the player's data folder, or else below the packaged content.</param>
    bool OpenVideoFromFile(string path, bool bPersistentRoot, bool bAutoPlay, long offset, string? httpHeaderJson);

    bool OpenVideo(VideoClip? videoClip);
    void RemoveListener(Action<IMediaPlayer, MediaPlayerEvent.EventType, ErrorCode> pEvent);
    void AddListener(Action<IMediaPlayer, MediaPlayerEvent.EventType, ErrorCode> pEvent);
}

/// <summary>Those who hear how a film gets on. They may leave while they are being told; a failing one doesn't stop the others.</summary>
public class MediaPlayerEvent
{
    public enum EventType
    {
        MetaDataReady = 0,
        ReadyToPlay = 1,
        Started = 2,
        FirstFrameReady = 3,
        FinishedPlaying = 4,
        Closing = 5,
        Error = 6,
        LoadFailed = 100,
        DecodeFailed = 200,
    }

    private Action<IMediaPlayer, EventType, ErrorCode>? listeners;

    public void AddListener(Action<IMediaPlayer, EventType, ErrorCode> listener) => listeners += listener;

    public void RemoveListener(Action<IMediaPlayer, EventType, ErrorCode> listener) => listeners -= listener;

    public void Invoke(IMediaPlayer player, EventType type, ErrorCode code)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
        {
            try
            {
                listener(player, type, code);
            }
            catch (Exception e)
            {
                EngineLog.Exception(e, $"a listener of the film \"{player.GetVideoPath()}\"");
            }
        }
    }
}
