/*
 * Grows plants on a plane from its splat texture and judges the result by the colour of two
 * pixels. The camera looks straight down, the model is red and the ground itself isn't drawn, so a
 * red pixel means a plant. The forest is generated twice, cleared, and then given a list of places
 * of its own.
 */
using System;
using System.Linq;
using Brimhold.Engine;
using HexTiles;
using Xunit;

namespace Brimhold.Game.Tests.HexMap.Decor;

/// <summary>A camera above ground whose left half wants plants.</summary>
public sealed class ForestTests : IDisposable
{
    private readonly Stage stage = new(60, 60);

    public void Dispose() => stage.Dispose();

    [Fact]
    public void PlantsStandWhereTheGroundSaysSoAndGoTogether()
    {
        var camera = new GameObject("Camera") { Tag = "MainCamera" }.AddComponent<Camera>();
        camera.Transform.SetPositionAndRotation(new Vector3(0, 20, 0), Quaternion.Euler(90, 0, 0));
        var model = new GameObject("InstanceGrass_Plane");
        // At a height of 500 the model is behind the camera, which looks down from 20, so it can't
        // colour the picture itself.
        model.Transform.Position = new Vector3(0, 500, 0);
        model.AddComponent<MeshFilter>().Mesh = Mesh.Quad;
        model.AddComponent<MeshRenderer>().SharedMaterial = new Material("Unlit/Color");
        model.GetComponent<MeshRenderer>()!.SharedMaterial!.SetColor("_Color", new Color(1, 0, 0, 1));
        // Stands in for nothing visible: it hangs below GrassCt to show that Clear destroys what
        // is there.
        var marker = new GameObject("Marker");
        marker.Transform.SetParent(new GameObject("GrassCt").Transform);

        var splat = new Texture2D(2, 1);
        // 128 / 255 is 0.502 and 127 / 255 is 0.498, so the two texels lie just on either side of
        // a half.
        splat.SetPixels32([new Color32(128, 0, 0, 255), new Color32(127, 0, 0, 255)]);
        var ground = new GameObject("Ground");
        ground.AddComponent<MeshFilter>().Mesh = Mesh.Plane;
        var renderer = ground.AddComponent<MeshRenderer>();
        renderer.enabled = false;
        renderer.SharedMaterial = new Material("Unlit/Color");
        renderer.SharedMaterial!.SetTexture("_SplatTex", splat);
        var forest = ground.AddComponent<RandomForest>();
        (forest.Intensity, forest.Interval) = (1, 0.25f);

        // The second round generates over a forest that already stands, and must give the same
        // picture.
        for (var time = 0; time < 2; time++)
        {
            forest.GenerateForest();
            stage.Frame(3);
            Assert.Equal((true, false), (IsRed(22), IsRed(38)));
        }
        forest.Clear(false);
        stage.Frame(3);
        Assert.False(IsRed(22));
        Assert.True(marker == null);
        // More than one draw takes.
        forest.GenerateForest([.. Enumerable.Range(0, 1024).Select(i => new Vector3(i < 1023 ? -3 : 3, 0, 0))]);
        // Of the 1024 places only the last is at x = 3, so column 38 turns red only if that one is
        // drawn as well.
        stage.Frame(2);
        Assert.Equal((true, true), (IsRed(22), IsRed(38)));
    }

    private bool IsRed(int column) => stage.Picture()[column, 30] is { r: > 200, g: < 50 };
}
