/*
 * Drives titles over units through HUDUtility and checks what HUDTitleRender makes of them:
 * places, sizes, draw order, clicks, layers, reuse of pictures and changes of font texture. A test
 * opens a HudStage, registers a title, fills its items by kind and runs frames. It then reads the
 * title's Pictures, the corners in their hudMesh, or a rendered picture. The renders are reached
 * through static Instance properties, so their state is shared and the stage has to be opened
 * before they are used.
 */
using System;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Toolkit.Hud;
using Xunit;
using static Brimhold.Game.Tests.Hud.HudStage;

namespace Brimhold.Game.Tests.Hud;

/// <summary>Names, signs and bars over units.</summary>
public sealed class TitleTests
{
    [Fact]
    public void TitlesFollowTheirUnitAndKeepTheirSizeAtEveryDistance()
    {
        using var hud = new HudStage(graphics: true);
        var unit = AddUnit(0, 0, 20);
        var title = AddTitle(unit, Bar);
        HUDUtility.AddTitleBlood(title, Bar, Sword, 0, 1);
        // Distances of 20, 60 and 9 would give three different sizes if perspective scaled the
        // bar; only its place may change.
        foreach (var place in new[] { new Vector3(0, 0, 20), new Vector3(3, 4, 60), new Vector3(-1, -2, 9) })
        {
            unit.Position = place;
            hud.Frame(2);
            var seen = Bright(hud.Picture($"Title{place.z}"));
            var at = hud.Camera.WorldToScreen(place);
            // The bar is 100 x 20 and stands on the unit's point, with its middle over it.
            Assert.InRange(seen.x, at.x - 51.5f, at.x - 48.5f);
            // Bright and WorldToScreen both count from the lower left, so seen.y is the bar's
            // lower edge and is compared with the point itself, while the left edge lies half the
            // width, 50, to the left.
            Assert.InRange(seen.y, at.y - 1.5f, at.y + 1.5f);
            Assert.InRange(seen.width, 98, 102);
            Assert.InRange(seen.height, 18, 22);
        }
    }

    /// <summary>
    /// Changes sprites, name and life again and again, then restores the first values and expects
    /// the first layout. An offset that were added up instead of worked out anew would show as a
    /// difference.
    /// </summary>
    [Fact]
    public void ChangingItemsNeverMovesTheTitle()
    {
        using var hud = new HudStage();
        var title = AddTitle(AddUnit(0, 0, 20), Icon, Name, Right);
        HUDUtility.AddTitleLine(title, 2, 0, 0, 0, 0);
        HUDUtility.AddTitleLineItem(title, 2, Bar);
        void Fill(int icon, string name, float life)
        {
            HUDUtility.SetTitleItemInfo(title, Icon, "", icon, 0, 0);
            HUDUtility.SetTitleItemInfo(title, Name, name, 0, 0, 0);
            HUDUtility.SetTitleItemInfo(title, Right, "", icon, 0, 0);
            HUDUtility.AddTitleBlood(title, Bar, icon, Heart, life);
            hud.Frame();
        }
        Fill(Sword, "Runa", 1);
        var info = HUDTitleRender.Instance.GetTitle(title)!;
        var before = Places(info);
        // Life runs through 0, 0.2, 0.4, 0.6 and 0.8 while signs and name alternate. Right is
        // missing at the end of each round, so the next Fill has to bring it back where it was.
        for (var i = 0; i < 5; i++)
        {
            Fill(i % 2 == 0 ? Heart : Sword, i % 2 == 0 ? "Somebody else" : "Runa", i * 0.2f);
            HUDUtility.UpdateTitleBlood(title, Bar, i % 2 == 0 ? Sword : Heart, 0.5f);
            HUDUtility.RemoveTitleLineItem(title, Right);
        }
        Fill(Sword, "Runa", 1);
        Assert.Equal(before, Places(info));
        Assert.Equal((130, 80), (info.Line(2)!.width + 30, info.Line(1)!.height + 40));
    }

