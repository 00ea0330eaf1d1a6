/*
 * Draws a small landscape with a directional look from above: a ground, five upright quads and one
 * light, all with the Lit/Colour shader. It then compares a pixel in the top left corner with one
 * near the bottom, on the ground, which must differ.
 */
using Xunit;

namespace Brimhold.Engine.Tests;

public class SceneDrawingTests
{
    [Fact]
    public void A_landscape_is_lit_by_the_sun()
    {
        using var stage = new Stage(480, 320);
        var camera = new GameObject("Camera").AddComponent<Camera>();
        camera.Transform.Position = new Vector3(0, 6, -10);
        camera.Transform.LookAt(new Vector3(0, 1, 0));
        var sun = new GameObject("Sun").AddComponent<Light>();
        sun.Transform.EulerAngles = new Vector3(45, 30, 0);
        var ground = Show(Mesh.Plane, new Color(0.4f, 0.7f, 0.3f));
        ground.Transform.LocalScale = new Vector3(3, 1, 3);
        for (var i = 0; i < 5; i++)
        {
            var quad = Show(Mesh.Quad, new Color(0.9f, 0.3f + i * 0.1f, 0.2f));
            // The quads are two units high, so a centre at y = 1 stands them on the ground.
            quad.Transform.Position = new Vector3(i * 2 - 4, 1, i * 0.5f);
            quad.Transform.LocalScale = new Vector3(1, 2, 1);
        }
        stage.Frame(2);
        var picture = stage.Picture();
        Assert.NotEqual(picture[0, 0], picture[240, 300]);
    }

    /// <summary>
    /// Each object gets a new material, so setting its colour leaves the others alone.
    /// </summary>
    private static MeshRenderer Show(Mesh mesh, Color color)
    {
        var shown = new GameObject(mesh.Name);
        shown.AddComponent<MeshFilter>().Mesh = mesh;
        var renderer = shown.AddComponent<MeshRenderer>();
        renderer.SharedMaterial = new Material("Lit/Colour");
        renderer.SharedMaterial.SetColor("_Color", color);
        return renderer;
    }
}
