/*
 * Sends named events to the native layer, either with a listener for a later answer or with the
 * answer as the return value. One object per platform kind is registered under both interfaces,
 * and the static methods fetch it by type. CallReturnResult makes the direct call and lets
 * GetValueFromJson check the code and pick one value out of the data. On Android a Java proxy
 * stands between the native layer and the listener and holds back failures; elsewhere calls do
 * nothing.
 */
using Brimhold.Engine;
using ORN.Base.Foundation.ORNObject;
using ORN.Base.Foundation.Platform;
using ORN.Foundation.Log;

namespace ORN.Foundation.Wrappers.Center;

/// <param name="result">JSON with <c>code</c> 0 and the event's results in <c>data</c>.</param>
public delegate void OnWrapperCenterHelperCompleteListener(string result);

public interface IWrapperCenterHelper
{
    void Call(string eventName, string? data, OnWrapperCenterHelperCompleteListener? listener);
    void Register();
    void UnRegister();
    void SetDebug(bool debug);
}

public interface IVEXAWrapperCenterHelper
{
    string? Call(string eventName, string? data);
}

/// <summary>
/// Calls the native layer by the name of an event, with JSON both ways. A listener runs on whatever thread the answer comes on, and only
/// for a success.
/// </summary>
public static class VEXAWrapperCenterHelper
{
    private const string TAG = "VEXAWrapperCenterHelper";

    static VEXAWrapperCenterHelper()
    {
        // One object serves both registrations. Its constructor already calls Register, so a
        // second Android object would register again.
        var android = new VEXAWrapperCenterHelperAndroid();
        var other = new VEXAWrapperCenterHelperOther();
        ORNPlatformActivator.CreateInstance<IWrapperCenterHelper>(android, other, other, other, other);
        ORNPlatformActivator.CreateInstance<IVEXAWrapperCenterHelper>(android, other, other, other, other);
    }

    /// <summary>
    /// Without a native layer the listener is never called, so a caller must not wait for it.
    /// </summary>
    public static void Call(string eventName, string? data, OnWrapperCenterHelperCompleteListener? listener) =>
        ORNPlatformActivator.GetInstance<IWrapperCenterHelper>(null)?.Call(eventName, data, listener);

    /// <returns>null on platforms without a native layer</returns>
    public static string? Call(string eventName, string? data) =>
        ORNPlatformActivator.GetInstance<IVEXAWrapperCenterHelper>(null)?.Call(eventName, data);

    /// <param name="dataKey">Where in the answer's data the result is.</param>
    /// <returns>the default for any answer that has none, or is no success</returns>
    public static T? CallReturnResult<T>(string eventName, string? data, string dataKey, T? defaultValue)
    {
        // Bodies and values pass through LogMask before they are logged; new log lines here need
        // the same.
        UniformLogger.Debug(TAG, $"CallReturnResult: {eventName} - data : {LogMask.Body(data)}");
        var answer = Call(eventName, data);
        UniformLogger.Debug(TAG, $"CallReturnResult: {eventName} - return : {LogMask.Body(answer)}");
        var result = GetValueFromJson(answer, dataKey, defaultValue);
        UniformLogger.Debug(TAG, $"result : {LogMask.Value(dataKey, $"{result}")}");
        return result;
    }

    /// <inheritdoc cref="CallReturnResult"/>
    public static T? GetValueFromJson<T>(string? jsonString, string key, T? defaultValue)
    {
        // The direct call gives null on platforms without a native layer, which ends here with the
        // caller's default.
        if (string.IsNullOrEmpty(jsonString))
            return defaultValue;
        var answer = ORNJObjectSafe.Parse(jsonString);
        // An answer without a code reads as 0 and so as a success, while {"code":5} gives the
        // default even if it carries data.
        if (answer.GetValue("code", 0) != 0)
            return defaultValue;
        // The key becomes a path below data: "token" looks up "data.token".
        var value = answer.GetFiled("data." + key, defaultValue);
        UniformLogger.Debug(TAG, $"GetValueFromJson key:{key} —— ret:{LogMask.Value(key, $"{value}")}");
        return value;
    }
}

public sealed class VEXAWrapperCenterHelperAndroid : IWrapperCenterHelper, IVEXAWrapperCenterHelper
{
    private const string TAG = "WrapperCenterHelperAndroid";

    private readonly JavaClass wrapperRegisterCenter = new("com.orn.wrapper.sdk.wrapper.WrapperRegisterCenter");
    /// <summary>
    /// May be null when the Java side returns no instance. Each call through it is then skipped,
    /// and the direct Call returns null.
    /// </summary>
    private readonly JavaObject? instance;

    public VEXAWrapperCenterHelperAndroid()
    {
        instance = wrapperRegisterCenter.CallStatic<JavaObject?>("getInstance");
        Register();
    }

    /// <summary>
    /// A null listener still gets a proxy, so the native side has an object to answer to and the
    /// result is still logged.
    /// </summary>
    public void Call(string eventName, string? data, OnWrapperCenterHelperCompleteListener? listener) =>
        instance?.Call("call", eventName, data, new VEXAOnCompleteListener(listener));

    public string? Call(string eventName, string? data) => instance?.Call<string?>("call", eventName, data);

    public void Register() => instance?.Call("register");

    public void UnRegister() => instance?.Call("unregister");

    /// <summary>
    /// A static call on the class, so it works without an instance as well.
    /// </summary>
    public void SetDebug(bool debug) => wrapperRegisterCenter.CallStatic("setDebug", debug);

    private sealed class VEXAOnCompleteListener(OnWrapperCenterHelperCompleteListener? listener) : JavaProxy("com.orn.wrapper.sdk.wrapper.OnCompleteListener")
    {
        /// <summary>
        /// The native side finds this method by its name, so the lower-case spelling has to stay.
        /// </summary>
        public void onComplete(string? result)
        {
            if (string.IsNullOrEmpty(result))
            {
                UniformLogger.Info(TAG, "wrapper oncomplete result is null");
                return;
            }
            UniformLogger.Info(TAG, "wrapper oncomplete result:" + LogMask.Body(result));
            var answer = ORNJObjectUnsafe.Parse(result);
            // A failure ends in the log and the listener hears nothing, so code that has to react
            // to failures can't rely on the listener alone.
            if (answer.GetValue("code", 0) != 0)
            {
                UniformLogger.Error(TAG, "wrapper oncomplete result error:" + LogMask.Body(result));
                return;
            }
            UniformLogger.Debug(TAG, $"OnCompleteListener result : {LogMask.Body(answer["data"].ToString())}");
            // Passes on the whole answer, not just its data, so GetValueFromJson can be used on it
            // directly.
            listener?.Invoke(result);
        }
    }
}

public sealed class VEXAWrapperCenterHelperOther : IWrapperCenterHelper, IVEXAWrapperCenterHelper
{
    public void Call(string eventName, string? data, OnWrapperCenterHelperCompleteListener? listener)
    {
    }

    /// <summary>
    /// Leads CallReturnResult to its default: with a defaultValue of 3 the result is 3.
    /// </summary>
    public string? Call(string eventName, string? data) => null;

    public void Register()
    {
    }

    public void UnRegister()
    {
    }

    public void SetDebug(bool debug)
    {
    }
}
