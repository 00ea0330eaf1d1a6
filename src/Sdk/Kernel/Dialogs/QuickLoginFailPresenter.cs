using System;
using ORN.Base.Foundation.UI.Framework;
using ORN.Core.Components;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace ORN.Framework.Internal;

/// <summary>Tells the player that the login has failed, and lets him leave or try again. Nothing else gets rid of the message.</summary>
public class QuickLoginFailPresenter(ORNError error)
{
    // Whoever has these codes has heard of it already.
    private const string KnownFirst = "110101", KnownSecond = "110102", KnownThird = "110103";

    private Action? _exitAction, _reloadAction;

    public void SetExitAction(Action? action) => _exitAction = action;

    public void SetRetryAction(Action? action) => _reloadAction = action;

    public void Show()
    {
        UniformLogger.Debug("AutoLoginFailPresenter", "AutoLoginFailPresenter.Show:" + error.GetCode());
        if (error.GetCode() is KnownFirst or KnownSecond or KnownThird)
            return;
        var texts = ComponentManager.I18NCmpt();
        var dialog = new ORNSimpleErrorDialogProvider
        {
            Title = texts.GetString("Common_TIp_Lable"),
            LeftButtonLabel = texts.GetString("Account_Exit_Game"),
            RightButtonLabel = texts.GetString("Account_Reload_Game"),
            IsRightStressed = true,
            HideCloseButton = true,
        };
        dialog.SetMessage(texts.GetString("Account_Auto_Login_Fail"), error.GetReadableUniqueCode());
        // Two buttons, even if one of them only closes the message.
        dialog.SetButtonAction(_exitAction ?? (() => { }), _reloadAction ?? (() => { }));
        ORNUIFramework.Instance.ErrorDialogUtils?.ShowErrorDialog(dialog);
    }
}
