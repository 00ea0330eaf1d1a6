using Brimhold.Engine;

namespace Brimhold.Game.Troops;

/// <summary>A troop that <see cref="TroopMoveServer"/> moves together with all others of its kind.</summary>
public class NewTroopEntity : TroopEntityBase
{
    private const int None = -1;

    /// <summary>Its place in the service, or -1.</summary>
    public int troopMoveIndex = None;

    /// <summary>The service reports the end of a step until the troop is told something new.</summary>
    private bool hasArrived;

    private protected override Vector3 TroopPosition => Transform.Position;

    /// <summary>Goes on only with the next step.</summary>
    public override void Pause()
    {
        bPause = true;
        if (troopMoveIndex != None)
            NewWorldObjsMgr.Instance.Pause(troopMoveIndex);
        TellStepComplete(false);
    }

    public override void TroopLateUpdate()
    {
        if (!bPause && _bMove)
            SmoothRotate();
    }

    public override void ClearSoldier(int id)
    {
        if (!HasSoldiers)
            LeaveService();
        base.ClearSoldier(id);
    }

    public override void ClearSoldiers()
    {
        LeaveService();
        base.ClearSoldiers();
    }

    internal void OnArrived() => hasArrived = true;

    internal override void JoinRegistry() => NewWorldObjsMgr.Instance.InsertTroopEntity(this);

    internal override void LeaveRegistry()
    {
        // At the end of the game it may have gone first.
        if (NewWorldObjsMgr.HasInstance())
            NewWorldObjsMgr.Instance.RemoveTroopEntity(InstanceId);
    }

    private protected override Vector3 BeginStep(float seconds, bool fixY)
    {
        var registry = NewWorldObjsMgr.Instance;
        if (troopMoveIndex == None)
            troopMoveIndex = registry.AddMoveEntity(this);
        var begin = Transform.Position;
        _speed = (_end - begin).Length / seconds;
        registry.Move(troopMoveIndex, _end, _speedUp * _speed);
        hasArrived = false;
        return begin;
    }

    private protected override void OnPlaced(Vector3 pos)
    {
        // Else the service would take it back to the end of its last step.
        if (troopMoveIndex != None && (hasArrived || !_bMove))
            NewWorldObjsMgr.Instance.SetDisable(troopMoveIndex);
    }

    private protected override void TellCell(long bit) => NewWorldObjsMgr.Instance.CallUpdateTroopPos(objType, objId, bit);

    private protected override void TellStepComplete(bool result) => NewWorldObjsMgr.Instance.CallMarchStepComplete(objType, objId, result);

    private void LeaveService()
    {
        if (troopMoveIndex == None)
            return;
        // When the game ends the registry may be gone already, and has taken its troops out of the service.
        if (NewWorldObjsMgr.HasInstance())
            NewWorldObjsMgr.Instance.RemoveMoveEntity(troopMoveIndex);
        troopMoveIndex = None;
    }
}
