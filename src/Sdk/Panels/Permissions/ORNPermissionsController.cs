/*
 * Passes questions about permissions down to the IPermissionsHelper of the running platform.
 * ORNPermissionsController supplies the permission's name and the request code; PermissionsHelper
 * hands the candidates to ORNPlatformActivator once and fetches the fitting one at each call.
 * Where there is none, yes-or-no questions give false, the name is null, and a request does
 * nothing.
 */
using ORN.Base.Foundation.Platform;

namespace Brimhold.Sdk.Panels;

/// <summary>What the system lets the game do.</summary>
public static class ORNPermissionsController
{
    private const string PostNotifications = "POST_NOTIFICATIONS";
    private const int RequestCode = 0x5101;

    /// <summary>Whether the system is new enough to ask players about notices.</summary>
    public static bool IsAtLeastT() => PermissionsHelper.IsAtLeastT();

    public static string? GetApplicationName() => PermissionsHelper.GetApplicationName();
    public static void GotoApplicationSettings() => PermissionsHelper.GotoApplicationSettings();
    public static bool HasPostNotificationsPermission() => PermissionsHelper.HasPermission(PostNotifications);

    /// <summary>
    /// The result comes through the callback alone. Without a helper for the platform the callback
    /// hears nothing.
    /// </summary>
    public static void RequestPostNotificationsPermission(ORNWrapperOnRequestPermissionResultCallback? callback) =>
        PermissionsHelper.RequestPermission(PostNotifications, RequestCode, callback);
}

public interface IPermissionsHelper
{
    void RequestPermission(string permission, int requestCode, ORNWrapperOnRequestPermissionResultCallback? callback);
    bool HasPermission(string permission);
    bool IsAtLeastT();
    void GotoApplicationSettings();
    string? GetApplicationName();
}

/// <summary>Asks the running platform.</summary>
public static class PermissionsHelper
{
    /// <summary>
    /// Runs before the first use of this class, so the candidates are registered before Helper
    /// looks for one. All of them are constructed whatever the platform is, including
    /// PermissionsHelperAndroid, whose constructor adds a listener. One PermissionsHelperOther can
    /// fill three places because it holds no state.
    /// </summary>
    static PermissionsHelper()
    {
        var other = new PermissionsHelperOther();
        ORNPlatformActivator.CreateInstance<IPermissionsHelper>(new PermissionsHelperAndroid(), other, other, new PermissionsHelperEditor(), other);
    }

    private static IPermissionsHelper? Helper => ORNPlatformActivator.GetInstance<IPermissionsHelper>(null);

    public static void RequestPermission(string permission, int requestCode, ORNWrapperOnRequestPermissionResultCallback? callback) =>
        Helper?.RequestPermission(permission, requestCode, callback);

    public static bool HasPermission(string permission) => Helper?.HasPermission(permission) ?? false;
    public static bool IsAtLeastT() => Helper?.IsAtLeastT() ?? false;
    public static void GotoApplicationSettings() => Helper?.GotoApplicationSettings();
    public static string? GetApplicationName() => Helper?.GetApplicationName();
}
