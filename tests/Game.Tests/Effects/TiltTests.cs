using System.Linq;
using Brimhold.Engine;
using Brimhold.Toolkit.Effects;
using Xunit;

namespace Brimhold.Game.Tests.Effects;

public sealed class TiltTests
{
    /// <summary>Seconds in which a reading has settled.</summary>
    private const float FarApart = 0.3f;

    /// <param name="x">How much of the pull goes to the screen's right.</param>
    private static void Hold(float x) => InputQueue.Accelerated(-x * 9.80665f, 0.8f * 9.80665f, 0.5f * 9.80665f);

    private static (MainCityUIEffect, Transform[]) Make(UiStage stage)
    {
        var picture = UiStage.Add<Image>(stage.Canvas, "picture", 0, 0, 400, 400);
        var layers = Enumerable.Range(0, 3).Select(i => UiStage.Add<RectTransform>(picture, "layer" + i, 0, 0, 10, 10)).ToArray<Transform>();
        var effect = picture.GameObject.AddComponent<MainCityUIEffect>();
        effect.m_ImagesCt = layers;
        stage.Frame();
        return (effect, layers);
    }

    [Fact]
    public void LayersMoveAgainstEachOtherWhileTheDeviceIsTiltedAndRestSoonAfter()
    {
        using var stage = new UiStage();
        var (effect, layers) = Make(stage);
        Hold(0);
        stage.Frame(90);
        var before = effect.Horizontal!.mCurrentValue;
        for (var x = 0f; x < 0.6f; x += 0.04f)
        {
            Hold(x);
            stage.Frame(1, 0.1f);
        }
        var value = effect.Horizontal.mCurrentValue;
        Assert.InRange(value, before + 5, 100);
        Assert.Equal([value, -0.6f * value, -0.25f * value], layers.Select(l => l.LocalPosition.x));
        stage.Frame(120);
        var rest = effect.Horizontal.mCurrentValue;
        stage.Frame(30);
        Assert.Equal((rest, true), (effect.Horizontal.mCurrentValue, rest <= 50));
    }

    [Theory]
    // One change alone is too small to begin a tilt, but goes on with one.
    [InlineData(new[] { 0.02f }, EGyroType.NoRotate)]
    [InlineData(new[] { 0.03f, 0.05f }, EGyroType.ToRight)]
    [InlineData(new[] { 0.03f, 0.04f }, EGyroType.NoRotate)]
    [InlineData(new[] { 0.05f, 0.01f }, EGyroType.ToLeft)]
    public void ATiltBeginsWithAFirmMovement(float[] readings, EGyroType expected)
    {
        using var stage = new Stage();
        var manager = new GameObject("tilt").AddComponent<GyroManager>();
        Hold(0);
        stage.Frame(3, FarApart);
        foreach (var x in readings)
        {
            Hold(x);
            stage.Frame(1, FarApart);
        }
        Assert.Equal(expected, manager.LandscapeEGyroType);
    }

    [Fact]
    public void ASlowDragMovesThePictureToo()
    {
        using var stage = new UiStage();
        var (effect, _) = Make(stage);
        effect.scaleUI = 0.5f;
        InputQueue.PointerMoved(50, 50);
        InputQueue.ButtonDown(0, 50, 50);
        stage.Frame();
        for (var x = 50; x < 200; x++)
        {
            InputQueue.PointerMoved(x, 50);
            stage.Frame();
        }
        Assert.InRange(effect.Horizontal!.mCurrentValue, 10, 100);
    }
}
