using Plateform.AdsEvent;

namespace Plateform;

/// <summary>Sends the game's events on two roads: to all vendors, or to AppsFlyer alone.</summary>
public class BasePlateform
{
    public FirebaseEventTracker FirebaseEventSender { get; set; } = new();
    public AppsFlyerEventTracker AppsFlyerEventSender { get; set; } = new();

    /// <inheritdoc cref="PlateformInterface.OpenUrl"/>
    public virtual void OpenUrl(string url) => PlateformInterface.OpenUrl(url);

    /// <inheritdoc cref="FirebaseEventTracker"/>
    public virtual void SendFirebaseAdsEvent(string eventName, string jsonStr) => FirebaseEventSender.SendEvent(eventName, jsonStr);

    public virtual void SendAFAdsEvent(string eventName, string jsonStr) => AppsFlyerEventSender.SendEvent(eventName, jsonStr);
}
