/*
 * Delivers notifications by name, calling the observers directly on the thread that posts, so Post
 * returns only after they have all run. Each name has its own list, made when its first observer
 * is added. ORNBridge hands out the shared instance to modules, and ORNBridgeInternal.Reset
 * empties it.
 */
using System;
using System.Collections.Generic;
using ORN.Bridge.Common;

namespace ORN.Bridge.NotificationCenter;

/// <summary>
/// One instance goes to all observers of a Post, so a change that one makes inside the carried
/// objects is seen by the next.
/// </summary>
public sealed class ORNBridgeNotification(string name, object? obj, object? userInfo, object? extraInfo)
{
    public object? UserInfo { get; } = userInfo;
    public object? ExtraInfo { get; } = extraInfo;

    public string GetName() => name;
    public object? GetObject() => obj;
}

public interface IORNBridgeNotificationObserver
{
    void OnNotification(ORNBridgeNotification notification);
}

/// <summary>Carries the SDK's events to modules that know nothing but the bridge. Main thread only.</summary>
public sealed class ORNBridgeNotificationCenter
{
    private const string TAG = "ORNBridgeNotificationCenter";

    /// <summary>
    /// Names must match exactly, including case. A list stays here when its last observer leaves,
    /// and observers are held until they are removed or Clear is called.
    /// </summary>
    private readonly Dictionary<string, List<IORNBridgeNotificationObserver>> observers = [];

    public static ORNBridgeNotificationCenter SharedInstance { get; } = new();

    public void AddObserver(string notificationName, IORNBridgeNotificationObserver observer)
    {
        ORNBridgeLog.Debug(TAG, "add AddObserver notificationName:" + notificationName);
        if (!observers.TryGetValue(notificationName, out var list))
            observers.Add(notificationName, list = []);
        // An observer is listed once per name, so one Post calls it once and one RemoveObserver
        // takes it out.
        if (list.Contains(observer))
            return;
        ORNBridgeLog.Debug(TAG, $"add AddObserver {observer}");
        list.Add(observer);
    }

    /// <summary>
    /// An unknown name or observer is only logged, so removing twice does no harm.
    /// </summary>
    public void RemoveObserver(string notificationName, IORNBridgeNotificationObserver observer)
    {
        if (!observers.TryGetValue(notificationName, out var list))
            ORNBridgeLog.Debug(TAG, $"occur error during remove {notificationName}，because it does not have {notificationName}");
        else if (list.Remove(observer))
            ORNBridgeLog.Debug(TAG, "have removed " + notificationName);
        else
            ORNBridgeLog.Debug(TAG, $"it does not has {observer}");
    }

    public void Post(string notificationName, object? obj) => Post(new ORNBridgeNotification(notificationName, obj, null, null));

    /// <summary>Calls those who listen now, in the order in which they came. Observers may come and go meanwhile.</summary>
    public void Post(ORNBridgeNotification notification)
    {
        var name = notification.GetName();
        ORNBridgeLog.Debug(TAG, "PostNotification name : " + name);
        if (!observers.TryGetValue(name, out var list))
        {
            ORNBridgeLog.Debug(TAG, "PostNotification not found:" + name);
            return;
        }
        ORNBridgeLog.Debug(TAG, "PostNotification had : " + name);
        // The loop runs over a copy, so the list may change during it. If A removes B while it is
        // being called, B still hears this notification; one added meanwhile waits for the next
        // Post.
        foreach (var observer in list.ToArray())
        {
            try
            {
                observer.OnNotification(notification);
            }
            catch (Exception e)
            {
                // The exception ends here: later observers are still called, and the poster
                // doesn't learn of it.
                ORNBridgeLog.Exception(TAG, "PostNotification error", e);
            }
        }
    }

    public void Clear() => observers.Clear();
}
