using System;

namespace Brimhold.Engine;

/// <summary>What the engine draws itself, for cameras with post-processing. Other kinds only hear what holds for each camera.</summary>
[Serializable]
public abstract class PictureEffect : VolumeComponent;

/// <summary>Lets bright places glow.</summary>
[Serializable]
public sealed class Bloom : PictureEffect
{
    /// <summary>Brightness from which on a place glows.</summary>
    public FloatParameter threshold = new(0.9f, 0);
    public FloatParameter intensity = new(0, 0);
    /// <summary>How far the glow reaches.</summary>
    public FloatParameter scatter = new(0.7f, 0, 1);
    public ColorParameter tint = new(Color.White);
}

/// <summary>Darkens or colours the picture towards its corners.</summary>
[Serializable]
public sealed class Vignette : PictureEffect
{
    public ColorParameter color = new(Color.Black);
    public Vector2Parameter center = new(new Vector2(0.5f, 0.5f));
    public FloatParameter intensity = new(0, 0, 1);
    public FloatParameter smoothness = new(0.2f, 0.01f, 1);
}

/// <summary>Shows what is away from a distance out of focus.</summary>
[Serializable]
public sealed class DepthOfField : PictureEffect
{
    public const int Off = 0, Gaussian = 1, Bokeh = 2;

    public IntParameter mode = new(Off, Off, Bokeh);
    /// <summary>For the gaussian mode: where the blur begins and where it is full.</summary>
    public FloatParameter gaussianStart = new(10, 0);
    public FloatParameter gaussianEnd = new(30, 0);
    public FloatParameter gaussianMaxRadius = new(1, 0.5f, 1.5f);
    /// <summary>For the bokeh mode, as on a camera: metres, millimetres and f-number.</summary>
    public FloatParameter focusDistance = new(10, 0.1f);
    public FloatParameter focalLength = new(50, 1, 300);
    public FloatParameter aperture = new(5.6f, 1, 32);
    public IntParameter bladeCount = new(5, 3, 9);
    public FloatParameter bladeCurvature = new(1, 0, 1);
    public FloatParameter bladeRotation = new(0, -180, 180);
}

/// <summary>Blurs the picture away from a point, as in a rush towards it.</summary>
[Serializable]
public sealed class RadialBlur : PictureEffect
{
    public IntParameter iteration = new(10, 1, 30);
    /// <summary>From the middle of the picture, in parts of its width and height.</summary>
    public Vector2Parameter centerPosition = new();
    /// <summary>How far the picture is smeared: 1 reaches from the edge to the centre.</summary>
    public FloatParameter blurRadius = new(0);
    /// <summary>Draws the effect in place of the built-in one, with the same values.</summary>
    public MaterialParameter material = new();
}

[Serializable]
public sealed class ColorAdjustments : PictureEffect
{
    /// <summary>In stops: 1 doubles the light.</summary>
    public FloatParameter postExposure = new(0);
    public FloatParameter contrast = new(0, -100, 100);
    public ColorParameter colorFilter = new(Color.White);
    public FloatParameter hueShift = new(0, -180, 180);
    public FloatParameter saturation = new(0, -100, 100);
}

/// <summary>Colours dark, middle and bright places each in its own way. w is added to all three channels.</summary>
[Serializable]
public sealed class ShadowsMidtonesHighlights : PictureEffect
{
    public Vector4Parameter shadows = new(new Vector4(1, 1, 1));
    public Vector4Parameter midtones = new(new Vector4(1, 1, 1));
    public Vector4Parameter highlights = new(new Vector4(1, 1, 1));
    public FloatParameter shadowsStart = new(0, 0);
    public FloatParameter shadowsEnd = new(0.3f, 0);
    public FloatParameter highlightsStart = new(0.55f, 0);
    public FloatParameter highlightsEnd = new(1, 0);
}
