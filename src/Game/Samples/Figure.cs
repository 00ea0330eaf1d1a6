using System;
using Brimhold.Engine;

namespace Brimhold.Game.Samples;

/// <summary>
/// Shows a model with bones for somebody whom others move in steps and turn at corners: it follows softly, keeps to the right of the way,
/// so that people pass each other, and walks as fast as it goes.
/// </summary>
public sealed class Figure : Behaviour
{
    /// <summary>Farther away it has been placed, and has not walked.</summary>
    private const float Jump = 2;

    private const float Following = 14, Turning = 10, SlowestWalk = 0.3f;

    [Stored] private GameObject? model;
    [Stored] private AnimatorController? moves;

    /// <summary>What it wears instead of the model's own materials.</summary>
    [Stored] private Material? look;

    /// <summary>What it can carry, and where that lies on its chest.</summary>
    [Stored] private GameObject? load;
    [Stored] private Vector3 loadPlace = new(-0.26f, 0.5f, 0);

    /// <summary>Units to the right of the way.</summary>
    [Stored] private float side = 0.42f;

    /// <summary>Units per second at which the clip's feet stay where they touch the ground.</summary>
    [Stored] private float strideSpeed = 1.75f;

    private Animator? animator;
    private GameObject? burden;
    private Vector3 last;
    private bool isPlaced;

    /// <summary>Whether it has its load on the shoulder.</summary>
    public bool IsLoaded
    {
        get => burden != null && burden.ActiveSelf;
        set
        {
            if (burden == null)
                return;
            burden.SetActive(value);
            animator!.SetLayerWeight(1, value ? 1 : 0);
        }
    }

    protected override void Awake()
    {
        if (model == null)
            return;
        var figure = Copy(model, Transform);
        animator = figure.AddComponent<Animator>();
        animator.Controller = moves;
        if (look != null)
        {
            foreach (var skin in figure.GetComponentsInChildren<SkinnedMeshRenderer>(true))
                skin.SharedMaterial = look;
        }
        if (load == null || figure.Transform.Find("Hips/Chest") is not { } chest)
            return;
        burden = Copy(load, chest);
        burden.Transform.LocalPosition = loadPlace;
        burden.SetActive(false);
    }

    protected override void OnEnable() => isPlaced = false;

    /// <summary>The next one to get the model carries nothing yet.</summary>
    protected override void OnDisable() => IsLoaded = false;

    protected override void LateUpdate()
    {
        if (animator == null)
            return;
        var figure = animator.Transform;
        var place = Transform.Position + Transform.Right * side;
        if (!isPlaced || Vector3.Distance(figure.Position, place) > Jump)
        {
            (isPlaced, last) = (true, place);
            figure.SetPositionAndRotation(place, Transform.Rotation);
            return;
        }
        var seconds = MathF.Max(Time.DeltaTime, 0.001f);
        figure.SetPositionAndRotation(
            Vector3.Lerp(figure.Position, place, 1 - MathF.Exp(-Following * seconds)),
            Quaternion.Slerp(figure.Rotation, Transform.Rotation, 1 - MathF.Exp(-Turning * seconds)));
        var speed = Vector3.Distance(figure.Position, last) / seconds;
        last = figure.Position;
        animator.Speed = speed > SlowestWalk ? MathF.Min(speed / strideSpeed, 2) : 1;
    }
}
