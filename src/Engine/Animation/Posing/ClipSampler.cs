using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>Puts objects into a clip's pose for callers that do so frame by frame, and remembers what they were tied to.</summary>
internal static class ClipSampler
{
    private const int MostBindings = 64;

    private static readonly Dictionary<(AnimationClip, GameObject), RigBinding> Bindings = [];

    public static void Sample(AnimationClip clip, GameObject target, float time)
    {
        if (!Bindings.TryGetValue((clip, target), out var binding))
        {
            if (Bindings.Count >= MostBindings)
                Bindings.Clear();
            Bindings.Add((clip, target), binding = new RigBinding(Rig.For([clip]), target));
        }
        var pose = AnimationSystem.Scratch[0];
        binding.StartPose(pose);
        binding.Rig.Sample(0, time, pose);
        binding.Write(pose);
    }

    public static void Reset() => Bindings.Clear();
}
