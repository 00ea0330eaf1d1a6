using Brimhold.Engine;

namespace Brimhold.Toolkit.Render;

/// <summary>
/// Lights something that moves as if it stood in the frame in which the scene's light was measured, wherever the scene has been put.
/// </summary>
public class LightProbePositionAmend : Behaviour
{
    private readonly MaterialBlock m_property = new();
    private Renderer? m_Renderer;
    private LightProbeGroup? m_lightGroup;
    private bool hasLooked;

    /// <summary>What comes from a pool may stand in another scene now.</summary>
    protected override void OnEnable() => hasLooked = false;

    protected override void Start() => m_Renderer = GetComponent<Renderer>();

    protected override void Update()
    {
        if (!hasLooked && !m_lightGroup)
            m_lightGroup = GameObject.FindFirst<LightProbeGroup>();
        hasLooked = true;
        if (!m_Renderer || !m_lightGroup || LightProbes.Current is not { IsDestroyed: false } probes)
            return;
        probes.Sample(Transform.Position - m_lightGroup.Transform.Position, out var light, out _);
        m_Renderer.GetBlock(m_property);
        LightProbes.Apply(m_property, light);
        m_Renderer.SetBlock(m_property);
    }
}
