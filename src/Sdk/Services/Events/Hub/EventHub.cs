/*
 * Routes the events of the SDK and the game to clients and builds new clients when the server's
 * configuration arrives. OnInit creates the default client and registers for notifications. When
 * the primary configuration has loaded, its text is stored, the player's address noted and
 * Configure run, which checks the text, forgets the former state and creates a game, an SDK and an
 * experimental client with their own streams, filters and triggers. The available flag marks that
 * step: id changes go to the default client before it and to the three others after it.
 */
using System;
using System.Collections.Generic;
using ORN.Core.Components;
using ORN.Core.Components.Module;
using ORN.Core.Configuration;
using ORN.Foundation.Helpers;
using ORN.Foundation.Log;
using ORN.Foundation.Wrappers.Helpers;
using ORN.Modules.AppConf.Internal;
using ORN.Modules.AppConf.Internal.Wrapper;
using ORN.Modules.EventCollection.Extended;
using ORN.Modules.EventCollection.Internal.Filter;
using ORN.Modules.EventCollection.Internal.Packet;
using ORN.Modules.EventCollection.Internal.StreamService;
using ORN.Modules.EventCollection.Internal.Trigger;
using ORN.Modules.EventCollection.Internal.VO;

namespace ORN.Modules.EventCollection.Internal.Client;

/// <summary>
/// Collects the events of the SDK and of the game. Until the server has said what it wants, one client takes them all; then there is one
/// for each of them, and one for trials. Main thread only.
/// </summary>
public class EventHub : CompatProxyModuleBase, INotificationObserver
{
    private const string TAG = "EventHub", KeptUser = "orn.sdk.ec.ornid";

    /// <summary>Holds keys, and so only the enciphered text.</summary>
    private const string KeptMeta = "orn.sdk.ec.config.original";

    private static readonly string[] observed = [NotificationNames.PrimaryAppConfLoaded, NotificationNames.MetaLoaded, NotificationNames.GameSessionCreated];

    private readonly string gameVersionName = AppInfoHelper.GetAppVersionNameAndCode();
    private readonly InternalEventCollection internalEventCollection = new();
    private EventStrategyConfig gameStrategyConfig = new("game"), sdkStrategyConfig = new("sdk"), currentUserStrategyConfig = new("USERID");
    private Mode mode;
    private List<string>? userIds;
    private EventHubClient? gameClient, sdkClient, defaultClient, experimentalClient;
    private string? gameId, userId;
    private string ip = "";
    private bool available;
    private ORNEventCollectionImpl? eventCollectionImpl;
    private ORNExperimentalEventCollectionImpl? experimentalEventCollectionImpl;

    public EventHub(ORNConfiguration configuration) : base(configuration)
    {
        gameId = configuration.GameId;
        Reset();
        // Kept from an earlier run, so that OnUserIdChanged can tell a new player from the same
        // one coming back.
        userId = LocalStorage.ReadString(KeptUser);
    }

    public IEventHubClient? GameClient() => gameClient;
    public IEventHubClient? DefaultClient() => defaultClient;
    public IEventCollectionCompatProxy CreateInternalEventCollection() => internalEventCollection;

    /// <summary>The same one until the next configuration comes. One from before the first sends nothing.</summary>
    public ORNEventCollection CreateEventCollection()
    {
        if (gameClient == null)
            UniformLogger.Error(TAG, "EventCollection GameClient is null, check appConf is load success。Please user this methor");
        return eventCollectionImpl ??= new ORNEventCollectionImpl(gameClient);
    }

    /// <inheritdoc cref="CreateEventCollection"/>
    public ORNExperimentalEventCollection CreateExperimentalEventCollection() =>
        experimentalEventCollectionImpl ??= new ORNExperimentalEventCollectionImpl(experimentalClient, Configuration.GameId);

    public override void OnInit()
    {
        new AWSDefaultKinesisStream(new DefaultStreamConfig()).Resume();
        // EachEventTrigger looks at neither strategy nor player, so the values passed here don't
        // affect when events are sent.
        var trigger = new UploadingTrigger(sdkStrategyConfig, currentUserStrategyConfig, userIds);
        trigger.AddTrigger(new EachEventTrigger());
        ip = "";
        defaultClient = new DefaultEventHubClient(Configuration, trigger, new EventPacketContextProvider(), ip, gameVersionName);
        internalEventCollection.DefaultEventClient = defaultClient;
        // Comes last, so that the default client exists before a notification can arrive.
        foreach (var name in observed)
            ComponentManager.NotificationCenterCmpt().AddObserver(name, this);
    }

