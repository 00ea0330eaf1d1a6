using ORN.Core.Components;

namespace Brimhold.Sdk.Agreement;

/// <summary>Who signs in which edition of the game. A request remembers it: its answer may come when another player has logged in.</summary>
/// <param name="UserId">Empty before the first login.</param>
public readonly record struct AgreementOwner(string GameId, string UserId)
{
    public static AgreementOwner Current =>
        new(ComponentManager.DataCenterCmpt().Configuration.GameId, ComponentManager.SessionCmpt().CurrentSession?.GetUserId() ?? "");
}
