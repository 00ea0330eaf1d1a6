using System;
using Brimhold.Engine;
using ORN.Bridge.Common;
using ORN.Core.Configuration;

namespace Brimhold.Sdk.Services;

/// <summary>A push client of the phone. By itself it only makes the device known: that is all for players who get no notices.</summary>
internal class ORNPushNotificationProvider
{
    private const string TAG = "BasePushNotification", Package = "com.orn.wrapper.sdk.push.";

    public static ORNPushNotificationProvider Choose(ORNRemoteNotificationServicePlanEnumeration plan) => plan switch
    {
        ORNRemoteNotificationServicePlanEnumeration.APNS or ORNRemoteNotificationServicePlanEnumeration.None => new ORNPushNotificationProvider(),
        ORNRemoteNotificationServicePlanEnumeration.PreferedBranded => new VendorPushNotification("ORNGeTuiPushNotification", registersAgain: false),
        _ => new VendorPushNotification("ORNFCMPushNotification", registersAgain: true),
    };

    public void PreRegisterLifeCycle() => CallHelper("registerUnityMainActivityLifeCycle");

    public void Initialize(string? gameId, string? userId, string? udid, string? uiid)
    {
        ORNBridgeLog.Debug(TAG, "Initialize");
        CallHelper("saveRegisterDeviceInfo", gameId, userId, udid, uiid);
        InitializeNotification();
    }

    public void Destroy()
    {
        ORNBridgeLog.Debug(TAG, "Destroy");
        CallHelper("removeUnityMainActivityLifeCycle");
        Uninitialize();
    }

    public virtual void SDKValueChanged(string key, string value)
    {
    }

    /// <summary>At the next start the device registers again, as if it had never done so.</summary>
    public virtual void OnForciblyRegisterForNextTime()
    {
    }

    protected virtual void InitializeNotification()
    {
    }

    protected virtual void Uninitialize()
    {
    }

    private static void CallHelper(string method, params object?[] arguments) =>
        Call("ORNPushNotificationHelper", method, target => target.CallStatic(method, arguments));

    private static void Call(string name, string method, Action<JavaClass> call)
    {
        try
        {
            using var target = new JavaClass(Package + name);
            call(target);
        }
        catch (Exception e)
        {
            ORNBridgeLog.Error(name, method + " failed", e);
        }
    }

    /// <summary>A client that the phone has one instance of.</summary>
    private sealed class VendorPushNotification(string name, bool registersAgain) : ORNPushNotificationProvider
    {
        public override void SDKValueChanged(string key, string value) => CallShared("SDKValueChanged", key, value);

        public override void OnForciblyRegisterForNextTime()
        {
            if (registersAgain)
                CallShared("OnForciblyRegisterForNextTime");
        }

        protected override void InitializeNotification() => CallShared("initialize");

        protected override void Uninitialize() => CallShared("uninitialize");

        private void CallShared(string method, params object?[] arguments) => Call(name, method, target =>
        {
            using var shared = target.CallStatic<JavaObject>("sharedInstance");
            shared.Call(method, arguments);
        });
    }
}
