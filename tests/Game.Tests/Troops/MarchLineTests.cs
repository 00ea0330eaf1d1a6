/*
 * Checks the dashes of march lines by counting the pictures in the mesh that HUDLineRender builds.
 * A test begins a line with LineEntity, shows it and calls Drawn, which runs a frame first, as the
 * mesh is read after that. The renderer is a single shared instance, so Stage gives it a HUD and
 * an atlas before a line is drawn.
 */
using System;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.Tests.Hud;
using Brimhold.Game.Troops;
using Brimhold.Toolkit.Hud;
using Xunit;

namespace Brimhold.Game.Tests.Troops;

public class MarchLineTests
{
    private const float Unit = HUDLineRender.UsualPiece;

    private static int March => HudStage.Atlases.SpriteNameToID("HudMarch");

    /// <summary>How many pictures are drawn, and the left end of all of them.</summary>
    private static (int Count, float Left) Drawn(HudStage hud)
    {
        // A picture takes four corners in the mesh. Those whose first and third corner don't
        // differ in x are dropped as spare room, and without pictures the left end counts as 0.
        hud.Frame();
        // Spare room in the mesh lies on one point.
        var pictures = HUDLineRender.Instance.Mesh!.mVerts.buffer.AsSpan(0, HUDLineRender.Instance.Mesh.mVerts.size).ToArray().Chunk(4).Where(p => p[0].x < p[2].x).ToArray();
        return (pictures.Length, pictures.Length == 0 ? 0 : pictures.Min(p => p[0].x));
    }

    private static HudStage Stage()
    {
        var hud = new HudStage();
        HUDUtility.SetTroopLineAtlas(HudStage.Atlases.AtlasNameToID("HudLines"));
        return hud;
    }

    [Fact]
    public void DashesStandStillWhileTheTroopWalksAlongThem()
    {
        using var hud = Stage();
        var line = new LineEntity();
        var end = new Vector3(30, 0, 60);
        (int, float) From(float length)
        {
            line.BeginMarchLine(end - new Vector3(length, 0, 0), end, March, March);
            line.ShowTroopLine(true);
            var (count, left) = Drawn(hud);
            // The line ends at x = 30, so this is how far the dashes reach back from the goal.
            return (count, 30 - left);
        }
        void Same((int Count, float Length) wanted, (int Count, float Length) found)
        {
            Assert.Equal(wanted.Count, found.Count);
            Assert.Equal(wanted.Length, found.Length, 0.01f);
        }
        // Dashes are laid from the goal backwards and the last one is cut where the troop stands:
        // 30 needs two whole ones and a part, twice the unit exactly two with no empty third, and
        // 10 a single short one.
        Same((3, 30), From(30));
        Same((2, 2 * Unit), From(2 * Unit));
        Same((1, 10), From(10));
        line.Clear();
        Assert.Equal(0, Drawn(hud).Count);
    }

    [Fact]
    public void ALineComesBackWithItsSceneAndInTheColourOfItsTroop()
    {
        using var hud = Stage();
        var line = new LineEntity();
        void Show(int sprite)
        {
            line.BeginMarchLine(new Vector3(0, 0, 60), new Vector3(30, 0, 60), sprite, sprite);
            line.ShowTroopLine(true);
        }
        Show(March);
        var shown = Drawn(hud);
        HUDLineRender.Instance.OnLeaveGame();
        HUDLineRender.Instance.OnEnterGame();
        // The atlas has to be named anew after the scene was entered again, and even then the old
        // line stays away until it is begun and shown once more.
        HUDUtility.SetTroopLineAtlas(HudStage.Atlases.AtlasNameToID("HudLines"));
        Assert.Equal(0, Drawn(hud).Count);
        Show(March);
        Assert.Equal(shown, Drawn(hud));
        // The place in the atlas tells the sprites apart, as their number and position stay the
        // same.
        var uv = HUDLineRender.Instance.Mesh!.mUvs[0];
        Show(HudStage.Atlases.SpriteNameToID("HudArrow"));
        Assert.Equal(shown.Count, Drawn(hud).Count);
        Assert.NotEqual(uv, HUDLineRender.Instance.Mesh!.mUvs[0]);
    }

    [Fact]
    public void AChosenPathHasADashForEachCell()
    {
        using var hud = Stage();
        var line = new LineEntity();
        line.BeginMarchLine(default, default, March, March);
        // A single point makes no path yet, so nothing is drawn. The two points added below make
        // stretches of 13.5 and 6.95, which take three dashes together.
        line.SetSelectMarchPath(new Vector3(0, 0, 60));
        line.ShowTroopLineForGoOut();
        Assert.Equal(0, Drawn(hud).Count);
        foreach (var x in new[] { 13.5f, 13.5f + 6.95f })
            line.SetSelectMarchPath(new Vector3(x, 0, 60));
        line.ShowTroopLineForGoOut();
        Assert.Equal(3, Drawn(hud).Count);
        // Going over to the troop's own line leaves nothing of the path.
        line.ShowTroopLine(false);
        line.BeginMarchLine(new Vector3(0, 0, 60), new Vector3(10, 0, 60), March, March);
        line.ShowTroopLine(true);
        Assert.Equal(1, Drawn(hud).Count);
    }
}
