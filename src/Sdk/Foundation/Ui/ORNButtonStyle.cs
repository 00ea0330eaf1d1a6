using Brimhold.Engine;

namespace ORN.Base.Foundation.UI.Framework;

/// <summary>How a button of a panel looks. Paths are those of the framework's asset loader.</summary>
public class ORNButtonStyle
{
    public Color TextColor { get; set; }
    public Color TextDisabledColor { get; set; }
    public string? BackgroundPath { get; set; }
    public string? BackgroundDisabledPath { get; set; }
    public string? IconPath { get; set; }
    public string? IconDisabledPath { get; set; }
}
