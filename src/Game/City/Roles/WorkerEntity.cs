using Brimhold.Engine;

namespace Brimhold.Game.City;

/// <summary>A simpler worker, for templates that carry one themselves. Nothing in the client makes it, and it rests until it is given a role.</summary>
public class WorkerEntity : InnerCityRoleEntity
{
    public new enum AIState
    {
        Idle = 0,
        Move = 1,
        Work = 2,
        None = 3,
    }

    private const float Speed = 20;
    private static readonly int idleState = Animator.HashOf("jianzao_idle"), walkState = Animator.HashOf("jianzao_walk"), workState = Animator.HashOf("jianzao_attack");

    public new AIState aiState => GetNode() is null ? AIState.None : base.aiState switch
    {
        InnerCityRoleEntity.AIState.Idle => AIState.Idle,
        InnerCityRoleEntity.AIState.Work => AIState.Work,
        _ => AIState.Move,
    };

    public override void Init(InnerCityRole worker)
    {
        base.Init(worker);
        SetSpeed(Speed, Speed);
    }

    public void OnWork() => OnWork(true);

    private protected override int StateFor(InnerCityRoleEntity.AIState state) => state switch
    {
        InnerCityRoleEntity.AIState.Idle => idleState,
        InnerCityRoleEntity.AIState.Work => workState,
        _ => walkState,
    };
}
