/*
 * Keeps the registered modules and hands each command URI to those that list its scheme, while the
 * kernel's own services are reached through static delegates. Register fills the list,
 * ExecuteModuleCommonBridge and the notices read it, and Reset thins it out. Commands run on a
 * copy after the lock is released, whereas notices and Destroy run while it is held. An exception
 * from a module's command, notice or Destroy is logged, and the remaining modules still get their
 * turn.
 */
using System;
using System.Collections.Generic;
using System.Linq;
using ORN.Bridge.NotificationCenter;
using ORN.Foundation.Log;

namespace ORN.Bridge.Common;

/// <summary>The bridge's side for the kernel, which fills the places below when it starts.</summary>
public static class ORNBridgeInternal
{
    private const string TAG = "ORNBridgeInternal";

    /// <summary>In the order of registering; the list itself is its lock.</summary>
    private static readonly List<IORNSubModule> subModules = [];

    /// <summary>
    /// Reset leaves this delegate and those below as they are, so whatever was assigned stays in
    /// use after it.
    /// </summary>
    public static ORNBridgeLogDelegate? LogDelegate;
    public static ORNBridgeCoroutineDelegate? CoroutineDelegate;
    public static ORNBridgeAddRunnableDelegate? AddRunnableDelegate;
    public static ORNBridgeAddTimerTaskDelegate? AddTimerTaskDelegate;
    public static ORNBridgeRemoveTimerTaskDelegate? RemoveTimerTaskDelegate;
    public static Action<ORNBridgeActivityResultDelegate>? AddActivityResultDelegate, RemoveActivityResultDelegate;
    public static Action<ORNBridgeOnNewIntentResultDelegate>? AddOnNewIntentResultDelegate, RemoveOnNewIntentResultDelegate;
    public static ORNBridgeSendRequestDelegate? SendRequestDelegate;
    public static ORNBridgeSendRequestDelegateV2? SendRequestDelegateV2;
    public static ORNBridgeRequestCancelDelegate? RequestCancelDelegate;

    public static string BridgeUriLocalStorageRead = "", BridgeUriLocalStorageWrite = "", BridgeUriLocalStorageHasKey = "";
    public static string BridgeUriLocalStorageDelete = "", BridgeUriEventLog = "";

    /// <summary>
    /// Asks all matching modules, in the order of registering, and not just the first one. They
    /// share one callback, which may therefore be called by more than one of them.
    /// </summary>
    public static object? ExecuteModuleCommonBridge(string uri, object? param, ORNBridgeCallback? callback)
    {
        ORNBridgeLog.Debug(TAG, $"uri : {LogMask.Address(uri)}");
        var parts = new Uri(uri);
        ORNBridgeLog.Debug(TAG, $"uri Scheme : {parts.Scheme} - Host : {parts.Host} - AbsolutePath : {parts.AbsolutePath} - Query : {LogMask.Address(parts.Query)}");
        IORNSubModule[] able;
        lock (subModules)
            able = [.. subModules.Where(module => module.Schemas.Contains(parts.Scheme))];
        if (able.Length == 0)
            ORNBridgeLog.Warn(TAG, "URI not supported: " + LogMask.Address(uri));
        if (able.Length > 1)
            ORNBridgeLog.Warn(TAG, "Multiple URI handler");
        object? result = null;
        foreach (var module in able)
        {
            try
            {
                var one = module.ExecuteBridgeCommand(uri, param, callback);
                // Only the first answer that isn't null counts: after null, 5 and 7 the result is
                // 5, though the third module has run as well.
                result ??= one;
            }
            catch (Exception e)
            {
                ORNBridgeLog.Error(TAG, "URI handler exception: " + LogMask.Address(uri));
                ORNBridgeLog.Error(TAG, "URI handler exception: " + e.Message, e);
            }
        }
        return result;
    }

    public static void OnInitialized() => Each(component =>
    {
        ORNBridgeLog.Debug(TAG, $"OnInitialized —— {component}");
        component.OnInitialized();
    });

    public static void OnGameIdChanged(string oldOne, string newOne) => Each(component => component.OnGameIdChanged(oldOne, newOne));
    public static void OnUserIdChanged(string oldOne, string newOne) => Each(component => component.OnUserIdChanged(oldOne, newOne));
    public static void OnMetaLoaded(string meta) => Each(component => component.OnMetaLoaded(meta));

    /// <summary>Takes out the modules that want it. The others stay registered; all observers are forgotten.</summary>
    public static void Reset()
    {
        lock (subModules)
        {
            // Destroy runs here for its effect as well as its answer. One that throws counts as
            // false through Guard, so that module stays registered. The array is complete before
            // RemoveAll starts, so Destroy is called once for each module.
            IORNSubModule[] leaving = [.. subModules.Where(module => Guard(module, "Destroy", module.Destroy))];
            subModules.RemoveAll(leaving.Contains);
        }
        ORNBridgeNotificationCenter.SharedInstance.Clear();
    }

    /// <summary>
    /// The name is the key: a second module with a known name is dropped and the first one stays. A
    /// module that comes after a notice has gone out doesn't get that notice later.
    /// </summary>
    internal static void Register(IORNSubModule? module)
    {
        if (module == null)
        {
            ORNBridgeLog.Error(TAG, "subModule 不能为空");
            return;
        }
        lock (subModules)
        {
            if (subModules.Exists(known => known.Name == module.Name))
                ORNBridgeLog.Warn(TAG, module.Name + " 已经注册了一个实例");
            else
                subModules.Add(module);
        }
    }

    /// <summary>
    /// The lock is held while the modules run. The same thread can take it again, so a module may
    /// register another one from here, but other threads wait until the round is over. The newcomer
    /// isn't called in this round.
    /// </summary>
    private static void Each(Action<IORNSubComponent> notify)
    {
        lock (subModules)
        {
            // A copy, because a module may register another one while it hears of this.
            foreach (var module in subModules.ToArray())
            {
                if (module is IORNSubComponent component)
                    Guard(module, "a notice", () =>
                {
                    notify(component);
                    // Guard wants an answer for the sake of Reset; here nobody reads it.
                    return true;
                });
            }
        }
    }

    /// <summary>A module that fails doesn't keep the others from hearing of it.</summary>
    private static bool Guard(IORNSubModule module, string what, Func<bool> call)
    {
        try
        {
            return call();
        }
        catch (Exception e)
        {
            ORNBridgeLog.Exception(TAG, $"{module.Name} failed in {what}", e);
            return false;
        }
    }
}