    /// <summary>A crown beside a shield beside a name, and a flag on the other side of the name.</summary>
    [Fact]
    public void SignsBesideANameStandThereInWhateverOrderTheyCome()
    {
        const int Crown = 20, Shield = 21, Flag = 22;
        using var hud = new HudStage();
        // The crown leans on the shield and the shield on the name, so the places form a chain
        // that must also come out right when the crown is set first.
        HudStage.Describe(new HudTitleAttribute { titleType = Shield, bLockSize = true, Width = 10, Height = 10, alignTitleType = Name });
        HudStage.Describe(new HudTitleAttribute { titleType = Crown, bLockSize = true, Width = 10, Height = 10, alignTitleType = Shield });
        HudStage.Describe(new HudTitleAttribute { titleType = Flag, bLockSize = true, Width = 10, Height = 10, alignTitleType = Name, alignType = HUDAlignType.align_right });
        string[]? first = null;
        // The name comes first, third or last, so signs are set both before and after what they
        // lean on. The first order gives the places that the others are compared with.
        foreach (var order in new int[][] { [Name, Shield, Crown, Flag], [Crown, Flag, Name, Shield], [Flag, Shield, Crown, Name], [Crown, Shield, Flag, Name] })
        {
            var title = AddTitle(AddUnit(0, 0, 20), Name, Crown, Shield, Flag);
            void Set(int kind) => HUDUtility.SetTitleItemInfo(title, kind, kind == Name ? "Runa" : "", kind switch { Name => 0, Crown => Sword, _ => Heart }, 0, 0);
            Array.ForEach(order, Set);
            hud.Frame();
            var info = HUDTitleRender.Instance.GetTitle(title)!;
            first ??= Places(info);
            Assert.Equal(first, Places(info));
            // Taking away the name or the shield removes what other signs are aligned to; once it
            // is set again, all of them must stand as before.
            foreach (var kind in order)
            {
                HUDUtility.RemoveTitleLineItem(title, kind);
                hud.Frame();
                Set(kind);
                hud.Frame();
                Assert.Equal(first, Places(info));
            }
        }
    }

    /// <summary>Typefaces keep both at the same height.</summary>
    [Fact]
    public void InThaiTheToneStandsOnTheVowelAndLeftOfATallStroke()
    {
        using var hud = new HudStage();
        HUDVertex[] Letters(string name)
        {
            var title = AddTitle(AddUnit(0, 0, 20), Name);
            HUDUtility.SetTitleItemInfo(title, Name, name, 0, 0, 0);
            hud.Frame();
            return [.. HUDTitleRender.Instance.GetTitle(title)!.Pictures];
        }
        foreach (var name in new[] { "ที่", "น้ำ" })
        {
            // Pictures have an empty edge.
            var letters = Letters(name);
            // The tone is the second letter in น้ำ and the third in ที่, so the test for ้ tells
            // which picture is which.
            var (tone, vowel) = letters[1].ch == '้' ? (letters[1], letters[2]) : (letters[2], letters[1]);
            // The top left of a glyph belongs to the LD corner, as the test of the font's room
            // checks with uvLD. So vecLD is an upper edge and vecLU a lower one: the tone may
            // begin at most 2 below the vowel's top.
            Assert.True(tone.Offset.y + tone.vecLU.y >= vowel.Offset.y + vowel.vecLD.y - 2, name);
        }
        var forest = Letters("ป่า");
        // Compares right edges: the tone has to end more than 2 to the left of the first letter's
        // edge, clear of its tall stroke.
        Assert.True(forest[1].Offset.x + forest[1].vecRU.x < forest[0].Offset.x + forest[0].vecRU.x - 2);
    }

    [Fact]
    public void ANewPlateTakesThePlaceOfTheOldOne()
    {
        using var hud = new HudStage();
        var title = AddTitle(AddUnit(0, 0, 20), Icon);
        HUDUtility.SetTitleItemInfo(title, Icon, "", Sword, 0, 0);
        // The plate's kind goes from Plate to Right and back. After each change just two pictures
        // may be left, the plate's Heart and the item's Sword; a plate left behind would be a
        // third.
        foreach (var plate in new[] { Plate, Right, Plate })
        {
            HUDUtility.AddTitleLine(title, 1, 0, 0, plate, Heart);
            hud.Frame();
            Assert.Equal(new[] { Heart, Sword }.Order(), HUDTitleRender.Instance.GetTitle(title)!.Pictures.Select(p => p.SpriteID).Order());
        }
    }

