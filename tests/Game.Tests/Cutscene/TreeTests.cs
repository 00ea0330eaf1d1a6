using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.Cutscene;
using Framework.AT.Runtime;
using Xunit;

namespace Brimhold.Game.Tests.Cutscene;

public sealed class TreeTests : IDisposable
{
    private const int Stopped = 51;
    private const EActionType GameNode = EActionType.eCustomBegin;

    private readonly CutsceneStage stage = new();
    private readonly List<int> done = [];

    public TreeTests() => stage.OnNode = (_, node) =>
    {
        done.Add(node.guid);
        return true;
    };

    public void Dispose() => stage.Dispose();

    [Fact]
    public void WhatIsLeftRunsOutBeforeTheEndAndThenTheExitTask()
    {
        Write(new AgentTreeData
        {
            tasks = [Task(1, EnterTask.Start, 11), Task(2, EnterTask.Tick, 21), Task(3, EnterTask.Exit, 31), Task(4, Stopped, 41)],
            actions = [Node(11, GameNode, 12), Node(12, GameNode), Node(21, GameNode), Node(31, GameNode, 32), Node(32, GameNode), Node(41, GameNode, 42), Node(42, GameNode)],
        });
        for (var time = 0; time < 2; time++)
        {
            done.Clear();
            stage.Play("dusk");
            stage.Frame(2);
            Assert.Equal([21, 11], done);
            stage.Frame(6);
            Assert.Equal([11, 12, 41, 42, 31, 32], done.Where(node => node != 21));
            Assert.Equal([42, 21, 31, 32], done.TakeLast(4));
            Assert.False(stage.Manager.IsCutscenePlaying(null));
        }
    }

    [Theory]
    [InlineData("""{"tasks":[{"guid":1,"type":1,"nextActions":[2,4]}],"actions":[{"guid":2,"type":1000,"nextActions":[3]},{"guid":3,"type":1000,"nextActions":[2]},{"guid":4,"type":1000,"nextActions":[5]},{"guid":5,"type":1000,"nextActions":[4]}]}""")]
    [InlineData("""{"tasks":[{"guid":1,"type":3,"nextActions":[2]}],"actions":[{"guid":2,"type":1000,"nextActions":[2]}]}""")]
    [InlineData("""{"tasks":[{"guid":1,"type":2,"nextActions":[2,3]}],"actions":[{"guid":2,"type":205},{"guid":3,"type":103}]}""")]
    [InlineData("""{"tasks":[{"guid":1,"type":3,"nextActions":[2]}],"actions":[{"guid":2,"type":201,"inPorts":[{"varGuid":1}]}],"varGuids":{"intVariables":[{"guid":1,"value":2}]}}""")]
    [InlineData("""{"tasks":[null,{"guid":1,"type":1,"nextActions":[7,2]}],"actions":[null,{"guid":2,"type":206,"inPorts":[{"varGuid":9},{},{}]}],"events":null}""")]
    public void LogicThatNeverEndsOrIsDamagedHoldsNoCutscene(string json)
    {
        var logic = JsonMap.FromJson<AgentTreeData>(json);
        Write(logic);
        stage.Play("dusk");
        stage.Frame(8);
        Assert.Empty(stage.Manager.GetPlayingCutsceneNameList() ?? []);
        Assert.InRange(done.Count, 0, 5000);
    }

    [Fact]
    public void LogicPlaysAnotherPartWhenTheFirstIsOver()
    {
        var isFirst = Node(10, EActionType.eCondition, 11);
        (isFirst.inPorts, isFirst.outPorts) = (Ports(2, 3, 4), Ports(5));
        var play = Node(11, EActionType.ePlaySubCutscene, 12);
        var begin = Node(12, EActionType.ePlaySubCutscene);
        (play.inPorts, play.outPorts, begin.inPorts) = (Ports(6), Ports(7), Ports(6));
        var stopped = Task(1, Stopped, 10);
        stopped.argvs = Ports(1, 2);
        Write(new AgentTreeData
        {
            tasks = [stopped],
            actions = [isFirst, play, begin, Node(20, GameNode)],
            varGuids = new VaribaleSerizlizeGuidData { intVariables = [Int(1, 0), Int(2, 0), Int(3, 0), Int(4, 1), Int(5, 20), Int(6, 2), Int(7, 0)] },
        });
        stage.Play("dusk");
        stage.Frame(12);
        Assert.Equal(["a enter 0.25", "b enter 0.25"], ProbeClip.Heard.Where(line => line.Contains("enter")));
        Assert.Equal([20], done);
        Assert.False(stage.Manager.IsCutscenePlaying(null));
    }

