using System;
using Brimhold.Engine;

namespace GameApp.Dungeon;

/// <summary>A simple enemy of a mini battle: it strolls inside a circle until it gets somebody to chase.</summary>
public class EnemyEasyAI : Behaviour
{
    /// <summary>So near it has arrived.</summary>
    private const float Near = 0.1f;

    private const int LongestRest = 2;
    private const int Chances = 10, ChancesToRest = 4;

    private static readonly Vector3 nowhere = Vector3.One * float.NegativeInfinity;

    /// <summary>For the scripts.</summary>
    public float MinDistance = 5;

    /// <summary>The middle of the circle in which it strolls.</summary>
    public Vector3 centerPosi;

    public float MoveRadius = 3;

    /// <summary>It pays no heed to a target that is further away.</summary>
    public float AlertRadius = 3;

    /// <summary>So near to its target it stands.</summary>
    public float AttackRadius = 3;

    /// <summary>Units per second.</summary>
    public float Speed = 1;

    public Transform? Target;

    /// <summary>To the target, in the last frame; 0 without one.</summary>
    public float Distance;

    /// <summary>Its first frame has passed.</summary>
    public bool isInited;

    /// <summary>Where it goes; negative infinity for nowhere.</summary>
    public Vector3 randomRunToPosi = nowhere;

    /// <summary>Seconds that it still stands.</summary>
    public float idleTime;

    public AIState aiState;

    public enum AIState
    {
        Patrol = 0,
        Pursue = 1,
        Back = 2,
    }

    /// <param name="roleTarget">null sends it back into its circle.</param>
    public void SetTarget(Transform? roleTarget)
    {
        if (ReferenceEquals(roleTarget, Target))
            return;
        Target = roleTarget;
        idleTime = 0;
        (aiState, randomRunToPosi) = roleTarget ? (AIState.Pursue, nowhere) : (AIState.Back, GetRandomPosi());
    }

    /// <summary>Chooses between a stroll and a rest.</summary>
    public void ContinueNext()
    {
        aiState = AIState.Patrol;
        if (Random.Shared.Next(Chances) < ChancesToRest)
        {
            (idleTime, randomRunToPosi) = (Random.Shared.NextSingle() * LongestRest, nowhere);
            return;
        }
        (idleTime, randomRunToPosi) = (0, GetRandomPosi());
        Face(randomRunToPosi);
    }

    /// <summary>Somewhere in its circle, on the ground.</summary>
    public Vector3 GetRandomPosi()
    {
        var place = GetCirclePoint(Random.Shared.NextSingle() * MoveRadius);
        return new Vector3(centerPosi.x + place.x, 0, centerPosi.z + place.y);
    }

    /// <summary>Degrees: straight on, to the right or back.</summary>
    public Vector3 GetRandomDir() => new(0, 90 * Random.Shared.Next(3), 0);

    /// <summary>Somewhere on a circle around the origin.</summary>
    public Vector2 GetCirclePoint(float radius)
    {
        var (sin, cos) = MathF.SinCos(Random.Shared.NextSingle() * MathF.Tau);
        return new Vector2(radius * cos, radius * sin);
    }

    protected override void Update()
    {
        if (Target is { IsDestroyed: true })
            SetTarget(null);
        if (Target is not null)
        {
            // Else it would begin to stroll when its target has gone, and jump into its circle instead of walking back.
            isInited = true;
            Chase(Target.Position);
            return;
        }
        Distance = 0;
        if (!isInited)
        {
            isInited = true;
            ContinueNext();
        }
        if (!randomRunToPosi.Equals(nowhere))
        {
            Walk();
            return;
        }
        if (idleTime <= 0)
            return;
        idleTime -= Time.DeltaTime;
        if (idleTime <= 0)
            ContinueNext();
    }

    protected override void OnDestroy() => Target = null;

    private void Chase(Vector3 target)
    {
        Distance = Vector3.Distance(target, Transform.Position);
        if (Distance <= AttackRadius || Distance >= AlertRadius)
            return;
        Face(target);
        Transform.Position += (target - Transform.Position).Normalized * (Speed * Time.DeltaTime);
    }

    private void Walk()
    {
        var way = randomRunToPosi - Transform.Position;
        var next = Transform.Position + way.Normalized * (Speed * Time.DeltaTime);
        var isNear = way.Length <= Near;
        if (aiState != AIState.Patrol)
        {
            if (isNear)
                ContinueNext();
            else
                Transform.Position = next;
            return;
        }
        if (!isNear && Vector3.Distance(next, centerPosi) < MoveRadius)
        {
            Transform.Position = next;
            return;
        }
        Transform.Position = randomRunToPosi;
        ContinueNext();
    }

    private void Face(Vector3 place)
    {
        var way = place - Transform.Position;
        if (way != Vector3.Zero)
            Transform.Forward = way;
    }
}
