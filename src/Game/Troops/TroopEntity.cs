using Brimhold.Engine;

namespace Brimhold.Game.Troops;

/// <summary>
/// A troop that moves itself. Out of view it saves time: it moves only when it reaches another cell, or after <see cref="NotRunningDelay"/>
/// frames, and then makes up for all of them.
/// </summary>
public class TroopEntity : TroopEntityBase
{
    public const int NotRunningDelay = 40;

    /// <summary>Seconds of movement that are still to be applied.</summary>
    private float _curTime;

    /// <summary>Out of view: the seconds until the troop reaches another cell.</summary>
    private float _targetTime;

    private int _delayUpdateCount;
    private bool _fixY = true, hasLeft;
    private Vector3 _updateQrRecord, _currentPos, _lastPos;

    private protected override Vector3 TroopPosition => _currentPos;

    public Vector3 GetCurrent() => _currentPos;

    /// <summary>Does nothing; scripts may still call it.</summary>
    public void StartMoveXY(float x, float y, float needTime)
    {
    }

    /// <summary>A place near a soldier, in his own frame.</summary>
    public Vector3 GetSoldierPosWithOffset(int soliderHashCode, Vector3 offset) =>
        Figure(soliderHashCode) is { } soldier ? soldier.Position + soldier.Rotation * Vector3.Scale(offset, soldier.Scale) : _currentPos;

    public Vector4 GetBoneSlotPosition(int soliderHashCode, string bloneName) =>
        Figure(soliderHashCode) is { } soldier && soldier.GetBoneSlotTransform(bloneName, out var slot)
            ? new Vector4(slot.m03, slot.m13, slot.m23, slot.m33)
            : default;

    public void SetSoldierFloatParam(int soliderHashCode, float param) => Figure(soliderHashCode)?.SetObjectFloatParam(param);

    public void SetHurtEffect(int soliderHashCode, float param) => SetSoldierFloatParam(soliderHashCode, param);

    public void SetSoldierVectorParam(int soliderHashCode, Vector4 param) => Figure(soliderHashCode)?.SetObjectVectorParam(param);

    public override void Pause()
    {
        (_curTime, _targetTime, _delayUpdateCount, bPause) = (0, 0, 0, true);
        TellStepComplete(false);
    }

    public override void TroopLateUpdate()
    {
        if (bPause || !_bMove)
            return;
        _curTime += Time.DeltaTime;
        if (_curTime < _targetTime && _delayUpdateCount >= 1)
        {
            _delayUpdateCount--;
            return;
        }
        Advance(_speedUp);
        SmoothRotate();
        _lastPos = _currentPos;
        if (bRunning)
            (_curTime, _targetTime) = (0, 0);
        else
            Rest();
        if (_end.Equals(_lastPos))
        {
            _bMove = false;
            TellCell(_currentPos);
            // Who hears of the cell may send the troop on, or away.
            if (!_bMove && !hasLeft)
                TellStepComplete(true);
        }
        else if ((_currentPos - _updateQrRecord).Length >= GridSize)
        {
            _updateQrRecord = _currentPos;
            TellCell(_currentPos);
        }
    }

    public override void CalcUpdateTargetTime()
    {
        (_curTime, _targetTime) = (0, 0);
        if (!_bMove || bPause || _currentPos.Equals(_end))
            return;
        var left = GridSize - (_currentPos - _updateQrRecord).Length;
        if (left > 0)
            _targetTime = left / _speed;
    }

    internal override void JoinRegistry() => WorldObjsMgr.Instance.InsertTroopEntity(this);

    internal override void LeaveRegistry()
    {
        hasLeft = true;
        // At the end of the game it may have gone first.
        if (WorldObjsMgr.HasInstance())
            WorldObjsMgr.Instance.RemoveTroopEntity(InstanceId);
    }

    private protected override Vector3 BeginStep(float seconds, bool fixY)
    {
        _lastPos = _currentPos;
        _speed = (_end - _currentPos).Length / seconds;
        _fixY = fixY;
        return _lastPos;
    }

    private protected override void OnPlaced(Vector3 pos)
    {
        // A step that is under way goes on from here.
        _currentPos = _lastPos = _updateQrRecord = pos;
        if (!bRunning)
            CalcUpdateTargetTime();
    }

    private protected override void OnRunningChange(bool runs)
    {
        if (!runs)
        {
            Rest();
            return;
        }
        if (_curTime > 0 && _bMove && !bPause)
        {
            Advance(1);
            _lastPos = _currentPos;
        }
        (_curTime, _targetTime, _delayUpdateCount) = (0, 0, 0);
    }

    private protected override void TellCell(long bit) => WorldObjsMgr.Instance.CallUpdateTroopPos(objType, objId, bit);

    private protected override void TellStepComplete(bool result) => WorldObjsMgr.Instance.CallMarchStepComplete(objType, objId, result);

    private void Advance(float speedUp)
    {
        _currentPos = Vector3.MoveTowards(_lastPos, _end, _curTime * _speed * speedUp);
        if (_fixY)
            _currentPos.y = OffsetY;
        Transform.Position = _currentPos;
    }

    private void Rest()
    {
        CalcUpdateTargetTime();
        _delayUpdateCount = NotRunningDelay;
    }
}
