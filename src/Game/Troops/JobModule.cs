using System.Collections.Generic;
using Quarn.Modular;

namespace Brimhold.Game.Troops;

public enum JobServerType
{
    TroopMove = 0,
}

/// <summary>A service that works once per frame, after all ordinary updates.</summary>
public interface IJobServer
{
    void OnLateUpdate();
    void OnInit();
    void OnDeInit();
}

/// <summary>Drives the job servers of the game.</summary>
public class JobModule : UpdateModule
{
    private Dictionary<JobServerType, IJobServer>? _jobServers;

    /// <returns>null for a type without a server, and while the module isn't initialised</returns>
    public IJobServer? GetServer(JobServerType jobServerType) => _jobServers?.GetValueOrDefault(jobServerType);

    protected override void OnInit()
    {
        base.OnInit();
        _jobServers = new() { [JobServerType.TroopMove] = new TroopMoveServer() };
        foreach (var server in _jobServers.Values)
            server.OnInit();
    }

    protected override void OnLateUpdate()
    {
        base.OnLateUpdate();
        foreach (var server in _jobServers!.Values)
            server.OnLateUpdate();
    }

    protected override void OnDispose()
    {
        base.OnDispose();
        if (_jobServers is null)
            return;
        foreach (var server in _jobServers.Values)
            server.OnDeInit();
        _jobServers = null;
    }
}
