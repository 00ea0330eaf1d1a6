/*
 * Finds the bones and members that a rig names under one figure, keeps the values they had when
 * they were found, and carries poses over to them. A pose is begun with StartPose or
 * StartFromPresent, then filled from a clip with Rig.Sample, then put on the objects with Write.
 * The arrays here run parallel to the rig's lists, so one index means the same bone or member in
 * the rig, the pose and the binding. Write remembers what each pose animated, and the next Write
 * and Restore rely on that to give dropped values back.
 */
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
    /// <summary>
    /// For a sprite member just x counts; it is -1 here, which stands for the entry in restSprites.
    /// </summary>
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
        {
            BindBone(i, figure);
            if (bones[i] is null)
                rig.ReportMissing($"\"{rig.Bones[i]}\"", figure);
        }
        for (var i = 0; i < members.Length; i++)
        {
            BindMember(i, figure);
            if (members[i].Member is null)
                rig.ReportMissing(MissingAt(i, figure), figure);
        }
    }

    public Rig Rig => rig;

    /// <summary>Looks again for parts that are missing, destroyed or hang elsewhere now, as those do that have gone back to a pool.</summary>
    public void FindParts(GameObject figure)
    {
        // Binding again also reads the rest values again. Bones still in place are therefore left
        // alone: what they hold now may come from a clip and would be kept as their own value.
        for (var i = 0; i < bones.Length; i++)
        {
            if (!IsPart(bones[i], figure))
                BindBone(i, figure);
        }
        for (var i = 0; i < members.Length; i++)
        {
            // A target that was not found has no place and is tried again on each call. One that
            // is there but lacks the member counts as in place and is not.
            if (!IsPart(PlaceOf(members[i].Target), figure))
                BindMember(i, figure);
        }
    }

    /// <summary>Begins a pose with the figure's own values.</summary>
    public void StartPose(Pose pose)
    {
        // The copies below need arrays at least as long as the rig's lists, so the pose is fitted
        // first.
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
            // Sprites stay at -1 from StartPose, as a pose holds them as an index into the rig's
            // sprites and the one shown now may not be among those.
            if (members[i] is ({ destroyed: false } target, { } member) && !rig.Members[i].IsSprite)
                pose.Values[i] = member.Read(target);
        }
    }

    public void Write(Pose pose)
    {
        for (var i = 0; i < bones.Length; i++)
        {
            // What the last pose animated is written once more. If that was rotation and position
            // and now it is rotation alone, both are set, the position to what the pose began
            // with; the next call sets rotation alone.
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
        // The fresh pose marks nothing as animated, so Write touches just what the last one wrote
        // and then forgets it. A second call in a row writes nothing.
        StartPose(scratch);
        Write(scratch);
    }

    private static bool IsPart(Transform? place, GameObject figure) => place is { destroyed: false } && place.IsChildOf(figure.transform);

    private static Transform? PlaceOf(EngineObject? target) => target switch
    {
        GameObject found => found.transform,
        Component { destroyed: false } found => found.Transform,
        _ => null,
    };

    private void BindBone(int index, GameObject figure)
    {
        bones[index] = figure.transform.Find(rig.Bones[index]);
        // A missing bone still gets a neutral rest pose, so that poses hold a valid rotation and
        // scale at its index. Write passes it over.
        restBones[index] = bones[index] is { } bone ? Read(bone) : new BonePose { rotation = Quaternion.Identity, scale = Vector3.One };
    }

    /// <summary>
    /// The target is stored before its member is looked up, so that MissingAt can tell a missing
    /// component from a missing member. The member stays null, and is never read or written, when
    /// the class has none of that name or when just one of clip and member deals in sprites.
    /// </summary>
    private void BindMember(int index, GameObject figure)
    {
        var (path, _, name, isSprite) = rig.Members[index];
        var place = figure.transform.Find(path)?.GameObject;
        var type = rig.Classes[index];
        EngineObject? target = type == typeof(GameObject) ? place : type is null ? null : place?.GetComponent(type);
        members[index] = (target, null);
        if (target is null || AnimatedMember.Find(target.GetType(), name) is not { } member || member.IsSprite != isSprite)
            return;
        members[index] = (target, member);
        if (isSprite)
            (restSprites[index], restValues[index].x) = (member.ReadSprite(target), -1);
        else
            restValues[index] = member.Read(target);
    }

    /// <summary>
    /// Looks from the outside in: first the object, then the component, then the member. It reads
    /// the target that BindMember stored, so it must run after it.
    /// </summary>
    private string MissingAt(int index, GameObject figure)
    {
        var (path, className, name, _) = rig.Members[index];
        if (figure.transform.Find(path) is not { } place)
            return $"\"{path}\"";
        return members[index].Target is null ? $"a {className} on \"{place.Name}\"" : $"{className}.{name}";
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
            // Runs also when a write throws, so that each step in is matched by a step out.
            AnimationSystem.Nest(-1);
        }
    }

    private void WriteMember(int index, Vector4 value)
    {
        if (members[index] is not ({ destroyed: false } target, { } member))
            return;
        // A negative x brings back the figure's own sprite; 3 would show the rig's sprite at index
        // 3.
        if (rig.Members[index].IsSprite)
            member.WriteSprite(target, value.x < 0 ? restSprites[index] : rig.Sprites[(int)value.x]);
        else
            member.Write(target, value);
    }

    private static BonePose Read(Transform bone) =>
        new() { position = bone.LocalPosition, rotation = bone.LocalRotation, scale = bone.LocalScale };
}
