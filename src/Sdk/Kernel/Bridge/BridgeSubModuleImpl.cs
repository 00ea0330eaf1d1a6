using System;
using System.Collections;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using ORN.Base.Foundation.Scheduler;
using ORN.Bridge.Common;
using ORN.Core.Components;
using ORN.Foundation.Log;
using ORN.Foundation.Wrappers;

namespace ORN.Bridge;

/// <summary>The kernel's end of the bridge: answers the commands of the scheme "ornsdk" and does the other modules' work.</summary>
public sealed class BridgeSubModuleImpl : IORNSubModule, IORNSubComponent
{
    private const string TAG = "BridgeSubModuleImpl", Scheme = "ornsdk";

    private static readonly BridgeSubModuleImpl instance = new();

    /// <summary>What a module has handed over, beside what was registered for it, so that it can take it back.</summary>
    private static readonly List<(ORNBridgeRunnable Given, Runnable Registered)> timerTasks = [];
    private static readonly List<(ORNBridgeActivityResultDelegate Given, ActivityResultHandler Registered)> activityResults = [];
    private static readonly List<(ORNBridgeOnNewIntentResultDelegate Given, OnNewIntentResultHandler Registered)> newIntents = [];

    private readonly BridgeNotificationInterface notificationInterface = new();

    /// <summary>The first that knows a command answers it; the last one takes all that is left.</summary>
    private readonly BaseBridgeInterface[] interfaces;

    private BridgeSubModuleImpl() => interfaces =
    [
        new BridgeConfigurationInterface(), new BridgeDeviceInfoInterface(), new BridgeEventCollectionInterface(), new BridgeGameInfoInterface(),
        new BridgeLocalStorageInterface(), new BridgeLoginInfoInterface(), new BridgePaymentInterface(), notificationInterface,
    ];

    public string Name => "com.orn.vexa";
    public string[] Schemas { get; } = [Scheme];

    public static void InitBridge()
    {
        UniformLogger.Info(TAG, "BridgeSubModuleImpl : Init");
        ORNBridgeInternal.LogDelegate = ModuleLogBridge.PrintLogImp;
        ORNBridgeInternal.CoroutineDelegate = StartCoroutineImp;
        ORNBridgeInternal.AddRunnableDelegate = AddRunnableImp;
        ORNBridgeInternal.AddTimerTaskDelegate = AddTimerTaskImp;
        ORNBridgeInternal.RemoveTimerTaskDelegate = RemoveTimerTaskImp;
        ORNBridgeInternal.AddActivityResultDelegate = AddActivityResultImp;
        ORNBridgeInternal.RemoveActivityResultDelegate = RemoveActivityResultImp;
        ORNBridgeInternal.AddOnNewIntentResultDelegate = AddOnNewIntentResultImp;
        ORNBridgeInternal.RemoveOnNewIntentResultDelegate = RemoveOnNewIntentResultImp;
        ORNBridgeInternal.SendRequestDelegate = ModuleRequestBridge.SendRequestBridgeImp;
        ORNBridgeInternal.SendRequestDelegateV2 = ModuleRequestBridgeV2.SendRequestBridgeImp;
        ORNBridgeInternal.RequestCancelDelegate = ModuleRequestUtils.CancelHttpCall;
        ORNBridgeInternal.BridgeUriLocalStorageRead = BridgeLocalStorageInterface.Read;
        ORNBridgeInternal.BridgeUriLocalStorageWrite = BridgeLocalStorageInterface.Write;
        ORNBridgeInternal.BridgeUriLocalStorageHasKey = BridgeLocalStorageInterface.HasKey;
        ORNBridgeInternal.BridgeUriLocalStorageDelete = BridgeLocalStorageInterface.Delete;
        ORNBridgeInternal.BridgeUriEventLog = BridgeEventCollectionInterface.Log;
        ORNBridge.RegisterModuleBridgeImp(instance);
        ORNBridgeWrapper.InitModuleWrapperBridge();
    }

    public object? ExecuteBridgeCommand(string uri, object? param, ORNBridgeCallback? callback)
    {
        UniformLogger.Debug(TAG, "uri : " + LogMask.Address(uri));
        return interfaces.Select(one => one.GetRequestHandler(uri)).FirstOrDefault(handler => handler != null)?.Invoke(param, callback);
    }

    /// <summary>The kernel stays.</summary>
    public bool Destroy() => false;

    public void OnInitialized()
    {
        UniformLogger.Debug(TAG, "BridgeSubModuleImpl : OnInitialized - notify_");
        notificationInterface.AddObserver();
    }

    public void OnGameIdChanged(string oldOne, string newOne)
    {
    }

    public void OnUserIdChanged(string oldOne, string newOne)
    {
    }

    public void OnMetaLoaded(string meta)
    {
    }

    private static Routine StartCoroutineImp(IEnumerator routine) => ComponentManager.EngineCmpt().MBehaviour.MBStartCoroutine(routine);

    private static void AddRunnableImp(ORNBridgeRunnable? runnable) => ComponentManager.EngineCmpt().TaskManager.AddRunnable(() => runnable?.Invoke());

    private static void AddTimerTaskImp(ORNBridgeRunnable? runnable, float delay)
    {
        if (runnable == null)
            return;
        (ORNBridgeRunnable, Runnable) entry = default;
        Runnable task = () =>
        {
            // Before it runs: it may well ask for the same again.
            timerTasks.Remove(entry);
            runnable();
        };
        timerTasks.Add(entry = (runnable, task));
        ComponentManager.EngineCmpt().TaskManager.AddTimerTask(task, delay);
    }

    private static void RemoveTimerTaskImp(ORNBridgeRunnable? runnable)
    {
        UniformLogger.Debug(TAG, "RemoveTimerTaskImp");
        if (Take(timerTasks, runnable) is { } task)
            ComponentManager.EngineCmpt().TaskManager.RemoveTimerTask(task);
    }

    private static void AddActivityResultImp(ORNBridgeActivityResultDelegate? listener)
    {
        if (listener == null)
            return;
        ActivityResultHandler handler = (request, result, intent) => listener(request, result, intent);
        activityResults.Add((listener, handler));
        UnityPlayer.AddActivityResultListener(handler);
    }

    private static void RemoveActivityResultImp(ORNBridgeActivityResultDelegate? listener)
    {
        if (Take(activityResults, listener) is { } handler)
            UnityPlayer.RemoveActivityResultListener(handler);
    }

    private static void AddOnNewIntentResultImp(ORNBridgeOnNewIntentResultDelegate? listener)
    {
        if (listener == null)
            return;
        OnNewIntentResultHandler handler = intent => listener(intent);
        newIntents.Add((listener, handler));
        UnityPlayer.AddOnNewIntentResultListener(handler);
    }

    private static void RemoveOnNewIntentResultImp(ORNBridgeOnNewIntentResultDelegate? listener)
    {
        if (Take(newIntents, listener) is { } handler)
            UnityPlayer.RemoveOnNewIntentResultListener(handler);
    }

    /// <returns>what was registered for the first that equals the given one</returns>
    private static TRegistered? Take<TGiven, TRegistered>(List<(TGiven Given, TRegistered Registered)> list, TGiven? given)
        where TGiven : Delegate where TRegistered : Delegate
    {
        var index = list.FindIndex(entry => entry.Given.Equals(given));
        if (index < 0)
            return null;
        var registered = list[index].Registered;
        list.RemoveAt(index);
        return registered;
    }
}
