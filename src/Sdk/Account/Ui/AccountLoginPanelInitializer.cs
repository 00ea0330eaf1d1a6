/*
 * Builds the login buttons of a panel out of a single template group and fills each with the text,
 * picture and colours of its way to log in. InitView comes first, since it finds the objects that
 * UpdateView works on; UpdateView may then run again whenever the list changes, as it clears the
 * content before it makes new copies. Clicks leave through the two events. LoginButtons holds the
 * part that needs no state of the panel, so other panels can fill their buttons the same way.
 */
using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using ORN.Base.Foundation.Extensions.Components;
using ORN.Base.Foundation.UI.Framework;
using ORN.Core.Components.Session;
using ORN.Foundation.Log;
using ORN.Foundation.Wrappers.Helpers;

namespace Brimhold.Sdk.Account;

/// <summary>Fills a panel on which players log in: a button for each way to do so, made from the template's only one, and a mark on the last used.</summary>
public class AccountLoginPanelInitializer(ORNBaseBehaviour behaviour)
{
    private const string TAG = "AccountLoginPanelInitializer";
    private const string Root = "AccountLoginPanel.Root", ContactUs = "AccountLoginPanel.ContactUs";
    private const string LoginTypesContent = "AccountLoginPanel.LoginTypesContent", Group = "AccountLoginPanel.Group.Content.1", Template = "LoginType.1";
    /// <summary>
    /// Most caps the whole panel, not a row. Six ways make one group in portrait and two groups of
    /// three in landscape; a seventh is left out.
    /// </summary>
    private const int Most = 6, MostInARowOfLandscape = 3;

    private GameObject? rootObject;
    private Button? ContactUsButton;
    private GameObject? LoginTypesContentObject;

    /// <summary>The template, which is never shown.</summary>
    private GameObject? LoginTypesGroup1Object;

    public event Action? ContactUsClicked;

    public event Action<ORNLoginType>? LoginButtonClicked;

    /// <summary>
    /// InitView overwrites this only for the style "YellowG"; with another style, a value set
    /// before stays.
    /// </summary>
    public ORNThemeStyle ThemeStyle { get; set; } = ORNThemeStyle.SlateGrey;

    public void InitView()
    {
        var panel = behaviour.GameObject;
        var style = PanelParts.StyleType;
        if (style == "YellowG")
            ThemeStyle = ORNThemeStyle.YellowG;
        UniformLogger.Debug(TAG, "InitViews type:" + style);
        // A panel without a Root below it serves as its own root.
        rootObject = panel.FindBelow(Root) ?? panel;
        rootObject.SetActive(true);
        // Searched for only while there is none, so InitView can run again and keep what it found.
        ContactUsButton = ContactUsButton ? ContactUsButton : rootObject.FindBelow(ContactUs)?.GetComponent<Button>();
        LoginTypesContentObject = LoginTypesContentObject ? LoginTypesContentObject : rootObject.FindBelow(LoginTypesContent);
        // A panel that is its own root was switched on above already, and it goes without the
        // entrance animation.
        if (rootObject == panel)
            return;
        UniformLogger.Debug(TAG, "StartShowAnimation");
        panel.SetActive(true);
        panel.GetComponent<Animator>()?.SetTrigger("Enter");
    }

    public void UpdateView(ORNLoginType lastLoginType, List<ORNLoginType>? supportedLoginTypes, LoginButtonStyleSelector style)
    {
        UniformLogger.Debug(TAG, "UpdateView");
        // The event is read at the click, so handlers added after UpdateView are heard too.
        PanelParts.OnClick(ContactUsButton, () => ContactUsClicked?.Invoke());
        // Has to come before the copying, because CleanContent finds the template and switches it
        // off.
        if (!LoginTypesContentObject || !CleanContent(LoginTypesContentObject.Transform))
        {
            UniformLogger.Error(TAG, $"The panel has no {LoginTypesContent} with a {Group}");
            return;
        }
        // Read once per call, so after the screen is turned the groups keep their size until the
        // next UpdateView.
        var inGroup = ApplicationHelper.IsPortrait() ? Most : MostInARowOfLandscape;
        Transform? group = null;
        var count = 0;
        // A null list gives no buttons, and those of the last call are cleared by then.
        foreach (var loginType in supportedLoginTypes?.Take(Most) ?? [])
        {
            // The count is tested before it rises: in landscape, five ways start groups at 0 and
            // 3, which then hold three and two buttons.
            if (count++ % inGroup == 0)
            {
                group = EngineObject.Copy(LoginTypesGroup1Object!, LoginTypesContentObject.Transform).Transform;
                group.GameObject.SetActive(true);
            }
            // Child 0 is the hidden template button that came along with the group's copy,
            // CleanContent having removed its neighbours. It stays hidden, and the visible buttons
            // are copies of it.
            var button = EngineObject.Copy(group!.GetChild(0).GameObject, group);
            LoginButtons.PlaceIcon(button);
            button.SetActive(true);
            Fill(button, loginType, loginType == lastLoginType, style);
        }
    }

