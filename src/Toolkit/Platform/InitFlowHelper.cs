using Quarn.Runtime;

namespace Plateform;

/// <summary>Stand-in for the platform's start-up: on a desktop nobody counts where players come from.</summary>
public class InitFlowHelper
{
    private static InitFlowHelper? instance;

    public static InitFlowHelper SharedInstance() => instance ??= new InitFlowHelper();

    public void TrackAD(string gameId) => Log.Debug("Advertising is not tracked, game id: {0}", gameId);
}
