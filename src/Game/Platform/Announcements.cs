using System;

namespace Plateform;

/// <summary>The platform's configuration as it was last loaded.</summary>
public static class GameAnnouncementsHelper
{
    /// <summary>null until one was loaded.</summary>
    public static ORNPrimaryAppConf? primaryAppConf;

    /// <summary>The server's time when it was loaded.</summary>
    public static ORNEasternStandardTime? standardTime;
}

/// <summary>Loads the configuration anew when the servers are closed for maintenance.</summary>
public static class GameMaintenanceHelper
{
    /// <summary>Called after each configuration that <see cref="ReloadAppConfig"/> has brought.</summary>
    public static Action? OnLoadAppConf;

    public static void ReloadAppConfig()
    {
    }
}
