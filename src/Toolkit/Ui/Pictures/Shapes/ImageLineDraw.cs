using System;
using Brimhold.Engine;
using Quarn.Runtime.Logic;

namespace Brimhold.Toolkit.Ui;

/// <summary>
/// Turns and stretches an image until it is a straight line between two places. The plain forms draw along the image's height, those
/// named Cross along its width.
/// </summary>
public class ImageLineDraw : MonoBase
{
    /// <summary>The one on the object unless set.</summary>
    public Image? lineImage;

    public void DrawLine(GameObject from, GameObject to) => DrawLine((RectTransform)from.Transform, (RectTransform)to.Transform, 10, 1);

    /// <param name="width">In units of the interface.</param>
    /// <param name="proportion">The line's length as a part of the distance.</param>
    public void DrawLine(RectTransform from, RectTransform to, float width, float proportion)
    {
        var length = Vector3.Distance(from.Position, to.Position) / WorldUnits.PerUnit;
        Draw(from.Position, to.Position, Vector2.Down, (from.Position + to.Position) / 2, new Vector2(width, Stretch(length, proportion)));
    }

    /// <inheritdoc cref="DrawLine(RectTransform, RectTransform, float, float)"/>
    public void DrawLineByPos(float fromX, float fromY, float toX, float toY, float width, float proportion)
    {
        Vector3 from = new(fromX, fromY, 0), to = new(toX, toY, 0);
        Draw(from, to, Vector2.Down, (from + to) / 2, new Vector2(width, Stretch(Vector3.Distance(from, to) / WorldUnits.PerUnit, proportion)));
    }

    /// <inheritdoc cref="DrawLine(RectTransform, RectTransform, float, float)"/>
    public void DrawLineCross(RectTransform from, RectTransform to, float width, float proportion)
    {
        var length = Vector3.Distance(from.Position, to.Position) / WorldUnits.PerUnit;
        Draw(from.Position, to.Position, Vector2.Right, (from.Position + to.Position) / 2, new Vector2(Stretch(length, proportion), width));
    }

    /// <summary>The places are those of the object's siblings.</summary>
    /// <inheritdoc cref="DrawLine(RectTransform, RectTransform, float, float)"/>
    public void DrawLineCrossByPos(float fromX, float fromY, float toX, float toY, float width, float proportion)
    {
        Vector3 from = new(fromX, fromY, 0), to = new(toX, toY, 0);
        var centre = (from + to) / 2;
        Draw(from, to, Vector2.Right, Transform.Parent ? Transform.Parent.TransformPoint(centre) : centre,
            new Vector2(Stretch(Vector3.Distance(from, to), proportion), width));
    }

    public void AdjustWidth(float value)
    {
        Init();
        if (lineImage)
            lineImage.RectTransform.SizeDelta += new Vector2(value, 0);
    }

    protected override void OnInit()
    {
        base.OnInit();
        if (!lineImage)
            lineImage = GetComponent<Image>();
        if (!lineImage)
            return;
        lineImage.RectTransform.Pivot = new Vector2(0.5f, 0.5f);
        lineImage.RectTransform.LocalPosition = default;
    }

    private static float Stretch(float length, float proportion) => Math.Max(1, length) * proportion;

    /// <param name="axis">The direction of the image that will point from start to end.</param>
    private void Draw(Vector3 from, Vector3 to, Vector2 axis, Vector3 centre, Vector2 size)
    {
        Init();
        if (!lineImage)
            return;
        lineImage.Transform.Rotation = Quaternion.AngleAxis(Vector2.SignedAngle(axis, (Vector2)(to - from)), Vector3.Forward);
        Transform.Position = centre;
        lineImage.RectTransform.SetSize(RectAxis.Horizontal, size.x);
        lineImage.RectTransform.SetSize(RectAxis.Vertical, size.y);
    }
}
