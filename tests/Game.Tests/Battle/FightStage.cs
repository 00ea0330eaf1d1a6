using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Game.Tests.HexMap;
using Brimhold.Toolkit.Resources;
using GameApp.Audio;
using GameApp.Battle;
using Quarn.Modular.Ioc;

namespace Brimhold.Game.Tests.Battle;

/// <summary>A fight without content: every model and effect is a bare object that <see cref="Things"/> lends and counts.</summary>
internal sealed class FightStage : IDisposable
{
    public const float GridSize = 6.928203f;

    private readonly Stage stage = new();

    public FightStage()
    {
        IoCRepository.Instance.Bind<IAssetPoolService>(Things);
        Things.Makers["BattleRolePrefab"] = static () => MakeRole();
        Things.Makers["BattleSkillPrefab"] = static () => MakeSkill();
        foreach (var effect in new[] { "Arrow", "Flame", "Aura" })
            Things.Makers[effect] = static () => new GameObject("Effect", typeof(SkillCollect));
        BattleMgr.Instance.BattleStart(false);
        BattleMgr.Instance.BindRoleMoveComplete((id, walk) => Arrived.Add((id, walk)));
    }

    public LentThings Things { get; } = new();

    public List<(int Id, int Walk)> Arrived { get; } = [];

    public List<string> Ended { get; } = [];

    public static BattleMgr Fight => BattleMgr.Instance;

    public static SkillMgr Skills => SkillMgr.Instance;

    public static BattleRoleEntity AddRole(int id, string model = "Knight", int material = 0)
    {
        Fight.AddRole(id, model, material, 1, false, true, 1, null, 1, false);
        return Fight.GetRole(id)!;
    }

    public void Frame(int count = 1, float delta = Time.FixedStep) => stage.Frame(count, delta);

    public void Dispose()
    {
        IoCRepository.Instance.UnBind<IAssetPoolService>();
        stage.Dispose();
    }

    private static GameObject MakeRole()
    {
        var made = new GameObject("Role", typeof(BoxCollider), typeof(AudioBattle), typeof(BattleRoleEntity));
        var role = made.GetComponent<BattleRoleEntity>()!;
        role.plane = Below(made, "Plane");
        role.selfBox = made.GetComponent<BoxCollider>();
        return made;
    }

    private static GameObject MakeSkill()
    {
        var made = new GameObject("Skill", typeof(BattleSkillEntity));
        made.GetComponent<BattleSkillEntity>()!.root = Below(made, "Root");
        return made;
    }

    private static Transform Below(GameObject parent, string name)
    {
        var made = new GameObject(name).Transform;
        made.SetParent(parent.Transform, false);
        return made;
    }
}
