using System;
using System.Diagnostics;
using System.IO;
using System.Runtime.InteropServices;
using System.Threading;
using System.Threading.Tasks;
using LibVLCSharp.Shared;

namespace Brimhold.Engine;

/// <summary>
/// An open film. libVLC decodes on its own threads. Calls to it may take long and must not come from its events, so they
/// wait for each other on background threads; the main thread only looks at what there is.
/// </summary>
internal sealed unsafe class VideoDecoder
{
    private const int PixelSize = 4;

    /// <summary>How long a place in the film may take to be found, and then to show. After so many searches a standing film stays as it is.</summary>
    private const int FindingMilliseconds = 2000, ShowingMilliseconds = 300, MostSearches = 4;

    /// <summary>Seconds before the end from which on a standing film has no next picture.</summary>
    private const double LastStep = 0.1;

    private readonly Lock gate = new();

    /// <summary>Set when the library reads from a new place.</summary>
    private readonly ManualResetEventSlim found = new();

    /// <summary>Set when another picture shows since then, or when nobody waits for one.</summary>
    private readonly ManualResetEventSlim changed = new(true);
    private readonly Func<LibVLC, Media> open;

    /// <summary>Of a clip; the library holds it until it is disposed.</summary>
    private readonly MediaInput? source;
    private readonly MediaPlayer.LibVLCVideoLockCb giveRoom;
    private readonly MediaPlayer.LibVLCVideoDisplayCb show;
    private readonly MediaPlayer.LibVLCVideoFormatCb format;
    private readonly MediaPlayer.LibVLCVideoCleanupCb cleanup;
    private Task work = Task.CompletedTask;
    private MediaPlayer? player;
    private Media? media;

    /// <summary>The picture that is being written, and the last complete one.</summary>
    private byte* writing, complete;
    private int width, height;
    private bool isFresh;
    private long timeKnown, knownAt;
    private volatile bool running;
    private volatile bool paused;
    private volatile float volume;
    private int ended, seeks;
    private volatile string? failure;

    private VideoDecoder(Func<LibVLC, Media> open, float volume, MediaInput? source = null)
    {
        (this.open, this.volume, this.source) = (open, volume, source);
        // The library keeps only pointers to them.
        (giveRoom, show, format, cleanup) = (GiveRoom, Show, SetFormat, static (ref _) => { });
    }

    public double FrameRate { get; private set; }

    /// <summary>Seconds.</summary>
    public double Length { get; private set; }

    /// <summary>Why it can't go on.</summary>
    public string? Failure => failure;

    /// <summary>The library tells the time a few times in a second; between them it runs on.</summary>
    public double Time
    {
        get
        {
            var known = Interlocked.Read(ref timeKnown) / 1000.0;
            return running ? Math.Min(known + Stopwatch.GetElapsedTime(Interlocked.Read(ref knownAt)).TotalSeconds, Math.Max(known, Length)) : known;
        }
    }

    /// <summary>The library takes the volume to the third power.</summary>
    private int Percent => (int)MathF.Round(MathF.Cbrt(volume) * 100);

    /// <param name="volume">0 to 1.</param>
    public static VideoDecoder Open(VideoClip clip, bool silent, float volume)
    {
        var source = new StreamMediaInput(new MemoryStream(clip.Bytes));
        return new VideoDecoder(library => new Media(library, source), volume, source).Begin(silent);
    }

    /// <param name="address">A path, or an address with http, https or file.</param>
    /// <inheritdoc cref="Open(VideoClip, bool, float)"/>
    public static VideoDecoder Open(string address, bool silent, float volume) =>
        new VideoDecoder(library => Find(library, address), volume).Begin(silent);

    public void SetPaused(bool value)
    {
        paused = value;
        if (!value)
            EndSearch();
        Do(p => p.SetPause(value));
    }

    /// <param name="value">0 to 1.</param>
    public void SetVolume(float value)
    {
        volume = value;
        Do(p => p.Volume = Percent);
    }

