using System;
using Brimhold.Engine;
using Brimhold.Toolkit.Script;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Plateform.AdsEvent;
using Quarn.Runtime;
using Quarn.Runtime.Util;
using static Plateform.AdsEvent.FirebaseEventTracker;

namespace Plateform;

/// <summary>Keeps the platform's object alive, starts the SDK on it and tells the scripts who plays.</summary>
public class PlateformMangaer : MonoSingleton<PlateformMangaer>
{
    public const string App_Open_Key = "App_Open";

    /// <summary>Whether a player has come into this game.</summary>
    public bool IsGetUserId { get; private set; }
    public string UserId { get; private set; } = "0";

    /// <summary>Through which the game's events go.</summary>
    public BasePlateform PlateformFacade { get; } = new();

    /// <summary>Starts the SDK once: configuration, login, and then game message 3.</summary>
    public void StartSDKInit() => StartTivSDK();

    /// <inheritdoc cref="StartSDKInit"/>
    public void StartTivSDK()
    {
        if (TivGlobalMonoBehaviour.ShareInstance() == null)
            GameObject.AddComponent<TivGlobalMonoBehaviour>();
    }

    /// <summary>Starts it anew.</summary>
    public void ReInitTivSDK()
    {
        if (TivGlobalMonoBehaviour.ShareInstance() is { } running)
            running.ReInitTivSDK();
        else
            StartTivSDK();
    }

    /// <summary>The scripts take over with event 6.</summary>
    [HiddenFromScripts]
    public void OnSdkLoginSucc(string userid, string signedKey)
    {
        EngineLog.Write("sdk_userid " + userid);
        (IsGetUserId, UserId) = (true, userid);
        var game = TivGameProperty.Instance;
        game.SetZevId(userid);
        game.SetSignedKey(signedKey);
        // Without the event the player would never leave the login, so nothing that only counts may come in its way.
        Send(FirebaseEnEventName.DEVICE_ID, new() { ["step"] = SystemInfo.DeviceId });
        Send(FirebaseEnEventName.DEVICE_RAM, new() { ["RAM"] = $"{SystemInfo.MemoryMegabytes}" });
        Send(AFAdsEventName.GameStart, new() { ["memory"] = SystemInfo.MemoryMegabytes, ["country"] = SystemInfo.Region });
        LuaEventMgr.Instance.CallFunc((int)LuaEventDefine.LUA_AutoLoginSucc, game.ZevId);
    }

    protected override void OnInit()
    {
        base.OnInit();
        Log.Info("Init Platform Begin");
    }

    protected override void Update() => EasyHttpRequetMgr.Instance.Update();

    protected override void OnApplicationQuit()
    {
        if (UserDataManager.HasKey(App_Open_Key))
            UserDataManager.DeleteKey(App_Open_Key);
    }

    protected override void OnDispose()
    {
        base.OnDispose();
        if (EasyHttpRequetMgr.HasInstance())
            EasyHttpRequetMgr.Instance.Destroy();
        TivGameProperty.Instance.SetZevId("0");
    }

    private static void Send(string eventName, JObject parameters)
    {
        try
        {
            PlateformInterface.SendFirebaseAdsEvent(eventName, parameters.ToString(Formatting.None));
        }
        catch (Exception e)
        {
            EngineLog.Exception(e, "counting " + eventName);
        }
    }
}
