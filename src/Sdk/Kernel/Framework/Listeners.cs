using System.Collections.Generic;
using Brimhold.Sdk.Payment;
using ORN.Core.VO;
using ORN.Framework.VO;
using ORN.Modules.AppConf.VO;

namespace ORN.Framework.Listener;

/// <summary>Hears how the application configuration was loaded.</summary>
public interface ORNAppConfListener
{
    void OnInitialized(ORNPrimaryAppConf appConf, ORNEasternStandardTime? easternStandardTime);

    /// <param name="appConfBackup">The kept copy; null when there is none.</param>
    /// <param name="easternStandardTime">By this device's clock.</param>
    void OnFailback(ORNPrimaryAppConfBackup? appConfBackup, ORNEasternStandardTime? easternStandardTime);
}

public interface ORNLoadResultListener
{
    /// <summary>Comes with the kept items first, and with the fresh ones later. After a failure there may be none.</summary>
    void OnProductsLoaded(List<ORNGameItem>? items);
}

/// <summary>The game's link to where its players come from. Answering false has the event offered again at later starts.</summary>
public interface ORNAdvertisingListener
{
    void ShouldInitialize();
    void OnLaunch(ORNInternalStateContext context);
    bool OnInstall();
    bool OnSignUp(ORNInternalStateContext context);
    bool OnDayTwoRetension(ORNInternalStateContext context);
}

public interface ORNEventListener
{
    void OnLaunch(ORNInternalStateContext context);
    void OnInstall();
    void OnInitialLogin(ORNInternalStateContext context, bool isOfInstallation);
    void OnStartingUp(ORNInternalStateContext context);
}
