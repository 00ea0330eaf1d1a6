/*
 * Plays film files through a Java wrapper object and a native library that share a player number.
 * Awake prepares the platform; the first OpenVideoFromFile calls Init, which makes the wrapper and
 * takes a number, and later films use both again until Dispose gives them back. The wrapper isn't
 * listened to: Update asks it for its state in each frame and passes changes on through Tell. Work
 * for the drawing thread goes out as numbered events, which OnRenderEvent can receive back.
 */
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Media;

/// <summary>What the native library is asked to do for a film, on the thread that draws.</summary>
public enum NativePlayerEvent
{
    /// <summary>
    /// These values are sent to the library within the event number and compared in OnRenderEvent,
    /// so they can't be renumbered on this side alone.
    /// </summary>
    Setup = 1,
    Prepare = 2,
    Render = 3,
    Resume = 4,
    Destroy = 5,
}

/// <summary>
/// Plays films with the phone's own player, reached through its Java wrapper. The wrapper decodes into a texture of the graphics card,
/// which a native library fills.
/// </summary>
public partial class NativeVideoPlayer : FilmPlayer
{
    /// <summary>By which the wrapper calls back.</summary>
    internal const string ListenerInterface = "game.brimhold.client.VideoListener";

    internal static string WrapperClass = "game.brimhold.client.VideoWrapper";

    /// <summary>An event has room for one byte.</summary>
    private const int MostPlayers = 256;

    private const int VideoClassId = 2;

    /// <summary>
    /// Numbers of disposed players. Init turns to them only when all 256 fresh ones have been given
    /// out.
    /// </summary>
    private static readonly Queue<int> freedIndices = [];
    private static bool s_bInitialised;
    private static string s_Version = "Plug-in not yet initialised";
    private static int ms_VideoIndex;
    /// <summary>
    /// Shared by all players. While it is 0, as when the library isn't installed, IssuePluginEvent
    /// sends nothing.
    /// </summary>
    private static nint _nativeFunction_RenderEvent;

    public bool useFastOesPath, showPosterFrame;

    private JavaObject? m_Video;
    /// <summary>
    /// m_bResumeCall is raised when the game comes back and taken down by the next Render.
    /// </summary>
    private bool m_AutoStart, m_UseFastOesPath, m_WasPlayingOnPause, m_bResumeCall;
    /// <summary>
    /// -1 means that no number is held, and so there is none to give back.
    /// </summary>
    private int m_iPlayerIndex = -1;

    /// <summary>Whether this device has the wrapper. A desktop hasn't.</summary>
    public static bool IsAvailable => JavaClasses.Has(WrapperClass);

    protected override bool HasPlayer => m_Video is not null;

    protected override bool HasPicture => m_Texture && GetTextureFrameCount() > 0;

    public static string GetVersion() => s_Version;

    public override void Play() => m_Video?.Call("Play");
    public override void Pause() => m_Video?.Call("Pause");
    public override void Stop() => m_Video?.Call("Stop");
    public override void SetLooping(bool bLooping) => m_Video?.Call("SetLooping", bLooping);
    public override void SetVolume(float volume) => m_Video?.Call("SetVolume", volume);
    public override bool IsLooping() => Ask<bool>("IsLooping");
    public override bool IsPlaying() => Ask<bool>("GetIsPlaying");
    public override bool IsPaused() => Ask<bool>("IsPaused");
    public override bool IsFinished() => Ask<bool>("IsFinished");
    public override bool IsPrepared() => IsBuffering();
    public override bool CanPlay() => Ask<bool>("CanPlay");
    public bool IsBuffering() => Ask<bool>("IsBuffering");
    public override float GetVolume() => Ask<float>("GetVolume");
    public override float GetCurrentTimeMs() => (float)(Ask<double>("GetPlaybackPosition") * 1000);
    public int GetTextureFrameCount() => Ask<int>("GetFrameCount");
    public override float GetPlaybackRate() => 0;
    public override bool HasMetaData() => m_DurationMs > 0 && m_Width > 0 && m_Height > 0;
    public override Texture? GetTexture(int index) => HasPicture ? m_Texture : null;
    public void SetAutoStart(bool bAuto) => m_AutoStart = bAuto;
    public void SetOptions(bool useFastOesPath, bool showPosterFrame) => m_UseFastOesPath = useFastOesPath;