    [Fact]
    public void AUnitWhoseLastPictureIsHiddenMayStillMove()
    {
        using var hud = new HudStage();
        Transform dead = AddUnit(0, 0, 20), other = AddUnit(2, 0, 20);
        var bar = AddTitle(dead, Bar);
        HUDUtility.AddTitleBlood(bar, Bar, Heart, 0, 1);
        var name = AddTitle(other, Name);
        HUDUtility.SetTitleItemInfo(name, Name, "[1#255200000000]a[0#]b", 0, 0, 0);
        hud.Frame(2);
        // No life hides the bar's only picture, while its title and unit remain. Moving that unit
        // must neither fail nor disturb the other title.
        HUDUtility.UpdateTitleBlood(bar, Bar, 0, 0);
        hud.Frame();
        dead.Position = new Vector3(1, 0, 20);
        other.Position = new Vector3(3, 0, 20);
        hud.Frame();
        var letters = HUDTitleRender.Instance.GetTitle(name)!.Pictures.ToArray();
        // The tag gives alpha 255 and red 200, and both letters are expected in it, also the b
        // after [0#]. The first corner of their mesh has to follow the unit to x = 3.
        Assert.All(letters, letter => Assert.Equal((3f, new Color32(200, 0, 0)), (letter.hudMesh!.mVerts[0].x, letter.clrLU)));
        // The next one comes back to life.
        HUDUtility.UpdateTitleBlood(bar, Bar, 0, 0.5f);
        hud.Frame();
        // The unit went to x = 1 while the bar was hidden, so the bar must appear there and not at
        // the old 0.
        Assert.Equal(1, HUDTitleRender.Instance.GetTitle(bar)!.Pictures.Single().hudMesh!.mVerts[0].x);
        // A sign instead of the empty bar is seen.
        HUDUtility.UpdateTitleBlood(bar, Bar, 0, 0);
        HUDUtility.SetTitleItemInfo(bar, Bar, "", Sword, 0, 0);
        Assert.True(HUDTitleRender.Instance.GetTitle(bar)!.Pictures.Single().bShow);
    }

    /// <summary>Of every picture, from the title's point.</summary>
    private static string[] Places(HUDTitleInfo title) =>
        [.. title.Pictures.Select(p => $"{(p.ch == 0 ? p.SpriteID : p.ch)} {p.Offset} {p.width}x{p.height}").Order()];

    [Fact]
    public void ATextMayGrowShrinkAndBecomeASign()
    {
        using var hud = new HudStage();
        HudStage.Describe(new HudTitleAttribute { titleType = Name, Style = HUDFontEffect.Outline, m_fOffsetX = 2, m_fOffsetY = 2 });
        var title = AddTitle(AddUnit(0, 0, 20), Name);
        var info = HUDTitleRender.Instance.GetTitle(title)!;
        // Puts a text or a sprite into the one item, runs a frame and returns the number of
        // pictures. On the way it checks that each picture hangs in a mesh of its own atlas, as a
        // picture in the wrong mesh would be drawn from the wrong texture.
        int Show(string text, int sprite)
        {
            HUDUtility.SetTitleItemInfo(title, Name, text, sprite, 0, 0);
            hud.Frame();
            Assert.All(info.Pictures, p => Assert.Equal(p.AtlasID, p.hudMesh!.AtlasID));
            return info.Pictures.Count();
        }
        // Each letter has four copies behind it.
        Assert.Equal(10, Show("ab", 0));
        Assert.Equal(20, Show("abcd", 0));
        Assert.Equal(5, Show("a", 0));
        Assert.Equal(1, Show("", Sword));
        // A sprite from another atlas moves to that one's mesh.
        Assert.Equal(1, Show("", Atlases.SpriteNameToID("HudArrow")));
        // Two letters with five pictures each and one sprite between them: 2 x 5 + 1 = 11.
        Assert.Equal(11, Show("a[5#HudHeart]b", 0));
        // What no atlas has leaves nothing behind.
        Assert.Equal(0, Show("", 9999));
        Assert.Equal(5, Show("a", 0));
        // Who changes sides gets another background behind the same name.
        foreach (var background in new[] { Sword, Heart })
        {
            HUDUtility.SetTitleItemInfo(title, Name, "a", 0, background, 0);
            hud.Frame();
            Assert.Contains(info.Pictures, p => p.SpriteID == background);
        }
    }

