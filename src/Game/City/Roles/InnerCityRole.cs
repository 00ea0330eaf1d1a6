using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Game.Cutscene;
using Brimhold.Toolkit.Render;
using Brimhold.Toolkit.Resources;
using Quarn.Modular.Job;

namespace Brimhold.Game.City;

/// <summary>
/// Somebody who lives in the city. He is known from the moment he is made, and seen once his model has come: until then he keeps where
/// he is to stand, look and go. <see cref="NpcAIManager"/> knows him by his number.
/// </summary>
public abstract partial class InnerCityRole : ICutsceneObject
{
    private const string Container = "InnerCityRolePrefab";
    private const float TerrainDepth = 1000;
    private const int UsualSteps = 16;

    private readonly Transform? _parent;
    private readonly int _id;
    private readonly Action? _moveEndCallBack;
    private readonly Action<GameObject>? _loadCompleteCallBack;
    private readonly bool _isCheckHeight;
    private protected InnerCityRoleEntity? _entity;
    private protected GameObject? _roleContainer, _roleModel;
    private protected List<Vector3>? pathList;
    private protected int _idleHashId, _walkHashId, _runHashId, _workHashId;
    private protected string _audioEvent = "";
    private protected float _speed = 15, _runSpeed = 20;
    private Vector3 _worldPos, _dir = Vector3.Forward;
    private bool dirtyPos, dirtyDir, dirtyPath;
    private MoveWay dirtyMoveWay = MoveWay.Walk;
    private int m_nBindJobGuid;

    /// <summary>What was asked for before is for somebody who has gone.</summary>
    private protected bool IsGone { get; private set; }

    /// <param name="moveEndCallBack">Called each time a walk has ended.</param>
    /// <param name="loadCompleteCallBack">Gets what he stands in, once he is seen.</param>
    /// <param name="isCheckHeight">Whether he stands on the ground, whatever height he is given.</param>
    protected InnerCityRole(Transform? parent, int id, Action? moveEndCallBack, Action<GameObject>? loadCompleteCallBack, bool isCheckHeight)
    {
        (_parent, _id, _isCheckHeight) = (parent, id, isCheckHeight);
        (_moveEndCallBack, _loadCompleteCallBack) = (moveEndCallBack, loadCompleteCallBack);
    }

    internal int IdleState => _idleHashId;

    internal int WalkState => _walkHashId;

    internal int RunState => _runHashId;

    internal int WorkState => _workHashId;

    /// <summary>Heard at his steps; empty for none.</summary>
    internal string StepSound => _audioEvent;

    internal float WalkSpeed => _speed;

    internal float RunSpeed => _runSpeed;

    internal bool IsCheckHeight => _isCheckHeight;

    private protected Action? MoveEndCallBack => _moveEndCallBack;

    public int GetID() => _id;

    /// <summary>Asks for the container and then for the model.</summary>
    public virtual void Init() => Borrowed.Ask(Container, false, container =>
    {
        if (IsGone)
        {
            Borrowed.Return(container);
            return;
        }
        _roleContainer = container;
        container.SetActive(true);
        container.Transform.SetParent(_parent, false);
        LoadModel();
    });

    public virtual void LoadModel()
    {
    }

    /// <param name="forceUpdate">At once, instead of with the next step.</param>
    public virtual void SetPosition(Vector3 pos, bool forceUpdate)
    {
        if (!m_bHold && _isCheckHeight)
            pos.y = HeightAt(pos);
        (_worldPos, dirtyPos) = (pos, true);
        if (forceUpdate)
            ApplyNow();
    }

    public virtual Vector3 GetPosition() => _worldPos;

    /// <inheritdoc cref="SetPosition"/>
    public virtual void SetDir(Vector3 dir, bool forceUpdate)
    {
        (_dir, dirtyDir) = (dir.SqrLength > 0 ? dir : Vector3.Forward, true);
        if (forceUpdate)
            ApplyNow();
    }

    public virtual Vector3 GetDir() => _dir;

    /// <inheritdoc cref="SetPosition"/>
    public virtual void SetRotation(Quaternion rot, bool forceUpdate) => SetDir(rot * Vector3.Forward, forceUpdate);

    public virtual Quaternion GetRotation() => Quaternion.LookRotation(_dir);

    /// <summary>The list to be filled for <see cref="Move"/>; it is used again for each walk.</summary>
    public virtual List<Vector3>? GetPaths(bool bAutoNew)
    {
        if (_entity)
            return _entity.GetMoveAI()?.pathList;
        return pathList ??= bAutoNew ? new List<Vector3>(UsualSteps) : null;
    }

    /// <param name="actionName">What he plays on his way, where his kind can choose.</param>
    public virtual void Move(List<Vector3> path, MoveWay moveWay, string? actionName)
    {
        if (_entity)
        {
            Walk(_entity, path, moveWay);
            return;
        }
        (pathList, dirtyPath, dirtyMoveWay) = (path, true, moveWay);
    }

    public virtual void OnMoveEnd()
    {
        Stop();
        _moveEndCallBack?.Invoke();
    }

    /// <summary>He has gone his whole way. Who has been sent elsewhere since then only waits for the new one.</summary>
    internal void OnWayEnd()
    {
        if (m_nBindJobGuid == 0)
            OnMoveEnd();
    }

