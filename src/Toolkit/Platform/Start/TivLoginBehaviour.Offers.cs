using System.Globalization;
using Brimhold.Engine;
using Brimhold.Sdk.Account;
using ORN.Core.Components.Session;
using ORN.Core.Error;
using Quarn.Runtime;

namespace Plateform;

// For panels and scripts that bring their own way through accounts and shop. The game itself uses none of it.
public partial class TivLoginBehaviour
{
    public static string GetPcidKey(int pcid) => string.Create(CultureInfo.InvariantCulture, $"TivPcidKey{pcid}");

    public static void ShowConfirmDialog(string message) =>
        ViewUtil.ShowDialog(new ViewUtil.DialogConfig { contentText = message, showCancelBtn = false }, "DialogPanel");

    /// <summary>Shows nothing.</summary>
    public static void ShowRealnameModeTips(string message)
    {
    }

    /// <summary>The player may play. He is let in elsewhere.</summary>
    public void EnterGame() => Log.Info("--ORN初始化流程->进入游戏");

    /// <summary>The game starts anew for whoever has logged in.</summary>
    [HiddenFromScripts]
    public void OnAccountSwitchingSuccess(ORNSession session) => Run(static () => TivGlobalMonoBehaviour.ShareInstance()?.ReloadGameScene());

    [HiddenFromScripts]
    public void OnAccountSwitchingFailed(ORNError error) => ViewUtil.ShowORNException(error);

    [HiddenFromScripts]
    public void OnLoadUserProfileSuccess(ORNUserProfile profile)
    {
    }

    [HiddenFromScripts]
    public void OnLoadUserProfileFailed(ORNError error) => ViewUtil.ShowORNException(error);
}
