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
    public void OnRedeemed(ORNRedeemedResult result) =>
        IGameRoot.Running?.RunInMainThread(() => LuaEventMgr.Instance.CallFunc((int)LuaEventDefine.LUA_CDKEY, 0, result.Message ?? ""));

    public void OnFailure(ORNError error) =>
        IGameRoot.Running?.RunInMainThread(() => LuaEventMgr.Instance.CallFunc((int)LuaEventDefine.LUA_CDKEY, error.GetReadableUniqueCode(), ""));
}
