using Brimhold.Engine;
using ORN.Base.Foundation.Platform;
using ORN.Foundation.Log;

namespace ORN.Modules.Survey.Extended;

/// <summary>A player's steps, by the numbers that the platforms use for them.</summary>
public enum ORNSurveyWrapperStatus
{
    /// <summary>He doesn't want to now.</summary>
    NextTime = 0,
    Open = 1,
    Quit = 2,
    Complete = 3,

    /// <summary>The page is gone, however the player has left it.</summary>
    Close = 4,
}

/// <param name="status">An <see cref="ORNSurveyWrapperStatus"/>.</param>
public delegate void ORNSurveyWrapperDelegate(string target, int status);

/// <summary>Asks the player and shows him the page in the way of the platform.</summary>
public interface IORNSurveyWrapper
{
    void Show(bool hasBonus, bool isNeedShowTipDialog, string urlString, string lang, ORNSurveyWrapperDelegate wrappersDelegate);
}

/// <inheritdoc cref="IORNSurveyWrapper"/>
public class ORNSurveyFactory
{
    private readonly IORNSurveyWrapper? surveyWrapper = ORNPlatformActivator.SelectInstance<IORNSurveyWrapper>(
        new ORNSurveyWrapperAndroid(), new ORNSurveyWrapper(), new ORNSurveyWrapperEditorAndWindows(), new ORNSurveyWrapperEditorAndWindows(), new ORNSurveyWrapper());

    public void Show(bool hasBonus, bool isNeedShowTipDialog, string urlString, string lang, ORNSurveyWrapperDelegate wrapperDelegate) =>
        surveyWrapper?.Show(hasBonus, isNeedShowTipDialog, urlString, lang, wrapperDelegate);
}

/// <summary>For platforms without surveys.</summary>
public class ORNSurveyWrapper : IORNSurveyWrapper
{
    public void Show(bool hasBonus, bool isNeedShowTipDialog, string urlString, string lang, ORNSurveyWrapperDelegate wrappersDelegate) =>
        UniformLogger.Warn("ORNSurveyWrapper", "此功能无法在该平台中使用,请在真机上测试!");
}

public class ORNSurveyWrapperAndroid : IORNSurveyWrapper
{
    public void Show(bool hasBonus, bool isNeedShowTipDialog, string urlString, string lang, ORNSurveyWrapperDelegate wrappersDelegate)
    {
        using var dialog = new JavaClass("com.orn.sdk.survey.view.DialogRouterFragment");
        dialog.CallStatic("showDialog", urlString, lang, hasBonus, !isNeedShowTipDialog, new OnActionListener(wrappersDelegate));
    }

    private sealed class OnActionListener(ORNSurveyWrapperDelegate wrappersDelegate) : JavaProxy("com.orn.sdk.survey.listener.OnActionListener")
    {
        public void onResult(int status)
        {
            UniformLogger.Info("ORNSurveyWrapperAndroid", $"onResult callback:{status}");
            wrappersDelegate("", status);
        }
    }
}
