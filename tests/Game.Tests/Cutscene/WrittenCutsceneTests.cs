using System;
using System.Globalization;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Engine.Tests.Assets;
using Brimhold.Game.Cutscene;
using Brimhold.Pack;
using Xunit;

namespace Brimhold.Game.Tests.Cutscene;

public sealed class WrittenCutsceneTests : IDisposable
{
    private readonly ContentFolder content = new();
    private readonly CultureInfo usual = CultureInfo.CurrentCulture;

    public WrittenCutsceneTests()
    {
        // On a device that writes 1,5.
        CultureInfo.CurrentCulture = (CultureInfo)usual.Clone();
        CultureInfo.CurrentCulture.NumberFormat.NumberDecimalSeparator = ",";
    }

    public void Dispose()
    {
        CultureInfo.CurrentCulture = usual;
        content.Dispose();
    }

    [Fact]
    public void WhatAuthorsWriteIsPlayed()
    {
        WriteActor(7);
        content.Write("builtin/Dusk.cutscene.json", """
            { "groups": [
              { "name": "View", "binderId": 7, "entries": [
                { "type": "CutsceneSkipClip", "duration": 4, "endEdgeType": "KeepState" },
                { "type": "CutsceneSetCamera", "position": { "x": 1, "y": 2.5, "z": 3 } },
                { "type": "CutsceneSetCamera", "time": 2, "fFOV": 30 } ] },
              { "entries": [{ "type": "CutsceneCustomEvent", "time": 3, "customType": 5, "inputVariables": [7, 1.5, "bell", true, { "x": 1, "y": 0.5 }, { "id": 3 }] }] } ] }
            """);
        var output = Pack();
        using var stage = new CutsceneStage(new Stage(content: output));

        var part = BuiltIn.Load<CutsceneObject>("Dusk")!.GetCutsceneGraph().GetEnterCutscene()!;

        Assert.Equal(("Dusk", 1, 4f), (part.name, part.id, part.GetDuration()));
        var view = part.GetGroup(1)!;
        Assert.Equal((7, 2, EClipEdgeType.KeepState), (view.binderId, view.GetTrackCount(), view.tracks[0].clips[0].GetEndEdgeType()));
        var cuts = view.tracks[1].events.Cast<CutsceneSetCamera>().ToArray();
        Assert.Equal((new Vector3(1, 2.5f, 3), 60f, 2f, 30f), (cuts[0].position, cuts[0].fFOV, cuts[1].GetTime(), cuts[1].fFOV));
        var custom = (CutsceneCustomEvent)part.GetGroup(2)!.tracks[0].events[0];
        Assert.Equal((0, 5u), (part.GetGroup(2)!.binderId, custom.customType));
        Assert.Equal(
            (7, 1.5f, "bell", true, new Vector2(1, 0.5f), 3),
            (custom.GetInInt(0, 0), custom.GetInFloat(1, 0), custom.GetInString(2, null), custom.GetInBool(3, false), custom.GetInVec2(4), custom.GetInObjId(5).id));
    }

    [Fact]
    public void ClipsTakeListsAndCurves()
    {
        content.Write("builtin/Dusk.cutscene.json", """
            { "groups": [{ "entries": [
              { "type": "CameraMoveClip", "duration": 2, "endEdgeType": "KeepState", "targetPos": { "y": 3 }, "fFOV": 40,
                "speedCurve": { "keys": [{ "time": 0, "value": 0 }, { "time": 1, "value": 2 }] } },
              { "type": "CameraPathClip", "duration": 2, "pathPoints": [{ "position": { "x": 1 } }, { "position": { "x": 2 }, "outTan": { "z": 1 }, "fFOV": 50 }] },
              { "type": "TransformMovePathClip", "duration": 2, "vPaths": [{ "x": 1 }, { "x": 1, "z": 4.5 }] },
              { "type": "CameraShakeClip", "duration": 1 },
              { "type": "MaterialClip", "duration": 1, "propName": "_Glow", "toPropValue": { "x": 3 } }] }] }
            """);
        using var stage = new CutsceneStage(new Stage(content: Pack()));

        var clips = BuiltIn.Load<CutsceneObject>("Dusk")!.GetCutsceneGraph().GetEnterCutscene()!.groups[0].tracks.ConvertAll(track => track.clips[0]);

        var move = clips[0].Cast<CameraMoveClip>();
        Assert.Equal((2f, EClipEdgeType.KeepState, new Vector3(0, 3, 0), 1), (clips[0].GetDuration(), clips[0].GetEndEdgeType(), move.targetPos, move.speedCurve!.Evaluate(0.5f)));
        var point = clips[1].Cast<CameraPathClip>()!.pathPoints![1];
        Assert.Equal((new Vector3(2, 0, 0), new Vector3(0, 0, 1), 50), (point.position, point.outTan, point.fFOV));
        Assert.Equal([new Vector3(1, 0, 0), new Vector3(1, 0, 4.5f)], clips[2].Cast<TransformMovePathClip>()!.vPaths!);
        Assert.Equal((0.5f, 0.25f), (clips[3].Cast<CameraShakeClip>()!.decayCurve!.Evaluate(0.5f), clips[3].Cast<CameraShakeClip>()!.shakeIntense.y));
        Assert.Equal((3, 1), (clips[4].Cast<MaterialClip>()!.toPropValue.x, clips[4].Cast<MaterialClip>()!.toPropValue.y));
    }

