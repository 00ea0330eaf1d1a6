/*
 * Answers IApplicationService from one nullable configuration and from constants. OnInit binds the
 * instance in the IoC container, and UpdateScene calls LoadLocalApplicationConfig before it runs
 * the game without updating.
 */
using System;
using System.Collections.Generic;
using Quarn.Modular;
using Quarn.Modular.Ioc;
using Quarn.Modular.Update;

namespace Brimhold.Game.Startup;

/// <inheritdoc cref="IApplicationService"/>
public class ApplicationModule : UpdateModule, IApplicationService
{
    private ApplicationConfig? _config;

    public string GetVersion() => _config?.resVersion ?? "";
    public long GetUpdateAppSize() => 0;
    public long GetUpdateAppDownSize() => 0;
    public float GetUpdateAppProgress() => 0;
    public string GetResUpdateUrl() => "";
    public bool IsSubmitStateVer() => false;
    /// <summary>
    /// False makes UpdateScene.DownType choose ASSET_TYPE_NOW instead of ASSET_TYPE_ALL.
    /// </summary>
    public bool IsStartUpdateSubPack() => false;
    public List<ResModuleInfo>? GetApplicationResModuleInfo() => _config?.resModuleList;
    public void ResetAppVerCheck() { }
    public void RunAppVerCheck(string url, string csVersion, Action<UpdateEventType>? callback, bool bUpdateDebug) { }
    public void RunAppUpdate() { }
    public bool InstallAPK(string path) => false;
    public void CheckVersionWhenPlay(string url, string csVersion, string resVersion, Action<bool>? callback, bool bUpdateDebug) { }
    /// <summary>
    /// Clears the configuration whatever bRunAB says; after that GetVersion returns "" and
    /// GetApplicationResModuleInfo returns null.
    /// </summary>
    public void LoadLocalApplicationConfig(bool bRunAB) => _config = null;

    protected override void OnInit()
    {
        // Bound under interface and class, so a lookup by either type finds this same instance.
        IoCRepository.Instance.Bind<IApplicationService>(this);
        IoCRepository.Instance.Bind<ApplicationModule>(this);
    }
}
