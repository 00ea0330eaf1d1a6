using Brimhold.Sdk.Services;
using ORN.Core.Error;
using ORN.Modules.InGameReporting.VO;

namespace ORN.Modules.InGameReporting.VO
{
    /// <summary>What a player reports about another one.</summary>
    public class ORNRuleViolation
    {
        public string? userId, nickname, content, resourceID, payload;
        public string type = "1", serverId = "", remark = "", sceneType = "1";
    }
}

namespace Brimhold.Sdk.Services
{
    public delegate void ORNInGameReportingDelegate(ORNError error);

    public interface ORNInGameReporting
    {
        void Report(ORNRuleViolation violation, ORNInGameReportingDelegate? listener);
    }

    /// <summary>Nobody takes reports yet, which callers hear at once.</summary>
    public class ORNInGameReportingImpl : FutureModule, ORNInGameReporting
    {
        public void Report(ORNRuleViolation violation, ORNInGameReportingDelegate? listener) => listener?.Invoke(ORNError.Error("no_reports"));
    }
}
