/*
 * Follows guides from the JSON that authors write, through the Packer, to the running guide
 * system. A test writes files into a temporary ContentFolder, and Pack turns them into a folder
 * that a Stage can load. GuideDatas.Init must then build the guides before they are handed to
 * GuideStage.System and the triggers are refreshed. Other tests stop earlier: they compare the
 * packer's kind numbers with the program's enums, read its fault messages, or give GuideDatas
 * damaged texts directly.
 */
using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Engine.Tests.Assets;
using Brimhold.Pack;
using Framework.Guide;
using Xunit;

namespace Brimhold.Game.Tests.Guide;

public sealed class WrittenGuideTests : IDisposable
{
    private readonly ContentFolder content = new();

    public void Dispose() => content.Dispose();

    [Fact]
    public void WhatAuthorsWriteRuns()
    {
        content.Write("builtin/Evening.guide.json", """
            { "id": 3, "starts": [{ "on": "OpenUI", "screen": "Home", "map": "$map", "priority": 2 }],
              "steps": [
                { "do": "Tips", "text": "Build a house", "color": "#FF8000", "picture": "King" },
                { "wait": "ClickUI", "widget": 12, "speed": 2.5, "scale": 1.5, "hole": "Box" },
                { "if": { "$map": { ">": 6 } }, "next": 40 },
                { "wait": "ClickAnywhere", "fAutoTime": 2 },
                { "id": 40, "wait": 5001, "ports": ["bell", "$map"], "bOption": true, "next": 0 },
                { "wait": "WaitGameobjectActive", "widget": 9, "tag": "Home" } ] }
            """);
        // The picture must exist when the guide is packed, as an unknown picture name is a fault.
        content.Write("builtin/King.png", ContentFolder.Png(2, 2));
        content.Write("builtin/Later.guide.json", """{ "id": 4, "steps": [{ "wait": "ClickAnywhere" }] }""");
        using var stage = new GuideStage(new Stage(content: Pack()));
        var guides = BuiltIn.Load<GuideDatas>("GuideDatas")!;
        guides.Init(false);
        GuideStage.System.datas = guides.allDatas;
        GuideStage.System.RefreshTriggers();

        var guide = guides.GetGuide(3)!;
        var click = guide.vSteps[0];
        // Numbers are packed in thousandths where a port needs fractions: speed 2.5 becomes 2500.
        // Ports 9 and 11 are filled although the step has no field for them, so this also pins
        // what the packer adds by itself.
        Assert.Equal(((int)GuideStepType.ClickUI, 12, 1, (int)EMaskType.Box, 2500), (click.type, Port(click, 0), Port(click, 9), Port(click, 10), Port(click, 13)));
        Assert.Equal((new Vector2(1.5f, 1.5f), new Color(0x13 / 255f, 0x1B / 255f, 0x33 / 255f, 0x8C / 255f)), (click._Ports[12].ToVec2(), click._Ports[11].ToColor()));
        // Steps with "do" go to vExcudes and steps with "wait" to vSteps, so the indices here
        // differ from the positions in the JSON.
        var tip = guide.vExcudes[0]._Ports;
        Assert.Equal(("Build a house", new Color(1, 128 / 255f, 0), 1, "King"), (tip[2].fillStrValue, tip[3].ToColor(), tip[11].fillValue, tip[12].fillStrValue));
        Assert.Equal((1, 2), (tip[8].fillValue, tip[9].fillValue));
        // Port 1 of the last step carries two values: the number 1, which the author didn't write,
        // and the tag as its text.
        Assert.Equal((2f, true, true, 1, "Home"), (guide.vSteps[1].GetAutoNextTime(), guide.vSteps[2].IsOption(), guide.vSteps[3].IsAutoSignCheck(), Port(guide.vSteps[3], 1), guide.vSteps[3]._Ports[1].fillStrValue));

        Assert.False(Open("Market", 7));
        // The condition asks for a map above 6. With 7 the guide jumps to 40; with 6 it goes on to
        // the ClickAnywhere step and then to 40. There "next": 0 ends it, so the last step is
        // never reached.
        Assert.Equal([40], Walk(7));
        Assert.Equal([guide.vSteps[1].Guid, 40], Walk(6));
        // "$map" is filled in from the trigger's arguments, so the port holds the 6 of the latest
        // walk. This check has to stay behind Walk(6).
        Assert.Equal(("bell", 6), (guide.vSteps[2]._Ports[0].fillStrValue, Port(guide.vSteps[2], 1)));
        // Guide 4 has no starts, so it is begun directly by its number.
        Assert.True(GuideStage.System.DoGuide(4, 0, null, false));

        static int Port(TypedNode node, int port) => node._Ports[port].fillValue;

        static bool Open(string screen, int map)
        {
            // The arguments go by position: "screen" is compared with the first and "$map" takes
            // the third.
            var arguments = VariableList.Get(3);
            arguments.AddString(screen);
            arguments.AddInt(1);
            arguments.AddInt(map);
            return GuideStage.System.OnTrigger(10002, null, true, arguments);
        }

        // The nodes after the first click.
        List<int> Walk(int map)
        {
            // The same guide is started twice, so the triggers are refreshed before each walk.
            GuideStage.System.RefreshTriggers();
            Assert.True(Open("Home", map));
            var passed = new List<int>();
            // After one frame the guide must have passed the Tips by itself and be waiting at the
            // first click.
            GuideStage.Frame();
            Assert.Same(click, GuideStage.System.DoingSeqNode);
            GuideStage.System.DoNext();
            while (GuideStage.System.DoingSeqNode is { } node)
            {
                passed.Add(node.Guid);
                GuideStage.System.DoNext();
            }
            return passed;
        }
    }

