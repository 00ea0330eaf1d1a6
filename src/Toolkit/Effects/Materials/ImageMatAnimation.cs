using Brimhold.Engine;

namespace Brimhold.Toolkit.Effects;

/// <summary>Hands on what animation clips change here to the material of a picture of the interface: masks, dissolving edges, noise.</summary>
public class ImageMatAnimation : Behaviour
{
    private const string _strMaskTex = "_MaskTex", _dissolveMount = "_DissolveMount", _DissolveFactor = "_DissolveFactor";
    private const string _WidthColor = "_WidthColor", _edgeWidth = "_EdgeWidth", _noiseThreshold = "_NoiseThreshold";
    private const string _noiseTex = "_NoiseTex", _noiseIntensity = "_NoiseIntensity";

    public enum ImageType
    {
        Image = 0,
        RawImage = 1,
    }

    public Vector2 maskTexOffset = Vector2.One;
    public float DissolveMount;
    public Color DissolveWidthColor = Color.White;
    public float EdgeWidth, NoiseThreshold, NoiseIntensity;
    public Vector2 noiseTexOffset = Vector2.One;
    public ImageType imageType;

    private Material? _material;

    /// <summary>Takes the picture's present material.</summary>
    public void InitMaterial()
    {
        Graphic? picture = imageType switch
        {
            ImageType.Image => GetComponent<Image>(),
            ImageType.RawImage => GetComponent<RawImage>(),
            _ => null,
        };
        _material = picture?.Material;
    }

    protected override void Awake() => InitMaterial();

    protected override void LateUpdate()
    {
        if (!_material)
            InitMaterial();
        if (!_material)
            return;
        SetOffset(_material, _strMaskTex, maskTexOffset);
        SetFloat(_material, _dissolveMount, DissolveMount);
        SetFloat(_material, _DissolveFactor, DissolveMount);
        if (_material.HasProperty(_WidthColor))
            _material.SetColor(_WidthColor, DissolveWidthColor);
        SetFloat(_material, _edgeWidth, EdgeWidth);
        SetFloat(_material, _noiseThreshold, NoiseThreshold);
        SetOffset(_material, _noiseTex, noiseTexOffset);
        SetFloat(_material, _noiseIntensity, NoiseIntensity);
    }

    private static void SetFloat(Material material, string name, float value)
    {
        if (material.HasProperty(name))
            material.SetFloat(name, value);
    }

    private static void SetOffset(Material material, string name, Vector2 offset)
    {
        if (material.HasProperty(name))
            material.SetTextureOffset(name, offset);
    }
}
