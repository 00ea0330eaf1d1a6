using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Quarn.Runtime.Collections;

namespace GameApp.Battle;

/// <summary>Sits on the root of a fighter's model: names the points where things are held, and changes how all its parts look.</summary>
public class BattleModel : Behaviour
{
    private const float HurtSeconds = 0.25f, HeadOffsetScale = 4;

    public Transform? center, chest, head, rightHand, leftHand, rightWeapon, leftWeapon, weapon1, weapon2, weapon3, weapon4;

    /// <summary>These don't turn with the bones.</summary>
    public Transform? chestWithoutRotate, headWithoutRotate;

    public Transform? attachNode1, attachNode2;

    /// <summary>Where <see cref="headWithoutRotate"/> is from the head, in quarters.</summary>
    public Vector3 HeadOffset;

    public List<BattleModelSkin>? skinList;

    /// <summary>The tint of each scene.</summary>
    public IntColorDictionary skinColorList = [];

    public Material? innerCityMat;
    public bool isHurtEffectActive;

    /// <summary>Seconds that the flash still lasts.</summary>
    public float hurtEffectTime;

    /// <param name="index">2 to 16, in the order of the fields.</param>
    public Transform? GetPoint(int index) => index switch
    {
        2 => center,
        3 => chest,
        4 => head,
        5 => rightHand,
        6 => leftHand,
        7 => rightWeapon,
        8 => leftWeapon,
        9 => weapon1,
        10 => weapon2,
        11 => weapon3,
        12 => weapon4,
        13 => chestWithoutRotate,
        14 => headWithoutRotate,
        15 => attachNode1,
        16 => attachNode2,
        _ => null,
    };

    /// <summary>Whether it is drawn over what darkens the scene.</summary>
    internal bool IsRaised { get; private set; }

    /// <param name="isNormal">Else the model is drawn over what darkens the scene.</param>
    public void SetRenderQueue(bool isNormal)
    {
        IsRaised = !isNormal;
        foreach (var skin in skinList ?? [])
            skin.SetRenderQueue(isNormal);
    }

    /// <summary>Flashes for a moment. A hit during the flash doesn't prolong it.</summary>
    public void SetHurtEffect(bool isActive)
    {
        if (skinList is not { Count: > 0 } || (isActive && isHurtEffectActive))
            return;
        isHurtEffectActive = isActive;
        if (isActive)
            hurtEffectTime = HurtSeconds;
        foreach (var skin in skinList)
            skin.SetHurtEffect(isActive);
    }

    public void SetMat(int index)
    {
        foreach (var skin in skinList ?? [])
            skin.SetMat(index);
        if (IsRaised)
            SetRenderQueue(false);
    }

    /// <summary>Tints the parts that have a material with that index, if the scene has a tint.</summary>
    public void SetMatColor(int index, int sceneId)
    {
        if (skinList is null || !skinColorList.TryGetValue(sceneId, out var color))
            return;
        foreach (var skin in skinList)
            skin.SetMatColor(index, color);
    }

    public void SetShadowOff()
    {
        foreach (var skin in skinList ?? [])
            skin.SetShadowOff();
    }

    /// <summary>As its template was made: whoever borrows it next may not choose its clothes.</summary>
    internal void RestoreLook()
    {
        IsRaised = false;
        foreach (var skin in skinList ?? [])
            skin.RestoreLook();
    }

    protected override void OnEnable() => SetHurtEffect(false);

    protected override void LateUpdate()
    {
        if (headWithoutRotate && head)
        {
            headWithoutRotate.Position = head.Position + HeadOffset * HeadOffsetScale;
            headWithoutRotate.Forward = Transform.Forward;
        }
        if (!isHurtEffectActive)
            return;
        hurtEffectTime -= Time.DeltaTime;
        if (hurtEffectTime > 0)
            return;
        hurtEffectTime = 0;
        SetHurtEffect(false);
    }
}

/// <summary>A part of a model, with the materials that it may wear.</summary>
[Serializable]
public class BattleModelSkin
{
    private const int UsualQueue = 2000, RaisedQueue = 3003;
    private static readonly int fresnel = Shader.PropertyId("_Fresnel"), baseColor = Shader.PropertyId("_BaseColor");

    public SkinnedMeshRenderer? skin;
    public List<Material?>? matList;

    /// <summary>Known from the first change on.</summary>
    private (Material? Clothes, bool CastsShadows)? authored;

    public void SetRenderQueue(bool isNormal)
    {
        if (Keep() && skin!.Material is { } own)
            own.RenderQueue = isNormal ? UsualQueue : RaisedQueue;
    }

    public void SetMat(int index)
    {
        if (Keep() && Has(index))
            skin!.SharedMaterial = matList![index];
    }

    /// <summary>Tints the shared material, so all that wear it. Models that are shown again later rely on it.</summary>
    public void SetMatColor(int index, Color color)
    {
        if (skin && Has(index) && skin.SharedMaterial is { } shared)
            shared.SetColor(baseColor, color);
    }

    public void SetShadowOff()
    {
        if (Keep())
            skin!.CastShadows = false;
    }

    public void SetHurtEffect(bool isActive)
    {
        if (Keep() && skin!.Material is { } own)
            own.SetFloat(fresnel, isActive ? 1 : 0);
    }

    internal void RestoreLook()
    {
        if (skin && authored is { } look)
            (skin.SharedMaterial, skin.CastShadows) = look;
    }

    /// <returns>false when there is nothing to be changed</returns>
    private bool Keep()
    {
        if (skin)
            authored ??= (skin.SharedMaterial, skin.CastShadows);
        return skin;
    }

    private bool Has(int index) => matList is not null && (uint)index < matList.Count;
}

/// <inheritdoc/>
public class OpenBattleModel : BattleModel;
