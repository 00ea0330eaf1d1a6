using Brimhold.Engine;
using Brimhold.Game.Script;
using Brimhold.Game.Startup;
using Brimhold.Sdk.Services;
using ORN.Core.Error;
using ORN.Modules.GameActivities.CDKey;
using Quarn.Runtime;

namespace Plateform;

/// <summary>What the publisher has to tell the player. There is nothing yet.</summary>
public class NoticeHubData
{
    public static NoticeHubData Instance { get; } = new();

    public void Initionlize()
    {
    }
}

/// <summary>Counts the unread answers of the customer service. There are none yet.</summary>
public class PushHelper : TSingleton<PushHelper>
{
    public int UnReadCount { get; set; }

    public void StarListen()
    {
    }

    public void StopListen()
    {
    }
}

/// <summary>Whether the game may show notices outside its window. Nobody sends any yet, so nobody has to allow them.</summary>
public class PostNotificationPermissionsHelp : TSingleton<PostNotificationPermissionsHelp>
{
    private const int Granted = 1;

    public void CheckNotificationPermission() => LuaEventMgr.Instance.CallFunc((int)LuaEventDefine.LUA_PushPemissionCall, Granted);
}

/// <summary>Tells the scripts what has become of a gift code.</summary>
[HiddenFromScripts]
public class OnRedeemResult : ORNOnCDKeyRedeemCallback
{
    public void OnRedeemed(ORNRedeemedResult result) =>
        IGameRoot.Running?.RunInMainThread(() => LuaEventMgr.Instance.CallFunc((int)LuaEventDefine.LUA_CDKEY, 0, result.Message ?? ""));

    public void OnFailure(ORNError error) =>
        IGameRoot.Running?.RunInMainThread(() => LuaEventMgr.Instance.CallFunc((int)LuaEventDefine.LUA_CDKEY, error.GetReadableUniqueCode(), ""));
}
