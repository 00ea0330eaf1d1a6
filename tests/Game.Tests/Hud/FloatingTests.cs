/*
 * Tests what floats over units: numbers that rise and fade, talk bubbles, small animations in
 * them, and lines between places. Each test opens a HudStage, calls HUDUtility or a renderer as
 * the game would, lets frames pass with a chosen step, and then reads the renderer's lists,
 * vertices or commands. The renderers and settings are shared instances, so a test describes what
 * it needs after its stage is made, which clears the kinds of numbers.
 */
using System.Linq;
using Brimhold.Engine;
using Brimhold.Toolkit.Hud;
using Xunit;
using static Brimhold.Game.Tests.Hud.HudStage;

namespace Brimhold.Game.Tests.Hud;

/// <summary>Numbers, talk bubbles and lines over units.</summary>
public sealed class FloatingTests
{
    private const int Blow = 1;

    private static HudNumberEntity? Newest => HudNumberRender.Instance.Living;

    /// <summary>
    /// Linear curves over one second make the state easy to work out. After half of it a number is
    /// half faded, 50 up and 25 aside, with OffsetX added to the latter.
    /// </summary>
    private static void DescribeBlow(HUDFontEffect style = HUDFontEffect.None) => HudSetting.Instance.numberAttibuteDict[Blow] = new HudAnimAttibute
    {
        m_fDurationTime = 1,
        AlphaCurve = Curve.Linear(0, 1, 1, 0),
        MoveCurveY = Curve.Linear(0, 0, 1, 100),
        MoveCurveX = Curve.Linear(0, 0, 1, 50),
        OffsetX = 10,
        SpriteGap = 4,
        AlignType = HUDAlignType.align_center,
        textAttr = new HudTitleAttribute { Style = style, m_fOffsetX = 2, m_fOffsetY = 2 },
    };

    private static void Hit(Transform unit, string text, bool asSprites = false, bool toLeft = false, int head = 0)
    {
        if (asSprites)
            HUDUtility.HudNumberFloatText(unit, Blow, text, head > 0, true, head, 0, 0, toLeft);
        else
            HUDUtility.HudFloatText(unit, Blow, text, head > 0, true, head, 0, 0, toLeft);
    }

    [Fact]
    public void ANumberRisesFadesAndGivesBackAllItHasTaken()
    {
        using var hud = new HudStage();
        DescribeBlow(HUDFontEffect.Outline);
        Transform unit = AddUnit(0, 0, 20), other = AddUnit(2, 0, 20);
        // Taken before the first number, this count shows at the end whether its vertices have
        // come back.
        var free = HUDVertex.FreeCount;
        Hit(unit, "-12", toLeft: true);
        // Three letters with an outline take five vertices each, 3 * 5 = 15. The last one, at 14,
        // belongs to the "2".
        Assert.Equal(15, Newest!.MaSprite.size);
        // The number follows a unit that moves while it lives, as its WorldPos shows below.
        unit.Position = new Vector3(0, 0, 25);
        hud.Frame(5, 0.1f);
        var letter = Newest.MaSprite[14];
        Assert.Equal((new Vector3(0, 0, 25), 128), (letter.WorldPos, letter.clrLU.a));
        // Half a second gives 25 from the curve and 10 from OffsetX, and toLeft mirrors the sum:
        // -(25 + 10) = -35. The comparison allows 0.1 for both parts together.
        Assert.Equal((-35f, 50f), (letter.Move.x, letter.Move.y), (a, b) => System.Math.Abs(a.Item1 - b.Item1) + System.Math.Abs(a.Item2 - b.Item2) < 0.1f);
        Assert.True(HudNumberRender.Instance.Commands.HasCommands);
        HudNumberRender.Instance.OnOpenUI();
        hud.Frame();
        Assert.False(HudNumberRender.Instance.Commands.HasCommands);
        Hit(unit, "1");
        // While a window is open a hit adds nothing: the number from before is still alone in the
        // list.
        Assert.Null(Newest.MpNext);
        HudNumberRender.Instance.OnCloseUI();
        // A number outlives its unit. It is drawn once more below and goes when its own second is
        // over.
        EngineObject.DestroyNow(unit.GameObject);
        hud.Frame();
        Assert.True(HudNumberRender.Instance.Commands.HasCommands);
        // Together with the 0.5 and the two short frames before, these 0.6 seconds go past the
        // duration of 1.
        hud.Frame(6, 0.1f);
        Assert.Null(Newest);
        // More may be free than before, as the pool can have grown meanwhile; fewer would mean
        // that some were kept.
        Assert.True(HUDVertex.FreeCount >= free);
        hud.Frame();
        Assert.False(HudNumberRender.Instance.Commands.HasCommands);
        // The dark comes when no number has lived for long, and ends all the same.
        hud.Frame(60, 0.1f);
        HudNumberRender.Instance.OnStartScreenDark(0.5f);
        Hit(other, "2");
        Assert.Null(Newest);
        // These 0.6 seconds outlast the dark of 0.5, so the next hit counts again.
        hud.Frame(6, 0.1f);
        Hit(other, "3");
        Assert.NotNull(Newest);
        // It stays where the blow fell when a pool takes the fallen and lends him again.
        other.GameObject.SetActive(false);
        other.Position = default;
        hud.Frame();
        other.GameObject.SetActive(true);
        hud.Frame();
        Assert.Equal(new Vector3(2, 0, 20), Newest.MvPos);
    }

