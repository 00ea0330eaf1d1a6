using Brimhold.Engine;

namespace Brimhold.Toolkit.Render;

/// <summary>Lets the animation of a window drive the radial blur of a <see cref="VolumeAnimation"/> that stands in the scene.</summary>
public class RadialBlurUIAnimation : Behaviour
{
    public Vector2 CenterPosition;
    public float BlurRadius;
    public string VolumeObjName = "ReplayVolume";

    private VolumeAnimation? _volumeAnimation;
    private bool hasLooked;

    /// <summary>A window that is shown again may find another scene.</summary>
    protected override void OnEnable() => hasLooked = false;

    protected override void Update()
    {
        if (!hasLooked && !_volumeAnimation)
            _volumeAnimation = GameObject.Find(VolumeObjName)?.GetComponent<VolumeAnimation>();
        hasLooked = true;
        if (_volumeAnimation)
            (_volumeAnimation.BlurRadius, _volumeAnimation.CenterPosition) = (BlurRadius, CenterPosition);
    }

    protected override void OnDisable()
    {
        if (_volumeAnimation)
            _volumeAnimation.BlurRadius = 0;
    }
}
