/*
 * Starts loads of named configurations, keeps the running ones in a list and turns their records
 * into what each kind of caller expects. The public load methods wrap the caller's delegates in
 * two actions and give them to Start, which makes a task, registers it and starts it; the task's
 * end calls one of the two. A failed load passes on the kept copy with its download time, or null.
 * Destroy marks the running tasks and empties the list, yet their callers still get an answer.
 */
using System;
using System.Collections.Generic;
using ORN.Core.Components;
using ORN.Core.Components.Module;
using ORN.Core.Configuration;
using ORN.Core.Error;
using ORN.Foundation.Log;
using ORN.Framework.VO;
using ORN.Modules.AppConf.Delegate;
using ORN.Modules.AppConf.Internal;
using ORN.Modules.AppConf.VO;

namespace ORN.Modules.AppConf.Delegate
{
    /// <param name="serverTime">null when the server hasn't told it.</param>
    public delegate void ORNAppConfDelegate(ORNAppConf? appConfig, ORNEasternStandardTime? serverTime);

    /// <param name="appConfigBackup">null when there was no kept copy either.</param>
    public delegate void ORNBackupAppConfDelegate(ORNAppConfBackup? appConfigBackup, ORNEasternStandardTime? localTime, ORNError error);

    /// <inheritdoc cref="ORNAppConfDelegate"/>
    public delegate void ORNPrimaryAppConfDelegate(ORNPrimaryAppConf? appConfig, ORNEasternStandardTime? serverTime);

    /// <inheritdoc cref="ORNBackupAppConfDelegate"/>
    public delegate void ORNPrimaryBackupAppConfDelegate(ORNPrimaryAppConfBackup? appConfigBackup, ORNEasternStandardTime? localTime, ORNError error);
}

namespace ORN.Modules.AppConf
{
    public interface ORNLoadingAppConf
    {
        /// <summary>Loads the configuration that the whole game goes by. One of the two is called.</summary>
        void LoadPrimaryConfig(string name, ORNPrimaryAppConfDelegate? appConfDelegate, ORNPrimaryBackupAppConfDelegate? backupAppConfDelegate);
    }
}

namespace ORN.Modules.AppConf.Extended
{
    /// <summary>Loads configurations by their names, and gives the kept copy of the last time when no address answers.</summary>
    public class ORNLoadingAppConfImpl(ORNConfiguration configuration) : CompatProxyModuleBase(configuration), IAppConfCompatProxy, ORNLoadingAppConf
    {
        private const string TAG = "ORNAppConfigService";

        private readonly List<ORNLoadingAppConfTask> loadingAppConfTasks = [];

        public virtual void LoadPrimaryConfig(string name, ORNPrimaryAppConfDelegate? appConfDelegate, ORNPrimaryBackupAppConfDelegate? backupAppConfDelegate) =>
            LoadPrimaryConfig(name, Configuration.GameId, appConfDelegate, backupAppConfDelegate);

        public void LoadPrimaryConfig(string name, string gameId, ORNPrimaryAppConfDelegate? appConfDelegate, ORNPrimaryBackupAppConfDelegate? backupAppConfDelegate)
        {
            UniformLogger.Info(TAG, "LoadPrimaryConfig:" + name);
            // The true makes the task post its notifications, which happens before either action
            // runs. Both delegates may be null: the load still runs, and a fresh record is still
            // stored and announced.
            Start(name, gameId, true, record => appConfDelegate?.Invoke(record.ToPrimaryAppConf(), record.easternStandardTime), (kept, error) =>
            {
                // Without a kept copy the backup as a whole is null, so the receiver has to test
                // it before it reads appconf. The download time is looked up by the same name and
                // game id under which the task stores a record.
                ORNPrimaryAppConfBackup? backup = kept == null ? null
                    : new() { appconf = kept.ToPrimaryAppConf(), backupsTimeStamp = AppConfInternal.GetAppconfDownloadTimestamp(name, gameId) };
                backupAppConfDelegate?.Invoke(backup, ORNEasternStandardTime.Now(), error);
            });
        }

