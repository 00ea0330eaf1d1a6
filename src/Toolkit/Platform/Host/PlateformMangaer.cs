using Brimhold.Engine;
using Brimhold.Game.Script;
using Quarn.Runtime;

namespace Plateform;

/// <summary>Keeps the platform's object alive and starts the platform on it.</summary>
public class PlateformMangaer : MonoSingleton<PlateformMangaer>
{
    /// <summary>Once only: loads the platform's configuration, signs the player in and raises game message 3.</summary>
    public void StartSDKInit()
    {
        if (TivGlobalMonoBehaviour.ShareInstance() == null)
            GameObject.AddComponent<TivGlobalMonoBehaviour>();
    }

    /// <summary>Signs in anew.</summary>
    public void ReInitTivSDK()
    {
        if (TivGlobalMonoBehaviour.ShareInstance() is { } running)
            running.ReInitTivSDK();
        else
            StartSDKInit();
    }

    [HiddenFromScripts]
    public void OnSdkLoginSucc(string userid, string signedKey)
    {
        var game = TivGameProperty.Instance;
        game.SetZevId(userid);
        game.SetSignedKey(signedKey);
        LuaEventMgr.Instance.CallFunc((int)LuaEventDefine.LUA_AutoLoginSucc, game.ZevId);
    }

    protected override void OnInit()
    {
        base.OnInit();
        Log.Info("Init Platform Begin");
    }
}
