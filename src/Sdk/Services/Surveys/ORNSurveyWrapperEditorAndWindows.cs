using System;
using ORN.Base.Foundation.ORNObject;
using ORN.Base.Foundation.UI;
using ORN.Base.Foundation.UI.Framework;
using ORN.Foundation.Log;
using ORN.Foundation.Wrappers.Helpers;
using ORN.Framework;
using ORN.Modules.ResourceUpload;

namespace ORN.Modules.Survey.Extended;

/// <summary>Shows surveys in the SDK's own window.</summary>
public class ORNSurveyWrapperEditorAndWindows : IORNSurveyWrapper
{
    private const string TAG = "ORNSurveyWrapperEditorAndWindows";

    /// <summary>Of the question before the survey.</summary>
    protected virtual string? Title => "";

    public void Show(bool hasBonus, bool isNeedShowTipDialog, string urlString, string lang, ORNSurveyWrapperDelegate wrappersDelegate)
    {
        if (!isNeedShowTipDialog)
        {
            ShowPage();
            return;
        }
        var prompt = new ORNSimpleErrorDialogProvider
        {
            Title = Title,
            Message = Text(hasBonus ? "SURVEY_OPEN_ALERT_WITH_BONUS_MESSAGE" : "SURVEY_OPEN_ALERT_MESSAGE"),
            RightButtonLabel = Text("SURVEY_OPEN_ALERT_NEXT_TIME"),
            LeftButtonLabel = Text("SURVEY_OPEN_ALERT_OK"),
            HideCloseButton = true,
        };
        prompt.SetButtonAction(ShowPage, () => Tell(ORNSurveyWrapperStatus.NextTime));
        ORNUIFramework.Instance.ErrorDialogUtils?.ShowErrorDialog(prompt);

        void ShowPage()
        {
            var window = ModulesManager.ShareInstance().GetWindowsWebView().GetWindowsWebView();
            RegisterFunctions(window, Tell);
            OpenPage(urlString, window, new WebviewDialogStateListener(() => Tell(ORNSurveyWrapperStatus.Open), () =>
            {
                Tell(ORNSurveyWrapperStatus.Close);
                ResourceUploadManager.SharedInstance.Clean();
            }));
        }

        void Tell(ORNSurveyWrapperStatus status) => wrappersDelegate("", (int)status);
    }

    protected virtual void OpenPage(string address, ORNIWindowsWebViewUI? window, IWebviewDialogStateListener listener) =>
        WebviewDialogHelper.Show(address, window, listener, null, null, null, null, null, 0, 0, true);

    protected static string? Text(string key) => ModulesManager.ShareInstance().GetI18N()?.GetString(key);

    private static void RegisterFunctions(ORNIWindowsWebViewUI? window, Action<ORNSurveyWrapperStatus> tell)
    {
        if (window == null)
        {
            UniformLogger.Debug(TAG, "There is no window for the page");
            return;
        }
        Register("closeWebView", _ => window.Close());
        Register("hideCloseButton", _ => window.SetNavBarCloseButtonVisible(false));
        Register("showCloseButton", _ => window.SetNavBarCloseButtonVisible(true));
        Register("setNavBarVisible", args =>
        {
            if (args.Count > 0)
                window.SetNavBarVisible(args[0].ToObject(true));
        });
        Register("surveyQuit", _ => tell(ORNSurveyWrapperStatus.Quit));
        Register("surveyComplete", _ => tell(ORNSurveyWrapperStatus.Complete));
        Register("ornsdk_selectResource", args => WithText(args, text => ResourceUploadManager.SharedInstance.StartSelector(window, text)));
        Register("ornsdk_selectResource_cancel", args => WithText(args, ResourceUploadManager.SharedInstance.CancelUpload));

        void Register(string name, Action<ORNJArraySafe> call) => window.RegisterFunction(name, args =>
        {
            UniformLogger.Debug(TAG, $"{name} : {LogMask.Body(args)}");
            try
            {
                call(ORNJArraySafe.Parse(args));
            }
            catch (Exception e)
            {
                // A page may send anything.
                UniformLogger.Error(TAG, $"{name} got arguments that can't be used", e);
            }
        });
    }

    private static void WithText(ORNJArraySafe args, Action<string> call)
    {
        if (args.Count > 0 && args.GetString(0) is { Length: > 0 } text)
            call(text);
    }
}