        /// <summary>
        /// Takes the name first, whereas the overload for the compat proxy takes the game id first.
        /// Both are strings, so the compiler won't notice when they are swapped.
        /// </summary>
        public void Load(string name, string gameId, ORNAppConfDelegate? appConfDelegate, ORNBackupAppConfDelegate? backupAppConfDelegate)
        {
            UniformLogger.Info(TAG, "Load Config:" + name);
            Start(name, gameId, false, record => appConfDelegate?.Invoke(record.ToAppConf(), record.easternStandardTime), (kept, error) =>
            {
                ORNAppConfBackup? backup = kept == null ? null
                    : new() { appconf = kept.ToAppConf(), backupsTimeStamp = AppConfInternal.GetAppconfDownloadTimestamp(name, gameId) };
                backupAppConfDelegate?.Invoke(backup, ORNEasternStandardTime.Now(), error);
            });
        }

        /// <inheritdoc/>
        public virtual void Load(string gameId, string name, AppConfCompatProxyDelegate.LoadAppConfDelegate? loadAppConfDelegate) => Load(name, gameId,
            (appConf, time) => loadAppConfDelegate?.Invoke(new AppConfImpl(appConf!), (time ?? ORNEasternStandardTime.Now()).Timestamp),
            (backup, time, _) => loadAppConfDelegate?.Invoke(backup == null ? null : new AppConfImpl(backup.appconf!, true, backup.backupsTimeStamp), time!.Timestamp));

        public override void OnInit()
        {
        }

        public override void OnInitialized()
        {
        }

        public override void Destroy()
        {
            UniformLogger.Info(TAG, "Destroy");
            // A task's Destroy only logs and sets a flag. It doesn't call back into End, so the
            // list can't change while it is walked.
            foreach (var task in loadingAppConfTasks)
                task.Destroy();
            // A task that ends later finds itself gone from the list; Remove then changes nothing
            // and its caller is told as usual.
            loadingAppConfTasks.Clear();
        }

        private void Start(string name, string gameId, bool isPrimary, Action<AppConfInternal> loaded, Action<AppConfInternal?, ORNError> failed)
        {
            // The lambdas below reach this variable through End, so it needs a value before they
            // are made. By the time End runs it holds the task, since nothing is loaded before
            // task.Start.
            ORNLoadingAppConfTask? task = null;
            task = new ORNLoadingAppConfTask(name, gameId, isPrimary, record => End(() => loaded(record)), (kept, error) =>
            {
                UniformLogger.Info(TAG, $"Loading {name} failed");
                EventComponent.LogError(error);
                End(() => failed(kept, error));
            });
            // Registered before it starts, so that an answer that comes while Start is still
            // running finds the task in the list and can remove it.
            loadingAppConfTasks.Add(task);
            task.Start();

            void End(Action tell)
            {
                // Removed before the caller is told, so a callback that starts another load or
                // destroys the module meets a list without this finished task.
                loadingAppConfTasks.Remove(task!);
                // An exception from the game's callback stops here and is logged, so it doesn't
                // run back into the task that is just ending. The conversion of the record happens
                // inside tell as well, so its failures are logged in the same way.
                try
                {
                    tell();
                }
                catch (Exception e)
                {
                    UniformLogger.GameCallbackError(TAG, e);
                }
            }
        }
    }
}

namespace ORN.Modules.AppConf.Internal
{
    /// <inheritdoc cref="IAppConf"/>
    public sealed class AppConfImpl(ORNAppConf appconf, bool isBackup = false, long backupTimeStamp = 0) : IAppConf
    {
        public string GetRawString() => appconf.GetRawString();
        public bool IsBackup() => isBackup;
        public long BackupTimestamp() => backupTimeStamp;
    }
}
