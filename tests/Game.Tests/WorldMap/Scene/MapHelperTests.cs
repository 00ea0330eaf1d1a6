/*
 * Checks the static helpers that scripts call for the world map: packing a cell into one number,
 * reading and clicking the map, and asking whether the camera has moved. The helpers keep state
 * between calls, such as the scene mode and the camera position last asked about, so the tests set
 * it, put it back or end the game session on purpose.
 */
using System;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.ScriptApi;
using Brimhold.Game.Startup;
using Brimhold.Game.WorldMap;
using Xunit;

namespace Brimhold.Game.Tests.WorldMap;

public sealed class MapHelperTests
{
    /// <summary>
    /// r fills the upper 16 bits and q the lower 16 without its sign: (1, 2) gives 2 * 65536 + 1 =
    /// 131073, and (-1, 0) gives 65535.
    /// </summary>
    [Theory]
    [InlineData(1, 2, 131073), InlineData(-1, 0, 65535), InlineData(0, -1, -65536), InlineData(-1, -1, -1), InlineData(short.MinValue, short.MaxValue, 2147450880)]
    public void CellsAreNumbers(short q, short r, long number)
    {
        Assert.Equal(number, LuaHelper.ToBitByAxialPos(q, r));
        Assert.Equal(new AxialPos(q, r), LuaHelper.ToAxialPosByBit(number));
        // Bit 40 is outside the 32 bits in use, so turning it over must not change the cell.
        Assert.Equal(new AxialPos(q, r), LuaHelper.ToAxialPosByBit(number ^ (1L << 40)));
    }

    [Fact]
    public void ScriptsFindTheirWayOnTheWorldMap()
    {
        using var stage = new SceneStage(width: 200, height: 200);
        LuaHelper.SetLODSceneMode(true);
        try
        {
            var clicked = 0;
            LuaHelper.AddListenSceneClick(_ => clicked++);
            // Without a map there is no cell to look at, so this throws and does not return a
            // default.
            Assert.Throws<InvalidOperationException>(() => LuaHelper.GetCameraLookAt());
            stage.EnterAndWait(1);
            Assert.Equal(new Vector2Int(50, 50), LuaHelper.GetCameraLookAt());
            // Returns the middle of the cell, 52 * 10 + 5 = 525 and 49 * 10 + 5 = 495, and also
            // tells the click listener once.
            var picked = LuaHelper.ClickMapByQR(52, 49);
            Assert.InRange((picked.pos - new Vector3(525, 0, 495)).Length, 0, 0.5f);
            Assert.Equal(1, clicked);

            // Asking uses up the answer: the first call reports a move, the second compares with
            // the position just noted and reports none.
            Assert.Equal((1, 0), (LuaHelper.IsCameraMove(), LuaHelper.IsCameraMove()));
            stage.Camera.Transform.Position += new Vector3(0, 0.1f, 0);
            Assert.Equal((1, 0), (LuaHelper.IsCameraMove(), LuaHelper.IsCameraMove()));

            using var lua = new LuaHost();
            lua.AddAssembly(typeof(GameObject).Assembly);
            lua.AddAssembly(typeof(LODMapMgr).Assembly);
            lua.Set("map", stage.Scenes.GetLODMapMgr());
            // From (1, 1) to (4, 5) is (3, 4), of length 5. Stretched to 10 it is (6, 8), and the
            // starting point is not added. The 3 shows that the matrix follows a position set by
            // the script.
            Assert.Equal([6.0, 8.0, 3.0], lua.Run("""
                local way, copy = map:ExtendLine(cs.Vector2(1, 1), cs.Vector2(4, 5), 10), cs.GpuInstanceTransform()
                copy.Position = cs.Vector3(3, 0, 0)
                return way.x, way.y, copy.Matrix4x4.Position.x
                """, "test").Select(Convert.ToDouble));

            var world = GameHelper.WorldObjs.Transform;
            Assert.Throws<NotImplementedException>(() => LuaHelper.WorldMovePos(30, 0, 40));
            Assert.Throws<NotImplementedException>(() => LuaHelper.WorldMoveDelta(30, 40));
            Assert.Equal(Vector3.Zero, world.Position);
        }
        finally
        {
            // The mode is static, so it would carry over into other tests if an assertion failed
            // before this.
            LuaHelper.SetLODSceneMode(false);
        }
    }

    [Fact]
    public void EachGameHearsWhereItsCameraStands()
    {
        using var stage = new SceneStage();
        stage.Camera.Transform.Position = new Vector3(3, 4, 5);
        // Uses up the first report. The camera doesn't move afterwards, so the 1 below can only
        // come from the end of the session forgetting the noted position.
        LuaHelper.IsCameraMove();
        Quarn.Runtime.GameSession.End();
        Assert.Equal((1, 0), (LuaHelper.IsCameraMove(), LuaHelper.IsCameraMove()));
    }
}
