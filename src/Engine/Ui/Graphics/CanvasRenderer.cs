namespace Brimhold.Engine;

/// <summary>Draws a ready-made mesh at its object's place in the canvas. Graphics don't need it.</summary>
[Needs(typeof(RectTransform))]
public sealed class CanvasRenderer : Component, IClippable
{
    private static readonly MeshBuilder builder = new();

    private CanvasElement? element;

    public Color Color
    {
        get => Element.Tint;
        set
        {
            Element.Tint = value;
            Element.Layer?.QueueBake(Element);
        }
    }

    private CanvasElement Element => element ??= new CanvasElement(this) { Material = Canvas.DefaultMaterial };

    /// <summary>Copies the mesh: call it again after changing it.</summary>
    public void SetMesh(Mesh? mesh)
    {
        builder.Clear();
        if (mesh)
        {
            var colors = mesh.Colors;
            var uvs = mesh.GetUvs(0, out var width);
            for (var i = 0; i < mesh.VertexCount; i++)
            {
                builder.AddVertex(mesh.Positions[i],
                    i < colors.Length ? colors[i] : new Color32(255, 255, 255),
                    (i + 1) * width <= uvs.Length && width > 0 ? new Vector2(uvs[i * width], uvs[i * width + 1]) : default);
            }
            for (var part = 0; part < mesh.SubMeshCount; part++)
            {
                var triangles = mesh.GetTriangles(part);
                for (var i = 0; i + 2 < triangles.Length; i += 3)
                    builder.AddTriangle(triangles[i], triangles[i + 1], triangles[i + 2]);
            }
        }
        Element.SetMesh(builder);
    }

    /// <param name="material">null is the default material.</param>
    /// <param name="texture">null is plain white.</param>
    public void SetMaterial(Material? material, Texture? texture)
    {
        Element.Material = material ? material : Canvas.DefaultMaterial;
        Element.Texture = texture;
        Element.Layer?.LookChanged(Element);
    }

    public void Clear() => SetMesh(null);

    public void SetClipRect(Rect clipRect, bool valid) => Element.SetClip(Box.Of(clipRect), valid);

    public void SetClipSoftness(Vector2 softness) => Element.SetSoftness(softness);

    protected internal override void OnSwitchedOn() => Element.Transform.AddElement(Element);

    protected internal override void OnSwitchedOff() => Element.Transform.RemoveElement(Element);
}
