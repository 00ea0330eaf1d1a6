/*
 * Fills a profile panel with the account's texts, one row for each login type, and a row for
 * devices. ShowUIPanel activates the panel, lets FindViews look up the parts, asks the presenter
 * for data and plays the Enter clip. The Update methods write what comes back; the row templates
 * must have been given by then, or no rows are made. The close button and Close both go through
 * PlayExit, which ends in ExitAnimatorEndEvent, where the panel is hidden and the life cycle hears
 * of it. The visibility setters only pass their value to the presenter, so it has to be set first.
 */
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Sdk.Panels;
using ORN.Base.Foundation.Extensions.Components;
using ORN.Base.Foundation.UI.Framework;
using ORN.Core.Components.Session;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Account;

/// <summary>
/// The panel for the player's account that a game has placed in its scene. The game also brings the templates of its rows. Its clips hide
/// it; its presenter stays, ready for the next time, unless <see cref="Close"/> ends it.
/// </summary>
public class ORNProfileManagementPanelBehaviour : ORNBaseMonoBehaviour, IProfileManagerView
{
    private const string TAG = "ORNProfileManagementPanelBehaviour", Names = "ORNAccountUI.ProfileManagement.";
    private const string Enter = "ORNAccountUI_ProfileManagement_Animator_Enter", Exit = "ORNAccountUI_ProfileManagement_Animator_Exit";
    private const string Images = "ORNSDK/Images/Account/UIProfileManagement/account_manager", Tools = "ORNSDK/Images/Tools/";
    private const string Older = "Images/Account/UIAccountSwitching/";

    /// <summary>
    /// Holds only the rows for login types that the latest UpdateAccountInfo made.
    /// </summary>
    private readonly List<BindItemBehaviour> bindItemBehaviours = [];
    /// <summary>
    /// Lies in the same list as the login rows, so UpdateAccountInfo destroys it with them.
    /// </summary>
    private LoginedDeviceItemBehaviour? devicesRow;
    private ORNBehaviourLifeCycleInterface? monoBehaviourLifeCycle;
    private ProfileManagerUIPresenter? presenter;
    private string type = "YellowG";
    private GameObject? bindItemGameObject, loginedDeivceItemGameObject;
    private Animator? animator;
    private Text? switchText, loginTypeLabel;
    private GameObject? security;

    private bool IsGrey => type == "SlateGrey";

    public override bool CanClose() => true;
    public override bool HasChildDialog() => false;
    public override void SetLifeCycle(ORNBehaviourLifeCycleInterface? lifeCycle) => monoBehaviourLifeCycle = lifeCycle;

    public override void Close()
    {
        // The exit starts before the presenter is closed. Where no clip can play, the panel is
        // already hidden and dismissed when the presenter hears of it.
        PlayExit();
        presenter?.Close();
    }

    public void SetPresenter(ProfileManagerUIPresenter presenter) => this.presenter = presenter;
    public void CloseUIPanel() => Close();
    public void Show() => PanelParts.Activate(this);
    public void Dismiss() => GameObject.SetActive(false);

    /// <summary>The first template counts.</summary>
    public void SetBindItemGameObject(GameObject? bindItemGameObject) => Keep(ref this.bindItemGameObject, bindItemGameObject);

    /// <inheritdoc cref="SetBindItemGameObject"/>
    public void SetLoginedDeivceItemGameObject(GameObject? loginedDeivceItemGameObject) => Keep(ref this.loginedDeivceItemGameObject, loginedDeivceItemGameObject);

    /// <inheritdoc cref="ORNMarloProfileManagerPanelBehaviour.SetHideBindingTypeIcon"/>
    public void SetHideBindingTypeIcon(bool isHide) => presenter?.SetCustomerIsShowBindingIcon(!isHide);

    /// <inheritdoc cref="SetHideBindingTypeIcon"/>
    public void SetIsShowClosingAccount(bool isShow)
    {
        UniformLogger.Debug(TAG, $"SetIsShowClosingAccount : {isShow}");
        presenter?.SetCustomerIsShowClosingAccount(isShow);
    }

