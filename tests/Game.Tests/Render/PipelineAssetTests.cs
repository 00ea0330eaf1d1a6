using Brimhold.Engine;
using Brimhold.Game.Tests.Resources;
using Brimhold.Toolkit.Render;
using Brimhold.Toolkit.Resources;
using Quarn.Modular.Ioc;
using Xunit;

namespace Brimhold.Game.Tests.Render;

public sealed class PipelineAssetTests
{
    /// <summary>On the way back to the login the last screen's 3D scene still asks for it.</summary>
    [Fact]
    public void AnotherPipelineTakesOverAlsoInAGameThatBeginsAfterTheFirstUse()
    {
        using var stage = new BundleStage();
        var bundles = IoCRepository.Instance.Get<IAssetBundleService>();
        IoCRepository.Instance.UnBind<IAssetBundleService>();
        RenderPipelineMgr.Instance.Destroy();
        Assert.NotNull(RenderPipelineMgr.Instance);
        IoCRepository.Instance.Bind<IAssetBundleService>(bundles);
        stage.Content.Write("look/Evening.data.json", """{ "type": "PipelineAsset" }""");
        stage.Start();
        RenderPipelineMgr.Instance.SetCurPipelineAsset("Evening");
        stage.Until(() => PipelineAsset.Current.Name == "Evening");
        RenderPipelineMgr.Instance.Destroy();
        PipelineAsset.Current = null;
    }
}