    public override void Seek(float timeMs)
    {
        // The wrapper takes the position as a share of the length: 30000 of 120000 ms becomes
        // 0.25. The cast applies to timeMs alone, so the division keeps its fraction. While the
        // length is unknown nothing happens, which also holds for Rewind.
        if (m_DurationMs > 0)
            m_Video?.Call("SetPlaybackPosition", (int)timeMs / m_DurationMs);
    }

    /// <summary>
    /// Clips are refused without touching the film that is open.
    /// </summary>
    public override bool OpenVideo(VideoClip? videoClip)
    {
        EngineLog.Error("unsupport");
        return false;
    }

    public override bool OpenVideoFromFile(string path, bool bPersistentRoot, bool bAutoPlay, long offset, string? httpHeaderJson)
    {
        CloseVideo();
        if (FindFile(path, bPersistentRoot) is not { } file)
            return false;
        // Closing keeps the wrapper, so this is only needed for the first film or after Dispose.
        // The two options are therefore read only then.
        if (m_Video is null)
            Init(useFastOesPath, showPosterFrame);
        BeginCourse();
        // Init leaves it null when all numbers are in use.
        if (m_Video is null)
            return false;
        m_VideoPath = path;
        var isOpen = m_Video.Call<bool>("OpenVideoFromFile", file, offset, httpHeaderJson);
        if (isOpen)
        {
            // Set only now, because CloseVideo above has cleared it. Update tries Play once more
            // as soon as CanPlay answers true.
            m_AutoStart = bAutoPlay;
            IssuePluginEvent(NativePlayerEvent.Prepare);
            if (m_AutoStart)
                Play();
            StartRenderRoutine();
        }
        EngineLog.Write($"{file} -- {isOpen}");
        return isOpen;
    }

    public override void CloseVideo()
    {
        if (m_VideoOpened)
        {
            m_VideoOpened = false; // first, for a listener may close it, too
            Raise(MediaPlayerEvent.EventType.Closing);
        }
        // Comes after Closing, so that its listeners can still see the last picture and its size.
        DropTexture();
        (m_Width, m_Height, m_DurationMs, m_AutoStart, _lastError, m_AlphaCurve) = (0, 0, 0, false, ErrorCode.None, null);
        // The wrapper is only stopped, not released, and waits for the next film.
        Stop();
        CoreNavtive.OnRenderEventCallback -= OnRenderEvent;
    }

    public override void Dispose()
    {
        CoreNavtive.OnRenderEventCallback -= OnRenderEvent;
        // A second Dispose finds -1 here and null below, so the number can't enter the queue
        // twice.
        if (m_iPlayerIndex >= 0)
        {
            // Must be sent while the number is still held, since IssuePluginEvent packs it into
            // the event.
            IssuePluginEvent(NativePlayerEvent.Destroy);
            freedIndices.Enqueue(m_iPlayerIndex);
            m_iPlayerIndex = -1;
        }
        m_Video?.Call("SetDeinitialiseFlagged");
        m_Video?.Dispose();
        m_Video = null;
        DropTexture();
    }

    /// <summary>Takes a wrapper, and one of the library's numbers for it.</summary>
    public void Init(bool useFastOesPath, bool showPosterFrame)
    {
        if (ms_VideoIndex == MostPlayers && freedIndices.Count == 0)
        {
            EngineLog.Error($"No more than {MostPlayers} films can be open");
            return;
        }
        // Expects that no wrapper is held, as OpenVideoFromFile makes sure: wrapper and number are
        // overwritten without being given back.
        m_Video = new JavaObject(WrapperClass);
        // The check above guarantees a number: either a fresh one from 0 to 255 is left or the
        // queue isn't empty.
        m_iPlayerIndex = ms_VideoIndex < MostPlayers ? ms_VideoIndex++ : freedIndices.Dequeue();
        CoreNavtive.OnRenderEventCallback += OnRenderEvent;
        m_Video.Call("Initialise", MetalAPI.s_ActivityContext, m_iPlayerIndex);
        CoreNavtive.SetVideoJavaClass(m_iPlayerIndex, VideoClassId);
        m_UseFastOesPath = useFastOesPath;
        var listener = new AndroidVideoMessage();
        listener.SetPlayer(this);
        m_Video.Call("SetPlayerCallback", listener);
        // Sent last, when the wrapper and the library have both been given the number that the
        // event carries.
        IssuePluginEvent(NativePlayerEvent.Setup);
    }

