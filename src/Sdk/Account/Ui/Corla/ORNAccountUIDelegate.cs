using Brimhold.Engine;

namespace Brimhold.Sdk.Account;

/// <summary>The panels that a game has placed in its own scene.</summary>
public struct ORNAccountUIGameObjects
{
    public GameObject? ProfileManagementPanel, BindOptionView, OtherOptionsView, AccountSwitchPanel, ReloginPanel, LoginPanel, expiredLoginPanel;
}

/// <summary>Hands over a game's own panels, and hears when each is ready: then it gets its life cycle.</summary>
public abstract class ORNAccountUIDelegate
{
    public abstract ORNAccountUIGameObjects WillSetupUIGameObjects();

    public virtual void DidSetUpProfileManagementPanelObject(ORNProfileManagementPanelBehaviour panel)
    {
    }

    public virtual void DidSetupAccountSwitchingPanelObject(ORNAccountSwitchingPanelBehaviour panel)
    {
    }

    public virtual void DidSetupLoginObject(ORNAccountLoginPanelBehaviour panel)
    {
    }

    public virtual void DidSetupExpiredLoginObject(ORNAccountExpiredLoginPanelBehaviour panel)
    {
    }
}