    /// <summary>The tool writes numbers, by which the program knows the kinds.</summary>
    [Fact]
    public void KindsHaveTheProgramsNumbers()
    {
        // Enum.Parse throws on a name that the enum lacks, so a renamed member fails here as well
        // as a changed number. Kinds from 20000 on, and deeds from 30000 on, are left out of the
        // comparison.
        foreach (var (name, kind) in GuideKind.Waits.Where(k => k.Value.Type < 20000))
            Assert.Equal((int)Enum.Parse<GuideStepType>(name), kind.Type);
        foreach (var (name, kind) in GuideKind.Deeds.Where(k => k.Value.Type < 30000))
            Assert.Equal((int)Enum.Parse<GuideExcudeType>(name), kind.Type);
    }

    [Theory]
    [InlineData("""{ "steps": [] }""", "id")]
    [InlineData("""{ "id": 1, "steps": [{ "wait": "ClickUi" }] }""", "ClickUi")]
    [InlineData("""{ "id": 1, "steps": [{ "wait": "ClickUI", "wigdet": 3 }] }""", "there is widget")]
    [InlineData("""{ "id": 1, "steps": [{ "wait": "ClickUI", "next": 7 }] }""", "7")]
    [InlineData("""{ "id": 1, "steps": [{ "wait": "ClickUI", "hole": "Round" }] }""", "Round")]
    [InlineData("""{ "id": 1, "steps": [{ "widget": 3 }] }""", "wait")]
    [InlineData("""{ "id": 1, "steps": [{ "do": "Tips", "picture": "Knig" }] }""", "Knig")]
    public void AFaultIsNamed(string guide, string named)
    {
        content.Write("builtin/Evening.guide.json", guide);
        // Assert.Single also demands that one mistake gives one message, without others that
        // follow from it. For the misspelt field the message has to offer the right name.
        var faults = Packer.Run(content.Path, content.Path + "/.packed", AppContext.BaseDirectory).Faults;
        Assert.Contains(named, Assert.Single(faults));
    }

    [Fact]
    public void OneDamagedTextTakesNoOthersWithIt()
    {
        using var log = new LogLines();
        using var stage = new Stage();
        // The broken text is logged and skipped, and the null entry is passed over without an
        // error. Two texts share the number 2: the first is kept, so the group has no tag instead
        // of 9.
        var guides = new GuideDatas { datas = [new TextAsset("""{ "Guid": 1, """), null, new TextAsset("""{ "Guid": 2, "vSteps": null }"""), new TextAsset("""{ "Guid": 2, "Tag": 9 }""")] };
        guides.Init(false);
        Assert.Equal((1, GuideGroup.NoTag), (guides.allDatas.Count, guides.allDatas[2].Tag));
        Assert.Single(log.Errors);
    }

    private string Pack()
    {
        var output = content.Path + "/.packed";
        // Faults are checked here, so that bad content fails with the packer's own message and not
        // later while loading.
        Assert.Empty(Packer.Run(content.Path, output, AppContext.BaseDirectory).Faults);
        return output;
    }
}
