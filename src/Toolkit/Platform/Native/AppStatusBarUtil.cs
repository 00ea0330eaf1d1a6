using Brimhold.Engine;

namespace Plateform;

/// <summary>Sets how the phone's system treats the game's window. Nothing here calls it.</summary>
[HiddenFromScripts]
public static class AppStatusBarUtil
{
    private static int newStatusBarValue;

    public static void Hide()
    {
    }

    public static void Show()
    {
    }

    /// <param name="value">Flags of the window, which are switched on.</param>
    public static void setStatusBarValue(int value)
    {
        newStatusBarValue = value;
        using var player = new JavaClass(GameActivity.PlayerClass);
        using var activity = player.GetStatic<JavaObject>("currentActivity");
        activity.Call("runOnUiThread", new SetFlags(activity));
    }

    private sealed class SetFlags(JavaObject activity) : JavaProxy("java.lang.Runnable")
    {
        public void run()
        {
            using var window = activity.Call<JavaObject>("getWindow");
            window.Call("setFlags", newStatusBarValue, newStatusBarValue);
        }
    }
}

/// <summary>Lets Samsung's store sell for nothing.</summary>
[HiddenFromScripts]
public static class SamsungInAppPurchaseDebugHelper
{
    public const int IAP_MODE_TEST = 1;
    public const int IAP_MODE_TEST_FAILURE = -1;
    public const int IAP_MODE_PRODUCTION = 0;

    public static void DebugMode()
    {
        using var helper = new JavaClass("com.samsung.android.sdk.iap.lib.helper.IapHelper");
        helper.SetStatic("mMode", IAP_MODE_TEST);
    }
}
