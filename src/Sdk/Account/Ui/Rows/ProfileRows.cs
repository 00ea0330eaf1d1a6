/*
 * Turns templates into live rows of the account's list: each Add method copies the template under
 * the list, puts the row's behaviour on the copy, renders it and ties its click to the presenter.
 * Nothing is held between calls, so a second call adds a second row and removes no old one.
 * IconPath stands apart from them: it maps a login type to its icon, and gives null also when
 * there is no provider.
 */
using Brimhold.Engine;
using Brimhold.Sdk.Panels;
using ORN.Base.Foundation.UIHelper;
using ORN.Core.Components.Session;

namespace Brimhold.Sdk.Account;

/// <summary>Makes the rows of the account's list from their templates.</summary>
internal static class ProfileRows
{
    public static BindItemBehaviour AddBindRow(
        GameObject template, Transform list, AccountInfo info, ORNLoginType loginType, GetLoginTypeIconDelegate getIcon, ProfileManagerUIPresenter? presenter)
    {
        var item = GameObjectComponentHelper.AddComponent<BindItemBehaviour>(EngineObject.Copy(template, list))!;
        item.Render(loginType, info.isBind(loginType), info.IsGuestBindCurrentDevice(), info.GetBindNickName(loginType), getIcon);
        // With a null presenter the row is still shown, and a click on it does nothing.
        item.onBindClickDelegate = type => presenter?.OnBindClick(type);
        return item;
    }

    public static LoginedDeviceItemBehaviour AddDevicesRow(GameObject template, Transform list, bool isShowClosingAccount, ProfileManagerUIPresenter? presenter)
    {
        var item = GameObjectComponentHelper.AddComponent<LoginedDeviceItemBehaviour>(EngineObject.Copy(template, list))!;
        item.onClosingAccountClickDelegate = () => presenter?.OnClosingAccountClick();
        // The row is added either way; false only picks the status AllHide.
        item.Render(isShowClosingAccount ? LoginPanelUIStatus.ClosingAccount : LoginPanelUIStatus.AllHide);
        // Done after Render, so a copy that starts switched off appears with its status already
        // set.
        item.GameObject.SetActive(true);
        return item;
    }

    /// <returns>null for those without a sign of their own</returns>
    public static string? IconPath(IBindingTypeIconProvider? icons, ORNLoginType type) =>
        type == ORNLoginType.Guest ? icons?.Device()
        : type == ORNLoginType.GooglePlus ? icons?.Google()
        : type == ORNLoginType.GooglePGS ? icons?.GooglePGS()
        : type == ORNLoginType.GameCenter ? icons?.GameCenter()
        : type == ORNLoginType.Facebook ? icons?.Facebook()
        : type == ORNLoginType.Wechat ? icons?.WeChat()
        : type == ORNLoginType.VK ? icons?.VK()
        : type == ORNLoginType.ORNAccount ? icons?.OrnAccount()
        : type == ORNLoginType.Apple ? icons?.Apple()
        : type == ORNLoginType.Huawei ? icons?.HuaWei()
        : type == ORNLoginType.Steam ? icons?.Steam()
        : null;
}
