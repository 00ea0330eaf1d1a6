using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using Brimhold.Engine;
using Quarn;
using Quarn.Modular;
using Quarn.Modular.Database;
using Quarn.Modular.Ioc;
using Quarn.Modular.Update;
using Quarn.Runtime.Collections;
using Quarn.Runtime.Logging;
using Quarn.Runtime.Util;

namespace Brimhold.Toolkit.Resources;

/// <summary>Keeps the catalogue of the content's files, brings them up to date and serves them to the bundle module.</summary>
public partial class AssetsFileModule : UpdateModule, IAssetsCheckService, IAssetsFileService
{
    private const string ASSETSFILE_DB_NAME = "assetsFileMgr";
    private const int MAX_FILE_DOWN_COUNT = 2;
    private const int DownloadsAtATime = 8;

    /// <summary>A stored number beside the stored version: so many files are recorded when it is complete.</summary>
    private const string RecordCountKey = "Update_Res_Files";

    [Autowired] private IApplicationService applicationService = null!;
    [Autowired] private IResPackService _resPackService = null!;
    [Autowired] private IDatabaseService databaseService = null!;

    // All by file name.
    private readonly Dictionary<string, AssetItemCacheData> _assetCacheDict = [];
    private readonly Dictionary<string, AssetItemInfo> _assetApkDict = [];

    /// <summary>To be downloaded before the game starts: files and archives.</summary>
    private readonly Dictionary<string, AssetItemInfo> _assetUpdateNowDict = [];

    /// <summary>To be downloaded when they are needed, unless the start has time for them.</summary>
    private readonly Dictionary<string, AssetItemInfo> _assetUpdatePlayDict = [];

    /// <summary>Files that come in one of the archives.</summary>
    private readonly Dictionary<string, AssetItemInfo> _assetsInZipDict = [];

    /// <summary>Who waits for a file; several callers of one file are combined.</summary>
    private readonly Dictionary<string, Action<string, bool>> _assetDowningDict = [];

    /// <summary>The name of a bundle without its variant, and the file name of the variant in use.</summary>
    private readonly Dictionary<string, string> _assetVariantMapDict = [];

    private readonly SwitchQueue<DownResult> _downFileFinishQueue = new();
    private HttpThreadRequest? _httpRequest;
    private string _assetUpdateUrl = "";
    private UpdateEventType _state;
    private UpdateFault fault;
    private Action<UpdateEventType>? _assetsStateChangeCallback;
    private ILog? _log;

    private sealed record DownResult(string Name, bool Success);

    /// <summary>Downloads belong to an update. Otherwise somebody needs a single file in the middle of the game.</summary>
    private bool IsUpdating => _state is UpdateEventType.ASSET_CHECK_BEGIN or UpdateEventType.ASSET_CHECK_RESINFO or UpdateEventType.ASSET_DOWNLOAD;

    public UpdateEventType GetAssetsFileState() => _state;

    public UpdateFault GetAssetsFileFault() => fault;

    public long GetUpdateAssetDownSize() => _httpRequest?.GetDownSize() ?? 0;

    protected override void OnInit()
    {
        IoCRepository.Instance.Bind<IAssetsCheckService>(this);
        IoCRepository.Instance.Bind<IAssetsFileService>(this);
        _log = LogManager.GetLogger(typeof(AssetsFileModule));
    }

    protected override void OnStart()
    {
        _state = UpdateEventType.NONE;
        foreach (var file in databaseService.FindAllData<AssetItemCacheData>(ASSETSFILE_DB_NAME))
            _assetCacheDict[file.name] = file;
        if (_assetCacheDict.Count < UserDataManager.GetInt(RecordCountKey, 1) && UserDataManager.HasKey(UpdateConfig.RES_VERSION_KEY))
        {
            _log?.Error("The local database has lost the records of downloaded files. The content counts as that which the client was delivered with");
            UserDataManager.DeleteKey(UpdateConfig.RES_VERSION_KEY);
        }
        ReadPackagedList();
        RestorePending();
    }

    protected override void OnEnd()
    {
        _assetDowningDict.Clear(); // those who wait end, too
        ForgetDownloads();
        _assetApkDict.Clear();
        _assetVariantMapDict.Clear();
    }

    /// <summary>Ends whatever is being downloaded or unpacked, and knows no downloaded file any more. Nothing is written to their folder afterwards.</summary>
    public void ForgetDownloads()
    {
        _assetsStateChangeCallback = null;
        _state = UpdateEventType.NONE;
        EndDownloads();
        ClearRun();
        _assetCacheDict.Clear();
        pending.Clear();
    }

    protected override void OnDispose()
    {
        IoCRepository.Instance.UnBind<IAssetsCheckService>();
        IoCRepository.Instance.UnBind<IAssetsFileService>();
        IoCRepository.Instance.UnBind<AssetsFileModule>();
    }

    protected override void OnUpdate(float deltaTime)
    {
        TakeResults();
        if (_state == UpdateEventType.ASSET_INSTALL)
            UpdateInstall();
    }

    private void ReadPackagedList()
    {
        var path = PathHelper.Combine(UpdateConfig.STREAMING_ASSET_PATH, UpdateConfig.APK_ASSETBUNDLE_INFO_BUNDLE);
        if (!File.Exists(path) || Bundle.Open(path) is not { } bundle)
        {
            _log?.Error(" apk assetbundle  load fail!!!");
            return;
        }
        var list = bundle.Load<TextAsset>(UpdateConfig.APK_ASSTBUNDLE_INFO_FILE)?.Text;
        bundle.Unload(true);
        if (list == null)
            _log?.Error(" apk assetbundle  load TextAsset fail!!!");
        foreach (var item in AssetItemInfo.ParseList(list ?? "").Where(item => item.name.Length > 0))
            _assetApkDict[item.name] = item;
    }

