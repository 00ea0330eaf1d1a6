using System;

namespace Brimhold.Engine;

/// <summary>
/// Ties a rig to the objects of one figure and writes poses to them. What the clips no longer animate goes back once to the
/// value that it had before; after that it belongs to other code again.
/// </summary>
internal sealed class RigBinding
{
    private readonly Rig rig;
    private readonly Transform?[] bones;
    private readonly BonePose[] restBones;
    private readonly BoneParts[] writtenParts;
    private readonly (EngineObject? Target, AnimatedMember? Member)[] members;
    private readonly Vector4[] restValues;
    private readonly bool[] writtenValues;
    private readonly Sprite?[] restSprites;

    public RigBinding(Rig rig, GameObject figure)
    {
        this.rig = rig;
        bones = new Transform?[rig.Bones.Length];
        restBones = new BonePose[bones.Length];
        writtenParts = new BoneParts[bones.Length];
        members = new (EngineObject?, AnimatedMember?)[rig.Members.Length];
        restValues = new Vector4[members.Length];
        writtenValues = new bool[members.Length];
        restSprites = members.Length == 0 ? [] : new Sprite?[members.Length];
        for (var i = 0; i < bones.Length; i++)
            BindBone(i, figure);
        for (var i = 0; i < members.Length; i++)
            BindMember(i, figure);
    }

    public Rig Rig => rig;

    /// <summary>Begins a pose with the figure's own values.</summary>
    public void StartPose(Pose pose)
    {
        pose.Fit(rig);
        restBones.CopyTo(pose.Bones, 0);
        restValues.CopyTo(pose.Values, 0);
        Array.Clear(pose.BoneParts, 0, bones.Length);
        Array.Clear(pose.HasValue, 0, members.Length);
    }

    /// <summary>Begins a pose with the values that the objects have now.</summary>
    public void StartFromPresent(Pose pose)
    {
        StartPose(pose);
        for (var i = 0; i < bones.Length; i++)
        {
            if (bones[i] is { destroyed: false } bone)
                pose.Bones[i] = Read(bone);
        }
        for (var i = 0; i < members.Length; i++)
        {
            if (members[i] is ({ destroyed: false } target, { } member) && !rig.Members[i].IsSprite)
                pose.Values[i] = member.Read(target);
        }
    }

    public void Write(Pose pose)
    {
        for (var i = 0; i < bones.Length; i++)
        {
            var parts = pose.BoneParts[i] | writtenParts[i];
            writtenParts[i] = pose.BoneParts[i];
            if (parts != 0 && bones[i] is { destroyed: false } bone)
                bone.SetLocal(parts, in pose.Bones[i]);
        }
        if (members.Length > 0)
            WriteMembers(pose);
    }

    /// <summary>Gives everything that is animated now its own value back.</summary>
    public void Restore(Pose scratch)
    {
        StartPose(scratch);
        Write(scratch);
    }

    private void BindBone(int index, GameObject figure)
    {
        var path = rig.Bones[index];
        if (figure.transform.Find(path) is { } bone)
        {
            bones[index] = bone;
            restBones[index] = Read(bone);
        }
        else
        {
            restBones[index] = new BonePose { rotation = Quaternion.Identity, scale = Vector3.One };
            rig.ReportMissing($"\"{path}\"", figure);
        }
    }

    private void BindMember(int index, GameObject figure)
    {
        var (path, className, name, isSprite) = rig.Members[index];
        if (figure.transform.Find(path) is not { } place)
        {
            rig.ReportMissing($"\"{path}\"", figure);
            return;
        }
        EngineObject? target = place.GameObject;
        if (className != nameof(GameObject))
            target = ClassNames.Find(className, typeof(Component)) is { } type ? place.GetComponent(type) : null;
        if (target is null)
        {
            rig.ReportMissing($"a {className} on \"{place.Name}\"", figure);
            return;
        }
        if (AnimatedMember.Find(target.GetType(), name) is not { } member || member.IsSprite != isSprite)
        {
            rig.ReportMissing($"{className}.{name}", figure);
            return;
        }
        members[index] = (target, member);
        if (isSprite)
            (restSprites[index], restValues[index].x) = (member.ReadSprite(target), -1);
        else
            restValues[index] = member.Read(target);
    }

    private void WriteMembers(Pose pose)
    {
        AnimationSystem.Nest(1);
        try
        {
            for (var i = 0; i < members.Length; i++)
            {
                var wanted = pose.HasValue[i] || writtenValues[i];
                writtenValues[i] = pose.HasValue[i];
                if (wanted)
                    WriteMember(i, pose.Values[i]);
            }
        }
        finally
        {
            AnimationSystem.Nest(-1);
        }
    }

    private void WriteMember(int index, Vector4 value)
    {
        if (members[index] is not ({ destroyed: false } target, { } member))
            return;
        if (rig.Members[index].IsSprite)
            member.WriteSprite(target, value.x < 0 ? restSprites[index] : rig.Sprites[(int)value.x]);
        else
            member.Write(target, value);
    }

    private static BonePose Read(Transform bone) =>
        new() { position = bone.LocalPosition, rotation = bone.LocalRotation, scale = bone.LocalScale };
}
