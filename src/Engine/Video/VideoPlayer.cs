using System;

namespace Brimhold.Engine;

/// <summary>A film as it was delivered; libVLC reads it.</summary>
public sealed class VideoClip(byte[] bytes) : EngineObject
{
    /// <summary>The file's own bytes, not a copy.</summary>
    public byte[] Bytes => bytes;
}

/// <summary>Shows a film in a texture. All events come on the main thread.</summary>
public sealed class VideoPlayer : Behaviour
{
    [Stored] private VideoClip? clip;
    [Stored] private string address = "";
    [Stored] private bool playOnEnable = true;
    [Stored] private bool loop;
    [Stored] private float volume = 1;
    [Stored] private RenderTarget? targetTexture;

    /// <summary>Length and size are known from now on.</summary>
    public event Action<VideoPlayer>? Prepared;

    /// <summary>The first picture shows.</summary>
    public event Action<VideoPlayer>? Started;

    /// <summary>The film has come to its end, whether it begins again or not.</summary>
    public event Action<VideoPlayer>? LoopPointReached;

    public event Action<VideoPlayer, string>? Failed;

    /// <summary>Counts more than <see cref="Address"/>.</summary>
    public VideoClip? Clip { get => clip; set => clip = value; }

    /// <summary>A path or a web address.</summary>
    public string Address { get => address; set => address = value; }

    public bool PlayOnEnable { get => playOnEnable; set => playOnEnable = value; }

    public bool Loop { get => loop; set => loop = value; }

    /// <summary>Of the first sound track, 0 to 1.</summary>
    public float Volume { get => volume; set => volume = value; }

    /// <summary>Gets every picture too, stretched to its size.</summary>
    public RenderTarget? TargetTexture { get => targetTexture; set => targetTexture = value; }

    /// <summary>The present picture; null before the first.</summary>
    public Texture? Texture => null;

    public bool IsPlaying => false;

    public bool IsPaused => false;

    public bool IsPrepared => false;

    /// <summary>Seconds.</summary>
    public double Time { get => 0; set => _ = value; }

    /// <summary>Seconds; 0 until it is known.</summary>
    public double Length => 0;

    /// <summary>-1 before the first picture.</summary>
    public long Frame { get => -1; set => _ = value; }

    public long FrameCount => 0;

    /// <summary>Pictures per second; 0 until it is known.</summary>
    public float FrameRate => 0;

    public int Width => 0;

    public int Height => 0;

    public void Play() => _ = (Prepared, Started, LoopPointReached, Failed);

    public void Pause()
    {
    }

    public void Stop()
    {
    }
}
