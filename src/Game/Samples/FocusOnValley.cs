using Brimhold.Engine;

namespace Brimhold.Game.Samples;

/// <summary>
/// Keeps the lens of a volume focused on what the valley's camera looks at. While somebody else leads the view, as a tale does, all is sharp.
/// </summary>
[Needs(typeof(Volume))]
public sealed class FocusOnValley : Behaviour
{
    [Stored] private ValleyCamera? view;

    private Volume volume = null!;
    private DepthOfField? lens;

    protected override void Awake()
    {
        volume = GetComponent<Volume>()!;
        lens = volume.Profile?.Find<DepthOfField>();
    }

    protected override void LateUpdate()
    {
        if (view is { enabled: true })
            lens?.focusDistance.value = view.Distance;
        else
            volume.Weight = 0;
    }
}