    public override void OnInitialized()
    {
    }

    public void OnNotification(ORNNotification notification)
    {
        UniformLogger.Debug(TAG, "EventHub OnNotification : " + notification.GetName());
        switch (notification.GetName())
        {
            // The default client hears of the session only while there is no SDK client to take
            // its place.
            case NotificationNames.GameSessionCreated:
                gameClient?.OnCreateGameSession();
                experimentalClient?.OnCreateGameSession();
                (sdkClient ?? defaultClient)?.OnCreateGameSession();
                break;
            // Taken only when the notification carries a configuration; without one, the case
            // below starts the default client instead.
            case NotificationNames.PrimaryAppConfLoaded when notification.GetObject() is PrimaryAppConfigLoadedEvent { AppConfInternal: { } loaded }:
                // The order matters: GetData reads back what WriteData stored, and Configure hands
                // ip to the new clients as it builds them. An empty text stores nothing, so one
                // stored by an earlier load is used again.
                WriteData(loaded.metaDataOriginalString);
                ip = loaded.clientIP ?? "";
                Configure(GetData());
                break;
            case NotificationNames.PrimaryAppConfLoaded:
                defaultClient?.OnEventHubInit();
                break;
        }
    }

    /// <summary>Stores nothing: this text is in the clear.</summary>
    public override void OnMetaLoaded(string meta)
    {
        UniformLogger.Debug(TAG, "OnMetaLoaded");
        Print();
    }

    public override void OnGameIdChanged(string oldOne, string newOne)
    {
        UniformLogger.Debug(TAG, $"onGameIdChanged:{newOne} {gameId}");
        if (!available)
        {
            defaultClient?.OnGameIdChanged(gameId, newOne);
            return;
        }
        // The lambda reads the field when it runs, so gameId may change only after the clients
        // have been told; otherwise they would get the new id as the old one too.
        if (gameId != null && gameId != newOne)
            Each(client => client.OnGameIdChanged(gameId, newOne));
        gameId = newOne;
    }

    public override void OnUserIdChanged(string oldOne, string newUserId)
    {
        UniformLogger.Debug(TAG, $"OnAccountIdChange:{newUserId} {userId}");
        // Neither the field nor storage changes here. With A kept from before and B reported now,
        // the default client hears of A to B; if B is reported again once the others are
        // available, they hear of A to B as well.
        if (!available)
        {
            defaultClient?.OnUserIdChanged(userId, newUserId);
            return;
        }
        if (newUserId == userId)
            return;
        // As with the game id, the clients are told before the field changes.
        Each(client => client.OnUserIdChanged(userId, newUserId));
        LocalStorage.WriteString(KeptUser, newUserId);
        userId = newUserId;
    }

    public override void Destroy()
    {
        // The observers go first, so that no notification reaches closed clients. Reset comes last
        // because it clears the fields that Each walks through.
        foreach (var name in observed)
            ComponentManager.NotificationCenterCmpt().RemoveObserver(name, this);
        defaultClient?.Close();
        Each(client => client.Close());
        Reset();
    }

    /// <param name="metaData">The plain text.</param>
    public void Configure(string metaData)
    {
        UniformLogger.Debug(TAG, "initialize with metaData");
        // Checked before anything is touched: a text that fails leaves the present clients and
        // strategies in use.
        if (!VerifyEventCollection(metaData, gameVersionName))
        {
            UniformLogger.Error(TAG, "VerifyEventCollection Error");
            return;
        }
        var streams = AWSKinesisStreamConfig.Create(metaData);
        // Comes after the streams are read, so that an exception there leaves the state as it was,
        // and before the new values are set: Reset clears userIds and calls Rest on the strategies
        // in the fields, which must still be the former ones.
        Reset();
        var config = EventCollectionConfig.Create(metaData, gameVersionName);
        // Mode and userIds must be set before the clients are built, since CreateEventHubClient
        // and CreateTrigger read them from the fields and not from parameters.
        mode = config.mode;
        (sdkStrategyConfig, gameStrategyConfig, currentUserStrategyConfig) = (config.SDKConfig(), config.GameConfig(), config.CurrentConfig());
        userIds = config.GetCurrentUserIds() is { } ids ? [.. ids] : null;
        defaultClient?.UpdateIp(ip);
        gameClient = CreateEventHubClient(new AWSGameKinesisStream(streams.GenerateGameStreamConfig()), EventHubClientType.Game, gameStrategyConfig, currentUserStrategyConfig);
        sdkClient = CreateEventHubClient(new AWSSDKKinesisStream(streams.GenerateSdkStreamConfig()), EventHubClientType.SDK, sdkStrategyConfig, currentUserStrategyConfig);
        // Trials get a stream with the SDK's configuration but count as type Game, so they follow
        // the game's strategy, and their triggers use the storage keys of that type.
        experimentalClient = CreateEventHubClient(new AWSSDKKinesisStream(streams.GenerateSdkStreamConfig()), EventHubClientType.Game, gameStrategyConfig, currentUserStrategyConfig);
        UniformLogger.Debug(TAG, "EventHub flush at initialization.");
        Each(client => client.OnEventHubInit());
        internalEventCollection.EventHubClient = sdkClient;
        available = true;
    }

