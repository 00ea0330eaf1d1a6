using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Game.Gestures;
using Quarn.Runtime;

namespace GameApp.Dungeon;

/// <summary>Leads the player's party: its leader goes where the player drags, and the others follow him in a file.</summary>
public class DungeonPlayerMovement : MonoSingleton<DungeonPlayerMovement>
{
    /// <summary>Below it there is no drag. It is a squared length.</summary>
    private const float LeastMovement = 1e-10f;

    /// <summary>Rotations whose product is above it are the same.</summary>
    private const float SameRotation = 0.999999f;

    /// <summary>Units per second, for a direction of length 1.</summary>
    public float speed = 15;

    /// <summary>Degrees per second.</summary>
    public float rotationSpeed = 300;

    /// <summary>How far each follower stays behind the one ahead of him.</summary>
    public float followDistance = 3;

    /// <summary>The drag of this frame.</summary>
    private Vector3 _movement;

    private bool _isMoving, _enableMove;
    private DungeonRoleEntity? _leader;
    private readonly List<DungeonRoleEntity> _followers = [];

    /// <summary>Hears of a drag. It lasts for one frame, so whoever drags tells it in each.</summary>
    public void OnMove(Vector3 direction) => _movement = direction;

    /// <summary>Whether the player steers.</summary>
    public void EnableMove(bool enable)
    {
        if (enable == _enableMove)
            return;
        _enableMove = enable;
        if (enable)
        {
            InputDispatcher.Instance.SceneGesture.onMoveAction += OnMove;
            return;
        }
        if (InputDispatcher.HasInstance())
            InputDispatcher.Instance.SceneGesture.onMoveAction -= OnMove;
        EndDrag();
    }

    /// <summary>Makes one of the player's roles the leader and all others who are active his followers.</summary>
    public void SetLeader(int id)
    {
        Forget();
        var roles = DungeonManager.Instance.GetAllRole(RoleType.OurSide);
        if (!roles.ContainsKey(id))
        {
            EngineLog.Error($"SetLeader找不到id={id}的角色");
            return;
        }
        foreach (var role in roles.Values)
        {
            if (role.GetID() == id)
            {
                _leader = role;
                role.SetTeamMemberType(TeamMemberType.Leader);
            }
            else if (role.GetID() > 0 && role.IsActive)
            {
                _followers.Add(role);
                role.SetTeamMemberType(TeamMemberType.Follower);
            }
        }
    }

    /// <summary>Lets the followers walk to their places in a straight file behind the leader.</summary>
    public void GatherTeam(float distance)
    {
        if (!_leader)
            return;
        for (var i = 0; i < _followers.Count; i++)
            SendBehind(_followers[i], _leader, distance * (i + 1));
    }

    public void RemoveRole(int id)
    {
        if (_leader && _leader.GetID() == id)
            _leader = null;
        var place = _followers.FindIndex(role => role.GetID() == id);
        if (place >= 0)
            _followers.RemoveAt(place);
    }

    public void ExitWorld()
    {
        EnableMove(false);
        Forget();
    }

    /// <summary>What happens in each frame while the player steers.</summary>
    public void Step()
    {
        if (!_leader)
            return;
        _isMoving = _leader.IsNavMoving();
        if (_movement.SqrLength >= LeastMovement)
        {
            if (_isMoving)
                _leader.StopNavMove();
            Steer(_leader.Transform);
            _isMoving = true;
        }
        _leader.PlayMoveAction(_isMoving);
        _movement = default;
        if (!_isMoving)
            return;
        var ahead = _leader;
        foreach (var follower in _followers)
        {
            // The file closes up when somebody has dropped out.
            if (!follower.IsActive)
                continue;
            SendBehind(follower, ahead, followDistance);
            ahead = follower;
        }
    }

    protected override void OnDispose() => ExitWorld();

    protected override void Update()
    {
        if (!_enableMove)
            return;
        // Doors and rooms notice the leader in the frame in which he comes.
        if (_leader)
            PhysicsWorld.Step(Time.DeltaTime);
        Step();
    }

    private static void SendBehind(DungeonRoleEntity role, DungeonRoleEntity ahead, float distance)
    {
        var place = ahead.Transform.Position - ahead.Transform.Forward * distance;
        role.NavMove(place.x, place.y, place.z);
    }

    private void Steer(Transform leader)
    {
        leader.Position += _movement * speed * Time.DeltaTime;
        var wanted = Quaternion.LookRotation(_movement);
        var isTurned = MathF.Abs(Quaternion.Dot(leader.Rotation, wanted)) > SameRotation;
        leader.Rotation = isTurned ? wanted : Quaternion.RotateTowards(leader.Rotation, wanted, rotationSpeed * Time.DeltaTime);
    }

    /// <summary>Whoever was dragged stands, unless he walks a path.</summary>
    private void EndDrag()
    {
        _movement = default;
        if (_leader && !_leader.IsNavMoving())
            _leader.PlayMoveAction(false);
    }

    private void Forget()
    {
        EndDrag();
        if (_leader)
            _leader.SetTeamMemberType(TeamMemberType.None);
        _leader = null;
        _followers.Clear();
    }
}
