/*
 * Writes the sprite catalogue out and reads it back in both its forms, gives numbers to sprites
 * that lack a usable one, and draws a title while content is missing. Two tests load the sample's
 * catalogue through HudStage into the shared Atlases; the one about numbers builds a small
 * catalogue as text and needs no scene.
 */
using System.Linq;
using Brimhold.Engine;
using Brimhold.Framework.Serialize;
using Brimhold.Toolkit.Hud;
using Xunit;
using static Brimhold.Game.Tests.Hud.HudStage;

namespace Brimhold.Game.Tests.Hud;

/// <summary>The catalogue of sprites, as the packing tool writes it and the client reads it.</summary>
public sealed class AtlasTests
{
    [Fact]
    public void BothFormsOfTheCatalogueHoldTheSame()
    {
        using var hud = new HudStage();
        // Such as a number that two pictures have.
        Assert.Empty(hud.Faults);
        // Both writers take the same loaded catalogue, and each result goes into a manager of its
        // own, so nothing can be left over from the shared one.
        var binary = new CSerialize(SerializeType.write);
        var text = new SerializeText(SerializeType.write);
        Atlases.Serialize(binary);
        Atlases.SerializeToTxt(text);
        CAtlasMng fromBinary = new(), fromText = new();
        fromBinary.Serialize(new CSerialize(SerializeType.read, binary.GetBuffer(), binary.GetBufferSize()));
        fromText.SerializeToTxt(new SerializeText(SerializeType.read, text.GetBuffer(), text.GetBufferSize()));
        foreach (var read in new[] { fromBinary, fromText })
        {
            // False says that no sprite had to get a new number: those that were written have been
            // read.
            Assert.False(read.MakeSpriteAtlasID());
            Assert.Equal(Describe(Atlases), Describe(read));
        }
        // A frame's inner area leaves the border that its picture's settings name.
        var frame = Atlases.GetSprite("HudTalk")!;
        Assert.Equal((18, 22f, 22f, 64f), (frame.m_nNameID, frame.inner.x - frame.outer.x, frame.outer.YMax - frame.inner.YMax, frame.outer.width));
        // Number 0 and a number that no sprite has give a width of 0 instead of failing.
        Assert.Equal((0, 0, 64), (Atlases.GetSpriteWidth(0), Atlases.GetSpriteWidth(9999), Atlases.GetSpriteWidth(18)));

        static string[] Describe(CAtlasMng of) =>
            [.. of.GetAllSprite("").Select(s => $"{s.name} {s.m_nNameID} {s.outer} {s.inner} {s.m_szAtlasName} {s.m_nAtlasID} {of.GetAtlasByID(s.m_nAtlasID)!.texWidth}")];
    }

    [Fact]
    public void StoredNumbersStayAndOthersFillTheGaps()
    {
        // Without atlases: a damaged file has none, and each sprite then belongs to atlas 0.
        var text = string.Concat(new[] { ("a", 3), ("b", 3), ("c", 0), ("d", 5000), ("e", -1) }.Select(s =>
            $"Sprite:{s.Item1}\r\nname:{s.Item1}\r\nouter:0,0,1,1\r\ninner:0,0,1,1\r\nrotated:False\r\n"
            + $"paddingLeft:0\r\npaddingRight:0\r\npaddingTop:0\r\npaddingBottom:0\r\nAtlasName:\r\nNameID:{s.Item2}\r\nAtlasID:9\r\n"));
        // The counts stand before the entries, so AllSprite has to agree with the five built
        // above.
        var bytes = System.Text.Encoding.UTF8.GetBytes($"Version:4\r\nSaveCount:1\r\nAllSprite:5\r\n{text}AllAtlas:0\r\n");
        var atlases = new CAtlasMng();
        atlases.SerializeToTxt(new SerializeText(SerializeType.read, bytes, bytes.Length));
        Assert.True(atlases.MakeSpriteAtlasID());
        // The first "a" keeps 3 and "d" keeps 5000. The repeated 3, the 0 and the -1 then take the
        // lowest free numbers in their order: "b" 1, "c" 2 and "e" 4, as 3 is taken.
        Assert.Equal([3, 1, 2, 5000, 4], "abcde".Select(name => atlases.SpriteNameToID(name.ToString())));
        // The text names atlas 9, which doesn't exist. Number 4999 lies in the gap below 5000 and
        // has no sprite.
        Assert.Equal((0, null), (atlases.GetAtlasIDBySpriteID(3), atlases.GetSpriteByID(4999)));
    }

    [Fact]
    public void WhatIsMissingIsToldOnceAndTheRestGoesOn()
    {
        using var hud = new HudStage();
        using var log = new LogLines();
        var title = AddTitle(AddUnit(0, 0, 20), Icon, Name, Right);
        // The atlas stays in the catalogue without its texture, so its sprites are still found by
        // number.
        Atlases.GetAtlasByID(1)!.m_MainTex = null;
        for (var i = 0; i < 3; i++)
        {
            HUDUtility.SetTitleItemInfo(title, Icon, "", 9999, 0, 0);
            HUDUtility.SetTitleItemInfo(title, Name, $"name {i}", 0, 0, 7);
            HUDUtility.SetTitleItemInfo(title, Right, "", Atlases.GetAllSprite(Atlases.GetAtlasByID(1)!.m_szAtlasName)[0].m_nNameID, 0, 0);
            hud.Frame();
        }
        // Nine calls in three rounds leave three errors, one for each item that lacks something.
        Assert.Equal(3, log.Errors.Length);
        // Single also shows that neither the icon nor the name has left a picture behind.
        var picture = HUDTitleRender.Instance.GetTitle(title)!.Pictures.Single();
        // The atlas comes late.
        Atlases.GetAtlasByID(1)!.m_MainTex = Texture2D.White;
        // No frame runs in between: the material already in use has to take the texture at once.
        Assert.Same(Texture2D.White, picture.hudMesh!.m_mat!.GetTexture("_MainTex"));
    }
}
