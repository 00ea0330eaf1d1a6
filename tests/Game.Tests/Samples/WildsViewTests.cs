using System;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.Samples;
using Brimhold.Game.Tests.Startup;
using HexTiles;
using Xunit;

namespace Brimhold.Game.Tests.Samples;

/// <summary>The hex map as the player's camera sees it.</summary>
public sealed class WildsViewTests(PackedSample sample) : IClassFixture<PackedSample>
{
    [Fact]
    public void TheLandIsFullToTheWindowsCornersAlsoDuringADrag()
    {
        using var stage = new StartStage(sample);
        stage.Enter();
        stage.Visit("The land");
        var (map, view) = (GameObject.FindFirst<HexTileMap>()!, GameObject.FindFirst<ValleyCamera>()!);
        map.MainCamera!.Aspect = 16 / 9f;
        var home = view.Target;
        view.StandAt(home, 130);
        stage.WaitFor(() => IsFull(atLeast: 1), "the land around the city");
        for (var frame = 1; frame <= 300; frame++)
        {
            view.StandAt(home + new Vector3(1.9f, 0, 1.4f) * frame, 130);
            stage.Frame();
            Assert.True(frame % 20 > 0 || IsFull(atLeast: 0.9f), $"The land is bare after {frame} frames");
        }
        view.StandAt(view.Target, 1000);
        stage.WaitFor(() => IsFull(atLeast: 1), "the farthest fields");

        // Of what the map's files have on the cells in view, the part that is there.
        bool IsFull(float atLeast)
        {
            stage.Frame();
            var due = map.QuantizeVector3ToHexCoords(view.Target).CoordinateRange(60)
                .Where(cell => map.HexMapData!.GetHexGridData(cell)?.protoList?.Exists(id => id != GridShowUnit.Empty_ResProtoId) == true)
                .Select(map.HexPositionToWorldPosition)
                .Where(place => map.MainCamera.WorldToViewport(place) is { x: > 0 and < 1, y: > 0 and < 1 })
                .Select(Rounded).ToArray();
            var shown = map.GetComponentsInChildren<Transform>().Select(thing => Rounded(thing.Position)).ToHashSet();
            Assert.True(due.Length > 100);
            return due.Count(shown.Contains) >= due.Length * atLeast;
        }

        static (int X, int Z) Rounded(Vector3 place) => ((int)MathF.Round(place.x), (int)MathF.Round(place.z));
    }
}
