/*
 * Shows the login types a player can switch to on buttons that already lie in the scene.
 * ShowUIPanel activates the panel, lets Bind find the views and hook up the clips, starts the
 * Enter clip and asks the presenter for data. UpdateAccountInfo then writes into the views Bind
 * has found, so it has to come after Bind. Hiding takes two steps: OnClose triggers Leave, and
 * ExitAnimatorEndEvent deactivates the panel when the clip ends.
 */
using System.Collections.Generic;
using Brimhold.Engine;
using ORN.Base.Foundation.UI.Framework;
using ORN.Core;
using ORN.Core.Components.Session;
using ORN.Foundation.Log;
using ORN.Foundation.Wrappers.Helpers;

namespace Brimhold.Sdk.Account;

/// <summary>The switching panel that a game has placed in its scene, with up to twenty buttons that are there already. Its clips hide it.</summary>
public class ORNAccountSwitchingPanelBehaviour : ORNBaseMonoBehaviour, IAccountSwitchingView
{
    public const string TAG = "ORNAccountSwitchingPanelBehaviour";

    private const string Names = "ORNAccountUI.AccountSwitching.";
    private const int MostButtons = 20;

    private AccountSwitchingUIPresenter? presenter;
    private Text? title, description, userIdLabel, userIdValue, loginTypeLabel, loginTypeValue;
    private Button? backButton, closeButton;
    private List<Button>? switchButtons;
    private Animator? animator;
    /// <summary>
    /// Bind changes this only when StyleType is "YellowG"; with another value or null it stays as
    /// it is.
    /// </summary>
    private ORNThemeStyle themeStyle = ORNThemeStyle.SlateGrey;
    private Dictionary<ORNLoginType, ORNButtonStyle>? loginButtonStyles;
    private ORNBehaviourLifeCycleInterface? behaviourLifeCycle;

    public override bool CanClose() => true;
    public override bool HasChildDialog() => false;

    /// <summary>
    /// Used when the panel is closed from code. It ends the presenter too, while the panel's own
    /// buttons call only OnClose and leave the presenter open.
    /// </summary>
    public override void Close()
    {
        OnClose();
        presenter?.Close();
    }

    public override void SetLifeCycle(ORNBehaviourLifeCycleInterface? lifeCycle) => behaviourLifeCycle = lifeCycle;

    public virtual void SetPresenter(AccountSwitchingUIPresenter presenter) => this.presenter = presenter;

    public virtual void ShowUIPanel()
    {
        // It has hidden itself when it was closed.
        PanelParts.Activate(this);
        // Has to come before the triggers and OnBindData, since on the first showing it finds the
        // animator and the texts that they use.
        Bind();
        // A login may have closed the panel while it was hidden already.
        animator?.ResetTrigger("Leave");
        animator?.SetTrigger("Enter");
        presenter?.OnBindData();
        ORNUIFramework.Instance.ConvertTexts(GameObject);
    }

    public virtual void CloseUIPanel() => Close();

    /// <inheritdoc cref="MarloLoginPanelBehaviour{TPresenter}.SetCustomLoginButtonStyles"/>
    public void SetCustomLoginButtonStyles(Dictionary<ORNLoginType, ORNButtonStyle>? styles) => loginButtonStyles = styles;

    public virtual void UpdateAccountInfo(AccountInfo accountInfo)
    {
        PanelParts.WriteKey(title, "Account_Switch_Title_Label");
        PanelParts.WriteKey(userIdLabel, "Account_User_ID_Label");
        PanelParts.WriteKey(loginTypeLabel, "Account_Login_Type");
        PanelParts.Write(description, SwitchingPanelParts.Description(!ApplicationHelper.IsPortrait() || ORNSDKContext.IsWindowsPlatform));
        PanelParts.Write(userIdValue, accountInfo.GetUserId());
        PanelParts.Write(loginTypeValue, AccountHelper.LoginLabel(accountInfo.GetCurrentLoginType()));
        PanelParts.OnClick(backButton, OnClose);
        PanelParts.OnClick(closeButton, OnClose);
        // A null list counts as empty, which hides all the switch buttons.
        var types = accountInfo.GetSupportedLoginTypes() ?? [];
        var style = new CorlaLoginButtonStyleSelector(loginButtonStyles, themeStyle);
        // When Bind has not run, the count is null, the comparison is false and the loop is
        // skipped.
        for (var i = 0; i < switchButtons?.Count; i++)
        {
            var button = switchButtons[i];
            // With three types and twenty buttons, indexes 0 to 2 are shown and the rest hidden.
            // Types beyond the number of buttons are not shown.
            button.GameObject.SetActive(i < types.Count);
            if (i >= types.Count)
                continue;
            // Copied for the click handler, which would otherwise read the loop counter after it
            // has moved on.
            var loginType = types[i];
            // Only Guest can be disabled, and only for a player who is a guest now. A player on
            // Facebook can still press Guest.
            var isEnabled = loginType != ORNLoginType.Guest || accountInfo.GetCurrentLoginType() != ORNLoginType.Guest;
            LoginButtons.PlaceIcon(button.GameObject);
            LoginButtons.Fill(button.GameObject, loginType, style, () => presenter?.SwitchLogin(loginType), isEnabled);
            // Comes after Fill, so that the icon for the disabled state is the last one set.
            if (!isEnabled && button.Transform.Find("Contents/Image")?.GetComponent<Image>() is { } icon)
                LoginButtons.Show(icon, style.TypeIconDisable(loginType));
        }
        PanelParts.FitWidths(GameObject);
        behaviourLifeCycle?.OnShow();
    }

