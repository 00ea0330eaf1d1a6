/*
 * Copies animated fields into the effects of a volume's profile and switches the scene's global
 * volume off on enabling. Awake looks the effects up once, and Update then writes to those it
 * found in each frame, as long as isUpdate is set. Other code, such as RadialBlurUIAnimation, only
 * changes the fields; the values reach the profile with the next Update. The static fields are
 * shared by all instances, so that the global volume's earlier state outlives a single one.
 */
using Brimhold.Engine;

namespace Brimhold.Toolkit.Render;

/// <summary>
/// Lets animation clips drive the effects of a volume: in each frame its fields go into the volume's profile. While it is enabled, the
/// scene's global volume rests, so that this one alone decides how the picture looks.
/// </summary>
public class VolumeAnimation : Behaviour
{
    public Volume? volume;

    /// <summary>Whether the fields count.</summary>
    public bool isUpdate;

    /// <summary>
    /// Off means that the whole effect is skipped and the profile keeps what was last written. The
    /// finer switches below differ: their value is still written, but its overrideState is cleared.
    /// </summary>
    public bool BloomEnable = true, DepthOfFieldEnable = true, VignetteEnable = true, RadialBlurEnable = true;

    public bool thresholdEnable = true, intensityEnable = true, scatterEnable = true, tintEnable = true;
    public float threshold, intensity, scatter;
    public Color tint = Color.White;

    public bool modeEnable = true, focusDistanceEnable = true, focalLengthEnable = true, apertureEnable = true;
    public bool bladeCountEnable = true, bladeCurvatureEnable = true, bladeRotationEnable = true;
    public int mode = DepthOfField.Bokeh;
    public float focusDistance, focalLength = 1, aperture = 1;
    public int bladeCount = 3;
    public float bladeCurvature, bladeRotation;

    public Color vignetteColor = Color.White;
    public float vignetteIntensity, vignetteSmoothness;

    public Vector2 CenterPosition;
    public float BlurRadius;

    /// <summary>
    /// How many instances are enabled; OnEnable and OnDisable must stay paired for it to return to
    /// 0.
    /// </summary>
    private static int running;
    /// <summary>The global volume, and whether it was on before the first of them.</summary>
    private static (Volume? Volume, bool WasOn) resting;

    private Volume? _globalVolume;
    private Bloom? bloom;
    private DepthOfField? depthOfField;
    private Vignette? vignette;
    private RadialBlur? radialBlur;

    public void UpdateDepthOfField()
    {
        if (depthOfField is null)
            return;
        Set(depthOfField.mode, mode, modeEnable);
        // The remaining values are written only for Bokeh; in another mode they stay in the
        // profile as they were.
        if (mode != DepthOfField.Bokeh)
            return;
        Set(depthOfField.focusDistance, focusDistance, focusDistanceEnable);
        Set(depthOfField.focalLength, focalLength, focalLengthEnable);
        Set(depthOfField.aperture, aperture, apertureEnable);
        Set(depthOfField.bladeCount, bladeCount, bladeCountEnable);
        Set(depthOfField.bladeCurvature, bladeCurvature, bladeCurvatureEnable);
        Set(depthOfField.bladeRotation, bladeRotation, bladeRotationEnable);
    }

    public void UpdateBloom()
    {
        if (bloom is null)
            return;
        Set(bloom.threshold, threshold, thresholdEnable);
        Set(bloom.intensity, intensity, intensityEnable);
        Set(bloom.scatter, scatter, scatterEnable);
        Set(bloom.tint, tint, tintEnable);
    }

    /// <summary>Which of the values count is as the profile says.</summary>
    public void UpdateVignete()
    {
        if (vignette is null)
            return;
        (vignette.intensity.value, vignette.color.value, vignette.smoothness.value) = (vignetteIntensity, vignetteColor, vignetteSmoothness);
    }

    /// <inheritdoc cref="UpdateVignete"/>
    public void UpdateRadialBlur()
    {
        if (radialBlur is null)
            return;
        (radialBlur.centerPosition.value, radialBlur.blurRadius.value) = (CenterPosition, BlurRadius);
    }

    protected override void Awake()
    {
        if (!volume)
            volume = GetComponent<Volume>();
        // Without a living profile the effect fields stay null, and each update method returns at
        // once.
        if (volume?.Profile is not { IsDestroyed: false } profile)
            return;
        bloom = profile.Find<Bloom>();
        depthOfField = profile.Find<DepthOfField>();
        vignette = profile.Find<Vignette>();
        radialBlur = profile.Find<RadialBlur>();
    }

    protected override void OnEnable()
    {
        _globalVolume = RenderPipelineMgr.Instance.GetGlobalVolume();
        // Only the first instance, or one that meets another global volume, records the state.
        // With the volume on, the first stores true and switches it off; a second finds it off,
        // but running is 1 by then, so true is kept.
        if (running++ == 0 || !ReferenceEquals(resting.Volume, _globalVolume))
            resting = (_globalVolume, _globalVolume is { enabled: true });
        if (_globalVolume)
            _globalVolume.enabled = false;
    }

    protected override void OnDisable()
    {
        // A volume recorded as off stays off. If the record is about another volume, nothing is
        // known of this one and it is switched on.
        if (_globalVolume && (!ReferenceEquals(resting.Volume, _globalVolume) || resting.WasOn))
            _globalVolume.enabled = true;
        // Drops the static reference, so that it doesn't hold on to a volume of a scene that is
        // gone.
        if (--running == 0)
            resting = default;
    }

    protected override void Update()
    {
        if (!isUpdate || !volume)
            return;
        if (DepthOfFieldEnable)
            UpdateDepthOfField();
        if (BloomEnable)
            UpdateBloom();
        if (VignetteEnable)
            UpdateVignete();
        if (RadialBlurEnable)
            UpdateRadialBlur();
    }

    private static void Set<T>(VolumeParameter<T> parameter, T value, bool overrides) => (parameter.value, parameter.overrideState) = (value, overrides);
}
