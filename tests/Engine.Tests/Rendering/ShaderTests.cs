/*
 * Checks the shader text format and the shaders made from it. Faulty text is judged by what is
 * logged: a mistake in the head gives no shader at all, while code that fails to compile gives one
 * that draws in magenta. The remaining tests draw with canvas shaders and with a depth offset and
 * read the pixels.
 */
using System.Linq;
using Xunit;
using static Brimhold.Engine.Tests.Rendering.Scenery;

namespace Brimhold.Engine.Tests.Rendering;

public class ShaderTests
{
    private const string Head = "#shader Test/Broken\n#pass UniversalForward\n", Vertex = "#vertex\nvoid main() { gl_Position = toClip(toWorld(Position)); }\n";

    [Fact]
    public void AShaderThatDoesNotCompileIsNamedOnceAndSeen()
    {
        using var stage = new Stage(8, 8);
        FlatCamera(8);
        using var log = new LogLines();
        Show(Mesh.Quad, new Material(Shader.FromText(Head + Vertex + "#fragment\nout vec4 result;\nvoid main() { result = colour; }")), size: 8);
        // Three frames are drawn, but the failure may be logged only once.
        stage.Frame(3);
        Assert.Equal(Magenta, stage.Picture()[4, 4]);
        var line = Assert.Single(log.Lines);
        Assert.Contains("Test/Broken", line);
        Assert.Contains("colour", line);
        // The compiler's message names the line of the text.
        Assert.Contains("7", line);
    }

    /// <summary>
    /// Each text must give null and exactly one line in the log. Some hold more than one mistake,
    /// such as the #cull case that also lacks its stages, so reading has to stop at the first.
    /// </summary>
    [Theory]
    [InlineData("#shader A\n", "no #pass")]
    [InlineData("#pass P\n" + Vertex + "#fragment\nvoid main() { }", "begin with #shader")]
    [InlineData(Head + Vertex, "needs #vertex and #fragment")]
    [InlineData("#shader A\nfloat x;\n", "line 2")]
    [InlineData("#shader A\n#property _X number 1\n", "no kind of property")]
    [InlineData("#shader A\n#property _X float one\n", "\"one\" is no number")]
    [InlineData("#shader A\n#cull off\n", "below a #pass")]
    [InlineData(Head + "#cull sideways\n", "\"sideways\" is no number")]
    [InlineData(Head + "#stencil ref\n", "ends too early")]
    public void MistakesInTheHeadAreTold(string text, string message)
    {
        using var log = new LogLines();
        Assert.Null(Shader.FromText(text));
        Assert.Contains(message, Assert.Single(log.Lines));
    }

    [Fact]
    public void TheShadersOfCanvasesColourClipAndMark()
    {
        using var stage = new Stage(40, 20);
        FlatCamera(20);
        var texture = new Texture2D(1, 1);
        texture.SetPixels32([new Color32(200, 100, 0, 255)]);
        texture.Apply();
        Material Use(string shader, Color color)
        {
            var material = Plain(color, shader);
            material.SetTexture("_MainTex", texture);
            return material;
        }
        Show(Mesh.Quad, Use("UI/Default", Color.White), new Vector3(-15, 5, 0), 10);
        Show(Mesh.Quad, Use("UI/Image Gray", Color.White), new Vector3(-5, 5, 0), 10);
        Show(Mesh.Quad, Use("UI/Pure Color", Color.Blue), new Vector3(5, 5, 0), 10);
        // The clip rectangle lies in the mesh's own space.
        var clipped = Use("UI/Default", Color.White);
        // The rectangle is given as least x, least y, greatest x and greatest y. It keeps the left
        // half of the square, columns 30 to 34.
        clipped.SetVector("_ClipRect", new Vector4(-0.5f, -0.5f, 0, 0.5f));
        Show(Mesh.Quad, clipped, new Vector3(15, 5, 0), 10);
        // One element marks its place without being seen; the next, larger one shows only there.
        var mark = Use("UI/Default", Color.White);
        foreach (var (name, value) in new[] { ("_Stencil", 1), ("_StencilOp", 2), ("_ColorMask", 0) })
            mark.SetInt(name, value);
        var masked = Use("UI/Pure Color", Color.Green);
        foreach (var (name, value) in new[] { ("_Stencil", 1), ("_StencilComp", 3) })
            masked.SetInt(name, value);
        // The order matters: the mark must be written before the large square tests for it. That
        // square covers the whole picture, yet shows only in columns 0 to 9 of the lower half.
        Show(Mesh.Quad, mark, new Vector3(-15, -5, 0), 10).SortingOrder = 1;
        Show(Mesh.Quad, masked, new Vector3(0, -5, 0), 40).SortingOrder = 2;
        stage.Frame();
        var picture = stage.Picture();
        Assert.Equal(new Color32(200, 100, 0), picture[5, 5]);
        // The gray is a weighted brightness and not the average, which would be 100. Weights of
        // about 0.3 for red and 0.59 for green give 60 + 59 = 119.
        Assert.Equal(new Color32(119, 119, 119), picture[15, 5]);
        Assert.Equal(Blue, picture[25, 5]);
        Assert.Equal((new Color32(200, 100, 0), Black), (picture[32, 5], picture[38, 5]));
        Assert.Equal((Green, Black, Black), (picture[5, 15], picture[15, 15], picture[35, 15]));
    }

    /// <summary>
    /// The sign lies only 0.02 above the ground and is seen from more than 600 units away. A usual
    /// 24-bit depth buffer with a near plane of 0.3 has steps of about 650 * 650 / (0.3 * 2^24) =
    /// 0.08 there, so height alone cannot keep the sign in front. The negative offset draws it
    /// towards the camera, seen both from above and at a slant.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AnOffsetKeepsSignsOnTheGroundInSightFromAfar(bool tilted)
    {
        using var stage = new Stage(80, 80);
        var camera = new GameObject("Camera").AddComponent<Camera>();
        (camera.Near, camera.Far) = (0.3f, 3000);
        camera.Transform.Position = new Vector3(0, tilted ? 300 : 650, tilted ? -600 : 0);
        // The target lies one unit ahead, so the view from straight above is not quite vertical.
        camera.Transform.LookAt(new Vector3(0, 0, 1));
        var sign = new Material(Shader.FromText("""
            #shader Test/Sign
            #queue 2400
            #pass UniversalForward
            #offset -1 -1
            #vertex
            void main() { gl_Position = toClip(toWorld(Position)); }
            #fragment
            out vec4 result;
            void main() { result = vec4(1.0, 0.0, 0.0, 1.0); }
            """));
        Show(Mesh.Plane, Plain(Color.White), size: 1000);
        Show(Mesh.Plane, sign, new Vector3(0, 0.02f, 0), 1000);
        stage.Frame();
        var picture = stage.Picture();
        // Runs through columns 0 to 79 of rows 20 to 79; the top 20 rows are left out.
        Assert.All(Enumerable.Range(0, 60 * 80), i => Assert.Equal(Red, picture[i % 80, 20 + i / 80]));
    }
}
