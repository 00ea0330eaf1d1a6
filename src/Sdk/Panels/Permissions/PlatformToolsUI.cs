/*
 * Shows the permission dialogs and turns their outcome into calls on one listener.
 * PlatformToolsUIBase holds that listener and receives the system's answers; its two subclasses
 * differ in where a panel comes from, a template of the theme or an object supplied by the game's
 * delegate. ORNPlatformToolsImpl sets the listener first, then asks for a dialog and supplies the
 * actions of its buttons. If no panel can be had, the subclass answers the listener itself, so the
 * request doesn't end in silence.
 */
using System;
using Brimhold.Engine;
using ORN.Base.Foundation.UI.Framework;
using ORN.Base.Foundation.UIHelper;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Panels;

/// <summary>Shows the two dialogs about a permission, and passes on what the system answers.</summary>
public abstract class PlatformToolsUIBase(ORNPlatformToolsImpl proxy) : ORNWrapperOnRequestPermissionResultCallback
{
    /// <summary>
    /// One place for all requests: setting it replaces the former listener, and an answer doesn't
    /// clear it.
    /// </summary>
    private ORNOnRequestPermissionResultListener? onRequestPermissionResultListener;

    /// <summary>Whether the settings are offered when the system no longer asks.</summary>
    protected bool NoAskedNotificationUIEnable { get; set; } = true;

    public virtual void OnPermissionGranted() => onRequestPermissionResultListener?.OnPermissionGranted();
    public virtual void OnPermissionDenied() => onRequestPermissionResultListener?.OnPermissionDenied();
    public virtual void OnPermissionDeniedAndNoAsked() => onRequestPermissionResultListener?.OnPermissionDeniedAndNoAsked();

    /// <summary>
    /// With the settings offered, the listener hears nothing yet: the proxy opens the second dialog
    /// with its stored texts, and the button pressed there gives the answer. Otherwise the request
    /// ends here as denied for good.
    /// </summary>
    public virtual void OnGotoPermissionSettingPage()
    {
        if (NoAskedNotificationUIEnable)
            proxy.ShowGoApplicationSettingsDialog();
        else
            OnPermissionDeniedAndNoAsked();
    }

    /// <summary>Explains why, before the system asks. A dialog that can't be shown counts as a refusal, like the next.</summary>
    public abstract void ShowRequestPermissionDialog(string? title, string? message, Action deniedAction, Action agreeAction);

    /// <summary>
    /// Where the panel is missing, both subclasses answer OnPermissionDeniedAndNoAsked, the same as
    /// when the player refuses this dialog. Title and message may be null.
    /// </summary>
    public abstract void ShowGoApplicationSettingsDialog(string? title, string? message, Action deniedAction, Action agreeAction);

    public void SetOnRequestPermissionResultListener(ORNOnRequestPermissionResultListener? listener) => onRequestPermissionResultListener = listener;
    public ORNOnRequestPermissionResultListener? GetOnRequestPermissionResultListener() => onRequestPermissionResultListener;
}

/// <summary>Lets a game adjust the dialogs once they are open.</summary>
public class ORNDidSetupPlatformToolsUIListener
{
    /// <summary>
    /// The type of the panel selects the overload. It is called after ShowUIPanel, so changes made
    /// here come on top of the opened panel.
    /// </summary>
    public virtual void DidSetupUI(ORNMarloGotoSystemPermissionSettingsPanelBehaviour panel)
    {
    }

    public virtual void DidSetupUI(ORNMarloShowSystemPermissionDialogPanelBehaviour panel)
    {
    }
}

/// <summary>Makes the dialogs in the SDK's own look.</summary>
public class MarloPlatformToolsUI(ORNPlatformToolsImpl proxy) : PlatformToolsUIBase(proxy)
{
    private const string TAG = "MarloPlatformToolsUI";

    /// <summary>
    /// Read anew for each dialog. It is null until a theme provider has been set, and the template
    /// path is then null too.
    /// </summary>
    private static IORNPlatformToolsThemeProvider? Theme => ORNUIModuleManager.Instance.GetThemeProvider()?.PlatformToolsThemeProvider();

    /// <summary>
    /// Looked up at the moment the panel has been shown, so it can be set or replaced up to then;
    /// null is fine.
    /// </summary>
    public ORNDidSetupPlatformToolsUIListener? PlatformToolsUIListener { get; set; }

    public override void ShowRequestPermissionDialog(string? title, string? message, Action deniedAction, Action agreeAction)
    {
        UniformLogger.Debug(TAG, "ShowRequestPermissionDialog");
        // The panel's type and the theme's path belong together: the template must yield this
        // behaviour, or the result is null and the request counts as denied.
        var panel = Make<ORNMarloShowSystemPermissionDialogPanelBehaviour>(Theme?.ShowSystemPermissionDialogPanelPath);
        if (panel == null)
            OnPermissionDenied();
        else
            panel.ShowData(title, message, deniedAction, agreeAction, () => PlatformToolsUIListener?.DidSetupUI(panel));
    }

