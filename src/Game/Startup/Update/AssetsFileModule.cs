#pragma warning disable CS0414 // until the module works
using System;
using System.Collections.Generic;
using Quarn;
using Quarn.Modular;
using Quarn.Modular.Database;
using Quarn.Modular.Ioc;
using Quarn.Modular.Update;

namespace Brimhold.Game.Startup;

/// <summary>Keeps the catalogue of the content's files, brings them up to date and serves them to the bundle module.</summary>
public partial class AssetsFileModule : UpdateModule, IAssetsCheckService, IAssetsFileService
{
    private const string ASSETSFILE_DB_NAME = "assetsFileMgr";
    private const int MAX_FILE_DOWN_COUNT = 2;

    [Autowired] private IApplicationService _applicationService = null!;
    [Autowired] private IResPackService _resPackService = null!;
    [Autowired] private IDatabaseService _databaseService = null!;

    // All by file name.
    private readonly Dictionary<string, AssetItemCacheData> _assetCacheDict = [];
    private readonly Dictionary<string, AssetItemInfo> _assetApkDict = [];
    private readonly Dictionary<string, AssetItemInfo> _assetUpdateNowDict = [];
    private readonly Dictionary<string, AssetItemInfo> _assetUpdatePlayDict = [];
    private readonly Dictionary<string, AssetItemInfo> _assetsInZipDict = [];

    /// <summary>Who waits for a file; several callers of one file are combined.</summary>
    private readonly Dictionary<string, Action<string, bool>> _assetDowningDict = [];

    /// <summary>The name of a bundle without its variant, and the file name of the variant in use.</summary>
    private readonly Dictionary<string, string> _assetVariantMapDict = [];

    public UpdateEventType GetAssetsFileState() => UpdateEventType.NONE;
    public long GetNeedUpdateAssetSize(AssetFileDownType type) => 0;
    public long GetUpdateAssetDownSize() => 0;
    public void RunAssetsFileCheck(string initResVersion, Action<UpdateEventType>? callback, AssetFileDownType type) { }
    public void RunAssetsFileUpdate(AssetFileDownType type) { }

    /// <summary>Downloads a file while the game runs, and answers those who wait for it in <see cref="_assetDowningDict"/>.</summary>
    private void DownloadNow(AssetItemInfo item) { }

    /// <summary>Whether a downloaded file is no longer as it was recorded.</summary>
    private bool _checkLocalFileIsChange(string name, int size, int lastTime) => false;

    protected override void OnInit()
    {
        IoCRepository.Instance.Bind<IAssetsCheckService>(this);
        IoCRepository.Instance.Bind<IAssetsFileService>(this);
    }
}
