using Brimhold.Engine;

namespace Brimhold.Sdk.Native;

/// <summary>Short messages and web pages for the game's own code.</summary>
[JavaName("com.orn.sdk.unity.ORNNativeUtils")]
public static class NativeGameUtils
{
    public static void showToast(string message) => NativeToast.showToast(message);

    public static void openBrowser(string url) => Application.OpenAddress(url);
}

/// <summary>A desktop has no store account to sign in with.</summary>
[JavaName("com.orn.sdk.unity.HuaweiLoginHelper")]
public static class NativeHuaweiLogin
{
    private const int Failed = 1;

    public static void huaweiLogin(JavaProxy listener) => listener.InvokeLater("onFailed", Failed);
}

/// <summary>Fails on purpose.</summary>
[JavaName("com.orn.wrapper.util.ExceptionUitls")]
public static class NativeExceptionUtils
{
    public static void throwNullPointException() => throw new JavaException("java.lang.NullPointerException");
}

/// <summary>The mode of a store that sells nothing on a desktop.</summary>
[JavaName("com.samsung.android.sdk.iap.lib.helper.IapHelper")]
public static class NativeIapHelper
{
    public static int mMode;
}
