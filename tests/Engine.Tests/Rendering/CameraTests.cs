using System.Collections.Generic;
using Brimhold.Engine;
using Xunit;
using static Brimhold.Engine.Tests.Rendering.Scenery;

namespace Brimhold.Engine.Tests.Rendering;

public class CameraTests
{
    [Theory]
    [InlineData(false, 0f, 1f)]
    [InlineData(true, 0f, 1f)]
    [InlineData(false, 0.5f, 0.5f)]
    public void PlacesOnTheScreenAreWhereThingsAppear(bool parallel, float left, float width)
    {
        using var stage = new Stage(80, 60);
        var camera = new GameObject("Camera").AddComponent<Camera>();
        camera.ClearMode = CameraClear.Color;
        camera.Background = Color.Black;
        camera.ViewportRect = new Rect(left, 0, width, 1);
        camera.Orthographic = parallel;
        camera.Transform.Position = new Vector3(3, 4, -9);
        camera.Transform.LookAt(new Vector3(0, 1, 2));
        var place = new Vector3(-0.5f, 1.5f, 2);
        Show(Mesh.Quad, Plain(Color.Red), place, 0.5f).Transform.Rotation = camera.Transform.Rotation;
        stage.Frame();

        var screen = camera.WorldToScreen(place);
        Assert.Equal(Red, stage.Picture()[(int)screen.x, 59 - (int)screen.y]);
        Assert.InRange(screen.z, 11, 13);
        Assert.True((camera.ScreenToWorld(screen) - place).Length < 1e-3f);
        var ray = camera.ScreenPointToRay(screen);
        Assert.InRange(Vector3.Cross(place - ray.Origin, ray.Direction).Length, 0, 1e-3f);
        Assert.InRange(Vector3.Dot(ray.Origin - camera.Transform.Position, camera.Transform.Forward), 0.299f, 0.301f);
        var viewport = camera.WorldToViewport(place);
        Assert.Equal(screen.x, (left + viewport.x * width) * 80, 1e-2f);
        var seen = camera.CullingMatrix.MultiplyPoint(place);
        Assert.Equal(viewport.x, seen.x / 2 + 0.5f, 1e-4f);
    }

    [Fact]
    public void CamerasDrawInOrderIntoTheirPartOrTarget()
    {
        using var stage = new Stage(40, 20);
        var target = new RenderTarget(10, 10);
        Camera Add(float depth, CameraClear clear, Color background)
        {
            var camera = FlatCamera(20);
            (camera.Depth, camera.ClearMode, camera.Background) = (depth, clear, background);
            return camera;
        }
        Show(Mesh.Quad, Plain(Color.White), size: 10);
        // Made in the wrong order on purpose.
        var above = Add(2, CameraClear.Depth, Color.Red);
        above.CullingMask = 0;
        Add(0, CameraClear.Color, Color.Blue).ViewportRect = new Rect(0, 0, 0.5f, 1);
        var aside = Add(1, CameraClear.Color, Color.Green);
        aside.TargetTexture = target;
        stage.Frame();
        var picture = stage.Picture();
        // Half the screen is the first camera's, nobody's other half is black; the last one adds nothing and clears no colours.
        Assert.Equal((Blue, White, Black), (picture[2, 2], picture[10, 10], picture[30, 10]));

        Show(Mesh.Quad, new Material("Unlit/Texture") { RenderQueue = 2001 }, new Vector3(0, 0, -5), 20).SharedMaterial!.SetTexture("_MainTex", target);
        aside.CullingMask = 0;
        // The first camera shows what the second one has drawn a frame ago.
        stage.Frame(2);
        Assert.Equal(Green, stage.Picture()[10, 10]);
        Assert.Null(Camera.Main);
        aside.GameObject.Tag = "MainCamera";
        Assert.Same(aside, Camera.Main);
    }

    private sealed class Painter : Behaviour
    {
        public readonly List<string> Seen = [];

        protected internal override void OnCameraRendered(Camera camera)
        {
            Seen.Add(camera.Name);
            Draw.Now(Mesh.Quad, At(5, 0, 10), Plain(Color.Red));
        }
    }

    [Fact]
    public void WhoWaitsForTheEndOfACameraDrawsOverItsPicture()
    {
        using var stage = new Stage(20, 10);
        FlatCamera(10);
        Show(Mesh.Quad, Plain(Color.White, "UI/Pure Color"), size: 20);
        var painter = new GameObject("Painter").AddComponent<Painter>();
        RenderContext.CameraFinished += (context, camera) => Blot(context, Color.Green);
        RenderContext.CameraFinished += (context, camera) => Blot(context, Color.Blue);
        stage.Frame();
        Assert.Equal(["Camera"], painter.Seen);
        Assert.Equal((Blue, Red), (stage.Picture()[2, 5], stage.Picture()[15, 5]));

        static void Blot(RenderContext context, Color color)
        {
            var list = CommandList.Take("Blot");
            list.DrawMesh(Mesh.Quad, At(-8, 0, 4), Plain(color));
            context.Run(list);
            list.Return();
        }
    }
}
