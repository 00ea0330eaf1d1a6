using System;
using System.Collections.Generic;
using System.Linq;
using System.Threading.Tasks;

namespace Brimhold.Engine;

/// <summary>
/// Reads and decodes assets, and all that they lead to as far as bundles are open, on other threads. Building the objects then
/// costs the main thread little.
/// </summary>
internal sealed class Preparation
{
    private readonly List<AssetSlot> slots = [];
    private readonly Task[] tasks;

    public Preparation(IEnumerable<AssetSlot> wanted) : this(wanted, static _ => true)
    {
    }

    private Preparation(IEnumerable<AssetSlot> wanted, Predicate<AssetSlot> isWorthIt)
    {
        var waiting = new Stack<AssetSlot>(wanted);
        var seen = new HashSet<AssetSlot>();
        while (waiting.TryPop(out var slot))
        {
            if (slot.Loaded is not null || !seen.Add(slot))
                continue;
            if (isWorthIt(slot))
                slots.Add(slot);
            foreach (var name in slot.Entry.Uses)
            {
                // The name may stand for a texture and a sprite, or a model and its mesh. Which is meant shows when it is used.
                for (var used = Assets.First(name); used is not null; used = used.Next)
                    waiting.Push(used);
            }
        }
        tasks = [.. slots.Select(s => s.Prepare())];
        All = Task.WhenAll(tasks);
    }

    /// <summary>For an asset that the main thread is about to build unprepared: pictures and sounds are decoded beside it, on all processors.</summary>
    public static Preparation InHaste(AssetSlot wanted) => new([wanted], static s => !s.IsPrepared && AssetKind.IsDecoded(s.Entry.Kind));

    public Task All { get; }

    /// <summary>0 to 1.</summary>
    public float Progress => tasks.Length == 0 ? 1 : tasks.Count(t => t.IsCompleted) / (float)tasks.Length;

    /// <summary>Called when the wanted assets are built: forgets what was prepared and not needed.</summary>
    public void Finish() => slots.ForEach(s => s.Forget());
}
