/*
 * Plays the same kind of fight twenty times and compares the managed memory in use after the last
 * with that after the second, which shows whether fights leave something behind. Run binds a
 * Lender as the pool of assets before the first fight, since the battle and skill managers get
 * their objects from it. Fight fills, drives and empties the managers, and Memory counts only
 * after that. Lender reuses returned objects by name, so a later fight can do with those of an
 * earlier one.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Resources;
using GameApp.Battle;
using Quarn.Modular.Ioc;

namespace Brimhold.Bench;

/// <summary>
/// Twenty fights in a row of ten against ten, who walk, are hit, change their looks and shoot two thousand times in each fight: the memory that
/// is in use after the last one, against that after the second.
/// </summary>
public static class BattleBench
{
    private const int Fighters = 20, Frames = 1000;
    private const float Step = 0.02f;

    public static void Run()
    {
        using var host = new EngineHost(new HostOptions { Graphics = false });
        IoCRepository.Instance.Bind<IAssetPoolService>(new Lender());
        // Indexed by the number of the fight, so place 0 stays empty.
        var used = new long[21];
        for (var fight = 1; fight < used.Length; fight++)
        {
            Fight(host, fight);
            used[fight] = Memory();
        }
        IoCRepository.Instance.UnBind<IAssetPoolService>();
        Console.WriteLine($"{(double)used[20] / used[2],6:0.00} times  the memory after the twentieth fight ({used[20] / 1024:N0} KiB), against that after the second");
    }

    private static void Fight(EngineHost host, int seed)
    {
        // The seed is the number of the fight, so fights differ from each other but repeat from
        // run to run.
        var random = new Random(seed);
        var (fight, skills) = (BattleMgr.Instance, SkillMgr.Instance);
        fight.BattleStart(false);
        for (var id = 1; id <= Fighters; id++)
        {
            // Even ids are knights and odd ones bandits, ten of each.
            fight.AddRole(id, id % 2 == 0 ? "Knight" : "Bandit", 0, 1, true, true, 1, null, 1, false);
            fight.AddRoleStaticEffect(id, "Knight", "Aura", 1);
        }
        for (var frame = 0; frame < Frames; frame++)
        {
            // The upper bound is exclusive, so this gives an id from 1 to 20.
            var id = random.Next(1, Fighters + 1);
            fight.RoleStartMove(id, frame, random.Next(40), 0, random.Next(40), 1);
            fight.SetRoleHurtEffect(id, true);
            fight.SetRoleModel(id, random.Next(2) == 0 ? "Knight" : "Bandit", random.Next(2));
            // Arrows take the odd ids and flames the even ones: frame 0 uses 1 and 2, frame 999
            // uses 1999 and 2000. No id comes twice in a fight.
            skills.CreateTrackBullet(frame * 2 + 1, "Arrow", "", fight.GetRoleTransform(id), null, default, default, 0, 0, 4, 0, null, null, 1);
            skills.CreatePosArea(frame * 2 + 2, "Flame", "", fight.GetRolePos(id), default, 0.5f, 0, null, null, false, 1);
            host.RunFrame(Step);
        }
        // Skills go before the roles, because the arrows were given the transforms of roles.
        skills.Clear();
        for (var id = 1; id <= Fighters; id++)
            fight.RemoveRole(id);
        fight.BattleEnd();
        host.RunFrame(Step);
    }

    private static long Memory()
    {
        // The first collection finds dead objects that have finalizers, the wait lets those run,
        // and the forced count collects once more what they released.
        GC.Collect();
        GC.WaitForPendingFinalizers();
        return GC.GetTotalMemory(true);
    }

    /// <summary>Lends bare objects and keeps those that come back, as the game's pools do.</summary>
    private sealed class Lender : IAssetPoolService
    {
        private readonly Dictionary<string, Stack<GameObject>> idle = [];
        /// <summary>
        /// Remembers under which name an object was made, so that it returns to the right stack. An
        /// entry stays while its object is lent out again and again.
        /// </summary>
        private readonly Dictionary<int, string> names = [];

        /// <summary>
        /// Calls back before it returns, whatever bAsync says, with an idle object if there is one
        /// and a new one otherwise. Without a callback nothing is popped or made, as the argument
        /// is then not evaluated.
        /// </summary>
        public void RequestAsset(
            string name, bool bAsync, Action<EngineObject?>? callback, Type? type = null, ResourceLoadType eLoadType = ResourceLoadType.NormalLoad,
            int nPreloadCnt = 1) => callback?.Invoke(PopPreloadGO(name) ?? Make(name));

        public void RequestAssetAcrossFrames(string name, bool bAsync, Action<EngineObject?>? callback, Type? type = null) => RequestAsset(name, bAsync, callback);

        public GameObject? PopPreloadGO(string name) => idle.TryGetValue(name, out var waiting) && waiting.TryPop(out var found) ? found : null;

        /// <summary>
        /// Ignores null and whatever is not a GameObject. An object that Make did not make has no
        /// entry in names, and the lookup throws.
        /// </summary>
        public void RecyleAsset(EngineObject? obj)
        {
            if (obj is not GameObject back)
                return;
            back.Transform.SetParent(null, false);
            var name = names[back.InstanceId];
            if (!idle.TryGetValue(name, out var waiting))
                idle[name] = waiting = [];
            waiting.Push(back);
        }

        public bool DeleteByOutSide(EngineObject? obj) => false;

        private GameObject Make(string name)
        {
            // The name decides the components: "Arrow", "Flame" and "Aura" fall to the last case
            // and get a SkillCollect.
            var made = name switch
            {
                "BattleRolePrefab" => new GameObject(name, typeof(BattleRoleEntity)),
                "BattleSkillPrefab" => new GameObject(name, typeof(BattleSkillEntity)),
                "Knight" or "Bandit" => new GameObject(name, typeof(SkinnedMeshRenderer), typeof(BattleModel)),
                _ => new GameObject(name, typeof(SkillCollect)),
            };
            names[made.InstanceId] = name;
            // Each object gets this child, which serves as the plane of a role or the root of a
            // skill.
            var below = new GameObject("Below").Transform;
            below.SetParent(made.Transform, false);
            if (made.GetComponent<BattleRoleEntity>() is { } role)
                role.plane = below;
            if (made.GetComponent<BattleSkillEntity>() is { } skill)
                skill.root = below;
            if (made.GetComponent<BattleModel>() is { } model)
                model.skinList = [new BattleModelSkin { skin = made.GetComponent<SkinnedMeshRenderer>(), matList = [new Material("Lit/Colour"), new Material("Lit/Colour")] }];
            return made;
        }
    }
}
