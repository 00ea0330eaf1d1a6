using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Render;

/// <summary>
/// Shakes its object to and fro, as a rule less with each time, and leaves it exactly where it was. It begins when it is enabled. What
/// is moved otherwise meanwhile comes back to where it stood, so a camera that travels is shaken by an object between it and its carrier.
/// </summary>
public class ShakeCamera : Behaviour
{
    private const float Nothing = 1e-10f;

    /// <summary>How far it goes along each axis.</summary>
    public Vector3 positionShake;

    /// <summary>In degrees.</summary>
    public Vector3 angleShake;

    /// <summary>Seconds.</summary>
    public float cycleTime = 0.2f;

    public int cycleCount = 6;

    /// <summary>The last cycle is as strong as the first.</summary>
    public bool fixShake;

    /// <summary>It goes on while the game stands still.</summary>
    public bool unscaleTime;

    public bool bothDir = true;

    /// <summary>Above 0 it takes the place of <see cref="cycleCount"/>, for clips, which change no whole numbers.</summary>
    public float fCycleCount;

    public bool autoDisable = true;

    private Vector3 curPositonShake, curAngleShake, startPosition, startAngles;
    private Quaternion startRotation;
    private float currentTime;
    private int curCycle;
    private bool isShaking;

    /// <summary>What this shake has changed. Clips may bring the strengths to zero before it ends.</summary>
    private bool hasMoved, hasTurned;

    /// <summary>Begins anew, from where the object stood before the shake that is still going on.</summary>
    public void Restart()
    {
        if (!enabled)
        {
            enabled = true;
            return;
        }
        if (isShaking)
            GoBack();
        else
            Remember();
        Begin();
    }

    protected override void OnEnable()
    {
        Remember();
        Begin();
    }

    protected override void OnDisable() => GoBack();

    protected override void Update()
    {
        if (curCycle >= cycleCount)
        {
            if (autoDisable)
                enabled = false;
            return;
        }
        currentTime += unscaleTime ? Time.UnscaledDeltaTime : Time.DeltaTime;
        while (currentTime >= cycleTime)
        {
            currentTime -= cycleTime;
            if (++curCycle >= cycleCount)
            {
                GoBack();
                return;
            }
            if (fixShake)
                continue;
            var rest = (cycleCount - curCycle) / (float)cycleCount;
            (curPositonShake, curAngleShake) = (positionShake * rest, angleShake * rest);
        }
        var swing = MathF.Sin(currentTime * (bothDir ? 2 : 1) * MathF.PI / cycleTime);
        if (positionShake.SqrLength >= Nothing)
        {
            Transform.LocalPosition = startPosition + curPositonShake * swing;
            hasMoved = true;
        }
        if (angleShake.SqrLength >= Nothing)
        {
            Transform.LocalEulerAngles = startAngles + curAngleShake * swing;
            hasTurned = true;
        }
    }

    private void Begin()
    {
        (currentTime, curCycle, curPositonShake, curAngleShake) = (0, 0, positionShake, angleShake);
        if (fCycleCount > 0)
            cycleCount = (int)MathF.Round(fCycleCount);
        isShaking = true;
    }

    private void Remember() => (startPosition, startAngles, startRotation) = (Transform.LocalPosition, Transform.LocalEulerAngles, Transform.LocalRotation);

    /// <summary>From here on the object belongs to others again.</summary>
    private void GoBack()
    {
        if (hasMoved)
            Transform.LocalPosition = startPosition;
        if (hasTurned)
            Transform.LocalRotation = startRotation;
        isShaking = hasMoved = hasTurned = false;
    }
}

/// <inheritdoc/>
public class OpenShakeCamera : ShakeCamera;