    /// <inheritdoc cref="SetHideBindingTypeIcon"/>
    public void SetIsShowLoggedInDevice(bool isShow) => SetIsShowAccountSecurity(isShow);

    /// <inheritdoc cref="SetHideBindingTypeIcon"/>
    public void SetIsShowAccountSecurity(bool isShow)
    {
        UniformLogger.Debug(TAG, $"SetIsShowLoggedInDevice : {isShow}");
        presenter?.SetCustomerIsShowAccountSecurity(isShow);
    }

    public void ShowUIPanel()
    {
        UniformLogger.Debug(TAG, "Show");
        monoBehaviourLifeCycle?.OnPrepared();
        Show();
        // A null StyleType keeps the theme in use, at first "YellowG".
        type = PanelParts.StyleType ?? type;
        // Needed before OnBindData, because the updates write to switchText, loginTypeLabel and
        // security, which are set here.
        FindViews();
        presenter?.OnBindData();
        if (animator)
            animator.Play(Enter);
        SetThaiFont(GameObject);
        monoBehaviourLifeCycle?.OnShow();
    }

    public void UpdateAccountInfo(AccountInfo accountInfo, bool isHideBindingIcon)
    {
        Write("Title", "Account_Manager_Title_Lable");
        Write("UserId.Label", "Account_User_ID_Label");
        PanelParts.Write(Find<Text>("UserId.Value"), accountInfo.GetUserId());
        PanelParts.WriteKey(loginTypeLabel, "Account_Login_Type");
        PanelParts.Write(Find<Text>("LoginType.Value"), AccountHelper.LoginLabel(accountInfo.GetCurrentLoginType()));
        ShowSafety(accountInfo.IsSafe());
        PanelParts.WriteKey(switchText, "Account_Switch_Title_Label");
        // Without the list or the row template, the texts above are still written, but the rows
        // stay as they were.
        if (GameObject.FindBelow(Names + "Binds.Content")?.Transform is not { } list || !bindItemGameObject)
            return;
        // Clears the whole list apart from the templates. The devices row goes too, so
        // UpdateOtherInfo has to run after this method for that row to be seen.
        foreach (var row in PanelParts.ChildrenOf(list))
        {
            // The templates may lie there, too.
            if (row != bindItemGameObject && row != loginedDeivceItemGameObject)
                EngineObject.DestroyNow(row);
        }
        bindItemBehaviours.Clear();
        // A null list counts as empty and leaves no login rows.
        foreach (var loginType in accountInfo.GetSupportedLoginTypes() ?? [])
        {
            // The icon is handed over as a function that gives null when icons are to be hidden,
            // so LoadIcon is not run in that case.
            var row = ProfileRows.AddBindRow(bindItemGameObject, list, accountInfo, loginType, () => isHideBindingIcon ? null : LoadIcon(loginType), presenter);
            ORNUIFramework.Instance.ConvertTexts(row.GameObject);
            bindItemBehaviours.Add(row);
        }
    }

    /// <summary>
    /// Outside mainland China the real-name parts are hidden and nothing else is touched.
    /// </summary>
    public void UpdateRealNameInfo(bool inMainlandChina, bool isAuthorized)
    {
        ShowRealName(inMainlandChina);
        if (!inMainlandChina)
            return;
        var style = IsGrey ? "slategrey" : "yellow_g";
        // The file name joins state and theme: an authorized player under the grey theme gets
        // "account_manager_realname_icon_slategrey", an unauthorized one under the yellow theme
        // "account_manager_unrealname_icon_yellow_g".
        if (Find<Image>("RealName.Background.Icon") is { } icon)
            LoginButtons.Show(icon, BuiltIn.Load<Sprite>($"{Images}_{(isAuthorized ? "" : "un")}realname_icon_{style}"));
        Write("RealName.Background.Text", isAuthorized ? "Account_RealName_Auth" : "Account_RealName_UnAuth");
        if (Find<Button>("RealName") is not { } button)
            return;
        // If the sprite cannot be loaded, the button keeps the one the game gave it.
        if (button.GetComponent<Image>() is { } face)
            face.Sprite = BuiltIn.Load<Sprite>(Tools + (IsGrey ? "account_bt_bg_hl_2_slategrey" : "common_button_yellow_border_yellow_g")) ?? face.Sprite;
        button.Interactable = true;
    }