    [Fact]
    public void TheNextScenesTitlesFollowItsOwnCamera()
    {
        using var hud = new HudStage();
        Assert.Same(hud.Camera, HUDMesh.GetHUDMainCamera());
        hud.Camera.enabled = false;
        var next = new GameObject("Next") { Tag = "MainCamera" }.AddComponent<Camera>();
        // The stage's camera is disabled by now; after this call the HUD must answer with the new
        // one.
        HUDUtility.HudInit();
        Assert.Same(next, HUDMesh.GetHUDMainCamera());
    }

    [Fact]
    public void AClickOnAPlateIsTakenWhereThePlateIsSeen()
    {
        using var hud = new HudStage();
        var unit = AddUnit(1, 2, 40);
        var title = HUDUtility.RegisterTitle(unit, 1, false, false);
        HUDUtility.AddTitleLine(title, 1, 0, 0, Plate, Sword);
        HUDUtility.AddTitleLineItem(title, 1, Icon);
        HUDUtility.SetTitleItemInfo(title, Icon, "", Heart, 0, 0);
        var clicks = 0;
        HUDUtility.RegisterTitleClick(title, Plate, () => clicks++);
        hud.Frame(2);
        var titles = HUDTitleRender.Instance;
        // Clicks at a distance in pixels from the title's point, which lies 1 above the unit as
        // RegisterTitle was told, and returns whether a plate took the click.
        bool Click(float x, float y)
        {
            var at = hud.Camera.WorldToScreen(unit.Position + Vector3.Up);
            return titles.CheckAndRunHudClick(new Vector2(at.x + x, at.y + y));
        }
        // The line is 45 wide and 40 high; the plate leaves 10 at each side and is 50 high.
        Assert.True(Click(0, 20) && Click(-32, -4) && Click(31, 44));
        Assert.False(Click(-34, 20) || Click(0, 47));
        unit.Position = new Vector3(-2, 0, 30);
        // Click already works from the unit's new position, so a frame has to carry the plate
        // there first.
        hud.Frame();
        Assert.True(Click(0, 20));
        // Hiding and showing must count for clicks at once; no frame runs in between.
        HUDUtility.ShowTitle(title, false);
        Assert.False(Click(0, 20));
        HUDUtility.ShowTitle(title, true);
        Assert.True(Click(0, 20));
        // What can't be seen for other reasons doesn't answer either.
        HUDUtility.TitleShowDynamic(false);
        Assert.False(Click(0, 20));
        HUDUtility.TitleShowDynamic(true);
        HUDUtility.HideHud();
        Assert.False(Click(0, 20));
        HUDUtility.OpenHud();
        Assert.True(Click(0, 20));
        // The plate of an empty line isn't there, also after the title was hidden.
        HUDUtility.RemoveTitleLineItem(title, Icon);
        hud.Frame();
        HUDUtility.ShowTitle(title, false);
        HUDUtility.ShowTitle(title, true);
        hud.Frame();
        Assert.False(Click(0, 20));
        HUDUtility.SetTitleItemInfo(title, Icon, "", Heart, 0, 0);
        hud.Frame();
        Assert.True(Click(0, 20));
        HUDUtility.ReleaseTitle(title);
        Assert.False(Click(0, 20));
        // Three hits at the first place, one after the move, and one each after ShowTitle, OpenHud
        // and the icon's return make 7. Clicks that missed must not have run the callback.
        Assert.Equal(7, clicks);
    }

