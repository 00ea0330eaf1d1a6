/*
 * Checks which points count as inside a skill's shape, and that sector indicators don't share
 * their opening angle. The shapes are built on bare objects within a FightStage, shown with sizes
 * in thousandths, and then asked through CheckInside about points close to their edges. The last
 * test reads the angle back from the materials instead.
 */
using System;
using Brimhold.Engine;
using Brimhold.Game.Battle;
using GameApp.Battle;
using Xunit;

namespace Brimhold.Game.Tests.Battle;

public sealed class ShapeTests : IDisposable
{
    private const float GridSize = FightStage.GridSize;

    private readonly FightStage stage = new();

    public void Dispose() => stage.Dispose();

    /// <summary>
    /// The points lie just on either side of an edge. A size of 1000 reaches between 6.9 and 6.95
    /// units, and the rectangle's 2000 by 1000 are full lengths, so it reaches that far along x but
    /// less than 3.5 along z.
    /// </summary>
    [Theory]
    [InlineData("circle", 0, 6.9f, true)]
    [InlineData("circle", 0, 6.95f, false)]
    [InlineData("rectangle", 6.9f, 0, true)]
    [InlineData("rectangle", 7, 0, false)]
    [InlineData("rectangle", 0, 3.5f, false)]
    [InlineData("sector", 0, 0, true)]
    [InlineData("sector", 2.9f, 5.2f, true)]
    [InlineData("sector", 3.2f, 5.2f, false)]
    [InlineData("sector", 0, 7, false)]
    public void OneKnowsWhoStandsInTheShape(string kind, float x, float z, bool inside)
    {
        var shape = new GameObject("Shape").AddComponent<BattleSkillShapeMgr>();
        switch (kind)
        {
            case "circle":
                shape.ShowCircle(1000, new Vector3(5, 0, 5));
                // The circle is first shown elsewhere, so the points around the origin only fit if
                // SetTarget moves it.
                shape.SetTarget(Vector3.Zero);
                break;
            case "rectangle":
                shape.ShowRect(2000, 1000, Vector3.Zero);
                break;
            default:
                shape.ShowSector(1000, 60, Vector3.Zero, new Vector3(9, 0, 0));
                // Turns the sector from x to z. Its 60 degrees are then 30 to each side: (2.9,
                // 5.2) lies about 29 degrees off and is inside, (3.2, 5.2) about 32 and is
                // outside. The tip itself counts as inside.
                shape.SetTarget(new Vector3(0, 0, 9));
                break;
        }
        Assert.Equal(inside, shape.CheckInside(new Vector3(x, 0, z)));
    }

    [Fact]
    public void AClickableFighterInTheRayIsInside()
    {
        var shape = new GameObject("Shape").AddComponent<BattleSkillShapeMgr>();
        var strip = new GameObject("Strip", typeof(MeshCollider)).Transform;
        strip.GetComponent<MeshCollider>()!.Mesh = Mesh.Plane;
        shape.rayCollider = strip.GetComponent<MeshCollider>();
        shape.ShowRay(0, 1000, Vector3.Zero, Vector3.Forward, 0);
        // The box stands at the origin, over the point asked about first, so a second collider
        // there must not hide the strip. The other point lies six units to the side.
        var box = new GameObject("Fighter").AddComponent<BoxCollider>();
        box.Size = new Vector3(1, 4, 1);
        Assert.True(shape.CheckInside(Vector3.Zero));
        Assert.False(shape.CheckInside(new Vector3(6, 0, 0)));
    }

    /// <summary>The opening is a value of the material: with a shared one the last sector would change all others.</summary>
    [Fact]
    public void EachSectorHasItsOwnOpening()
    {
        var authored = new Material("Lit/Colour");
        authored.SetFloat("_Angle", 60);
        var (first, second) = (Make(), Make());
        first.Show(1000, 120, Vector3.Zero, Vector3.Forward);
        second.Show(1000, 60, Vector3.Zero, Vector3.Forward);
        // The third value shows that the authored material keeps its 60 although an indicator was
        // shown with 120.
        Assert.Equal((120, 60, 60), (Angle(first), Angle(second), authored.GetFloat("_Angle")));

        static float Angle(SectorSkillIndicator of) => of.sector!.GetComponent<Renderer>()!.SharedMaterial!.GetFloat("_Angle");

        // The object is off while its fields are filled and goes on last, so that anything run on
        // activation finds both the sector and its material.
        SectorSkillIndicator Make()
        {
            var made = new GameObject("Sector");
            made.SetActive(false);
            var indicator = made.AddComponent<SectorSkillIndicator>();
            indicator.sector = new GameObject("Fill", typeof(MeshRenderer)).Transform;
            indicator.sectorMat = authored;
            made.SetActive(true);
            return indicator;
        }
    }
}
