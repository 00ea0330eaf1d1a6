namespace Brimhold.Engine;

/// <summary>A text that stands in the world and is hidden by what stands before it, such as the level over a building.</summary>
public sealed class WorldText : Renderer
{
    /// <summary>Glyphs are drawn for this many pixels, which is sharp at the distances that such texts are read from.</summary>
    private const int Resolution = 64;

    private static readonly TextGenerator generator = new();
    private static readonly MeshBuilder builder = new();
    private static Material? glyphMaterial, colorMaterial;

    [Stored] private string content = "";
    [Stored] private Font? font;
    [Stored] private FontStyle fontStyle;
    [Stored] private float size = 1;
    [Stored] private TextAnchor anchor = TextAnchor.MiddleCenter;
    [Stored] private Color color = Color.White;
    private Mesh? mesh;
    private int version = -1;

    public string text { get => content; set => Set(ref content, value ?? ""); }

    /// <summary>null is the built-in font.</summary>
    public Font? Font { get => font; set => Set(ref font, value); }

    public FontStyle FontStyle { get => fontStyle; set => Set(ref fontStyle, value); }

    /// <summary>The height of the letters' square in units of the object.</summary>
    public float Size { get => size; set => Set(ref size, value); }

    /// <summary>The point of the text that lies at the object's place.</summary>
    public TextAnchor Anchor { get => anchor; set => Set(ref anchor, value); }

    public Color Color { get => color; set => Set(ref color, value); }

    protected override void OnRelease()
    {
        DestroyNow(mesh);
        base.OnRelease();
    }

    private protected override Bounds ComputeBounds() => Current().Bounds.Transformed(Transform.LocalToWorld);

    internal override void Collect(Camera camera, DrawList list, float distance)
    {
        var shown = Current();
        if (shown.VertexCount > 0)
            Add(list, shown, Transform.LocalToWorld, distance);
    }

    private void Set<T>(ref T field, T value)
    {
        if (System.Collections.Generic.EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        version = -1;
        PlacementChanged(Transform);
    }

    /// <summary>The mesh, made anew after a change and when the glyphs have moved.</summary>
    private Mesh Current()
    {
        if (mesh is { IsDestroyed: false } && version == GlyphAtlas.Shared.Version)
            return mesh;
        var settings = new TextSettings
        {
            Font = font,
            FontSize = Resolution,
            Style = fontStyle,
            Color = color,
            Anchor = anchor,
            Wrap = false,
            Overflow = true,
            Pivot = new Vector2((int)anchor % 3 / 2f, 1 - (int)anchor / 3 / 2f),
        };
        generator.Populate(content, settings, default);
        builder.Clear();
        generator.AddTo(builder);
        mesh ??= new Mesh { Name = "Text" };
        mesh.Clear();
        var count = builder.VertexCount;
        var (positions, colors, uvs) = (new Vector3[count], new Color32[count], new Vector2[count]);
        for (var i = 0; i < count; i++)
        {
            ref var vertex = ref builder.Vertices[i];
            positions[i] = vertex.Position * (size / Resolution);
            colors[i] = vertex.Color;
            uvs[i] = new Vector2(vertex.Uv0.x, vertex.Uv0.y);
        }
        mesh.SetPositions(positions);
        mesh.SetColors(colors);
        mesh.SetUvs(0, uvs);
        // Emoji come last, with their own texture.
        var runs = builder.Runs;
        for (var i = 0; i < runs.Count; i++)
            mesh.SetTriangles(builder.Indices.Slice(runs[i].Start, runs[i].Count), i);
        version = GlyphAtlas.Shared.Version;
        SharedMaterials = [.. runs.ConvertAll(run => run.Texture is null
            ? MaterialOf(ref glyphMaterial, GlyphAtlas.Shared.Texture)
            : MaterialOf(ref colorMaterial, GlyphAtlas.Shared.ColorTexture))];
        return mesh;
    }

    /// <summary>One for all texts. It stays with its texture: texts that still use an older one keep their own.</summary>
    private static Material MaterialOf(ref Material? known, Texture texture)
    {
        if (known && ReferenceEquals(known.GetTexture("_MainTex"), texture))
            return known;
        known = new Material("Unlit/Texture") { Name = "World text", RenderQueue = 3000, Flags = ObjectFlags.KeepWhenUnused };
        known.SetTexture("_MainTex", texture);
        known.SetFloat("_SrcBlend", (int)BlendFactor.SrcAlpha);
        known.SetFloat("_DstBlend", (int)BlendFactor.OneMinusSrcAlpha);
        known.SetFloat("_ZWrite", 0);
        known.SetFloat("_Cull", (int)CullMode.Off);
        return known;
    }
}
