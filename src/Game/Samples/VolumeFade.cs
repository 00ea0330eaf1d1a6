using Brimhold.Engine;

namespace Brimhold.Game.Samples;

/// <summary>Lets the effects of the volume beside it come and go over a moment.</summary>
[Needs(typeof(Volume))]
public sealed class VolumeFade : Behaviour
{
    [Stored] private bool isOn;
    [Stored] private float seconds = 0.6f;

    private Volume volume = null!;

    public bool IsOn { get => isOn; set => isOn = value; }

    protected override void Awake()
    {
        volume = GetComponent<Volume>()!;
        // The first frame makes ready what the effects need, or the frame in which they are switched on would take long.
        volume.Weight = isOn ? 1 : 0.001f;
    }

    protected override void Update()
    {
        var step = Time.UnscaledDeltaTime / seconds;
        volume.Weight += isOn ? step : -step;
    }
}
