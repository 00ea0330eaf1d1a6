using System;
using System.Collections.Generic;
using System.Globalization;
using Brimhold.Engine;
using ORN.Core.Components;
using ORN.Core.Configuration;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Account;

/// <summary>Asks the phone, which answers from a thread of its own and names the request that it means.</summary>
public sealed class ORNAppleLoginManagerHelperIOS : IORNAppleLoginManagerHelper
{
    private const string TAG = "ORNAppleLoginManagerHelperIOS";

    /// <summary>By the key that comes back with the answer. Main thread only.</summary>
    private static readonly Dictionary<string, ORNAppleLoginManagerRequestTokenDelegate?> completions = [];

    /// <summary>The phone's side, which gets the key and the game's id; null where there is none.</summary>
    public static Action<string, string>? SignInWithAppleFromIOS { get; set; }

    public void Init(ORNConfiguration configuration)
    {
    }

    public void Enter(string gameId, ORNAppleLoginManagerRequestTokenDelegate? completion)
    {
        UniformLogger.Debug(TAG, "Enter gameId:" + gameId);
        string target;
        do
            target = string.Create(CultureInfo.InvariantCulture, $"{completion?.GetHashCode()}{Random.Shared.Next(100)}");
        while (!completions.TryAdd(target, completion));
        UniformLogger.Debug(TAG, "ORNApple login target:" + target);
        if (SignInWithAppleFromIOS == null)
            OnSignedIn(null, 0, target);
        else
            SignInWithAppleFromIOS(target, gameId);
    }

    /// <summary>From any thread. Only the first answer for each key counts.</summary>
    /// <param name="errorCode">0 for none.</param>
    public static void OnSignedIn(ORNAppleTokenResult? result, int errorCode, string target) =>
        MainThread.Post(() => ComponentManager.EngineCmpt().TaskManager.AddRunnable(() => Complete(result, errorCode, target)));

    private static void Complete(ORNAppleTokenResult? result, int errorCode, string target)
    {
        UniformLogger.Debug(TAG, $"AppleLogin target:{target} - errorCode :{errorCode}");
        if (!completions.Remove(target, out var completion))
            return;
        if (errorCode != 0)
        {
            UniformLogger.Info(TAG, $"AppleLogin auth error : {errorCode}");
            completion?.Invoke(ORNError.Error(AppleErrors.Failed, ORNError.Error(errorCode.ToString(CultureInfo.InvariantCulture))), null);
        }
        else if (result == null || result.isCancel)
            completion?.Invoke(ORNError.Error(result == null ? AppleErrors.NoToken : AppleErrors.Cancelled, ORNError.NoneError()), null);
        else
            completion?.Invoke(ORNError.NoneError(), result);
    }
}
