using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;

namespace ORN.Base.Foundation.UI.Framework;

/// <summary>
/// Lets the clips of a controller call a panel when they begin and end, until the panel has what it waits for. Panels with the same
/// controller share its clips, so a call goes from a clip only with the last panel that waits for it.
/// </summary>
internal sealed class ClipCalls(string startMethod, string doneMethod)
{
    /// <summary>The calls that were added to clips, and how many panels wait for each. Empty when no panel moves.</summary>
    private static readonly Dictionary<(AnimationClip Clip, string Method), (ClipEvent Call, int Waiting)> added = [];

    private readonly List<(AnimationClip, string)> awaited = [];

    public bool AreAwaited { get; private set; }

    public void Await(AnimatorController controller)
    {
        Release();
        AreAwaited = true;
        foreach (var clip in controller.Clips)
        {
            Add(clip, new ClipEvent(0, startMethod));
            Add(clip, new ClipEvent(clip.Length, doneMethod));
        }
    }

    public void Release()
    {
        AreAwaited = false;
        foreach ((var clip, var method) in awaited)
        {
            (var call, var waiting) = added[(clip, method)];
            if (waiting > 1)
            {
                added[(clip, method)] = (call, waiting - 1);
                continue;
            }
            added.Remove((clip, method));
            if (clip)
                clip.RemoveEvent(call);
        }
        awaited.Clear();
    }

    private void Add(AnimationClip clip, ClipEvent call)
    {
        (AnimationClip, string) key = (clip, call.method);
        if (added.TryGetValue(key, out var known))
        {
            added[key] = (known.Call, known.Waiting + 1);
        }
        else
        {
            // A clip whose author has thought of it needs nothing.
            if (clip.Events.Any(present => present.method == call.method))
                return;
            clip.AddEvent(call);
            added[key] = (call, 1);
        }
        awaited.Add(key);
    }
}
