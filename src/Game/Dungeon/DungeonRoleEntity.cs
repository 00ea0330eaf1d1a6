using Brimhold.Engine;
using Brimhold.Toolkit.Audio;
using Brimhold.Toolkit.Resources;
using GameApp.Battle;

namespace GameApp.Dungeon;

/// <summary>A role's part in the player's party.</summary>
public enum TeamMemberType
{
    None = 0,
    Leader = 1,
    Follower = 2,
}

/// <summary>
/// What a dungeon shows of a role: a model chosen by name, a shadow, walks over the navigation mesh and their steps. <see cref="DungeonManager"/>
/// lends it out again and again, so whatever was asked for before the last <see cref="Clear"/> goes back to its pool.
/// </summary>
public class DungeonRoleEntity : Behaviour
{
    private const string Shadow = "model_shadow", MoveClip = "Move", MoveParameter = "IsMoving";

    /// <summary>A foot touches the ground a little before each half of the movement ends.</summary>
    private const float StepsPerClip = 0.49f;

    /// <summary>Model and shadow hang there. Scaled by the role's size.</summary>
    public Transform? plane;

    public NavAgent? agent;

    /// <summary>What rooms notice: on for the party's leader alone.</summary>
    public BoxCollider? collider;

    private readonly RoleShadow shadow = new(0.01f);
    private GameObject? _model;
    private Animator? _animator;

    /// <summary>Between <see cref="Init"/> and <see cref="Clear"/>.</summary>
    private bool _bRun;

    private int _id;
    private string _roleName = "", _actionName = "", _audioMove = "";
    private bool _active;
    private int _mapId, _matIndex;
    private bool _moveUpdate;

    /// <summary>It was put elsewhere on its way, and so the way is over.</summary>
    private bool isPut;

    private bool _playAudioMove;

    /// <summary>Seconds between two steps. Nothing is heard unless it is above 0.</summary>
    private float _audioMoveInterval = -1;

    private float _currentTime;

    /// <summary>Grows with each <see cref="Clear"/>.</summary>
    private int life;

    public bool IsActive => _active;

    /// <summary>Whether it walks a path by itself.</summary>
    public bool IsNavMoving() => _moveUpdate;

    public int GetID() => _id;

    /// <param name="mapId">The scene whose tint the model gets.</param>
    /// <param name="audioMove">The sound of a step; none if empty.</param>
    public void Init(int id, string roleName, float size, int mapId, int matIndex, string? audioMove, float shadowScale)
    {
        (_id, _roleName) = (id, roleName);
        (_mapId, _matIndex, _audioMove) = (mapId, matIndex, audioMove ?? "");
        _active = _bRun = true;
        if (agent)
            agent.enabled = true;
        if (plane)
        {
            plane.LocalScale = new Vector3(size, size, size);
            // What hangs there takes it over.
            plane.GameObject.Layer = GameObject.Layer;
        }
        GameObject.SetActive(_active);
        shadow.Begin(shadowScale);
        InitShadow();
        ShowModel();
    }

    public void Clear()
    {
        // The model's next role would begin by running on the spot.
        PlayMoveAction(false);
        _id = 0;
        _active = _moveUpdate = false;
        GameObject.SetActive(false);
        _roleName = _actionName = "";
        if (agent)
            agent.enabled = false;
        // Else a room would take the next role for the leader.
        SetTeamMemberType(TeamMemberType.None);
        Release();
    }

    public void SetTeamMemberType(TeamMemberType type)
    {
        if (collider)
            collider.enabled = type == TeamMemberType.Leader;
    }

    public void ShowModel()
    {
        if (_model)
            return;
        var asked = life;
        Borrowed.Ask(_roleName, true, model =>
        {
            if (asked != life || !_bRun || !plane || _model)
            {
                Borrowed.Return(model);
                return;
            }
            Borrowed.Hang(model, plane);
            _model = model;
            model.SetActive(true);
            if (model.GetComponent<BattleModel>() is { } look)
                look.SetMatColor(_matIndex, _mapId);
            _animator = model.GetComponentInChildren<Animator>(true);
            if (!_animator)
                return;
            // Who is hidden for a while goes on with what he did.
            _animator.KeepsState = true;
            if (_actionName.Length > 0)
                _animator.Play(_actionName);
            if (_audioMove.Length > 0)
                MeasureSteps();
            // It may have set out before it could be seen.
            if (_moveUpdate)
                PlayMoveAction(true);
        });
    }

