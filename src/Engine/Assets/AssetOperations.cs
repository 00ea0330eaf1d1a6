using System.Diagnostics;
using System.Linq;
using System.Threading.Tasks;
using Brimhold.Formats.Bundles;

namespace Brimhold.Engine;

/// <summary>A bundle that is being opened in the background.</summary>
public sealed class BundleOperation : Operation
{
    private readonly Task<BundleFile?> opening;
    private Bundle? bundle;
    private bool ending;

    internal BundleOperation(string path, long offset)
    {
        opening = Task.Run(() => Engine.Bundle.OpenFile(path, offset));
        opening.ContinueWith(_ => MainThread.Post(End), TaskScheduler.Default);
    }

    /// <summary>The opened bundle; asking before the end finishes the opening at once. null when it failed.</summary>
    public Bundle? Bundle
    {
        get
        {
            End();
            return bundle;
        }
    }

    private void End()
    {
        if (IsDone || ending)
            return;
        ending = true;
        bundle = opening.GetAwaiter().GetResult() is { } file ? new Bundle(file) : null;
        Finish();
    }
}

/// <summary>
/// Assets that are being loaded. Reading and decoding them, and all that they use, happens in the background; the objects are
/// built on the main thread, a few milliseconds' worth in each frame.
/// </summary>
public sealed class AssetOperation : Operation
{
    private const double MillisecondsPerFrame = 4;
    private static int frame = -1;
    private static long frameStart;

    private readonly AssetSlot[] slots;
    private readonly Preparation preparation;

    internal AssetOperation(AssetSlot[] slots)
    {
        this.slots = slots;
        preparation = new Preparation(slots);
        preparation.All.ContinueWith(_ => MainThread.Post(End), TaskScheduler.Default);
    }

    public override float Progress => IsDone ? 1 : 0.9f * preparation.Progress;

    /// <summary>The loaded asset; null while the load runs, and when there is none of that name and kind.</summary>
    public EngineObject? Asset => All.Length > 0 ? All[0] : null;

    /// <summary>The loaded assets, when all of a bundle were asked for.</summary>
    public EngineObject[] All { get; private set; } = [];

    private void End()
    {
        if (frame != Time.FrameCount)
        {
            frame = Time.FrameCount;
            frameStart = Stopwatch.GetTimestamp();
        }
        else if (Stopwatch.GetElapsedTime(frameStart).TotalMilliseconds > MillisecondsPerFrame)
        {
            MainThread.Post(End);
            return;
        }
        // The bundle may have been closed meanwhile.
        All = [.. slots.Where(s => !s.Bundle.IsDestroyed).Select(s => s.Load()).OfType<EngineObject>()];
        preparation.Finish();
        Finish();
    }
}
