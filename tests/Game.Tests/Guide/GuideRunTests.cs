using System;
using System.Collections.Generic;
using System.Linq;
using Framework.Guide;
using Xunit;
using static Brimhold.Game.Tests.Guide.GuideStage;

namespace Brimhold.Game.Tests.Guide;

public sealed class GuideRunTests
{
    [Fact]
    public void LeadsFromStepToStepAndEnds()
    {
        using var stage = new GuideStage();
        stage.Add(1, 10, Step(10, 11), Deed(11, 12), Step(12, 0));
        Assert.True(Fire());
        Frame(3);
        Assert.Equal(10, GuideStage.System.DoingSeqNode?.Guid);

        stage.IsDone = (_, input) => input.customType == 7;
        GuideStage.System.OnCustomCallback(6, 0, null);
        GuideStage.System.OnCustomCallback(7, 0, null);
        // An execute node is done when the guide comes to it, and again when it leaves it.
        Frame(2);
        Assert.Equal(12, GuideStage.System.DoingSeqNode?.Guid);
        GuideStage.System.OnCustomCallback(7, 0, null);

        Assert.False(GuideStage.System.bDoing);
        Assert.Equal(["start 1", "do 10", "do 11", "do 11", "do 12", "end 1"], stage.Heard);
    }

    [Fact]
    public void InputCountsOnlyOnceTheDelaysAreOver()
    {
        using var stage = new GuideStage();
        stage.IsDone = (_, _) => true;
        var step = Step(10, 0);
        (step.fDeltaTime, step.fDeltaSignTime) = (0.25f, 0.15f);
        stage.Add(1, 10, step);
        Fire();
        for (var frame = 0; frame < 4; frame++)
        {
            GuideStage.System.OnTouchBegin(1, default, default);
            Assert.True(GuideStage.System.bDoing);
            Frame();
        }
        GuideStage.System.OnTouchBegin(1, default, default);
        Assert.False(GuideStage.System.bDoing);
    }

    [Fact]
    public void AClickElsewhereEndsOnlyWhatIsNoMust()
    {
        using var stage = new GuideStage();
        stage.IsDone = (node, input) => input.widgetGuid == node.Guid;
        var free = Step(11, 0);
        free.bOption = true;
        stage.Add(1, 10, Step(10, 11), free);
        Fire();
        Click(5);
        Assert.Equal(10, GuideStage.System.DoingSeqNode?.Guid);
        // The click that completes a step says nothing about the next one.
        Click(10);
        Assert.Equal(11, GuideStage.System.DoingSeqNode?.Guid);
        Click(5);
        Assert.False(GuideStage.System.bDoing);

        static void Click(int widget) => GuideStage.System.OnUIWidgetTrigger(widget, -1, null, EUIWidgetTriggerType.Click, null);
    }

    /// <summary>Priorities in the order of the data, and the order in which they are tried.</summary>
    [Theory]
    [InlineData(new[] { 1, 3, 2 }, new[] { 3, 2, 1 })]
    [InlineData(new[] { 1, 2, 1 }, new[] { 2, 1, 1 })]
    [InlineData(new[] { 5, 5, 5, 5, 1 }, new[] { 5, 5, 5, 5, 1 })]
    public void TheHighestTriggerIsTriedFirst(int[] priorities, int[] tried)
    {
        var list = priorities.Select(p => new TriggerNode { priority = p }).ToList();
        SortUtility.QuickSortUp(ref list, 0, -1, -1);
        Assert.Equal(tried, list.Select(t => t.priority).Reverse());
    }

    [Fact]
    public void AFailedStartLeavesTheRunningGuideItsTrack()
    {
        using var stage = new GuideStage();
        var running = stage.Add(1, 10, Step(10, 0), Step(11, 0), Step(12, 0), new GuideOperate { Guid = 20, NextNode = 11 }, new GuideOperate { Guid = 21, NextNode = 12 });
        // Which of two ports is meant depends on where the guide has been: only the first says 1.
        running.vPorts.AddRange([new ArgvPort { guid = 1, value = 1 }, new ArgvPort { guid = 2 }]);
        running.vOperates[0].Vars = [new VarPort { type = EOpType.ValueEqual, value = 1, dummys = [new DummyPort { nodeGuid = 10, argvGuid = 1 }, new DummyPort { nodeGuid = 12, argvGuid = 2 }] }];
        running.vSteps[0].Ops = [20, 21];
        running.Init(true);
        stage.Add(2, 9, 0).vTriggers[0].type = 2;
        GuideStage.System.RefreshTriggers();
        Fire();
        Assert.False(Fire(2));
        GuideStage.System.DoNext();
        Assert.Equal(11, GuideStage.System.DoingSeqNode?.Guid);
    }

