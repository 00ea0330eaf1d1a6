using System;

namespace Brimhold.Engine;

/// <summary>Shows a film in a texture. All events come on the main thread.</summary>
public sealed class VideoPlayer : Behaviour
{
    [Stored] private VideoClip? clip;
    [Stored] private string address = "";
    [Stored] private bool playOnEnable = true;
    [Stored] private bool loop;
    [Stored] private float volume = 1;
    [Stored] private RenderTarget? targetTexture;
    [Stored] private Renderer? screen;

    private VideoDecoder? decoder;
    private Texture2D? picture;
    private Playing state;
    private bool copyDue, pausedWithGame;

    private enum Playing
    {
        No,
        Yes,
        Paused,
        /// <summary>The last picture stays.</summary>
        Ended,
    }

    /// <summary>Length and size are known from now on.</summary>
    public event Action<VideoPlayer>? Prepared;

    /// <summary>The first picture shows.</summary>
    public event Action<VideoPlayer>? Started;

    /// <summary>The film has come to its end, whether it begins again or not.</summary>
    public event Action<VideoPlayer>? LoopPointReached;

    public event Action<VideoPlayer, string>? Failed;

    /// <summary>Counts more than <see cref="Address"/>. Another film shows from the next <see cref="Play"/> on.</summary>
    public VideoClip? Clip
    {
        get => clip;
        set
        {
            Stop();
            clip = value;
        }
    }

    /// <summary>A path or a web address.</summary>
    [HiddenFromScripts]
    public string Address
    {
        get => address;
        set
        {
            Stop();
            address = value;
        }
    }

    public bool PlayOnEnable { get => playOnEnable; set => playOnEnable = value; }

    public bool Loop { get => loop; set => loop = value; }

    /// <summary>Of the first sound track, 0 to 1.</summary>
    public float Volume
    {
        get => volume;
        set
        {
            volume = Math.Clamp(value, 0, 1);
            decoder?.SetVolume(volume);
        }
    }

    /// <summary>Gets every picture too, stretched to its size.</summary>
    public RenderTarget? TargetTexture { get => targetTexture; set => targetTexture = value; }

    /// <summary>Shows the film as its <c>_MainTex</c>, from the first picture on.</summary>
    public Renderer? Screen { get => screen; set => screen = value; }

    /// <summary>The present picture; null before the first.</summary>
    public Texture? Texture => IsPrepared ? picture : null;

    public bool IsPlaying => state == Playing.Yes;

    public bool IsPaused => state == Playing.Paused;

    public bool IsPrepared { get; private set; }

    /// <summary>Seconds.</summary>
    public double Time
    {
        get => decoder?.Time ?? 0;
        set
        {
            decoder?.Seek(Math.Clamp(value, 0, Length > 0 ? Length : double.MaxValue));
            if (state == Playing.Ended)
                state = Playing.Yes;
        }
    }

    /// <summary>Seconds; 0 until it is known.</summary>
    public double Length => decoder?.Length ?? 0;

    /// <summary>-1 before the first picture.</summary>
    public long Frame
    {
        get => IsPrepared ? (long)Math.Min(Time * FrameRate + 1e-3, Math.Max(0, FrameCount - 1)) : -1;
        set
        {
            if (FrameRate > 0)
                Time = value / FrameRate;
        }
    }

    public long FrameCount => (long)Math.Round(Length * FrameRate);

    /// <summary>Pictures per second; 0 until it is known.</summary>
    public double FrameRate => decoder?.FrameRate ?? 0;

    public int Width => IsPrepared ? picture!.Width : 0;

    public int Height => IsPrepared ? picture!.Height : 0;

    /// <summary>Begins, or goes on after a pause.</summary>
    public void Play()
    {
        RequireAlive();
        if (state == Playing.Yes)
            return;
        if (decoder is null)
            Open();
        else if (state == Playing.Paused)
            decoder.SetPaused(false);
        else
            decoder.Seek(0);
        state = Playing.Yes;
    }

    public void Pause()
    {
        if (state != Playing.Yes)
            return;
        decoder?.SetPaused(true);
        state = Playing.Paused;
    }

    /// <summary>Closes the film.</summary>
    public void Stop()
    {
        decoder?.Close();
        (decoder, state, IsPrepared, copyDue) = (null, Playing.No, false, false);
    }

    protected internal override void OnEnable()
    {
        if (playOnEnable && (clip || address.Length > 0))
            Play();
    }

    protected internal override void OnDisable() => Stop();

    protected internal override void OnApplicationPause(bool paused)
    {
        if (paused && IsPlaying)
        {
            Pause();
            pausedWithGame = true;
        }
        else if (!paused && pausedWithGame)
        {
            pausedWithGame = false;
            if (IsPaused)
                Play();
        }
    }

    protected override void OnRelease() => DestroyNow(picture);

    protected internal override void Update()
    {
        if (decoder is not { } shown)
            return;
        if (shown.Failure is { } reason)
        {
            Fail(reason);
            return;
        }
        if (shown.TakePicture(ref picture))
        {
            copyDue = true;
            if (!IsPrepared)
            {
                IsPrepared = true;
                ShowOnScreen();
                Raise(Prepared);
                Raise(Started);
            }
        }
        CopyToTarget();
        // The listeners may have closed it.
        if (!ReferenceEquals(decoder, shown) || !shown.TakeEnd())
            return;
        if (!IsPrepared)
        {
            Fail("it has no picture that can be decoded");
            return;
        }
        state = Playing.Ended;
        Raise(LoopPointReached);
        if (loop && state == Playing.Ended && ReferenceEquals(decoder, shown))
            Play();
    }

    private void Open()
    {
        // Whoever runs unseen on purpose makes no noise either.
        var silent = !SoundEngine.IsAudible;
        decoder = clip is { destroyed: false } film
            ? VideoDecoder.Open(film, silent, volume)
            : VideoDecoder.Open(Folders.Resolve(address), silent, volume);
    }

    private void ShowOnScreen()
    {
        if (!screen)
            return;
        var block = new MaterialBlock();
        screen.GetBlock(block);
        block.SetTexture("_MainTex", picture);
        screen.SetBlock(block);
    }

    private void CopyToTarget()
    {
        // The pipeline can copy once it has drawn a frame.
        if (!copyDue || !targetTexture || !Graphics.IsAvailable || Engine.Time.FrameCount < 2)
            return;
        copyDue = false;
        RenderSystem.Context.Copy(picture, targetTexture);
    }

    private void Fail(string reason)
    {
        var what = clip is { destroyed: false } film ? film.Name : address;
        Stop();
        EngineLog.Error($"The film \"{what}\" on \"{Name}\" doesn't play: {reason}");
        foreach (var listener in Delegate.EnumerateInvocationList(Failed))
            Guarded(() => listener(this, reason));
    }

    private void Raise(Action<VideoPlayer>? listeners)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
            Guarded(() => listener(this));
    }

    private void Guarded(Action call)
    {
        try
        {
            call();
        }
        catch (Exception e)
        {
            EngineLog.Exception(e, $"a listener of the film on \"{Name}\"");
        }
    }
}
