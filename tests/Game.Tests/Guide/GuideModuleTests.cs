using System;
using System.IO;
using Brimhold.Engine;
using Brimhold.Toolkit.Script;
using Framework.Guide;
using Xunit;

namespace Brimhold.Game.Tests.Guide;

/// <summary>What scripts hear of guides, and what they decide.</summary>
public sealed class GuideModuleTests : IDisposable
{
    private const int Ring = 5001, Call = 6001;

    private readonly string folder = Directory.CreateTempSubdirectory("brimhold-guide-").FullName;
    private readonly PanelStage stage = new();
    private readonly GuideSystemModule module = new();
    private readonly LuaHost lua;

    public GuideModuleTests()
    {
        lua = new LuaHost(folder);
        lua.AddAssembly(typeof(GuideWrapper).Assembly);
        lua.Run("heard = {}", "test");
        On(LuaEventDefine.LUA_GuideGroupStatus, "function(guide, node, type, tag) heard[#heard + 1] = 'status ' .. guide .. ' ' .. type .. ' ' .. tag end");
        GuideStage.System.Register(module);
    }

    public void Dispose()
    {
        GuideStage.System.UnRegister(module);
        stage.Dispose();
        LuaEventMgr.Instance.RemoveAllListeners();
        lua.Dispose();
        Directory.Delete(folder, true);
    }

    [Fact]
    public void ScriptsDecideOnTheirOwnSteps()
    {
        On(LuaEventDefine.LUA_GuideExecuteNode, """
            function(guide, node, type, tag, flag, ...)
                heard[#heard + 1] = table.concat({ "do", guide, node, type, tag, ... }, " ")
                if type == 6001 then cs.GuideWrapper.SetPortInt(1, 77) end
            end
            """);
        On(LuaEventDefine.LUA_GuideCheckSign, "function(guide, node, type, tag, flag, bell, count) return count == 77 and answer end");
        var step = stage.Step(2, 0, (GuideStepType)Ring, "bell", 0);
        var call = stage.Deed(1, 2, (GuideExcudeType)Call, "bell", 0);
        // Both see the same variables.
        step.argvGuids = call.argvGuids;
        stage.Run(call, step);
        stage.Ui.Frame(2);
        foreach (var answer in new[] { "nil", "1", "false" })
        {
            lua.Run("answer = " + answer, "test");
            GuideWrapper.OnCustomCallback(1, 2);
            Assert.Equal(2, PanelStage.At);
        }
        lua.Run("answer = true", "test");
        GuideWrapper.OnCustomCallback(1, 2);
        Assert.Equal(0, PanelStage.At);
        Assert.Equal("status 1 1 1|do 1 1 6001 1 bell 0|do 1 1 6001 1 bell 77|do 1 2 5001 1 bell 77|status 1 1 1", lua.Run("return table.concat(heard, '|')", "test")[0]);
    }

    /// <summary>Nobody would ever complete such a step.</summary>
    [Theory]
    [InlineData(null)]
    [InlineData("function() error 'broken' end")]
    public void AGuideEndsThatScriptsCannotGoOnWith(string? check)
    {
        if (check is not null)
            On(LuaEventDefine.LUA_GuideCheckSign, check);
        using var log = new LogLines();
        stage.Run(stage.Step(1, 0, (GuideStepType)Ring));
        GuideWrapper.OnCustomCallback(1, 2);
        Assert.Equal(0, PanelStage.At);
        Assert.NotEmpty(log.Errors);
    }

    [Fact]
    public void ScriptsMayEndAStepInsteadOfBeingAsked()
    {
        On(LuaEventDefine.LUA_GuideExecuteNode, "function() end");
        stage.Run(stage.Step(1, 0, (GuideStepType)Ring));
        GuideWrapper.OnCustomCallback(1, 2);
        Assert.Equal(1, PanelStage.At);
        lua.Run("cs.GuideSystem.getInstance():DoNext()", "test");
        Assert.Equal(0, PanelStage.At);
    }

    [Fact]
    public void ScriptsMayStartAnotherGuideWhereAStepIsNoMust()
    {
        On(LuaEventDefine.LUA_GuideExecuteNode, "function(guide, node) heard[#heard + 1] = 'do ' .. guide .. ' ' .. node end");
        lua.Run("cs.GuideSystem.OnGuideNoForce = function() cs.GuideWrapper.DoGuide(2, 0, nil, true) end", "test");
        stage.Guides.Add(2, 20, GuideStage.Step(20, 0));
        foreach (var first in new[] { 1, 2 })
        {
            // At the beginning of a guide, and on its way.
            lua.Run("heard = {}", "test");
            stage.Guides.Add(1, first, GuideStage.Step(1, 2), new StepNode { Guid = 2, type = Ring, bOption = true });
            GuideStage.System.DoGuide(1, 0, null, true);
            if (first == 1)
                GuideStage.System.DoNext();
            Assert.Equal(20, PanelStage.At);
            Assert.DoesNotContain("do 1 2", (string)lua.Run("return table.concat(heard, '|')", "test")[0]!);
            GuideStage.System.OverGuide(true);
        }
        Quarn.Runtime.GameSession.End();
        Assert.Null(GuideSystem.OnGuideNoForce);
    }

    [Fact]
    public void ScriptsReachWhatThePanelShows()
    {
        var picture = UiStage.Add<Image>(stage.Elements, "Picture", 0, 0, 10, 10);
        (stage.Elements.GuideImage, stage.Elements.ContinueImage) = (picture, picture);
        (stage.Elements.AvatarTitleLabel, stage.Elements.DialogArrow) = (stage.Elements.AvatarTipLabel, picture.RectTransform);
        Assert.Equal([""], lua.Run("""
            local panel, missing = cs.GuideSystem.getInstance():GetGuidePanel(), ""
            for _, name in ipairs { "TargetContainer", "BgMask", "AvatarTipLabel", "AvatarTitleLabel", "DialogArrow", "GuideImage", "ContinueImage", "GuideText",
                "SimulationClickListener" } do
                if not panel[name] then missing = missing .. name .. " " end
            end
            panel.bDoing = true
            return missing
            """, "test"));
        Assert.True(stage.Panel.m_bDoing);
    }

    [Fact]
    public void ANewPlaceStartsGuidesOnce()
    {
        var group = stage.Guides.Add(3, 1, new StepNode { Guid = 1, type = (int)GuideStepType.ClickAnywhere });
        var trigger = group.vTriggers[0];
        trigger.type = (int)GuideCustomTriggerDef.SceneChangeState;
        trigger.argvGuids = [1, 2];
        group.vPorts.AddRange([new ArgvPort { guid = 1 }, new ArgvPort { guid = 2 }]);
        group.Init(true);
        GuideStage.System.RefreshTriggers();
        GuideSystemModule.SetGameSceneMap(3, 7);
        Assert.Equal((1, 3, 7), (PanelStage.At, trigger._Ports[0].fillValue, trigger._Ports[1].fillValue));
        GuideStage.System.OverGuide(false);
        GuideSystemModule.SetGameSceneMap(3, 7);
        Assert.Equal(0, PanelStage.At);
        GuideSystemModule.SetGameSceneMap(3, 8);
        Assert.Equal(1, PanelStage.At);
    }

    private void On(LuaEventDefine id, string function) =>
        LuaEventMgr.Instance.RegisterFunc((int)id, (LuaFunction)lua.Run("return " + function, id.ToString())[0]!);
}
