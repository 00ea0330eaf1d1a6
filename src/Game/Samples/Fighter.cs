using System;
using System.Collections.Generic;
using Brimhold.Engine;
using GameApp.Battle;

namespace Brimhold.Game.Samples;

/// <summary>
/// Gives a fighter his figure with bones, tells the <see cref="BattleModel"/> beside it where they are, and turns softly when he is
/// turned at once.
/// </summary>
[Needs(typeof(BattleModel))]
public sealed class Fighter : Behaviour
{
    private const float Turning = 13;

    [Stored] private GameObject? model;
    [Stored] private AnimatorController? moves;

    /// <summary>What he may wear.</summary>
    [Stored] private List<Material?> looks = [];

    private Transform? figure;
    private Quaternion facing;

    protected override void Awake()
    {
        if (model == null)
            return;
        var made = Copy(model, Transform);
        made.AddComponent<Animator>().Controller = moves;
        figure = made.Transform;
        var look = GetComponent<BattleModel>()!;
        look.center = figure.Find("Hips");
        look.chest = figure.Find("Hips/Chest");
        look.head = figure.Find("Hips/Chest/Head");
        look.rightHand = look.rightWeapon = figure.Find("Hips/Chest/ArmR/HandR");
        look.leftHand = look.leftWeapon = figure.Find("Hips/Chest/ArmL/HandL");
        look.skinList = [];
        foreach (var skin in made.GetComponentsInChildren<SkinnedMeshRenderer>(true))
            look.skinList.Add(new BattleModelSkin { skin = skin, matList = looks });
    }

    protected override void OnEnable() => facing = Transform.Rotation;

    protected override void LateUpdate()
    {
        if (!figure)
            return;
        facing = Quaternion.Slerp(facing, Transform.Rotation, 1 - MathF.Exp(-Turning * Time.DeltaTime));
        figure.Rotation = facing;
    }
}
