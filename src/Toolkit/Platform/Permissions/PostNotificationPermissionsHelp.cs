using Brimhold.Engine;
using Brimhold.Sdk.Panels;
using Brimhold.Toolkit.Script;
using Quarn.Runtime;

namespace Plateform;

/// <summary>Whether the game may show notices outside its window. The answer to each check reaches the scripts as event 33.</summary>
public class PostNotificationPermissionsHelp : TSingleton<PostNotificationPermissionsHelp>, ORNOnRequestPermissionResultListener
{
    private const int Granted = 1, Denied = 2, DeniedForGood = 3, WentToSettings = 4;

    private ORNPlatformTools? platformTools;

    /// <summary>How many checks wait for what the player says. He is asked once for all of them.</summary>
    private int waiting;

    /// <summary>Whether the player is being told why.</summary>
    public bool IsOpenDialog { get; set; }

    /// <summary>Somebody has asked before the platform was ready. Once it is, one check answers all of them.</summary>
    public bool IsNeedRequestOnInit { get; set; }

    public void CheckNotificationPermission()
    {
        if (platformTools == null)
        {
            IsNeedRequestOnInit = true;
            return;
        }
        IsNeedRequestOnInit = false;
        if (platformTools.HasPostNotificationsPermission())
            Tell(Granted);
        else if (++waiting == 1)
            platformTools.ShowRequestPostNotificationsPermissionUI(this);
    }

    public void OnPermissionGranted() => TellAll(Granted, "用户已授权权限");
    public void OnPermissionDenied() => TellAll(Denied, "用户已拒绝授权");
    public void OnPermissionDeniedAndNoAsked() => TellAll(DeniedForGood, "用户已拒绝授权，且不再询问");
    public void OnGotoPermissionSettingPage() => TellAll(WentToSettings, "用户前往设置页面");

    protected override void OnInit()
    {
        base.OnInit();
        var kungfu = KungfuInstance.Get();
        kungfu.PreparePlatformTools(new ORNRequestPermissionUIDelegateImpl(), _ =>
        {
            platformTools = kungfu.GetPreparedPlatformTools();
            if (IsNeedRequestOnInit)
                CheckNotificationPermission();
        });
    }

    protected override void OnDispose()
    {
        base.OnDispose();
        platformTools = null;
    }

    private void TellAll(int answer, string line)
    {
        EngineLog.Write(line);
        // Whoever hears may ask again.
        var count = waiting;
        waiting = 0;
        for (var i = 0; i < count; i++)
            Tell(answer);
    }

    private static void Tell(int answer) => LuaEventMgr.Instance.CallFunc((int)LuaEventDefine.LUA_PushPemissionCall, answer);
}
