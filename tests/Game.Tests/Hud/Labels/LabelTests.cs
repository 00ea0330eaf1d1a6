/*
 * Tests labels that are drawn as instances of one mesh, from the order in which they cover each
 * other to the packing of their values. Most tests add labels to a LabelStage, change or end them,
 * let frames pass, and check pixels or the number of instances in the batch. An instance holds up
 * to nine signs, so counts follow from the length of the texts. Pixel (100, 50) is the middle, and
 * y runs down in pictures but up in positions.
 */
using System.Linq;
using Brimhold.Engine;
using Brimhold.Toolkit.Hud;
using Xunit;
using ImageType = Brimhold.Toolkit.Hud.ImageType;

namespace Brimhold.Game.Tests.Hud.Labels;

public class LabelTests
{
    private static readonly Color32 black = Color.Black, red = new(255, 0, 0, 255), green = new(0, 255, 0, 255), blue = new(0, 0, 255, 255);

    [Fact]
    public void NearLabelsCoverFarOnesAndPartsCoverThoseListedBeforeThem()
    {
        using var stage = new LabelStage(graphics: true);
        // The near label is added first, so the order of adding alone would put the green one on
        // top where they overlap, from 50 to 60.
        stage.AddLabel(-50, 0, 1, true, stage.Square("Red", size: 20));
        stage.AddLabel(-40, 0, 5, true, stage.Square("Green", size: 20));
        // The canvas below is drawn where it is listed: under the blue part, over the red one.
        var root = stage.AddLabel(50, 0, 0, false, stage.Square("Red", size: 40));
        var below = LabelStage.AddCanvas(root, stage.Square("Green", size: 30));
        // The parts are completed while the root is switched off, so it awakens with the full list
        // and its order.
        root.componets.AddRange([below, stage.Square("Blue", size: 20)]);
        root.GameObject.SetActive(true);
        stage.Frame();
        var picture = stage.Picture(nameof(NearLabelsCoverFarOnesAndPartsCoverThoseListedBeforeThem));
        Assert.Equal((red, red, green, black), (picture[45, 50], picture[57, 50], picture[65, 50], picture[75, 50]));
        // Around 150 the red part reaches 20 to each side, the green 15 and the blue 10. Pixel 132
        // is 18 away, 138 is 12 away and 150 is the centre.
        Assert.Equal((red, green, blue), (picture[132, 50], picture[138, 50], picture[150, 50]));
    }

    [Fact]
    public void LabelsFaceTheCameraWhereverItLooksFrom()
    {
        using var stage = new LabelStage(graphics: true);
        var eye = Camera.Main!.Transform;
        eye.Position = new Vector3(10, 10, 0);
        eye.LookAt(Vector3.Zero);
        var label = stage.AddLabel(stage.Square("Red", size: 60));
        stage.Frame();
        var picture = stage.Picture(nameof(LabelsFaceTheCameraWhereverItLooksFrom));
        // The square of 60 covers 70 to 130 across and 20 to 80 down, just as if it were seen from
        // the front.
        Assert.Equal((red, red, red, red), (picture[75, 50], picture[125, 50], picture[100, 25], picture[100, 75]));
        Assert.Equal((black, black), (picture[66, 50], picture[100, 16]));
        // Turned by an eighth, it stands on its corner.
        label.Transform.Rotation = Quaternion.Euler(0, 0, 45);
        stage.Frame();
        picture = stage.Picture("Turned");
        // The corners are now 42.4 from the middle. Pixels 35 to the left and 36 up are inside,
        // while (76, 26), 24 away both ways, lies beyond the slanted side: 24 + 24 > 42.4.
        Assert.Equal((red, red, black), (picture[65, 50], picture[100, 14], picture[76, 26]));
    }

