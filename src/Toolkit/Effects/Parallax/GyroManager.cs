using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Effects;

public enum EGyroType
{
    NoRotate = 0,
    ToUp = 1,
    ToDown = 2,
    ToLeft = 3,
    ToRight = 4,
}

/// <summary>
/// Tells in every frame whether and how strongly the device is being tilted: sideways for somebody who holds it across ("landscape"), and to and
/// fro for somebody who holds it upright ("portrait").
/// </summary>
public class GyroManager : Behaviour
{
    /// <summary>How much has to change in one frame for a tilt to begin. One that is under way needs only <see cref="mPrecision"/>.</summary>
    private const float BeginsAt = 0.025f;

    private const float Strength = 60;

    public float mPrecision = 0.015f;

    /// <summary>How strong the present tilt is.</summary>
    public int LandscapeGyroDifference, PortraitGyroDifference;

    public EGyroType LandscapeEGyroType, PortraitEGyroType;

    public Action? LandscapeTransToDefault, PortraitTransToDefault;
    public Action<int>? LandscapeTransToAdd, LandscapeTransToReduce, PortraitTransToAdd, PortraitTransToReduce;

    private Vector2 mCurrentLandscapeGyroValue, mLastLandscapeGyroValue;
    private Vector2 mCurrentPortraitGyroValue, mLastPortraitGyroValue;
    private bool mIsEnable;

    public void SetGyroEnable(bool isEnable)
    {
        if (mIsEnable == isEnable)
            return;
        mIsEnable = isEnable;
        ResetLandscape();
        ResetPortrait();
        Input.SensesMotion = isEnable;
    }

    public void ResetLandscape()
    {
        (LandscapeEGyroType, LandscapeGyroDifference) = (EGyroType.NoRotate, 0);
        SetLandScapeValue();
        mLastLandscapeGyroValue = mCurrentLandscapeGyroValue;
    }

    public void ResetPortrait()
    {
        (PortraitEGyroType, PortraitGyroDifference) = (EGyroType.NoRotate, 0);
        SetPortraitValue();
        mLastPortraitGyroValue = default;
    }

    public void SetLandScapeValue() => mCurrentLandscapeGyroValue = new Vector2(Input.Gravity.x, Input.Gravity.z);

    public void SetPortraitValue() => mCurrentPortraitGyroValue = new Vector2(Input.Gravity.y, Input.Gravity.z);

    /// <summary>Finds out how the device has been tilted since the last call.</summary>
    public void GetEGyroType()
    {
        SetLandScapeValue();
        var (now, before) = (mCurrentLandscapeGyroValue, mLastLandscapeGyroValue);
        if (IsEquals(now.x, before.x, true))
            (LandscapeEGyroType, LandscapeGyroDifference) = (EGyroType.NoRotate, 0);
        else
        {
            LandscapeGyroDifference = StrengthOf(now.x, before.x);
            LandscapeEGyroType = IsToTheRight(now, before) ? EGyroType.ToRight : EGyroType.ToLeft;
        }
        mLastLandscapeGyroValue = now;

        SetPortraitValue();
        (now, before) = (mCurrentPortraitGyroValue, mLastPortraitGyroValue);
        if (IsEquals(now.x, before.x, false))
            (PortraitEGyroType, PortraitGyroDifference) = (EGyroType.NoRotate, 0);
        else
        {
            PortraitGyroDifference = StrengthOf(now.x, before.x);
            PortraitEGyroType = IsUpwards(now, before) ? EGyroType.ToUp : EGyroType.ToDown;
        }
        mLastPortraitGyroValue = now;
    }

    /// <summary>Whether two readings are too near each other for a tilt.</summary>
    public bool IsEquals(float a, float b, bool isLandscape)
    {
        var change = Math.Abs(a - b);
        var present = isLandscape ? LandscapeEGyroType : PortraitEGyroType;
        return change < mPrecision || (present == EGyroType.NoRotate && change < BeginsAt);
    }

    protected override void Start() => SetGyroEnable(true);

    protected override void Update()
    {
        if (!mIsEnable)
            return;
        GetEGyroType();
        switch (LandscapeEGyroType)
        {
            case EGyroType.ToRight:
                LandscapeTransToAdd?.Invoke(LandscapeGyroDifference);
                break;
            case EGyroType.ToLeft:
                LandscapeTransToReduce?.Invoke(LandscapeGyroDifference);
                break;
            default:
                LandscapeTransToDefault?.Invoke();
                break;
        }
        switch (PortraitEGyroType)
        {
            case EGyroType.ToUp:
                PortraitTransToAdd?.Invoke(PortraitGyroDifference);
                break;
            case EGyroType.ToDown:
                PortraitTransToReduce?.Invoke(PortraitGyroDifference);
                break;
            default:
                PortraitTransToDefault?.Invoke();
                break;
        }
    }

    private static int StrengthOf(float now, float before) => (int)(Math.Abs(now - before) * Strength);

    // The second number tells whether the screen looks up (below 0) or down to the player; in between the device is turned over.
    private static bool IsToTheRight(Vector2 now, Vector2 before) => (now.y, before.y) switch
    {
        ( < 0, < 0) => now.x >= before.x,
        ( > 0, > 0) => now.x < before.x,
        _ => now.y >= before.y ? now.x >= 0 : now.x <= 0,
    };

    private static bool IsUpwards(Vector2 now, Vector2 before) => (now.y, before.y) switch
    {
        ( < 0, < 0) => now.x >= before.x,
        ( > 0, > 0) => now.x < before.x,
        _ => now.y < before.y,
    };
}