    [Fact]
    public void TitlesGoWithTheirUnitsAndComeBackAfterAChangeOfScene()
    {
        using var hud = new HudStage();
        var (stays, dies) = (AddUnit(0, 0, 20), AddUnit(1, 0, 20));
        // Counted before the titles take pictures, so that the last check can tell whether they
        // all came back.
        var free = HUDVertex.FreeCount;
        var kept = AddTitle(stays, Name);
        var lost = AddTitle(dies, Name);
        // A title with a fixed place needs no unit, whereas RegisterTitle without a unit answers
        // 0.
        var placed = HUDUtility.RegisterTitlePos(null, new Vector3(0, 1, 30), 0, true, false);
        Assert.Equal(0, HUDUtility.RegisterTitle(null, 0, false, false));
        foreach (var title in new[] { kept, lost })
            HUDUtility.SetTitleItemInfo(title, Name, "name", 0, 0, 0);
        hud.Frame();
        // The array holds on to the pictures, so they can still be examined after the title has
        // let them go.
        var gone = HUDTitleRender.Instance.GetTitle(lost)!.Pictures.ToArray();
        Assert.All(gone, p => Assert.NotNull(p.hudMesh));
        EngineObject.DestroyNow(dies.GameObject);
        hud.Frame();
        Assert.All(gone, p => Assert.Null(p.hudMesh));
        // The pictures leave their mesh within one frame, but the title itself is only expected to
        // be gone after 40 more frames of 0.1 each. The placed title never had a unit and must
        // outlast this.
        hud.Frame(40, 0.1f);
        Assert.Null(HUDTitleRender.Instance.GetTitle(lost));
        Assert.NotNull(HUDTitleRender.Instance.GetTitle(placed));

        var letters = HUDTitleRender.Instance.GetTitle(kept)!.Pictures;
        Assert.All(letters, p => Assert.NotNull(p.hudMesh));
        // Leaving takes the pictures out of their meshes and empties the draw commands but keeps
        // the title, so entering again and one frame bring the name back without its being set
        // anew.
        HUDTitleRender.Instance.OnLeaveGame();
        Assert.All(letters, p => Assert.Null(p.hudMesh));
        Assert.False(HUDTitleRender.Instance.Commands.HasCommands);
        HUDTitleRender.Instance.OnEnterGame();
        hud.Frame();
        Assert.All(letters, p => Assert.NotNull(p.hudMesh));
        Assert.True(HUDTitleRender.Instance.Commands.HasCommands);

        HUDUtility.HideHud();
        hud.Frame();
        Assert.False(HUDTitleRender.Instance.Commands.HasCommands);
        HUDUtility.OpenHud();
        hud.Frame();
        Assert.True(HUDTitleRender.Instance.Commands.HasCommands);
        // Over before the next frame.
        HUDTitleRender.Instance.OnOpenUI();
        HUDTitleRender.Instance.OnCloseUI();
        hud.Frame();
        Assert.True(HUDTitleRender.Instance.Commands.HasCommands);
        HUDUtility.ReleaseTitle(kept);
        // The second release meets a title that is already gone and must not throw.
        HUDUtility.ReleaseTitle(kept);
        Assert.True(HUDVertex.FreeCount >= free);
    }

    [Fact]
    public void NearerTitlesCoverFartherOnes()
    {
        using var hud = new HudStage();
        var units = new[] { AddUnit(0, 0, 20), AddUnit(0, 0, 30), AddUnit(0, 0, 40) };
        var titles = units.Select(unit => AddTitle(unit, Name)).ToArray();
        foreach (var title in titles)
            HUDUtility.SetTitleItemInfo(title, Name, "ab", 0, 0, 0);
        hud.Frame();
        // Each title has two letters of four corners, so corner i * 8 begins title i. What is
        // written first is drawn first and gets covered, which is why the farthest title has to
        // lead.
        float[] Drawn()
        {
            var mesh = HUDTitleRender.Instance.GetTitle(titles[0])!.Pictures.First().hudMesh!;
            return [.. Enumerable.Range(0, mesh.mVerts.size / 8).Select(i => mesh.mVerts[i * 8].z)];
        }
        Assert.Equal([40f, 30, 20], Drawn());
        // They overtake each other; the order follows while they move.
        for (var i = 0; i < 30; i++)
        {
            // One step a frame takes this unit from 20 to 50, past those at 30 and 40, so the
            // order has to change twice on the way.
            units[0].Position += Vector3.Forward;
            hud.Frame();
        }
        Assert.Equal(50, units[0].Position.z);
        Assert.Equal([50f, 40, 30], Drawn());
        // A hidden one leaves the others in order, and a title that is changed or released afterwards is found.
        HUDUtility.ShowTitle(titles[1], false);
        hud.Frame();
        HUDUtility.ReleaseTitle(titles[0]);
        HUDUtility.ShowTitle(titles[1], true);
        hud.Frame();
        var left = HUDTitleRender.Instance.GetTitle(titles[2])!.Pictures.First().hudMesh!;
        // Goes by SpriteNumb and not by the length of mVerts, since a mesh may keep spare corners
        // after pictures have left it.
        Assert.Equal([40f, 30], Enumerable.Range(0, left.SpriteNumb / 2).Select(i => left.mVerts[i * 8].z));
    }

