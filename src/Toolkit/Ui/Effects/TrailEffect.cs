using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>Moves the parts of an effect sideways along curves, while the whole flies in one direction.</summary>
public class TrailEffect : Behaviour
{
    /// <summary>One for each of <see cref="EffectObjs"/>: where it is over the whole time, from 0 to 1.</summary>
    public List<Curve> AnimationCurvesList = [];

    /// <summary>Others to choose from.</summary>
    public List<Curve> secondAnimationCurvesList = [];

    public List<Transform> EffectObjs = [];

    /// <summary>Whether particles live as long as the flight.</summary>
    public bool ChangeParticleSystemTime;

    private bool chooseSecond;
    private float animationTime;
    private float currTime;
    private float curX;
    private TrailRenderer[]? trailRenderList;

    /// <param name="time">In seconds.</param>
    public void Go(float time, Vector3 dir, bool second)
    {
        (chooseSecond, currTime, animationTime) = (second, 0, time);
        Transform.Up = dir;
        if (!ChangeParticleSystemTime)
            return;
        foreach (var system in GetComponentsInChildren<ParticleSystem>())
            system.StartLifetime = time;
    }

    public void ClearTrailRenderPoint()
    {
        foreach (var trail in trailRenderList ??= GetComponentsInChildren<TrailRenderer>(true))
        {
            if (trail)
                trail.Clear();
        }
    }

    protected override void Update()
    {
        if (animationTime <= 0)
            return;
        var curves = chooseSecond ? secondAnimationCurvesList : AnimationCurvesList;
        for (var i = 0; i < EffectObjs.Count; i++)
        {
            if (!EffectObjs[i])
                continue;
            if (i < curves.Count && curves[i] is { KeyCount: > 0 } curve)
                curX = curve.Evaluate(currTime / animationTime);
            EffectObjs[i].LocalPosition = new Vector3(curX, 0, 0);
        }
        currTime += Time.DeltaTime;
    }

    protected override void OnDisable()
    {
        foreach (var part in EffectObjs)
        {
            if (part)
                part.LocalPosition = default;
        }
        ClearTrailRenderPoint();
    }

    protected override void OnDestroy()
    {
        AnimationCurvesList = [];
        secondAnimationCurvesList = [];
        EffectObjs = [];
        trailRenderList = null;
    }
}