    [Fact]
    public void SignsStandBetweenDigitsAndWhatIsMissingLeavesNoGap()
    {
        using var hud = new HudStage();
        DescribeBlow();
        var unit = AddUnit(0, 0, 20);
        var digits = Atlases.SpriteNameToID("HudNumber01");
        // This leaves red behind in the shared parser. The number below must start with its own
        // white all the same.
        HUDTextParse.Instance.ParseText("[2#255000000]red");
        // The catalogue has digits; this set of them lacks the letter.
        Atlases.SetNumberSprites(new() { ['1'] = digits });
        Hit(unit, "1[5#HudHeart]x1", asSprites: true, head: Sword);
        // The sign in brackets stands where it is written, between the digits, and the head comes
        // before them all. The "x" has no sprite and takes no place.
        Assert.Equal([Sword, digits, Heart, digits], Enumerable.Range(0, 4).Select(i => Newest!.MaSprite[i].SpriteID));
        Assert.Equal(4, Newest!.MaSprite.size);
        Assert.Equal(new Color32(255, 255, 255), Newest.MaSprite[0].clrLU);
        // 40 + 60 + 40 + 60, each 15 closer to the next.
        Assert.Equal([0f, 25, 70, 95], Enumerable.Range(0, 4).Select(i => Newest.MaSprite[i].Offset.x - Newest.MaSprite[0].Offset.x));
        // Neither the head nor the sign exists, so a number without a single vertex is made, and
        // the last frame has to cope with it.
        Hit(unit, "[4#9999]", head: 9999);
        Assert.Equal(0, Newest.MaSprite.size);
        HUDUtility.HudFloatText(unit, 77, "no such kind", false, false, 0, 0, 0, false);
        // Kind 77 has no description, so no number is added and the newest is still the one from
        // before.
        Assert.Equal(Blow, Newest.MnType);
        hud.Frame();
    }

    [Fact]
    public void TalkBreaksIntoLinesAndEndsWithItsTimeOrItsUnit()
    {
        using var hud = new HudStage();
        var (one, other) = (AddUnit(0, 0, 20), AddUnit(2, 0, 20));
        var settings = HudSetting.Instance;
        (settings.m_TalkBkId, settings.m_nTalkWidth) = (Atlases.SpriteNameToID("HudTalk"), 200);
        HUDUtility.ShowHudTalk(one.GameObject, "short", 2, 0);
        // A unit has one bubble at a time: this text replaces "short", which is why two talks are
        // counted below and not three.
        HUDUtility.ShowHudTalk(one.GameObject, "one line\nand a much longer one that breaks by itself", 2, 5);
        HUDUtility.ShowHudTalk(other.GameObject, string.Join('\n', Enumerable.Range(0, 130)), 3, 0);
        hud.Frame();
        Assert.Equal(2, HUDTalkRender.Instance.Talks.Count);
        // Letters of one line share their y, so the distinct values are the lines from top to
        // bottom. Pictures without a letter, such as the background, are left out.
        float[] Rows(int talk) => [.. HUDTalkRender.Instance.Talks[talk].Pictures.Where(p => p.ch != 0).Select(p => p.Offset.y).Distinct()];
        // The line break alone gives two rows; a third proves that the long part has been broken
        // at the width of 200.
        Assert.True(Rows(0).Length > 2 && Rows(0).SequenceEqual(Rows(0).OrderDescending()));
        Assert.Equal(0, Rows(0)[^1]);
        // Of 130 lines as many are kept as the parser allows.
        Assert.Equal(HUDTextParse.MostLines, Rows(1).Length);
        Assert.All(HUDTalkRender.Instance.Talks[0].Pictures, p => Assert.Equal(5, p.WorldPos.y));
        EngineObject.DestroyNow(other.GameObject);
        hud.Frame(2);
        Assert.Single(HUDTalkRender.Instance.Talks);
        // 2.5 seconds are more than the 2 given to the bubble.
        hud.Frame(25, 0.1f);
        Assert.Empty(HUDTalkRender.Instance.Talks);
        HUDUtility.ShowHudTalk(one.GameObject, "gone", 9, 0);
        // A unit that is switched off ends its talk at once, long before the 9 seconds.
        one.GameObject.SetActive(false);
        hud.Frame(2);
        Assert.Empty(HUDTalkRender.Instance.Talks);
    }

