using System.Collections.Frozen;
using System.Collections.Generic;

namespace Quarn.Modular.UI;

/// <summary>The layers of the interface, from back to front.</summary>
public enum UIPanelStyle
{
    Fixed,
    Normal,
    Alert,
    GuideMask,
    Top,
    TivUI,
}

public enum DialogStyle
{
    None = 0,
    NotBringToTop = 2,
    NotClose = 4,
}

/// <summary>What becomes of a screen that is closed.</summary>
public enum CloseStyle
{
    Cache,
    Destroy,
}

/// <summary>What scripts go by when they open screens.</summary>
public static class UIPanelDefine
{
    public const string UILoginPanel = "UILoginPanel";
    public const string UIMapClickPanel = "UIMapClickPanel";

    /// <summary>The sorting order at which each layer begins.</summary>
    public static readonly IReadOnlyDictionary<UIPanelStyle, int> UIPanelOrder = new Dictionary<UIPanelStyle, int>
    {
        [UIPanelStyle.Fixed] = 100,
        [UIPanelStyle.Normal] = 1000,
        [UIPanelStyle.Alert] = 27000,
        [UIPanelStyle.GuideMask] = 28000,
        [UIPanelStyle.Top] = 29000,
        [UIPanelStyle.TivUI] = 32000,
    }.ToFrozenDictionary();
}
