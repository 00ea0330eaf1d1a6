using Quarn.Runtime;

namespace Brimhold.Toolkit.Net;

/// <summary>Holds the one server connection that the scripts talk through.</summary>
public static class RemoteBuilderMgr
{
    private static IRemoteBuilder? _builder;

    static RemoteBuilderMgr() => GameSession.Ending += CloseConnect;

    /// <summary>Ends the current connection and makes this one current.</summary>
    public static void RemoteBuilder(IRemoteBuilder? build)
    {
        if (build is null)
            return;
        End();
        _builder = build;
        build.Build();
    }

    /// <returns>The message's sequence number; 0 when nothing was sent.</returns>
    public static uint SendMessage(uint cmdId, byte[]? data) => _builder?.SendMessage(cmdId, data) ?? 0;

    public static void ConnectServer(string ip, int port, uint serverIDSeq) => _builder?.ConnectServer(ip, port, serverIDSeq);

    /// <summary>The last sequence number received from the server.</summary>
    public static uint GetServerIdSeq() => _builder?.GetServerIDSeq() ?? 0;

    /// <summary>To the same server, with the sequence numbers going on.</summary>
    public static void ReConnectServer() => _builder?.ReConnectServer();

    public static void CloseConnect()
    {
        _builder?.CloseConnect();
        End();
    }

    private static void End()
    {
        // The scripts hear the last events of a connection while it ends, and may begin another one then.
        while (_builder is { } ending)
        {
            _builder = null;
            ending.Dispose();
        }
    }
}
