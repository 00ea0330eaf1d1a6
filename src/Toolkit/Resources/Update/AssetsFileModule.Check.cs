/*
 * Works out which content files differ from the current release and has them downloaded.
 * RunAssetsFileCheck compares versions, then _checkModuleInfoList queues the file lists that have
 * changed; once they are there, CompareLists queues the files and archives they ask for.
 * _nextAssetsFileStep chooses by _updateType and _state whether to compare, ask, download or
 * install. RunAssetsFileUpdate is the go-ahead after ASSET_NEED_UPDATE, while
 * RunPlayDownAssetsFileUpdate goes through without one. The collections belong to one run, and
 * ClearRun empties them before the next.
 */
using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using Brimhold.Engine;
using Quarn.Modular.Update;
using Quarn.Runtime.Util;

namespace Brimhold.Toolkit.Resources;

// The check of the content against the current release. The file lists of changed modules are downloaded first, then what they ask for.
public partial class AssetsFileModule
{
    /// <summary>
    /// Modules whose files are to be compared with their list: those with a changed list and, after
    /// a half-done update, those with an unchanged one too.
    /// </summary>
    private readonly List<ResModuleInfo> _updateModuleList = [];

    /// <summary>
    /// File lists that came in this run. They count as installed when all their files are, and lie in <see cref="NewLists"/> until then:
    /// the player may refuse the update, and the installed ones still describe what is there.
    /// </summary>
    private readonly Dictionary<string, AssetItemInfo> _assetUpdateModuleItemDict = [];

    /// <summary>Update archives that are to be downloaded already.</summary>
    private readonly HashSet<string> _zipAssetsList = [];

    /// <summary>Which archive brings a file of <see cref="_assetsInZipDict"/>.</summary>
    private readonly Dictionary<string, string> archiveOf = [];

    /// <summary>
    /// Bytes to download, added up by AddDownload. Of files that come in an archive only the
    /// archive counts, and file lists aren't counted.
    /// </summary>
    private long _needNowAssetsSize;
    private long _needPlayAssetsSize;
    private AssetFileDownType _downType;
    private UpdateType _updateType;
    private string _resVersion = "";
    private bool _isHotUpdate;

    private enum UpdateType
    {
        /// <summary>The file lists of all modules.</summary>
        MODULEINFO = 1,

        /// <summary>The files themselves.</summary>
        ASSETFILE = 2,

        /// <summary>The same for what may come while the game runs.</summary>
        MODULEINFO_DONWPLAY = 3,
        /// <summary>
        /// Unlike ASSETFILE, this goes from the comparison to the download without waiting for
        /// RunAssetsFileUpdate.
        /// </summary>
        PLAYASSET = 4,
    }

    private static string NewLists => PathHelper.Combine(UpdateConfig.UPDATE_ASSET_PATH, "lists");

    /// <summary>The content is a mixture, whatever its version and its lists say.</summary>
    private static bool IsHalfUpdated => UserDataManager.HasKey(UpdateConfig.HOT_UPDATE_KEY);

    /// <summary>What is being downloaded are file lists, not the files themselves.</summary>
    private bool AreListsComing => _updateType is UpdateType.MODULEINFO or UpdateType.MODULEINFO_DONWPLAY;

    /// <summary>
    /// Follows _updateType at the moment it is read, so the downloads of lists have to be ended
    /// before the type changes.
    /// </summary>
    private string DownloadFolder => AreListsComing ? NewLists : UpdateConfig.UPDATE_ASSET_PATH;

    /// <summary>Whether the last check found newer content.</summary>
    public bool IsHotUpdate() => _isHotUpdate;

    public long GetNeedUpdateAssetSize(AssetFileDownType type)
    {
        var size = type switch
        {
            AssetFileDownType.ASSET_TYPE_NOW => _needNowAssetsSize,
            AssetFileDownType.ASSET_TYPE_PLAY => _needPlayAssetsSize,
            AssetFileDownType.ASSET_TYPE_ALL => _needNowAssetsSize + _needPlayAssetsSize,
            _ => 0,
        };
        _log?.InfoFormat("get need Update file size, type:{0},size:{1}", type, size);
        return size;
    }

