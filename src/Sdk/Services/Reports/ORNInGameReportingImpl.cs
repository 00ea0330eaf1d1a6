using ORN.Core.Components.Module;
using ORN.Core.Error;
using ORN.Modules.InGameReporting.VO;

namespace Brimhold.Sdk.Services;

public delegate void ORNInGameReportingDelegate(ORNError error);

/// <summary>Brings reports about players who break the rules to the publisher.</summary>
public interface ORNInGameReporting
{
    void Report(ORNRuleViolation violation, ORNInGameReportingDelegate? listener);
}

/// <inheritdoc/>
public class ORNInGameReportingImpl : AbstractModuleBase, ORNInGameReporting
{
    private readonly InGameReportingService inGameReportingService = new();

    public override void Destroy()
    {
    }

    public virtual void Report(ORNRuleViolation violation, ORNInGameReportingDelegate? listener)
    {
        var game = Configuration.GameDelegate;
        inGameReportingService.Report(
            Configuration.GameId, CurrentSession?.GetUserId() ?? "", game?.GetGameCharacter()?.charName, game?.GetGameServer()?.serverId ?? 0, violation,
            error => GameCallback.Tell("ORNInGameReportingImpl", error, () => listener?.Invoke(error)));
    }
}
