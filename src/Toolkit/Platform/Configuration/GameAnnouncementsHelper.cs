using Brimhold.Engine;
using ORN.Framework.VO;
using ORN.Modules.AppConf.VO;

namespace Plateform;

/// <summary>The platform's configuration as it was last loaded.</summary>
public static class GameAnnouncementsHelper
{
    /// <summary>null until one was loaded.</summary>
    [HiddenFromScripts]
    public static ORNPrimaryAppConf? primaryAppConf;

    /// <summary>The server's time when it was loaded.</summary>
    [HiddenFromScripts]
    public static ORNEasternStandardTime? standardTime;

    /// <summary>What players are told at the login.</summary>
    public static string GetLoginContent() => primaryAppConf?.GetPrimaryAppConfParsedDataV2()?.MessagesContentLogin ?? "";

    public static void Reset() => (primaryAppConf, standardTime) = (null, null);
}
