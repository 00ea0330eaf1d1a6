using System;
using System.Collections.Generic;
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

    /// <summary>Those who want to hear what the player says to the open question.</summary>
    private static readonly List<Action<string>> waiting = [];

    private static ORNSimpleErrorDialogProvider? open;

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
        waiting.Add(answer);
        if (open != null)
            return;
        var code = ORNJObjectSafe.Parse(data).GetValue("requestCode", 0);
        open = Ask(isAllowed =>
        {
            open = null;
            GameActivity.currentActivity.SendPermissions(code, [Notices], [isAllowed ? Granted : Denied]);
        });
    }

    /// <summary>The SDK brings what the system has told the game's activity.</summary>
    public static void TakeResult(string? data)
    {
        if (ORNJObjectSafe.Parse(data).GetValue<JArray>("grantResults", null) is not { Count: > 0 } results)
            return;
        TellAll((int)results[0] == Granted ? "onPermissionGranted"
            : Preferences.GetInt(Refusals) < MostRefusals ? "onPermissionDenied" : "onPermissionDeniedAndNoAsked");
    }

    private static void TellAll(string method)
    {
        Action<string>[] answers = [.. waiting];
        waiting.Clear();
        foreach (var answer in answers)
            answer(method);
    }

    /// <summary>The game's page in the settings has only this one question.</summary>
    public static void OpenSettings() => Ask(_ => { });

    private static ORNSimpleErrorDialogProvider Ask(Action<bool> told)
    {
        var texts = ComponentManager.I18NCmpt();
        var question = new ORNSimpleErrorDialogProvider
        {
            Title = texts.GetString("Permission_Prompt_Title"),
            Message = string.Format(texts.GetString("Permission_Prompt_Message") ?? "{0}", Application.ProductName),
            LeftButtonLabel = texts.GetString("Permission_Prompt_Refuse"),
            RightButtonLabel = texts.GetString("Permission_Prompt_Allow"),
            IsRightStressed = true,
            HideCloseButton = true,
        };
        question.SetButtonAction(() => Decide(false), () => Decide(true));
        question.DismissAction = () => MainThread.Post(() => Forget(question)); // the button's action comes first
        ORNUIFramework.Instance.ErrorDialogUtils?.ShowErrorDialog(question);
        return question;

        void Decide(bool isAllowed)
        {
            Preferences.SetInt(Allowed, isAllowed ? 1 : 0);
            Preferences.SetInt(Refusals, isAllowed ? 0 : Preferences.GetInt(Refusals) + 1);
            Preferences.Save();
            told(isAllowed);
        }
    }

    /// <summary>A question that goes without an answer, as with its scene, isn't allowed for now. It doesn't count as a refusal.</summary>
    private static void Forget(ORNSimpleErrorDialogProvider question)
    {
        if (open != question)
            return;
        open = null;
        TellAll("onPermissionDenied");
    }

    private static string NameIn(string? data) => ORNJObjectSafe.Parse(data).GetValue("permission", "") ?? "";
}
