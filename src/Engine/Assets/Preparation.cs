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

    public Preparation(IEnumerable<AssetSlot> wanted)
    {
        var waiting = new Stack<AssetSlot>(wanted);
        var seen = new HashSet<AssetSlot>();
        while (waiting.TryPop(out var slot))
        {
            if (slot.Loaded is not null || !seen.Add(slot))
                continue;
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

    public Task All { get; }

    /// <summary>0 to 1.</summary>
    public float Progress => tasks.Length == 0 ? 1 : tasks.Count(t => t.IsCompleted) / (float)tasks.Length;

    /// <summary>Called when the wanted assets are built: forgets what was prepared and not needed.</summary>
    public void Finish() => slots.ForEach(s => s.Forget());
}
