using Brimhold.Engine;
using ORN.Base.Foundation.UI;
using ORN.Foundation.Wrappers.Helpers;
using ORN.Modules.Survey.Extended;

namespace Brimhold.Sdk.Native;

/// <summary>The phone's dialog for surveys: here the SDK's own dialog and window take its place.</summary>
[JavaName("com.orn.sdk.survey.view.DialogRouterFragment")]
public static class NativeSurveyDialog
{
    /// <param name="listener">Hears <c>onResult</c> of each step, in their order.</param>
    public static void showDialog(string address, string language, bool hasBonus, bool skipsPrompt, JavaProxy listener) =>
        MainThread.Post(() => new Survey().Show(hasBonus, !skipsPrompt, address, language, (_, status) => listener.Invoke("onResult", [status])));

    private sealed class Survey : ORNSurveyWrapperEditorAndWindows
    {
        protected override string? Title => Text("Common_TIp_Lable");

        protected override void OpenPage(string address, ORNIWindowsWebViewUI? window, IWebviewDialogStateListener listener)
        {
            if (window == null)
                listener.OnClose(); // there is nothing to draw on yet
            else
                new WebviewDialogHelperWindows().Show(address, window, listener, true);
        }
    }
}
