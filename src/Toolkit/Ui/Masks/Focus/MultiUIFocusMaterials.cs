/*
 * Opens one hole per element in a darkened screen and shrinks each from the size of the canvas to
 * that of its element. The base class keeps the centres and corners, and the two subclasses keep
 * sizes and velocities in arrays with one entry per element. The order of calls matters: Init and
 * InitCorners, then CalculateDistance, InitMaterialMultiCenter and InitMaterialSlider, and then
 * DriveMaterialSlider once a frame.
 */
using System;
using System.Collections.Generic;
using System.Runtime.InteropServices;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>A hole for each of several elements.</summary>
public interface IMultiUIFocusMaterial : IFocusMaterial
{
    /// <param name="offsetList">For each element, how much larger its hole is; null for no margins.</param>
    void SetOffetset(List<float>? offsetList);

    /// <summary>Takes the four corners of each element. The arrays are kept and written to.</summary>
    void InitCorners(List<Vector3[]> cornersList);

    /// <summary>
    /// Call it after CalculateDistance, which still needs the elements' corners, and before
    /// InitMaterialSlider, which needs the centres and the canvas's corners.
    /// </summary>
    void InitMaterialMultiCenter();
}

public abstract class MultiUIFocusMaterialAbstract : IMultiUIFocusMaterial
{
    private static readonly int count = Shader.PropertyId("_Count"), centers = Shader.PropertyId("_CenterList");

    protected FocusCanvas _canvasRT;
    protected Material _material = null!;
    protected readonly List<Vector4> centerList = [];

    /// <summary>Of the elements, and once the holes' centres are known those of the canvas.</summary>
    protected List<Vector3[]> _cornersList = [];
    protected List<float>? offsetList;
    protected float smoothTime = 0.3f;

    public void Init(Canvas canvas, Material material) => (_canvasRT, _material) = (new FocusCanvas(canvas), material);

    public void SetOffetset(List<float>? offsetList) => this.offsetList = offsetList;

    public void SetSmoothTime(float smoothTime) => this.smoothTime = smoothTime;

    public void InitCorners(List<Vector3[]> cornersList) => _cornersList = cornersList;

    public void InitMaterialMultiCenter()
    {
        centerList.Clear();
        foreach (var corners in _cornersList)
        {
            centerList.Add(_canvasRT.CenterOf(corners));
            // Overwrites the element's corners with those of the canvas, so the centre has to be
            // taken first. A second call without new corners would centre every hole on the
            // canvas.
            _canvasRT.GetCorners(corners);
        }
        ShowCenters();
    }

    public virtual void ResetMaterial()
    {
        // Leaves a single centre at (0, 0), for which the subclasses then send a single size.
        centerList.Clear();
        centerList.Add(default);
        ShowCenters();
    }

    public abstract void CalculateDistance();

    public abstract void InitMaterialSlider();

    public abstract void DriveMaterialSlider();

    /// <summary>
    /// Elements beyond the end of the list get no margin, so it may be shorter than the list of
    /// elements.
    /// </summary>
    protected float OffsetOf(int element) => offsetList != null && element < offsetList.Count ? offsetList[element] : 0;

    private void ShowCenters()
    {
        _material.SetInt(count, centerList.Count);
        // The span looks straight into the list's storage, which spares a copy; the list mustn't
        // change its length while the span is in use.
        _material.SetVectors(centers, CollectionsMarshal.AsSpan(centerList));
    }
}

/// <summary>Round holes.</summary>
public class MultiUIFocusMaterialCircular : MultiUIFocusMaterialAbstract
{
    private static readonly int radii = Shader.PropertyId("_SilderList");

    /// <summary>The radii in the end, and those that are shown.</summary>
    private float[] diameters = [], currents = [];
    private float[] yVelocitys = [];

