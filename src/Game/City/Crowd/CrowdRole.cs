/*
 * Walks a figure drawn through GPUSkinningManager along a list of points, one leg at a time. A
 * subclass calls MakeBody in its constructor; Move then stores the path and GoOn sends the body to
 * the first point that differs from where it stands. The body calls GoOn again after each leg,
 * until no point is left and a timer reports the end through MoveEndCallBack. pathList, next and
 * Way hold the state of the walk. Without a manager Body stays null: a walk then covers no ground,
 * but its end is still reported.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Crowds;
using Game.GPUSkinning;
using Quarn.Modular.Ioc;
using Quarn.Runtime.Driving.Time;

namespace Brimhold.Game.City;

/// <summary>A role that is drawn with its like: a figure of the crowd that moves itself, without an object in the scene.</summary>
public abstract class CrowdRole : InnerCityRole
{
    private const string ShadowModel = "gpu_model_shadow";
    private protected const string Idle = "Idle";
    private const float ShadowHeight = 1;

    private protected readonly GPUSkinningManager? _gpuSkinMgr = IoCRepository.Instance.Get<GPUSkinningManager>();
    private protected ModelEntityItem? Body { get; private set; }
    private protected ObjectEntityItem? Shadow { get; private set; }
    private protected MoveWay Way { get; private set; } = MoveWay.Walk;
    /// <summary>
    /// next is the index in pathList of the point to head for after the current leg; endTimer is 0
    /// while no end waits to be reported.
    /// </summary>
    private int next, endTimer;

    protected CrowdRole(Transform? parent, int id, Action? moveEndCallBack, Action<GameObject>? loadCompleteCallBack, bool isCheckHeight)
        : base(parent, id, moveEndCallBack, loadCompleteCallBack, isCheckHeight)
    {
    }

    private protected void MakeBody(string model, int materialType, float scale, float shadowScale, bool isShadowOnGround)
    {
        if (_gpuSkinMgr is null)
            return;
        Body = _gpuSkinMgr.CreateModelEntity();
        (Body.IsPlayer, Body.IsLightShadow, Body.MatType, Body.IsCheckHeight) = (false, false, materialType, IsCheckHeight);
        Body.ShowModel(model, null);
        Body.Activate = true;
        Body.Scale = new Vector3(scale, scale, scale);
        Body.PlayAnimator(Idle, 0);
        // This links the legs: each finished one calls GoOn, which starts the next.
        Body.MoveEndCallBack = GoOn;
        Body.SetObjectFloatParam(1);
        // The shadow is a child of the body, so Destroy removes only the body by its hash code.
        Shadow = Body.GetChild(false);
        Shadow.IsCheckHeight = isShadowOnGround;
        Shadow.ShowModel(ShadowModel, null);
        Shadow.Activate = true;
        Shadow.Rotation = Quaternion.Euler(90, 0, 0);
        Shadow.Scale = new Vector3(shadowScale, shadowScale, shadowScale);
        Shadow.SetObjectFloatParam(1);
        // Exactly on the ground, where it is put by itself, it would flicker.
        Shadow.PosOffset = new Vector3(0, ShadowHeight, 0);
        Body.Position = Vector3.Zero;
    }

    public override void SetPosition(Vector3 pos, bool forceUpdate)
    {
        // The shadow goes with the body.
        if (Body is not null)
            Body.Position = pos;
    }

    public override Vector3 GetPosition() => Body?.Position ?? Vector3.Zero;

    public override void SetRotation(Quaternion rot, bool forceUpdate)
    {
        if (Body is not null)
            Body.Rotation = rot;
    }

    public override Quaternion GetRotation() => Body?.Rotation ?? Quaternion.Identity;

    public override List<Vector3>? GetPaths(bool bAutoNew) => pathList ??= bAutoNew ? new List<Vector3>(16) : null;

    /// <summary>
    /// The list is kept, not copied, and GoOn empties it when the walk is over.
    /// </summary>
    public override void Move(List<Vector3> path, MoveWay moveWay, string? actionName)
    {
        // An end still waiting from the walk before would otherwise be reported during this one.
        DropEnd();
        pathList = path;
        if (path.Count <= 1 || Body is null)
        {
            EndSoon();
            return;
        }
        // He stands on the first point.
        (next, Way) = (1, moveWay);
        BeginWay(moveWay, actionName);
        GoOn();
    }

    public override void DoAction(string actionName, string? audioEvent, float playAudioTime, int audioRepeatCount, float audioDurationTime) =>
        Body?.PlayAnimator(actionName, 0, 1, false, playAudioTime, audioEvent, audioRepeatCount, null, audioDurationTime);

    public override void SetActionTime(float time) => Body?.SetActionTime(time);

    public override void SetActionSpeed(float speed) => Body?.SetSpeed(speed);

    public override void Stop()
    {
        base.Stop();
        DropEnd();
        next = 0;
        Body?.StopMove();
        Body?.PlayAnimator(Idle, 0);
    }

    public override void SetActive(bool active)
    {
        if (Body is not null)
            Body.Activate = active;
    }

    public override void Destroy()
    {
        base.Destroy();
        if (Body is not null)
            _gpuSkinMgr?.RemoveModelEntity(Body.GetHashCode());
        (Body, Shadow) = (null, null);
    }

    private protected float SpeedOf(MoveWay way) => way == MoveWay.Walk ? _speed : _runSpeed;

    /// <summary>
    /// Starts the animations of a walk. Move calls it once, after Way is set and before the first
    /// leg.
    /// </summary>
    private protected abstract void BeginWay(MoveWay way, string? actionName);

    /// <summary>
    /// From A with the path A, B, B, C the first call takes B and leaves next at 2. Arrived exactly
    /// on B, the second call skips the other B and takes C; the third finds next at 4 and ends the
    /// walk.
    /// </summary>
    private void GoOn()
    {
        while (Body is { } body && pathList is { } path && next < path.Count)
        {
            var point = path[next++];
            if (point.Equals(body.Position))
                continue;
            body.SetEntityMoveInfo(point, SpeedOf(Way));
            return;
        }
        pathList?.Clear();
        next = 0;
        EndSoon();
    }

    /// <summary>A walk that ends at once mustn't call back into the call that began it.</summary>
    private void EndSoon()
    {
        DropEnd();
        endTimer = TimerManager.Instance.AddTimer(0, _ =>
        {
            // Cleared before the callback, which may call Move: DropEnd there must find no timer,
            // and a number set there must not be overwritten.
            endTimer = 0;
            // Who has been sent elsewhere since then only waits for the new way.
            if (GetJobGuid() == 0)
                MoveEndCallBack?.Invoke();
        });
    }

    private void DropEnd()
    {
        if (endTimer != 0 && TimerManager.HasInstance())
            TimerManager.Instance.RemoveTimer(endTimer);
        endTimer = 0;
    }
}
