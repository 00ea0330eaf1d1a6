/*
 * Leads a request for the notification permission from the first dialog to the listener's answer.
 * The listener is kept in the current PlatformToolsUIBase, which shows the dialogs and is also the
 * callback of the system's request. If the system no longer asks, that object calls back into
 * ShowGoApplicationSettingsDialog here, which reuses the texts of the last request.
 */
using ORN.Core.Components;
using ORN.Core.Components.Module;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Panels;

/// <inheritdoc cref="ORNPlatformTools"/>
public class ORNPlatformToolsImpl : AbstractModuleBase, ORNPlatformTools
{
    private const string TAG = "ORNPlatformToolsImpl", FirstLine = "Android_Post_Notification_Permission_Title_Label";

    private PlatformToolsUIBase platformToolsUI;
    /// <summary>
    /// Null until the first request; the settings dialog then gets null texts.
    /// </summary>
    private ORNRequestPermissionLabel? requestPermissionLabel;

    public ORNPlatformToolsImpl() => platformToolsUI = new MarloPlatformToolsUI(this);

    /// <summary>
    /// Looked up when an answer arrives, not when the dialog opens, so the latest listener hears
    /// it.
    /// </summary>
    private ORNOnRequestPermissionResultListener? Listener => platformToolsUI.GetOnRequestPermissionResultListener();

    public override void Destroy()
    {
    }

    /// <summary>
    /// The new object starts without a listener, so call this before a request, not during one.
    /// </summary>
    public virtual void SetDelegate(ORNRequestPermissionUIDelegate? uiDelegate) => platformToolsUI = new CorlaPlatformToolsUI(this, uiDelegate);

    public virtual void ShowRequestPostNotificationsPermissionUI(ORNOnRequestPermissionResultListener? listener)
    {
        UniformLogger.Debug(TAG, "ShowRequestPostNotificationsPermissionUI");
        platformToolsUI.SetOnRequestPermissionResultListener(listener);
        var game = ORNPermissionsController.GetApplicationName();
        var firstLine = string.Format(GetI18nString(FirstLine), game);
        var label = requestPermissionLabel = new ORNRequestPermissionLabel(
            GetI18nString("Android_Permission_Title_Label"),
            $"{firstLine}\n{GetI18nString("Android_Post_Notification_Permission_Message_First_Label")}",
            $"{firstLine}\n{string.Format(GetI18nString("Android_Post_Notification_Permission_Message_Second_Label"), game)}");
        // A system too old to ask counts as having granted. With PermissionsHelperOther,
        // IsAtLeastT is false, so the listener hears OnPermissionGranted at once and no dialog
        // opens.
        if (!ORNPermissionsController.IsAtLeastT() || HasPostNotificationsPermission())
        {
            UniformLogger.Debug(TAG, "GetOnRequestPermissionResultListener OnPermissionGranted");
            Listener?.OnPermissionGranted();
            return;
        }
        UniformLogger.Debug(TAG, "ShowRequestPermissionDialog");
        // Refusing here answers the listener without troubling the system. Agreeing starts the
        // system's request, with the current UI object as the receiver of its answer.
        platformToolsUI.ShowRequestPermissionDialog(label.Title, label.MessageForShowSystemPermissionDialog,
            () => Listener?.OnPermissionDenied(),
            () => ORNPermissionsController.RequestPostNotificationsPermission(platformToolsUI));
    }

    public virtual bool HasPostNotificationsPermission() => ORNPermissionsController.HasPostNotificationsPermission();

    /// <summary>Offers the system's settings, where the system itself no longer asks.</summary>
    public void ShowGoApplicationSettingsDialog()
    {
        UniformLogger.Debug(TAG, "ShowGoApplicationSettingsDialog");
        platformToolsUI.ShowGoApplicationSettingsDialog(requestPermissionLabel?.Title, requestPermissionLabel?.MessageForGoSystemPermissionSettingsDialog,
            () => Listener?.OnPermissionDeniedAndNoAsked(),
            () =>
            {
                ORNPermissionsController.GotoApplicationSettings();
                Listener?.OnGotoPermissionSettingPage();
            });
    }

    /// <summary>
    /// A missing text becomes "", so string.Format never receives a null format.
    /// </summary>
    public static string GetI18nString(string key) => ComponentManager.I18NCmpt().GetString(key) ?? "";
}