    /// <summary>
    /// The security button and its text are updated even when the template or the list is missing;
    /// only the devices row depends on those.
    /// </summary>
    public void UpdateOtherInfo(bool isShowClosingAccount, bool isShowLoggedInDevice)
    {
        Find<Button>("Account.Security")?.GameObject.SetActive(isShowLoggedInDevice);
        Write("Account.Security.Background.Text", "Account_Security");
        if (!loginedDeivceItemGameObject)
        {
            UniformLogger.Warn(TAG, "loginedDeivceItemGameObject == null");
            return;
        }
        if (GameObject.FindBelow(Names + "Binds.Content")?.Transform is not { } list)
            return;
        // The earlier row is removed first, so that repeated updates leave a single devices row.
        // The test fails when UpdateAccountInfo has already destroyed it.
        if (devicesRow)
            EngineObject.DestroyNow(devicesRow.GameObject);
        devicesRow = ProfileRows.AddDevicesRow(loginedDeivceItemGameObject, list, isShowClosingAccount, presenter);
        ORNUIFramework.Instance.ConvertTexts(devicesRow.GameObject);
    }

    public void HideRealNameState() => ShowRealName(false);

    /// <summary>For the clips, as are the five below.</summary>
    public void EnterAnimatorStartEvent() => UniformLogger.Debug(TAG, "EnterAnimatorStartEvent");
    public void EnterAnimatorRunningEvent() => UniformLogger.Debug(TAG, "EnterAnimatorRunningEvent");
    public void ExitAnimatorStartEvent() => UniformLogger.Debug(TAG, "ExitAnimatorStartEvent");
    public void ExitAnimatorRunningEvent() => UniformLogger.Debug(TAG, "ExitAnimatorRunningEvent");

    /// <summary>
    /// Moves the list back to its origin once the panel has come in, so it does not stay scrolled
    /// to where the player left it.
    /// </summary>
    public void EnterAnimatorEndEvent()
    {
        if (Find<ScrollView>("Binds")?.Content is { } content)
            content.AnchoredPosition = default;
    }

    /// <summary>
    /// Reached from the end of the exit clip, or straight from PlayExit when no clip can play. The
    /// panel is inactive before the life cycle hears of the dismissal.
    /// </summary>
    public void ExitAnimatorEndEvent()
    {
        Dismiss();
        monoBehaviourLifeCycle?.OnDismiss();
    }

    /// <summary>
    /// Looks the parts up again at each showing and sets their click handlers and order for the
    /// current reading direction.
    /// </summary>
    private void FindViews()
    {
        switchText = Find<Text>("Switch.Background.Text");
        loginTypeLabel = Find<Text>("LoginType.Label");
        security = GameObject.FindBelow(Names + "Security");
        // Plays the exit only, so the presenter stays open for the next showing.
        PanelParts.OnClick(Find<Button>("Panel.Close"), PlayExit);
        // The handlers read the presenter at the click, so one set later is used, and without one
        // the click does nothing.
        PanelParts.OnClick(Find<Button>("Switch"), () => presenter?.OnSwitchClick());
        PanelParts.OnClick(Find<Button>("RealName"), () => presenter?.OnRealNameClicked());
        PanelParts.OnClick(Find<Button>("Account.Security"), () => presenter?.OnLoginedDeviceManagerClick());
        Find<Button>("Switch")?.GameObject.SetActive(true);
        RightToLeft.PlaceInOrder(Find<Text>("UserId.Label"), Find<Text>("UserId.Value"));
        RightToLeft.PlaceInOrder(loginTypeLabel, Find<Text>("LoginType.Value"));
        foreach (var label in (Text?[])[switchText, Find<Text>("RealName.Background.Text"), Find<Text>("Account.Security.Background.Text")])
            RightToLeft.PlaceLast(label?.Transform, !RightToLeft.IsOn);
        // The clips are hooked up once, when the animator is first found; later showings stop
        // here.
        if (animator)
            return;
        animator = GetComponent<Animator>();
        PanelParts.CallFrom(animator, "AccountUIProfileManagementPanelEnter", "Enter");
        PanelParts.CallFrom(animator, "AccountUIProfileManagementPanelExit", "Exit");
        animator?.Rebind();
    }