    protected override void Awake() => InitialisePlatform();

    protected override void Update()
    {
        if (m_Video is null)
            return;
        // m_AutoStartTriggered limits this to one start per film, so a later pause isn't undone in
        // the next frame.
        if (m_VideoOpened && m_AutoStart && !m_AutoStartTriggered && CanPlay())
        {
            m_AutoStartTriggered = true;
            Play();
        }
        if (CanPlay())
            StartRenderRoutine();
        if (_lastError != ErrorCode.None)
            Raise(MediaPlayerEvent.EventType.Error, _lastError);
        // Asked before the flags are lowered below, so an end already told isn't repeated while
        // the film stands still.
        Tell(MediaPlayerEvent.EventType.FinishedPlaying, ref m_EventFired_FinishedPlaying);
        // Unlike the other steps these two can come again: after a halt the next start is told
        // anew, and a film that plays again may finish again.
        if (!IsPlaying())
            m_EventFired_Started = false;
        else if (!IsFinished())
            m_EventFired_FinishedPlaying = false;
        Tell(MediaPlayerEvent.EventType.MetaDataReady, ref m_EventFired_MetaDataReady);
        Tell(MediaPlayerEvent.EventType.ReadyToPlay, ref m_EventFired_ReadyToPlay);
        Tell(MediaPlayerEvent.EventType.Started, ref m_EventFired_Started);
        Tell(MediaPlayerEvent.EventType.FirstFrameReady, ref m_EventFired_FirstFrameReady);
    }

    protected override void OnApplicationPause(bool paused)
    {
        if (paused)
        {
            // Remembered so that a film already paused before the game went to the background
            // stays paused on return.
            m_WasPlayingOnPause = IsPlaying();
            if (m_WasPlayingOnPause)
                Pause();
            return;
        }
        if (!m_WasPlayingOnPause)
            return;
        Play();
        (m_bResumeCall, m_WasPlayingOnPause) = (true, false);
    }

    private static void InitialisePlatform()
    {
        // Must come before GetRenderEventFunc, which answers 0 until the library has been loaded.
        CoreNavtive.Init();
        MetalAPI.FindActivity();
        if (s_bInitialised)
            return;
        s_bInitialised = true;
        // Made only to ask for the version and released when the method ends; films get their own
        // in Init.
        using var wrapper = new JavaObject(WrapperClass);
        s_Version = wrapper.CallStatic<string>("GetPluginVersion");
        _nativeFunction_RenderEvent = CoreNavtive.GetRenderEventFunc();
    }

    /// <summary>
    /// Without a wrapper the answer is false, 0 or null, so callers needn't check first.
    /// </summary>
    private T? Ask<T>(string question) => m_Video is null ? default : m_Video.Call<T>(question);

    /// <summary>Lets a film begin as soon as the library is ready for it.</summary>
    private void OnRenderEvent(int eventId)
    {
        // Each subscribed player hears the events of all, hence the test of the number. 131851 is
        // Prepare for player 3 on device 11: shifted by 16 it gives 2, and by 8 with the mask 3.
        // This runs on the library's drawing thread, not in Update.
        if (eventId >> 16 == (int)NativePlayerEvent.Prepare && (eventId >> 8 & 0xFF) == m_iPlayerIndex && m_AutoStart)
            Play();
    }
}

/// <summary>The wrapper wants somebody to tell about a film's states. The player asks for them instead.</summary>
internal sealed class AndroidVideoMessage() : JavaProxy(NativeVideoPlayer.ListenerInterface)
{
    /// <summary>
    /// Serves only to name the film in ToString.
    /// </summary>
    private NativeVideoPlayer? m_pPlayer;

    public void SetPlayer(NativeVideoPlayer player) => m_pPlayer = player;

    /// <summary>
    /// Whatever the wrapper reports is dropped, since Update asks for the same states itself.
    /// </summary>
    public override object? Invoke(string method, object?[] arguments) => null;

    public override string ToString() => $"the listener of {m_pPlayer?.GetVideoPath()}";
}