    public void RunAssetsFileCheck(string initResVersion, Action<UpdateEventType>? callback, AssetFileDownType type)
    {
        if (_state == UpdateEventType.ASSET_CHECK_BEGIN)
        {
            _log?.Warn("Run AssetsFile Check, run again!!!!");
            return;
        }
        SkipAssetsFileUpdate(); // an earlier check may have failed, and its release may have been taken back
        _assetsStateChangeCallback = callback;
        // The recorded version wins; initResVersion counts only as long as nothing is recorded.
        _resVersion = UserDataManager.HasKey(UpdateConfig.RES_VERSION_KEY) ? UserDataManager.GetString(UpdateConfig.RES_VERSION_KEY) : initResVersion;
        var current = applicationService.GetVersion();
        // A recorded 1.1 against a current 1.2 leads to the check; 1.2 against 1.2 does so only
        // when an update was left half done.
        _isHotUpdate = IsHalfUpdated || VersionUtil.VersionCompare(_resVersion, current);
        // A realm that has gone back to an older release doesn't offer the missing files of this one.
        if (_isHotUpdate || _resVersion == current)
            _assetUpdateUrl = applicationService.GetResUpdateUrl();
        if (!_isHotUpdate)
        {
            _log?.Info("Version Is Last! Don't Run AssetsFile Check");
            SetState(UpdateEventType.ASSET_CHECK_FINISH);
            return;
        }
        SetState(UpdateEventType.ASSET_CHECK_BEGIN);
        _assetVariantMapDict.Clear();
        _log?.InfoFormat("Run AssetsFile Check, url:{0}", _assetUpdateUrl);
        CheckModules(UpdateType.MODULEINFO, AssetFileDownType.ASSET_TYPE_ALL);
    }

    /// <summary>Checks and downloads only what may come while the game runs, without asking.</summary>
    public void RunPlayDownAssetsFileUpdate(Action<UpdateEventType>? callback)
    {
        EndDownloads();
        _assetsStateChangeCallback = callback;
        SetState(UpdateEventType.ASSET_CHECK_BEGIN);
        _log?.InfoFormat("Run DownPlay AssetsFile Check, url:{0}", _assetUpdateUrl);
        // Lists are queued in _assetUpdateNowDict even when the files of their module may come
        // later, hence this type.
        CheckModules(UpdateType.MODULEINFO_DONWPLAY, AssetFileDownType.ASSET_TYPE_NOW);
    }

    public void RunAssetsFileUpdate(AssetFileDownType type)
    {
        _updateType = type == AssetFileDownType.ASSET_TYPE_PLAY ? UpdateType.PLAYASSET : UpdateType.ASSETFILE;
        // Set before the downloads start: with nothing to load, _notifyRunFileDown reaches
        // ASSET_INSTALL within the call, and a later change would undo that.
        SetState(UpdateEventType.ASSET_DOWNLOAD);
        _notifyRunFileDown(type);
    }

    /// <summary>
    /// Goes back to the start without telling the callback, as _state is set directly. Downloads
    /// are ended before ClearRun empties the collections that describe them.
    /// </summary>
    public void SkipAssetsFileUpdate()
    {
        EndDownloads();
        ClearRun();
        _state = UpdateEventType.NONE;
        RestorePending();
    }

    private void CheckModules(UpdateType updateType, AssetFileDownType downType)
    {
        ClearRun();
        // Set after ClearRun, which resets the type to ASSETFILE; _checkModuleInfoList and
        // DownloadFolder depend on it.
        _updateType = updateType;
        if (_checkModuleInfoList())
            _notifyRunFileDown(downType);
        else
            Fail(UpdateEventType.ASSET_ERROR_CHECK, UpdateFault.Release);
    }

    private void ClearRun()
    {
        _assetUpdateNowDict.Clear();
        _assetUpdatePlayDict.Clear();
        _assetsInZipDict.Clear();
        archiveOf.Clear();
        _zipAssetsList.Clear();
        _assetUpdateModuleItemDict.Clear();
        _updateModuleList.Clear();
        _downFileFinishQueue.Clear();
        _needUnZipFileQueue.Clear();
        EndUnpacking();
        _needNowAssetsSize = _needPlayAssetsSize = 0;
        _updateType = UpdateType.ASSETFILE; // what comes now is content
    }

    /// <summary>
    /// False only when no module is known at all. When no list has changed it is true with nothing
    /// queued, and _notifyRunFileDown goes straight on to the comparison.
    /// </summary>
    private bool _checkModuleInfoList()
    {
        var modules = _resPackService.GetAllResPackInfo();
        foreach (var module in modules)
        {
            // Flag 1 puts a module's files into the set that is needed now, so a check for later
            // files passes it over.
            if (_updateType == UpdateType.MODULEINFO_DONWPLAY && module.flag == 1)
                continue;
            // Without a name and a hash there is nothing to compare, and the module is left out.
            if (module.assetItem is not { name.Length: > 0, hash.Length: > 0 } list)
                continue;
            if (_confirmFileIsNeedUpdate(list.name, list.hash))
            {
                _log?.InfoFormat("check module info list, need update  file:{0}", list.name);
                _assetUpdateNowDict[list.name] = list;
                _updateModuleList.Add(module);
            }
            else if (IsHalfUpdated)
            {
                _updateModuleList.Add(module); // its files need not be those of its list
            }
        }
        return modules.Count > 0;
    }

