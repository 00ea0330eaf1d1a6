using System.Collections.Generic;
using System.Globalization;
using Brimhold.Engine;
using Brimhold.Toolkit.Resources;
using GameApp.Battle;
using Quarn.Runtime;

namespace GameApp.Dungeon;

/// <summary>Whose side a role is on.</summary>
public enum RoleType
{
    OurSide = 0,
    Enemy = 1,
}

/// <summary>
/// What scripts hear of a dungeon; they know the moments by their numbers. Not public, since another enumeration of that name is theirs.
/// </summary>
internal enum LuaEventDefine
{
    /// <summary>role</summary>
    NavigateFinish = 1,
    /// <summary>room</summary>
    RoomTriggerEnterEvent = 2,
    /// <summary>room</summary>
    RoomTriggerExitEvent = 3,
}

/// <summary>The roles of a dungeon by their numbers, which also tell their side, and what the scripts want to hear of them.</summary>
public class DungeonManager : MonoSingleton<DungeonManager>
{
    private const string RoleTemplate = "DungeonRolePrefab", EnemyTemplate = "DungeonEnemyPrefab";

    private static int _roleTypeDivide = 100000;
    private static GameObject? _roleRoot;

    private readonly Dictionary<int, DungeonRoleEntity> _dicRole = [], _dicEnemyRole = [];
    private readonly Dictionary<int, LuaFunction> _functions = [];
    private bool _bRun;

    /// <summary>Numbers above it are enemies. Who is there already stays on his side.</summary>
    public static int RoleTypeDivide { get => _roleTypeDivide; set => _roleTypeDivide = value; }

    /// <summary>Whether the scripts hear of roles that reach the end of their paths.</summary>
    public bool NeedNavigateFinishEvent { get; set; }

    public static RoleType GetRoleType(int id) => id > _roleTypeDivide ? RoleType.Enemy : RoleType.OurSide;

    /// <inheritdoc cref="DungeonRoleEntity.Init"/>
    public void AddRole(int id, string roleName, float size, int mapId, int matIndex, string? audioMove, float shadowScale) =>
        Borrowed.Ask(GetRoleType(id) == RoleType.Enemy ? EnemyTemplate : RoleTemplate, false, made =>
        {
            if (!_bRun || !_roleRoot || made.GetComponent<DungeonRoleEntity>() is not { } role)
            {
                Borrowed.Return(made);
                return;
            }
            DungeonUtility.RemoveRole(id);
            made.SetActive(true);
            // On the layer that its template has.
            made.Transform.SetParentEX(_roleRoot.Transform);
            made.Name = id.ToString(CultureInfo.InvariantCulture);
            GetRoleDic(id)[id] = role;
            role.Init(id, roleName, size, mapId, matIndex, audioMove, shadowScale);
        });

    public void RemoveRole(int id)
    {
        if (GetRoleDic(id).Remove(id, out var role))
            GiveBack(role);
    }

    public void SetRolePos(int id, float posX, float posY, float posZ) => Find(id)?.SetRolePos(posX, posY, posZ);

    /// <inheritdoc cref="DungeonRoleEntity.SetRoleDir"/>
    public void SetRoleDir(int id, float dirY) => Find(id)?.SetRoleDir(dirY);

    public void SetActive(int id, bool isActive) => Find(id)?.SetActive(isActive);

    public bool IsActive(int id) => Find(id)?.IsActive ?? false;

    /// <inheritdoc cref="DungeonRoleEntity.NavMove"/>
    public void RoleNavMove(int id, float posX, float posY, float posZ) => Find(id)?.NavMove(posX, posY, posZ);

    /// <inheritdoc cref="DungeonRoleEntity.StopNavMove"/>
    public void StopNavMove(int id) => Find(id)?.StopNavMove();

    public GameObject? GetRoleObj(int id) => Find(id)?.GameObject;

    public Transform? GetRoleTransform(int id) => Find(id)?.Transform;

    /// <summary>All roles on the side to which the number belongs.</summary>
    public Dictionary<int, DungeonRoleEntity> GetRoleDic(int id) => GetRoleType(id) == RoleType.Enemy ? _dicEnemyRole : _dicRole;

    /// <summary>The player's roles, whatever the side: nobody asks for the others.</summary>
    public Dictionary<int, DungeonRoleEntity> GetAllRole(RoleType roleType) => _dicRole;

    /// <summary>Keeps the first function of a number: to replace it, a script removes it first.</summary>
    public void RegisterFunc(int eventid, LuaFunction? func)
    {
        if (func is not null)
            _functions.TryAdd(eventid, func);
    }

    public void UnRegisterFunc(int eventid)
    {
        if (_functions.Remove(eventid, out var function))
            function.Dispose();
    }

    public LuaFunction? GetFunc(int eventid) => _functions.GetValueOrDefault(eventid);

    public void CallFunc(int eventid, int id) => GetFunc(eventid)?.As<System.Action<int>>()(id);

    public void CallFunc<T1>(int eventid, int id, T1 t1) => GetFunc(eventid)?.As<System.Action<int, T1>>()(id, t1);

    public void CallFunc<T1, T2>(int eventid, int id, T1 t1, T2 t2) => GetFunc(eventid)?.As<System.Action<int, T1, T2>>()(id, t1, t2);

    public void RemoveAllListeners()
    {
        foreach (var function in _functions.Values)
            function.Dispose();
        _functions.Clear();
    }

    /// <summary>Removes all roles. What the scripts have registered stays.</summary>
    public void ExitWorld()
    {
        NeedNavigateFinishEvent = false;
        foreach (var side in new[] { _dicRole, _dicEnemyRole })
        {
            foreach (var role in side.Values)
                GiveBack(role);
            side.Clear();
        }
    }

    protected override void OnInit()
    {
        _roleRoot = new GameObject("Role");
        _roleRoot.Transform.SetParentEX(Transform);
        _bRun = true;
    }

    protected override void OnDispose()
    {
        _bRun = false;
        ExitWorld();
        RemoveAllListeners();
        if (_roleRoot)
            EngineObject.DestroyNow(_roleRoot);
        _roleRoot = null;
    }

    private static void GiveBack(DungeonRoleEntity role)
    {
        if (!role)
            return;
        SkillMgr.Leave(role.Transform);
        role.Clear();
        Borrowed.Return(role.GameObject);
    }

    private DungeonRoleEntity? Find(int id) => GetRoleDic(id).TryGetValue(id, out var role) && role ? role : null;
}
