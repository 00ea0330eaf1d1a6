using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Render;
using Xunit;

namespace Brimhold.Game.Tests.Render;

public sealed class WindowBlurTests : IDisposable
{
    private readonly Stage stage = new(81, 61);
    private readonly UIBlurFeature blur = new() { settings = { m_Material = new Material("Hidden/OffsetBlur") } };
    private readonly List<string> told = [];

    public WindowBlurTests()
    {
        PipelineAsset.Current = new PipelineAsset();
        for (var i = 0; i < 3; i++)
            PipelineAsset.Current.Renderers.Add(new PipelineRenderer());
        PipelineAsset.Current.Renderers[2].Features.Add(blur);
        // Draws first, and no interface.
        AddCamera(-1, ~(1 << Layers.UI), Color.Red);
        AddCamera(0, 1 << Layers.UI, Color.White);
    }

    private static UIBlurMgr Blurs => UIBlurMgr.Instance;

    public void Dispose()
    {
        Blurs.Destroy();
        RenderPipelineMgr.Instance.Destroy();
        stage.Dispose();
    }

    [Fact]
    public void EachWindowGetsItsPictureAndIsTold()
    {
        using var log = new LogLines();
        stage.Frame(2);
        UIBlurMask one = AddWindow(), other = AddWindow(), gone = AddWindow();
        Blurs.BlurUIMask(one, () =>
        {
            told.Add("one");
            Blurs.BlurUIMask(one, () => told.Add("again"));
            throw new InvalidOperationException("of the window");
        });
        Blurs.BlurUIMask(other, () => told.Add("other"));
        Blurs.BlurUIMask(gone, () => told.Add("gone"));
        Assert.Equal((false, Color.Clear), (other.ChildMask!.ActiveSelf, other.BlurMask!.Color));
        EngineObject.DestroyNow(gone.GameObject);
        stage.Frame(2);
        Assert.Equal(["one", "other", "gone"], told);
        Assert.Equal((true, Color.White), (other.ChildMask!.ActiveSelf, other.BlurMask!.Color));
        var picture = (RenderTarget)other.BlurMask.Texture!;
        Assert.Equal((40, 30, new Color32(255, 255, 255)), (picture.Width, picture.Height, picture.ReadPixels()[600]));
        stage.Frame(3);
        Assert.Equal(["one", "other", "gone", "again"], told);
        Assert.True(one.ChildMask!.ActiveSelf);
        Assert.Contains(log.Lines, l => l.Contains("of the window"));

        Blurs.BlurUIMask(other);
        stage.Frame(3);
        Assert.Same(picture, other.BlurMask.Texture);
        Assert.True(blur.settings.bDisRun);
    }

    [Fact]
    public void WithoutABlurTheWindowIsShownAllTheSame()
    {
        var window = AddWindow();
        blur.Active = false;
        Blurs.BlurUIMask(window, () => told.Add("plain"));
        Blurs.BlurUIMask(null, () => told.Add("none"));
        Assert.Equal((true, 2), (window.ChildMask!.ActiveSelf, told.Count));
    }

    private static void AddCamera(float depth, int layers, Color background)
    {
        var camera = new GameObject("Camera").AddComponent<Camera>();
        (camera.Depth, camera.CullingMask, camera.ClearMode, camera.Background, camera.RendererIndex) = (depth, layers, CameraClear.Color, background, 2);
    }

    private static UIBlurMask AddWindow()
    {
        var window = new GameObject("Window", typeof(RectTransform), typeof(RawImage));
        new GameObject("Content", typeof(RectTransform)).Transform.SetParent(window.Transform, false);
        return window.AddComponent<OpenUIBlurMask>();
    }
}
