/*
 * Finds out whether the client is outdated, by a configuration that is downloaded and kept in
 * _config. RunAppVerCheck asks for it through RequestConfig, OnUpdate drives the request, and
 * Decide turns the answer into the next _state, which SetState reports to the callback.
 * CheckVersionWhenPlay uses the same request but only answers yes or no. There is one request
 * slot, so a new request closes the one before. The getters read _config and give empty values
 * until one has been loaded or downloaded.
 */
using System;
using System.Collections.Generic;
using System.IO;
using Brimhold.Engine;
using Quarn.Modular;
using Quarn.Modular.Ioc;
using Quarn.Modular.Update;
using Quarn.Runtime.Logging;
using Quarn.Runtime.Util;

namespace Brimhold.Toolkit.Resources;

/// <inheritdoc cref="IApplicationService"/>
[HiddenFromScripts]
public partial class ApplicationModule : UpdateModule, IApplicationService
{
    /// <summary>Seconds for the configuration, without which the game doesn't begin: on a slow line its way takes longer than most answers'.</summary>
    private const int ConfigTimeOut = 15;

    private UpdateEventType _state;
    private UpdateFault fault;
    private Action<UpdateEventType>? _stateChangeCallBack;
    /// <summary>
    /// The last configuration that could be read, from whichever source. A failed request or load
    /// leaves it as it was; OnEnd drops it.
    /// </summary>
    private ApplicationConfig? _config;
    private HttpRequestRes? _httpRes;
    private string _csVersion = "";
    private ILog? _log;

    /// <summary>Stays with the downloaded content, and goes with it.</summary>
    private static string KeptConfig => PathHelper.Combine(UpdateConfig.UPDATE_ASSET_PATH, UpdateConfig.applicationConfigName);

    /// <summary>
    /// Has a meaning only after an error state: success doesn't reset it, and a failed
    /// CheckVersionWhenPlay changes it without a change of state.
    /// </summary>
    public UpdateFault GetUpdateAppFault() => fault;

    public string GetVersion() => _config?.resVersion ?? "";

    public string GetResUpdateUrl()
    {
        var url = _config switch
        {
            null => "",
            { updateDir: "" } => _config.resUrl,
            _ => PathHelper.Combine(_config.resUrl, UpdateConfig.UPDATE_PLATFORM_BASE, _config.updateDir),
        };
        _log?.InfoFormat("Get Res UpdateUrl:{0}", url);
        return url;
    }

    /// <summary>
    /// The operands stand the other way round than in Decide: the configuration's version first,
    /// the client's second. _csVersion is empty until RunAppVerCheck has accepted a call.
    /// </summary>
    public bool IsSubmitStateVer() => _config != null && VersionUtil.VersionCompare(_config.submitStateVer, _csVersion);

    public bool IsStartUpdateSubPack() => _config is { startUpdatePackRes: true };

    public List<ResModuleInfo>? GetApplicationResModuleInfo() => _config?.resModuleList;

    public void ResetAppVerCheck()
    {
        _log?.Info("Reset AppVerCheck");
        RemoveRegistrations();
    }

    /// <summary>
    /// A call that is refused, because a check runs or an argument is empty, neither stores nor
    /// invokes its callback.
    /// </summary>
    public void RunAppVerCheck(string url, string csVersion, Action<UpdateEventType>? callback, bool bUpdateDebug)
    {
        if (_state == UpdateEventType.APP_VER_CHECK_BEGIN)
        {
            _log?.Warn(" AppVerCheck is Runing,do not Run Again!");
            return;
        }
        if (string.IsNullOrEmpty(url) || string.IsNullOrEmpty(csVersion))
        {
            _log?.Warn(" AppVerCheck is Runing,url or  csVersion is Null!");
            return;
        }
        _csVersion = csVersion;
        _stateChangeCallBack = callback;
        // Has to come before RequestConfig, which answers at once when it refuses the address:
        // this state would otherwise overwrite the error. It also makes a repeated error a change
        // again, so that SetState reports it.
        SetState(UpdateEventType.APP_VER_CHECK_BEGIN);
        sizeRequest = null;
        RequestConfig(url, bUpdateDebug, config =>
        {
            if (config == null)
                Fail(UpdateEventType.APP_VER_ERROR_CHECK, fault);
            else
                Decide(config);
        });
    }