    public override void ShowGoApplicationSettingsDialog(string? title, string? message, Action deniedAction, Action agreeAction)
    {
        UniformLogger.Debug(TAG, "ShowGoApplicationSettingsDialog");
        var panel = Make<ORNMarloGotoSystemPermissionSettingsPanelBehaviour>(Theme?.GotoSystemPermissionSettingPanelPath);
        if (panel == null)
            OnPermissionDeniedAndNoAsked();
        else
            panel.ShowData(title, message, deniedAction, agreeAction, () => PlatformToolsUIListener?.DidSetupUI(panel));
    }

    /// <summary>
    /// Only logs the failure. Each caller must test for null and pick the answer that suits its
    /// dialog.
    /// </summary>
    private static T? Make<T>(string? template) where T : Component
    {
        var panel = ORNUILoader.InstantiateUIPrefab<T>(template);
        if (panel == null)
            UniformLogger.Error(TAG, "InstantiateUIPrefab Failed.");
        return panel;
    }
}

/// <param name="ShowSystemPermissionDialogPanel">Holds the first dialog, as the other holds the second.</param>
public record struct ORNRequestPermissionUIGameObjects(GameObject? ShowSystemPermissionDialogPanel, GameObject? GotoSystemPermissionSettingsPanel);

/// <summary>Brings in the dialogs that the game has placed in its own interface.</summary>
public abstract class ORNRequestPermissionUIDelegate
{
    /// <summary>
    /// Called once for each dialog, not once for each request: a request that goes on to the
    /// settings calls it twice. Each time just the object for the dialog at hand is used, so the
    /// other may be null. Returning null altogether means that the game has no dialogs, which ends
    /// in a denial.
    /// </summary>
    public abstract ORNRequestPermissionUIGameObjects? WillSetupUIGameObjects();

    /// <summary>
    /// Called before ShowData, so the panel doesn't have its texts and actions for this request
    /// yet. The listener of the SDK's own look is called after that step instead.
    /// </summary>
    public virtual void DidSetUpShowSystemPermissionDialogPanelObject(ORNShowSystemPermissionDialogPanelBehaviour panel)
    {
    }

    public virtual void DidSetUpGotoSystemPermissionSettingsPanelObject(ORNGotoSystemPermissionSettingsPanelBehaviour panel)
    {
    }
}

/// <summary>Takes the dialogs from the game.</summary>
public class CorlaPlatformToolsUI(ORNPlatformToolsImpl proxy, ORNRequestPermissionUIDelegate? requestPermissionUiDelegate) : PlatformToolsUIBase(proxy)
{
    private const string TAG = "CorlaPlatformToolsUI";

    /// <summary>
    /// Neither action runs when the panel is missing; the inherited OnPermissionDenied tells the
    /// listener instead.
    /// </summary>
    public override void ShowRequestPermissionDialog(string? title, string? message, Action deniedAction, Action agreeAction)
    {
        UniformLogger.Debug(TAG, "ShowRequestPermissionDialog");
        if (Find<ORNShowSystemPermissionDialogPanelBehaviour>(objects => objects.ShowSystemPermissionDialogPanel, "RationaleForShowSystemPermissionDialogRoot") is not { } panel)
        {
            OnPermissionDenied();
            return;
        }
        requestPermissionUiDelegate?.DidSetUpShowSystemPermissionDialogPanelObject(panel);
        panel.ShowData(title, message, deniedAction, agreeAction);
    }

    /// <summary>
    /// Reached through the proxy after the system has declined to ask, so a missing panel is
    /// reported as OnPermissionDeniedAndNoAsked rather than as a plain denial.
    /// </summary>
    public override void ShowGoApplicationSettingsDialog(string? title, string? message, Action deniedAction, Action agreeAction)
    {
        if (Find<ORNGotoSystemPermissionSettingsPanelBehaviour>(objects => objects.GotoSystemPermissionSettingsPanel, "RationaleForGoSystemPermissionSettingsDialogRoot") is not { } panel)
        {
            OnPermissionDeniedAndNoAsked();
            return;
        }
        requestPermissionUiDelegate?.DidSetUpGotoSystemPermissionSettingsPanelObject(panel);
        panel.ShowData(title, message, deniedAction, agreeAction);
    }

    /// <summary>
    /// Goes from the delegate to its objects, to the chosen holder, to the child called root; a
    /// null at any step logs the root's name and gives null. For the first dialog, choose picks
    /// ShowSystemPermissionDialogPanel, and a child named
    /// "RationaleForShowSystemPermissionDialogRoot" has to be found from it.
    /// </summary>
    private T? Find<T>(Func<ORNRequestPermissionUIGameObjects, GameObject?> choose, string root) where T : Component
    {
        if (requestPermissionUiDelegate?.WillSetupUIGameObjects() is not { } objects || choose(objects) is not { } holder || holder.Transform.Find(root) is not { } found)
        {
            UniformLogger.Error(TAG, $"The game has no {root}");
            return null;
        }
        // A null result here is not logged by this method, but callers treat it like a missing
        // dialog.
        return GameObjectComponentHelper.TryAttachingScript<T>(found);
    }
}
