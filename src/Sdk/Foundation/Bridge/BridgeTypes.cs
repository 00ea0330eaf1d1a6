using System;
using System.Collections;
using Brimhold.Engine;
using Newtonsoft.Json.Linq;
using ORN.Bridge.Service;

namespace ORN.Bridge.Common;

/// <summary>Answers the bridge's commands of some URI schemes.</summary>
public interface IORNSubModule
{
    string Name { get; }

    /// <summary>In lower case.</summary>
    string[] Schemas { get; }

    /// <returns>what is known at once; what comes later goes to the callback</returns>
    object? ExecuteBridgeCommand(string uri, object? param, ORNBridgeCallback? callback);

    /// <returns>whether a reset takes this module out</returns>
    bool Destroy();
}

/// <summary>What a module also implements to hear of the SDK's life.</summary>
public interface IORNSubComponent
{
    void OnInitialized();
    void OnGameIdChanged(string oldOne, string newOne);
    void OnUserIdChanged(string oldOne, string newOne);
    void OnMetaLoaded(string meta);
}

public delegate void ORNBridgeCallback(object? result);

public delegate void ORNBridgeRunnable();

public delegate void ORNBridgeLogDelegate(JObject record, Exception? e);

public delegate Routine ORNBridgeCoroutineDelegate(IEnumerator routine);

public delegate void ORNBridgeAddRunnableDelegate(ORNBridgeRunnable? runnable);

/// <param name="delay">In seconds.</param>
public delegate void ORNBridgeAddTimerTaskDelegate(ORNBridgeRunnable? runnable, float delay);

public delegate void ORNBridgeRemoveTimerTaskDelegate(ORNBridgeRunnable? runnable);

/// <summary>Hears what came of another activity.</summary>
public delegate void ORNBridgeActivityResultDelegate(int requestCode, int resultCode, JavaObject? intent);

public delegate void ORNBridgeOnNewIntentResultDelegate(JavaObject? intent);

public delegate void ORNBridgeResponseDelegate(ORNBridgeResponse response);

public delegate void ORNBridgeResponseDelegateV2(ORNBridgeLinkResponse response);

public delegate void ORNBridgeResponseProgressDelegate(float progress);

/// <returns>the key for cancelling the request</returns>
public delegate string? ORNBridgeSendRequestDelegate(ORNBridgeRequest request, ORNBridgeResponseDelegate? responseDelegate);

/// <inheritdoc cref="ORNBridgeSendRequestDelegate"/>
public delegate string? ORNBridgeSendRequestDelegateV2(
    ORNBridgeRequest request, ORNBridgeResponseDelegateV2? responseDelegate, ORNBridgeResponseProgressDelegate? progressDelegate);

public delegate void ORNBridgeRequestCancelDelegate(string requestKey);
