using ORN.Core.VO;

namespace ORN.Framework;

/// <summary>Through which the SDK asks the game who plays where. Null while nobody does.</summary>
public interface ORNGameDelegate
{
    ORNGameCharacter? GetGameCharacter();
    ORNGameServer? GetGameServer();
}
