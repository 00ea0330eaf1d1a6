using System.Collections.Generic;
using Brimhold.Engine;
using Quarn.Modular.Ioc;

namespace Brimhold.Game.Troops;

/// <summary>The registry of all <see cref="NewTroopEntity"/>s. It has them moved by <see cref="TroopMoveServer"/>.</summary>
public class NewWorldObjsMgr : TroopRegistry<NewWorldObjsMgr, NewTroopEntity>
{
    /// <summary>By their places in the service.</summary>
    private readonly Dictionary<int, NewTroopEntity> _moveTroops = new(512);

    private TroopMoveServer? _troopMoveServer;

    /// <returns>the troop's place in the service, or -1 without one</returns>
    public int AddMoveEntity(NewTroopEntity entity)
    {
        var index = _troopMoveServer?.Add(entity.Transform) ?? -1;
        if (index >= 0)
            _moveTroops[index] = entity;
        return index;
    }

    public void RemoveMoveEntity(int index)
    {
        _troopMoveServer?.Remove(index);
        _moveTroops.Remove(index);
    }

    /// <param name="speed">Units in a second.</param>
    public void Move(int index, Vector3 targetPos, float speed) => _troopMoveServer?.Move(index, targetPos, speed);

    /// <inheritdoc cref="TroopMoveServer.Pause"/>
    public void Pause(int index) => _troopMoveServer?.Pause(index);

    public void Resume(int index) => _troopMoveServer?.Resume(index);

    /// <inheritdoc cref="TroopMoveServer.SetDisable"/>
    public void SetDisable(int index) => _troopMoveServer?.SetDisable(index);

    protected override void OnInit()
    {
        _troopMoveServer = IoCRepository.Instance.Get<JobModule>()?.GetServer(JobServerType.TroopMove) as TroopMoveServer;
        _troopMoveServer?.SetCallback(OnMoveCallback);
    }

    protected override void OnDispose()
    {
        base.OnDispose();
        _troopMoveServer?.SetCallback(null);
        foreach (var index in _moveTroops.Keys)
            _troopMoveServer?.Remove(index);
        _moveTroops.Clear();
        _troopMoveServer = null;
    }

    private void OnMoveCallback(int index, bool result)
    {
        if (_moveTroops.GetValueOrDefault(index) is not { } troop || Troop(troop.InstanceId) is null)
            return;
        if (result)
            troop.OnArrived();
        CallMarchStepComplete(troop.objType, troop.objId, result);
    }
}
