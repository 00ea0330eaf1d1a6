/*
 * Tests the geometry of cameras, the order in which they draw and the calls made when one is
 * finished. Coloured quads on a Stage are drawn and single pixels compared with the colours
 * expected there; the lens test draws nothing and reads the projection matrix instead. Base
 * cameras draw by rising Depth, while an overlay is drawn with the base camera whose Stack holds
 * it. Rows of stage.Picture count from the top, but screen positions and ReadPixels count from the
 * bottom.
 */
using System.Collections.Generic;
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
        // Turned like the camera, so that the quad faces it and its middle covers the pixel asked
        // for.
        Show(Mesh.Quad, Plain(Color.Red), place, 0.5f).Transform.Rotation = camera.Transform.Rotation;
        stage.Frame();

        var screen = camera.WorldToScreen(place);
        // Screen y grows upwards and picture rows grow downwards, so y = 0 is row 59 of 60.
        Assert.Equal(Red, stage.Picture()[(int)screen.x, 59 - (int)screen.y]);
        // Screen z is the depth along the view, and this place lies 11.79 in front of the camera.
        Assert.InRange(screen.z, 11, 13);
        Assert.True((camera.ScreenToWorld(screen) - place).Length < 1e-3f);
        var ray = camera.ScreenPointToRay(screen);
        // With a direction of length 1, the length of this cross product is the distance of the
        // place from the ray.
        Assert.InRange(Vector3.Cross(place - ray.Origin, ray.Direction).Length, 0, 1e-3f);
        // The ray starts 0.3 in front of the camera, on the near plane, and not at the camera
        // itself.
        Assert.InRange(Vector3.Dot(ray.Origin - camera.Transform.Position, camera.Transform.Forward), 0.299f, 0.301f);
        var viewport = camera.WorldToViewport(place);
        // Viewport places run from 0 to 1 within the camera's own part. With left and width at
        // 0.5, the middle of that part is (0.5 + 0.5 x 0.5) x 80 = 60.
        Assert.Equal(screen.x, (left + viewport.x * width) * 80, 1e-2f);
        var seen = camera.CullingMatrix.MultiplyPoint(place);
        // The culling matrix gives -1 to 1 across the view, so half of that plus 0.5 is the
        // viewport's x.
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
        // With no layer to see, all that this last camera could do to the picture is clear it.
        above.CullingMask = 0;
        Add(0, CameraClear.Color, Color.Blue).ViewportRect = new Rect(0, 0, 0.5f, 1);
        var aside = Add(1, CameraClear.Color, Color.Green);
        aside.TargetTexture = target;
        stage.Frame();
        var picture = stage.Picture();
        // Half the screen is the first camera's, nobody's other half is black; the last one adds nothing and clears no colours.
        Assert.Equal((Blue, White, Black), (picture[2, 2], picture[10, 10], picture[30, 10]));

        // At z = -5 and 20 wide, this quad hides the white one and fills the first camera's whole
        // part.
        Show(Mesh.Quad, new Material("Unlit/Texture") { RenderQueue = 2001 }, new Vector3(0, 0, -5), 20).SharedMaterial!.SetTexture("_MainTex", target);
        // Otherwise this camera would draw the very quad that shows its own target. Now the target
        // becomes plain green.
        aside.CullingMask = 0;
        // The first camera shows what the second one has drawn a frame ago.
        stage.Frame(2);
        // The earlier frame left a white square in the middle of the target. Of the two new frames
        // the first makes it green, and the second shows that on the quad, because the first
        // camera draws before the target is filled.
        Assert.Equal(Green, stage.Picture()[10, 10]);
        Assert.Null(Camera.Main);
        aside.GameObject.Tag = "MainCamera";
        Assert.Same(aside, Camera.Main);
    }

    [Fact]
    public void OverlaysDrawWithTheirBaseInItsOrder()
    {
        using var stage = new Stage(30, 10);
        Camera Add(CameraRole role, int layer)
        {
            var camera = FlatCamera(10);
            (camera.Role, camera.CullingMask) = (role, 1 << layer);
            return camera;
        }
        Camera near = Add(CameraRole.Overlay, 1), far = Add(CameraRole.Overlay, 2), alone = Add(CameraRole.Overlay, 3), ground = Add(CameraRole.Base, 0);
        // The order in the stack counts, not the order in which the overlays were made: far is
        // drawn first and near over it. The camera called alone is in no stack.
        ground.Stack.AddRange([far, near]);
        for (var layer = 0; layer < 4; layer++)
        {
            // Depth doesn't count between the cameras: each one starts anew, but leaves the picture.
            var color = new[] { Color.White, Color.Red, Color.Green, Color.Blue }[layer];
            Show(Mesh.Quad, Plain(color), new Vector3(layer * 5 - 10, 0, layer), 10).GameObject.Layer = layer;
        }
        stage.Frame();
        var picture = stage.Picture();
        // Red covers columns 5 to 14, green 10 to 19 and blue 15 to 24. Column 18 is green and
        // column 22 black because an overlay without a base draws nothing.
        Assert.Equal((White, Red, Green, Black), (picture[2, 5], picture[12, 5], picture[18, 5], picture[22, 5]));
        // A disabled overlay is passed over though it stays in the stack, so the green below it
        // appears.
        near.enabled = false;
        stage.Frame();
        Assert.Equal(Green, stage.Picture()[12, 5]);
    }

    /// <summary>The base camera's target has another shape than the window.</summary>
    [Fact]
    public void AnOverlayDrawsWithTheMeasureOfTheTargetBelowIt()
    {
        using var stage = new Stage(60, 20);
        Camera ground = FlatCamera(20), above = FlatCamera(20);
        (above.Role, above.CullingMask, ground.CullingMask) = (CameraRole.Overlay, 1 << 1, 1);
        ground.Stack.Add(above);
        var target = ground.TargetTexture = new RenderTarget(20, 20);
        Show(Mesh.Quad, Plain(Color.Red), new Vector3(5, 5, 0), 10).GameObject.Layer = 1;
        stage.Frame();
        var pixels = target.ReadPixels();
        // The quad covers columns and rows 10 to 19, the upper right quarter, with rows counted
        // from the bottom.
        Assert.Equal((Black, Red, Black), (pixels[15 * 20 + 5], pixels[15 * 20 + 15], pixels[5 * 20 + 15]));
        // Measured by the 20 x 20 target, (5, 5) from the middle at (10, 10) is pixel (15, 15),
        // and the aspect is 1.
        Assert.Equal((1f, new Vector2(15, 15)), (above.Aspect, (Vector2)above.WorldToScreen(new Vector3(5, 5, 0))));
        ground.TargetTexture = null;
        // Without a target the window counts at once, 60 / 20 = 3, and no frame is needed for it.
        Assert.Equal(3, above.Aspect);
        above.ViewportRect = new Rect(0.5f, 0, 0.5f, 1);
        Assert.Equal(new Rect(30, 0, 30, 20), above.PixelRect);
    }

    [Theory]
    [InlineData(GateFit.Vertical, 0f, 60f, 2f)]
    [InlineData(GateFit.Horizontal, 0f, 32.2042f, 2f)]
    [InlineData(GateFit.Vertical, 0.5f, 60f, 2f)]
    public void ALensFitsItsFilmIntoThePicture(GateFit fit, float shift, float expectedView, float aspect)
    {
        using var stage = new Stage();
        var camera = new GameObject("Camera").AddComponent<Camera>();
        (camera.FieldOfView, camera.Aspect) = (60, aspect);
        (camera.Physical, camera.SensorSize, camera.GateFit, camera.LensShift) = (true, new Vector2(24, 24), fit, new Vector2(shift, 0));
        var projection = camera.ProjectionMatrix;
        // m11 is 1 / tan of half the vertical view. If the 60 degrees are fitted to the width, the
        // height gets 2 x atan(tan 30 / 2) = 32.2 degrees at an aspect of 2.
        Assert.Equal(expectedView, 2 * System.MathF.Atan(1 / projection.m11) * Maths.RadToDeg, 1e-3f);
        // Either fit must keep this ratio at the aspect, or the picture would be stretched.
        Assert.Equal(aspect, projection.m11 / projection.m00, 1e-4f);
        // Half a film to the right: what was at the film's edge is in the middle.
        Assert.Equal(0.5f, camera.WorldToViewport(new Vector3(System.MathF.Tan(30 * Maths.DegToRad) * 2 * shift, 0, 1)).x, 1e-4f);
    }

    private sealed class Painter : Behaviour
    {
        public readonly List<string> Seen = [];

        protected internal override void OnCameraRendered(Camera camera)
        {
            Seen.Add(camera.Name);
            // Covers columns 10 to 19 of the test's picture. It is drawn within the call, so red
            // there means that the camera's picture was complete and could still be drawn on.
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
        // Handlers run in the order in which they were added, so blue covers the green on the same
        // spot.
        RenderContext.CameraFinished += (context, camera) => Blot(context, Color.Blue);
        stage.Frame();
        Assert.Equal(["Camera"], painter.Seen);
        Assert.Equal((Blue, Red), (stage.Picture()[2, 5], stage.Picture()[15, 5]));

        static void Blot(RenderContext context, Color color)
        {
            var list = CommandList.Take("Blot");
            // The quad is 4 wide round x = -8, which is columns 0 to 3 and clear of the painter's
            // half.
            list.DrawMesh(Mesh.Quad, At(-8, 0, 4), Plain(color));
            context.Run(list);
            list.Return();
        }
    }
}
