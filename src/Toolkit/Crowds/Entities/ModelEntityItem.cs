using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Crowds;

/// <summary>A figure that walks straight to where it is sent, and turns on the way if it is told to.</summary>
public class ModelEntityItem : ObjectEntityItem
{
    private const float SmallestWay = 1e-5f, Arrived = 1e-4f;

    private bool _bMove, _isRotate;
    private Vector3 _endPos;
    private float _moveSpeed, _moveRemainTime;
    private Quaternion _endRotate = Quaternion.Identity;
    private Action? _moveEndCallBack;

    /// <summary>Called each time it has arrived.</summary>
    public Action? MoveEndCallBack
    {
        set => _moveEndCallBack = value;
    }

    public override void Init(bool bUseGpuSkin, bool bUseGpuInstancing)
    {
        base.Init(bUseGpuSkin, bUseGpuInstancing);
        (ObjectType, _bUseSkinMesh) = (ObjectEntityType.Model, true);
    }

    /// <param name="speed">Units in a second.</param>
    public void SetEntityMoveInfo(Vector3 endPos, float speed)
    {
        SetTarget(endPos, speed);
        _isRotate = false;
        LookTo(endPos);
    }

    /// <param name="speed">The seconds that the way takes.</param>
    /// <param name="isRotate">Whether it turns to <paramref name="endRotate"/> on its way; else it looks where it goes.</param>
    public void SetEntityMoveInfo(Vector3 endPos, float speed, bool isRotate, Quaternion endRotate)
    {
        // What lies straight above or below is reached at once, but it must be reached.
        SetTarget(endPos, Math.Max(WayTo(endPos).Length, SmallestWay) / speed);
        _isRotate = speed > 0 && isRotate;
        if (_isRotate)
            (_endRotate, _moveRemainTime) = (endRotate, speed);
        else
            LookTo(endPos);
    }

    /// <summary>It stands where it is, and nobody is called.</summary>
    public void StopMove() => (_bMove, _moveSpeed, _isRotate, _endPos) = (false, 0, false, Vector3.Zero);

    public void SetMoveSpeed(float speed) => _moveSpeed = speed;

    public bool IsMoving() => _bMove;

    public void SetHurtEffect(float effectThreshold) => SetObjectFloatParam(effectThreshold);

    public override void Update(float deltaTime)
    {
        if (Activate)
        {
            if (_bMove && _moveSpeed > 0)
                Move(deltaTime);
            else if (_isRotate)
                Turn(deltaTime);
        }
        base.Update(deltaTime);
    }

    public override void Clear()
    {
        base.Clear();
        StopMove();
        (_moveRemainTime, _endRotate, _moveEndCallBack) = (0, Quaternion.Identity, null);
    }

    /// <summary>A step never leads beyond the target.</summary>
    /// <param name="dist">What is left of the way afterwards.</param>
    public static void CalculateDistance(ref float step, ref float dist)
    {
        if (MathF.Abs(step) >= MathF.Abs(dist))
            (step, dist) = (dist, 0);
        else
            dist -= step;
    }

    /// <summary>The ground decides about the height, so a place above or below is reached, too.</summary>
    private Vector3 WayTo(Vector3 place) => (place - Position) with { y = 0 };

    /// <summary>Who is there already stays as he stands.</summary>
    private void LookTo(Vector3 place)
    {
        if (WayTo(place).SqrLength > Arrived)
            Rotation = Quaternion.LookRotation(place - Position);
    }

    private void SetTarget(Vector3 target, float speed)
    {
        _bMove = !target.Equals(Position);
        if (_bMove)
            (_endPos, _moveSpeed) = (target, speed);
    }

    private void Move(float deltaTime)
    {
        var way = WayTo(_endPos);
        var length = way.Length;
        var step = float.IsInfinity(_moveSpeed) ? way : length > SmallestWay ? way * (_moveSpeed * deltaTime / length) : Vector3.Zero;
        CalculateDistance(ref step.x, ref way.x);
        CalculateDistance(ref step.z, ref way.z);
        Position += step;
        if (_isRotate && _moveRemainTime > 0)
        {
            Rotation = Quaternion.Slerp(Rotation, _endRotate, deltaTime / _moveRemainTime);
            _moveRemainTime -= deltaTime;
        }
        if (way.SqrLength > Arrived)
            return;
        (_bMove, _isRotate, _endPos) = (false, false, Vector3.Zero);
        _moveEndCallBack?.Invoke();
    }

    private void Turn(float deltaTime)
    {
        Rotation = Quaternion.Slerp(Rotation, _endRotate, deltaTime / _moveRemainTime);
        _moveRemainTime -= deltaTime;
        if (_moveRemainTime > 0)
            return;
        _isRotate = false;
        Rotation = _endRotate;
    }
}
