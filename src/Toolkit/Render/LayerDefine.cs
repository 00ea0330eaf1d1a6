using Brimhold.Engine;

namespace Brimhold.Toolkit.Render;

/// <summary>Names of the layers that game code and scripts use.</summary>
public static class LayerDefine
{
    public const string DEFAULT = "Default";
    public const string TRANSPARENT_FX = "TransparentFX";
    public const string IGNORE_RAYCAST = "IgnoreRaycast";
    public const string WATER = "Water";
    public const string UI = "UI";
    public const string PLAYER = "Player";
    public const string BUILDING = "Building";
    public const string MAP = "Map";
    public const string PHYSICLAYER = "PhysicLayer";
    public const string UNPOSTPROCESS = "UnPostProcessLayer";
    public const string CLICK_EFFECT_UI = "ClickEffectUI";
    public const string UI_FOG = "UIFog";

    /// <summary>The ground that rays look for heights on.</summary>
    public static int PhysicLayerMask => 1 << Layers.PhysicLayer;

    /// <summary>What stays as it is when the picture gets its finish.</summary>
    public static int UnPostProcessMask => 1 << Layers.UnPostProcessLayer;

    public static int UnPostProcessLayer => Layers.UnPostProcessLayer;
}
