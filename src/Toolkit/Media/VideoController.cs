using System.Collections.Generic;
using Brimhold.Engine;
using Quarn.Runtime;

namespace Brimhold.Toolkit.Media;

/// <summary>
/// Owns the players of all films. There is one for each path, whoever asks for it, and it goes as soon as its film has ended, was closed
/// or has failed. Main thread only.
/// </summary>
public partial class VideoController
{
    private static VideoController? ms_pInstance;

    private GameObject? m_pVideoRoot;
    private List<IMediaPlayer>? m_vVideos;

    static VideoController() => GameSession.Ended += () =>
    {
        ms_pInstance?.Destroy();
        ms_pInstance = null;
    };

    public static VideoController Instance
    {
        get
        {
            if (ms_pInstance is null)
            {
                ms_pInstance = new VideoController();
                ms_pInstance.Init();
            }
            return ms_pInstance;
        }
    }

    /// <summary>Needed again only after <see cref="Destroy"/>.</summary>
    public void Init()
    {
        if (m_pVideoRoot)
            return;
        m_pVideoRoot = new GameObject("VideoSystem") { Flags = ObjectFlags.Hidden | ObjectFlags.NeverSaved | ObjectFlags.KeepWhenUnused };
        SceneManager.KeepAcrossScenes(m_pVideoRoot);
        m_vVideos = new(2);
    }

    /// <summary>Ends all films. No other one begins until <see cref="Init"/>.</summary>
    public void Destroy()
    {
        EngineObject.Destroy(m_pVideoRoot);
        m_pVideoRoot = null;
    }

    /// <summary>Opens a film, which begins to play at once, unheeded.</summary>
    public static void PreLoadVideo(string strPath, bool isPersistentPath) => PlayVideo(strPath, isPersistentPath, false);

    /// <param name="isPersistentPath">The path begins in the player's data folder, else in the packaged content.</param>
    /// <param name="bAutoPlay">Lets a film that is already open go on if it stands. A new one always plays.</param>
    /// <returns>null when it can't be opened</returns>
    public static IMediaPlayer? PlayVideo(string strPath, bool isPersistentPath, bool bAutoPlay) =>
        Find(strPath, bAutoPlay) ?? Instance.Open(player => player.OpenVideoFromFile(strPath, isPersistentPath, true, 0, null));

    /// <inheritdoc cref="PlayVideo(string, bool, bool)"/>
    public static IMediaPlayer? PlayVideo(VideoClip? clip, bool bAutoPlay) =>
        !clip ? null : Find(clip.Name, bAutoPlay) ?? Instance.Open(player => player.OpenVideo(clip));

    public static void StopVideo(string strPath)
    {
        if (ms_pInstance?.m_vVideos?.Find(player => player.GetVideoPath() == strPath) is { } found)
            StopVideo(found);
    }

    public static void StopVideo(IMediaPlayer? mediaPlayer)
    {
        if (mediaPlayer is null || ms_pInstance is null)
            return;
        Free(mediaPlayer);
        ms_pInstance.m_vVideos?.Remove(mediaPlayer);
    }

    public static void ClearVideo()
    {
        if (ms_pInstance?.m_vVideos is not { } players)
            return;
        players.ForEach(Free);
        players.Clear();
    }

    /// <summary>The keyword that a film's material needs; null because the usual ones need none.</summary>
    public static string? GetMaterialDefines() => null;

    private static IMediaPlayer? Find(string path, bool goOn)
    {
        var players = Instance.m_vVideos ??= new(2);
        // Those below a destroyed root are gone.
        players.RemoveAll(player => player is EngineObject { IsDestroyed: true });
        var found = players.Find(player => player.GetVideoPath() == path);
        if (goOn && found is not null && (!found.IsPlaying() || found.IsPaused()))
            found.Play();
        return found;
    }

    private IMediaPlayer? Open(System.Func<IMediaPlayer, bool> open)
    {
        if (NewMediaPlayer() is not { } player)
            return null;
        player.AddListener(OnVideoEvent);
        if (!open(player))
        {
            Free(player);
            return null;
        }
        m_vVideos!.Add(player);
        return player;
    }

    /// <summary>The phone's own player where there is one, else the engine's.</summary>
    private FilmPlayer? NewMediaPlayer()
    {
        if (!m_pVideoRoot)
            return null;
        var made = new GameObject("video");
        made.Transform.SetParent(m_pVideoRoot.Transform, false);
        return NativeVideoPlayer.IsAvailable ? made.AddComponent<NativeVideoPlayer>() : made.AddComponent<EngineVideoPlayer>();
    }

    /// <summary>One end may raise several of these events, so all that happens here may happen twice.</summary>
    private static void OnVideoEvent(IMediaPlayer player, MediaPlayerEvent.EventType type, ErrorCode code)
    {
        Log.Debug($"{player.GetVideoPath()}:{type}");
        if (type is MediaPlayerEvent.EventType.FinishedPlaying or MediaPlayerEvent.EventType.Closing or MediaPlayerEvent.EventType.Error)
            StopVideo(player);
        if (type == MediaPlayerEvent.EventType.Error)
            DeleteDamaged(player.GetVideoPath());
    }

    private static void Free(IMediaPlayer player)
    {
        if (player is Component { IsDestroyed: false } component)
            EngineObject.Destroy(component.GameObject);
    }
}
