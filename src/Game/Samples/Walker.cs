using Brimhold.Engine;

namespace Brimhold.Game.Samples;

/// <summary>Lets a figure walk and stand as its agent does, with steps that fit the ground.</summary>
[Needs(typeof(NavAgent)), Needs(typeof(Animator))]
public sealed class Walker : Behaviour
{
    /// <summary>Units per second at which the clip's feet stay where they touch the ground.</summary>
    [Stored] private float strideSpeed = 1.75f;

    private NavAgent agent = null!;
    private Animator animator = null!;

    public NavAgent Agent => agent;

    public Animator Animator => animator;

    /// <summary>A figure that can walk, from the template of a model with bones.</summary>
    public static Walker Create(GameObject model, AnimatorController moves, Transform parent, Vector3 place, float turn)
    {
        var figure = Copy(model, parent);
        figure.Transform.Position = place;
        figure.Transform.Rotation = Quaternion.Euler(0, turn, 0);
        var walker = figure.AddComponent<Walker>();
        walker.animator.Controller = moves;
        // Not all in step.
        walker.animator.Play("Idle", 0, GameRandom.Value);
        return walker;
    }

    protected override void Awake()
    {
        agent = GetComponent<NavAgent>()!;
        animator = GetComponent<Animator>()!;
        agent.Radius = 0.26f;
        agent.Speed = strideSpeed;
    }

    protected override void Update()
    {
        var speed = agent.Velocity.Length;
        animator.SetFloat("Speed", speed);
        animator.Speed = speed > 0.3f ? speed / strideSpeed : 1;
    }
}
