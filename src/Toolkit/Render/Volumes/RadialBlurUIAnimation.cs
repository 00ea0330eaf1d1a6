using Brimhold.Engine;

namespace Brimhold.Game.Render;

/// <summary>Lets the animation of a window drive the radial blur of a <see cref="VolumeAnimation"/> that stands in the scene.</summary>
public class RadialBlurUIAnimation : Behaviour
{
    public Vector2 CenterPosition;
    public float BlurRadius;
    public string VolumeObjName = "ReplayVolume";

    private VolumeAnimation? _volumeAnimation;

    protected override void Start() => _volumeAnimation = GameObject.Find(VolumeObjName)?.GetComponent<VolumeAnimation>();

    protected override void Update()
    {
        if (_volumeAnimation)
            (_volumeAnimation.BlurRadius, _volumeAnimation.CenterPosition) = (BlurRadius, CenterPosition);
    }

    protected override void OnDisable()
    {
        if (_volumeAnimation)
            _volumeAnimation.BlurRadius = 0;
    }
}
