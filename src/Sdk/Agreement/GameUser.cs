using ORN.Core.Components;

namespace Brimhold.Sdk.Agreement;

/// <summary>A player in one edition of the game. A request remembers him: its answer may come when another one has logged in.</summary>
/// <param name="UserId">Empty before the first login.</param>
public readonly record struct GameUser(string GameId, string UserId)
{
    public static GameUser Current =>
        new(ComponentManager.DataCenterCmpt().Configuration.GameId, ComponentManager.SessionCmpt().CurrentSession?.GetUserId() ?? "");
}