    [Fact]
    public void LettersStayTheSameWhenTheirFontRunsOutOfRoom()
    {
        using var hud = new HudStage();
        // The long duration keeps the floating number alive until its letters are compared at the
        // end.
        HudSetting.Instance.numberAttibuteDict[1] = new HudAnimAttibute { m_fDurationTime = 100 };
        var unit = AddUnit(0, 0, 20);
        var title = AddTitle(unit, Name);
        HUDUtility.SetTitleItemInfo(title, Name, "Runa", 0, 0, 0);
        // A second UIFont on the same Font at size 60: both sizes share one texture, so both must
        // be looked up again when it changes.
        var large = new GameObject("Large").AddComponent<UIFont>();
        (large.mDynamicFont, large.mDynamicFontSize) = (Font.Default, 60);
        Atlases.Fonts[1] = large;
        var loud = AddTitle(unit, Name);
        HUDUtility.SetTitleItemInfo(loud, Name, "Runa", 0, 0, 1);
        HUDUtility.HudFloatText(unit, 1, "Runa", false, false, 0, 0, 0, false);
        HUDUtility.ShowHudTalk(unit.GameObject, "Runa", 100, 0);
        hud.Frame();
        // One letter from each render: title, floating number and talk. A talk may also hold
        // pictures that are no letters, hence the filter on ch.
        HUDVertex[] first =
        [
            HUDTitleRender.Instance.GetTitle(title)!.Pictures.First(), HudNumberRender.Instance.Living!.MaSprite[0],
            HUDTalkRender.Instance.Talks[0].Pictures.First(p => p.ch != 0),
        ];
        var before = Font.Default.Material.GetTexture("_MainTex");
        // Asks for one new character after another, at size 120, until the font changes its
        // texture; nothing else ends the loop.
        for (var i = 0; ReferenceEquals(Font.Default.Material.GetTexture("_MainTex"), before); i++)
            Font.Default.RequestCharacters(((char)('一' + i)).ToString(), 120);
        hud.Frame();
        // The R lies elsewhere in the new texture. Pictures must carry its new place and their
        // material the new texture, or they would show pieces of other letters.
        Assert.True(large.GetCharacterInfo('R', out var letter));
        Assert.Equal(letter.UvTopLeft, HUDTitleRender.Instance.GetTitle(loud)!.Pictures.First().uvLD);
        Assert.True(Atlases.Fonts[0].GetCharacterInfo('R', out letter));
        foreach (var picture in first)
        {
            Assert.Equal(letter.UvTopLeft, picture.uvLD);
            Assert.Same(Font.Default.Material.GetTexture("_MainTex"), picture.hudMesh!.m_mat!.GetTexture("_MainTex"));
        }
    }

    [Fact]
    public void ATitleThatChangesItsLayerLeavesNothingOnTheOldOne()
    {
        using var hud = new HudStage();
        var title = AddTitle(AddUnit(0, 0, 20), Icon);
        HUDUtility.SetTitleItemInfo(title, Icon, "", Sword, 0, 0);
        hud.Frame();
        var info = HUDTitleRender.Instance.GetTitle(title)!;
        // Kept because the picture moves to another mesh, and the old one has to be counted
        // afterwards.
        var before = info.Pictures.Single().hudMesh!;
        HUDUtility.SetTitleItemInfo(title, Icon, "", Heart, 0, 0);
        // New sprite, refresh and new layer follow each other without a frame, so the old mesh has
        // to lose its picture although no frame has updated it in between.
        info.RefreshTitleInfo();
        HUDTitleRender.Instance.RefreshTitleLayer(title, 30);
        hud.Frame();
        Assert.Equal((0, 1), (before.SpriteNumb, info.Pictures.Single().hudMesh!.SpriteNumb));
    }

