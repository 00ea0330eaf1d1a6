using Brimhold.Engine;
using Brimhold.Sdk.Services;
using Brimhold.Toolkit.Script;
using Brimhold.Toolkit.Settings;
using ORN.Core.Error;
using ORN.Modules.GameActivities.CDKey;

namespace Plateform;

/// <summary>Tells the scripts what has become of a gift code.</summary>
[HiddenFromScripts]
public class OnRedeemResult : ORNOnCDKeyRedeemCallback
{
    /// <summary>Whoever plays when the answer comes may be somebody else.</summary>
    private readonly IGameRoot? asking = IGameRoot.Running;

    public void OnRedeemed(ORNRedeemedResult result) =>
        asking?.RunInMainThread(() => LuaEventMgr.Instance.CallFunc((int)LuaEventDefine.LUA_CDKEY, 0, result.Message ?? ""));

    public void OnFailure(ORNError error) =>
        asking?.RunInMainThread(() => LuaEventMgr.Instance.CallFunc((int)LuaEventDefine.LUA_CDKEY, error.GetReadableUniqueCode(), ""));
}
