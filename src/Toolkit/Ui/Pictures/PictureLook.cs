using Brimhold.Engine;

namespace Brimhold.Game.Ui;

/// <summary>The looks that pictures can take on by a shared material.</summary>
internal static class PictureLook
{
    public static void SetGray(this Graphic graphic, bool gray) => graphic.Material = gray ? MaterialMgr.Instance.GetUIGrayMaterial() : null;

    public static bool IsGray(this Graphic graphic) => graphic.Material == MaterialMgr.Instance.GetUIGrayMaterial();

    /// <summary>Fills the picture's shape with one colour; a text that names none leaves the present colour.</summary>
    public static void SetSingleColor(this Graphic graphic, string htmlColor)
    {
        graphic.Material = MaterialMgr.Instance.GetSingleColorMaterial();
        if (Color.TryParse(htmlColor, out var colour))
            graphic.Color = colour;
    }
}
