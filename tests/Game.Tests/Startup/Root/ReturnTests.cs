using System;
using Brimhold.Engine;
using Brimhold.Game.Startup;
using Brimhold.Toolkit.Script;
using Quarn.Modular;
using Xunit;

namespace Brimhold.Game.Tests.Startup;

public sealed class ReturnTests(PackedSample sample) : IClassFixture<PackedSample>
{
    [Fact]
    public void ThePlayerComesBackToTheLoginScreenWhateverFailsOnTheWay()
    {
        using var stage = new StartStage(sample);
        using var log = new LogLines();
        stage.WaitForLoginScreen();
        var stubborn = new Stubborn();
        GameMain.Instance.GameCore!.AddModule(stubborn);
        stubborn.Init();
        stubborn.Start();
        GameHelper.ReturnLoginScene();
        stage.Frame();
        stage.WaitForLoginScreen();
        Assert.Contains(log.Errors, l => l.Contains("I won't go"));
    }

    [Fact]
    public void AScriptThatSaysMoreAfterItAskedForTheLoginLeavesTheNextGameWhole()
    {
        using var stage = new StartStage(sample);
        using var log = new LogLines();
        stage.WaitForLoginScreen();
        ScriptLuaModule.LuaModule!.Env!.Run("""
            cs.LuaHelper.RegisterFunc(cs.LuaEventDefine.LUA_STOP, function() cs.LuaHelper.ReturnLoginScene() end)
            cs.LuaHelper.ReturnLoginScene()
            cs.LuaHelper.ReturnLoginScene()
            cs.GameMain.Instance:RunCheckVersionWhenPlay()
            """, "test");
        stage.Frame();
        GameHelper.ReturnLoginScene();
        stage.WaitForLoginScreen();
        stage.Frame(60);
        Assert.Single(GameObject.FindAll<GameMain>());
        Assert.NotNull(GameHelper.GameGenParam);
        Assert.Empty(log.Errors);
        // And it can be left again.
        GameHelper.ReturnLoginScene();
        stage.Frame();
        Assert.False(StartStage.Find("LoginScreen"));
    }

    [Fact]
    public void TheNextGameRunsAtItsUsualSpeed()
    {
        using var stage = new StartStage(sample);
        stage.WaitForLoginScreen();
        Time.Scale = 0;
        GameHelper.ReturnLoginScene();
        stage.Frame();
        stage.WaitForLoginScreen();
        Assert.Equal(1, Time.Scale);
    }

    [Theory]
    [InlineData("The land")]
    [InlineData("The misty land")]
    public void TheNextGameIsDrawnAsUsualWhereverTheLastOneHasEnded(string place)
    {
        using var stage = new StartStage(sample);
        stage.Enter();
        var usual = Drawing();
        stage.Visit(place);
        Assert.NotEqual(usual, Drawing());
        GameHelper.ReturnLoginScene();
        stage.Frame();
        stage.WaitForLoginScreen();
        Assert.Equal(usual, Drawing());

        static (float Shadows, int Renderers) Drawing() => (PipelineAsset.Current.ShadowDistance, PipelineAsset.Current.Renderers.Count);
    }

    [Fact]
    public void ARepairForgetsAllButWhatWasPaidFor()
    {
        using var stage = new StartStage(sample);
        stage.WaitForLoginScreen();
        string[] keys = ["orn.sdk.payment.7", "zev.sdk.payment.7", "orn.sdk.login", "sound"];
        foreach (var key in keys)
            Preferences.SetString(key, "kept");
        GameHelper.ResetResHotState();
        Assert.Equal("True True False False", string.Join(' ', Array.ConvertAll(keys, Preferences.Has)));
        stage.Frame();
        stage.WaitForLoginScreen();
    }

    private sealed class Stubborn : ModuleBase
    {
        protected override void OnEnd() => throw new InvalidOperationException("I won't go");

        protected override void OnDispose() => throw new InvalidOperationException("I won't go");
    }
}