    [Fact]
    public void LayersAtOnePlaceAreFilledOneByOne()
    {
        using var hud = new HudStage();
        var titles = HUDTitleRender.Instance;
        // Leaving forgets the layers given out before, so the count below can begin at 2.
        titles.OnLeaveGame();
        titles.OnEnterGame();
        for (var layer = 2; layer <= 17; layer++)
            Assert.Equal(layer, titles.GetEmptyTitleLayer(7, 0, 0));
        titles.ReleaseTitleLayer(7, 5);
        // With 2 to 17 all taken, the released 5 is the only free layer and comes next; after that
        // the count starts over at 2.
        Assert.Equal((5, 2), (titles.GetEmptyTitleLayer(7, 0, 0), titles.GetEmptyTitleLayer(7, 0, 0)));
        // A wanted layer is given while it is free. Asked for again it is taken, and the lowest
        // free one, 2, comes instead.
        Assert.Equal((9, 2), (titles.GetEmptyTitleLayer(8, 9, 0), titles.GetEmptyTitleLayer(8, 9, 0)));
        // With 1 as the last argument, layers are counted separately and begin at 21; the wanted
        // 24 is still free, so 23 is passed over.
        Assert.Equal((21, 22, 24), (titles.GetEmptyTitleLayer(7, 0, 1), titles.GetEmptyTitleLayer(7, 0, 1), titles.GetEmptyTitleLayer(7, 24, 1)));
        titles.OnLeaveGame();
        Assert.Equal(2, titles.GetEmptyTitleLayer(7, 0, 0));
    }

    [Fact]
    public void ASecondStartDrawsEverythingOnceAndANewSessionBeginsWithNothing()
    {
        using var hud = new HudStage(graphics: true);
        var title = AddTitle(AddUnit(0, 0, 20), Bar);
        HUDUtility.AddTitleBlood(title, Bar, Sword, 0, 1);
        // Half transparent, the bar shows how often it is drawn: over black, a full red gives
        // about 128 once and about 191 twice.
        HUDTitleRender.Instance.GetTitle(title)!.Pictures.First().UpdateColorAlpha(0.5f);
        hud.Frame(2);
        // Rows count from the top, so 10 less than the middle is 10 above the unit's point,
        // halfway up the bar of 20.
        var once = hud.Picture("Once")[Width / 2, Height / 2 - 10];
        Assert.InRange(once.r, 120, 136);
        // Entering again without leaving must not add a second pass of drawing.
        HUDTitleRender.Instance.OnEnterGame();
        HUDLineRender.Instance.OnEnterGame();
        hud.Frame(2);
        Assert.Equal(once, hud.Picture("Twice")[Width / 2, Height / 2 - 10]);

        // Hidden just before the singletons go, so the last check can tell that the new talk
        // render doesn't inherit it.
        HUDUtility.HideHud();
        Quarn.Runtime.SingletonManager.Instance.DestorySingletons();
        Assert.Null(HUDTitleRender.Instance.GetTitle(title));
        Assert.False(HUDTalkRender.Instance.IsHideAllTalk());
    }

    [Fact]
    public void ATitleThatStandsOrOnlyMovesAllocatesNothing()
    {
        using var hud = new HudStage();
        var units = Enumerable.Range(0, 20).Select(i => AddUnit(i, 0, 20 + i)).ToArray();
        foreach (var unit in units)
            HUDUtility.SetTitleItemInfo(AddTitle(unit, Name), Name, "somebody", 0, 0, 0);
        // Buffers that grow with their first use have to reach their size in these frames, as the
        // measured part must come out at 0.
        hud.Frame(30);
        Assert.Equal(0, Stage.Allocated(() =>
        {
            for (var i = 0; i < 30; i++)
            {
                // Round 0 moves by nothing, so the titles only stand. Later rounds move one unit
                // each by i, which also changes who is nearer, so sorting is measured too.
                units[i % units.Length].Position += Vector3.Forward * i;
                HUDTitleRender.Instance.UpdateLogic(0);
            }
        }));
    }

    /// <summary>The rectangle of what isn't dark, from the lower left.</summary>
    private static Rect Bright(Picture picture)
    {
        // Starting from the far ends lets the first bright pixel set all four edges. The caller
        // needs at least one such pixel for a meaningful rectangle.
        int left = int.MaxValue, right = -1, top = int.MaxValue, bottom = -1;
        for (var y = 0; y < picture.Height; y++)
        {
            for (var x = 0; x < picture.Width; x++)
            {
                if (picture[x, y].r < 128)
                    continue;
                (left, right) = (Math.Min(left, x), Math.Max(right, x));
                (top, bottom) = (Math.Min(top, y), Math.Max(bottom, y));
            }
        }
        // Both edges belong to the rectangle, hence the + 1. In a picture 100 high, bright rows 30
        // to 49 give y = 100 - 1 - 49 = 50 and a height of 20.
        return new Rect(left, picture.Height - 1 - bottom, right - left + 1, bottom - top + 1);
    }
}
