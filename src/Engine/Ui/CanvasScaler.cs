using System;

namespace Brimhold.Engine;

public enum ScaleMode
{
    ConstantPixels,
    /// <summary>The canvas keeps the size that its screens were drawn for.</summary>
    ReferenceSize,
}

public enum ScreenMatch
{
    /// <summary>Between fitting the width and fitting the height.</summary>
    WidthOrHeight,
    /// <summary>The canvas is never smaller than the reference size.</summary>
    Expand,
    /// <summary>The canvas is never larger than the reference size.</summary>
    Shrink,
}

/// <summary>Decides how many pixels a UI unit of its root canvas has.</summary>
[Needs(typeof(Canvas))]
public class CanvasScaler : Behaviour
{
    [Stored] private ScaleMode scaleMode;
    [Stored] private float scaleFactor = 1;
    [Stored] private Vector2 referenceSize = new(720, 1280);
    [Stored] private ScreenMatch screenMatch;
    [Stored] private float match;

    public ScaleMode ScaleMode { get => scaleMode; set => scaleMode = value; }

    /// <summary>Pixels per unit in the mode "constant pixels".</summary>
    public float ScaleFactor { get => scaleFactor; set => scaleFactor = value; }

    public Vector2 ReferenceSize { get => referenceSize; set => referenceSize = value; }

    public ScreenMatch ScreenMatch { get => screenMatch; set => screenMatch = value; }

    /// <summary>0 fits the width, 1 the height.</summary>
    public float Match { get => match; set => match = value; }

    /// <summary>Gives the canvas its new scale at once, for whoever measures something before the next layout.</summary>
    public void Apply()
    {
        if (GetComponent<Canvas>() is { IsRoot: true } canvas)
            canvas.Place();
    }

    protected internal override void OnSwitchedOn() => GetComponent<Canvas>()?.SetScaler(this);

    protected internal override void OnSwitchedOff() => GetComponent<Canvas>()?.SetScaler(null);

    internal float FactorFor(Vector2 pixels)
    {
        if (scaleMode == ScaleMode.ConstantPixels || referenceSize.x <= 0 || referenceSize.y <= 0)
            return Math.Max(0.01f, scaleFactor);
        var (wide, high) = (pixels.x / referenceSize.x, pixels.y / referenceSize.y);
        return screenMatch switch
        {
            ScreenMatch.Expand => Math.Min(wide, high),
            ScreenMatch.Shrink => Math.Max(wide, high),
            // Twice as wide and half as high must meet at "unchanged", so the factors are mixed as powers.
            _ => MathF.Pow(wide, 1 - match) * MathF.Pow(high, match),
        };
    }
}
