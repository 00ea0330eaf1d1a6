namespace Brimhold.Engine;

/// <summary>Brings the light that was measured around it: while it is active, it is that of the scene.</summary>
public sealed class LightProbeGroup : Behaviour
{
    [Stored] private LightProbes? probes;

    protected internal override void OnEnable()
    {
        if (probes)
            LightProbes.Current = probes;
    }

    protected internal override void OnDisable()
    {
        if (probes && ReferenceEquals(LightProbes.Current, probes))
            LightProbes.Current = null;
    }
}