    [Fact]
    public void FramesFillingsNumbersAndTextsAreDrawnWhereTheyBelong()
    {
        using var stage = new LabelStage(graphics: true);
        // The frame covers x 0 to 100 and y 0 to 64. Its border stays 30 wide, so (20, 32) is
        // still yellow and (50, 32) is blue.
        var frame = new HudImage { m_Sprite = stage.Sprite("Frame"), m_ImageType = ImageType.Sliced, m_Size = new Vector2(100, 64), m_Position = new Vector2(-50, 18) };
        stage.AddLabel(
            frame,
            new HudImage
            {
                m_Sprite = stage.Sprite("Green"),
                m_ImageType = ImageType.Filled,
                m_FillAmount = 0.25f,
                m_FillOrigin = (int)OriginHorizontal.Right,
                m_Size = new Vector2(100, 40),
                m_Position = new Vector2(50, 30),
            },
            new HudNum { m_Num = "1x23", m_Position = new Vector2(-50, -30), m_Color = new Color(1, 0, 0, 0.5f) },
            new HudText { m_Text = "█", m_FontSize = 40, m_Position = new Vector2(50, -20), m_Angle = 90 });
        stage.Frame();
        var picture = stage.Picture(nameof(FramesFillingsNumbersAndTextsAreDrawnWhereTheyBelong));
        Assert.Equal((blue, new Color32(255, 255, 0, 255)), (picture[50, 32], picture[20, 32]));
        // The bar reaches from 100 to 200, and a quarter filled from the right leaves 175 to 200.
        Assert.Equal((black, green, green), (picture[170, 20], picture[180, 20], picture[192, 20]));
        // The letter without a picture takes no room, so the three others are 60 wide.
        Assert.Equal((black, black), (picture[17, 80], picture[83, 80]));
        // Red at half strength over black gives about 128. The digits reach from 20 to 80, so 23
        // and 77 lie just inside.
        Assert.InRange(picture[23, 80].r, 126, 129);
        Assert.InRange(picture[77, 80].r, 126, 129);
        Assert.Equal(new Color32(255, 255, 255, 255), picture[150, 70]);
        // Pixel 185 is 35 to the right of the letter's centre, beyond its edge.
        Assert.Equal(black, picture[185, 70]);
        // Borders that don't fit share what there is.
        frame.m_Size = new Vector2(100, 40);
        frame.SetSprite(frame.m_Sprite);
        // Two borders of 30 don't fit into a height of 40, so each gets 20. The width of 100 has
        // room for both, which stay at 30.
        Assert.Equal(new Vector2(30, 20), frame.GetDataSnippet(0)!.GetSpriteScale(0));
    }

    [Fact]
    public void AHiddenLabelShowsNothingNewAndComesBackWhole()
    {
        using var stage = new LabelStage();
        var name = new HudText { m_Name = "Name", m_Text = "Short" };
        var label = stage.AddLabel(name, stage.Square("Red"));
        var below = LabelStage.AddCanvas(label, new HudText { m_Name = "Rank", m_Text = "Rank" });
        label.componets.Add(below);
        // Three frames let the change, its preparation and its drawing all pass before the count
        // is read.
        int Drawn()
        {
            stage.Frame(3);
            return stage.Batch.instanceCount;
        }

        // One instance each for "Short", the square and "Rank".
        Assert.Equal(3, Drawn());
        below.m_SubRender!.GameObject.SetActive(false);
        var ui = label.GameObject.AddComponent<HudUI>();
        // The hidden part takes the longer text, but nothing of it may be drawn until it is shown
        // again.
        ui.SetText("Rank", "A rank that needs three instances");
        Assert.Equal(2, Drawn());
        below.m_SubRender.GameObject.SetActive(true);
        // The name and the square take one each, and the new rank takes four for its 33
        // characters.
        Assert.Equal(6, Drawn());
        // The same for what scripts have hidden by itself.
        name.SetShow(false);
        name.text = "A much longer name";
        // The hidden name is left out: one for the square and four for the rank.
        Assert.Equal(5, Drawn());
        name.SetShow(true);
        // The name comes back with the text set meanwhile and now takes two: 2 + 1 + 4.
        Assert.Equal(7, Drawn());
        label.enabled = false;
        Assert.Equal(0, Drawn());
        label.enabled = true;
        Assert.Equal(7, Drawn());
        // Out of view.
        label.Transform.Position = new Vector3(50, 0, 0);
        Assert.Equal(0, Drawn());
    }

