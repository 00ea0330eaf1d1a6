/*
 * Checks the clouds over the world map at two levels. The first test looks only at which mesh a
 * cloud's group holds when the sky changes between its flat and its full mode. The second renders
 * a real sky into a picture of 100 by 100 pixels and counts white pixels on black, so it judges
 * what is seen and not how clouds are kept. It moves one camera step by step, so each check builds
 * on the position left by the one before.
 */
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.WorldMap;
using Xunit;

namespace Brimhold.Game.Tests.WorldMap;

public sealed class CloudTests
{
    [Fact]
    public void CloudsThatLookAlikeFromAboveDoNotStaySo()
    {
        using var stage = new Stage();
        var material = new Material("Lit/Colour");
        Mesh above = new(), round = new(), flat = new();
        var sky = new CloudInstance();
        sky.Set2DMode(true);
        // Both clouds share the mesh and material for the view from above but differ in their full
        // mesh. In flat mode nothing tells them apart, and leaving it must still give each its own
        // mesh back.
        CloudTransfrom[] clouds =
        [
            .. new[] { round, flat }.Select(mesh => new CloudTransfrom { CloudInfo = new() { mesh = mesh, mat = material, mesh_2D = above, mat_2D = material } }),
        ];
        foreach (var cloud in clouds)
            sky.AddCloud(cloud);
        Assert.All(clouds, cloud => Assert.Same(above, cloud.group!.mesh));
        sky.Set2DMode(false);
        Assert.Equal([round, flat], clouds.Select(cloud => cloud.group!.mesh));
    }

    [Fact]
    public void TheSkyInViewStaysFilledWhereverTheCameraGoes()
    {
        using var stage = new Stage(100, 100);
        var camera = new GameObject("Camera").AddComponent<Camera>();
        (camera.ClearMode, camera.Background, camera.Far, camera.FieldOfView) = (CameraClear.Color, Color.Black, 5000, 60);
        // Looks straight down from a height of 1000. With a field of view of 60 degrees the
        // picture covers about 1155 units at height 0.
        camera.Transform.SetPositionAndRotation(new Vector3(3000, 1000, 3000), Quaternion.Euler(90, 0, 0));
        var cloud = new GameObject("Cloud");
        cloud.AddComponent<MeshFilter>().Mesh = Mesh.Quad;
        // Paints plain white whatever the light, from both sides of the quad, so on the black
        // background a bright pixel can only be a cloud.
        cloud.AddComponent<MeshRenderer>().SharedMaterial = new Material(Shader.FromText("""
            #shader Test/Cloud
            #pass UniversalForward
            #cull off
            #vertex
            void main() { gl_Position = toClip(toWorld(Position)); }
            #fragment
            out vec4 result;
            void main() { result = vec4(1.0); }
            """));
        // The object serves only as a pattern, and left active it would be seen itself.
        cloud.SetActive(false);
        var sky = new GameObject("Sky").AddComponent<CloudMgr>();
        (sky.SceneCamera, sky.Distance, sky.CloudAverage) = (camera, 0, 400);
        (sky.RefreshFactor, sky.CameraMoveMin, sky.WidthExpand, sky.HeightExpand) = (100, 100, 100, 100);
        // Least and greatest values are equal, so size and rotation don't vary. The turn by 90
        // degrees lays the quad flat, facing the camera.
        sky.CloudInfoList.Add(new CloudInfo { CloudObj = cloud, ScaleMin = new(30, 30, 1), ScaleMax = new(30, 30, 1), RotationMin = new(90, 0, 0), RotationMax = new(90, 0, 0) });
        stage.Frame(4);
        var usual = Lit();
        // A quarter has 2500 pixels, so the range rules out both an empty sky and a closed one.
        Assert.All(usual, quarter => Assert.InRange(quarter, 300, 1700));

        // The moves add up. They cover a far jump, small steps and a long way back, and the last
        // raises the camera to 2500, from where it sees two and a half times as far across.
        foreach (var way in (Vector3[])[new(20000, 0, 0), new(-400, 0, 300), new(500, 0, 500), new(-200, 0, -9000), new(0, 1500, 0)])
        {
            camera.Transform.Position += way;
            stage.Frame(3);
            Assert.All(Lit(), quarter => Assert.InRange(quarter, 100, 2000));
        }

        // The map goes on at its other side: the same clouds are seen.
        var before = Seen();
        camera.Transform.Position += new Vector3(-7000, 0, 900);
        // The clouds are shifted by the same x and z as the camera, so the picture must stay the
        // same but for at most 100 of 10000 pixels.
        sky.LocateCloud(new Vector2(-7000, 900));
        stage.Frame(3);
        Assert.InRange(Seen().Zip(before).Count(pixel => pixel.First != pixel.Second), 0, 100);

        // Asking for more clouds than there are removes them all and doesn't fail.
        sky.RemoveCloud(int.MaxValue);
        stage.Frame(2);
        Assert.Equal([0, 0, 0, 0], Lit());
        sky.AddCloud(300);
        stage.Frame(2);
        Assert.All(Lit(), quarter => Assert.NotEqual(0, quarter));

        bool[] Seen()
        {
            var picture = stage.Picture();
            return [.. Enumerable.Range(0, 10000).Select(i => picture[i % 100, i / 100].r > 128)];
        }

        // In each quarter of the picture.
        int[] Lit()
        {
            var lit = new int[4];
            // Column half plus twice the row half gives the quarter: pixel 7560 is in column 60
            // and row 75, so 1 + 1 * 2 = 3.
            foreach (var (i, isLit) in Seen().Index())
                lit[i % 100 / 50 + i / 5000 * 2] += isLit ? 1 : 0;
            return lit;
        }
    }
}