    /// <summary>Also after the end.</summary>
    public void Seek(double seconds)
    {
        SetTime((long)(seconds * 1000));
        var turn = Interlocked.Increment(ref seeks);
        EndSearch();
        Do(p =>
        {
            // Whoever drags a slider asks faster than the library finds a place.
            if (turn != Volatile.Read(ref seeks))
                return;
            if (p.State is VLCState.Ended or VLCState.Stopped)
                p = Play();
            if (paused)
                ShowStanding(p, seconds, turn);
            else
                p.Time = (long)(seconds * 1000);
        });
    }

    /// <summary>True once for each time that the film has come to its end.</summary>
    public bool TakeEnd() => Interlocked.Exchange(ref ended, 0) != 0;

    /// <summary>Hands the latest picture to the texture, if it has not had it yet.</summary>
    public bool TakePicture(ref Texture2D? texture)
    {
        lock (gate)
        {
            if (!isFresh)
                return false;
            isFresh = false;
            if (!texture || texture.Width != width || texture.Height != height)
            {
                EngineObject.DestroyNow(texture);
                texture = new Texture2D(width, height) { Name = "Film" };
            }
            // Films run from the top, textures from the bottom.
            var row = width * PixelSize;
            for (var y = 0; y < height; y++)
                texture.SetBlock(0, height - 1 - y, width, 1, new ReadOnlySpan<byte>(complete + (long)y * row, row));
        }
        texture.Apply();
        return true;
    }

    public void Close()
    {
        Interlocked.Increment(ref seeks);
        EndSearch();
        work = work.ContinueWith(_ =>
        {
            EndPlayer();
            media?.Dispose();
            source?.Dispose();
            lock (gate)
            {
                isFresh = false;
                FreePictures();
            }
        }, TaskScheduler.Default);
    }

    /// <summary>
    /// Standing, the library shows a new place by itself, or only when it steps on, which it can't do at the end. Now and then it does
    /// neither, mostly after it has stood near the end, until it is led there again.
    /// </summary>
    private void ShowStanding(MediaPlayer film, double seconds, int turn)
    {
        var place = (long)(Math.Min(seconds, Math.Max(0, Length - LastStep)) * 1000);
        for (var i = 0; i < MostSearches; i++)
        {
            found.Reset();
            changed.Reset();
            film.Time = place;
            if (!paused || turn != Volatile.Read(ref seeks))
                break;
            found.Wait(FindingMilliseconds);
            if (changed.Wait(ShowingMilliseconds))
                break;
            film.NextFrame();
            if (changed.Wait(ShowingMilliseconds))
                break;
        }
        changed.Set();
    }

    /// <summary>Nobody waits any longer for the place that a standing film was led to.</summary>
    private void EndSearch()
    {
        found.Set();
        changed.Set();
    }

    private static Media Find(LibVLC library, string address)
    {
        var path = address;
        if (address.Contains("://"))
        {
            if (!Uri.TryCreate(address, UriKind.Absolute, out var place) || place.Scheme is not ("http" or "https" or "file"))
                throw new ArgumentException("only files and web addresses are opened");
            if (!place.IsFile)
                return new Media(library, place);
            path = place.LocalPath;
        }
        // Scripts have ways to name any file here.
        var isOurs = Folders.Holds(Folders.PersistentData, path) || Folders.Holds(Folders.PackagedContent, path);
        return isOurs && File.Exists(path) ? new Media(library, path) : throw new FileNotFoundException("there is no such file");
    }

    private VideoDecoder Begin(bool silent)
    {
        work = Task.Run(() =>
        {
            if (VideoLibrary.Get() is not { } library)
            {
                failure = VideoLibrary.Missing;
                return;
            }
            try
            {
                media = open(library);
            }
            catch (Exception e) when (e is IOException or ArgumentException or VLCException)
            {
                failure = e.Message;
                return;
            }
            if (silent)
                media.AddOption(":no-audio");
            Play();
        });
        return this;
    }

    /// <summary>Each round has a player of its own: one that begins again does so at full volume, whatever it was told.</summary>
    private MediaPlayer Play()
    {
        EndPlayer();
        player = new MediaPlayer(media!) { Volume = Percent };
        player.SetVideoFormatCallbacks(format, cleanup);
        player.SetVideoCallbacks(giveRoom, null, show);
        player.Buffering += OnBuffering;
        player.TimeChanged += OnTimeChanged;
        player.LengthChanged += OnLengthChanged;
        player.Playing += OnPlaying;
        player.Paused += OnStanding;
        player.Stopped += OnStanding;
        player.EncounteredError += OnError;
        player.EndReached += OnEnd;
        player.Play();
        return player;
    }

