using System;
using Brimhold.Engine;
using Brimhold.Toolkit.Resources;
using Quarn.Runtime;
using Quarn.Runtime.Util;

namespace Brimhold.Toolkit.Settings;

/// <summary>The quality level that is drawn, and what it says about effects and shadows. Without a configuration all is plain.</summary>
public static partial class GraphicQualitySetting
{
    private const string GRAPHIC_QUALITY = "GraphicQualitySetting";
    private const int UsualCount = 100;
    private const int UsualShadowLevel = 512;

    private static ResourceLoader? _loader;

    static GraphicQualitySetting() => GameSession.Ending += Destroy;

    /// <summary>Another level is drawn from now on.</summary>
    internal static event Action? Applied;

    internal static E_QualityLevel CurrentQuality { get; private set; } = E_QualityLevel.High;

    internal static GraphicQualityConfig? CurrentConfig { get; private set; }

    public static int QualityLevel => (int)CurrentQuality;
    public static E_ParticleLevel ParticleLevel => CurrentConfig?.ParticleEffectLevel ?? E_ParticleLevel.Low;
    public static int ParticleMaxCount => CurrentConfig?.ParticleEffectMaxCount ?? UsualCount;
    public static bool BuildingShadow => CurrentConfig?.BuildingShadow ?? false;
    public static bool MountainShadow => CurrentConfig?.MountainShadow ?? false;
    public static bool InstancesShadow => CurrentConfig?.InstancesShadow ?? false;
    public static bool UseBloom => CurrentConfig?.UseBloom ?? false;
    public static bool UseVignette => CurrentConfig?.UseVignette ?? false;
    public static bool UseColorAdjustments => CurrentConfig?.UseColorAdjustments ?? false;
    public static bool UseShadowsMidtonesHighlights => CurrentConfig?.UseShadowsMidtonesHighlights ?? false;
    public static int ShadowLevel => CurrentConfig?.ShadowLevel ?? UsualShadowLevel;

    // The same on all levels.
    public static int TroopMaxCount => UsualCount;
    public static int MarchLineMaxCount => UsualCount;
    public static bool TroopAction => false;
    public static bool EnableFog => false;
    public static bool UseMapDecal => false;
    public static bool ShowSceneWeather => false;

    /// <summary>Draws with the level that the player has chosen.</summary>
    public static void Start()
    {
        if (_loader != null)
            ResourceLoader.Destroy(_loader);
        _loader = ResourceLoader.Create();
        CurrentQuality = (E_QualityLevel)UserDataManager.GetInt(GRAPHIC_QUALITY, (int)E_QualityLevel.High);
        if (CurrentQuality == E_QualityLevel.MaxCount)
            CheckDevicePerformance();
        Init();
    }

    public static void Destroy()
    {
        CurrentConfig = null;
        if (_loader != null)
            ResourceLoader.Destroy(_loader);
        _loader = null;
    }

    /// <summary>Stores a level for the next start; a value that is none is ignored.</summary>
    public static void SetGraphicQuality(int lv)
    {
        if (lv is >= (int)E_QualityLevel.VeryLow and <= (int)E_QualityLevel.High)
            UserDataManager.SetInt(GRAPHIC_QUALITY, lv);
    }

    /// <summary>Smooth edges where the player wants them.</summary>
    public static void SetCameraAntiAliasing() =>
        PipelineAsset.Current.MsaaSamples = UserDataManager.GetBool_UserData("AntiAliasingSetting") ? 2 : 1;

    /// <summary>Gives an object that has been loaded the shadows of the level. A pooled object is done once, unless forced.</summary>
    public static void SetItemShadow(GameObject? go, bool force)
    {
        if (go == null || (go.Layer != Layers.Building && go.Layer != Layers.Mountain))
            return;
        var item = go.GetComponent<AssetItem>();
        if (!force && item != null && item.shadowFlag)
            return;
        var isBuilding = go.Layer == Layers.Building;
        var casts = isBuilding ? BuildingShadow : MountainShadow;
        foreach (var renderer in go.GetComponentsInChildren<Renderer>())
        {
            renderer.CastShadows = casts;
            if (!isBuilding || renderer.SharedMaterial is not { } material)
                continue;
            if (casts)
                material.EnableKeyword("_LIGHT_ON");
            else
                material.DisableKeyword("_LIGHT_ON");
        }
        // Without a real shadow, buildings have a painted one.
        if (isBuilding)
            Array.Find(go.GetComponentsInChildren<Transform>(true), t => t.Name == "Shadow").CustomSetActive(!casts);
        if (item != null)
            item.shadowFlag = true;
    }

    /// <summary>Draws with the current level.</summary>
    internal static void Init()
    {
        if (CurrentQuality <= E_QualityLevel.High)
        {
            CurrentConfig = null;
            _loader?.LoadAsset($"Quality_{CurrentQuality}", asset => CurrentConfig = asset as GraphicQualityConfig, ResourceLoadMethod.Sync);
        }
        if (CurrentConfig == null)
            return;
        PipelineAsset.Current.ShadowMapSize = ShadowLevel;
        if (IsInvalidGPUDevice())
            Shader.EnableGlobalKeyword("_HarmonyOS");
        PipelineAsset.Current.Shadows = BuildingShadow || MountainShadow || InstancesShadow;
        Applied?.Invoke();
    }

    /// <summary>Whether shaders must work around faults of the graphics unit.</summary>
    internal static bool IsInvalidGPUDevice() => IsInvalidGPUDevice(SystemInfo.GraphicsName);

    internal static bool IsInvalidGPUDevice(string graphicsName)
    {
        var name = graphicsName.ToLowerInvariant();
        string[] faulty = name.Contains("mali") ? ["g76", "g52", "g51", "t830"] : name.Contains("adreno") ? ["610", "660"] : [];
        return Array.Exists(faulty, name.Contains);
    }
}
