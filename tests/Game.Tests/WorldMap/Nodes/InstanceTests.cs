using Brimhold.Engine;
using Brimhold.Game.WorldMap;
using Xunit;

namespace Brimhold.Game.Tests.WorldMap;

public sealed class InstanceTests
{
    [Fact]
    public void EachOfThousandsOfCopiesHasItsPlaceAndItsValues()
    {
        const int columns = 50, rows = 50;
        using var stage = new Stage(100, 100);
        var camera = new GameObject("Camera").AddComponent<Camera>();
        (camera.Orthographic, camera.OrthographicSize, camera.Aspect) = (true, rows / 2f, 1);
        (camera.ClearMode, camera.Background) = (CameraClear.Color, Color.Black);
        camera.Transform.Position = new Vector3(columns / 2f, rows / 2f, -10);
        var look = new GpuInstanceMesh
        {
            mesh = Mesh.Quad,
            mat = new Material(Shader.FromText("""
                #shader Test/Copies
                #property Red float 0 instanced
                #property Green float 0 instanced
                #pass UniversalForward
                #cull off
                #vertex
                out vec2 shade;
                void main() { shade = vec2(Red, Green); gl_Position = toClip(toWorld(Position)); }
                #fragment
                in vec2 shade;
                out vec4 result;
                void main() { result = vec4(shade, 1.0, 1.0); }
                """)),
        };
        int red = Shader.PropertyId("Red"), green = Shader.PropertyId("Green");
        var manager = new GPUInstanceMgr();
        var set = manager.CreateInstance();
        var copies = new GpuInstanceNode[columns * rows];
        for (var i = 0; i < copies.Length; i++)
        {
            var copy = copies[i] = new GpuInstanceNode { GpuInstanceMesh = look };
            (copy.GpuInstanceTransform.Position, copy.GpuInstanceTransform.Scale) = (new(i % columns + 0.5f, i / columns + 0.5f, 0), Vector3.One);
            if (i % 2 == 0)
                set.SetNodeFloatParam(copy, red, 1);
            set.AddNode(copy);
        }
        // What holds for all holds for those without a value of their own.
        set.SetFloatParam(copies[0], green, 1);
        set.SetNodeFloatParam(copies[2400], green, 0);
        set.RemoveNode(copies[1030]);
        manager.SetInstanceAction(set, true);
        manager.Update(0);
        stage.Frame();
        var picture = stage.Picture();
        foreach (var (copy, expected) in ((int, Color32)[])[
            (0, new(255, 255, 255, 255)), (1, new(0, 255, 255, 255)), (1022, new(255, 255, 255, 255)), (1023, new(0, 255, 255, 255)),
            (1030, new(0, 0, 0, 255)), (2047, new(0, 255, 255, 255)), (2400, new(255, 0, 255, 255)), (2499, new(0, 255, 255, 255))])
            Assert.Equal(expected, picture[copy % columns * 2 + 1, 99 - (copy / columns * 2 + 1)]);

        manager.Clear();
        manager.Update(0);
        stage.Frame();
        Assert.Equal(new Color32(0, 0, 0, 255), stage.Picture()[1, 98]);
    }
}
