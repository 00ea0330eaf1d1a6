/*
 * Fills the closing row of the account list, with a caption and a block from which the player can
 * apply to have the account closed. Render finds the parts by name each time, shows or hides them
 * by the status, writes their texts and passes a click on to onClosingAccountClickDelegate. Parts
 * that are missing are passed over.
 */
using System;
using Brimhold.Engine;
using ORN.Base.Foundation.Extensions.Components;
using ORN.Base.Foundation.UI.Framework;
using ORN.Base.Foundation.UIHelper;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Account;

/// <summary>What the last row of the account's list shows.</summary>
public enum LoginPanelUIStatus
{
    AllHide = 0,
    ClosingAccount = 1,
    /// <summary>
    /// Equal to ClosingAccount, so Render treats the two alike and shows both caption and closing
    /// block.
    /// </summary>
    AllShow = 1,
}

/// <summary>The last row: from here a player can have his account closed.</summary>
public class LoginedDeviceItemBehaviour : Behaviour
{
    private const string Names = "AccountManager.Bind.Item.", Texts = "Account_Bind_Item_Logined_Device_";

    public Action? onClosingAccountClickDelegate;

    public void Render(LoginPanelUIStatus type)
    {
        UniformLogger.Debug("LoginedDeviceItemBehaviour", $"type {type}");
        GameObject? caption = GameObject.FindBelow(Names + "Devices.Label.Content"), closing = GameObject.FindBelow(Names + "Account.Closing");
        caption?.SetActive(type != LoginPanelUIStatus.AllHide);
        // Tests a bit: AllHide gives 0 & 1 = 0 and hides the block, while the value 1 shows it.
        closing?.SetActive((type & LoginPanelUIStatus.ClosingAccount) != 0);
        Write(caption, "Devices.Label", "Other");
        var closingLabel = Write(closing, "Account.Closing.Label", "Closing");
        var apply = closing?.FindBelow(Names + "ApplyAction");
        Write(apply, "ApplyAction.Text", "Closing_Apply");
        // The delegate is read at the click, so it can be set after Render.
        PanelParts.OnClick(apply?.GetComponent<Button>(), () => onClosingAccountClickDelegate?.Invoke());
        if (closing?.GetComponent<VerticalGroup>() is { } column)
            column.ChildAlignment = RightToLeft.IsOn ? TextAnchor.MiddleRight : TextAnchor.MiddleLeft;
        else
            RightToLeft.PlaceLast(closingLabel?.Transform, RightToLeft.IsOn);
    }

    /// <summary>
    /// Gives the label back so that Render can place it for the reading direction; the result is
    /// null when there is no label to write to.
    /// </summary>
    private static Text? Write(GameObject? block, string name, string key)
    {
        var label = GameObjectComponentHelper.AddComponent<Text>(block?.FindBelow(Names + name));
        if (label)
            label.text = ORNAccountUIImpl.GetString(Texts + key);
        return label;
    }
}
