using System;
using System.Runtime.InteropServices;

namespace Brimhold.Engine;

/// <summary>Which parts of a local placement are animated.</summary>
[Flags]
internal enum BoneParts : byte
{
    None = 0,
    Rotation = 1,
    Position = 2,
    Scale = 4,
}

[StructLayout(LayoutKind.Sequential)]
internal struct BonePose
{
    public Quaternion rotation;
    public Vector3 position;
    public Vector3 scale;

    public static void Blend(ref BonePose to, in BonePose with, float weight)
    {
        to.rotation = Quaternion.Lerp(to.rotation, with.rotation, weight);
        to.position += (with.position - to.position) * weight;
        to.scale += (with.scale - to.scale) * weight;
    }
}

/// <summary>
/// The values that a <see cref="Rig"/> animates, on their way from the clips to the objects. Working poses are shared by all
/// figures: each is filled anew for every one of them.
/// </summary>
internal sealed class Pose
{
    public BonePose[] Bones = [];
    public Vector4[] Values = [];

    /// <summary>Which of them come from a clip; the others stand as the objects had them before.</summary>
    public BoneParts[] BoneParts = [];

    public bool[] HasValue = [];

    public void Fit(Rig rig)
    {
        if (Bones.Length < rig.Bones.Length)
        {
            Bones = new BonePose[rig.Bones.Length];
            BoneParts = new BoneParts[rig.Bones.Length];
        }
        if (Values.Length < rig.Members.Length)
        {
            Values = new Vector4[rig.Members.Length];
            HasValue = new bool[rig.Members.Length];
        }
    }

    public void CopyFrom(Pose other, Rig rig)
    {
        Fit(rig);
        Array.Copy(other.Bones, Bones, rig.Bones.Length);
        Array.Copy(other.BoneParts, BoneParts, rig.Bones.Length);
        Array.Copy(other.Values, Values, rig.Members.Length);
        Array.Copy(other.HasValue, HasValue, rig.Members.Length);
    }

    /// <summary>Moves the whole pose towards another one.</summary>
    public void Blend(Pose with, float weight, Rig rig)
    {
        var bones = rig.Bones.Length;
        for (var i = 0; i < bones; i++)
        {
            BonePose.Blend(ref Bones[i], in with.Bones[i], weight);
            BoneParts[i] |= with.BoneParts[i];
        }
        for (var i = 0; i < rig.Members.Length; i++)
        {
            BlendValue(i, with, weight, rig);
            HasValue[i] |= with.HasValue[i];
        }
    }

    /// <summary>Puts a layer over the pose: only what its clip animates, and only on the layer's own objects.</summary>
    public void Cover(Pose layer, float weight, Rig rig, bool[]? mask)
    {
        for (var i = 0; i < rig.Bones.Length; i++)
        {
            var parts = layer.BoneParts[i];
            if (parts == 0 || mask is not null && !mask[i])
                continue;
            ref var to = ref Bones[i];
            ref var from = ref layer.Bones[i];
            if ((parts & Engine.BoneParts.Rotation) != 0)
                to.rotation = Quaternion.Lerp(to.rotation, from.rotation, weight);
            if ((parts & Engine.BoneParts.Position) != 0)
                to.position += (from.position - to.position) * weight;
            if ((parts & Engine.BoneParts.Scale) != 0)
                to.scale += (from.scale - to.scale) * weight;
            BoneParts[i] |= parts;
        }
        for (var i = 0; i < rig.Members.Length; i++)
        {
            if (!layer.HasValue[i] || mask is not null && !mask[rig.Bones.Length + i])
                continue;
            BlendValue(i, layer, weight, rig);
            HasValue[i] = true;
        }
    }

    private void BlendValue(int index, Pose with, float weight, Rig rig)
    {
        if (!rig.Members[index].IsSprite)
            Values[index] += (with.Values[index] - Values[index]) * weight;
        else if (weight >= 0.5f)
            Values[index] = with.Values[index];
    }
}
