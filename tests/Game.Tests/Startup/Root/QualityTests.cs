using Brimhold.Engine;
using Brimhold.Engine.Tests.Assets;
using Brimhold.Game.Startup;
using Brimhold.Game.Tests.Resources;
using Brimhold.Toolkit.Settings;
using Quarn.Runtime.Util;
using Xunit;
using Assert = Xunit.Assert;

namespace Brimhold.Game.Tests.Startup;

public sealed class QualityTests
{
    [Theory]
    [InlineData("Hardware SDM845 APQ8096 rev 1", "APQ8096", null, null)]
    [InlineData("qualcomm sdm660 octa", "SDM660", null, null)]
    [InlineData("Helio G99 (MT6789)", null, "HELIO", null)]
    [InlineData("hi3660 kirin 960", null, null, "KIRIN")]
    [InlineData("plain", null, null, null)]
    public void ProcessorsAreKnownByTheirNames(string text, string? qualcomm, string? mediatek, string? kirin) => Assert.Equal(
        (qualcomm, mediatek, kirin),
        (GraphicQualitySetting.ParseQualcommCpuName(text), GraphicQualitySetting.ParseMTKCpuName(text), GraphicQualitySetting.ParseKirinCpuName(text)));

    [Theory]
    [InlineData("Mali-G76 MC4", true)]
    [InlineData("Mali-G77", false)]
    [InlineData("Adreno (TM) 610", true)]
    [InlineData("Adreno (TM) 640", false)]
    [InlineData("Other 610", false)]
    public void SomeGraphicsUnitsNeedOtherShaders(string name, bool expected) => Assert.Equal(expected, GraphicQualitySetting.IsInvalidGPUDevice(name));

    [Fact]
    public void TheStoredLevelDecidesWhatIsDrawn()
    {
        using var stage = new BundleStage();
        stage.Content.Write("quality/Quality_Low.data.json", Level("Low", false, 512));
        stage.Content.Write("quality/Quality_High.data.json", Level("High", true, 2048));
        stage.Content.Write("quality/DevicesInfo.data.json", """{ "type": "DeviceScoreConfig", "fields": { "HighScoreLine": 50, "MiddleScoreLine": 30 } }""");
        stage.Start();

        var bloom = new VolumeProfile().Add<Bloom>();
        var volume = new GameObject("Global Volume").AddComponent<Volume>();
        volume.Profile = new VolumeProfile();
        volume.Profile.Components.Add(bloom);
        volume.GameObject.AddComponent<OpenChangeVolumeSetting>();

        GraphicQualitySetting.SetGraphicQuality(1);
        GraphicQualitySetting.SetGraphicQuality(4); // no level
        GraphicQualitySetting.Start();
        Assert.Equal((512, false, false), (PipelineAsset.Current.ShadowMapSize, PipelineAsset.Current.Shadows, bloom.active));

        // An unknown device begins low and gets the level that its measured frame rate allows.
        UserDataManager.SetInt("GraphicQualitySetting", 4);
        GraphicQualitySetting.Start();
        Assert.Equal(1, GraphicQualitySetting.QualityLevel);
        GraphicQualitySetting.ChangeGraphicQuality(50);
        Assert.Equal((2048, true, true), (PipelineAsset.Current.ShadowMapSize, PipelineAsset.Current.Shadows, bloom.active));

        var building = new GameObject("Tower") { Layer = Layers.Building };
        var (renderer, painted) = (building.AddComponent<MeshRenderer>(), new GameObject("Shadow"));
        painted.Transform.SetParent(building.Transform);
        GraphicQualitySetting.SetItemShadow(building, false);
        Assert.Equal((true, false), (renderer.CastShadows, painted.ActiveSelf));
        GraphicQualitySetting.Destroy();
        GraphicQualitySetting.SetItemShadow(building, false);
        Assert.Equal((false, true), (renderer.CastShadows, painted.ActiveSelf));
    }

    [Fact]
    public void TheMeasurementEndsByItself()
    {
        using var stage = new Stage(64, 64);
        using var content = new ContentFolder();
        content.Write("Test.template.json", """
            { "objects": [ { "name": "Test", "components": [ { "type": "Transform" },
              { "type": "OpenPerformanceCheck", "fields": { "mat": { "builtin": "Lit/Colour" }, "totalTime": 0.05 } } ] } ] }
            """);
        var config = new GameObject("GameApp").AddComponent<GameConfig>();
        config.worldCamera = new GameObject("Scene").AddComponent<Camera>();
        config.uiCamera = new GameObject("Interface").AddComponent<Camera>();
        config.worldCamera.enabled = false;
        var test = EngineObject.Copy(Assets.OpenLoose(content.Path).Load<GameObject>("Test")!);
        stage.Until(() => test == null);
        Assert.True(config.worldCamera.enabled);
    }

    private static string Level(string name, bool shadows, int size) => $$"""
        { "type": "GraphicQualityConfig", "fields": { "QualityLevel": "{{name}}", "BuildingShadow": {{(shadows ? "true" : "false")}}, "UseBloom": {{(shadows ? "true" : "false")}}, "ShadowLevel": {{size}} } }
        """;
}
