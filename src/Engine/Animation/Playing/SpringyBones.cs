using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>Lets hair, tails and cloth swing after the figure: each bone below the root lags behind and springs back to its pose.</summary>
public sealed class SpringyBones : Behaviour
{
    private struct Bone
    {
        public Transform Transform;

        /// <summary>From the bone to its end, in its own space.</summary>
        public Vector3 Reach;

        public Quaternion Rest, Written;
        public Vector3 End, LastEnd;
    }

    /// <summary>None is the object itself.</summary>
    [Stored] private Transform? root;

    /// <summary>How soon a bone is back in its pose: at 10 most of the way takes a tenth of a second.</summary>
    [Stored] private float stiffness = 10;

    /// <summary>The part of its swing that a bone loses in a sixtieth of a second.</summary>
    [Stored] private float drag = 0.2f;

    private Bone[] bones = [];

    protected internal override void OnEnable()
    {
        var found = new List<Bone>();
        Collect(root ? root : Transform, found);
        bones = [.. found];
    }

    protected internal override void OnDisable()
    {
        foreach (ref var bone in bones.AsSpan())
        {
            if (!bone.Transform.destroyed)
                bone.Transform.LocalRotation = bone.Rest;
        }
        bones = [];
    }

    protected internal override void LateUpdate()
    {
        var seconds = Time.DeltaTime;
        if (seconds <= 0)
            return;
        var pull = 1 - MathF.Exp(-stiffness * seconds);
        var kept = MathF.Pow(1 - Maths.Clamp01(drag), seconds * 60);
        // Parents come first, so that each bone swings from where the one above it has come to.
        foreach (ref var bone in bones.AsSpan())
        {
            if (!bone.Transform.destroyed)
                Swing(ref bone, pull, kept);
        }
    }

    private static void Swing(ref Bone bone, float pull, float kept)
    {
        var place = bone.Transform;
        // What differs from the last swing is a new pose; otherwise nothing animates the bone.
        if (!place.LocalRotation.Equals(bone.Written))
            bone.Rest = place.LocalRotation;
        place.LocalRotation = bone.Rest;
        var start = place.Position;
        var wanted = place.TransformPoint(bone.Reach);
        var next = bone.End + (bone.End - bone.LastEnd) * kept;
        next += (wanted - next) * pull;
        var direction = (next - start).Normalized;
        if (!direction.Equals(default))
            place.Rotation = Quaternion.FromTo(wanted - start, direction) * place.Rotation;
        bone.LastEnd = bone.End;
        bone.End = start + direction * (wanted - start).Length;
        bone.Written = place.LocalRotation;
    }

    private static void Collect(Transform at, List<Bone> found)
    {
        foreach (var child in at)
        {
            // The last bone has no end of its own; it goes on like the one before.
            var reach = child.ChildCount > 0 ? child.GetChild(0).LocalPosition : child.LocalPosition;
            var end = child.TransformPoint(reach);
            found.Add(new Bone { Transform = child, Reach = reach, Rest = child.LocalRotation, Written = child.LocalRotation, End = end, LastEnd = end });
            Collect(child, found);
        }
    }
}
