using System;
using ORN.Base.Foundation.Helper;
using ORN.Base.Foundation.Platform;
using ORN.Core.Components;
using ORN.Core.Components.Service;
using ORN.Core.Components.Service.Refactor.Interceptor;
using ORN.Core.Error;
using ORN.Foundation.Log;
using ORN.Framework.VO;
using ORN.Modules.AppConf.Internal.Service;
using ORN.Modules.AppConf.Internal.Wrapper;

namespace ORN.Modules.AppConf.Internal
{
    /// <summary>Goes with the notification that the primary configuration has come.</summary>
    public class PrimaryAppConfigLoadedEvent
    {
        /// <summary>In milliseconds.</summary>
        public long RequestTime { get; set; }

        /// <summary>When it came by the server's clock.</summary>
        public ORNEasternStandardTime? EasternStandardTime { get; set; }
        public AppConfInternal? AppConfInternal { get; set; }
    }

    /// <summary>
    /// Loads one configuration: from the first address that answers, or else from the copy that was kept. It ends within three times the
    /// patience for one address.
    /// </summary>
    /// <param name="isPrimary">Tells the whole SDK of it, too.</param>
    /// <param name="loaded">Gets a fresh configuration.</param>
    /// <param name="failed">Gets the kept one or null, and what kept the last address from answering.</param>
    public sealed class ORNLoadingAppConfTask(string name, string gameId, bool isPrimary, Action<AppConfInternal> loaded, Action<AppConfInternal?, ORNError> failed)
    {
        private const string TAG = "ORNLoadingAppConfTask";

        private readonly AppConfURIHelper appConfUriHelper = new();
        private bool isDestroyed;

        public void Start() => LoadFrom(ORNCDNType.Static);

        /// <summary>The SDK that has asked is gone. Its caller still gets an answer, since he may be waiting for it behind a closed door.</summary>
        public void Destroy()
        {
            UniformLogger.Debug(TAG, "destroy");
            isDestroyed = true;
        }

        private void LoadFrom(ORNCDNType type)
        {
            UniformLogger.Debug(TAG, $"LoadFrom{type}Address");
            var url = ComponentManager.ServiceCmpt().GetAppConfUrl(type).URL() + appConfUriHelper.URI(gameId, name);
            new LoadingAppConfTask(url).Start((error, record, time) =>
            {
                if (record != null)
                    Finish(record, time);
                else if (type != ORNCDNType.SND)
                    LoadFrom(type + 1);
                else
                    FinishWithKept(error);
            });
        }

        private void Finish(AppConfInternal record, long time)
        {
            Diagnose("Success", name, true);
            PostAppConfig(record, time);
            record.Serialize(name, gameId);
            loaded(record);
        }

        private void FinishWithKept(ORNError error)
        {
            var code = error.GetReadableUniqueCode();
            UniformLogger.Info(TAG, "load AppConf failed. request error:" + code);
            var kept = AppConfInternal.CreateAppConfFromCache(name, gameId);
            if (kept != null)
            {
                UniformLogger.Info(TAG, "load AppConf from cache success. request error:" + code);
                kept.isBackups = true;
            }
            Diagnose(kept == null ? "Failed" : "Using Cache", $"{name} with error: {code}", kept != null);
            PostAppConfig(kept, -1);
            failed(kept, error);
        }

        private static void Diagnose(string what, string message, bool result) => new CPDLaunchDiagnosisInterceptor("appconf", what).PushEvent(message, result);

        private void PostAppConfig(AppConfInternal? record, long consumeTime)
        {
            if (!isPrimary || isDestroyed)
                return;
            UniformLogger.Debug(TAG, "PostAppConfig");
            var center = ComponentManager.NotificationCenterCmpt();
            center.PostNotificationEasy(NotificationNames.PrimaryAppConfLoaded, record == null ? null : new PrimaryAppConfigLoadedEvent
            {
                RequestTime = consumeTime,
                EasternStandardTime = record.easternStandardTime,
                AppConfInternal = record,
            });
            if (record != null)
                center.PostNotificationEasy(NotificationNames.MetaLoaded, record.metaData);
            var seconds = record?.easternStandardTime?.Timestamp ?? DateTimeHelper.GetNowTimeStamp();
            ServerTimeSyncHelper.SyncTime(seconds * 1000, record?.metaData ?? "");
        }
    }