    [Fact]
    public void LogicThatAuthorsWriteLeadsToTheNextPart()
    {
        content.Write("builtin/Dusk.cutscene.json", """
            { "parts": [
                { "groups": [{ "entries": [{ "type": "CutsceneExecuteAT", "time": 0.5, "nodeGuid": 1 }, { "type": "CutsceneStopCutsceneEvent", "time": 9 }] }] },
                { "name": "Night", "groups": [{ "entries": [{ "type": "CutsceneStopCutsceneEvent", "time": 1 }] }] }],
              "agentTree": {
                "actions": [
                  { "guid": 1, "type": 201, "inPorts": [{ "varGuid": 1 }], "nextActions": [2] },
                  { "guid": 2, "type": 201, "inPorts": [{ "varGuid": 1 }] }],
                "varGuids": { "intVariables": [{ "guid": 1, "value": 2 }] } } }
            """);
        var output = Pack();
        using var stage = new CutsceneStage(new Stage(content: output));
        stage.WriteText("Dusk", BuiltIn.Load<CutsceneObject>("Dusk")!.cutsceneDataJson);
        var played = stage.Play("Dusk");
        stage.Frame(6);
        Assert.Equal(("Night", true), (played.GetSubName(), played.GetTime() > 0));
        stage.Frame(8);
        Assert.False(stage.Manager.IsCutscenePlaying(null));
    }

    [Fact]
    public void EveryKindCanBeNamedByItsClass()
    {
        foreach (var type in new[] { EDataType.eClip, EDataType.eEvent })
        {
            for (ushort id = 0; id < 1100; id++)
            {
                if (Game.Cutscene.Kinds.CutsceneUtil.CreateDataer(type, id) is { } made)
                    Assert.Equal((made.GetType(), id, id), (made.GetType(), made.GetIdType(), made.GetType().GetField("TypeId")?.GetRawConstantValue()));
            }
        }
    }

    [Fact]
    public void FaultsAreNamedWithTheirLines()
    {
        content.Write("builtin/Dusk.cutscene.json", """
            { "groups": [ { "entries": [
              { "type": "PlotTalkEvent", "plot": 1 },
              { "type": "CutsceneSkipClip", "duration": "long" } ],
              "binder": 7 } ] }
            """);
        WriteActor(71);
        content.Write("builtin/Dawn.cutscene.json", """
            { "groups": [ { "binderId": 71, "entries": [
              { "type": "SkipClip" } ] } ] }
            """);
        content.Write("builtin/Noon.cutscene.json", """
            { "parts": [ { "groups": [],
                "agentTree": {} } ],
              "name": "Noon" }
            """);
        content.Write("builtin/Night.cutscene.json", """
            { "groups": [ { "binderId": -1, "entries": [] }, { "binderId": 0, "entries": [] },
              { "binderId": 17, "entries": [
                { "type": "CutsceneSkipClip", "durration": 2 } ] } ] }
            """);
        var faults = Packer.Run(content.Path, content.Path + "/.packed", AppContext.BaseDirectory).Faults;
        Assert.Equal(8, faults.Count);
        Assert.All(new[] { "Night.cutscene.json(2): no CutsceneObjectBinder has the bindId 17; there is 71", "CutsceneSkipClip has no field \"durration\"; there is duration" },
            told => Assert.Single(faults, fault => fault.EndsWith(told, StringComparison.Ordinal)));
        Assert.All(new[] { "Dusk.cutscene.json(2)", "Dusk.cutscene.json(3)", "Dusk.cutscene.json(4)", "Dawn.cutscene.json(2)", "Noon.cutscene.json(2)", "Noon.cutscene.json(3)" },
            place => Assert.Single(faults, fault => fault.Contains(place)));
    }

    private void WriteActor(int number) => content.Write("builtin/Actor.template.json", $$"""
        { "objects": [{ "components": [{ "type": "CutsceneObjectBinder", "fields": { "bindId": {{number}} } }] }] }
        """);

    private string Pack()
    {
        var output = content.Path + "/.packed";
        Assert.Empty(Packer.Run(content.Path, output, AppContext.BaseDirectory).Faults);
        return output;
    }
}