    [Fact]
    public void WhatIsSetBeforeALabelAwakensIsThereWhenItDoes()
    {
        using var stage = new LabelStage(graphics: true);
        var label = stage.AddLabel(0, 0, 0, false, stage.Square("Red"), new HudText { m_Name = "Name" });
        var ui = label.GameObject.AddComponent<HudUI>();
        ui.SetText("Name", "Ten letters");
        // No part has this name, and the next call gives a sprite to a text. Both must pass
        // without effect.
        ui.SetText("Nobody", "Nothing");
        ui.SetSprite("Name", stage.Sprite("Blue"));
        ui.SetSprite("Red", stage.Sprite("Green"));
        label.GameObject.SetActive(true);
        ui.SetText("Name", "███████████");
        stage.Frame();
        // Eleven blocks need two instances, and the square is the third.
        Assert.Equal(3, stage.Batch.instanceCount);
        ui.SetText("Name", "");
        stage.Frame();
        // An empty text gives up its instances, so the green square is no longer covered.
        Assert.Equal(green, stage.Picture("Early")[100, 50]);
        Assert.Equal(1, stage.Batch.instanceCount);
    }

    [Fact]
    public void ACanvasThatEndsLeavesItsNeighboursWholeAndNothingBehind()
    {
        using var stage = new LabelStage(graphics: true);
        var label = stage.AddLabel(stage.Square("Red", -50));
        var rank = new HudText { m_Text = "Rank" };
        var below = LabelStage.AddCanvas(label, rank);
        label.componets.Add(below);
        var other = stage.AddLabel(stage.Square("Red", 50));
        stage.Frame();
        // DestroyNow frees the instances at once, in the middle of the neighbours' work.
        EngineObject.DestroyNow(below.m_SubRender!.GameObject);
        // Others take the places that have become free, before the label has got new ones.
        stage.AddLabel(stage.Square("Blue"));
        label.GameObject.AddComponent<HudUI>().SetSprite("Red", stage.Sprite("Green"));
        // The ended part is still referred to here. What it writes must not reach the places that
        // the blue square may now hold.
        rank.text = "Whoever still holds it may go on writing";
        rank.position = new Vector2(10, 10);
        stage.Frame();
        var picture = stage.Picture("Neighbours");
        // Three squares are left and nothing of "Rank", neither the old text nor the new one.
        Assert.Equal((green, blue, red, 3), (picture[50, 50], picture[100, 50], picture[150, 50], stage.Batch.instanceCount));

        EngineObject.Destroy(label.GameObject);
        EngineObject.Destroy(other.GameObject);
        stage.Frame(3);
        // What has stood all along is the blue square alone.
        Assert.Equal(1, stage.Batch.instanceCount);
        // A label made now stands where the first has been.
        Assert.Equal(0, stage.AddLabel(stage.Square("Red")).transId);
    }

