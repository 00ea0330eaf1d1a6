namespace ORN.Core.VO;

/// <summary>The player's character, as the game tells the SDK.</summary>
public class ORNGameCharacter(string charId)
{
    public string charId = charId;
    public string? charName;
    public string? level;

    public string GetCharId() => charId;
    public void SetCharId(string id) => charId = id;
    public string? GetCharName() => charName;
    public void SetCharName(string? name) => charName = name;
    public void SetLevel(string? level) => this.level = level;
}

/// <summary>The game server that the player is on.</summary>
public class ORNGameServer(int serverId)
{
    public int serverId = serverId;
    public string? lineId;

    public int GetServerId() => serverId;
    public void SetLineId(string? id) => lineId = id;
}

/// <summary>What the SDK remembers of a login.</summary>
public class ORNInternalStateContext
{
    public string? UserId { get; set; }
    public string? LoginType { get; set; }
    public bool IsAccountNewlyCreated { get; set; }
}
