using System.Collections.Generic;
using System.Runtime.CompilerServices;

namespace Brimhold.Engine;

/// <summary>Puts objects into a clip's pose for callers that do so frame by frame, and remembers what they were tied to as long as they live.</summary>
internal static class ClipSampler
{
    private static readonly ConditionalWeakTable<GameObject, Dictionary<AnimationClip, RigBinding>> bindings = [];

    public static void Sample(AnimationClip clip, GameObject target, float time)
    {
        var clips = bindings.GetOrCreateValue(target);
        if (!clips.TryGetValue(clip, out var binding))
            clips.Add(clip, binding = new RigBinding(Rig.For([clip]), target));
        else
            binding.FindParts(target);
        var pose = AnimationSystem.Scratch[0];
        binding.StartPose(pose);
        binding.Rig.Sample(0, time, pose);
        binding.Write(pose);
    }

    public static void Reset() => bindings.Clear();
}
