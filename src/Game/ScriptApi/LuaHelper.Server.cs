using System.Collections;
using Brimhold.Game.Startup;
using Brimhold.Toolkit.Effects;
using Brimhold.Toolkit.Net;
using GameApp.Dungeon;
using Plateform;
using Quarn.Runtime;
using Quarn.Runtime.Driving.Time;

namespace Brimhold.Game.ScriptApi;

// The one connection to a server: first to the login servers, then to the game server.
public static partial class LuaHelper
{
    public static void ConnectLogin(string ip, int port)
    {
        Log.Debug("[NetWork] ConnectLogin  ip:{0}   port:{1}", ip, port);
        RemoteBuilderMgr.RemoteBuilder(new LoginRemoteBuilder());
        RemoteBuilderMgr.ConnectServer(ip, port, 0);
    }

    public static void ConnectLS(string ip, int port)
    {
        Log.Debug("[NetWork] ConnectLs  ip:{0}   port:{1}", ip, port);
        RemoteBuilderMgr.RemoteBuilder(new LSRemoteBuilder());
        RemoteBuilderMgr.ConnectServer(ip, port, 0);
    }

    /// <summary>Begins in the next frame; what is sent until then still goes to the present server.</summary>
    /// <param name="s_IdSeq">The last sequence number received from this server; 0 for a new game.</param>
    public static void ConnectGS(string ip, int port, uint s_IdSeq)
    {
        Log.Debug("[NetWork] ConnectGS  ip:{0}   port:{1}  s_IdSeq:{2}", ip, port, s_IdSeq);
        GameMain.BeginRoutine(uConnectGSImpl(ip, port, s_IdSeq));
    }

    /// <summary>The last sequence number received from the server.</summary>
    public static uint GetServerIDSeq() => RemoteBuilderMgr.GetServerIdSeq();

    public static void ReConnectGS() => RemoteBuilderMgr.ReConnectServer();

    public static void CloseConnect() => RemoteBuilderMgr.CloseConnect();

    /// <returns>The message's sequence number; 0 when nothing was sent.</returns>
    public static uint RemoteSend(uint cmdId, byte[] data) => RemoteBuilderMgr.SendMessage(cmdId, data);

    /// <summary>Ends what belongs to the world of the previous connection.</summary>
    public static void OnConnectClearWorld()
    {
        EffectHelper.Clear();
        TimerManager.Instance.Clear();
        DungeonUtility.EnablePlayerMovement(false);
    }

    public static void ReInitSDK() => PlateformMangaer.GetInstance().ReInitTivSDK();

    private static IEnumerator uConnectGSImpl(string ip, int port, uint s_IdSeq)
    {
        yield return null;
        RemoteBuilderMgr.RemoteBuilder(new GSRemoteBuilder());
        RemoteBuilderMgr.ConnectServer(ip, port, s_IdSeq);
    }
}
