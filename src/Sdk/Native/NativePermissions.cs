using System;
using Brimhold.Engine;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.ORNObject;
using ORN.Base.Foundation.UI.Framework;
using ORN.Core.Components;

namespace Brimhold.Sdk.Native;

/// <summary>
/// What the player lets the game do, kept as a phone's system does: it asks about notices twice at most, and then leaves it to the settings.
/// Everything else a desktop allows anyway.
/// </summary>
internal static class NativePermissions
{
    private const string Notices = "POST_NOTIFICATIONS", Allowed = "native_notices_allowed", Refusals = "native_notices_refusals";
    private const int MostRefusals = 2, Granted = 0, Denied = -1;

    private static Action<string>? waiting;

    public static bool HasNotices => Preferences.GetInt(Allowed) == 1;

    /// <param name="data">The text of a JSON object that names the permission.</param>
    public static bool Has(string? data) => NameIn(data) != Notices || HasNotices;

    /// <param name="answer">Gets the name of the method by which the SDK hears.</param>
    public static void Request(string? data, Action<string> answer)
    {
        if (Has(data))
        {
            answer("onPermissionGranted");
            return;
        }
        if (Preferences.GetInt(Refusals) >= MostRefusals)
        {
            answer("onGotoPermissionSettingPage");
            return;
        }
        waiting = answer;
        var code = ORNJObjectSafe.Parse(data).GetValue("requestCode", 0);
        Ask(isAllowed => GameActivity.currentActivity.SendPermissions(code, [Notices], [isAllowed ? Granted : Denied]));
    }

    /// <summary>The SDK brings what the system has told the game's activity.</summary>
    public static void TakeResult(string? data)
    {
        if (waiting is not { } answer || ORNJObjectSafe.Parse(data).GetValue<JArray>("grantResults", null) is not { Count: > 0 } results)
            return;
        waiting = null;
        if ((int)results[0] == Granted)
            answer("onPermissionGranted");
        else
            answer(Preferences.GetInt(Refusals) < MostRefusals ? "onPermissionDenied" : "onPermissionDeniedAndNoAsked");
    }

    /// <summary>The game's page in the settings has only this one question.</summary>
    public static void OpenSettings() => Ask(_ => { });

    private static void Ask(Action<bool> told)
    {
        var texts = ComponentManager.I18NCmpt();
        var question = new ORNSimpleErrorDialogProvider
        {
            Title = texts.GetString("Permission_Prompt_Title"),
            Message = string.Format(texts.GetString("Permission_Prompt_Message") ?? "{0}", Application.ProductName),
            LeftButtonLabel = texts.GetString("Permission_Prompt_Refuse"),
            RightButtonLabel = texts.GetString("Permission_Prompt_Allow"),
            HideCloseButton = true,
        };
        question.SetButtonAction(() => Decide(false), () => Decide(true));
        ORNUIFramework.Instance.ErrorDialogUtils?.ShowErrorDialog(question);

        void Decide(bool isAllowed)
        {
            Preferences.SetInt(Allowed, isAllowed ? 1 : 0);
            Preferences.SetInt(Refusals, isAllowed ? 0 : Preferences.GetInt(Refusals) + 1);
            Preferences.Save();
            told(isAllowed);
        }
    }

    private static string NameIn(string? data) => ORNJObjectSafe.Parse(data).GetValue("permission", "") ?? "";
}