    [Fact]
    public void ThousandsOfLabelsNeedTwoDrawsAndNoMemoryWhileTheyStand()
    {
        using var stage = new LabelStage();
        // 4100 labels with two parts each make 8200 instances. Depths from 0 to 6 are mixed, so
        // the batch has to sort them.
        var labels = Enumerable.Range(0, 4100).Select(i => stage.AddLabel(i % 100, 0, i % 7, true, stage.Square("Red"), new HudNum { m_Num = "12" })).ToArray();
        stage.Frame(4);
        Assert.Equal(8200, stage.Batch.instanceCount);
        // The last of the nearest label is drawn last.
        var places = stage.Batch.DrawnPlaces(1);
        // Index 8199 is the last instance of all; less a full first draw, it is the last place in
        // the second. Depth 0 is nearest to the camera at -10.
        Assert.Equal(0, places[8199 - HudRendererBatch.batchMaxCount].Position.z);
        // Nothing has changed since the last frame, so an update has no reason to allocate.
        Assert.InRange(Stage.Allocated(() =>
        {
            HudRendererCenter.Update();
            HudRendererCenter.LateUpdate();
        }), 0, 200);
        foreach (var label in labels)
            EngineObject.Destroy(label.GameObject);
        stage.Frame(3);
        Assert.Equal(0, stage.Batch.instanceCount);
    }

    [Fact]
    public void ALabelFollowsItsTargetUntilItIsPutSomewhereOrTheTargetHasGone()
    {
        using var stage = new LabelStage();
        var ui = stage.AddLabel(stage.Square("Red")).GameObject.AddComponent<HudUI>();
        var rider = new GameObject("Rider");
        rider.Transform.Position = new Vector3(1, 0, 0);
        ui.SetFollowTarget(rider);
        ui.SetOffset(0, 2, bUpdatePos: true);
        // bUpdatePos moves the label at once, without a frame: (1, 0, 0) plus the offset of 2
        // upwards.
        Assert.Equal(new Vector3(1, 2, 0), ui.Transform.Position);
        rider.Transform.Position = new Vector3(3, 0, 0);
        stage.Frame(1);
        Assert.Equal(new Vector3(3, 2, 0), ui.Transform.Position);
        ui.SetPos(5, 5, 5);
        stage.Frame(1);
        // SetPos ends the following; otherwise the frame would bring the label back to (3, 2, 0).
        Assert.Equal(new Vector3(5, 5, 5), ui.Transform.Position);
        ui.SetFollowTarget(rider);
        // The target goes before a frame has run, so the label has never moved to it and stays.
        EngineObject.DestroyNow(rider);
        stage.Frame(2);
        Assert.Equal(new Vector3(5, 5, 5), ui.Transform.Position);
    }

    [Fact]
    public void NumbersArePackedAsTheShaderReadsThem()
    {
        // Two halves share one float: 1 is 0x3C00 in the upper 16 bits and 0.5 is 0x3800 in the
        // lower. Bits are compared because the packed float has no meaning of its own as a number.
        Assert.Equal(0x3C003800u, System.BitConverter.SingleToUInt32Bits(HudUtils.ToOneFloat(1, 0.5f)));
        Assert.Equal(new Vector2(1, 0.5f), HudUtils.ToTowFloat(HudUtils.ToOneFloat(1, 0.5f)));
        // Ties go away from zero; what is too large becomes infinite, and what is tiny still counts.
        foreach (var (value, bits) in new (float, uint)[]
        {
            (2049, 0x6801), (-2049, 0xE801), (2050, 0x6801), (65519, 0x7BFF), (65520, 0x7C00), (float.NegativeInfinity, 0xFC00), (float.NaN, 0x7E00),
            (6e-8f, 1), (2.98e-8f, 0), (6.1035156e-5f, 0x0400), (6.1e-5f, 0x03FF), (0, 0),
        })
            Assert.Equal(bits, System.BitConverter.SingleToUInt32Bits(HudUtils.ToOneFloat(0, value)));
        var snippet = new HudDataSnippet(new HudText());
        snippet.SetSpriteId(2, 7);
        snippet.SetSpriteId(3, 41);
        // Slots 2 and 3 share value 10, and each number is stored one higher: 7 + 1 and 41 + 1.
        Assert.Equal(new Vector2(8, 42), HudUtils.ToTowFloat(snippet.GetValue(10)));
    }