    [Fact]
    public void EachCandidateGetsTheArguments()
    {
        using var stage = new GuideStage();
        var refused = stage.Add(1, 2, 11, Deed(11, 0));
        refused.vExcudes[0].bFireCheck = true;
        refused.vTriggers[0].Ops = [30];
        refused.vOperates.Add(new GuideOperate { Guid = 30, NextNode = 31 });
        refused.vOperates.Add(new GuideOperate { Guid = 31, NextNode = 11 });
        refused.Init(true);
        var started = stage.Add(2, 1, 10, Step(10, 0));
        started.vPorts.Add(new ArgvPort { guid = 1 });
        started.vTriggers[0].argvGuids = [1];
        started.Init(true);
        // A script opens a screen while the first one is tried.
        stage.Then = line => VariableList.Get(2).AddInt(line == "do 11" ? 99 : 0);
        var arguments = VariableList.Get(2);
        arguments.AddInt(5);

        Assert.True(GuideStage.System.OnTrigger(1, null, false, arguments));
        Assert.Equal(("do 11", 5), (stage.Heard[0], started.vPorts[0].fillValue));
    }

    /// <summary>Each would have the game or the player wait for ever.</summary>
    [Theory]
    [InlineData("operates")]
    [InlineData("nodes")]
    [InlineData("start")]
    [InlineData("failure")]
    public void ADamagedGuideEndsAndIsLogged(string damage)
    {
        using var log = new LogLines();
        using var stage = new GuideStage();
        var group = stage.Add(1, 10, Step(10, 11), Deed(11, 12), Deed(12, 11), new GuideOperate { Guid = 20, NextNode = 21 }, new GuideOperate { Guid = 21, NextNode = 20 });
        if (damage == "operates")
            group.vSteps[0].Ops = [20];
        if (damage == "start")
        {
            group.vExcudes.ForEach(node => node.bFireCheck = true);
            group.vTriggers[0].nextGuid = 11;
        }
        group.Init(true);
        if (damage == "failure")
            stage.IsDone = (_, _) => throw new InvalidOperationException("broken");

        Assert.Equal(damage != "start", Fire());
        if (damage == "failure")
            GuideStage.System.OnTouchBegin(1, default, default);
        else
            GuideStage.System.DoNext();
        Frame(3);

        Assert.False(GuideStage.System.bDoing);
        Assert.Single(log.Errors);
    }

    [Fact]
    public void ScriptsMayDoAnythingWhenTheyHearOfAnEnd()
    {
        using var stage = new GuideStage();
        stage.Add(1, 10, Step(10, 0)).bRemoveOver = true;
        stage.Add(2, 10, Step(10, 0)).vTriggers[0].type = 2;
        GuideStage.System.RefreshTriggers();
        stage.Then = line =>
        {
            if (line != "end 1")
                return;
            Assert.True(GuideStage.System.bDoing);
            GuideStage.System.RefreshTriggers();
            GuideStage.System.OverGuide(false);
            Assert.True(Fire(2));
        };
        Fire();
        GuideStage.System.DoNext();

        Assert.Equal(["start 1", "do 10", "end 1", "start 2", "do 10"], stage.Heard);
        Assert.Equal(2, GuideStage.System.DoingSeqNode?.guideGroupGUID);
        GuideStage.System.OverGuide(true);
        Assert.False(Fire());
    }

    [Fact]
    public void AGuideThatScriptsEndAtItsStartShowsNothing()
    {
        using var stage = new GuideStage();
        stage.Add(1, 10, Step(10, 0));
        stage.Then = line => GuideStage.System.OverGuide(true);
        Fire();
        Assert.Equal(["start 1", "end 1"], stage.Heard);
        Assert.False(GuideStage.System.bDoing);
    }

    [Fact]
    public void GuidesThatStartEachOtherComeToAnEnd()
    {
        using var log = new LogLines();
        using var stage = new GuideStage();
        stage.Add(1, 10, Step(10, 0));
        stage.Add(2, 10, Step(10, 0));
        stage.Then = line => GuideStage.System.DoGuide(line == "start 1" ? 2 : 1, 0, null, true);
        Fire();
        Assert.InRange(log.Errors.Length, 1, 5);
    }

    [Fact]
    public void WhatIsDoneIsKnownByItsTag()
    {
        using var stage = new GuideStage();
        foreach (var id in new[] { 1, 5, 64, 65, 70, 128 })
            stage.Add(id, 10, Step(10, 0));
        Assert.True(GuideStage.System.DoGuide(5, 0, null, false));
        // Another guide with equal node ids is done: that says nothing of this one.
        GuideStage.System.UpdateFlag(70);
        GuideStage.System.RefreshTriggers();
        Assert.True(GuideStage.System.bDoing);

        GuideStage.System.ResetRefresh([5, 70], false);
        Assert.False(GuideStage.System.bDoing);
        Assert.Equal([5, 70], Done());
        GuideStage.System.ResetRefresh([1ul | 1ul << 1, 1ul << 1 | 1ul], true);
        Assert.Equal([1, 64, 65, 128], Done());
        Assert.False(GuideStage.System.DoGuide(64, 0, null, false));
        Assert.True(GuideStage.System.DoGuide(64, 0, null, true));

        IEnumerable<int> Done() => stage.Guides.Keys.Where(tag => GuideStage.System.IsTrigged(tag));
    }
}
