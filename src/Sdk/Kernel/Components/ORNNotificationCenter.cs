using System;
using System.Collections.Generic;
using ORN.Foundation.Log;

namespace ORN.Core.Components;

public sealed class ORNNotification(string name, object? obj, object? userInfo, object? extraInfo)
{
    public string GetName() => name;
    public object? GetObject() => obj;
    public object? GetUserInfo() => userInfo;
    public object? GetExtraInfo() => extraInfo;
}

public interface INotificationObserver
{
    void OnNotification(ORNNotification notification);
}

public sealed class ORNGameIdChangedNotificationData
{
    public string OldGameId { get; set; } = "";
    public string NewGameId { get; set; } = "";
}

public sealed class ORNUserIdChangedNotificationData(string oldUserId, string newUserId)
{
    public string OldUserId { get; } = oldUserId;
    public string NewUserId { get; } = newUserId;
}

/// <summary>
/// Carries the SDK's events to whoever listens, at once and in the order of coming. Modules that know only the bridge hear of them
/// through its own centre. Main thread only; a reset forgets all observers.
/// </summary>
public sealed class ORNNotificationCenter : IComponent
{
    private const string TAG = "ORNNotificationCenter";

    private readonly Dictionary<string, List<INotificationObserver>> observers = [];

    public void AddObserver(string name, INotificationObserver observer)
    {
        UniformLogger.Debug(TAG, "addINotificationObserver notificationName:" + name);
        if (!observers.TryGetValue(name, out var list))
            observers.Add(name, list = []);
        if (!list.Contains(observer))
            list.Add(observer);
    }

    public void RemoveObserver(string name, INotificationObserver observer)
    {
        UniformLogger.Debug(TAG, "RemoveObserver notificationName:" + name);
        if (!observers.TryGetValue(name, out var list))
            UniformLogger.Debug(TAG, $"occur error during remove {name}，because it does not have {name}");
        else if (list.Remove(observer))
            UniformLogger.Debug(TAG, "have removed " + name);
        else
            UniformLogger.Debug(TAG, $"it does not has {observer}");
    }

    public void PostNotificationEasy(string name, object? obj) => PostNotification(new ORNNotification(name, obj, null, null));

    /// <summary>Calls those who listen now; they may come and go meanwhile.</summary>
    public void PostNotification(ORNNotification notification)
    {
        var name = notification.GetName();
        UniformLogger.Debug(TAG, "PostNotification name : " + name);
        if (!observers.TryGetValue(name, out var list))
        {
            UniformLogger.Debug(TAG, "PostNotification not found:" + name);
            return;
        }
        UniformLogger.Debug(TAG, $"PostNotification count : {list.Count}");
        foreach (var observer in list.ToArray())
        {
            try
            {
                observer.OnNotification(notification);
            }
            catch (Exception e)
            {
                UniformLogger.Exception(TAG, $"PostNotification {observer} error", e);
            }
        }
    }

    public void Reset()
    {
        UniformLogger.Debug(TAG, "Reset");
        observers.Clear();
    }
}
