using ORN.Core.Components;
using ORN.Core.Components.Module;
using ORN.Core.Configuration;
using ORN.Core.Error;
using ORN.Framework.VO;
using ORN.Modules.AppConf.Delegate;
using ORN.Modules.AppConf.VO;

namespace ORN.Modules.AppConf.VO
{
    public interface ORNPrimaryAppConf
    {
        string GetRawString();
    }

    /// <summary>The copy that was kept of an earlier load.</summary>
    public class ORNPrimaryAppConfBackup
    {
        public ORNPrimaryAppConf? appconf;

        /// <summary>When it was loaded, in Unix seconds.</summary>
        public long backupsTimeStamp;
    }
}

namespace ORN.Modules.AppConf.Delegate
{
    public delegate void ORNPrimaryAppConfDelegate(ORNPrimaryAppConf? appConfig, ORNEasternStandardTime? serverTime);

    public delegate void ORNPrimaryBackupAppConfDelegate(ORNPrimaryAppConfBackup? appConfigBackup, ORNEasternStandardTime? localTime, ORNError error);
}

namespace ORN.Modules.AppConf.Internal
{
    public class AppConfInternal
    {
        public string? rawString, metaData;
        public bool isBackups;
    }

    public class PrimaryAppConfigLoadedEvent
    {
        /// <summary>In milliseconds.</summary>
        public long RequestTime { get; set; }
        public ORNEasternStandardTime? EasternStandardTime { get; set; }
        public AppConfInternal? AppConfInternal { get; set; }
    }
}

namespace ORN.Modules.AppConf.Internal.Wrapper
{
    public class ServerTimeNotifyModel
    {
        /// <summary>Unix time in milliseconds.</summary>
        public long ServerTimestamp { get; set; }
        public string MetaConfigJSONString { get; set; } = "";
    }
}

namespace ORN.Modules.AppConf
{
    public interface ORNLoadingAppConf
    {
        void LoadPrimaryConfig(string name, ORNPrimaryAppConfDelegate? appConfDelegate, ORNPrimaryBackupAppConfDelegate? backupAppConfDelegate);
    }
}

namespace ORN.Modules.AppConf.Extended
{
    /// <summary>Loads nothing yet: callers hear so at once.</summary>
    public class ORNLoadingAppConfImpl(ORNConfiguration configuration) : CompatProxyModuleBase(configuration), IAppConfCompatProxy, ORNLoadingAppConf
    {
        public void Load(string gameId, string name, AppConfCompatProxyDelegate.LoadAppConfDelegate? loadAppConfDelegate) =>
            loadAppConfDelegate?.Invoke(null, ORN.Core.ORNSDKContext.GetNowTimeStamp());

        public void LoadPrimaryConfig(string name, ORNPrimaryAppConfDelegate? appConfDelegate, ORNPrimaryBackupAppConfDelegate? backupAppConfDelegate)
        {
            var now = new ORNEasternStandardTime();
            now.InitWithTimestampOfSecond(ORN.Core.ORNSDKContext.GetNowTimeStamp());
            backupAppConfDelegate?.Invoke(null, now, ORNError.Error("100107"));
        }

        public override void OnInit()
        {
        }

        public override void OnInitialized()
        {
        }

        public override void Destroy()
        {
        }
    }
}