    /// <summary>Downloads a file on its own and then answers those who wait for it in <see cref="_assetDowningDict"/>.</summary>
    private void DownloadNow(AssetItemInfo item)
    {
        if (Downloader() is { } downloader)
            downloader.AddDownFile(ToDownload(item));
        else
            _downFileFinishQueue.Push(new DownResult(item.name, false));
    }

    /// <returns>null, with a logged line, when the address may not be used</returns>
    private HttpThreadRequest? Downloader()
    {
        if (_httpRequest != null)
            return _httpRequest;
        if (!UpdateWeb.IsSafe(_assetUpdateUrl))
        {
            _log?.ErrorFormat("Content is only taken by https, not from \"{0}\"", _assetUpdateUrl);
            return null;
        }
        _log?.InfoFormat("create Http request,url:{0}", _assetUpdateUrl);
        return _httpRequest = new HttpThreadRequest((name, success) =>
        {
            _log?.InfoFormat("file down finish, name:{0},Ret:{1}", name, success);
            _downFileFinishQueue.Push(new DownResult(name, success));
        }, DownloadFolder, _assetUpdateUrl, DownloadsAtATime);
    }

    private DownResInfo ToDownload(AssetItemInfo item) =>
        new() { name = item.name, nFileSize = item.size, md5 = item.md5, downCount = MAX_FILE_DOWN_COUNT, nDownSize = SizeOfPart(item) };

    /// <summary>What a broken connection or the end of the game has left of a file. At least its last byte comes anew, and with it the check.</summary>
    private int SizeOfPart(AssetItemInfo item)
    {
        if (!UpdateWeb.IsFileName(item.name))
            return 0;
        var part = new FileInfo(PathHelper.Combine(DownloadFolder, item.name) + UpdateWeb.PartSuffix);
        return part.Exists ? (int)Math.Clamp(part.Length, 0, Math.Max(item.size - 1, 0)) : 0;
    }

    private void TakeResults()
    {
        _downFileFinishQueue.Switch();
        if (_downFileFinishQueue.Empty())
            return;
        List<DownResult> results = [];
        while (!_downFileFinishQueue.Empty())
            results.Add(_downFileFinishQueue.Pop());
        // Recorded together, which costs hardly more than one alone.
        List<AssetItemInfo> files = [.. results.Where(r => r.Success && !IsArchive(r.Name)).Select(r => Wanted(r.Name)).OfType<AssetItemInfo>()];
        var recorded = _updateAssetFileCacheAndDB(files);
        foreach (var result in results)
        {
            if (result.Success && (recorded || IsArchive(result.Name)))
                OnFileDown(result.Name);
            else
                OnFileFailed(result.Name, result.Success ? UpdateFault.Storage : _httpRequest?.LastFault ?? UpdateFault.Release);
        }
    }

    private AssetItemInfo? Wanted(string name) =>
        _assetUpdateNowDict.GetValueOrDefault(name) ?? _assetUpdatePlayDict.GetValueOrDefault(name) ?? _assetsInZipDict.GetValueOrDefault(name);

    private static bool IsArchive(string name) => name.EndsWith(".zip", StringComparison.Ordinal);

    private void OnFileDown(string name)
    {
        if (IsArchive(name) && Wanted(name) != null)
            _needUnZipFileQueue.Enqueue(name);
        _assetUpdateNowDict.Remove(name);
        _assetUpdatePlayDict.Remove(name);
        _assetsInZipDict.Remove(name);
        Answer(name, true);
        if (IsUpdating)
            _nextAssetsFileStep(_downType);
    }

    private void OnFileFailed(string name, UpdateFault reason)
    {
        if (!IsUpdating || !(_assetUpdateNowDict.ContainsKey(name) || _assetUpdatePlayDict.ContainsKey(name)))
        {
            // The file stays wanted: who needs it again asks again.
            Answer(name, false);
            return;
        }
        EndDownloads();
        Fail(AreListsComing ? UpdateEventType.ASSET_ERROR_CHECK : UpdateEventType.ASSET_ERROR_DOWN, reason);
    }

    private void Fail(UpdateEventType step, UpdateFault reason)
    {
        _log?.ErrorFormat("The update stops at {0}: {1}", step, reason);
        fault = reason;
        SetState(step);
    }

    /// <summary>Whoever still waits for a file hears that it doesn't come.</summary>
    private void EndDownloads()
    {
        _httpRequest?.Dispose();
        _httpRequest = null;
        foreach (var name in _assetDowningDict.Keys.ToArray())
            Answer(name, false);
    }

    private void Answer(string name, bool success)
    {
        if (_assetDowningDict.Remove(name, out var waiting))
            waiting(name, success);
    }

    private void SetState(UpdateEventType state)
    {
        if (state == _state)
            return;
        _log?.InfoFormat("set asset state, new:{0},old:{1}", state, _state);
        _state = state;
        var callback = _assetsStateChangeCallback;
        // From here on the game runs, and single downloads concern nobody but those who wait for them.
        if (state == UpdateEventType.ASSET_CHECK_FINISH)
            _assetsStateChangeCallback = null;
        callback?.Invoke(state);
    }
}
