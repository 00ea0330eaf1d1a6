using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Effects;

/// <summary>
/// A number that follows tilts and drags within bounds. After a tilt it drifts on for a while, slower and slower; after a drag it takes a step back.
/// </summary>
public class GyroBase
{
    /// <summary>How far it may go from <see cref="DefaultValue"/>.</summary>
    public float MaxValue;
    public float DefaultValue;
    public float mCurrentValue;

    /// <summary>In a second, for a tilt of strength 1.</summary>
    public float Speed;

    /// <summary>Seconds for which it drifts.</summary>
    public float DuringTime;

    /// <summary>How far from <see cref="DefaultValue"/> it may drift; beyond, it is taken back to there.</summary>
    public float EasingToStop;

    /// <summary>Called with each new value.</summary>
    public Action<float>? ValueChanged;

    /// <summary>Needed before <see cref="Init"/>.</summary>
    public GyroManager? mManager;

    private float mCurrentDuringTime, EasingToStopDurginTime;
    private float mBackSpeed, mSlowSpeed, mMinSpeed;
    /// <summary>The length of the last frame without a tilt, which all steps use.</summary>
    private float mDeltaTime;
    private bool mIsLandScape, mIsResetBackProperty, mIsBig, mIsSmall;
    /// <summary>False during a drag.</summary>
    private bool mIsTween = true;

    /// <summary>How fast it goes back. Each look slows it down.</summary>
    public float BackSpeed
    {
        get
        {
            if (mBackSpeed > mMinSpeed)
                mBackSpeed = Math.Max(mBackSpeed - 0.25f * Speed * mDeltaTime, mMinSpeed);
            return mBackSpeed;
        }
    }

    /// <summary>How fast it drifts.</summary>
    public float SlowSpeed
    {
        get
        {
            if (mSlowSpeed > 0)
                mSlowSpeed = Math.Max(mBackSpeed - 0.5f * Speed * mDeltaTime, 0);
            return mSlowSpeed;
        }
    }

    public void Init(float maxValue, float defaultValue, float speed, float duringTime, bool isLandscape, Action<float>? valueChanged, float easingToStop)
    {
        (MaxValue, DefaultValue, Speed, DuringTime, EasingToStop) = (maxValue, defaultValue, speed, duringTime, easingToStop);
        (mCurrentValue, mMinSpeed, mIsLandScape, ValueChanged) = (defaultValue, 0.2f * speed, isLandscape, valueChanged);
        if (mManager is not { } manager)
            return;
        if (isLandscape)
        {
            manager.LandscapeTransToDefault += TransToDefault;
            manager.LandscapeTransToAdd += TransToAdd;
            manager.LandscapeTransToReduce += TransToReduce;
        }
        else
        {
            manager.PortraitTransToDefault += TransToDefault;
            manager.PortraitTransToAdd += TransToAdd;
            manager.PortraitTransToReduce += TransToReduce;
        }
    }

    public void Clear()
    {
        if (mManager is not { } manager)
            return;
        if (mIsLandScape)
        {
            manager.LandscapeTransToDefault -= TransToDefault;
            manager.LandscapeTransToAdd -= TransToAdd;
            manager.LandscapeTransToReduce -= TransToReduce;
        }
        else
        {
            manager.PortraitTransToDefault -= TransToDefault;
            manager.PortraitTransToAdd -= TransToAdd;
            manager.PortraitTransToReduce -= TransToReduce;
        }
    }

    /// <summary>A frame without a tilt.</summary>
    public void TransToDefault()
    {
        if (!mIsTween)
            return;
        mIsResetBackProperty = false;
        mDeltaTime = Time.DeltaTime;
        if (mCurrentDuringTime == 0)
            EasingToStopDurginTime = 0;
        mCurrentDuringTime += mDeltaTime;
        if ((!mIsBig && !mIsSmall) || EasingToStop <= 0 || EasingToStopDurginTime > DuringTime)
            return;
        EasingToStopDurginTime += mDeltaTime;
        ValueToStop();
        ValueChanged?.Invoke(mCurrentValue);
    }

    public void TransToAdd(int difference)
    {
        (mIsBig, mIsSmall) = (true, false);
        ResetBackProperty();
        ValueAddSpeed(difference);
        ValueChanged?.Invoke(mCurrentValue);
    }

    public void TransToReduce(int difference)
    {
        (mIsBig, mIsSmall) = (false, true);
        ResetBackProperty();
        ValueReduceSpeed(difference);
        ValueChanged?.Invoke(mCurrentValue);
    }

    /// <summary>One step of the drift.</summary>
    public void ValueToStop()
    {
        if (mIsBig)
            mCurrentValue = Math.Min(mCurrentValue + SlowSpeed * mDeltaTime, DefaultValue + EasingToStop);
        else if (mIsSmall)
            mCurrentValue = Math.Max(mCurrentValue - SlowSpeed * mDeltaTime, DefaultValue - EasingToStop);
    }

    /// <summary>One step back.</summary>
    public void ValueToDefault()
    {
        var step = BackSpeed * mDeltaTime;
        mCurrentValue = mCurrentValue > DefaultValue ? Math.Max(mCurrentValue - step, DefaultValue) : Math.Min(mCurrentValue + step, DefaultValue);
    }

    /// <summary>Once for each motion: how fast it will go back and drift.</summary>
    public void ResetBackProperty()
    {
        if (mIsResetBackProperty)
            return;
        mIsResetBackProperty = true;
        mCurrentDuringTime = 0;
        mBackSpeed = mSlowSpeed = 0.8f * Speed;
    }

    public void ValueAddSpeed(int difference)
    {
        var most = DefaultValue + MaxValue;
        if (mCurrentValue < most)
            mCurrentValue = Math.Min(mCurrentValue + Speed * mDeltaTime * difference, most);
    }

    public void ValueReduceSpeed(int difference)
    {
        var least = DefaultValue - MaxValue;
        if (mCurrentValue > least)
            mCurrentValue = Math.Max(mCurrentValue - Speed * mDeltaTime * difference, least);
    }

    public void OnDragCall(int offset)
    {
        mIsTween = false;
        if (offset > 0)
            TransToAdd(offset);
        else if (offset < 0)
            TransToReduce(-offset);
    }

    public void OnDragEnd()
    {
        mIsTween = true;
        ValueToDefault();
        ValueChanged?.Invoke(mCurrentValue);
    }
}
