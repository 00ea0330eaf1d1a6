using System;
using System.Runtime.InteropServices;
using System.Threading;
using SDL;
using static SDL.SDL3;

namespace Brimhold.Engine;

/// <summary>Takes what the mixer makes to the loudspeakers, on a thread of its own.</summary>
internal sealed unsafe class SoundOutput : IDisposable
{
    private const int Frames = 480;
    /// <summary>Ready ahead of the device, so that a busy moment isn't heard.</summary>
    private const int QueuedBytes = Frames * 5 * Channels * sizeof(float);
    private const int Channels = 2;

    private readonly Mixer mixer;
    private readonly Thread thread;
    private readonly ManualResetEventSlim awake = new(true);
    private SDL_AudioStream* stream;
    private volatile bool closing;

    private SoundOutput(Mixer mixer, SDL_AudioStream* stream)
    {
        this.mixer = mixer;
        this.stream = stream;
        thread = new Thread(Run) { Name = "Brimhold sound", IsBackground = true, Priority = ThreadPriority.AboveNormal };
        thread.Start();
    }

    /// <param name="audible">false: time passes for all sounds, but nobody hears them.</param>
    public static SoundOutput? Open(Mixer mixer, bool audible)
    {
        if (audible)
        {
            QuietAlsa();
            var found = OpenStream();
            if (found is not null)
                return new SoundOutput(mixer, found);
            EngineLog.Warn($"There is no sound device, so nothing will be heard: {SDL_GetError()}");
        }
        SDL_SetHint(SDL_HINT_AUDIO_DRIVER, "dummy");
        var silent = OpenStream();
        SDL_ResetHint(SDL_HINT_AUDIO_DRIVER);
        return silent is null ? null : new SoundOutput(mixer, silent);
    }

    public bool IsSuspended => !awake.IsSet;

    public void Suspend()
    {
        awake.Reset();
        SDL_PauseAudioStreamDevice(stream);
    }

    public void Wake()
    {
        SDL_ResumeAudioStreamDevice(stream);
        awake.Set();
    }

    public void Dispose()
    {
        closing = true;
        awake.Set();
        thread.Join();
        SDL_DestroyAudioStream(stream);
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
        awake.Dispose();
    }

    private static SDL_AudioStream* OpenStream()
    {
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO))
            return null;
        var form = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = Channels, freq = Mixer.Rate };
        var opened = SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &form, null, 0);
        if (opened is not null && SDL_ResumeAudioStreamDevice(opened))
            return opened;
        if (opened is not null)
            SDL_DestroyAudioStream(opened);
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
        return null;
    }

    /// <summary>ALSA tells the console at length what it misses; SDL tells the reason in a few words.</summary>
    private static void QuietAlsa()
    {
        if (!OperatingSystem.IsLinux() || !NativeLibrary.TryLoad("libasound.so.2", out var library)
            || !NativeLibrary.TryGetExport(library, "snd_lib_error_set_handler", out var setHandler))
            return;
        ((delegate* unmanaged<delegate* unmanaged<byte*, int, byte*, int, byte*, void>, int>)setHandler)(&Ignore);
    }

    [UnmanagedCallersOnly]
    private static void Ignore(byte* file, int line, byte* function, int error, byte* text)
    {
    }

    private void Run()
    {
        var buffer = new float[Frames * Channels];
        while (!closing)
        {
            awake.Wait();
            if (SDL_GetAudioStreamQueued(stream) >= QueuedBytes)
            {
                Thread.Sleep(3);
                continue;
            }
            mixer.Mix(buffer);
            fixed (float* samples = buffer)
                SDL_PutAudioStreamData(stream, (nint)samples, buffer.Length * sizeof(float));
        }
    }
}
