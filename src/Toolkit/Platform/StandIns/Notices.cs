using Brimhold.Game.Script;
using Quarn.Runtime;

namespace Plateform;

/// <summary>Whether the game may show notices outside its window. Nobody sends any yet, so nobody has to allow them.</summary>
public class PostNotificationPermissionsHelp : TSingleton<PostNotificationPermissionsHelp>
{
    private const int Granted = 1;

    public void CheckNotificationPermission() => LuaEventMgr.Instance.CallFunc((int)LuaEventDefine.LUA_PushPemissionCall, Granted);
}