    /// <summary>
    /// The types are tested as bits, so one value may ask for both sets. With nothing to load, the
    /// next step follows within this call, which lets a run without downloads reach its end.
    /// </summary>
    private void _notifyRunFileDown(AssetFileDownType downType)
    {
        _downType = downType;
        List<DownResInfo> files = [];
        if ((downType & AssetFileDownType.ASSET_TYPE_NOW) != 0)
            files.AddRange(_assetUpdateNowDict.Values.Select(ToDownload));
        if ((downType & AssetFileDownType.ASSET_TYPE_PLAY) != 0)
            files.AddRange(_assetUpdatePlayDict.Values.Select(ToDownload));
        if (files.Count == 0)
        {
            _nextAssetsFileStep(downType);
        }
        else if (Downloader() is { } downloader)
        {
            downloader.AddDownFiles(files, 0);
            downloader.StartDown();
        }
        else
        {
            OnFileFailed(files[0].name, UpdateFault.Release);
        }
    }

    /// <summary>Goes on when everything of that type is there.</summary>
    private void _nextAssetsFileStep(AssetFileDownType downType)
    {
        bool downNow = _assetUpdateNowDict.Count == 0, downPlay = _assetUpdatePlayDict.Count == 0;
        _log?.InfoFormat("next AssetsFile step check, downNow:{0},downPlay:{1}", downNow, downPlay);
        // A type that wasn't asked for holds nothing up: with ASSET_TYPE_NOW, no files left in the
        // first set and three in the second, this is true.
        var complete = (downNow || (downType & AssetFileDownType.ASSET_TYPE_NOW) == 0) && (downPlay || (downType & AssetFileDownType.ASSET_TYPE_PLAY) == 0);
        // When no case matches, files are still on their way and a later call decides. The tests
        // of _state keep an incomplete set from being offered or started again while
        // ASSET_DOWNLOAD lasts.
        switch (_updateType)
        {
            case UpdateType.MODULEINFO or UpdateType.MODULEINFO_DONWPLAY when complete:
                CompareLists();
                break;
            case UpdateType.ASSETFILE or UpdateType.PLAYASSET when complete:
                SetState(UpdateEventType.ASSET_INSTALL);
                break;
            case UpdateType.PLAYASSET when _state != UpdateEventType.ASSET_DOWNLOAD:
                SetState(UpdateEventType.ASSET_DOWNLOAD);
                _notifyRunFileDown(AssetFileDownType.ASSET_TYPE_PLAY);
                break;
            case UpdateType.ASSETFILE when _state != UpdateEventType.ASSET_DOWNLOAD:
                SetState(UpdateEventType.ASSET_NEED_UPDATE);
                break;
        }
    }

    private void CompareLists()
    {
        EndDownloads(); // of lists
        SetState(UpdateEventType.ASSET_CHECK_RESINFO);
        foreach (var module in _updateModuleList)
        {
            if (_genAssetListByModuleInfo(module))
                continue;
            // One unreadable list ends the whole check, since that module's changes would stay
            // unknown. What has been queued so far remains until the next ClearRun.
            Fail(UpdateEventType.ASSET_ERROR_CHECK, UpdateFault.Release);
            return;
        }
        // Comes before the list of modules is cleared, because it uses that list to pass over
        // those just compared.
        KeepPending();
        _updateModuleList.Clear();
        _log?.Info("module asset check finish, begin check asset file");
        var all = _updateType == UpdateType.MODULEINFO;
        // Changed first, as _nextAssetsFileStep chooses by it. After a full check any queued file
        // leads to ASSET_NEED_UPDATE, and none at all to ASSET_INSTALL.
        _updateType = all ? UpdateType.ASSETFILE : UpdateType.PLAYASSET;
        _nextAssetsFileStep(all ? AssetFileDownType.ASSET_TYPE_ALL : AssetFileDownType.ASSET_TYPE_PLAY);
    }

    private bool _genAssetListByModuleInfo(ResModuleInfo module)
    {
        if (ReadModuleList(module) is not { } items)
            return false;
        // The whole archive is taken only when not one file of the module is recorded, downloaded
        // or packaged. A single known file leads to the comparison one by one below.
        if (module.zipItem is { } whole && !items.Exists(item => _assetCacheDict.ContainsKey(item.name) || _assetApkDict.ContainsKey(item.name)))
        {
            AddDownload(module, whole);
            foreach (var item in items)
                AddToArchive(whole, item);
            return true;
        }
        foreach (var item in items)
        {
            if (!_confirmFileIsNeedUpdate(item.name, item.hash))
                continue;
            _log?.InfoFormat("check asset item down info, the file need update, name:{0},hash:{1}", item.name, item.hash);
            if (item.bZip == 1 && module.zipUpdateItem is { } changes)
            {
                AddToArchive(changes, item);
                // The archive is queued with its first file only, but each file has been noted for
                // it above. Five changed files, three of them with bZip 1, make three downloads:
                // the archive and two single files.
                if (!_zipAssetsList.Add(changes.name))
                    continue;
                _log?.InfoFormat("check asset item down info, the update file in zip,name:{0},zip:{1}", item.name, changes.name);
                AddDownload(module, changes);
            }
            else
            {
                AddDownload(module, item);
            }
        }
        return true;
    }

