/*
 * Keeps the player's character and server as the scripts last told them. Reading GameCharacter or
 * Serverid runs Ask(), which calls a script function and copies its answer, in the order character
 * id, server id, name, into the fields. Parts missing from the answer leave the former values, so
 * call Reset() to return to character "0" on server 1.
 */
using System.Globalization;
using Brimhold.Toolkit.Script;
using ORN.Core.VO;
using Quarn.Runtime;

namespace Plateform;

/// <summary>Who plays where, as the scripts say. They are asked at every look, since the player may have changed his server meanwhile.</summary>
public class GameUserInfoHelper
{
    public const string DefaultCharId = "0";

    private static GameUserInfoHelper? instance;

    private ORNGameCharacter? gameCharacter;
    private string charid = DefaultCharId;
    private int serverid = 1;

    /// <summary>Whether the account was made at this login.</summary>
    public bool IsNewZevId { get; set; }

    public ORNGameCharacter GameCharacter
    {
        get
        {
            // Must exist before Ask(), which writes level, name and id only into a character that
            // is there.
            gameCharacter ??= new ORNGameCharacter(charid);
            Ask();
            return gameCharacter;
        }
    }

    public int Serverid
    {
        get
        {
            Ask();
            return serverid;
        }
    }

    public static GameUserInfoHelper ShareInstance() => instance ??= new GameUserInfoHelper();

    public ORNGameCharacter GetGameCharacter() => GameCharacter;

    public void SetGameCharacter(ORNGameCharacter? character) => gameCharacter = character;

    /// <summary>
    /// Holds until the next look at which the scripts give a name, since Ask() writes theirs over
    /// it.
    /// </summary>
    public void UpdateGameCharacterName(string name) => GameCharacter.SetCharName(name);

    public void Reset() => (gameCharacter, serverid, charid) = (null, 1, DefaultCharId);

    /// <summary>Whether the player has a character yet.</summary>
    public bool TryCheckVaild()
    {
        // A known id is taken as enough, without asking the scripts again.
        if (charid != DefaultCharId)
            return true;
        gameCharacter = null;
        // Read for its effect: it makes a new character and asks the scripts, which may change
        // charid.
        _ = GameCharacter;
        return charid != DefaultCharId;
    }

    private void Ask()
    {
        if (LuaEventMgr.Instance.InvokeFunc((int)LuaEventDefine.LUA_GetUserIdAndServerId) is not { } answer)
            return;
        string? Text(int i) => i < answer.Length && answer[i] is { } value ? System.Convert.ToString(value, CultureInfo.InvariantCulture) : null;
        Log.Debug("--------ORN GameUserInfoHelper{0} ------- {1} ------- {2}", Text(0), Text(1), Text(2));
        if (Text(0) is { Length: > 0 } character)
            charid = character;
        // A server text such as "abc" gives 0, while a missing one keeps the last id.
        if (Text(1) is { } server)
            serverid = int.TryParse(server, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var id) ? id : 0;
        if (gameCharacter == null)
            return;
        gameCharacter.SetLevel("1");
        if (Text(2) is { } name)
            gameCharacter.SetCharName(name);
        gameCharacter.SetCharId(charid);
    }
}
