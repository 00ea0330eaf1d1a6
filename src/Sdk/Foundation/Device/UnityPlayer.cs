using System;
using System.Threading;
using Brimhold.Engine;
using ORN.Base.Foundation.Platform;
using ORN.Core;
using ORN.Core.Components;
using ORN.Foundation.Log;

namespace ORN.Foundation.Wrappers;

public delegate void ActivityResultHandler(int requestCode, int resultCode, JavaObject? intent);

public delegate void OnNewIntentResultHandler(JavaObject? intent);

public delegate void RequestPermissionsResultHandler(int requestCode, string[] permissions, int[] grantResults);

/// <summary>
/// The phone's activity, and what it reports: results of other activities, new intents and answers about permissions. Handlers run on
/// the main thread. Adding and removing them is open to all threads.
/// </summary>
public static class UnityPlayer
{
    private const string TAG = "UnityPlayer";
    private const string Marker = "--- UnityPlayer Exception --- ";

    private static readonly ORNPlatformActivator.Selector.ActionDelegate<JavaObject> ofPhone = ReadActivity, nothing = () => null;

    private static readonly UnityPlayerActivityResultListener results = new();
    private static readonly UnityPlayerOnNewIntentResultListener newIntents = new();
    private static readonly UnityPlayerRequestPermissionsResultListener permissions = new();

    static UnityPlayer()
    {
        try
        {
            using var activity = CurrentActivity;
            if (activity == null)
            {
                const string text = "CurrentActivity is NULL, ActivityResult and RequestPermissionsResult will not work.";
                if (ORNSDKContext.IsAndroidPlatform)
                    UniformLogger.Error(TAG, text);
                else
                    UniformLogger.Debug(TAG, text);
                return;
            }
            activity.Call("setActivityResultListener", results);
            activity.Call("setOnNewIntentResultListener", newIntents);
            activity.Call("setRequestPermissionResultListener", permissions);
        }
        catch (Exception e)
        {
            Tell(e);
            throw;
        }
    }

    /// <summary>A new handle at each call; null on every platform but the phone's.</summary>
    public static JavaObject? CurrentActivity => ORNPlatformActivator.Selector.Invoke(ofPhone, nothing, nothing, nothing, nothing);

    public static void AddActivityResultListener(ActivityResultHandler handler) => Change(ref results.OnActivityResultDelegate, handler, Delegate.Combine);
    public static void RemoveActivityResultListener(ActivityResultHandler handler) => Change(ref results.OnActivityResultDelegate, handler, Delegate.Remove);
    public static void AddOnNewIntentResultListener(OnNewIntentResultHandler handler) => Change(ref newIntents.onNewIntentDelegate, handler, Delegate.Combine);
    public static void RemoveOnNewIntentResultListener(OnNewIntentResultHandler handler) => Change(ref newIntents.onNewIntentDelegate, handler, Delegate.Remove);

    public static void AddRequestPermissionsResultListener(RequestPermissionsResultHandler handler) =>
        Change(ref permissions.OnRequestPermissionsResult, handler, Delegate.Combine);

    private static JavaObject? ReadActivity()
    {
        try
        {
            using var player = new JavaClass(GameActivity.PlayerClass);
            return player.GetStatic<JavaObject?>("currentActivity");
        }
        catch (Exception e)
        {
            Tell(e);
            throw;
        }
    }

    private static void Tell(Exception e)
    {
        EngineLog.Write(Marker);
        EngineLog.Exception(e, "the phone's activity");
        EngineLog.Write(Marker);
    }

    private static void Change<T>(ref T? handlers, T handler, Func<Delegate?, Delegate?, Delegate?> how) where T : Delegate
    {
        T? before;
        do
            before = Volatile.Read(ref handlers);
        while (Interlocked.CompareExchange(ref handlers, (T?)how(before, handler), before) != before);
    }

    /// <summary>Calls the handlers that are there when the main thread gets to it. One that throws doesn't keep the answer from the others.</summary>
    private static void Post<T>(Func<T?> handlers, Action<T> call) where T : Delegate => MainThread.Post(() => ComponentManager.EngineCmpt().TaskManager.AddRunnable(() =>
    {
        foreach (var handler in Delegate.EnumerateInvocationList(handlers()))
        {
            try
            {
                call(handler);
            }
            catch (Exception e)
            {
                UniformLogger.Exception(TAG, $"a handler of {typeof(T).Name}", e);
            }
        }
    }));

    private sealed class UnityPlayerActivityResultListener() : JavaProxy("com.orn.wrapper.unity.UnityPlayerActivityResultListener")
    {
        public ActivityResultHandler? OnActivityResultDelegate;

        public void onActivityResult(int requestCode, int resultCode, JavaObject? intent) =>
            Post(() => OnActivityResultDelegate, handler => handler(requestCode, resultCode, intent));
    }

    private sealed class UnityPlayerOnNewIntentResultListener() : JavaProxy("com.orn.wrapper.unity.UnityPlayerOnNewIntentResultListener")
    {
        public OnNewIntentResultHandler? onNewIntentDelegate;

        public void onNewIntent(JavaObject? intent) => Post(() => onNewIntentDelegate, handler => handler(intent));
    }

    private sealed class UnityPlayerRequestPermissionsResultListener() : JavaProxy("com.orn.wrapper.unity.UnityPlayerRequestPermissionsResultListener")
    {
        public RequestPermissionsResultHandler? OnRequestPermissionsResult;

        public void onRequestPermissionsResult(int requestCode, string[] permissions, int[] grantResults) =>
            Post(() => OnRequestPermissionsResult, handler => handler(requestCode, permissions, grantResults));
    }
}