    public void InitShadow() => shadow.Ask(Shadow, plane);

    public void SetShadowActive(bool value) => shadow.SetActive(value);

    public void SetShadowScale(float scale) => shadow.SetScale(scale);

    /// <summary>Plays a state of the model's animator, now or once the model is there.</summary>
    public void Play(string? actionName)
    {
        _actionName = actionName ?? "";
        if (_animator && _actionName.Length > 0)
            _animator.Play(_actionName);
    }

    /// <summary>Lets it step out or stand, wherever it is. The first step is heard one interval later.</summary>
    public void PlayMoveAction(bool bMove)
    {
        if (bMove == _playAudioMove || !_animator)
            return;
        _animator.SetFloat(MoveParameter, bMove ? 1 : -1);
        _playAudioMove = bMove;
        if (bMove)
            _currentTime = 0;
    }

    /// <summary>Walks to a point of the ground, which is at height 0, or is put there when it doesn't stand on the navigation mesh.</summary>
    public void NavMove(float posX, float posY, float posZ)
    {
        if (!agent || !_active)
            return;
        agent.enabled = true;
        if (!agent.IsOnMesh)
        {
            EngineLog.Warn($"Id={_id} SetDestination can only be called on an active agent that has been placed on a NavMesh.");
            SetRolePos(posX, posY, posZ);
            return;
        }
        agent.IsStopped = false;
        if (!agent.SetGoal(new Vector3(posX, 0, posZ)))
            return;
        (_moveUpdate, isPut) = (true, false);
        PlayMoveAction(true);
    }

    /// <summary>Ends the walk. Whoever stops it also ends the movement of the legs, by <see cref="PlayMoveAction"/>.</summary>
    public void StopNavMove()
    {
        if (!agent)
            return;
        _moveUpdate = false;
        if (!agent.IsOnMesh)
            return;
        agent.IsStopped = true;
        agent.ResetPath();
        agent.Velocity = default;
    }

    public void SetActive(bool isActive)
    {
        if (isActive == _active)
            return;
        _active = isActive;
        GameObject.SetActive(isActive);
        // While it was hidden its agent has forgotten the way.
        if (isActive && _moveUpdate && !isPut && agent)
            agent.SetGoal(agent.Goal);
    }

    public void SetRolePos(float posX, float posY, float posZ)
    {
        var place = new Vector3(posX, posY, posZ);
        Transform.Position = place;
        isPut = true;
        if (agent)
            agent.Warp(place);
    }

    /// <param name="dirY">Degrees about the vertical.</param>
    public void SetRoleDir(float dirY) => Transform.Rotation = Quaternion.Euler(0, dirY, 0);

    protected override void Awake() => Clear();

    protected override void OnDestroy() => Release();

    protected override void Update()
    {
        if (_moveUpdate && agent && HasArrived(agent))
        {
            PlayMoveAction(false);
            agent.IsStopped = true;
            agent.ResetPath();
            _moveUpdate = false;
            if (DungeonManager.HasInstance() && DungeonManager.Instance.NeedNavigateFinishEvent)
                DungeonManager.Instance.CallFunc((int)LuaEventDefine.NavigateFinish, _id);
        }
        if (!_playAudioMove || _audioMoveInterval <= 0)
            return;
        _currentTime += Time.DeltaTime;
        if (_currentTime < _audioMoveInterval)
            return;
        _currentTime = 0;
        AudioHelper.PostEventByName(_audioMove, GameObject);
    }

    private static bool HasArrived(NavAgent agent) =>
        !agent.IsPending && agent.RemainingDistance <= agent.StoppingDistance && (!agent.HasPath || agent.Velocity == Vector3.Zero);

    private void MeasureSteps()
    {
        foreach (var clip in _animator!.Controller?.Clips ?? [])
        {
            if (clip.Name == MoveClip)
                _audioMoveInterval = clip.Length * StepsPerClip;
        }
    }

    /// <summary>Model and shadow go back, also those that are still on their way.</summary>
    private void Release()
    {
        _bRun = false;
        life++;
        if (_animator)
            _animator.KeepsState = false;
        _animator = null;
        Borrowed.Return(_model);
        _model = null;
        shadow.Return();
        (_playAudioMove, _audioMoveInterval, _currentTime, _audioMove) = (false, -1, 0, "");
    }
}

/// <inheritdoc/>
public class OpenDungeonRoleEntity : DungeonRoleEntity;
