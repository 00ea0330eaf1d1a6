using System;
using ORN.Base.Foundation.Helper;
using ORN.Core.Components.Session;
using ORN.Core.Components.VO;
using ORN.Core.VO;
using ORN.Foundation.Helpers;
using ORN.Foundation.Log;
using ORN.Framework.Listener;

namespace ORN.Core.Components;

/// <summary>
/// Tells the game's listeners of installation, launch, first login, sign-up and the second day, none more often than the marks in the
/// local storage allow. A listener that throws costs neither the other one its event nor the SDK its step.
/// </summary>
public sealed class InternalStateComponent : IComponent, INotificationObserver
{
    private const string TAG = "InternalStateComponent";
    private const string Installed = "orn.sdk.primary.event.installed", AdInstalled = "orn.sdk.primary.ad.installed";
    private const string FirstLoginDate = "orn.sdk.primary.first.logined.date", FirstLoginType = "orn.sdk.account.login.type.on.first.logined";
    private const string FirstUserId = "orn.sdk.account.ornid.on.first.logined", LaunchDate = "orn.sdk.primary.launch.date";
    private const string FirstDay = "orn.sdk.primary.ad.day.two.retension";

    /// <summary>How often an advertising event is offered before it is given up.</summary>
    private const int MostAttempts = 3;

    private ORNAdvertisingListener? advertisingListener;
    private ORNEventListener? eventListener;

    public void OnInit(ComponentManager manager, ComponentInitializationParameters parameters)
    {
        ComponentManager.NotificationCenterCmpt().AddObserver(NotificationNames.LoggedIn, this);
        ComponentManager.NotificationCenterCmpt().AddObserver(NotificationNames.StartUp, this);
        (advertisingListener, eventListener) = (parameters.AdvertisingListener, parameters.EventListener);
    }

    public void OnInitialized()
    {
        Tell(advertisingListener, listener => listener.ShouldInitialize());
        var installed = LocalStorage.ReadBoolean(Installed);
        UniformLogger.Info(TAG, $"installed:{installed}");
        if (!installed)
        {
            LocalStorage.WriteBoolean(Installed, true);
            Tell(eventListener, listener => listener.OnInstall());
        }
        TryAdvertise(AdInstalled, listener => listener.OnInstall());
    }

    public void Reset()
    {
        ComponentManager.NotificationCenterCmpt().RemoveObserver(NotificationNames.LoggedIn, this);
        ComponentManager.NotificationCenterCmpt().RemoveObserver(NotificationNames.StartUp, this);
    }

    public void OnNotification(ORNNotification notification)
    {
        if (notification.GetName() == NotificationNames.LoggedIn)
            OnLoggedIn((ISession)notification.GetObject()!);
        else if (ComponentManager.SessionCmpt().CurrentSession is { } session)
            Tell(eventListener, listener => listener.OnStartingUp(new ORNInternalStateContext { LoginType = session.GetLoginType()?.Name, UserId = session.GetUserId() }));
    }

    private void OnLoggedIn(ISession session)
    {
        var first = FirstLogin(session);
        if (first.IsAccountNewlyCreated)
            Tell(advertisingListener, listener => listener.OnSignUp(first));
        Launch(new ORNInternalStateContext { LoginType = session.GetLoginType()?.Name, UserId = first.UserId });

        var firstDay = LocalStorage.ReadLong(FirstDay);
        if (firstDay == 0)
        {
            LocalStorage.WriteLong(FirstDay, DateTimeHelper.GetNowTimeStamp());
            Tell(eventListener, listener => listener.OnInitialLogin(first, true));
        }
        else if (DateTimeHelper.IsMorrow(firstDay))
            TryAdvertise(FirstDay, listener => listener.OnDayTwoRetension(first), FirstDay + ".flag");
    }

    private static ORNInternalStateContext FirstLogin(ISession session)
    {
        if (LocalStorage.ReadLong(FirstLoginDate) != 0)
            return new() { LoginType = LocalStorage.ReadString(FirstLoginType), UserId = LocalStorage.ReadString(FirstUserId) };
        LocalStorage.WriteString(FirstLoginType, session.GetLoginType()?.Name);
        LocalStorage.WriteString(FirstUserId, session.GetUserId());
        return new() { LoginType = session.GetLoginType()?.Name, UserId = session.GetUserId(), IsAccountNewlyCreated = session.IsAccountNewlyCreated() };
    }

    /// <summary>Once on each calendar day.</summary>
    private void Launch(ORNInternalStateContext context)
    {
        var last = LocalStorage.ReadLong(LaunchDate);
        if (last != 0 && !DateTimeHelper.IsExceedOneNaturalDay(last))
            return;
        LocalStorage.WriteLong(LaunchDate, DateTimeHelper.GetNowTimeStamp());
        Tell(advertisingListener, listener => listener.OnLaunch(context));
        Tell(eventListener, listener => listener.OnLaunch(context));
    }

    /// <summary>Offers an event until the listener has taken it.</summary>
    private void TryAdvertise(string name, Func<ORNAdvertisingListener, bool> offer, string? flag = null)
    {
        flag ??= name;
        var attempts = LocalStorage.ReadInt(name + ".times");
        if (LocalStorage.ReadBoolean(flag) || attempts >= MostAttempts)
            return;
        LocalStorage.WriteInt(name + ".times", attempts + 1);
        Tell(advertisingListener, listener =>
        {
            if (offer(listener))
                LocalStorage.WriteBoolean(flag, true);
        });
    }

    private static void Tell<T>(T? listener, Action<T> call) where T : class
    {
        if (listener == null)
            return;
        try
        {
            call(listener);
        }
        catch (Exception e)
        {
            UniformLogger.Exception(TAG, $"A listener of the game has failed: {typeof(T).Name}", e);
        }
    }
}
