/*
 * Checks HUDMesh through a small subclass that writes its own corners: a mesh must be collectable
 * once its mark has gone back, and its m_Mesh must be drawable by a plain scene object. Marks come
 * from HUDVertex.QueryVertex, are pushed into the mesh and reach its buffers when UpdateLogic
 * leads to FillVertex. After a mark is changed, the test calls VertexDirty before the next
 * UpdateLogic.
 */
using System;
using System.Linq;
using System.Runtime.CompilerServices;
using Brimhold.Engine;
using Brimhold.Toolkit.Hud;
using Xunit;

namespace Brimhold.Game.Tests.Hud;

public sealed class MeshTests
{
    /// <summary>Lays its pictures flat on the ground, as the marks of a map's tiles do.</summary>
    private sealed class GroundMesh : HUDMesh
    {
        /// <summary>
        /// Offset holds half sizes on the ground: a mark at (36, 0, 0) with Offset (1, 1) covers x
        /// 35 to 37 and z -1 to 1. Hidden marks get no corners, so PrepareWrite is told the count
        /// of the shown ones.
        /// </summary>
        public override void FillVertex()
        {
            var shown = Enumerable.Range(0, m_SpriteVertex.size).Select(i => m_SpriteVertex[i]!).Where(v => v.bShow).ToList();
            PrepareWrite(4 * shown.Count);
            foreach (var mark in shown)
            {
                foreach (var (x, z) in new[] { (1, -1), (1, 1), (-1, 1), (-1, -1) })
                    Add(mark.WorldPos + new Vector3(x * mark.Offset.x, 0, z * mark.Offset.y), default, default, mark.clrLU);
            }
        }
    }

    [Fact]
    public void MarksThatWaitForTheirNextUseLetTheirMeshGo()
    {
        // Inlined into the test, the locals could stay reachable and keep the mesh alive through
        // the collection.
        [MethodImpl(MethodImplOptions.NoInlining)]
        static WeakReference Show()
        {
            var (grid, mark) = (new GroundMesh(), HUDVertex.QueryVertex());
            mark.hudMesh = grid;
            grid.PushHUDVertex(mark);
            // The mark still refers to the mesh here; a waiting mark that kept hudMesh would hold
            // the mesh in memory.
            HUDVertex.Drop(mark);
            return new(grid);
        }
        var grid = Show();
        GC.Collect();
        Assert.False(grid.IsAlive);
    }

    [Fact]
    public void AMeshOfItsOwnKindCanBeShownByAnObjectOfTheScene()
    {
        using var hud = new HudStage(graphics: true);
        hud.Camera.Transform.SetPositionAndRotation(new Vector3(40, 20, 0), Quaternion.Euler(90, 0, 0));
        var grid = new GroundMesh();
        var marks = Enumerable.Range(0, 3).Select(i =>
        {
            var mark = HUDVertex.QueryVertex();
            mark.SpriteID = HudStage.Sword;
            mark.InitSprite(0, 0, true);
            (mark.WorldPos, mark.Offset, mark.hudMesh) = (new Vector3(36 + 4 * i, 0, 0), new Vector2(1, 1), grid);
            grid.PushHUDVertex(mark);
            return mark;
        }).ToArray();
        grid.UpdateLogic();
        var shown = new GameObject("Grid");
        shown.AddComponent<MeshFilter>().Mesh = grid.m_Mesh;
        var material = new Material("Unlit/Texture");
        material.SetFloat("_Cull", 0);
        shown.AddComponent<MeshRenderer>().SharedMaterial = material;
        // Samples the pixel under each mark's middle. Screen rows count from the bottom and
        // picture rows from the top, hence the flipped y.
        bool[] Seen(string name)
        {
            hud.Frame();
            var picture = hud.Picture(name);
            return [.. marks.Select(m => hud.Camera.WorldToScreen(new Vector3(m.WorldPos.x, 0, 0))).Select(at => picture[(int)at.x, picture.Height - 1 - (int)at.y].r > 200)];
        }
        Assert.Equal([true, true, true], Seen("Grid"));
        // Fewer pictures leave spare corners, which aren't seen; a mark that comes back is.
        marks[1].bShow = false;
        grid.VertexDirty();
        grid.UpdateLogic();
        // Two marks need only 8 corners and 12 indices, but the buffers keep the 3 x 4 and 3 x 6
        // of before. The comparer is needed because a tuple would compare its arrays by reference.
        Assert.Equal(([true, false, true], 12, 18), (Seen("GridHidden"), grid.mVerts.size, grid.mIndices.size), (a, b) => a.Item1.SequenceEqual(b.Item1) && a.Item2 == b.Item2 && a.Item3 == b.Item3);
        marks[1].bShow = true;
        grid.VertexDirty();
        grid.UpdateLogic();
        Assert.Equal([true, true, true], Seen("GridAgain"));
        grid.Release();
    }
}
