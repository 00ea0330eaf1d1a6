using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Media;

/// <summary>
/// Shows a film in the interface. It appears over a quarter of a second, while the poster before it fades. Without an address of its own it
/// waits for somebody to call <see cref="Play(string, bool, bool, float, Action{MediaPlayerEvent.EventType})"/>. Switched off, it closes the film.
/// </summary>
public class UIVideo : RawImage
{
    private const float ALPHA_TIME = 0.25f;

    /// <summary>All that are switched on. Several may show the same film.</summary>
    private static readonly List<UIVideo> active = [];

    /// <summary>Plays whenever the element appears.</summary>
    public string url = "";

    public bool bLoop = true;

    /// <summary>The address begins in the player's data folder, else in the packaged content.</summary>
    public bool bPersistentPath;

    public bool bErasure = true;

    /// <summary>The element's colour, but for its alpha. Materials that cut out a background take it; the usual ones want white.</summary>
    public Color erasureColor = new(0, 1, 0);

    /// <summary>Seconds.</summary>
    public float delayPlay;

    /// <summary>The poster: seen until the film shows.</summary>
    public Graphic? defaultShow;

    private string? m_strUrl;
    private float m_fDelayPlay;
    private bool m_bVideoLoop = true, m_bPersistentPath;
    private IMediaPlayer? m_VideoPlayer;
    private Action<MediaPlayerEvent.EventType>? m_pCallback;
    private float m_fAlphaTime;
    private Tween? posterFade;

    /// <summary>The film may have been closed by somebody else who showed it, too.</summary>
    private IMediaPlayer? Player => m_VideoPlayer is EngineObject { IsDestroyed: true } ? m_VideoPlayer = null : m_VideoPlayer;

    public IMediaPlayer? GetVideoPlayer() => Player;

    public bool IsPlaying() => Player?.IsPlaying() == true;

    public void SeekTime(float time) => Player?.Seek(time * 1000);

    public void StartVideo()
    {
        m_fAlphaTime = ALPHA_TIME;
        SetAlpha(0);
        if (defaultShow)
        {
            posterFade?.Kill();
            posterFade = Tweens.Fade(defaultShow, 1, ALPHA_TIME).IgnoreTimeScale();
        }
        if (url.Length > 0)
            Play(url, bPersistentPath, bLoop, delayPlay, null);
    }

    /// <summary>Plays a film of the content, by its name.</summary>
    public void PlayWithVideoName(string assetName, bool bLoop, float fDelayPlay, Action<MediaPlayerEvent.EventType>? pCallback) =>
        Play(VideoController.PrepareForPlayWithName(assetName), true, bLoop, fDelayPlay, pCallback);

    /// <summary>Asked for the film that it already shows, or is about to, it changes nothing.</summary>
    /// <param name="fDelayPlay">Seconds of game time.</param>
    /// <returns>false when nothing will come</returns>
    public bool Play(string? video, bool bPersistentPath, bool bLoop, float fDelayPlay, Action<MediaPlayerEvent.EventType>? pCallback)
    {
        if (string.IsNullOrEmpty(video))
        {
            pCallback?.Invoke(MediaPlayerEvent.EventType.Error);
            return false;
        }
        var isPending = m_fDelayPlay >= 0;
        if (video == m_strUrl && (isPending || Player?.GetVideoPath() == video))
            return true;
        (m_strUrl, m_fDelayPlay, m_bVideoLoop, m_bPersistentPath, m_pCallback) = (video, fDelayPlay, bLoop, bPersistentPath, pCallback);
        return fDelayPlay > 0 || DelayPlay();
    }

    public bool Play(VideoClip? videoClip, bool bLoop, Action<MediaPlayerEvent.EventType>? onCallback)
    {
        if (!videoClip)
        {
            onCallback?.Invoke(MediaPlayerEvent.EventType.Error);
            return false;
        }
        delayPlay = 0;
        // What was asked for before must not take the clip's place.
        (m_strUrl, m_fDelayPlay, m_bVideoLoop, m_pCallback) = (null, -1, bLoop, onCallback);
        return Begin(videoClip.Name, () => VideoController.PlayVideo(videoClip, true));
    }

