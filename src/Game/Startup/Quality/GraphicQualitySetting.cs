using Brimhold.Engine;

namespace Brimhold.Game.Startup;

/// <summary>The quality level that is drawn, and what it says about effects and shadows.</summary>
public static partial class GraphicQualitySetting
{
    public static void Start()
    {
    }

    public static void Destroy()
    {
    }

    /// <summary>Stores a level for the next start; a value that is none is ignored.</summary>
    public static void SetGraphicQuality(int lv)
    {
    }

    public static void ChangeGraphicQuality(float score)
    {
    }

    public static void SetItemShadow(GameObject? go, bool force)
    {
    }

    public static void SetCameraAntiAliasing()
    {
    }

    public static void PerformanceTest()
    {
    }

    public static void StopPerformanceTest()
    {
    }
}