    [Fact]
    public void ATextThatNoFontHasLeavesNoneOfTheLettersBeforeIt()
    {
        using var stage = new LabelStage();
        // Twelve characters fill two snippets, nine in the first and three in the second, which
        // the next text must clear.
        var text = new HudText { m_Text = "Twelve signs" };
        stage.AddLabel(text);
        // Ten characters without a picture are followed by one that has it. Eleven still need two
        // snippets.
        text.text = "\uE123\uE123\uE123\uE123\uE123\uE123\uE123\uE123\uE123\uE123i";
        Assert.Equal(2, text.SnippetCount);
        // The "i" moves up to the first place, and all the others are empty, also in the second
        // snippet.
        Assert.True(text.GetDataSnippet(0)!.GetSpriteScale(0).x > 0);
        Assert.Equal(default, text.GetDataSnippet(0)!.GetSpriteScale(1));
        Assert.Equal(default, text.GetDataSnippet(1)!.GetSpriteScale(0));
    }

    [Fact]
    public void LettersOfLabelsThatHaveGoneMakeRoomForOthers()
    {
        using var stage = new LabelStage(graphics: true);
        // This label stands through the whole test, so its letter must survive while others are
        // thrown out.
        stage.AddLabel(new HudText { m_Text = "█", m_FontSize = 40, m_Position = new Vector2(50, 0) });
        HudText last = null!;
        for (var i = 0; i < 60; i++)
        {
            // Each round brings 36 characters that no other has, 60 * 36 = 2160 in all. At 5000
            // they lie outside the picture.
            last = new HudText { m_Text = string.Concat(Enumerable.Range('一' + i * 36, 36).Select(c => (char)c)), m_Position = new Vector2(5000, 0) };
            var label = stage.AddLabel(last);
            stage.Frame();
            if (i < 59)
                EngineObject.DestroyNow(label.GameObject);
        }
        stage.Frame();
        // With nine to a snippet, place 8 of snippet 3 is the 36th and last letter: 3 * 9 + 8 =
        // 35.
        Assert.True(last.GetDataSnippet(3)!.GetSpriteScale(8).x > 0);
        Assert.Equal(new Color32(255, 255, 255), stage.Picture("Letters")[150, 50]);
    }

    [Fact]
    public void FaultsOfTheContentAreToldOnceAndTheRestIsDrawn()
    {
        using var stage = new LabelStage();
        using var log = new LogLines();
        for (var i = 0; i < 3; i++)
        {
            // This sprite is made on the spot and isn't in the atlas mapping.
            var stray = Sprite.Create(Texture2D.White, new Rect(0, 0, 1, 1), default);
            var label = stage.AddLabel(0, 0, 0, false, new HudImage { m_Sprite = stray }, new HudText { m_Text = "Name" }, new HudSub(), stage.Square("Green"));
            // It lists itself, and a canvas that has ended.
            label.componets.Add(new HudSub { m_SubRender = label });
            label.componets.Add(LabelStage.AddCanvas(label));
            EngineObject.DestroyNow(((HudSub)label.componets[^1]!).m_SubRender);
            // Without a font the text can't be drawn either, though the label itself is complete.
            label.fontAsset = null;
            label.GameObject.SetActive(true);
            new GameObject("Bare").AddComponent<HudCanvasRenderer>();
        }
        stage.Frame(3);
        // Of each label the green square remains, one instance in each of three rounds.
        Assert.Equal(3, stage.Batch.instanceCount);
        // Three rounds with the same faults still give three errors, so none is told again for the
        // next label.
        Assert.Equal(3, log.Errors.Length);
    }

