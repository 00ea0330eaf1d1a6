namespace Brimhold.Engine.Tests.Rendering;

/// <summary>Small scenes: a camera that looks along z and sees one unit per pixel, and things in plain colours before it.</summary>
internal static class Scenery
{
    public static readonly Color32 Black = new(0, 0, 0), Red = new(255, 0, 0), Green = new(0, 255, 0), Blue = new(0, 0, 255),
        White = new(255, 255, 255), Magenta = new(255, 0, 255);

    /// <summary>The world's origin lies in the middle of the picture.</summary>
    public static Camera FlatCamera(int height)
    {
        var camera = new GameObject("Camera").AddComponent<Camera>();
        camera.Transform.Position = new Vector3(0, 0, -100);
        camera.Orthographic = true;
        camera.OrthographicSize = height / 2f;
        camera.ClearMode = CameraClear.Color;
        camera.Background = Color.Black;
        return camera;
    }

    public static Material Plain(Color color, string shader = "Unlit/Color")
    {
        var material = new Material(shader);
        material.SetColor("_Color", color);
        return material;
    }

    public static MeshRenderer Show(Mesh mesh, Material material, Vector3 place = default, float size = 1)
    {
        var shown = new GameObject(mesh.Name);
        shown.Transform.Position = place;
        shown.Transform.LocalScale = new Vector3(size, size, size);
        shown.AddComponent<MeshFilter>().Mesh = mesh;
        var renderer = shown.AddComponent<MeshRenderer>();
        renderer.SharedMaterial = material;
        return renderer;
    }

    public static Matrix4x4 At(float x, float y, float size) =>
        Matrix4x4.TRS(new Vector3(x, y, 0), Quaternion.Identity, new Vector3(size, size, size));

    /// <summary>Shows the size of what it is drawn into: red and green are width and height.</summary>
    public static Material ShownSize() => new(Shader.FromText("""
        #shader Test/Size
        #pass UniversalForward
        #vertex
        void main() { gl_Position = toClip(toWorld(Position)); }
        #fragment
        out vec4 result;
        void main() { result = vec4(TargetSize.xy / 255.0, 0.0, 1.0); }
        """));
}
