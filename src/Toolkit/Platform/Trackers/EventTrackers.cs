using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using Quillon;

namespace Plateform.AdsEvent;

/// <summary>Sends events to all vendors, once Firebase's client has been looked at. What comes before is dropped.</summary>
public class FirebaseEventTracker
{
    public const string Tag = "FirebaseEventTracker";

    /// <inheritdoc cref="SdkEventHelper.JsonToDict" path="/param"/>
    public void SendEvent(string eventName, string jsonParams) => SendEvent(eventName, SdkEventHelper.JsonToDict(jsonParams));

    [HiddenFromScripts]
    public void SendEvent(string eventName, Dictionary<string, object?> customParams)
    {
        if (!PlateformInterface.isFirebaseInit || string.IsNullOrEmpty(eventName))
            return;
        UniformLogger.Debug(Tag, $"SendEvent {eventName} ");
        QuillonSDK.SendEvent(eventName, customParams);
    }

    /// <summary>What is told of the device after each login.</summary>
    public static class FirebaseEnEventName
    {
        public const string DEVICE_ID = "Device_id", DEVICE_RAM = "Device_RAM";
    }
}

/// <summary>Sends events to AppsFlyer alone, with texts.</summary>
public class AppsFlyerEventTracker
{
    public const string Tag = "AppsFlyerEventTracker";

    public bool IsAppsFlyerSdkInit { get; set; } = true;

    /// <inheritdoc cref="SdkEventHelper.JsonToDict" path="/param"/>
    public void SendEvent(string eventName, string jsonParams) => SendEvent(eventName, SdkEventHelper.JsonToDict(jsonParams));

    [HiddenFromScripts]
    public void SendEvent(string eventName, Dictionary<string, object?> customParams)
    {
        if (!IsAppsFlyerSdkInit || string.IsNullOrEmpty(eventName))
            return;
        UniformLogger.Debug(Tag, $"SendEvent {eventName} ");
        AppsFlyerClient.SendEvent(eventName, customParams.ToDictionary(parameter => parameter.Key, object? (parameter) => TrackerLog.TextOf(parameter.Value)));
    }
}

/// <summary>Events that the scripts send to AppsFlyer.</summary>
public static class AFAdsEventName
{
    public static readonly string PlatformVersionAbove = EventNames.PlatformVersionAbove;
    public const string SignUp = "SIGN_UP", Launch = "LAUNCH", Day2Retention = "DAY2_RETENTION", GameStart = "Game_Start";
}
