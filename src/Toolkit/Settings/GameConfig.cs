using Brimhold.Engine;
using Quarn.Runtime;

namespace Brimhold.Toolkit.Settings;

/// <summary>What the start scene hands to the game: its fixed cameras and a few tables of looks.</summary>
public class GameConfig : MonoSingleton<GameConfig>
{
    public Camera? uiCamera;
    public Camera? worldCamera;
    public Camera? unPostProcessCamera;
    public Camera? ui3DCamera;
    public GameObject? ui3DCameraRoot;
    public GameObject? mainCameraRoot;
    public Texture? EquipmentReflection;
    public GraphicQualityConfig?[] QualityConfigs = [];
    public Color[] InnerCitySkyColors = [];
    public Color[] BigWorldSkyColors = [];
    public BattleConfigPathCollect? battleConfigPathCollect;
    public Curve[] animationCurves = [];

    public Camera? GetUICamera() => uiCamera;
    public Camera? GetSceneCamera() => worldCamera;
    public Camera? GetUnPostProcessCamera() => unPostProcessCamera;
    public Camera? GetUI3DCamera() => ui3DCamera;
    public GameObject? GetUI3DCameraRoot() => ui3DCameraRoot;
    public GameObject? GetMainCameraRoot() => mainCameraRoot;
    public Texture? GetEquipmentReflection() => EquipmentReflection;
    public GraphicQualityConfig?[] GetQualityConfigs() => QualityConfigs;
    public BattleConfigPathCollect? GetBattleConfig() => battleConfigPathCollect;

    public Color GetSkyColor(int index, bool isInnerCity) => (isInnerCity ? InnerCitySkyColors : BigWorldSkyColors)[index];

    /// <returns>null behind the last one.</returns>
    public Curve? GetAnimationCurve(int index) => index < animationCurves.Length ? animationCurves[index] : null;
}

/// <inheritdoc/>
public class OpenGameConfig : GameConfig;
