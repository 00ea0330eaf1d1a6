using ORN.Core.Components.Module;
using ORN.Core.Error;
using ORN.Modules.Survey;
using ORN.Modules.URLBundle;

namespace ORN.Modules.Survey
{
    public enum ORNSurveyResult
    {
        Complete = 0,
        NextTime = 1,
        Quit = 2,
        Error = 3,
    }

    public delegate void ORNSurveyResultDelegate(ORNSurveyResult result);

    public interface ORNSurvey
    {
        void Show(string surveyKey, bool hasBonus, bool isNeedShowTipDialog, ORNSurveyResultDelegate? resultDelegate);
    }
}

namespace ORN.Modules.Survey.Extended
{
    public class ORNSurveyFactory;

    /// <summary>There are no surveys yet, which callers hear at once.</summary>
    public class ORNSurveyImpl(ORNSurveyFactory surveyFactory) : Brimhold.Sdk.Services.FutureModule, ORNSurvey
    {
        internal ORNSurveyFactory SurveyFactory { get; } = surveyFactory;

        public void Show(string surveyKey, bool hasBonus, bool isNeedShowTipDialog, ORNSurveyResultDelegate? resultDelegate) =>
            resultDelegate?.Invoke(ORNSurveyResult.Error);
    }
}

namespace ORN.Modules.URLBundle
{
    public interface ORNURLBundle
    {
        void ForumURL(ORNURLBundleResultDelegate? resultDelegate);
        void PaymentLivechatURL(ORNURLBundleResultDelegate? resultDelegate);
    }

    public delegate void ORNURLBundleResultDelegate(ORNError error, string url);
}

namespace ORN.Modules.URLBundle.Extended
{
    /// <summary>There are no pages yet, which callers hear at once.</summary>
    public class ORNURLBundleImpl : Brimhold.Sdk.Services.FutureModule, ORNURLBundle
    {
        public void ForumURL(ORNURLBundleResultDelegate? resultDelegate) => resultDelegate?.Invoke(ORNError.Error("no_pages"), "");
        public void PaymentLivechatURL(ORNURLBundleResultDelegate? resultDelegate) => resultDelegate?.Invoke(ORNError.Error("no_pages"), "");
    }
}

namespace Brimhold.Sdk.Services
{
    /// <summary>A feature that has its place in the registry, and nothing else yet.</summary>
    public abstract class FutureModule : AbstractModuleBase
    {
        public override void Destroy()
        {
        }
    }

    public interface ORNTranslator;

    public class ORNTranslatorImpl : FutureModule, ORNTranslator;

    public interface ORNStorage;

    public class ORNStorageImpl : FutureModule, ORNStorage;

    public class ORNRiskManagementImpl : FutureModule;

    public interface ORNGameActivities
    {
        ORNGameActivitiesCDKeyController GetCDKeyController();
    }

    public interface ORNGameActivitiesCDKeyController
    {
        void Redeem(string code, ORNOnCDKeyRedeemCallback? callback);
    }

    public class ORNRedeemedResult
    {
        public string Message { get; set; } = "";
    }

    public interface ORNOnCDKeyRedeemCallback
    {
        void OnRedeemed(ORNRedeemedResult result);
        void OnFailure(ORNError error);
    }

    /// <summary>Nobody takes gift codes yet, which callers hear at once.</summary>
    public class ORNGameActivitiesImpl : FutureModule, ORNGameActivities, ORNGameActivitiesCDKeyController
    {
        public ORNGameActivitiesCDKeyController GetCDKeyController() => this;

        public void Redeem(string code, ORNOnCDKeyRedeemCallback? callback) => callback?.OnFailure(ORNError.Error("no_codes"));
    }
}
