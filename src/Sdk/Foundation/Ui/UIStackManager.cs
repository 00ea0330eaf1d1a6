namespace ORN.Base.Foundation.UI.Framework;

/// <summary>The SDK's open panels.</summary>
public sealed class UIStackManager
{
    public static UIStackManager Instance { get; } = new();

    /// <returns>whether a panel took the key</returns>
    public bool OnBackKeyPressed() => false;
}
