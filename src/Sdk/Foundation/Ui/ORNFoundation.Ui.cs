using Brimhold.Engine;
using ORN.Base.Foundation.UI.Framework;

namespace ORN.Base.Foundation;

public delegate bool ORNFoundationIsEnablePrefabFlagDelegate();

public static partial class ORNFoundation
{
    /// <summary>Whether panels mark the template's version for their designers.</summary>
    public static ORNFoundationIsEnablePrefabFlagDelegate? IsEnablePrefabFlagDelegate;

    public static readonly ORNUIFramework UIFramework = ORNUIFramework.Instance;

    internal static bool IsPrefabFlagEnabled
    {
        get
        {
            if (IsEnablePrefabFlagDelegate is { } isEnabled)
                return isEnabled();
            EngineLog.Error("ORNFoundation : IsPrefabFlagEnableDelegate is null");
            return false;
        }
    }
}
