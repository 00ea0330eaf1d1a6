using System;
using Brimhold.Engine;

namespace GameApp.Battle;

// Where the fighter stands and how he walks: along straight lines, at speeds in grid steps per second.
public partial class BattleRoleEntity
{
    /// <summary>Who jumps further than this drags no trails along.</summary>
    private const float LongJump = 100;

    private bool _bMove;

    /// <summary>The scripts' number of the present walk.</summary>
    private int _curMoveCount;

    /// <summary>Seconds for which he walks twice as fast, to make up for a walk that was cut short.</summary>
    private float _moveFixTime;

    private Vector3 _curPos, _lastPos, _moveEndPos;

    /// <summary>A step towards the target, which it never passes.</summary>
    public static void VectorMoveTowards(Vector3 current, Vector3 target, float maxDistanceDelta, out Vector3 result) =>
        result = Vector3.MoveTowards(current, target, maxDistanceDelta);

    public void SetMoveSpeed(float value)
    {
        if (MathF.Abs(value - _moveSpeed) >= 0.001f)
            _moveSpeed = value;
    }

    /// <param name="count">Comes back with the arrival. A walk that another one replaces never arrives.</param>
    public void RoleStartMove(int count, float endX, float endY, float endZ, float moveSpeed)
    {
        SetMoveSpeed(moveSpeed);
        var left = _bMove ? Vector3.Distance(_curPos, _moveEndPos) : 0;
        _moveFixTime = left >= 0.01f ? left / GridSize : 0;
        (_moveEndPos, _lastPos, _curMoveCount) = (new Vector3(endX, endY, endZ), _curPos, count);
        SetRoleDirForwardPos(_moveEndPos);
        _bMove = true;
    }

    public void RoleStopMove() => _bMove = false;

    /// <summary>Once per frame.</summary>
    public void BattleUpdate()
    {
        if (!_bMove || _worldSpeed <= 0.001f || _moveSpeed <= 0.001f)
            return;
        var extra = MathF.Min(Time.DeltaTime, _moveFixTime);
        _moveFixTime -= extra;
        VectorMoveTowards(_lastPos, _moveEndPos, _worldSpeed * _moveSpeed * (Time.DeltaTime + extra) * GridSize, out _curPos);
        _lastPos = Transform.Position = _curPos;
        if (!_curPos.Equals(_moveEndPos))
            return;
        _bMove = false;
        BattleMgr.Instance.CallRoleMoveComplete(m_id, _curMoveCount);
    }

    /// <summary>A walk goes on from where it was.</summary>
    public void SetRolePos(float x, float y, float z)
    {
        var before = Transform.Position;
        Transform.Position = _curPos = new Vector3(x, y, z);
        if (Vector3.Distance(before, _curPos) > LongJump)
            ClearEffectTrial();
    }

    public Vector3 GetRolePos() => _curPos;

    /// <param name="x">To his right, as <paramref name="z"/> is before him.</param>
    public Vector3 GetRolePosWithOffset(float x, float y, float z) => _curPos + Transform.Rotation * new Vector3(x, y, z);

    /// <param name="dirY">Degrees about the vertical.</param>
    public void SetRoleDir(float dirY) => Transform.Rotation = Quaternion.Euler(0, dirY, 0);

    public void SetRoleDirForwardPos(float x, float y, float z) => SetRoleDirForwardPos(new Vector3(x, y, z));

    /// <summary>Looks at a point.</summary>
    public void SetRoleDirForwardPos(Vector3 pos) => Transform.Forward = pos - Transform.Position;
}
