using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Game.Tests.Crowds;
using Brimhold.Game.Troops;
using Quarn.Modular.Ioc;

namespace Brimhold.Game.Tests.Troops;

/// <summary>Soldiers, the service that moves troops, and a script that writes down what it is told.</summary>
internal sealed class TroopStage : IDisposable
{
    private readonly JobModule jobs = new();

    public TroopStage(int width = 0, int height = 0)
    {
        Crowds = new CrowdStage(width, height);
        Crowds.Camera.Transform.SetPositionAndRotation(new Vector3(0, 40, -40), Quaternion.Euler(45, 0, 0));
        IoCRepository.Instance.Bind<JobModule>(jobs);
        jobs.Init();
        jobs.Start();
        Crowds.Files.Updates.Add(_ => jobs.LateUpdate());
        foreach (var isNew in new[] { false, true })
            Listen(isNew, (id, result) => Told.Add((id, result)));
    }

    public CrowdStage Crowds { get; }

    /// <summary>Each end of a step: the troop's id, and whether it was done.</summary>
    public List<(int Id, bool Done)> Told { get; } = [];

    public TroopMoveServer Server => (TroopMoveServer)jobs.GetServer(JobServerType.TroopMove)!;

    public static void Listen(bool isNew, Action<int, bool> step)
    {
        if (isNew)
            NewWorldObjsMgr.Instance.SetMarchStepComplete((_, id, result) => step(id, result));
        else
            WorldObjsMgr.Instance.SetMarchStepComplete((_, id, result) => step(id, result));
    }

    /// <summary>A troop in view, whose cells are ten units wide.</summary>
    public static TroopEntityBase AddTroop(int id, bool isNew, Vector3 place = default)
    {
        var made = isNew ? OpenNewTroopEntity.CreateTroopObject("Troop", null) : OpenTroopEntity.CreateTroopObject("Troop", null);
        var troop = made.GetComponent<TroopEntityBase>()!;
        troop.WorldPositionToHexPosition = at => new Vector2Int((int)MathF.Floor(at.x / 10), (int)MathF.Floor(at.z / 10));
        troop.Init(id, 1, false, 0, false);
        troop.SetCurrent(place, 0, false);
        return troop;
    }

    public static int AddSoldier(TroopEntityBase troop, float x, float z)
    {
        var soldier = troop.CreateSoldier();
        troop.SetSoldierShowInfo(soldier, "Spearman", x, 0, z, 0, 0, 0, 1, true);
        return soldier;
    }

    public void Frame(int count = 1, float delta = 0.05f) => Crowds.Frame(count, delta);

    public void Dispose()
    {
        Crowds.Dispose();
        jobs.Dispose();
        IoCRepository.Instance.UnBind<JobModule>();
    }
}
