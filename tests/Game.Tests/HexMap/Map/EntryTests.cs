using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.HexMap;
using Brimhold.Game.ScriptApi;
using Brimhold.Game.WorldMap;
using Brimhold.Toolkit.Script;
using Brimhold.Toolkit.Settings;
using HexTiles;
using Quarn.Runtime;
using Xunit;
using Assert = Xunit.Assert;

namespace Brimhold.Game.Tests.HexMap.Map;

/// <summary>Maps as scripts enter and leave them.</summary>
public sealed class EntryTests : IDisposable
{
    private readonly List<string> told = [];
    private MapStage stage = null!;

    public void Dispose() => stage.Dispose();

    private static WorldMapManager Maps => WorldMapManager.Instance;

    /// <summary>A stage without a map.</summary>
    private void Start(string profile = "")
    {
        stage = new MapStage(profile);
        stage.Map.Destroy();
    }

    private void Enter(string id, bool asksForPlace = true) =>
        Maps.OnEnter(id, asksForPlace ? () => told.Add("place") : null, there => told.Add(there ? "there" : "missing"), 63);

    private void Expect(params string[] calls)
    {
        stage.Files.Until(() => told.Count >= calls.Length, string.Join(", ", calls));
        stage.Frame(10);
        Assert.Equal(calls, told);
        told.Clear();
    }

    private void ExpectNothingLeft()
    {
        stage.Frame();
        Assert.Empty(stage.Things.Lent);
        Assert.DoesNotContain(GameObject.FindAll<Transform>(true), t => t.Name.Contains("Layer") || t.Name.Contains("Hex tile map") || t.Name.Contains("Chunk"));
        Assert.Equal((false, false), (MapLoadingManager.HasInstance(), ResLoadManager.HasInstance()));
        Assert.Equal(0, stage.Files.Find("scene/land/config.bundle")?.RefCount ?? 0);
    }

    [Fact]
    public void AMapAsksForItsPlaceShowsItselfAndLeavesNothingEachTime()
    {
        Start();
        using var log = new LogLines();
        for (var visit = 0; visit < 2; visit++)
        {
            Enter("land");
            Expect("place");
            Assert.Equal((false, false), (Maps.isMapInit, GameObject.Find("GuildTile")));
            Maps.SetLocation();
            Expect("there");
            Assert.True(Maps.isMapInit);
            Maps.SetTileSelect(OutlineObject.TYPE_SELECT, 20, 20, 0, true);
            // To another place: everything is loaded again, and nobody is told twice.
            Maps.SetLocation();
            stage.Frame(20);
            Assert.Empty(told);
            Assert.Contains("GuildTile", stage.Things.Lent);
            Maps.OnExit();
            ExpectNothingLeft();
            Assert.Equal((false, default), (Maps.isMapInit, Maps.HexPositionToWorldPosition(3, 3)));
        }
        Enter("land", asksForPlace: false);
        Enter("land", asksForPlace: false);
        Expect("there");
        Assert.Single(GameObject.FindAll<HexTileMap>());
        Assert.Empty(log.Errors);
    }

    [Fact]
    public void TheNextMapMayBeEnteredAsSoonAsTheLastHasLoaded()
    {
        Start();
        using var lua = new LuaHost();
        var entered = false;
        lua.Set<Action<double>>("hear", progress =>
        {
            if (progress < 1 || entered)
                return;
            entered = true;
            Enter("land", asksForPlace: false);
        });
        LuaEventMgr.Instance.RegisterFunc((int)LuaEventDefine.LoadingProcess, (LuaFunction)lua.Run("return function(progress) hear(progress) end", "test")[0]!);
        Maps.OnEnter("land", null, _ => told.Add("old"), 63);
        Expect("there");
        Assert.True(Maps.isMapInit);
        LuaEventMgr.Instance.RemoveAllListeners();
        Maps.OnExit();
        ExpectNothingLeft();
    }

    [Fact]
    public void AMapMayBeLeftAtAnyTimeWhileItLoads()
    {
        Start();
        using var log = new LogLines();
        for (var frames = 0; frames < 20; frames++)
        {
            Enter("land", asksForPlace: false);
            stage.Frame(frames);
            Maps.OnExit();
            ExpectNothingLeft();
        }
        told.Clear();
        // From within its own calls, too.
        Maps.OnEnter("land", () => Maps.OnExit(), _ => told.Add("never"), 63);
        stage.Frame(20);
        Maps.OnEnter("land", null, _ => Maps.OnExit(), 63);
        stage.Files.Until(() => !GameObject.Find("Hex tile map"));
        ExpectNothingLeft();
        Assert.Empty(told);
        Assert.Empty(log.Errors);
    }

