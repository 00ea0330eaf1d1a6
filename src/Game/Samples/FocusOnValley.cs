using Brimhold.Engine;

namespace Brimhold.Game.Samples;

/// <summary>Keeps the lens of a volume focused on what the valley's camera looks at.</summary>
[Needs(typeof(Volume))]
public sealed class FocusOnValley : Behaviour
{
    [Stored] private ValleyCamera? view;

    private DepthOfField? lens;

    protected override void Awake() => lens = GetComponent<Volume>()!.Profile?.Find<DepthOfField>();

    protected override void LateUpdate() => lens?.focusDistance.value = view?.Distance ?? 0;
}
