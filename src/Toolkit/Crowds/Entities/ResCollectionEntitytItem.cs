/*
 * Moves one entity from its present place to a target after a delay, with optional curves for way,
 * height and size. SetEntityMoveInfo stores the flight and hides the entity through its material's
 * float value; each Update then counts down the delay, shows it and advances the flight. On
 * arrival Stop deactivates it and the callback runs. The flight only advances while the entity is
 * active.
 */
using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Crowds;

/// <summary>Something gathered that flies to where it is kept: unseen until its turn comes, and gone when it has arrived.</summary>
public class ResCollectionEntitytItem : ObjectEntityItem
{
    private const float UsualHeight = 60, UsualDuration = 0.5f;

    private bool _bMove, _isRotate, _bIsShow;
    private Vector3 _startPos, _endPos;
    private Quaternion _endRotate = Quaternion.Identity;
    private float _height = UsualHeight, _durationTime = UsualDuration, _delayTime, _currentTime, _originScale = 1;
    private Action? _animEndCallBack;
    private Curve? _curveXZ, _curveY, _curveScale;

    public Action? AnimEndCallBack
    {
        set => _animEndCallBack = value;
    }

    /// <param name="delayTime">Seconds before it is seen.</param>
    /// <param name="height">What the vertical curve's 1 means.</param>
    /// <param name="horizontalCurve">From 0 at the start to 1 at the end; like the others a curve over the flight, 0 to 1.</param>
    public void SetEntityMoveInfo(
        Vector3 endPos,
        float delayTime,
        bool isRotate,
        Quaternion endRotate,
        float height,
        float durationTime,
        Curve? horizontalCurve,
        Curve? verticalCurve,
        Curve? scaleCurve,
        float scale)
    {
        var place = Position;
        _bMove = !endPos.Equals(place);
        // The target takes the start's height, so the Lerp in Update runs level.
        if (_bMove)
            (_startPos, _endPos) = (place, endPos with { y = place.y });
        (_endRotate, _isRotate, _delayTime, _height, _durationTime) = (endRotate, isRotate, delayTime, height, durationTime);
        (_curveXZ, _curveY, _curveScale, _originScale) = (horizontalCurve, verticalCurve, scaleCurve, scale);
        (_currentTime, _bIsShow) = (0, false);
        SetObjectFloatParam(0);
    }

    public void Stop()
    {
        (_bMove, _isRotate, _endPos) = (false, false, Vector3.Zero);
        Activate = false;
    }

    public override void Update(float deltaTime)
    {
        base.Update(deltaTime);
        // Runs on unscaled time, even while inactive. With a delay of 0.1 and steps of 0.04 the
        // third Update begins the flight, and its whole step counts.
        _delayTime -= deltaTime;
        if (_delayTime > 0)
            return;
        if (!_bIsShow)
        {
            _bIsShow = true;
            SetObjectFloatParam(1);
        }
        if (!Activate)
            return;
        _currentTime += deltaTime;
        // Not capped at 1; a duration of 0 or less arrives at once.
        var rate = _durationTime > 0 ? _currentTime / _durationTime : 1;
        if (_bMove)
        {
            var way = Vector3.Lerp(_startPos, _endPos, Read(_curveXZ, rate, rate));
            // The curve replaces the height rather than adding to the start's: 0.5 with _height 60
            // gives y = 30, and no curve gives 0.
            Position = way with { y = Read(_curveY, rate, 0) * _height };
            Scale = Vector3.One * (_originScale * Read(_curveScale, rate, 1));
        }
        // Turns from the rotation reached so far, not from the first one: rates 0.2 and then 0.4
        // leave 0.8 and then 0.48 of the angle.
        if (_isRotate)
            Rotation = Quaternion.Slerp(Rotation, _endRotate, rate);
        if (rate < 1)
            return;
        // Deactivating first keeps later Updates from arriving again, and lets the callback start
        // a new flight that Stop won't undo.
        Stop();
        _animEndCallBack?.Invoke();
    }

    public override void Clear()
    {
        // Timing, height and size stay as they are, because SetEntityMoveInfo overwrites them.
        base.Clear();
        (_bMove, _isRotate, _bIsShow) = (false, false, false);
        (_endPos, _endRotate, _animEndCallBack) = (Vector3.Zero, Quaternion.Identity, null);
        (_curveXZ, _curveY, _curveScale) = (null, null, null);
    }

    private static float Read(Curve? curve, float rate, float otherwise) => curve is { KeyCount: > 0 } ? curve.Evaluate(rate) : otherwise;
}
