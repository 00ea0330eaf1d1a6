using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>Lays its children out on an arc, the first one rightmost above the centre and leftmost below it.</summary>
public class UIArcAdaption : Behaviour
{
    /// <summary>The radius.</summary>
    [Stored] private float r = 1;

    /// <summary>Degrees from one child to the next.</summary>
    [Stored] private int perAngle = 30;

    /// <summary>Whether the arc lies above the centre.</summary>
    [Stored] private bool signFlag;

    /// <summary>Whether the children share <see cref="autoRange"/> evenly, in degrees.</summary>
    [Stored] private bool auto;
    [Stored] private float autoRange = 180;

    private readonly List<Transform> shown = [];

    public void SetR(float value) => r = value;

    public void SetAngle(int value) => perAngle = value;

    public void SetSign(bool value) => signFlag = value;

    public void SetNewAutoRange(float value) => autoRange = value;

    public void AutoAdaption(bool useAuto)
    {
        auto = useAuto;
        Adaption();
    }

    /// <summary>To be called after any change, also when children come, go or hide.</summary>
    public void Adaption()
    {
        shown.Clear();
        foreach (var child in Transform)
        {
            if (child.GameObject.IsCustomActiveSelf() && child.GetComponent<LayoutElement>() is not { IgnoreLayout: true })
                shown.Add(child);
        }
        var step = auto ? autoRange / shown.Count : perAngle;
        var sign = signFlag ? 1 : -1;
        for (var i = 0; i < shown.Count; i++)
        {
            var (sin, cos) = MathF.SinCos((90 + step * ((shown.Count - 1) / 2f - i)) * Maths.DegToRad);
            shown[i].LocalPosition = new Vector3(-sign * r * cos, sign * r * sin, 0);
        }
    }
}