    [Fact]
    public void ANodeMayEndItsCutsceneAndBeginItAgain()
    {
        Write(new AgentTreeData
        {
            tasks = [Task(1, EnterTask.Start, 11, 12), Task(2, EnterTask.Exit, 31)],
            actions = [Node(11, GameNode, 13), Node(12, GameNode), Node(13, GameNode), Node(31, GameNode)],
        });
        stage.OnNode = (_, node) =>
        {
            done.Add(node.guid);
            if (done.Count == 1)
            {
                stage.Manager.Shutdown();
                stage.Manager.RegisterCallback(stage);
                stage.Play("dusk");
            }
            return true;
        };
        using var log = new LogLines();
        stage.Play("dusk");
        stage.Frame(10);
        Assert.Equal([11, 31, 11, 12, 13, 31], done);
        Assert.Empty(log.Errors);
        Assert.False(stage.Manager.IsCutscenePlaying(null));
    }

    [Fact]
    public void APortTakesTheValueOfTheNodeThatHasRunLast()
    {
        var sources = new[] { Node(11, GameNode, 22), Node(12, GameNode, 23) };
        var readers = new[] { Node(21, GameNode, 11), Node(22, GameNode, 12), Node(23, GameNode) };
        (sources[0].outPorts, sources[1].outPorts) = (Ports(1), Ports(2));
        foreach (var reader in readers)
            reader.inPorts = [new NodePort { varGuid = 3, dummyPorts = [new DummyPort { guid = 12, type = 1 }, new DummyPort { guid = 11, type = 1 }] }];
        Write(new AgentTreeData
        {
            tasks = [Task(1, EnterTask.Start, 21)],
            actions = [.. sources, .. readers],
            varGuids = new VaribaleSerizlizeGuidData { intVariables = [Int(1, 100), Int(2, 200), Int(3, 300)] },
        });
        stage.OnNode = (tree, node) =>
        {
            if (node.guid > 20)
                done.Add(tree.GetInportInt(node, 0, 0));
            else
                tree.SetOutportInt(node, 0, tree.GetOutportInt(node, 0, 0) + 1);
            return true;
        };
        // What the first one has written is forgotten.
        for (var time = 0; time < 2; time++)
        {
            done.Clear();
            stage.Play("dusk");
            stage.Frame(8);
            Assert.Equal([300, 101, 201], done);
        }
    }

    [Theory]
    [InlineData(int.MinValue, EOpType.eDiv, -1, int.MinValue)]
    [InlineData(-7, EOpType.eDiv, 2, -3)]
    [InlineData(5, EOpType.eDiv, 0, 0)]
    [InlineData(int.MaxValue, EOpType.eAdd, 1, int.MinValue)]
    [InlineData(1f, EOpType.eDiv, 0f, 0f)]
    [InlineData(3f, EOpType.eMul, 0.5f, 1.5f)]
    [InlineData("ab", EOpType.eAdd, "cd", "abcd")]
    public void ValuesAreCalculated(object a, EOpType op, object b, object result)
    {
        var (tree, node) = Operation(EActionType.eOpVariable, a, (int)op, b);
        Assert.True(VarOpExecutor.OnExecute(tree, node));
        Assert.Equal(result, a switch
        {
            int => tree.GetInt(4, 0),
            float => tree.GetFloat(4, 0),
            _ => (object?)tree.GetString(4, null),
        });
    }

    [Theory]
    [InlineData(6, ECompareOpType.eXor, 3, true)]
    [InlineData(4, ECompareOpType.eXor, 3, false)]
    [InlineData(4, ECompareOpType.eLessThan, 4, false)]
    [InlineData(4, ECompareOpType.eLessThanOrEqual, 4, true)]
    [InlineData(1.00005f, ECompareOpType.eEqual, 1f, true)]
    [InlineData(1.0002f, ECompareOpType.eEqual, 1f, false)]
    [InlineData("abc", ECompareOpType.eContains, "b", true)]
    [InlineData("abc", ECompareOpType.eContains, "B", false)]
    [InlineData(null, ECompareOpType.eEqual, "", true)]
    [InlineData("abc", ECompareOpType.eContains, null, true)]
    public void ValuesAreCompared(object? a, ECompareOpType op, object? b, bool holds)
    {
        // Only the lowest byte counts.
        var (tree, node) = Operation(EActionType.eCondition, a, (int)op + 256, b);
        Assert.Equal(holds, ConditionExecutor.OnExecute(tree, node));
    }