    public override void CalculateDistance()
    {
        // Fresh arrays also put the shown radii back to 0, from which InitMaterialSlider raises
        // them. An element of 200 by 100 with a margin of 10 ends at a radius of 111.8 + 10 =
        // 121.8.
        var count = _cornersList.Count;
        (diameters, currents, yVelocitys) = (new float[count], new float[count], new float[count]);
        for (var i = 0; i < count; i++)
            diameters[i] = _canvasRT.RadiusOf(_cornersList[i]) + OffsetOf(i);
    }

    public override void InitMaterialSlider()
    {
        for (var i = 0; i < currents.Length; i++)
        {
            // The farthest corner decides, so that the hole starts around the whole canvas. With
            // corners at (±400, ±300) and a centre at (100, 0) that is 583.1, the way to (-400,
            // -300).
            foreach (var corner in _cornersList[i])
                currents[i] = MathF.Max(currents[i], _canvasRT.Distance(corner, centerList[i]));
        }
        _material.SetFloats(radii, currents);
    }

    public override void DriveMaterialSlider()
    {
        var changed = false;
        // The operator doesn't short-circuit, so every hole takes its step even when an earlier
        // one has already changed.
        for (var i = 0; i < currents.Length; i++)
            changed |= FocusCanvas.Approach(ref currents[i], diameters[i], ref yVelocitys[i], smoothTime);
        if (changed)
            _material.SetFloats(radii, currents);
    }

    public override void ResetMaterial()
    {
        base.ResetMaterial();
        _material.SetFloats(radii, [0]);
    }
}

/// <summary>Holes with four corners.</summary>
public class MultiUIFocusMaterialRect : MultiUIFocusMaterialAbstract
{
    private static readonly int halfWidths = Shader.PropertyId("_SliderXList"), halfHeights = Shader.PropertyId("_SliderYList");

    /// <summary>Half their sizes in the end, and as they are shown.</summary>
    private float[] offsetXs = [], offsetYs = [], currentXs = [], currentYs = [];
    private float[] xVelocitys = [], yVelocitys = [];

    public override void CalculateDistance()
    {
        var count = _cornersList.Count;
        (offsetXs, offsetYs, currentXs, currentYs) = (new float[count], new float[count], new float[count], new float[count]);
        (xVelocitys, yVelocitys) = (new float[count], new float[count]);
        // The sizes start with a velocity of 1 unit a second instead of from rest.
        Array.Fill(xVelocitys, 1);
        Array.Fill(yVelocitys, 1);
        for (var i = 0; i < count; i++)
        {
            // An element of 200 by 100 with a margin of 10 gives 110 and 60, since the margin is
            // added to each half and so counts on every side.
            var half = _canvasRT.HalfSizeOf(_cornersList[i]);
            (offsetXs[i], offsetYs[i]) = (half.x + OffsetOf(i), half.y + OffsetOf(i));
        }
    }

    public override void InitMaterialSlider()
    {
        // Corners 0 and 2 raise the width, 1 and 3 the height, each by its full distance from the
        // centre, which is never less than the way to the canvas's edge.
        for (var i = 0; i < currentXs.Length; i++)
            _canvasRT.Enclose(_cornersList[i], centerList[i], ref currentXs[i], ref currentYs[i]);
        Show(currentXs, currentYs);
    }

    public override void DriveMaterialSlider()
    {
        for (var i = 0; i < currentXs.Length; i++)
        {
            // Whether a size still changes isn't asked here; both arrays are sent every frame.
            FocusCanvas.Approach(ref currentXs[i], offsetXs[i], ref xVelocitys[i], smoothTime);
            FocusCanvas.Approach(ref currentYs[i], offsetYs[i], ref yVelocitys[i], smoothTime);
        }
        Show(currentXs, currentYs);
    }

    public override void ResetMaterial()
    {
        base.ResetMaterial();
        Show([1], [1]);
    }

    private void Show(ReadOnlySpan<float> x, ReadOnlySpan<float> y)
    {
        _material.SetFloats(halfWidths, x);
        _material.SetFloats(halfHeights, y);
    }
}
