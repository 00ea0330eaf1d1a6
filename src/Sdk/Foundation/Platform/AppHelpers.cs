/*
 * Gives the SDK three static entry points: for settings handed to the native side, for the app's
 * version and package, and for quitting and screen orientation. Each static constructor hands one
 * helper object per platform to ORNPlatformActivator, and later calls ask the activator for the
 * instance by its interface type and forward to it. The candidates are built as plain arguments,
 * so all their constructors and field initializers run whatever the platform is. AppConfigHelper
 * depends on ApplicationHelper to turn the default orientation into a real one.
 */
using System.Threading;
using Brimhold.Engine;
using ORN.Base.Foundation.Platform;
using ORN.Foundation.Log;

namespace ORN.Foundation.Wrappers.Helpers;

public enum ORNWebViewOrientation
{
    Default = 0,
    Portrait = 1,
    Landscape = 2,
    All = 3,
}

public interface IAppConfigHelper
{
    /// <summary>
    /// The empty bodies let a platform implement just the settings it supports; a call to one that
    /// it leaves out does nothing and raises no error.
    /// </summary>
    void SetOrientationStatus(int status) { }
    void SetGameId(string gameId) { }
}

/// <summary>Tells the native side what the game was started with.</summary>
public static class AppConfigHelper
{
    /// <summary>
    /// Runs before the first use of the class, so the helpers are registered by the time the Helper
    /// property asks for one.
    /// </summary>
    static AppConfigHelper() => ORNPlatformActivator.CreateInstance<IAppConfigHelper>(
        new AppConfigHelperAndroid(), new AppConfigHelperIOS(), new AppConfigHelperOther(), new AppConfigHelperOther(), new AppConfigHelperOther());

    private static IAppConfigHelper Helper => ORNPlatformActivator.GetInstance<IAppConfigHelper>(null)!;

    public static void SetWebViewOrientation(ORNWebViewOrientation status)
    {
        // A value cast from outside 0 to 3 is dropped without a word: (ORNWebViewOrientation)4
        // returns here and leaves the earlier setting as it was.
        if (status is < ORNWebViewOrientation.Default or > ORNWebViewOrientation.All)
            return;
        // Default is settled at the moment of the call, so the helper gets 1 on an upright screen
        // and 2 otherwise, but not 0. A later turn of the screen isn't followed unless this is
        // called again.
        if (status == ORNWebViewOrientation.Default)
            status = ApplicationHelper.IsPortrait() ? ORNWebViewOrientation.Portrait : ORNWebViewOrientation.Landscape;
        Helper.SetOrientationStatus((int)status);
    }

    public static void SetGameId(string gameId) => Helper.SetGameId(gameId);
}

public sealed class AppConfigHelperAndroid : IAppConfigHelper
{
    public void SetGameId(string gameId)
    {
        using var localization = new JavaClass("com.orn.wrapper.sdk.utils.common.ORNLocalizationHelper");
        localization.CallStatic("setGameId", gameId);
    }
}

public sealed class AppConfigHelperIOS : IAppConfigHelper;

public sealed class AppConfigHelperOther : IAppConfigHelper;

public interface IAppInfoHelper
{
    string GetAppVersionName();
    int GetAppVersionCode();
    string GetPackageName();
}

public static class AppInfoHelper
{
    static AppInfoHelper() => ORNPlatformActivator.CreateInstance<IAppInfoHelper>(
        new AppInfoHelperAndroid(), new AppInfoHelperIOS(), new AppInfoHelperOther(), new AppInfoHelperOther(), new AppInfoHelperOther());

    private static IAppInfoHelper Helper => ORNPlatformActivator.GetInstance<IAppInfoHelper>(null)!;

    public static string GetAppVersionName() => Helper.GetAppVersionName();
    public static int GetAppVersionCode() => Helper.GetAppVersionCode();
    public static string GetPackageName() => Helper.GetPackageName();

