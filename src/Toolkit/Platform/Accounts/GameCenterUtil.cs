using System;
using System.Collections.Generic;
using System.Globalization;
using Brimhold.Engine;

namespace Plateform;

/// <summary>Signs the player in with his Game Center account. The phone's side tells the outcome; it starts on the phone, too.</summary>
[HiddenFromScripts]
public static class GameCenterUtil
{
    public const string TAG = "GameCenterUtil";
    public const string GC_ERROR_CANCELLED = "100";

    private static readonly Dictionary<string, Action<string, string?>> gameCenterLoginResultListeners = [];
    private static readonly Action<string, string?> sharedListener = OnResult;
    private static Action<string>? successDelegate, failedDelegate;

    /// <param name="failed">Gets the code of the error.</param>
    public static void Login(Action<string>? success, Action<string>? failed)
    {
        (successDelegate, failedDelegate) = (success, failed);
        var target = string.Create(CultureInfo.InvariantCulture, $"{sharedListener.GetHashCode()}{Random.Shared.Next(100)}");
        EngineLog.Write($"{TAG}purchaseFlow target:{target}");
        gameCenterLoginResultListeners[target] = sharedListener;
    }

    /// <summary>Open to all threads.</summary>
    public static void GameCenterLoginResultHandlerImpl(string target, string errCode, string? token) => KungfuInstance.Get().RunInMainThread(() =>
    {
        EngineLog.Write(TAG + "GameCenterLoginResultHandlerImpl target:{target} token:{token} errCode: {errCode}");
        if (gameCenterLoginResultListeners.Remove(target, out var listener))
            listener(errCode, token);
    });

    private static void OnResult(string errCode, string? token)
    {
        if (string.IsNullOrEmpty(token))
            failedDelegate?.Invoke(errCode);
        else
            successDelegate?.Invoke(token);
    }
}
