using System;
using System.Collections.Generic;
using Brimhold.Engine;
using ORN.Core.Components.Service;
using ORN.Core.Components.Session;
using ORN.Core.Components.VO;
using ORN.Foundation.Log;
using ORN.Framework;

namespace ORN.Core.Components;

/// <summary>
/// Holds the SDK's components, made once in a fixed order, and tells them in that order of the SDK's life and of changes. One that
/// fails doesn't keep the others from hearing of it. Main thread only.
/// </summary>
public sealed class ComponentManager : INotificationObserver
{
    public enum Status
    {
        NONE = 0,
        INIT = 1,
        INITED = 2,
    }

    private const string TAG = "ComponentManager";

    private static readonly string[] relayed = [NotificationNames.GameIdChanged, NotificationNames.UserIdChanged, NotificationNames.MetaLoaded];

    private readonly List<IComponent> components = [];
    private readonly Dictionary<Type, IComponent> componentMap = [];
    private Status status;
    private bool preInited;

    public static ComponentManager SharedInstance { get; } = new();

    /// <summary>Another one at each start of the SDK; empty while it isn't running.</summary>
    public string LifeCycleId { get; set; } = "";

    public static DataCenterComponent DataCenterCmpt() => Get<DataCenterComponent>();
    public static LogComponent LogCmpt() => Get<LogComponent>();
    public static EngineComponent EngineCmpt() => Get<EngineComponent>();
    public static I18NComponent I18NCmpt() => Get<I18NComponent>();
    public static PersistenceComponent PersistenceCmpt() => Get<PersistenceComponent>();
    public static ServiceComponent ServiceCmpt() => Get<ServiceComponent>();
    public static ModulesManager ModuleCenterCmpt() => Get<ModulesManager>();
    public static SessionComponent SessionCmpt() => Get<SessionComponent>();
    public static ServerTime ServerTimeCmpt() => Get<ServerTime>();
    public static ORNNotificationCenter NotificationCenterCmpt() => Get<ORNNotificationCenter>();
    public static EventComponent EventCmpt() => Get<EventComponent>();
    public static AppConfComponent AppConfCmpt() => Get<AppConfComponent>();
    public static AppLifecycleComponent AppLifecycleCmpt() => Get<AppLifecycleComponent>();
    public static PaymentComponent PaymentCmpt() => Get<PaymentComponent>();

    public bool IsInited() => status == Status.INITED;

    /// <summary>The first use of a component makes them all, too.</summary>
    public void InitOnce()
    {
        EngineLog.Write("[ORNSDK-LOG] Hundun InitOnce");
        if (preInited)
            return;
        EngineLog.Write("[ORNSDK-LOG] Hundun InitOnce pre init");
        preInited = true;
        AddComponent(new DataCenterComponent());
        AddComponent(new LogComponent());
        AddComponent(new EngineComponent());
        AddComponent(new I18NComponent());
        AddComponent(new PersistenceComponent());
        AddComponent(new ServiceComponent());
        AddComponent(ModulesManager.ShareInstance());
        AddComponent(new SessionComponent());
        AddComponent(new ServerTime());
        AddComponent(new ORNNotificationCenter());
        AddComponent(new EventComponent());
        AddComponent(new AppConfComponent());
        AddComponent(new AppLifecycleComponent());
        AddComponent(new InternalStateComponent());
        AddComponent(new PaymentComponent());
        AddComponent(new BridgeComponent());
        AddComponent(new FoundationComponent());
    }

    public void AddComponent(IComponent component)
    {
        components.Add(component);
        componentMap[component.GetType()] = component;
    }

    /// <summary>By the exact type.</summary>
    public T? GetComponent<T>() where T : class, IComponent => componentMap.TryGetValue(typeof(T), out var component) ? (T)component : null;

    public void OnInit(ComponentInitializationParameters parameters)
    {
        if (status != Status.NONE)
        {
            UniformLogger.Error(TAG, "The initialisation is currently complete, please perform a uninitialize first!!!");
            return;
        }
        LifeCycleId = Guid.NewGuid().ToString();
        UniformLogger.Debug(TAG, "GenerateLifeCycleId:" + LifeCycleId);
        foreach (var name in relayed)
            NotificationCenterCmpt().AddObserver(name, this);
        Each("Init Exception", component => component.OnInit(this, parameters));
        status = Status.INIT;
    }

    public void OnInitialized()
    {
        Each("Initialized Exception", component => component.OnInitialized());
        status = Status.INITED;
    }

    public void OnReset()
    {
        Each("OnReset Exception", component => component.Reset());
        foreach (var name in relayed)
            NotificationCenterCmpt().RemoveObserver(name, this);
        status = Status.NONE;
        LifeCycleId = "";
    }

    public void OnNotification(ORNNotification notification)
    {
        switch (notification.GetName())
        {
            case NotificationNames.GameIdChanged:
                var game = (ORNGameIdChangedNotificationData)notification.GetObject()!;
                Each("OnGameIdChanged Exception", component => component.OnGameIdChanged(game.OldGameId, game.NewGameId));
                break;
            case NotificationNames.UserIdChanged:
                var user = (ORNUserIdChangedNotificationData)notification.GetObject()!;
                Each("OnSessionChanged Exception", component => component.OnUserIdChanged(user.OldUserId, user.NewUserId));
                break;
            case NotificationNames.MetaLoaded when notification.GetObject() is string meta:
                Each("OnMetaLoaded Exception", component => component.OnMetaLoaded(meta));
                break;
        }
    }

    private static T Get<T>() where T : class, IComponent
    {
        if (!SharedInstance.preInited)
            SharedInstance.InitOnce();
        return SharedInstance.GetComponent<T>()!;
    }

    private void Each(string failure, Action<IComponent> tell)
    {
        foreach (var component in components)
        {
            try
            {
                tell(component);
            }
            catch (Exception e)
            {
                UniformLogger.Error(TAG, failure, e);
            }
        }
    }
}