    [Fact]
    public void LabelsGoOnWhenOneOfTwoScenesEndsAndBeginAnewAfterTheLast()
    {
        using var stage = new LabelStage();
        stage.AddLabel(stage.Square("Red"));
        // The scene ends with its last HudRun, and the first label's instance goes with it. It
        // doesn't count in the checks below.
        EngineObject.DestroyNow(GameObject.Find("Run"));
        var second = new GameObject("Run").AddComponent<HudRun>();
        var kept = stage.AddLabel(stage.Square("Red"));
        kept.componets.Add(LabelStage.AddCanvas(kept, stage.Square("Green")));
        // The part is still found as "Red", although it shows blue from here on.
        kept.GetHudComponent<HudImage>("Red")!.SetSprite(stage.Sprite("Blue"));
        // Kept to compare with the value after a new beginning.
        var shown = kept.GetHudComponent<HudImage>("Red")!.GetDataSnippet(0)!.GetValue(9);
        var third = new GameObject("Run").AddComponent<HudRun>();
        EngineObject.DestroyNow(second);
        // The second scene is gone but the third still runs, so the kept label and its canvas are
        // drawn on.
        stage.Frame();
        Assert.Equal(2, stage.Batch.instanceCount);
        // A pool may keep labels for the next scene.
        kept.GameObject.SetActive(false);
        EngineObject.DestroyNow(third);
        Assert.Equal(0, stage.Batch.instanceCount);
        new GameObject("Run").AddComponent<HudRun>();
        kept.GameObject.SetActive(true);
        stage.Frame();
        Assert.Equal(2, stage.Batch.instanceCount);
        // The label must come back with the sprite it was given, not with the one it was made
        // with.
        Assert.Equal(shown, kept.GetHudComponent<HudImage>("Red")!.GetDataSnippet(0)!.GetValue(9));
    }

    [Fact]
    public void TheHiddenPartOfAKeptLabelLeavesTheLabelsOfTheNextSceneAlone()
    {
        using var stage = new LabelStage(graphics: true);
        var kept = stage.AddLabel(stage.Square("Red", -50));
        var below = LabelStage.AddCanvas(kept, stage.Square("Green"));
        kept.componets.Add(below);
        stage.Frame();
        // The part is hidden by itself before its label is, so it stays hidden when only the label
        // comes back.
        below.m_SubRender!.GameObject.SetActive(false);
        kept.GameObject.SetActive(false);
        EngineObject.DestroyNow(GameObject.Find("Run"));
        new GameObject("Run").AddComponent<HudRun>();
        stage.AddLabel(stage.Square("Blue"));
        stage.Frame();
        kept.GameObject.SetActive(true);
        // The hidden part holds no instance in the new scene. Moving it must not move the blue
        // square, which may hold the place it once had.
        below.m_SubRender.GetHudComponent<HudImage>("Green")!.position = new Vector2(50, 0);
        stage.Frame();
        var picture = stage.Picture("Kept");
        Assert.Equal((red, blue, black), (picture[50, 50], picture[100, 50], picture[150, 50]));
        below.m_SubRender.GameObject.SetActive(true);
        stage.Frame();
        // Shown at last, the part stands where it was put while hidden: 100 + 50.
        Assert.Equal(green, stage.Picture("Shown")[150, 50]);
    }

    [Fact]
    public void TheBufferGrowsByWholeDrawsAndPutsNewRoomFirst()
    {
        var buffer = new ArrayPtr<Matrix4x4, Matrix4x4>(0);
        Assert.Equal(0, buffer.capacity);
        // Asking for one element brings room for 8191, so index 8190 is already valid.
        buffer.Resize(1);
        buffer[8190].m00 = 5;
        // 8191 elements still fit, so the buffer stays as it is and keeps its values.
        buffer.Resize(8191);
        Assert.Equal((8191, 5), (buffer.capacity, buffer.GetArray(0)[8190].m00));
        // One more adds another 8191. The old elements move up by as much: 8190 + 8191 = 16381,
        // and index 8190 is new and empty.
        buffer.Resize(8192);
        // A smaller size doesn't shrink the buffer.
        buffer.Resize(3);
        Assert.Equal((16382, 0, 5), (buffer.capacity, buffer[8190].m00, buffer[16381].m00));
    }
}
