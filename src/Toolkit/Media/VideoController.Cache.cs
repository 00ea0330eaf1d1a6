using System;
using System.Collections.Generic;
using System.IO;
using Brimhold.Engine;
using Brimhold.Formats;
using Brimhold.Toolkit.Resources;
using Quarn.Modular.Ioc;
using Quarn.Runtime;
using Quarn.Runtime.Util;

namespace Brimhold.Toolkit.Media;

public partial class VideoController
{
    private const string videoCacheDirName = "videocache";

    private static readonly List<string> deleteFiles = new(2);

    public static string GetVideoCachePath => PathHelper.Combine(Folders.PersistentData, videoCacheDirName);

    public static string GetVideoCacheAssetSavePath(string assetName, string hash) => $"{GetVideoCachePath}/{assetName}_{hash}.mp4";

    /// <summary>The same file, as seen from the player's data folder.</summary>
    public static string GetVideoCacheAssetRelastePath(string assetName, string hash) => $"{videoCacheDirName}/{assetName}_{hash}.mp4";

    /// <summary>Players open files, so a film of the content is copied out of its bundle once for each version.</summary>
    /// <returns>The path to play from the player's data folder; the name itself when there is no such film.</returns>
    public static string PrepareForPlayWithName(string assetName)
    {
        if (!IoCRepository.Instance.Get<IAssetLocalHelper>()!.CheckAssetRes(assetName, out var info) || info is null)
            return assetName;
        var hash = IoCRepository.Instance.Get<IAssetsFileService>()!.GetAssetbundleHash(info.assetbundle);
        Log.Debug($"[TestUIVideo] PlayWithVideoName:{assetName}, bunble:{info.assetbundle}, hash:{hash}");
        Directory.CreateDirectory(GetVideoCachePath);
        if (!File.Exists(GetVideoCacheAssetSavePath(assetName, hash)) && !Copy(assetName, hash))
            return assetName;
        DeleteExpiredVideoCacheFile(assetName, hash);
        var url = GetVideoCacheAssetRelastePath(assetName, hash);
        Log.Debug($"[TestUIVideo] PrepareForPlayWithName, Url:{url}");
        return url;
    }

    private static bool Copy(string assetName, string hash)
    {
        byte[]? film = null;
        var loader = ResourceLoader.Create();
        loader.LoadAsset(assetName, asset => film = (asset as VideoClip)?.Bytes ?? (asset as TextAsset)?.Bytes, ResourceLoadMethod.Sync);
        ResourceLoader.Destroy(loader);
        if (film is null)
        {
            EngineLog.Error($"The film \"{assetName}\" can't be loaded");
            return false;
        }
        var path = GetVideoCacheAssetSavePath(assetName, hash);
        WholeFile.Write(path, film, film.Length);
        Log.Debug($"[TestUIVideo] Name:{assetName}, SaveAt:{path}, Url:{GetVideoCacheAssetRelastePath(assetName, hash)}");
        return true;
    }

    /// <summary>A copy that can't be played may be damaged, so the next time there will be a new one.</summary>
    private static void DeleteDamaged(string path)
    {
        if (Path.GetDirectoryName(path) == videoCacheDirName)
            File.Delete($"{GetVideoCachePath}/{Path.GetFileName(path)}");
    }

    /// <summary>Deletes the film's other versions, but not films whose names only begin alike.</summary>
    private static void DeleteExpiredVideoCacheFile(string assetName, string hash)
    {
        var keep = $"{assetName}_{hash}.mp4";
        var beginning = assetName + "_";
        foreach (var path in Directory.GetFiles(GetVideoCachePath))
        {
            var name = Path.GetFileName(path);
            if (name != keep && name.StartsWith(beginning, StringComparison.Ordinal) && name.EndsWith(".mp4", StringComparison.Ordinal)
                && !name.AsSpan(beginning.Length).Contains('_'))
            {
                deleteFiles.Add(path);
            }
        }
        try
        {
            deleteFiles.ForEach(File.Delete);
        }
        finally
        {
            deleteFiles.Clear();
        }
    }
}
