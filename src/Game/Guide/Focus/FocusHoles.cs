using Brimhold.Engine;
using Brimhold.Toolkit.Ui;
using Quarn.Modular.UI;

namespace Brimhold.Game.Guide;

/// <summary>What the overlays that darken the screen around what is meant have in common.</summary>
internal static class FocusHoles
{
    /// <returns>null without a material, since there is nothing to cut a hole into then.</returns>
    public static T? Make<T>(T hole, Material? material) where T : class, IFocusMaterial
    {
        if (!material)
            return null;
        hole.Init(UIRoot.Instance.Canvas, material);
        hole.ResetMaterial();
        return hole;
    }

    /// <summary>Opens the hole as wide as the screen; from there it closes on the target.</summary>
    /// <param name="corners">Kept by the hole and written to.</param>
    public static void Begin(IUIFocusMaterial hole, RectTransform target, Vector3[] corners, float offset, float seconds)
    {
        target.GetWorldCorners(corners);
        hole.SetOffetset(offset);
        hole.SetSmoothTime(seconds);
        hole.InitCorners(corners);
        hole.CalculateDistance();
        hole.InitMaterialCenter();
        hole.InitMaterialSlider();
    }
}
