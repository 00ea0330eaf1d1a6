using System;
using Brimhold.Engine;

namespace Plateform;

public delegate void HuaweiLoginSuccessDelegate(
    string openId, string accessToken, string displayName, string gameAuthSign, string ts, string playerLevel, string playerId, string unionId);

/// <summary>Signs the player in with his Huawei account. One sign-in is under way at a time.</summary>
[HiddenFromScripts]
public static class HuaweiUtil
{
    private const int Cancelled = -1;

    private static HuaweiLoginSuccessDelegate? successDelegate;
    private static Action<bool>? failedDelegate;

    /// <param name="failed">Gets whether the player has changed his mind.</param>
    public static void Login(HuaweiLoginSuccessDelegate? success, Action<bool>? failed)
    {
        (successDelegate, failedDelegate) = (success, failed);
        using var helper = new JavaClass("com.orn.sdk.unity.HuaweiLoginHelper");
        helper.CallStatic("huaweiLogin", new Listener());
    }

    internal sealed class Listener() : JavaProxy("com.orn.sdk.unity.HuaweiLoginHelper$OnHuaweiLoginListener")
    {
        public void onSuccess(
            string openId, string accessToken, string displayName, string gameAuthSign, string ts, string playerLevel, string playerId, string unionId) =>
            Run(() => successDelegate?.Invoke(openId, accessToken, displayName, gameAuthSign, ts, playerLevel, playerId, unionId));

        public void onFailed(int errorCode) => Run(() => failedDelegate?.Invoke(errorCode == Cancelled));

        private static void Run(Runnable runnable) => TivGlobalMonoBehaviour.ShareInstance()?.AddRunnable(runnable);
    }
}
