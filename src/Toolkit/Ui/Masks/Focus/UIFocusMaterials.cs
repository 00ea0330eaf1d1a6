using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>
/// Leads what a guide cuts out of the darkened screen: from around the whole canvas down to what is meant. All lengths are in units of
/// the canvas.
/// </summary>
public interface IFocusMaterial
{
    void Init(Canvas canvas, Material material);

    /// <param name="smoothTime">Seconds that the way takes, about.</param>
    void SetSmoothTime(float smoothTime);

    void CalculateDistance();

    void InitMaterialSlider();

    /// <summary>One frame of the way.</summary>
    void DriveMaterialSlider();

    void ResetMaterial();
}

/// <summary>A hole around one element.</summary>
public interface IUIFocusMaterial : IFocusMaterial
{
    /// <param name="offset">How much larger than the element the hole is.</param>
    void SetOffetset(float offset);

    /// <summary>Takes the element's four corners in the world. The array is kept and written to.</summary>
    void InitCorners(Vector3[] corners);

    void InitMaterialCenter();

    /// <summary>Shows the hole where it will end, without the way there.</summary>
    void SetTargetSlider();

    /// <param name="callback">Called in every frame in which the hole rests.</param>
    void SetDriveFinishCallback(Action? callback);
}

public abstract class UIFocusMaterialAbstract : IUIFocusMaterial
{
    private static readonly int centerId = Shader.PropertyId("_Center");

    protected FocusCanvas _canvasRT;
    protected Vector4 center;
    protected Material _material = null!;

    /// <summary>Of the element, and once the hole's centre is known those of the canvas.</summary>
    protected Vector3[] _corners = new Vector3[4];
    protected float smoothTime = 0.3f;
    protected float offset;
    protected Action? finishCallback;

    public void Init(Canvas canvas, Material material) => (_canvasRT, _material) = (new FocusCanvas(canvas), material);

    public void SetOffetset(float offset) => this.offset = offset;

    public void SetSmoothTime(float smoothTime) => this.smoothTime = smoothTime;

    public void InitCorners(Vector3[] corners) => _corners = corners;

    public void SetDriveFinishCallback(Action? callback) => finishCallback = callback;

    public void InitMaterialCenter()
    {
        center = _canvasRT.CenterOf(_corners);
        _material.SetVector(centerId, center);
        _canvasRT.GetCorners(_corners);
    }

    public virtual void ResetMaterial() => _material.SetVector(centerId, default);

    public abstract void CalculateDistance();

    public abstract void InitMaterialSlider();

    public abstract void DriveMaterialSlider();

    public abstract void SetTargetSlider();
}

/// <summary>A round hole.</summary>
public class UIFocusMaterialCircular : UIFocusMaterialAbstract
{
    private static readonly int radius = Shader.PropertyId("_Silder");

    /// <summary>The radius in the end, and the one that is shown.</summary>
    private float diameter, current;
    private float yVelocity;

    public override void CalculateDistance() => diameter = _canvasRT.RadiusOf(_corners) + offset;

    public override void InitMaterialSlider()
    {
        foreach (var corner in _corners)
            current = MathF.Max(current, _canvasRT.Distance(corner, center));
        _material.SetFloat(radius, current);
    }

    public override void DriveMaterialSlider()
    {
        if (FocusCanvas.Approach(ref current, diameter, ref yVelocity, smoothTime))
            _material.SetFloat(radius, current);
        else
            finishCallback?.Invoke();
    }

    public override void ResetMaterial()
    {
        base.ResetMaterial();
        _material.SetFloat(radius, 0);
    }

    public override void SetTargetSlider() => _material.SetFloat(radius, diameter);
}

/// <summary>A hole with four corners.</summary>
public class UIFocusMaterialRect : UIFocusMaterialAbstract
{
    private const float Everything = 1000;

    private static readonly int halfWidth = Shader.PropertyId("_SliderX"), halfHeight = Shader.PropertyId("_SliderY");

    /// <summary>Half its size in the end, and as it is shown.</summary>
    private float offsetX, offsetY, currentX, currentY;
    private float xVelocity, yVelocity;

    public override void CalculateDistance()
    {
        var half = _canvasRT.HalfSizeOf(_corners);
        (offsetX, offsetY) = (half.x + offset, half.y + offset);
    }

    public override void InitMaterialSlider()
    {
        _canvasRT.Enclose(_corners, center, ref currentX, ref currentY);
        Show(currentX, currentY);
    }

    public override void DriveMaterialSlider()
    {
        var changedX = FocusCanvas.Approach(ref currentX, offsetX, ref xVelocity, smoothTime);
        var changedY = FocusCanvas.Approach(ref currentY, offsetY, ref yVelocity, smoothTime);
        if (changedX)
            _material.SetFloat(halfWidth, currentX);
        if (changedY)
            _material.SetFloat(halfHeight, currentY);
        if (!changedX && !changedY)
            finishCallback?.Invoke();
    }

    public override void ResetMaterial()
    {
        base.ResetMaterial();
        Show(Everything, Everything);
    }

    public override void SetTargetSlider() => Show(offsetX, offsetY);

    private void Show(float x, float y)
    {
        _material.SetFloat(halfWidth, x);
        _material.SetFloat(halfHeight, y);
    }
}
