using System;
using Brimhold.Engine;
using Brimhold.Game.Tests.HexMap;
using Brimhold.Toolkit.Resources;
using GameApp.Dungeon;
using Quarn.Modular.Ioc;

namespace Brimhold.Game.Tests.Dungeon;

/// <summary>A dungeon of one large room without content: <see cref="Things"/> lends its roles, and models that can run.</summary>
internal sealed class DungeonStage : IDisposable
{
    private readonly Stage stage = new();
    private readonly LuaHost lua = new();

    public DungeonStage()
    {
        IoCRepository.Instance.Bind<IAssetPoolService>(Things);
        Things.Makers["DungeonRolePrefab"] = Things.Makers["DungeonEnemyPrefab"] = static () => MakeRole();
        Things.Makers["Knight"] = Things.Makers["Robber"] = static () => MakeModel();
        Navigation.Add(new NavMesh([new(-50, 0, -50), new(-50, 0, 50), new(50, 0, 50), new(50, 0, -50)], [0, 1, 2, 0, 2, 3]));
        lua.Run("heard = {}", "test");
    }

    public LentThings Things { get; } = new();

    /// <summary>What the scripts have heard since the last question, each as number of the moment and of who or what it is about.</summary>
    public string Heard => (string)lua.Run("local all = table.concat(heard, ' ') heard = {} return all", "test")[0]!;

    public static DungeonRoleEntity AddRole(int id, float x = 0, float z = 0, string model = "Knight")
    {
        DungeonUtility.AddRole(id, model, 1, 1, 0, "", 1);
        DungeonUtility.SetRolePos(id, x, 0, z);
        return Find(id)!;
    }

    public static DungeonRoleEntity? Find(int id) => DungeonUtility.GetRoleObj(id)?.GetComponent<DungeonRoleEntity>();

    public static bool Runs(DungeonRoleEntity role) => role.GetComponentInChildren<Animator>()!.GetFloat("IsMoving") > 0;

    public void Listen(int moment, string name = "") =>
        DungeonUtility.RegisterFunc(moment, (LuaFunction)lua.Run($"return function(id) heard[#heard + 1] = '{name}{moment}:' .. id end", "test")[0]!);

    public void Frame(int count = 1, float delta = Time.FixedStep) => stage.Frame(count, delta);

    public void Dispose()
    {
        IoCRepository.Instance.UnBind<IAssetPoolService>();
        lua.Dispose();
        stage.Dispose();
    }

    private static GameObject MakeRole()
    {
        var made = new GameObject("Role", typeof(BoxCollider), typeof(NavAgent), typeof(DungeonRoleEntity));
        var role = made.GetComponent<DungeonRoleEntity>()!;
        role.collider = made.GetComponent<BoxCollider>();
        role.collider!.enabled = false;
        role.agent = made.GetComponent<NavAgent>();
        (role.agent!.Speed, role.agent.Acceleration) = (40, 1000);
        role.plane = new GameObject("Plane").Transform;
        role.plane.SetParent(made.Transform, false);
        return made;
    }

    private static GameObject MakeModel()
    {
        var made = new GameObject("Model", typeof(Animator));
        var move = new AnimatorState { name = "Move", clip = new AnimationClip("Move", 0.8f, true) };
        made.GetComponent<Animator>()!.Controller =
            new AnimatorController("Moves", [new AnimatorLayer { states = [move] }], new AnimatorParameter { name = "IsMoving", kind = ParameterKind.Float });
        return made;
    }
}