    /// <summary>
    /// Files that an earlier update has left for later are still wanted when an unchanged list names them. Others are gone from the
    /// release: they could not be downloaded any more.
    /// </summary>
    private void KeepPending()
    {
        var names = pending.Select(file => file.name).ToHashSet();
        if (names.Count == 0)
            return;
        foreach (var module in _resPackService.GetAllResPackInfo())
        {
            // Modules in _updateModuleList have been compared already. An unreadable list is
            // passed over here, whereas in CompareLists it fails the check.
            if (module.assetItem == null || _updateModuleList.Contains(module) || ReadModuleList(module) is not { } items)
                continue;
            foreach (var item in items)
            {
                if (names.Contains(item.name) && _confirmFileIsNeedUpdate(item.name, item.hash))
                    AddDownload(module, item);
            }
        }
    }

    /// <returns>null, with a logged line, when the list can't be read</returns>
    private List<AssetItemInfo>? ReadModuleList(ResModuleInfo module)
    {
        var name = module.assetItem!.name;
        // A list that came in this run is read from its waiting place, as the installed one still
        // describes the older content.
        var path = _assetUpdateModuleItemDict.ContainsKey(name) ? PathHelper.Combine(NewLists, name) : GetAssetbundlePath(name);
        if (!File.Exists(path) || Bundle.Open(path) is not { } bundle)
        {
            _log?.ErrorFormat("gen AssetList by moduleInfo, load AssetBunlde is Null, path:{0}", name);
            return null;
        }
        var text = bundle.Load<TextAsset>(module.name)?.Text;
        bundle.Unload(true);
        if (text == null)
        {
            _log?.ErrorFormat("gen AssetList by moduleInfo, load TextAsset is Null, name:{0}", module.name);
            return null;
        }
        var lines = AssetItemInfo.ParseList(text);
        var files = lines.FindAll(item => item.name.Length > 0);
        // No lines at all make a valid list without files. Three lines of which one has a name
        // give one file; three without any name mean that the text is no list, and the result is
        // null.
        if (files.Count > 0 || lines.Count == 0)
            return files;
        _log?.ErrorFormat("{0} is no list of files", name);
        return null;
    }

    private void AddDownload(ResModuleInfo module, AssetItemInfo item)
    {
        var now = module.flag == 1;
        // A name that is queued already isn't added again, which keeps its size from being counted
        // twice.
        if (!(now ? _assetUpdateNowDict : _assetUpdatePlayDict).TryAdd(item.name, item))
            return;
        if (now)
            _needNowAssetsSize += item.size;
        else
            _needPlayAssetsSize += item.size;
    }

    private void AddToArchive(AssetItemInfo archive, AssetItemInfo item)
    {
        _assetsInZipDict[item.name] = item;
        archiveOf[item.name] = archive.name;
    }

    /// <summary>
    /// A downloaded file hides a packaged one: if it is recorded, only its record is judged, even
    /// when the package holds the wanted hash. A matching record still needs the file on disk to be
    /// unchanged. Packaged files are judged by hash alone; an unknown name is needed, an empty name
    /// or hash is not.
    /// </summary>
    private bool _confirmFileIsNeedUpdate(string name, string hash)
    {
        if (name.Length == 0 || hash.Length == 0)
            return false;
        if (_assetCacheDict.TryGetValue(name, out var file))
            return file.hash != hash || _checkLocalFileIsChange(name, file.size, file.lastTime);
        return !_assetApkDict.TryGetValue(name, out var packaged) || packaged.hash != hash;
    }

    /// <summary>Whether a downloaded file is no longer as it was recorded.</summary>
    private static bool _checkLocalFileIsChange(string name, int size, int lastTime)
    {
        var file = new FileInfo(PathHelper.Combine(UpdateConfig.UPDATE_ASSET_PATH, name));
        return !file.Exists || file.Length != size || SecondsOf(file) != lastTime;
    }

    /// <summary>
    /// Drops the fraction, so that 10.9 seconds become 10. Recorded times have to be rounded the
    /// same way, or unchanged files would count as changed.
    /// </summary>
    private static int SecondsOf(FileInfo file) => (int)new DateTimeOffset(file.LastWriteTimeUtc).ToUnixTimeSeconds();
}
