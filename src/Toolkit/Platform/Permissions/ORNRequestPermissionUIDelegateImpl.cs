using Brimhold.Sdk.Panels;
using ORN.Base.Foundation.UI.Framework;
using Quarn.Runtime;

namespace Plateform;

/// <summary>Lends the platform the game's own copies of the two dialogs about notices.</summary>
public class ORNRequestPermissionUIDelegateImpl : ORNRequestPermissionUIDelegate
{
    public override ORNRequestPermissionUIGameObjects? WillSetupUIGameObjects()
    {
        var panels = TivUICreater.Instance;
        var objects = new ORNRequestPermissionUIGameObjects(panels.RationaleForShowSystemPermissionDialog, panels.RationaleForGoSystemPermissionSettingsDialog);
        TivUICreater.TrySetTivUIAsParent(objects.ShowSystemPermissionDialogPanel, false);
        TivUICreater.TrySetTivUIAsParent(objects.GotoSystemPermissionSettingsPanel, false);
        return objects;
    }

    public override void DidSetUpShowSystemPermissionDialogPanelObject(ORNShowSystemPermissionDialogPanelBehaviour panel) => Follow(panel);

    public override void DidSetUpGotoSystemPermissionSettingsPanelObject(ORNGotoSystemPermissionSettingsPanelBehaviour panel) => Follow(panel);

    private static void Follow(ORNBaseMonoBehaviour panel) => panel.SetLifeCycle(new ORNPostNotificationBehaviourLifeCycle(panel));
}

/// <summary>Gives an open dialog the back key, and lets the scripts know that it is there.</summary>
public class ORNPostNotificationBehaviourLifeCycle(ORNBaseMonoBehaviour behaviour) : ORNBehaviourLifeCycleInterface
{
    public void OnPrepared()
    {
    }

    public void OnShow()
    {
        Log.Debug("commonMonoBehaviour ORNPostNotificationBehaviourLifeCycle OnShow");
        TivGlobalMonoBehaviour.ShareInstance()?.AddCommonMonoBehaviour(behaviour);
        PostNotificationPermissionsHelp.Instance.IsOpenDialog = true;
    }

    /// <summary>The stack forgets closed dialogs by itself.</summary>
    public void OnDismiss() => PostNotificationPermissionsHelp.Instance.IsOpenDialog = false;
}
