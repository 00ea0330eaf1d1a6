using System;
using System.IO;
using Brimhold.Engine;
using Brimhold.Game.Startup;

namespace Brimhold.Game.Render;

/// <summary>Shows a film in the interface. Stand-in: plays, without fading, poster or reports.</summary>
[HiddenFromScripts]
public class UIVideo : RawImage
{
    private ResourceLoader? loader;
    private VideoPlayer? player;

    /// <summary>Plays a film from the content.</summary>
    public void PlayWithVideoName(string assetName, bool bLoop, float fDelayPlay, Action<int>? callback)
    {
        loader ??= ResourceLoader.Create();
        loader.LoadAsset(assetName, clip => Start(p => p.Clip = clip as VideoClip, bLoop, fDelayPlay), ResourceLoadMethod.Sync);
    }

    /// <param name="video">A path below the player's data folder or the packaged content.</param>
    /// <returns>Whether there is such a file.</returns>
    public bool Play(string video, bool bPersistentPath, bool bLoop, float fDelayPlay, Action<int>? callback)
    {
        var folder = Path.GetFullPath(bPersistentPath ? Folders.PersistentData : Folders.PackagedContent) + Path.DirectorySeparatorChar;
        var path = Path.GetFullPath(Path.Combine(folder, video));
        if (!path.StartsWith(folder, StringComparison.Ordinal) || !File.Exists(path))
        {
            EngineLog.Error($"There is no film \"{video}\"");
            return false;
        }
        Start(p => p.Address = path, bLoop, fDelayPlay);
        return true;
    }

    protected override void Update()
    {
        if (player && player.Texture is { } picture)
            Texture = picture;
    }

    protected override void OnDestroy() => ResourceLoader.Destroy(loader);

    private void Start(Action<VideoPlayer> choose, bool loop, float delay)
    {
        player = GetComponent<VideoPlayer>() ?? GameObject.AddComponent<VideoPlayer>();
        player.Stop();
        choose(player);
        player.Loop = loop;
        if (delay > 0)
            CallLater(nameof(Begin), delay);
        else
            Begin();
    }

    private void Begin() => player?.Play();
}