    /// <summary>
    /// False also stands for empty arguments and a failed request. _state isn't touched, but a good
    /// answer replaces _config.
    /// </summary>
    public void CheckVersionWhenPlay(string url, string csVersion, string resVersion, Action<bool>? callback, bool bUpdateDebug)
    {
        if (string.IsNullOrEmpty(url) || string.IsNullOrEmpty(csVersion) || string.IsNullOrEmpty(resVersion))
        {
            callback?.Invoke(false);
            return;
        }
        RequestConfig(url, bUpdateDebug, config => callback?.Invoke(config != null
            && (VersionUtil.VersionCompare(csVersion, config.appForceVersion) || VersionUtil.VersionCompare(resVersion, config.resVersion))));
    }

    public bool KeepApplicationConfig()
    {
        try
        {
            if (_config == null)
                return false;
            Directory.CreateDirectory(UpdateConfig.UPDATE_ASSET_PATH);
            ApplicationConfig.SaveToFile(KeptConfig, _config);
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            _log?.ErrorFormat("{0} can't be written: {1}", KeptConfig, e.Message);
            return false;
        }
    }

    public void LoadLocalApplicationConfig(bool bRunAB)
    {
        if (!bRunAB)
            return;
        // The kept file counts only while it describes the content recorded as installed: a kept
        // 1.2 with a recorded 1.1 leads to the packaged configuration.
        if (ApplicationConfig.LoadConfigByPath(KeptConfig) is { } kept && kept.resVersion == UserDataManager.GetString(UpdateConfig.RES_VERSION_KEY))
            _config = kept;
        else
            LoadPackagedConfig();
        _log?.InfoFormat("local application config:{0}", _config?.resVersion);
    }

    private void LoadPackagedConfig()
    {
        var path = PathHelper.Combine(UpdateConfig.STREAMING_ASSET_PATH, UpdateConfig.APPLICATIONCONFIG_BUNDLE_PATH);
        if (!File.Exists(path) || Bundle.Open(path) is not { } bundle)
        {
            _log?.Warn("Load Local ApplicationConfig AssetBundle fail");
            return;
        }
        var record = bundle.Load<TextAsset>(Path.GetFileNameWithoutExtension(UpdateConfig.applicationConfigName))?.Bytes;
        bundle.Unload(true);
        _config = (record == null ? null : ApplicationConfig.FromBytes(record)) ?? _config;
    }

    protected override void OnInit()
    {
        IoCRepository.Instance.Bind<IApplicationService>(this);
        IoCRepository.Instance.Bind<ApplicationModule>(this);
        _log = LogManager.GetLogger(typeof(ApplicationModule));
    }

    protected override void OnStart() => _state = UpdateEventType.NONE;

    /// <summary>
    /// Sets the state directly, so the callback hears nothing of the end. A running size request
    /// isn't stopped; with the task forgotten, its result is ignored.
    /// </summary>
    protected override void OnEnd()
    {
        DropPackage();
        CloseRequest();
        sizeRequest = null;
        _config = null;
        _stateChangeCallBack = null;
        _state = UpdateEventType.NONE;
    }

    protected override void OnDispose() => RemoveRegistrations();

    protected override void OnUpdate(float deltaTime)
    {
        // Catches a check that has lost its request, for example to CheckVersionWhenPlay: the
        // replacement answers only its own caller, and the state would stay APP_VER_CHECK_BEGIN
        // for good.
        if (_state == UpdateEventType.APP_VER_CHECK_BEGIN && _httpRes == null && sizeRequest == null)
            Fail(UpdateEventType.APP_VER_ERROR_CHECK, UpdateFault.Connection);
        if (_httpRes is { } request)
        {
            request.Update(deltaTime);
            // The answer may come during Update, and its callback may have started another
            // request, which must not be closed here.
            if (request.isDone && request == _httpRes)
                CloseRequest();
        }
        UpdatePackage();
    }