    /// <summary>Who goes round something doesn't finish a leg that leads into it first.</summary>
    internal void TurnBackFrom(Func<Vector3, bool> isBlocked)
    {
        if (_entity && _entity.GetMoveAI() is { LegEnd: { } end } move && isBlocked(end))
            move.EndLeg();
    }

    /// <summary>Holds him up or lets him go on, where his kind can wait on the way.</summary>
    public virtual void SetMoveBlock(bool block)
    {
    }

    public virtual void DoAction(bool isLoop)
    {
        if (_entity)
            _entity.OnWork(isLoop);
    }

    /// <param name="playAudioTime">Seconds into the movement; below 0 there is no sound.</param>
    public virtual void DoAction(string actionName, string? audioEvent, float playAudioTime, int audioRepeatCount, float audioDurationTime)
    {
    }

    public virtual void SetActionTime(float time)
    {
    }

    public virtual void SetActionSpeed(float speed)
    {
    }

    public virtual void OnSetHold(bool hold)
    {
    }

    public virtual void DoPartAction(
        int partType, string actionName, bool isOneTime, string? audioEvent, float playAudioTime, int audioRepeatCount, float audioDurationTime)
    {
    }

    public virtual void StopAction()
    {
    }

    /// <summary>He stands where he is, and nobody is told.</summary>
    public virtual void Stop()
    {
        SetJobGuid(0);
        if (_entity)
            _entity.OnStop(false);
        dirtyPath = false;
        pathList?.Clear();
    }

    /// <param name="cb">Gets his number.</param>
    public virtual void FadeIn(float time, Action<int>? cb)
    {
        if (_entity)
            _entity.OnFadeIn(time, cb);
    }

    /// <inheritdoc cref="FadeIn"/>
    public virtual void FadeOut(float time, Action<int>? cb)
    {
        if (_entity)
            _entity.OnFadeOut(time, cb);
    }

    public virtual void SetActive(bool active)
    {
        if (_entity)
            _entity.OnSetActive(active);
    }

    /// <summary>Fading needs materials that can be seen through.</summary>
    public virtual void ChangeMaterialQueue(bool isTransparent)
    {
    }

    /// <param name="speed">World units in a second.</param>
    public virtual void SetSpeed(float speed, float runSpeed)
    {
        (_speed, _runSpeed) = (speed, runSpeed);
        if (_entity)
            _entity.SetSpeed(speed, runSpeed);
    }

    /// <summary>Binds the search for his way; the one before is given up.</summary>
    public void SetJobGuid(int jobGuid)
    {
        if (jobGuid == m_nBindJobGuid)
            return;
        AJobSystem.jobSystem?.AbortJob(m_nBindJobGuid);
        m_nBindJobGuid = jobGuid;
    }

    /// <returns>0 when no search is under way.</returns>
    public int GetJobGuid() => m_nBindJobGuid;

    public virtual void Destroy()
    {
        Stop();
        (ActByCutscene, IsGone) = (false, true);
        if (_entity)
            _entity.Leave();
        Borrowed.Return(_roleModel);
        Borrowed.Return(_roleContainer);
        (_entity, _roleModel, _roleContainer) = (null, null, null);
    }

    /// <summary>Brings the figure to where he is to stand, look and go.</summary>
    internal void Apply(InnerCityRoleEntity entity)
    {
        var place = entity.Transfrom;
        if (dirtyPos)
        {
            place.Position = _worldPos;
            dirtyPos = false;
            entity.PlaceShadow();
        }
        if (dirtyDir)
        {
            place.Rotation = Quaternion.LookRotation(_dir with { y = 0 });
            dirtyDir = false;
        }
        if (!dirtyPath || pathList is not { Count: > 0 } path)
            return;
        var way = dirtyMoveWay;
        (dirtyPath, dirtyMoveWay) = (false, MoveWay.Walk);
        Walk(entity, path, way);
    }

    internal static float HeightAt(Vector3 place)
    {
        SceneTerrainUtil.GetTerrainHeight(place, out var height, TerrainDepth);
        return height;
    }

    /// <summary>Asks for the model. Whoever left in the meantime gives it back.</summary>
    private protected void AskModel(string name, float scale, Action<GameObject>? prepare, Action<GameObject>? shown)
    {
        Borrowed.Ask(name, true, model =>
        {
            if (IsGone || _roleContainer is not { IsDestroyed: false } container)
            {
                Borrowed.Return(model);
                return;
            }
            _roleModel = model;
            model.SetActive(true);
            var place = model.Transform;
            place.SetParent(container.Transform, false);
            (place.LocalPosition, place.LocalRotation) = (Vector3.Zero, Quaternion.Identity);
            container.Transform.LocalScale = new Vector3(scale, scale, scale);
            prepare?.Invoke(model);
            _entity = container.GetComponent<InnerCityRoleEntity>() ?? container.AddComponent<InnerCityRoleEntity>();
            _entity.Init(this);
            _loadCompleteCallBack?.Invoke(container);
            shown?.Invoke(model);
        });
    }

    private static void Walk(InnerCityRoleEntity entity, List<Vector3> path, MoveWay way)
    {
        if (way == MoveWay.Run)
            entity.OnRun(path, 1);
        else
            entity.OnMove(path, 1);
    }

    private void ApplyNow()
    {
        if (_entity)
            Apply(_entity);
    }
}
