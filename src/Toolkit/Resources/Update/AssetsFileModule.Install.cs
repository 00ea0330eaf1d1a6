using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using Quarn.Modular.Update;
using Quarn.Runtime.Util;

namespace Brimhold.Toolkit.Resources;

// What happens to downloaded files: archives are unpacked, everything is recorded, and in the end the new version counts.
public partial class AssetsFileModule
{
    private const string PendingCollection = "assetsPlayMgr";

    private readonly Queue<string> _needUnZipFileQueue = [];
    private ArchiveJob? archive;
    private string archiveName = "";

    // What the last finished update has left to be downloaded when it is needed.
    private readonly List<PendingFile> pending = [];

    /// <summary>A file that is still to come, as the local database keeps it over the end of the game.</summary>
    public sealed class PendingFile
    {
        public string name { get; set; } = "";
        public string hash { get; set; } = "";
        public string md5 { get; set; } = "";
        public int size { get; set; }

        /// <summary>Where the release that it belongs to is downloaded from.</summary>
        public string url { get; set; } = "";
    }

    private void UpdateInstall()
    {
        if (archive == null)
        {
            if (!_needUnZipFileQueue.TryDequeue(out var name))
            {
                _updateAssetsFinish();
                return;
            }
            _log?.InfoFormat("Run Zip Assets Step,Begin zipFile:{0}", name);
            archiveName = name;
            archive = new ArchiveJob(PathHelper.Combine(UpdateConfig.UPDATE_ASSET_PATH, name), UpdateConfig.UPDATE_ASSET_PATH, UpdateConfig.ZIP_PASSWORD,
                [.. _assetsInZipDict.Values.Where(item => archiveOf[item.name] == name)]);
            return;
        }
        var done = archive.IsDone;
        var failure = done ? archive.Failure : null;
        List<AssetItemInfo> installed = [];
        while (archive.Installed.TryDequeue(out var item))
            installed.Add(item);
        if (!_updateAssetFileCacheAndDB(installed))
        {
            failure ??= new IOException("Unpacked files can't be recorded");
            done = true;
            installed.Clear();
        }
        foreach (var item in installed)
        {
            _assetsInZipDict.Remove(item.name);
            _log?.InfoFormat("unZip File, file Down Ret> name:{0},zipRet:{1}", item.name, true);
            Answer(item.name, true);
        }
        if (!done)
            return;
        EndUnpacking();
        if (failure == null)
        {
            _zipAssetsList.Remove(archiveName);
            return;
        }
        if (failure is FileNotFoundException)
            _log?.ErrorFormat("_unZipAssetFile, file not exist, file:{0}", archiveName);
        else
            _log?.ErrorFormat("unZip AssetFile, Error:{0}, Stack:{1}", failure.Message, failure.StackTrace);
        EndDownloads();
        Fail(UpdateEventType.ASSET_ERROR_INSTALL, failure is IOException and not (FileNotFoundException or EndOfStreamException) ? UpdateFault.Storage : UpdateFault.Release);
    }

    private void EndUnpacking()
    {
        archive?.Dispose();
        archive = null;
    }

    /// <returns>false when the records can't be kept; the files then count as missing</returns>
    private bool _updateAssetFileCacheAndDB(IReadOnlyCollection<AssetItemInfo> items)
    {
        if (items.Count == 0)
            return true;
        if (AreListsComing)
        {
            foreach (var item in items)
                _assetUpdateModuleItemDict[item.name] = item;
            return true;
        }
        AssetItemCacheData[] files = [.. items.Select(item => new AssetItemCacheData
        {
            name = item.name,
            hash = item.hash,
            size = item.size,
            lastTime = SecondsOf(new FileInfo(PathHelper.Combine(UpdateConfig.UPDATE_ASSET_PATH, item.name))),
        })];
        if (!databaseService.Store(files.Select(file => KeyValuePair.Create(file.name, file)), ASSETSFILE_DB_NAME, _log))
            return false;
        foreach (var file in files)
        {
            var bUpdate = !_assetCacheDict.TryAdd(file.name, file);
            _assetCacheDict[file.name] = file;
            _log?.InfoFormat("Update asset file cache info, file:{0},bUpdate:{1}", file.name, bUpdate);
        }
        return true;
    }

