/*
 * Runs a re-login panel whose objects already lie in the scene. Show stores the profile and the
 * login types, activates the panel, lets InitView find the root, the theme and the buttons, and
 * then lets UpdateView fill them. InitView has to come first, since UpdateView reads the style
 * selector and the button list it sets. Results come back through HandleLoginResult, which hides
 * the panel on success and otherwise chooses between a notice, a report to LoginListener and
 * silence. The list of other login types is a child dialog, open while the shade object is active.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;
using ORN.Base.Foundation.UI.Framework;
using ORN.Core.Components.Session;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Account;

/// <summary>
/// The panel for logging in again that a game has placed in its scene, with six buttons for the other ways behind one. Whoever shows it
/// also logs in, as with <see cref="ORNMarloAccountReLoginPanelBehaviour"/>.
/// </summary>
public class ORNAccountReLoginPanelBehaviour : ORNBaseMonoBehaviour
{
    public const string TAG = "ORNAccountReLoginPanelBehaviour";
    public const int MAX_SUPPORT_COUNT = 6;

    private const string Names = ReLoginPanelParts.Names, Shade = ReLoginPanelParts.Selector + "Shade", Dialog = Shade + "/" + ReLoginPanelParts.Selector + "Content";
    /// <summary>
    /// Ends in a dot because InitView appends the button's number, from 1 to MAX_SUPPORT_COUNT.
    /// </summary>
    private const string Buttons = Dialog + "/ScrollView/Viewport/" + ReLoginPanelParts.Selector + "ScrollView/" + Names + "LoginType.";

    private readonly List<Button> selectorButtons = [];
    private ORNAccountManagementGuideline? guideline;
    private List<ORNLoginType>? supportedLoginTypes;
    private ORNUserProfile? userProfile;
    private ORNBehaviourLifeCycleInterface? lifeCycle;
    private string type = "YellowG";
    private LoginButtonStyleSelector? styleSelector;
    private Dictionary<ORNLoginType, ORNButtonStyle>? loginButtonStyles;
    private Transform? root;
    private Action? contactUsAction;
    private ORNAccountManagerGuidelineCompatProxy? guidelineProxy;
    private ORNIAccountTicketService? accountTicketService;
    private PassportRoleLoginFlow? passportRoleLoginFlow;
    private GameObject? shade;

    /// <summary>Asks the player something: the message, and what his yes does.</summary>
    public Action<string, Action>? ShowUnbindAlert { get; set; }
    public Dictionary<ORNLoginType, ORNThirdAccountProfileDelegate>? LoginTypeDictionary { get; set; }
    public ORNAccountUIListener? LoginListener { get; set; }
    public bool ShowReLoginTip { get; set; }
    public bool IsPassportRoleManagerEnabled => passportRoleLoginFlow != null;

    public override bool CanClose() => false;
    /// <summary>
    /// False until InitView has found the shade, so closing before the first Show does nothing.
    /// </summary>
    public override bool HasChildDialog() => shade is { ActiveSelf: true };

    /// <summary>Only the other ways to log in: the panel itself stays.</summary>
    public override void Close() => CloseSelector();
    public override void SetLifeCycle(ORNBehaviourLifeCycleInterface? lifeCycle) => this.lifeCycle = lifeCycle;

    public void SetAccountGuidelineProxy(ORNAccountManagerGuidelineCompatProxy? proxy) => guidelineProxy = proxy;
    public void SetAccountTicketService(ORNIAccountTicketService? service) => accountTicketService = service;
    public void SetCustomLoginButtonStyles(Dictionary<ORNLoginType, ORNButtonStyle>? styles) => loginButtonStyles = styles;
    public void SetContactUsAction(Action? action) => contactUsAction = action;

    /// <summary>
    /// The flow gets Close, which shuts only the list of other ways, and HandleLoginResult, so its
    /// logins end on the same path as the others. Each call replaces the flow made before.
    /// </summary>
    public void SetSelfManagedLoginListener(ORNSelfManagedLoginListener? listener) =>
        passportRoleLoginFlow = ReLoginPanelParts.MakeFlow(listener, Close, HandleLoginResult);

    public void Show(ORNUserProfile? profile, List<ORNLoginType>? loginTypeList)
    {
        guideline = ORNAccountModule.SharedInstance()?.Guideline;
        if (profile == null)
            UniformLogger.Debug(TAG, "userProfile is empty");
        (userProfile, supportedLoginTypes) = (profile, loginTypeList);
        PanelParts.Activate(this);
        InitView();
        UpdateView();
        GetComponent<Animator>()?.SetTrigger("Enter");
    }

    /// <summary>Does nothing.</summary>
    public void HandleLoginButtonClickEvent(ORNLoginType loginType)
    {
    }

    /// <summary>
    /// On success the session must not be null, as it is handed on unchecked. The bannedUserId is
    /// not used here.
    /// </summary>
    public void HandleLoginResult(ORNError error, ORNSession? session, string? bannedUserId)
    {
        UniformLogger.Debug(TAG, $"HandleLoginResult:{error.IsOccurred()}");
        ORNCommonLoadingDialog.HideDialog();
        if (error.IsNone())
        {
            // Hidden before the listener is told, so the panel is already inactive when the game
            // reacts to the login.
            GameObject.SetActive(false);
            AccountPanels.Tell(TAG, "OnLoggedIn", () => LoginListener?.OnLoggedIn(session!, ScenarioOnLogin.ReLogin));
            return;
        }
        UniformLogger.Warn(TAG, $"reLogin failed {error.GetReadableUniqueCode()} {error.GetCode()}");
        // Tested before the general cancel check, because this case shows its own notice and
        // returns without telling LoginListener.
        if (ReLoginPanelParts.IsGameCenterLoginCancelled(error))
        {
            ShowErrorMessage(AccountPanels.GameCenterNotice());
            return;
        }
        // Kept as a local function because the moment of the report differs: a real failure
        // reports when the player presses the notice's button, a cancel with the Google code
        // reports at once without a notice. Other cancellations show nothing and report nothing.
        void Report() => AccountPanels.Tell(TAG, "OnLoginFailed", () => LoginListener?.OnLoginFailed(error, ScenarioOnLogin.ReLogin));
        if (!ReLoginPanelParts.IsCancelled(error))
        {
            var notice = ReLoginPanelParts.FailureNotice(error);
            notice.SetButtonAction(Report);
            ShowErrorMessage(notice);
        }
        else if (error.GetCode() == ORNGoogleAuth.CancelCode)
        {
            Report();
        }
    }

    public void ThirdPartyCheckLogin(ORNLoginType loginType, ORNThirdPartyAccountProfileResult state, ORNThirdPartyAuthorizationProfile? profile)
    {
        if (ReLoginPanelParts.GameCenterNotice(loginType, state) is { } notice)
            ShowErrorMessage(notice);
    }

    /// <summary>
    /// Builds a resource path from the login type and the theme. Facebook under "SlateGrey" gives a
    /// name ending in "icon_facebook_slate_grey"; null or an unlisted type falls back to
    /// "device_light", and a theme other than "SlateGrey" takes the yellow suffix.
    /// </summary>
    public string LoginEnableIcon(ORNLoginType? loginType)
    {
        var kind = loginType == ORNLoginType.GooglePlus ? "google"
            : loginType == ORNLoginType.GooglePGS ? "google_pgs"
            : loginType == ORNLoginType.GameCenter ? "gamecenter"
            : loginType == ORNLoginType.Facebook ? "facebook"
            : loginType == ORNLoginType.ORNAccount ? "orn"
            : loginType == ORNLoginType.Apple ? "apple"
            : "device_light";
        return $"ORNSDK/Images/Account/UIAccountSwitching/account_switching_icon_{kind}{(type == "SlateGrey" ? "_slate_grey" : "_yellow_g")}";
    }

    private void InitView()
    {
        // Paths in Find start from this object. Without it in the scene, they start from the
        // panel's own transform.
        root = GameObject.Find("AccountUIAccountReloginRoot")?.Transform ?? Transform;
        // A null StyleType keeps the theme of the last showing, at first "YellowG".
        type = PanelParts.StyleType ?? type;
        UniformLogger.Debug(TAG, "type:" + type);
        // Made anew at each Show, so custom styles have to be set before Show to count.
        styleSelector = new CorlaLoginButtonStyleSelector(loginButtonStyles, type == "YellowG" ? ORNThemeStyle.YellowG : ORNThemeStyle.SlateGrey);
        shade = Find<Transform>(Shade)?.GameObject;
        shade?.SetActive(false);
        // Buttons that are gone leave the list. The search below runs only when none remain, so
        // repeated showings do not add the same button twice.
        selectorButtons.RemoveAll(button => !button);
        if (selectorButtons.Count > 0)
            return;
        for (var i = 1; i <= MAX_SUPPORT_COUNT; i++)
        {
            // A missing number is skipped and leaves no gap: without button 3, button 4 moves to
            // index 2 and takes the third login type.
            if (Find<Button>(Buttons + i) is { } button)
                selectorButtons.Add(button);
        }
    }

    private void UpdateView()
    {
        (Find<Transform>(Names + "Tip")?.GameObject ?? GameObject.Find(Names + "Tip"))?.SetActive(ShowReLoginTip);
        PanelParts.WriteKey(Find<Text>($"{Names}Tip/{Names}Tip.Txt") ?? Find<Text>($"{Names}Tip/Contents/{Names}Tip.Txt"), "Account_Has_Expired_Tip");
        PanelParts.WriteKey(Find<Text>($"{Names}OtherLoginType/{Names}OtherLoginType.Label"), "Account_Other_Login_Method");
        PanelParts.WriteKey(Find<Text>($"{Dialog}/{Names}Login.Titile"), "Account_Game_Login");
        PanelParts.WriteKey(Find<Text>($"{Names}ContactUs/{Names}ContactUs.Label"), "ContactUs");
        // The action and the ticket service are read at the click, so setting them after Show
        // still works.
        PanelParts.OnClick(Find<Button>(Names + "ContactUs"), () => ReLoginPanelParts.ContactUs(contactUsAction, accountTicketService));
        var last = ReLoginPanelParts.LastLoginType(userProfile);
        PanelParts.Write(Find<Text>(Names + "LastLoginTypeName/Text"), AccountHelper.SignTypeName(last));
        PanelParts.OnClick(Find<Button>(Names + "LastLoginTypeName"), () => HandleLoginButtonClickEvent(last));
        PanelParts.OnClick(Find<Button>(Names + "OtherLoginType"), OpenSelector);
        PanelParts.OnClick(Find<Button>($"{Dialog}/{Names}Panel.Close"), CloseSelector);
        var others = ReLoginPanelParts.OtherLoginTypes(userProfile, supportedLoginTypes);
        // Sign in with Apple needs iOS 13, so older systems do not offer it.
        if (ORNAccountUIImpl.IsBelowiOS13())
            others.RemoveAll(other => other == ORNLoginType.Apple);
        // Pairs buttons with login types by index. With six buttons and four types, indexes 0 to 3
        // are filled and 4 and 5 hidden; with eight types, the last two get no button.
        for (var i = 0; i < selectorButtons.Count; i++)
        {
            var button = selectorButtons[i].GameObject;
            button.SetActive(i < others.Count);
            if (i >= others.Count)
                continue;
            // A copy for each round, because the click handler runs later, when the shared loop
            // counter has moved on.
            var loginType = others[i];
            LoginButtons.PlaceIcon(button);
            LoginButtons.Fill(button, loginType, styleSelector!, () =>
            {
                CloseSelector();
                HandleLoginButtonClickEvent(loginType);
            });
        }
        PanelParts.FitWidths(GameObject);
        lifeCycle?.OnShow();
    }

    private void OpenSelector()
    {
        shade?.SetActive(true);
        Find<Animator>(Dialog)?.SetTrigger("Enter");
    }

    private void CloseSelector()
    {
        // Keeps the Leave trigger from being set on a closed list, and a true answer also means
        // that shade is not null below.
        if (!HasChildDialog())
            return;
        Find<Animator>(Dialog)?.SetTrigger("Leave");
        shade!.SetActive(false);
    }

    /// <param name="path">Names from the root down, joined by "/".</param>
    private T? Find<T>(string path) where T : Component
    {
        // Null before InitView has set the root. A missing path is logged, but an object that
        // lacks the wanted component gives null without a log line.
        var found = root?.Find(path);
        if (found is null)
            UniformLogger.Debug(TAG, "transform not find " + path);
        return found?.GetComponent<T>();
    }
}
