using Brimhold.Engine;

namespace Brimhold.Game.WorldMap;

/// <summary>Lets scripts trade the world map's looks for speed: how far shadows reach, and how many clouds there are.</summary>
public class LODMapQualityBridge
{
    private PipelineAsset? _renderPipeline;
    private float _defaultShadowDistance;

    public LODMapQualityBridge() => GetRenderPipeline();

    /// <summary>Finds the settings by which cameras draw now, and remembers how far shadows reach by default.</summary>
    public void GetRenderPipeline()
    {
        var current = PipelineAsset.Current;
        if (_renderPipeline)
        {
            if (_renderPipeline == current)
                return;
            // The player has chosen another quality, and may come back to this one.
            _renderPipeline.ShadowDistance = _defaultShadowDistance;
        }
        _renderPipeline = current;
        if (_renderPipeline)
            _defaultShadowDistance = _renderPipeline.ShadowDistance;
        else
            EngineLog.Error("get RenderPipeline fail");
    }

    public void SetShadowDistance(float distance)
    {
        GetRenderPipeline();
        if (_renderPipeline)
            _renderPipeline.ShadowDistance = distance;
    }

    public void SetDefaultShadowDistance()
    {
        // Of the present quality.
        GetRenderPipeline();
        SetShadowDistance(_defaultShadowDistance);
    }

    /// <summary>Does nothing on a map without clouds, as all that follow.</summary>
    public void AddCloud(int num) => Clouds?.AddCloud(num);

    public void RemoveCloud(int num) => Clouds?.RemoveCloud(num);

    public void SetCloudAverage(int num) => Clouds?.SetCloudAverage(num);

    public void SetCloud2DMode(bool v) => Clouds?.Set2DMode(v);

    private static CloudMgr? Clouds => SceneMgr.GetInstance().GetWorldScene()?.GetCloudMgr();
}