    /// <summary>
    /// The warning parts are shown only for an account that is not safe. For a safe one they are
    /// hidden, and the texts and alignment are left alone.
    /// </summary>
    private void ShowSafety(bool isSafe)
    {
        security?.SetActive(!isSafe);
        GameObject.FindBelow(Names + "Security.Level")?.SetActive(!isSafe);
        Text? level = Find<Text>("Security.Level.Text"), tip = Find<Text>("Security.Level.Tip");
        level?.GameObject.SetActive(!isSafe);
        tip?.GameObject.SetActive(!isSafe);
        if (isSafe)
            return;
        PanelParts.WriteKey(level, "Account_UnSafe");
        PanelParts.WriteKey(tip, "Account_UnSafe_Notice_Tip");
        if (security?.GetComponent<VerticalGroup>() is { } column)
            column.ChildAlignment = RightToLeft.IsOn ? TextAnchor.UpperRight : TextAnchor.UpperLeft;
        RightToLeft.PlaceLast(level?.Transform, !RightToLeft.IsOn);
    }

    private void ShowRealName(bool isShown)
    {
        // The background and its icon and text are switched one by one along with the button, and
        // a part the game has left out is skipped.
        foreach (var part in (string[])["RealName.Background", "RealName.Background.Icon", "RealName.Background.Text", "RealName"])
            GameObject.FindBelow(Names + part)?.SetActive(isShown);
    }

    private void PlayExit()
    {
        // The clip is chosen only if the animator is running and has the exit state on layer 0,
        // since otherwise no end event would come to hide the panel. In other cases an active
        // panel is dismissed at once, while one already hidden is left alone, so OnDismiss is not
        // sent a second time.
        if (animator is { IsActiveAndEnabled: true } && animator.HasState(0, Exit))
            animator.Play(Exit);
        else if (GameObject.ActiveSelf)
            ExitAnimatorEndEvent();
    }

    /// <summary>
    /// Searches below this panel only: "UserId.Value" looks for
    /// "ORNAccountUI.ProfileManagement.UserId.Value". The result is null if the object or its
    /// component is missing.
    /// </summary>
    private T? Find<T>(string name) where T : Component => GameObject.FindBelow(Names + name)?.GetComponent<T>();

    private void Write(string name, string key) => PanelParts.WriteKey(Find<Text>(name), key);

    /// <summary>
    /// A null or a second template is ignored while the first still exists. The font is set on the
    /// template itself, before rows are made from it.
    /// </summary>
    private static void Keep(ref GameObject? kept, GameObject? given)
    {
        if (kept || given == null)
            return;
        kept = given;
        SetThaiFont(given);
    }

    private Sprite? LoadIcon(ORNLoginType loginType)
    {
        // Four types have fixed paths that do not follow the theme; the rest are looked up by
        // theme, with Virtual using Guest's icon. A type without a path gives null.
        var path = loginType == ORNLoginType.Amazon ? Older + "IconGoogle"
            : loginType == ORNLoginType.Twitter ? Older + "IconTwitter"
            : loginType == ORNLoginType.Line ? Older + "IconLine"
            : loginType == ORNLoginType.Instagram ? Older + "IconInstagram"
            : ProfileRows.IconPath(new DefaultBindingTypeIconsFromResource(IsGrey ? ORNThemeStyle.SlateGrey : ORNThemeStyle.YellowG),
                loginType == ORNLoginType.Virtual ? ORNLoginType.Guest : loginType);
        return path == null ? null : BuiltIn.Load<Sprite>(path);
    }
}
