using System.Collections.Generic;
using System.Globalization;
using ORN.Core;
using ORN.Core.Components;
using ORN.Core.Components.Journal.Performance;
using ORN.Core.Error;
using ORN.Foundation.Wrappers.Helpers;
using ORN.Modules.Incident.VO;

namespace ORN.Framework.Internal;

/// <summary>Sends packed log files in as reports. All files of one object carry the time of its making.</summary>
public class RunningTimeLogUploadService : IRunningTimeLogUploadService
{
    private readonly Dictionary<string, string> device = new()
    {
        ["TimeZoneOffset"] = DeviceInfoHelper.GetTimeZoneOffset().ToString(CultureInfo.InvariantCulture),
        ["Manufacturer"] = DeviceInfoHelper.GetManufacturer(),
        ["OsVersion"] = DeviceInfoHelper.GetOsVersion(),
        ["CurrentDate"] = ORNSDKContext.GetNowTimeStamp().ToString(CultureInfo.InvariantCulture),
    };

    private readonly string udid = ComponentManager.DataCenterCmpt().GetUDID(), deviceMode = DeviceInfoHelper.GetModel();
    private readonly string gameVersion = AppInfoHelper.GetAppVersionCode().ToString(CultureInfo.InvariantCulture);

    public void Upload(string userId, string file, RunningTimeLogUploadResultDelegate? resultDelegate) =>
        ComponentManager.EngineCmpt().TaskManager.AddRunnable(() => SaveIncident(userId, file, resultDelegate));

    public void SaveIncident(string userId, string file, RunningTimeLogUploadResultDelegate? resultDelegate)
    {
        var incident = new ORNIncident
        {
            GameId = ComponentManager.DataCenterCmpt().Configuration.GameId,
            UserId = userId,
            DeviceId = udid,
            DeviceMode = deviceMode,
            GameVersion = gameVersion,
            Summary = "VEXA Log",
            VCSVersion = ORNSDKContext.Version.GenerateCodebase(),
            ExtraFields1 = device,
            PostFile = file,
        };
        ModulesManager.ShareInstance().GetIncidentCollector().SaveIncident(incident, (_, result) => resultDelegate?.Invoke(ORNError.NoneError(), result.IsSuccess));
    }
}
