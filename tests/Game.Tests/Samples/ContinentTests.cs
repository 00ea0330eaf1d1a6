using System;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.City;
using Brimhold.Game.Gestures;
using Brimhold.Game.Startup;
using Brimhold.Game.Tests.Startup;
using Brimhold.Game.WorldMap;
using Brimhold.Toolkit.Ui;
using Xunit;

namespace Brimhold.Game.Tests.Samples;

/// <summary>What a player does on the sample's continent, and in the misty land.</summary>
public sealed class ContinentTests(PackedSample sample) : IClassFixture<PackedSample>
{
    private const int Square = 50;

    [Fact]
    public void BandsCanBeDrivenAwayAndWhatWasExploredStaysOpen()
    {
        using var stage = new StartStage(sample);
        using var log = new LogLines();
        stage.Enter();
        Visit();

        var bands = LODMapBusinessMgr.GetInstance();
        stage.WaitFor(() => bands.GetNodeList()!.Keys.Count(id => bands.GetGroupID(id) != 0) > 1, "two bands of bandits");
        var band = bands.GetNodeList()!.Values.First(b => bands.GetGroupID(b.ID) != 0);
        Assert.Equal("Bandits", Touch(Map.CellPointToWorldPoint(band.CellX, band.CellY)));
        Assert.Equal(0, bands.GetGroupID(band.ID));

        // Among bandits who can't be seen from so far away.
        var city = Map.ScreenPointToMapPoint(Screen.Width / 2f, Screen.Height / 2f);
        Press(2);
        stage.Frame(5);
        Assert.Equal("Brimhold", Touch(city));
        Assert.True(StartStage.Find("Pin"));

        // The third button leads to the nearest land that can be explored, also from there.
        Press(3);
        stage.Frame(30);
        var hidden = Map.ScreenPointToMapPoint(Screen.Width / 2f, Screen.Height / 2f);
        Assert.Equal(1, FogAt(hidden));
        Touch(hidden);
        stage.WaitFor(() => Told.StartsWith("The land of ", StringComparison.Ordinal), "the realm's word");
        stage.WaitFor(() => FogAt(hidden) == 0, "the fog to lift");

        // Whoever has only keys can't touch the clouds: the button parts them when it is pressed again.
        StartStage.Find("Controls")!.Transform.GetChild(4).GetComponent<Button>()!.Select();
        stage.Press(KeyCode.Up);
        stage.Press(KeyCode.Return);
        stage.Frame(30);
        var next = Map.ScreenPointToMapPoint(Screen.Width / 2f, Screen.Height / 2f);
        Assert.Equal(1, FogAt(next));
        stage.Press(KeyCode.Return);
        stage.WaitFor(() => FogAt(next) == 0, "the next fog to lift");

        StartStage.Click("Back");
        stage.WaitForCity();
        Visit();
        Assert.Equal(0, FogAt(hidden));
        Assert.Empty(log.Errors);

        void Visit()
        {
            stage.Visit("The continent");
        }

        static void Press(int button) => StartStage.Find("Controls")!.Transform.GetChild(button).GetComponent<Button>()!.Clicked.Raise();
    }

    private static LODMapMgr Map => SceneMgr.GetInstance().GetLODMapMgr()!;

    [Fact]
    public void WhatWasPartedInTheMistyLandIsOpenWhenThePlayerHasLeftTheGameThere()
    {
        var beside = new Vector3(3645, 0, 3555);
        using var stage = new StartStage(sample);
        using var log = new LogLines();
        stage.Enter();
        stage.Visit("The misty land");
        Assert.True(IsHidden());
        InputDispatcher.Instance.SceneGesture.onDownAction!(new InputClickData { pos = beside });
        Assert.False(IsHidden());
        stage.Frame(2);
        GameHelper._ReturnLoginScene();
        stage.Enter();
        stage.Visit("The misty land");
        Assert.False(IsHidden());
        Assert.Empty(log.Errors);

        bool IsHidden()
        {
            var tile = WarFogMgr.Instance.Pos2Tile(beside.x, beside.z);
            return WarFogMgr.Instance.WarFog!.HasFogAt(tile.x, tile.y);
        }
    }

    private static float FogAt(Vector3 place) => ExploreFogGridRender.Instance.Mask!.GetPixel((int)(place.x / Square), (int)(place.z / Square)).r;

    private static string Told => StartStage.Find("Notice/Title")!.GetComponent<Text>()!.text;

    /// <returns>what the sign says then</returns>
    private static string Touch(Vector3 place)
    {
        SceneMgr.GetInstance().LODCameraBridge!.onUpAction!(new InputClickData { pos = place });
        return Told;
    }
}