    public static bool VerifyEventCollection(string metaData, string gameVersion)
    {
        try
        {
            // Only an exception counts as a failure, whether the text can't be read or doesn't fit
            // the schema.
            EventCollectionSchema.Check(EventCollectionConfig.ReadSection(metaData), gameVersion);
            UniformLogger.Debug(TAG, "validate eventcollection AppConfig Schema ok.");
            return true;
        }
        catch (Exception e)
        {
            UniformLogger.Error(TAG, "validate eventcollection AppConfig Schema error.", e);
            return false;
        }
    }

    public void Print() => UniformLogger.Debug(TAG,
        $"ip:{ip} mode:{mode} sdkStrategy:{sdkStrategyConfig} gameStrategy:{gameStrategyConfig} currentUserStrategy:{currentUserStrategyConfig} userIds:{string.Join(',', userIds ?? [])}");

    private static void WriteData(string? metaData)
    {
        if (!string.IsNullOrEmpty(metaData))
            LocalStorage.WriteString(KeptMeta, metaData);
    }

    private static string GetData()
    {
        var enciphered = LocalStorage.ReadString(KeptMeta);
        // The enciphered text has precedence; if there is none, or deciphering it gives nothing,
        // the text under the other key is taken as it stands.
        var meta = enciphered.Length == 0 ? "" : AppConfHelper.ParseMetaDataFromCiphertext(enciphered);
        return meta.Length > 0 ? meta : LocalStorage.ReadString("orn.sdk.ec.config");
    }

    /// <summary>
    /// Leaves defaultClient, ip, mode and the kept ids alone: Configure calls this when ip has just
    /// been set, and still needs the default client afterwards.
    /// </summary>
    private void Reset()
    {
        userIds = null;
        gameStrategyConfig.Rest();
        currentUserStrategyConfig.Rest();
        gameClient = sdkClient = experimentalClient = null;
        (eventCollectionImpl, experimentalEventCollectionImpl) = (null, null);
        available = false;
    }

    private void Each(Action<EventHubClient> tell)
    {
        // Missing clients are skipped, so this may run before a configuration has come. The
        // default client is left out; callers that mean it tell it themselves.
        foreach (var client in (EventHubClient?[])[gameClient, sdkClient, experimentalClient])
        {
            if (client != null)
                tell(client);
        }
    }

    private EventHubClient CreateEventHubClient(AWSKinesisStream streamService, EventHubClientType type, EventStrategyConfig config, EventStrategyConfig currentUserConfig)
    {
        if (mode == Mode.Normal)
            streamService.Resume();
        else
            streamService.Hold();
        var trigger = CreateTrigger(type, streamService, config, currentUserConfig);
        var filter = new WriteEventFilter(config, userIds, currentUserConfig);
        // WriteEventFilter stops at the first refusal, so the cheap level test spares the pattern
        // search for events that are dropped anyway.
        filter.AddFilter(new EventLevelFilter());
        filter.AddFilter(new EventNameFilter());
        if (type == EventHubClientType.Game)
            return new GameEventHubClient(Configuration, mode, streamService, trigger, filter, new EventPacketContextProvider(), ip, gameVersionName);
        filter.AddFilter(new EventSdkLogsFilter());
        return new SDKEventHubClient(Configuration, mode, streamService, trigger, filter, new EventPacketContextProvider(), ip, gameVersionName, userIds, config, currentUserConfig);
    }

    private UploadingTrigger CreateTrigger(EventHubClientType type, AWSKinesisStream streamService, EventStrategyConfig config, EventStrategyConfig currentUserConfig)
    {
        // Gets the same strategies and userIds as the filter, so that both choose alike for a
        // player.
        var trigger = new UploadingTrigger(config, currentUserConfig, userIds);
        trigger.AddTrigger(new DeviceEventTrigger());
        trigger.AddTrigger(new VolumeTrigger(type, streamService));
        trigger.AddTrigger(new FlushingCycleTrigger(type));
        return trigger;
    }
}
