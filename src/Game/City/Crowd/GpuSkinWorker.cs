/*
 * Draws a resident who walks, works, carries effects on his bones and can be faded in and out.
 * Walking is left to CrowdRole, for which BeginWay picks the animation; work and other actions go
 * to the body's animator by name. _partsSystem keeps one effect for each bone, made at its first
 * playing and used again later. Fades run as tweens with this object as their target, which is how
 * Destroy finds and ends them before the body is given back.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Game.City;

/// <summary>A resident.</summary>
public class GpuSkinWorker : CrowdRole
{
    private const float Scale = 8;

    private readonly WorkerTypeEnum _workerType;
    private readonly string _workAction;

    /// <summary>The effects on his bones.</summary>
    private Dictionary<string, ResCollectionParticle>? _partsSystem;

    /// <summary>Of the fades that run the latest is seen; all of them call back.</summary>
    private int fade;

    /// <param name="workAction">"Attack" when empty.</param>
    public GpuSkinWorker(
        Transform? parent, int workerId, WorkerTypeEnum workerType, Action? moveEndCallBack, Action<GameObject>? loadCompleteCallBack, string? workAction,
        string modelName, bool isCheckHeight)
        : base(parent, workerId, moveEndCallBack, loadCompleteCallBack, isCheckHeight)
    {
        _workerType = workerType;
        _workAction = string.IsNullOrEmpty(workAction) ? "Attack" : workAction;
        // Hashed after the default is filled in, so that it matches the action that DoAction
        // plays.
        _workHashId = Animator.HashOf(_workAction);
        MakeBody(modelName, 1, Scale, Scale, isCheckHeight);
    }

    public WorkerTypeEnum WorkerType => _workerType;

    /// <param name="dir">Euler degrees.</param>
    public override void SetDir(Vector3 dir, bool forceUpdate) => SetRotation(Quaternion.Euler(dir), forceUpdate);

    /// <summary>
    /// Halts a walk without ending it: only the speed goes to 0, while the path and next stay, so
    /// unblocking goes on with the same leg. Someone who isn't moving is left alone.
    /// </summary>
    public override void SetMoveBlock(bool block)
    {
        if (Body is not { } body || !body.IsMoving())
            return;
        body.SetMoveSpeed(block ? 0 : SpeedOf(Way));
        body.PlayAnimator(block ? Idle : StateOf(Way), 0);
    }

    /// <summary>
    /// isLoop makes no difference.
    /// </summary>
    public override void DoAction(bool isLoop) => PlayAction(_workAction);

    public void PlayAction(string action) => Body?.PlayAnimator(action, 0);

    public int GetActionCount() => Body?.GetActionCount() ?? 0;

    /// <param name="length">Seconds.</param>
    public bool GetAction(int index, out string action, out float length, out bool loop)
    {
        (action, length, loop) = ("", 0, false);
        return Body?.GetAction(index, out action, out length, out loop) == true;
    }

    public override void StopAction() => PlayAction(Idle);

    /// <summary>Lets an effect play on a bone, or stops it.</summary>
    /// <param name="actionName">The bone.</param>
    /// <param name="isOneTime">Whether it plays.</param>
    /// <param name="audioEvent">The effect.</param>
    /// <param name="playAudioTime">Its seconds.</param>
    public override void DoPartAction(
        int partType, string actionName, bool isOneTime, string? audioEvent, float playAudioTime, int audioRepeatCount, float audioDurationTime)
    {
        if (Body is not { } body)
            return;
        var plays = isOneTime && !string.IsNullOrEmpty(audioEvent);
        // True both without a dictionary and without an entry for the bone. A request to stop then
        // has nothing to do and creates nothing.
        if (_partsSystem?.TryGetValue(actionName, out var particle) != true)
        {
            if (!plays)
                return;
            _partsSystem ??= new Dictionary<string, ResCollectionParticle>(2);
            _partsSystem[actionName] = particle = new ResCollectionParticle();
            // Hung on the bone only when it is made; later playings find it there.
            body.SkinObj?.AddBonePart(actionName, particle);
        }
        if (!plays)
        {
            particle!.Stop();
            return;
        }
        // Has to come before Play, which asks for the effect by the name set here.
        particle!.SetParticleData(audioEvent!, playAudioTime, body);
        particle.Play();
    }

    public override void SetActive(bool active)
    {
        base.SetActive(active);
        if (active || _partsSystem is null)
            return;
        foreach (var particle in _partsSystem.Values)
            particle.Hide();
    }

    public override void FadeIn(float time, Action<int>? cb) => Fade(0, 1, time, cb);

    public override void FadeOut(float time, Action<int>? cb) => Fade(1, 0, time, cb);

    public override void Destroy()
    {
        // They would go on in figures that the pool has given to others.
        Tweens.Kill(this);
        base.Destroy();
        _partsSystem = null;
    }

    private protected override void BeginWay(MoveWay way, string? actionName) => PlayAction(string.IsNullOrEmpty(actionName) ? StateOf(way) : actionName);

    private static string StateOf(MoveWay way) => way == MoveWay.Run ? "Move" : "Walk";

    /// <summary>
    /// If FadeOut follows a running FadeIn, fade goes from 1 to 2 and the first tween's values are
    /// ignored from then on. Without a body nothing starts and cb isn't called.
    /// </summary>
    private void Fade(float from, float to, float time, Action<int>? cb)
    {
        if (Body is null)
            return;
        var current = ++fade;
        // Shown at once, without waiting for the tween's first step.
        Show(from);
        Tweens.Value(value =>
        {
            if (current == fade)
                Show(value);
        }, from, to, time).SetEase(Ease.Linear).SetTarget(this).OnComplete(() => cb?.Invoke(GetID()));
    }

    /// <summary>
    /// Body and shadow get the same value, so they fade together; 1 is what MakeBody gives both.
    /// </summary>
    private void Show(float part)
    {
        Body?.SetObjectFloatParam(part);
        Shadow?.SetObjectFloatParam(part);
    }
}