    /// <summary>One attempt, which an address may not spin out.</summary>
    public sealed class LoadingAppConfTask(string url)
    {
        public delegate void LoadingAppConfTaskDelegate(ORNError error, AppConfInternal? appConfig, long consumeTime);

        private const string TAG = "LoadingAppConfTask", TooLate = "100106";
        private const int Patience = 5;

        private readonly AppConfService service = new();
        private LoadingAppConfTaskDelegate? loadingAppConfTaskDelegate;

        public void Start(LoadingAppConfTaskDelegate loaded)
        {
            UniformLogger.Debug(TAG, "start");
            loadingAppConfTaskDelegate = loaded;
            ComponentManager.EngineCmpt().TaskManager.AddTimerTask(DoTimeout, Patience);
            service.Load(url, (error, record, time) => End(error, record, time));
        }

        public void Stop() => ComponentManager.EngineCmpt().TaskManager.RemoveTimerTask(DoTimeout);

        private void DoTimeout()
        {
            UniformLogger.Info(TAG, "AppConf Time out, CancelRequest:" + LogMask.Address(url));
            End(ORNError.Error(TooLate), null, Patience * 1000);
        }

        /// <summary>Whatever comes first counts.</summary>
        private void End(ORNError error, AppConfInternal? record, long time)
        {
            var answer = loadingAppConfTaskDelegate;
            if (answer == null)
                return;
            loadingAppConfTaskDelegate = null;
            Stop();
            answer(error, record, time);
        }
    }
}

namespace ORN.Modules.AppConf.Internal.Wrapper
{
    public interface IAppConfURIFactory
    {
        string URI(string gameId, string name);
    }

    /// <summary>Where a configuration lies on its server.</summary>
    public sealed class AppConfURIHelper
    {
        private readonly IAppConfURIFactory? appConfUriFactory = ORNPlatformActivator.SelectInstance<IAppConfURIFactory>(
            new AppConfURIFactoryForMobileDevice(), new AppConfURIFactoryForMobileDevice(), new AppConfURIFactoryForMobileDevice(),
            new AppConfURIFactoryForEditor(), new AppConfURIFactoryForEditor());

        public string URI(string gameId, string name) => appConfUriFactory?.URI(gameId, name) ?? "";
    }

    public sealed class AppConfURIFactoryForMobileDevice : IAppConfURIFactory
    {
        public string URI(string gameId, string name) => $"/appconf/{gameId}/{name}?v=5";
    }

    /// <summary>Asks for the SDK's own part in the clear.</summary>
    public sealed class AppConfURIFactoryForEditor : IAppConfURIFactory
    {
        public string URI(string gameId, string name) => $"/appconf/{gameId}/{name}?v=5&decrypted";
    }

    /// <summary>Goes with the notification that the server has told its time.</summary>
    public class ServerTimeNotifyModel
    {
        /// <summary>Unix time in milliseconds.</summary>
        public long ServerTimestamp { get; set; }

        /// <summary>With secrets in it.</summary>
        public string MetaConfigJSONString { get; set; } = "";
    }

    public static class ServerTimeSyncHelper
    {
        public static void SyncTime(long serverTimestamp, string metaConfigJSONString)
        {
            UniformLogger.Debug("ServerTimeSyncHelper", $"serverTimestamp:{serverTimestamp}  ——  metaConfigJSONString: {metaConfigJSONString.Length} characters");
            ComponentManager.NotificationCenterCmpt().PostNotificationEasy(NotificationNames.SyncServerTime,
                new ServerTimeNotifyModel { ServerTimestamp = serverTimestamp, MetaConfigJSONString = metaConfigJSONString });
        }
    }
}
