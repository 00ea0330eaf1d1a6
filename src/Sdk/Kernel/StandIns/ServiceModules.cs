using Brimhold.Sdk.Agreement;
using ORN.Core.Components.Module;
using ORN.Core.Error;
using ORN.Modules.Survey;
using ORN.Modules.URLBundle;

namespace ORN.Modules.Survey
{
    public interface ORNSurvey;
}

namespace ORN.Modules.Survey.Extended
{
    public class ORNSurveyFactory;

    public class ORNSurveyImpl(ORNSurveyFactory surveyFactory) : Brimhold.Sdk.Services.FutureModule, ORNSurvey
    {
        internal ORNSurveyFactory SurveyFactory { get; } = surveyFactory;
    }
}

namespace ORN.Modules.URLBundle
{
    public interface ORNURLBundle;
}

namespace ORN.Modules.URLBundle.Extended
{
    public class ORNURLBundleImpl : Brimhold.Sdk.Services.FutureModule, ORNURLBundle;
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

    /// <summary>Nobody knows the players' real names yet.</summary>
    public class ORNRealNameVerification : FutureModule
    {
        public ORNRealNameVerificationState GetRealNameVerificationState() => ORNRealNameVerificationState.Unknown;

        public void RequestState(ORNRealNameVerificationListener? listener) => listener?.OnFailed(ORNError.Error("no_verification"), null);
    }

    public interface ORNGameActivities;

    public class ORNGameActivitiesImpl : FutureModule, ORNGameActivities;
}