    private void EndPlayer()
    {
        if (player is null)
            return;
        player.Stop();
        // Else the library would keep this object, and with it the film, for as long as the program runs.
        player.Buffering -= OnBuffering;
        player.TimeChanged -= OnTimeChanged;
        player.LengthChanged -= OnLengthChanged;
        player.Playing -= OnPlaying;
        player.Paused -= OnStanding;
        player.Stopped -= OnStanding;
        player.EncounteredError -= OnError;
        player.EndReached -= OnEnd;
        player.Dispose();
        player = null;
    }

    private void OnBuffering(object? sender, MediaPlayerBufferingEventArgs e)
    {
        if (found.IsSet)
            return;
        // Until now it may have shown the old place again.
        changed.Reset();
        found.Set();
    }

    private void OnTimeChanged(object? sender, MediaPlayerTimeChangedEventArgs e) => SetTime(e.Time);

    private void OnLengthChanged(object? sender, MediaPlayerLengthChangedEventArgs e) => Length = e.Length / 1000.0;

    private void OnPlaying(object? sender, EventArgs e) => SetRunning(true);

    private void OnStanding(object? sender, EventArgs e) => SetRunning(false);

    private void OnError(object? sender, EventArgs e) => failure = "it can't be decoded";

    private void OnEnd(object? sender, EventArgs e)
    {
        SetTime((long)(Length * 1000));
        SetRunning(false);
        ended = 1;
    }

    private void Do(Action<MediaPlayer> call)
    {
        work = work.ContinueWith(_ =>
        {
            if (player is not null)
                call(player);
        }, TaskScheduler.Default);
    }

    private void SetTime(long milliseconds)
    {
        Interlocked.Exchange(ref timeKnown, milliseconds);
        Interlocked.Exchange(ref knownAt, Stopwatch.GetTimestamp());
    }

    private void SetRunning(bool value)
    {
        SetTime((long)(Time * 1000));
        running = value;
    }

    private uint SetFormat(ref nint opaque, nint chroma, ref uint wide, ref uint high, ref uint pitch, ref uint lines)
    {
        "RGBA"u8.CopyTo(new Span<byte>((void*)chroma, 4));
        // What is offered has been rounded up to whole blocks; the track knows the film's own size.
        foreach (var track in media!.Tracks)
        {
            if (track.TrackType != TrackType.Video || track.Data.Video.Width == 0 || track.Data.Video.Height == 0)
                continue;
            (wide, high) = (track.Data.Video.Width, track.Data.Video.Height);
            FrameRate = track.Data.Video.FrameRateDen == 0 ? 0 : track.Data.Video.FrameRateNum / (double)track.Data.Video.FrameRateDen;
        }
        (pitch, lines) = (wide * PixelSize, high);
        lock (gate)
        {
            FreePictures();
            (width, height, isFresh) = ((int)wide, (int)high, false);
            // The converter may write a little beyond the last row.
            var size = (nuint)(pitch * lines + 256);
            writing = (byte*)NativeMemory.AlignedAlloc(size, 64);
            complete = (byte*)NativeMemory.AlignedAlloc(size, 64);
        }
        return 1;
    }

    private nint GiveRoom(nint opaque, nint planes)
    {
        *(byte**)planes = writing;
        return 0;
    }

    private void Show(nint opaque, nint picture)
    {
        lock (gate)
        {
            var last = complete;
            complete = writing;
            writing = last;
            isFresh = true;
            if (!changed.IsSet && !Pixels(writing).SequenceEqual(Pixels(complete)))
                changed.Set();
        }
    }

    private ReadOnlySpan<byte> Pixels(byte* start) => new(start, width * height * PixelSize);

    private void FreePictures()
    {
        NativeMemory.AlignedFree(writing);
        NativeMemory.AlignedFree(complete);
        writing = complete = null;
    }
}
