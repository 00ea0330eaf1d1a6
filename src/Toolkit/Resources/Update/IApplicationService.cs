using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Quarn.Modular.Update;

namespace Brimhold.Toolkit.Resources;

/// <summary>Knows the application configuration, checks the client's version against it and replaces the client.</summary>
[HiddenFromScripts]
public interface IApplicationService
{
    /// <summary>The newest version of the content; empty without a configuration.</summary>
    string GetVersion();

    /// <summary>The reason of the last error step.</summary>
    UpdateFault GetUpdateAppFault();

    /// <summary>The size of the new client in bytes.</summary>
    long GetUpdateAppSize();
    long GetUpdateAppDownSize();

    /// <summary>From 0 to 1.</summary>
    float GetUpdateAppProgress();

    /// <summary>Where content is downloaded from; empty without a configuration.</summary>
    string GetResUpdateUrl();

    /// <summary>Whether this client is newer than the one that a store reviews.</summary>
    bool IsSubmitStateVer();

    /// <summary>Whether files that are needed later are downloaded at the start, too.</summary>
    bool IsStartUpdateSubPack();

    /// <returns>null without a configuration</returns>
    List<ResModuleInfo>? GetApplicationResModuleInfo();

    /// <summary>Takes the service out of the repository.</summary>
    void ResetAppVerCheck();

    /// <summary>Fetches the configuration and reports to the callback what it means for this client.</summary>
    void RunAppVerCheck(string url, string csVersion, Action<UpdateEventType>? callback, bool bUpdateDebug);

    /// <summary>The next step of replacing the client, after the player has agreed.</summary>
    void RunAppUpdate();

    /// <summary>
    /// Hands a new client to the system's installer. Once a download is complete the module does it by itself in the next frame;
    /// when the system can't install it, the state becomes <see cref="UpdateEventType.APP_VER_ERROR_INSTALL"/>.
    /// </summary>
    bool InstallAPK(string path);

    /// <summary>Asks in the middle of the game whether there is a newer client or newer content.</summary>
    void CheckVersionWhenPlay(string url, string csVersion, string resVersion, Action<bool>? callback, bool bUpdateDebug);

    /// <summary>The content that the current configuration describes is installed now.</summary>
    /// <returns>false when it can't be written down</returns>
    bool KeepApplicationConfig();

    /// <summary>Takes the configuration of the content on this machine: that of the last update, or that which the client was delivered with.</summary>
    /// <param name="bRunAB">false when content doesn't come from bundles: nothing happens.</param>
    void LoadLocalApplicationConfig(bool bRunAB);
}