    private static void RemoveRegistrations()
    {
        IoCRepository.Instance.UnBind<IApplicationService>();
        IoCRepository.Instance.UnBind<ApplicationModule>();
    }

    /// <summary>Replaces a request that still runs.</summary>
    private void RequestConfig(string url, bool bUpdateDebug, Action<ApplicationConfig?> answer)
    {
        CloseRequest();
        var address = bUpdateDebug
            ? PathHelper.Combine(url, VersionUtil.UPDATE_DEBUG_DIR, UpdateConfig.applicationConfigName)
            : PathHelper.Combine(url, UpdateConfig.applicationConfigName);
        // The changing query keeps caches on the way from answering with an older configuration.
        address = $"{address}?t={DateTimeOffset.UtcNow.ToUnixTimeSeconds()}";
        _log?.InfoFormat("request app config url:{0}", address);
        if (!UpdateWeb.IsSafe(address))
        {
            _log?.ErrorFormat("The application configuration is only taken by https, not from {0}", url);
            fault = UpdateFault.Release;
            answer(null);
            return;
        }
        // The answer reads Error from this local, since _httpRes may hold another request by then.
        var request = _httpRes = new HttpRequestRes { TimeOut = ConfigTimeOut };
        request.AddRequestFileTask(address, null, (_, bytes) =>
        {
            var config = bytes == null ? null : ApplicationConfig.FromBytes(bytes);
            if (config == null)
            {
                fault = bytes == null ? UpdateFault.Connection : UpdateFault.Release;
                _log?.ErrorFormat("{0} gives no application configuration: {1}", url, bytes == null ? request.Error : "the record is damaged");
            }
            // Set before the answer is passed on, because Decide may go on to RequestPackageSize,
            // which takes the address from _config.
            _config = config ?? _config;
            answer(config);
        }, HttpReqType.REQ_TYPE_GET);
    }

    private void CloseRequest()
    {
        _httpRes?.Close();
        _httpRes = null;
    }

    /// <summary>
    /// The forced version is tested first, so that a client behind both limits isn't merely
    /// advised. With appForceVersion 2.0 and appMinVersion 3.0, client 1.0 must update, 2.5 gets
    /// the tip and 3.5 passes. When a package is needed, the state stays APP_VER_CHECK_BEGIN until
    /// UpdatePackage has its size.
    /// </summary>
    private void Decide(ApplicationConfig config)
    {
        if (VersionUtil.VersionCompare(_csVersion, config.appForceVersion))
        {
            _log?.InfoFormat("need app Update, app ver:{0}, forceVer:{1}", _csVersion, config.appForceVersion);
            if (config.jumpAppStore)
                SetState(UpdateEventType.APP_VER_JUMP_STORE);
            else
                RequestPackageSize();
        }
        else if (VersionUtil.VersionCompare(_csVersion, config.appMinVersion))
        {
            _log?.InfoFormat("need app min tip, app ver:{0}, forceVer:{1}", _csVersion, config.appMinVersion);
            SetState(UpdateEventType.APP_VER_NEED_MINTIP);
        }
        else
        {
            SetState(UpdateEventType.APP_VER_CHECK_FINISH);
        }
    }

    /// <summary>
    /// Stores the reason before the state, since the callback may ask GetUpdateAppFault right away.
    /// </summary>
    private void Fail(UpdateEventType step, UpdateFault reason)
    {
        fault = reason;
        SetState(step);
    }

    /// <summary>
    /// Reports changes only. _state is set before the callback runs, so the callback may start the
    /// next step from within; a caller can therefore find yet another state when this returns.
    /// </summary>
    private void SetState(UpdateEventType state)
    {
        if (state == _state)
            return;
        _log?.InfoFormat("AppVerState,new state:{0}", state);
        _state = state;
        _stateChangeCallBack?.Invoke(state);
    }
}