    public void Stop()
    {
        Leave();
        (m_strUrl, m_pCallback, m_fDelayPlay, m_fAlphaTime) = (null, null, 0, 0);
        ShowPoster();
        SetAlpha(0);
    }

    /// <summary>Takes the present picture and goes on with the fade.</summary>
    /// <param name="alphaFactor">How visible the film becomes.</param>
    public void SyncTexture(IMediaPlayer player, float alphaFactor)
    {
        Texture = player.GetTexture(0);
        if (Texture is null)
        {
            SetAlpha(0);
            return;
        }
        if (m_fAlphaTime <= 0)
            return;
        m_fAlphaTime -= Time.UnscaledDeltaTime;
        var part = Math.Clamp(1 - m_fAlphaTime / ALPHA_TIME, 0, 1);
        posterFade?.Kill();
        if (defaultShow && defaultShow.Color.a > 0)
            SetAlpha(defaultShow, float.Lerp(defaultShow.Color.a, 0, part));
        SetAlpha(float.Lerp(Color.a, player.GetAlhpa(true) * alphaFactor, part));
    }

    protected override void Awake()
    {
        base.Awake();
        SetAlpha(0);
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        active.Add(this);
        StartVideo();
    }

    protected override void OnDisable()
    {
        active.Remove(this);
        Stop();
        base.OnDisable();
    }

    protected override void Update()
    {
        if (m_fDelayPlay >= 0)
        {
            m_fDelayPlay -= Time.DeltaTime;
            if (m_fDelayPlay <= 0)
                DelayPlay();
        }
        if (Player is { } player)
            SyncTexture(player, 1);
        else if (Texture is { IsDestroyed: true })
            HidePicture();
    }

    private bool DelayPlay()
    {
        m_fDelayPlay = -1;
        return m_strUrl is { } path && Begin(path, () => VideoController.PlayVideo(path, m_bPersistentPath, true));
    }

    private bool Begin(string path, Func<IMediaPlayer?> open)
    {
        m_fAlphaTime = ALPHA_TIME;
        if (Player is { } former)
        {
            if (former.GetVideoPath() == path)
                return true;
            Leave();
        }
        SetAlpha(0);
        ShowPoster();
        if (VideoController.GetMaterialDefines() is { } keyword)
            Material.EnableKeyword(keyword);
        if (open() is { } player)
        {
            m_VideoPlayer = player;
            player.SetLooping(m_bVideoLoop);
            player.AddListener(OnVideoEvent);
            return true;
        }
        var callback = m_pCallback;
        m_pCallback = null;
        callback?.Invoke(MediaPlayerEvent.EventType.Error);
        return false;
    }

    /// <summary>Closes the film, unless another element shows it, too: a new screen may have opened before this one goes.</summary>
    private void Leave()
    {
        var left = Player;
        m_VideoPlayer = null;
        if (left is null)
            return;
        left.RemoveListener(OnVideoEvent);
        if (!active.Exists(other => ReferenceEquals(other.m_VideoPlayer, left)))
            VideoController.StopVideo(left);
    }

    private void OnVideoEvent(IMediaPlayer player, MediaPlayerEvent.EventType type, ErrorCode code)
    {
        if (!ReferenceEquals(player, m_VideoPlayer))
            return;
        // First, so that the callback can play the next film.
        if (type is MediaPlayerEvent.EventType.FinishedPlaying or MediaPlayerEvent.EventType.Closing or MediaPlayerEvent.EventType.Error)
            m_VideoPlayer = null;
        m_pCallback?.Invoke(type);
    }

    /// <summary>The film has gone with its last picture, in whose place there would be plain white.</summary>
    private void HidePicture()
    {
        Texture = null;
        SetAlpha(0);
    }

    private void ShowPoster()
    {
        posterFade?.Kill();
        if (defaultShow)
            SetAlpha(defaultShow, 1);
    }

    private void SetAlpha(float alpha) => Color = new Color(erasureColor.r, erasureColor.g, erasureColor.b, alpha);

    private static void SetAlpha(Graphic graphic, float alpha) => graphic.Color = graphic.Color with { a = alpha };
}