    /// <summary>
    /// Last comes the version. Whatever ends the program before, the next start finds an old version, checks again and finishes the update.
    /// </summary>
    private void _updateAssetsFinish()
    {
        // Without its records the content would be gone after the next start, while its version stayed.
        if (!applicationService.KeepApplicationConfig() || !SavePending() || !InstallLists() || !_updateAssetFileCacheAndDB(_assetUpdateModuleItemDict.Values)
            || databaseService.Count<AssetItemCacheData>(ASSETSFILE_DB_NAME) < _assetCacheDict.Count)
        {
            Fail(UpdateEventType.ASSET_ERROR_INSTALL, UpdateFault.Storage);
            return;
        }
        _assetUpdateModuleItemDict.Clear();
        DeleteLeftovers();
        UserDataManager.SetInt(RecordCountKey, _assetCacheDict.Count);
        if (_updateType == UpdateType.ASSETFILE)
            UserDataManager.SetString(UpdateConfig.RES_VERSION_KEY, applicationService.GetVersion());
        SetState(UpdateEventType.ASSET_CHECK_FINISH);
    }

    private bool InstallLists()
    {
        try
        {
            foreach (var name in _assetUpdateModuleItemDict.Keys)
            {
                var path = PathHelper.Combine(UpdateConfig.UPDATE_ASSET_PATH, name);
                Directory.CreateDirectory(Path.GetDirectoryName(path)!);
                File.Move(PathHelper.Combine(NewLists, name), path, true);
            }
            if (Directory.Exists(NewLists))
                Directory.Delete(NewLists, true);
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            _log?.ErrorFormat("The new file lists can't take their place: {0}", e.Message);
            return false;
        }
    }

    /// <summary>What runs that were broken off have left behind.</summary>
    private static void DeleteLeftovers()
    {
        if (!Directory.Exists(UpdateConfig.UPDATE_ASSET_PATH))
            return;
        // A file that is needed at this moment may be on its way.
        var recent = DateTime.UtcNow.AddMinutes(-1);
        foreach (var path in Directory.EnumerateFiles(UpdateConfig.UPDATE_ASSET_PATH, "*", SearchOption.AllDirectories))
        {
            if (Path.GetExtension(path) is ".zip" or UpdateWeb.PartSuffix && File.GetLastWriteTimeUtc(path) < recent)
                FileHelper.DeleteFile(path);
        }
    }

    /// <summary>What waits for the game is fetched file by file there, so it must not hide in archives.</summary>
    private bool SavePending()
    {
        foreach (var name in archiveOf.Values.Distinct())
            _assetUpdatePlayDict.Remove(name);
        foreach (var item in _assetsInZipDict.Values)
            _assetUpdatePlayDict[item.name] = item;
        _assetsInZipDict.Clear();
        pending.Clear();
        pending.AddRange(_assetUpdatePlayDict.Values.Select(item =>
            new PendingFile { name = item.name, hash = item.hash, md5 = item.md5, size = item.size, url = _assetUpdateUrl }));
        return databaseService.Replace(pending, PendingCollection, _log);
    }

    private void RestorePending()
    {
        pending.Clear();
        pending.AddRange(databaseService.FindAllData<PendingFile>(PendingCollection));
        if (pending.Count == 0)
            return;
        _assetUpdateUrl = pending[0].url;
        foreach (var file in pending)
        {
            if (_confirmFileIsNeedUpdate(file.name, file.hash))
                _assetUpdatePlayDict[file.name] = new AssetItemInfo { name = file.name, hash = file.hash, md5 = file.md5, size = file.size };
        }
    }
}
