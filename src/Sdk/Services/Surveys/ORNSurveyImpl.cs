using System;
using System.Linq;
using ORN.Core.Components;
using ORN.Core.Components.Module;
using ORN.Core.Components.Service;
using ORN.Foundation.Log;
using ORN.Framework;

namespace ORN.Modules.Survey.Extended;

/// <summary>One showing of one survey.</summary>
public class ORNSurveyImpl(ORNSurveyFactory surveyFactory) : AbstractModuleBase, ORNSurvey
{
    private const string TAG = "ORNSurvey";

    private ORNSurveyProvider? surveyProvider;
    private ORNSurveyResultDelegate? surveyResultDelegate;
    private bool isComplete;

    public override void Destroy()
    {
    }

    public virtual void Show(string surveyKey, bool hasBonus, bool isNeedShowTipDialog, ORNSurveyResultDelegate? resultDelegate)
    {
        if (surveyProvider != null)
        {
            Open(surveyProvider, surveyKey, hasBonus, isNeedShowTipDialog, resultDelegate);
            return;
        }
        ComponentManager.SessionCmpt().RequestSSOTokenForWeb("ORNSDK_SURVEY", (_, token) =>
        {
            if (string.IsNullOrEmpty(token))
            {
                resultDelegate?.Invoke(ORNSurveyResult.Error);
                UniformLogger.Error(TAG, "Get SSOToken Failed");
                return;
            }
            var provider = new ORNSurveyProviderImpl(token);
            SetProvider(provider);
            Open(provider, surveyKey, hasBonus, isNeedShowTipDialog, resultDelegate);
        });
    }

    public virtual void SetProvider(ORNSurveyProvider provider)
    {
        UniformLogger.Info(TAG, provider.SurveyUrl);
        surveyProvider = provider;
    }

    private void Open(ORNSurveyProvider provider, string surveyKey, bool hasBonus, bool isNeedShowTipDialog, ORNSurveyResultDelegate? resultDelegate)
    {
        surveyResultDelegate = resultDelegate;
        var language = ModulesManager.ShareInstance().GetI18N()?.CurrentLanguageRegionCode();
        UniformLogger.Info(TAG, $"surveyKey : {surveyKey} - lang : {language}");
        var address = GenerateSurveyUrl(provider, surveyKey, language, hasBonus);
        UniformLogger.Info(TAG, LogMask.Address(address));
        surveyFactory.Show(hasBonus, isNeedShowTipDialog, address, language ?? "", (_, status) =>
            ComponentManager.EngineCmpt().TaskManager.AddRunnable(() => SurveyResultHandle(provider, status, surveyKey)));
        SendAppEvent(provider, "start", surveyKey);
    }

    private static string GenerateSurveyUrl(ORNSurveyProvider provider, string surveyKey, string? language, bool hasBonus)
    {
        (string Name, string? Value)[] query =
        [
            ("key", surveyKey), ("lang", language), ("bonus", hasBonus ? "1" : "0"), ("sso_token", provider.SSOToken), ("game_id", provider.Project),
            ("device_id", provider.DeviceCode), ("server_id", provider.ServerID), ("char_id", provider.CharID), ("name", provider.UserName),
        ];
        return $"{provider.SurveyUrl}?{string.Join('&', query.Select(one => $"{one.Name}={Uri.EscapeDataString(one.Value ?? "")}"))}";
    }

    private static void SendAppEvent(ORNSurveyProvider provider, string eventName, string surveyKey) =>
        ComponentManager.ServiceCmpt().CreateServiceBuilder(ServiceModuleType.Survey).SetPath(provider.EventPath).SetMethod("POST").SetBody(new()
        {
            ["source_type"] = provider.SourceType,
            ["account"] = provider.UserId,
            ["project"] = provider.Project,
            ["key"] = surveyKey,
            ["name"] = eventName,
            ["detail"] = eventName,
        }).Build().Request(response => UniformLogger.Debug(TAG, response.IsSuccess() ? "Survey send success" : "ORNSurvey send failed"));

    private void SurveyResultHandle(ORNSurveyProvider provider, int status, string surveyKey)
    {
        UniformLogger.Debug(TAG, $"ORNSurvey callback status : {status}");
        switch ((ORNSurveyWrapperStatus)status)
        {
            case ORNSurveyWrapperStatus.NextTime:
                SendAppEvent(provider, "nextTime", surveyKey);
                surveyResultDelegate?.Invoke(ORNSurveyResult.NextTime);
                break;
            case ORNSurveyWrapperStatus.Open:
                SendAppEvent(provider, "open", surveyKey);
                break;
            case ORNSurveyWrapperStatus.Quit:
                SendAppEvent(provider, "quit", surveyKey);
                surveyResultDelegate?.Invoke(ORNSurveyResult.Quit);
                break;
            case ORNSurveyWrapperStatus.Complete:
                SendAppEvent(provider, "complete", surveyKey);
                isComplete = true;
                break;
            case ORNSurveyWrapperStatus.Close:
                SendAppEvent(provider, "close", surveyKey);
                surveyResultDelegate?.Invoke(isComplete ? ORNSurveyResult.Complete : ORNSurveyResult.Quit);
                break;
        }
    }
}
