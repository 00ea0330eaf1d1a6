using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>A look that pictures can take on by a shared material.</summary>
internal static class PictureLook
{
    /// <summary>Fills the picture's shape with one colour; a text that names none leaves the present colour.</summary>
    public static void SetSingleColor(this Graphic graphic, string htmlColor)
    {
        graphic.Material = MaterialMgr.Instance.GetSingleColorMaterial();
        if (Color.TryParse(htmlColor, out var colour))
            graphic.Color = colour;
    }
}