    [Fact]
    public void SmallAnimationsPlayInATalkAcrossAtlases()
    {
        using var hud = new HudStage();
        UISpriteGifManager.Instance.SetSpriteCfgConfig(new UISpriteGifConfig
        {
            gifList =
            [
                new UIGifXMLList { ID = 3, Width = 20, Height = 20, frame = [new() { SpriteName = "HudHeart", fNextGapTime = 0.1f }, new() { SpriteName = "HudArrow", fNextGapTime = 0.5f }] },
            ],
        });
        var unit = AddUnit(0, 0, 20);
        HUDUtility.ShowHudTalk(unit.GameObject, "[6#3]", 9, 0);
        // The picture is kept in hand over the frames: the animation changes this one and doesn't
        // replace it.
        var picture = HUDTalkRender.Instance.Talks[0].Pictures.Last();
        hud.Frame();
        Assert.Equal((Heart, 20), (picture.SpriteID, picture.width));
        // About 0.157 seconds have passed now, more than the 0.1 of the heart and less than the
        // 0.6 of both pictures.
        hud.Frame(2, 0.07f);
        Assert.Equal(Atlases.SpriteNameToID("HudArrow"), picture.SpriteID);
        // A mesh draws from one atlas, so the picture has to move to another mesh when its next
        // sprite lies elsewhere.
        Assert.Equal(picture.AtlasID, picture.hudMesh!.AtlasID);
        // What was in the bubble serves others as soon as it has gone.
        HUDUtility.EraseTalk(unit.GameObject);
        var title = AddTitle(unit, Icon);
        HUDUtility.SetTitleItemInfo(title, Icon, "", Sword, 0, 0);
        // A whole second is longer than one round of the animation. If the picture were still
        // listed as animated, the sword would change.
        hud.Frame(10, 0.1f);
        Assert.Equal(Sword, HUDTitleRender.Instance.GetTitle(title)!.Pictures.Single().SpriteID);
        // The manager is shared, so the animation would otherwise be known to later tests.
        UISpriteGifManager.Instance.SetSpriteCfgConfig(null);
    }

    [Fact]
    public void LinesConsistOfPiecesAndAreForgottenWithTheScene()
    {
        using var hud = new HudStage();
        var lines = HUDLineRender.Instance;
        HUDUtility.SetTroopLineAtlas(Atlases.AtlasNameToID("HudLines"));
        int march = Atlases.SpriteNameToID("HudMarch"), arrow = Atlases.SpriteNameToID("HudArrow");
        Vector3 from = new(-5, 0, 30), to = new(5, 0, 30);
        var plain = lines.AddLine(from, to, 3, march, 1, true, false);
        hud.Frame();
        var mesh = lines.Mesh!;
        // Three pieces of four vertices each; vertex 11 is the last of the third piece.
        Assert.Equal(12, mesh.mVerts.size);
        Assert.Equal(-5 + 3 * HUDLineRender.SelectedPiece, mesh.mVerts[11].x, 4f);
        Assert.Equal((0f, -1f), (mesh.mOffset[0].x, mesh.mOffset[0].y), (a, b) => System.Math.Abs(a.Item2 - b.Item2) < 0.01f);
        // The camera rolls, and so do the lines on the screen.
        hud.Camera.Transform.Rotation = Quaternion.Euler(0, 0, 90);
        hud.Frame();
        Assert.InRange(System.MathF.Abs(mesh.mOffset[0].x), 0.99f, 1.01f);

        var sliced = lines.AddSlicedLine(from, to, arrow);
        lines.RemoveLine(plain);
        hud.Frame();
        // The head keeps its length: 56 of 128 pixels.
        const float head = 56 / 128f * HUDLineRender.UsualPiece;
        Assert.Equal(5 - head, mesh.mVerts[2].x, 0.001f);
        lines.UpdateSlicedLine(sliced, new Vector3(3, 0, 30), to);
        hud.Frame();
        // Only 2 units are left, less than the head needs, so it begins at the line's start
        // instead of before it.
        Assert.Equal(3, mesh.mVerts[2].x, 0.001f);
        // 0 stands for no line: the sprite doesn't exist.
        Assert.Equal(0, lines.AddSlicedLine(from, to, 9999));

        var left = lines.LeaveCount;
        HUDUtility.HudDestroy();
        // Ending the scene counts up once, and no line can be added until the next HudInit.
        Assert.Equal((left + 1, 0), (lines.LeaveCount, lines.AddLine(from, to, 1, march, 1, false, false)));
        // A number from the ended scene may still be in use. Updating it must neither fail nor
        // bring the line back after HudInit.
        lines.UpdateSlicedLine(sliced, from, to);
        HUDUtility.HudInit();
        hud.Frame();
        Assert.False(lines.Commands.HasCommands);
    }
}
