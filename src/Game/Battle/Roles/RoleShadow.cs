using System;
using Brimhold.Engine;
using Brimhold.Toolkit.Resources;

namespace GameApp.Battle;

/// <summary>The dark patch below somebody in a fight or a dungeon. A pool lends it until it is given back.</summary>
/// <param name="height">Above the ground.</param>
internal sealed class RoleShadow(float height)
{
    private GameObject? shown;
    private bool isActive;
    private float scale;

    /// <summary>Grows with each <see cref="Return"/>: what was asked for before goes back.</summary>
    private int life;

    /// <summary>How the next one is to look.</summary>
    public void Begin(float size) => (isActive, scale) = (true, size);

    /// <summary>Does nothing when there is one.</summary>
    public void Ask(string template, Transform? parent)
    {
        if (shown)
            return;
        var asked = life;
        Borrowed.Ask(template, true, shadow =>
        {
            if (asked != life || !parent || shown)
            {
                Borrowed.Return(shadow);
                return;
            }
            Borrowed.Hang(shadow, parent);
            shadow.Transform.LocalPosition = new Vector3(0, height, 0);
            shadow.Transform.LocalRotation = Quaternion.Euler(90, 0, 0);
            shadow.Transform.LocalScale = Vector3.One * scale;
            shadow.SetActive(isActive);
            shown = shadow;
        });
    }

    public void SetActive(bool value)
    {
        isActive = value;
        shown.CustomSetActive(value);
    }

    /// <summary>A change that nobody would see is ignored.</summary>
    public void SetScale(float value)
    {
        if (MathF.Abs(value - scale) < 0.05f)
            return;
        scale = value;
        if (shown)
            shown.Transform.LocalScale = Vector3.One * value;
    }

    public void Return()
    {
        life++;
        Borrowed.Return(shown);
        shown = null;
    }
}
