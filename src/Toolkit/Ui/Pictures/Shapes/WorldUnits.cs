using Quarn.Modular.UI;

namespace Brimhold.Toolkit.Ui;

internal static class WorldUnits
{
    /// <summary>How long a unit of the interface is in the world.</summary>
    public static float PerUnit => UIRoot.HasInstance() && UIRoot.Instance.Transform.LocalScale.x is > 0 and var scale ? scale : 1;
}
