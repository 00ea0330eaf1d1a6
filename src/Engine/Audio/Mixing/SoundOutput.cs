using System;
using System.Diagnostics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Threading;
using System.Threading.Tasks;
using SDL;
using static SDL.SDL3;

namespace Brimhold.Engine;

/// <summary>
/// Lets the sound device fetch what the mixer makes. That happens on the device's own thread, which SDL puts before others where the system allows it:
/// a thread between the two would be one more that comes late when the machine is busy.
/// </summary>
internal sealed unsafe class SoundOutput : IDisposable
{
    private const int Channels = 2;

    /// <summary>Milliseconds.</summary>
    private const int Patience = 500;

    /// <summary>SDL looks for news of devices whenever somebody asks it for events, and mustn't lose them meanwhile.</summary>
    public static readonly Lock Polling = new();

    private readonly Mixer mixer;
    private readonly SoundReserve reserve = new();
    private readonly float[] buffer = new float[480 * Channels];
    private readonly Lock opening = new();
    private GCHandle self;
    private SDL_AudioStream* stream;
    /// <summary>Milliseconds that the device was asked to hold.</summary>
    private int ready;
    /// <summary>Frames that it holds besides those that it fetches at once.</summary>
    private int held;
    private bool audible, suspended, closed;
    /// <summary>The device is gone with its server, and only time passes until there is one again.</summary>
    private bool lost;
    private string? driver;
    private int silent;

    private SoundOutput(Mixer mixer, bool audible)
    {
        this.mixer = mixer;
        this.audible = audible;
        self = GCHandle.Alloc(this);
    }

    /// <param name="audible">false: time passes for all sounds, but nobody hears them.</param>
    public static SoundOutput? Open(Mixer mixer, bool audible)
    {
        var output = new SoundOutput(mixer, audible);
        output.OpenDevice();
        if (output.stream is not null)
            return output;
        output.Dispose();
        return null;
    }

    public void Suspend()
    {
        lock (opening)
        {
            suspended = true;
            SDL_PauseAudioStreamDevice(stream);
        }
    }

    public void Wake()
    {
        lock (opening)
        {
            suspended = false;
            reserve.Rest();
            SDL_ResumeAudioStreamDevice(stream);
        }
    }

    public void Dispose()
    {
        lock (opening)
        {
            closed = true;
            SDL_DestroyAudioStream(stream);
            SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
        }
        self.Free();
    }

    private void OpenDevice()
    {
        if (audible)
        {
            QuietAlsa();
            ready = reserve.Milliseconds;
            SDL_SetHint(SDL_HINT_AUDIO_DEVICE_SAMPLE_FRAMES, $"{ready * Mixer.Rate / 1000}");
            stream = OpenStream();
            // The hint stays, since SDL opens another device by itself when the player changes over to one.
            if (stream is not null)
            {
                driver = SDL_GetCurrentAudioDriver();
                return;
            }
            EngineLog.Warn($"There is no sound device, so nothing will be heard: {SDL_GetError()}");
            Quit();
            audible = lost = driver is not null; // one that was there may come back
        }
        OpenWith("dummy");
    }

    /// <summary>The sound may go over to it now. That takes a moment, but the machine need not be busy.</summary>
    public void DeviceAdded() => reserve.Rest();

    /// <summary>SDL goes over to another device by itself, and then lets go of the one that has gone. It can't if the sound server has ended.</summary>
    public void DeviceRemoved(SDL_AudioDeviceID device) => Task.Delay(Patience).ContinueWith(_ => BeginAnew(device), TaskScheduler.Default);

    /// <summary>SDL finds the devices of the next sound server only by beginning anew.</summary>
    /// <param name="gone">Nothing happens unless SDL still plays to this device.</param>
    private void BeginAnew(SDL_AudioDeviceID? gone = null)
    {
        lock (opening)
        {
            if (closed || !audible || (gone is { } device && SDL_GetAudioDeviceName(device) is null))
                return;
            SDL_DestroyAudioStream(stream);
            Quit();
            // Another driver might take the device away from a server that is just beginning.
            OpenWith(driver!);
            lost = stream is null;
            if (!lost)
                return;
            // A server may be there before its devices are.
            Quit();
            OpenWith("dummy");
        }
    }

    private static void Quit()
    {
        lock (Polling)
            SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
    }

    private void OpenWith(string name)
    {
        SDL_SetHintWithPriority(SDL_HINT_AUDIO_DRIVER, name, SDL_HintPriority.SDL_HINT_OVERRIDE);
        stream = OpenStream();
        SDL_ResetHint(SDL_HINT_AUDIO_DRIVER);
    }

    private SDL_AudioStream* OpenStream()
    {
        if (SDL_WasInit(SDL_InitFlags.SDL_INIT_AUDIO) == 0 && !SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO))
            return null;
        var form = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = Channels, freq = Mixer.Rate };
        var opened = SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &form, &Fetch, GCHandle.ToIntPtr(self));
        if (opened is null)
            return null;
        int frames;
        SDL_GetAudioDeviceFormat(SDL_GetAudioStreamDevice(opened), &form, &frames);
        held = frames;
        reserve.Rest();
        if (suspended || SDL_ResumeAudioStreamDevice(opened))
            return opened;
        SDL_DestroyAudioStream(opened);
        return null;
    }

    /// <summary>A device takes only at its opening how much it shall hold.</summary>
    private void Deepen()
    {
        lock (opening)
        {
            if (closed || lost || ready == reserve.Milliseconds)
                return;
            SDL_DestroyAudioStream(stream);
            OpenDevice();
        }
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

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Fetch(nint output, SDL_AudioStream* stream, int missing, int wanted) =>
        ((SoundOutput)GCHandle.FromIntPtr(output).Target!).Fetch(stream, missing, wanted);

    private void Fetch(SDL_AudioStream* into, int missing, int wanted)
    {
        var frames = held + wanted / (Channels * sizeof(float));
        if (audible && !lost && reserve.Fetch(Stopwatch.GetElapsedTime(0).TotalMilliseconds, frames * 1000.0 / Mixer.Rate))
            ThreadPool.QueueUserWorkItem(static o => o.Deepen(), this, false);
        if (lost && (silent += missing / (Channels * sizeof(float))) > 2 * Mixer.Rate)
        {
            silent = 0;
            ThreadPool.QueueUserWorkItem(static o => o.BeginAnew(), this, false);
        }
        fixed (float* samples = buffer)
        {
            for (var size = buffer.Length * sizeof(float); missing > 0; missing -= size)
            {
                mixer.Mix(buffer);
                SDL_PutAudioStreamData(into, (nint)samples, size);
            }
        }
    }
}