    /// <summary>Leaves only the template.</summary>
    private bool CleanContent(Transform content)
    {
        foreach (var child in PanelParts.ChildrenOf(content))
        {
            // Groups from an earlier UpdateView are told from the template by name alone, so a
            // copy must not bear the name in Group.
            if (child.Name != Group)
            {
                EngineObject.DestroyNow(child);
                continue;
            }
            foreach (var button in PanelParts.ChildrenOf(child.Transform).Where(button => button.Name != Template))
                EngineObject.DestroyNow(button);
            child.FindBelow(Template)?.SetActive(false);
            child.SetActive(false);
            LoginTypesGroup1Object = child;
        }
        // False if no child named Group was found, in this call or an earlier one.
        return LoginTypesGroup1Object;
    }

    private void Fill(GameObject button, ORNLoginType loginType, bool isLast, LoginButtonStyleSelector style)
    {
        LoginButtons.Fill(button, loginType, style, () => LoginButtonClicked?.Invoke(loginType));
        // Templates come in two forms: a container that holds the whole mark, or a bare "LastUsed"
        // with a separate "LastUsedAllows", which then has to be switched as well.
        GameObject? container = button.FindBelow("LastUsed.Container"), mark = container ?? button.FindBelow("LastUsed");
        mark?.SetActive(isLast);
        if (container == null)
            button.FindBelow("LastUsedAllows")?.SetActive(isLast);
        if (isLast)
            PanelParts.WriteKey(mark?.GetComponentsInChildren<Text>(true).FirstOrDefault(), "Account_Last_Used");
    }
}

/// <summary>What the buttons of all panels have in common on which one chooses a way to log in.</summary>
internal static class LoginButtons
{
    /// <summary>The icon stands where one begins to read.</summary>
    public static void PlaceIcon(GameObject button)
    {
        if (button.Transform.Find("Contents/Image") is { } icon)
            RightToLeft.PlaceLast(icon, RightToLeft.IsOn);
    }

    /// <summary>
    /// Parts that the template lacks are skipped, so one method serves differing layouts. isEnabled
    /// changes the text colour, the background and whether the button can be clicked, but not the
    /// icon.
    /// </summary>
    public static void Fill(GameObject button, ORNLoginType loginType, LoginButtonStyleSelector style, Action clicked, bool isEnabled = true)
    {
        if (Find<Text>(button, "Text") is { } label)
        {
            PanelParts.Write(label, AccountHelper.SignTypeName(loginType));
            label.Color = isEnabled ? style.TextColor(loginType) : style.TextColorDisable(loginType);
        }
        if (Find<Image>(button, "Image") is { } icon)
            Show(icon, style.TypeIcon(loginType));
        if (button.GetComponent<Image>() is { } background)
        {
            background.Type = ImageType.Sliced;
            // A way without a look of its own keeps the template's: white text would be lost on nothing.
            background.Sprite = (isEnabled ? style.BackGroundEnable(loginType) : style.BackGroundUnenable(loginType)) ?? background.Sprite;
        }
        var clickable = button.GetComponent<Button>();
        clickable?.Interactable = isEnabled;
        PanelParts.OnClick(clickable, clicked);
    }

    /// <summary>Without a picture there would be a white square.</summary>
    public static void Show(Image icon, Sprite? sprite)
    {
        icon.Sprite = sprite;
        // Set both ways, so an icon hidden before comes back when it gets a picture.
        icon.enabled = sprite;
    }

    /// <summary>
    /// Looks right below the button first, then in Contents. An object found directly ends the
    /// search even if it has no T, and the result is then null.
    /// </summary>
    private static T? Find<T>(GameObject button, string name) where T : Component =>
        (button.Transform.Find(name) ?? button.Transform.Find("Contents/" + name))?.GetComponent<T>();
}
