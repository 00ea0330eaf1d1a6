namespace ORN.Modules.InGameReporting.VO;

/// <summary>What a player reports about another one.</summary>
public class ORNRuleViolation
{
    /// <summary>Who it was, and what he has written or done: none of these three may be missing.</summary>
    public string? userId, nickname, content;

    /// <summary>Numbers that the game and its makers have agreed on.</summary>
    public string type = "1", sceneType = "1";

    /// <summary>The server of the reported player.</summary>
    public string serverId = "";

    /// <summary>What the reporting player adds.</summary>
    public string remark = "";
    public string? resourceID, payload;
}
