/*
 * Shows one login type as a row: its icon and name, and either a button to bind it or a text on
 * how it is bound. Render is the way in: it stores the values, has Bind find the row's parts by
 * name and Fill write to them, then makes the row visible. A part that isn't found is skipped, so
 * a template may leave some out. Clicks go out through onBindClickDelegate, which Render doesn't
 * set.
 */
using Brimhold.Engine;
using ORN.Base.Foundation.Extensions.Components;
using ORN.Base.Foundation.UI.Framework;
using ORN.Core.Components.Session;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Account;

public delegate void OnBindClickDelegate(ORNLoginType loginType);

/// <returns>null when there is none to show</returns>
public delegate Sprite? GetLoginTypeIconDelegate();

/// <summary>A way to log in, and whether the player's account can be reached by it.</summary>
public class BindItemBehaviour : Behaviour
{
    private const string TAG = "BindItemBehaviour", Names = "AccountManager.Bind.Item.";

    // A template may name its parts itself.
    [Stored] private GameObject? accountTypeContainer;
    [Stored] private Image? accountTypeIcon;
    [Stored] private Text? accountType;
    [Stored] private GameObject? bindViewBackground;
    [Stored] private Text? bindView;
    [Stored] private Button? bindAction;
    [Stored] private Text? bindActionText;

    public ORNLoginType loginType = ORNLoginType.None;
    public bool isBind, isCurrentDevice;
    public string nickName = "";
    /// <summary>
    /// Looked up at the moment of the click, so the owner may set it before or after Render.
    /// </summary>
    public OnBindClickDelegate? onBindClickDelegate;
    public GetLoginTypeIconDelegate? getIconDelegate;

    /// <param name="isCurrentDevice">Of a guest account: whether it is this device's.</param>
    /// <param name="nickName">Empty when the account has none there.</param>
    public void Render(ORNLoginType loginType, bool isBind, bool isCurrentDevice, string nickName, GetLoginTypeIconDelegate? getIconDelegate)
    {
        UniformLogger.Debug(TAG, $"Render {loginType.Name} isBind {isBind}");
        (this.loginType, this.isBind, this.isCurrentDevice, this.getIconDelegate) = (loginType, isBind, isCurrentDevice, getIconDelegate);
        // Fill shows this for a bound account other than a guest's, so an empty name is replaced
        // by a general text that it is bound.
        this.nickName = nickName.Length > 0 ? nickName : Text("Account_Has_Bind");
        // Has to come before Fill, which writes only to the parts found by then.
        Bind();
        Fill();
        GameObject.SetActive(true);
        UniformLogger.Debug(TAG, "Render DONE");
    }

    private void Bind()
    {
        accountTypeContainer = GameObject.BindChildGameObject(accountTypeContainer, Names + "AccountTypeContainter");
        accountTypeIcon = GameObject.BindChildComponent(accountTypeIcon, Names + "AccountTypeIcon");
        accountType = GameObject.BindChildComponent(accountType, Names + "AccountType");
        // A background the template has set is kept; the search by name is only for a missing one.
        bindViewBackground = bindViewBackground ? bindViewBackground : GameObject.FindBelow(Names + "BindView.bg");
        bindView = GameObject.BindChildComponent(bindView, Names + "BindView");
        bindAction = GameObject.BindChildComponent(bindAction, Names + "BindAction");
        bindActionText = GameObject.BindChildComponent(bindActionText, Names + "BindAction.Text");
        if (accountTypeContainer?.Transform.Parent?.GetComponent<VerticalGroup>() is { } column)
            column.ChildAlignment = RightToLeft.IsOn ? TextAnchor.MiddleRight : TextAnchor.MiddleLeft;
        else
            RightToLeft.PlaceLast(accountTypeContainer?.Transform, RightToLeft.IsOn);
        // Called with the current direction either way, so the icon's place is settled anew at
        // each Render.
        RightToLeft.PlaceLast(accountTypeIcon?.Transform, RightToLeft.IsOn);
    }

    private void Fill()
    {
        Write(accountType, AccountHelper.BindLabel(loginType));
        if (accountTypeIcon)
        {
            // Asked for once per Render. Without a delegate or a sprite, the icon's object is
            // hidden rather than left showing an empty image.
            var icon = getIconDelegate?.Invoke();
            accountTypeIcon.Type = ImageType.Simple;
            accountTypeIcon.Sprite = icon;
            accountTypeIcon.GameObject.SetActive(icon);
        }
        var isGuest = loginType == ORNLoginType.Guest;
        // The button and the state text exclude each other. A guest account can't be bound from
        // here, so an unbound guest row gets no button and shows the Account_Bind_None text. If
        // there is no background object, the label's own object is switched instead.
        var canBind = !isBind && !isGuest;
        (bindViewBackground ? bindViewBackground : bindView?.GameObject)?.SetActive(!canBind);
        // Three outcomes: not bound, bound with a nickname, or a guest account, where the text
        // depends on whether it is this device's.
        Write(bindView, !isBind ? Text("Account_Bind_None")
            : !isGuest ? nickName
            : Text(isCurrentDevice ? "Account_Has_Bind_Current_Device" : "Account_Has_Bind_Other_Device"));
        Write(bindActionText, Text("Account_Bind"));
        bindAction?.GameObject.SetActive(canBind);
        // loginType is the field, read at the click, so the type sent is the one rendered last.
        PanelParts.OnClick(bindAction, () => onBindClickDelegate?.Invoke(loginType));
    }

    private static string Text(string key) => ORNAccountUIImpl.GetString(key);

    private static void Write(Text? label, string text)
    {
        if (label)
            label.text = text;
    }
}