    /// <summary>For the clips, as are the five below.</summary>
    public void EnterAnimatorStartEvent() => UniformLogger.Debug(TAG, "EnterAnimatorStartEvent");
    public void EnterAnimatorRunningEvent() => UniformLogger.Debug(TAG, "EnterAnimatorRunningEvent");
    public void EnterAnimatorEndEvent() => UniformLogger.Debug(TAG, "EnterAnimatorEndEvent");
    public void ExitAnimatorStartEvent() => UniformLogger.Debug(TAG, "ExitAnimatorStartEvent");
    public void ExitAnimatorRunningEvent() => UniformLogger.Debug(TAG, "ExitAnimatorRunningEvent");

    /// <summary>
    /// This is what hides the panel after Leave; if the exit clip did not call it, the panel would
    /// stay active.
    /// </summary>
    public void ExitAnimatorEndEvent()
    {
        UniformLogger.Debug(TAG, "ExitAnimatorEndEvent");
        GameObject.SetActive(false);
    }

    /// <summary>
    /// Without an animator no clip can end, so the panel is deactivated at once.
    /// </summary>
    private void OnClose()
    {
        if (animator)
            animator.SetTrigger("Leave");
        else
            GameObject.SetActive(false);
    }

    /// <summary>
    /// Runs at each showing. Views already known are kept and missing ones are looked up again,
    /// while the layout steps are repeated because the reading direction may differ from last time.
    /// </summary>
    private void Bind()
    {
        UniformLogger.Debug(TAG, $"ORNAccountSwitchingPanelBehaviour:{Name}");
        if (PanelParts.StyleType == "YellowG")
            themeStyle = ORNThemeStyle.YellowG;
        UniformLogger.Debug(TAG, $"type:{themeStyle}");
        title = Find(title, "Title");
        description = Find(description, "Desc.Text");
        userIdLabel = Find(userIdLabel, "UserId.Desc");
        userIdValue = Find(userIdValue, "UserId.Current");
        loginTypeLabel = Find(loginTypeLabel, "LoginType.Desc");
        loginTypeValue = Find(loginTypeValue, "LoginType.Current");
        backButton = Find(backButton, "Panel.Back");
        closeButton = Find(closeButton, "Panel.Close");
        // Passing a typed null skips the known-view shortcut and tells Find which component to
        // look for.
        if (Find((VerticalGroup?)null, "Panel.Profile") is { } profile)
            profile.ChildAlignment = RightToLeft.IsOn ? TextAnchor.UpperRight : TextAnchor.UpperLeft;
        SwitchingPanelParts.Order(userIdLabel, userIdValue, Names + "UserId");
        SwitchingPanelParts.Order(loginTypeLabel, loginTypeValue, Names + "LoginType");
        RightToLeft.PlaceLast(description?.Transform, !RightToLeft.IsOn);
        // Searched once; the list is kept from then on, even if it is empty.
        switchButtons ??= FindButtons();
        // A known animator has its clips hooked up already, so the rest is left out to avoid
        // attaching the events again.
        if (animator)
            return;
        animator = GetComponentInParent<Animator>(true);
        PanelParts.CallFrom(animator, "AccountUIAccountSwitchingPanelEnter", "Enter");
        PanelParts.CallFrom(animator, "AccountUIAccountSwitchingPanelExit", "Exit");
        animator?.Rebind();
    }

    private static List<Button> FindButtons()
    {
        List<Button> found = [];
        for (var i = 1; i <= MostButtons; i++)
        {
            // Numbers without a button are skipped, so positions in the list can be lower than the
            // names suggest.
            if (Find((Button?)null, $"SwitchButton{i}") is { } button)
                found.Add(button);
        }
        return found;
    }

    /// <summary>Anywhere in the scene.</summary>
    private static T? Find<T>(T? known, string name) where T : Component => known ? known : GameObject.Find(Names + name)?.GetComponent<T>();
}