    [Fact]
    public void VectorsAreCalculated()
    {
        var divide = Node(1, EActionType.eOpVariable);
        var cross = Node(2, EActionType.eCrossVariable);
        (divide.inPorts, divide.outPorts) = (Ports(1, 3, 2), Ports(4));
        (cross.inPorts, cross.outPorts) = (Ports(1, 2), Ports(5));
        var tree = Create(new AgentTreeData
        {
            actions = [divide, cross],
            varGuids = new VaribaleSerizlizeGuidData
            {
                intVariables = [Int(3, (int)EOpType.eDiv)],
                floatVariables = [new VariableFloat { guid = 5 }],
                vec2Variables = [new VariableVec2 { guid = 1, value = new Vector2(4, 6) }, new VariableVec2 { guid = 2, value = new Vector2(2, 0) }, new VariableVec2 { guid = 4 }],
            },
        });
        Assert.True(VarOpExecutor.OnExecute(tree, divide) && VectorOpExecutor.OnExecutor(tree, cross));
        Assert.Equal((new Vector2(2, 0), -12f), (tree.GetVec2(4), tree.GetFloat(5, 0)));
        // A number keeps the first part of a vector, a vector takes a number for all of its parts.
        Assert.True(tree.SetVec3(5, new Vector3(1, 2, 3)) && tree.SetFloat(4, 7));
        Assert.Equal((new Vector2(7, 7), 1f), (tree.GetVec2(4), tree.GetFloat(5, 0)));
        using var log = new LogLines();
        Assert.False(tree.SetInt(5, 1) || tree.SetBool(99, true));
        Assert.Equal(["guid:5  vairable type is eFloat", "guid:99  vairable is null"], log.Errors);
    }

    /// <summary>Two parts of half a second, of which the first one is played.</summary>
    private void Write(AgentTreeData logic)
    {
        var second = JsonMap.FromJson<CutsceneGraph>(stage.Write("night", [new ProbeClip("b", 0, 0.5f)]).cutsceneDataJson).vCutscenes[0];
        second.cutSceneData.id = 2;
        var cutscene = stage.Write("dusk", [new ProbeClip("a", 0, 0.5f)]);
        var graph = JsonMap.FromJson<CutsceneGraph>(cutscene.cutsceneDataJson);
        graph.vCutscenes.Add(second);
        graph.agentTree = logic;
        cutscene.cutsceneDataJson = JsonMap.ToJson(graph);
    }

    private static AgentTree Create(AgentTreeData logic)
    {
        var tree = new AgentTree();
        Assert.True(logic.Deserialize(null) && tree.Create(logic));
        return tree;
    }

    /// <summary>With the result in variable 4.</summary>
    private static (AgentTree Tree, ActionNode Node) Operation(EActionType type, object? a, int op, object? b)
    {
        var node = Node(1, type);
        (node.inPorts, node.outPorts) = (Ports(1, 2, 3), Ports(4));
        var ints = new List<VariableInt> { Int(2, op) };
        var floats = new List<VariableFloat>();
        var strings = new List<VariableString>();
        foreach (var (guid, value) in new (short, object?)[] { (1, a), (3, b), (4, type == EActionType.eCondition ? 0 : b) })
        {
            if (value is int number)
                ints.Add(Int(guid, number));
            else if (value is float part)
                floats.Add(new VariableFloat { guid = guid, value = part });
            else
                strings.Add(new VariableString { guid = guid, value = (string?)value });
        }
        var variables = new VaribaleSerizlizeGuidData { intVariables = [.. ints], floatVariables = [.. floats], stringVariables = [.. strings] };
        return (Create(new AgentTreeData { actions = [node], varGuids = variables }), node);
    }

    private static EnterTask Task(short guid, int type, params short[] next) => new() { guid = guid, type = type, nextActions = next };

    private static ActionNode Node(short guid, EActionType type, params short[] next) => new() { guid = guid, type = (int)type, nextActions = next };

    private static NodePort[] Ports(params short[] variables) => Array.ConvertAll(variables, variable => new NodePort { varGuid = variable });

    private static VariableInt Int(short guid, int value) => new() { guid = guid, value = value };
}