    /// <summary>Such as <c>1.0.0/10</c>.</summary>
    public static string GetAppVersionNameAndCode() => $"{GetAppVersionName()}/{GetAppVersionCode()}";
}

public sealed class AppInfoHelperAndroid : IAppInfoHelper
{
    /// <summary>
    /// Kept for the life of the object, so the three queries share one class handle.
    /// </summary>
    private readonly JavaClass appInfoHelper = new("com.orn.wrapper.unity.AppInfoHelper");

    public AppInfoHelperAndroid() => EngineLog.Write("AppInfoHelperAndroid created");

    public string GetAppVersionName() => appInfoHelper.CallStatic<string>("getAppVersionName");
    public int GetAppVersionCode() => appInfoHelper.CallStatic<int>("getAppVersionCode");
    public string GetPackageName() => appInfoHelper.CallStatic<string>("getPackageName");
}

public sealed class AppInfoHelperIOS : IAppInfoHelper
{
    /// <summary>
    /// With these answers GetAppVersionNameAndCode gives "/0"; callers have to cope with an empty
    /// name.
    /// </summary>
    public string GetAppVersionName() => "";
    public int GetAppVersionCode() => 0;
    public string GetPackageName() => "";
}

public sealed class AppInfoHelperOther : IAppInfoHelper
{
    public string GetAppVersionName() => Application.Version;
    /// <summary>
    /// The engine supplies a version name only, so the code is a fixed -1 and version 1.2.0 reads
    /// "1.2.0/-1".
    /// </summary>
    public int GetAppVersionCode() => -1;
    public string GetPackageName() => "";
}

public interface IApplicationHelper
{
    void Quit();
    bool IsPortrait();
}

public static class ApplicationHelper
{
    static ApplicationHelper() => ORNPlatformActivator.CreateInstance<IApplicationHelper>(
        new ApplicationHelperAndroid(), new ApplicationHelperIOS(), new ApplicationHelperEditor(), new ApplicationHelperEditor(), new ApplicationHelperEditor());

    /// <summary>
    /// May be null, and the two callers differ on that: Quit then does nothing, while IsPortrait
    /// needs a helper and throws without one.
    /// </summary>
    private static IApplicationHelper? Helper => ORNPlatformActivator.GetInstance<IApplicationHelper>(null);

    public static void Quit()
    {
        UniformLogger.Debug("ApplicationHelper", "Quit");
        Helper?.Quit();
    }

    public static bool IsPortrait() => Helper!.IsPortrait();
}

public sealed class ApplicationHelperAndroid : IApplicationHelper
{
    /// <summary>Leaves the events that were just reported a second to go out.</summary>
    public void Quit()
    {
        // Blocks the calling thread, so the exit can't start before the second is over; on the
        // main thread the game stands still meanwhile.
        Thread.Sleep(1000);
        using var system = new JavaClass("java.lang.System");
        // Ends the whole process with status 0, a normal end, so nothing placed after this call
        // can be relied on to run.
        system.CallStatic("exit", 0);
    }

    /// <summary>
    /// Upside down counts as upright too. Whatever else the screen reports gives false, which
    /// SetWebViewOrientation turns into Landscape.
    /// </summary>
    public bool IsPortrait() => Screen.Orientation is ScreenOrientation.Portrait or ScreenOrientation.PortraitUpsideDown;
}

public sealed class ApplicationHelperIOS : IApplicationHelper
{
    public void Quit() { }
    public bool IsPortrait() => Screen.Orientation is ScreenOrientation.Portrait or ScreenOrientation.PortraitUpsideDown;
}

public sealed class ApplicationHelperEditor : IApplicationHelper
{
    public void Quit() => Application.Quit();
    /// <summary>
    /// Goes by the window's size instead of a reported orientation; a square one, such as 800 by
    /// 800, counts as portrait.
    /// </summary>
    public bool IsPortrait() => Screen.Height >= Screen.Width;
}
