using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>Spins a wheel of fortune by a given angle: evenly at first, then braking so that it stops exactly there.</summary>
public class TurntableRotationAnimation : Behaviour
{
    /// <summary>Degrees in a second, until it brakes.</summary>
    public float RotateSpeed = 270;

    /// <summary>Degrees before the end at which it begins to brake.</summary>
    public float RemainingAngleToDecelerate = 180;

    public Action? RotateFinishedCallback;

    /// <summary>Called when it begins to brake. It may start another spin, which takes over.</summary>
    public Action? DecelerationStartCallback;

    private bool _isRotating;
    private bool _isBrakeInit;
    private float _totalAngle;
    private float _accumulateAngle;
    private float _decelerationTime = 1;
    private float _decelerationAccumulateTime;
    private float _acceleration;
    private Vector3 _startRotation;
    private Vector3 _eulerAngle = new(0, 0, -1);

    /// <param name="totalAngle">Degrees clockwise from where the wheel stands.</param>
    public void StartRotate(float totalAngle)
    {
        _totalAngle = totalAngle;
        _accumulateAngle = _decelerationAccumulateTime = 0;
        _isBrakeInit = false;
        _isRotating = true;
        _eulerAngle.z = -totalAngle;
        _startRotation = Transform.EulerAngles;
    }

    /// <summary>Puts the wheel where the spin ends.</summary>
    public void StopRotate()
    {
        ForceStopRotate();
        RotateFinishedCallback?.Invoke();
    }

    /// <summary>The same without telling.</summary>
    public void ForceStopRotate()
    {
        _isRotating = false;
        Turn(_totalAngle);
    }

    protected override void Update()
    {
        if (!_isRotating)
            return;
        if (!_isBrakeInit && _totalAngle - _accumulateAngle <= RemainingAngleToDecelerate)
        {
            BeginBraking(_totalAngle - _accumulateAngle);
            DecelerationStartCallback?.Invoke();
            if (!_isRotating)
                return;
        }
        if (_isBrakeInit)
            Brake();
        else
            TurnEvenly();
    }

    private void BeginBraking(float remaining)
    {
        _isBrakeInit = true;
        _decelerationAccumulateTime = 0;
        _decelerationTime = 2 * remaining / RotateSpeed;
        _acceleration = remaining > 0 ? -RotateSpeed * RotateSpeed / (2 * remaining) : 0;
    }

    private void TurnEvenly()
    {
        _accumulateAngle += Maths.Clamp(RotateSpeed * Time.DeltaTime, 0, Math.Max(0, _totalAngle - _accumulateAngle));
        Turn(_accumulateAngle);
    }

    private void Brake()
    {
        _decelerationAccumulateTime += Time.DeltaTime;
        var t = _decelerationAccumulateTime;
        if (t >= _decelerationTime)
            StopRotate();
        else
            Turn(_accumulateAngle + RotateSpeed * t + 0.5f * _acceleration * t * t);
    }

    private void Turn(float angle)
    {
        _eulerAngle.z = -angle;
        Transform.EulerAngles = _startRotation + _eulerAngle;
    }
}