    [Theory]
    [InlineData("nowhere", "")]
    [InlineData("land", """, "chunkSize": 0""")]
    [InlineData("land", """, "chunkSize": 50000""")]
    [InlineData("land", """, "tileDiameter": 0""")]
    [InlineData("land", """, "TerrainSize": -5""")]
    public void AMapThatIsNoneEndsItsLoadingAndSaysSo(string id, string profile)
    {
        Start(profile);
        (HexTileMap.ChunkSize, CommonDefine.MapConfig.TerrainSize) = (10, 500);
        Enter(id);
        Expect("place");
        Maps.SetLocation();
        Expect("missing");
        Assert.Equal((false, 10, 500f), (Maps.isMapInit, HexTileMap.ChunkSize, CommonDefine.MapConfig.TerrainSize));
        Assert.Equal((0, 999, -1), (Maps.GetLandFormType(1, 1), Maps.GetFieldProvince(1, 1), Maps.GetLandFormInView(3, 1)));
        Maps.SetTileSelect(1, 1, 1, 0, true);
        Maps.SetTileStatus(1, 1, 0, 2, true);
        stage.Frame(5);
        Maps.OnExit();
        ExpectNothingLeft();
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TheSceneOrTheGameMayEndBeforeAnybodyLeavesTheMap(bool game)
    {
        Start();
        using var log = new LogLines();
        Enter("land", asksForPlace: false);
        Expect("there");
        if (game)
            SingletonManager.Instance.DestorySingletons();
        else
            EngineObject.DestroyNow(GameObject.Find("Hex tile map"));
        ExpectNothingLeft();
        Maps.OnExit();
        ExpectNothingLeft();
        Assert.Empty(log.Errors);
    }

    [Fact]
    public void ShapesLightUpTheirOwnCellsAndMarkTheMiddleToo()
    {
        Start();
        Enter("land", asksForPlace: false);
        Expect("there");
        (int Q, int R)[] cells = [(20, 20), (21, 20), (20, 21)];
        int Lit(ushort type) => cells.Select((cell, i) => Maps.IsTileSelect(type, cell.Q, cell.R) ? 1 << i : 0).Sum();
        int Marked() => cells.Select((cell, i) => HexTileMap.Instance!.GetTileStatus(HexCoords.CreateFromQR(cell.Q, cell.R), 2) ? 1 << i : 0).Sum();
        Maps.SetCityShapeCfg(5, 1, 0);
        Maps.SetCityShapeCfg(5, 0, 1);
        Maps.SetTileSelect(1, 20, 20, 5, true);
        Maps.SetTileStatus(20, 20, 5, 2, true);
        Assert.Equal((0b110, 0b111), (Lit(1), Marked()));
        Maps.SetTileSelect(1, 20, 20, 77, true);
        Maps.SetMultiTileSelect(1, [null, new() { ["q"] = 1 }], true);
        Assert.Equal(0b110, Lit(1));
        Maps.SetMultiTileSelect(2, [new() { ["q"] = 20, ["r"] = 20 }], false);
        Maps.ClearTileSelect(1, 21, 20, false);
        Assert.Equal((0b100, 0b001), (Lit(1), Lit(2)));
        Maps.ClearTileSelect(1, 0, 0, true);
        Assert.Equal((0, 2), (Lit(1), Maps.Distance(0, 0, 2, -1)));
    }

    [Fact]
    public void ScriptsFindTheirWayOnTheMapAlsoWhenTheWorldMoves()
    {
        Start();
        LuaHelper.SetLODSceneMode(false);
        var root = new GameObject("CameraRoot");
        GameObject.Find("GameApp")!.GetComponent<GameConfig>()!.mainCameraRoot = root;
        Enter("land", asksForPlace: false);
        Expect("there");
        foreach (var moved in new[] { Vector3.Zero, new Vector3(-30, 0, 12) })
        {
            LuaHelper.WorldMovePos(-moved.x, 0, -moved.z);
            var place = Maps.HexPositionToWorldPosition(10, 20);
            Assert.InRange((place - moved - new Vector3(138.564f, 0, 120)).Length, 0, 0.01f);
            Assert.Equal(new Vector2Int(10, 20), Maps.WorldPositionToHexPosition(place));
            root.Transform.LocalPosition = place;
            Assert.Equal(new Vector2Int(10, 20), LuaHelper.GetCameraLookAt());
        }
        Assert.Equal(LuaHelper.ToBitByAxialPos(10, 20), LuaHelper.GetScenePosIDByQR(10, 20));
        Assert.Equal(0, LuaHelper.GetScenePosIDByQR(-1, 0));
    }

    [Fact]
    public void LightComesBackAsItWasRecordedAndNothingElse()
    {
        Start();
        var usual = (RenderSettings.AmbientMode, RenderSettings.Ambient);
        try
        {
            var uiCamera = new GameObject("UI3DCamera").AddComponent<Camera>();
            uiCamera.FieldOfView = 41;
            RenderSettings.Ambient = Color.Red;
            Maps.ResetGlobal();
            Assert.Equal((Color.Red, 41), (RenderSettings.Ambient, uiCamera.FieldOfView));
            Maps.GlobalRecord();
            RenderSettings.Ambient = Color.Black;
            Maps.GlobalRecord();
            // The camera and the sun have only now come.
            GameObject.Find("GameApp")!.GetComponent<GameConfig>()!.ui3DCamera = uiCamera;
            RenderSettings.Sun = new GameObject("Directional Light").AddComponent<Light>();
            Maps.ResetGlobal();
            Assert.Equal((Color.Red, 41, true), (RenderSettings.Ambient, uiCamera.FieldOfView, RenderSettings.Sun.enabled));
            Maps.ActiveLight(false);
            Assert.False(Maps.GetLight()!.GameObject.ActiveSelf);
            Maps.ActiveLight(true);
            Assert.True(Maps.GetLight()!.GameObject.ActiveSelf);
        }
        finally
        {
            (RenderSettings.AmbientMode, RenderSettings.Ambient) = usual;
            RenderSettings.Sun = null;
        }
    }
}
