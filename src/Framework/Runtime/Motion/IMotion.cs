namespace Quarn.Runtime.Driving.Motion;

/// <summary>Plays named clips on whatever animates an object.</summary>
public interface IMotion
{
    void Play(string clipName, float timer);
    void Stop();
    void Reset();
    void CrossFade(string clipName, float fadeLength);
    bool HasClip(string clipName);
    MotionClipInfo? GetClipInfo(string clipName);
}

/// <summary>Turns what is animated towards a point or into a direction.</summary>
public interface IMotionTransform
{
    void LookAt(float x, float y, float z);
    void SetDirection(float x, float y, float z);
    void LookAt2D(float x, float y);
}

public interface IMotionAnimator
{
    void SetBool(string name, bool value);
    void SetFloat(string name, float value);
    void SetInteger(string name, int value);
}

public interface IMotionStateMachine
{
    void OnEvent(int EventID);
    void SetInteger(string name, int val);
    void SetBool(string name, bool val);
    void SetFloat(string name, float val);
    void OnTrigger(string triggerName);
    void Update();
}
