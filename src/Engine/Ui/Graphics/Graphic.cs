using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>
/// Something that a canvas draws. A kind of graphic overrides <see cref="BuildMesh"/>;
/// it runs in the layout phase, and only after one of the dirty marks.
/// </summary>
[Needs(typeof(RectTransform))]
public abstract class Graphic : Behaviour
{
    private static readonly MeshBuilder builder = new();
    private static readonly MeshBuilder modified = new();
    private static readonly List<UiVertex> triangles = [];

    [Stored] private Color color = Color.White;
    [Stored] private Material? material;
    [Stored] private bool raycastTarget = true;

    private CanvasElement? element;
    private bool queued, verticesDirty, materialDirty;

    public virtual Color Color
    {
        get => color;
        set
        {
            if (color.Equals(value))
                return;
            color = value;
            MarkVerticesDirty();
        }
    }

    /// <summary>Setting null brings the default material back; reading gives the one in use.</summary>
    [System.Diagnostics.CodeAnalysis.AllowNull]
    public virtual Material Material
    {
        get => material ? material : DefaultMaterial;
        set
        {
            if (ReferenceEquals(material, value))
                return;
            material = value;
            MarkMaterialDirty();
        }
    }

    public virtual Material DefaultMaterial => Canvas.DefaultMaterial;

    public virtual bool RaycastTarget { get => raycastTarget; set => raycastTarget = value; }

    public virtual Texture MainTexture => Texture2D.White;

    /// <summary>Multiplies everything that is drawn, without building the mesh again.</summary>
    public Color Tint
    {
        get => Element.Tint;
        set
        {
            if (Element.Tint.Equals(value))
                return;
            Element.Tint = value;
            Element.Layer?.QueueBake(Element);
        }
    }

    /// <summary>The nearest canvas above, if any.</summary>
    public Canvas? Canvas
    {
        get
        {
            for (var at = Transform; at is not null; at = at.parent)
            {
                if (at is RectTransform { canvas: { } canvas })
                    return canvas;
            }
            return null;
        }
    }

    public RectTransform RectTransform => (RectTransform)Transform;

    internal CanvasElement Element => element ??= new CanvasElement(this) { Fit = Fit };

    internal virtual PixelFit Fit => PixelFit.Edges;

    public virtual void MarkVerticesDirty()
    {
        verticesDirty = true;
        Queue();
    }

    public virtual void MarkMaterialDirty()
    {
        materialDirty = true;
        Queue();
    }

    public virtual void MarkLayoutDirty() => LayoutRebuilder.Mark(RectTransform);

    public virtual void MarkAllDirty()
    {
        MarkLayoutDirty();
        MarkVerticesDirty();
        MarkMaterialDirty();
    }

    /// <summary>Gives the rectangle the size that the graphic's picture has by itself.</summary>
    public virtual void SetNativeSize()
    {
    }

    /// <summary>Whether a pointer there meets the graphic: inside its rectangle, and no filter on it or above it objects.</summary>
    public virtual bool HitTest(Vector2 screenPoint, Camera? camera) =>
        RectTools.Contains(RectTransform, screenPoint, camera) && RaycastFilters.Accept(Transform, screenPoint, camera);

    /// <summary>Fades what is drawn to an alpha that multiplies the colour's own.</summary>
    public void FadeTo(float alpha, float seconds, bool ignoreTimeScale = false) =>
        TintFades.Start(this, TintParts.Alpha, new Color(1, 1, 1, alpha), seconds, ignoreTimeScale);

    /// <summary>Changes the tint over time.</summary>
    public void TintTo(Color tint, float seconds, bool ignoreTimeScale = false) =>
        TintFades.Start(this, TintParts.Both, tint, seconds, ignoreTimeScale);

    /// <summary>Fills the empty builder with the mesh, in the space of the rectangle.</summary>
    protected virtual void BuildMesh(MeshBuilder builder)
    {
        var rect = RectTransform.Rect;
        builder.AddQuad(rect, color, new Vector4(0, 0, 1, 1));
    }

    protected internal override void OnSwitchedOn()
    {
        RectTransform.AddElement(Element);
        MarkAllDirty();
    }

    protected internal override void OnSwitchedOff()
    {
        RectTransform.RemoveElement(Element);
        MarkLayoutDirty();
        // A rebuild that is still due passes over it now, so it must ask again when it comes back.
        queued = false;
    }

    /// <summary>The graphic has come below another canvas.</summary>
    internal void EnteredCanvas()
    {
        if (verticesDirty || materialDirty)
            Queue();
    }

    internal void Rebuild()
    {
        queued = false;
        if (Element.Layer is null)
            return;
        if (materialDirty)
        {
            materialDirty = false;
            RebuildMaterial();
        }
        if (verticesDirty)
        {
            verticesDirty = false;
            RebuildMesh();
        }
    }

    private void Queue()
    {
        if (queued || !isOn)
            return;
        queued = true;
        CanvasSystem.QueueRebuild(this);
    }

    private void RebuildMesh()
    {
        builder.Clear();
        BuildMesh(builder);
        var built = builder;
        for (var i = 0; i < GameObject.ComponentCount; i++)
        {
            if (GameObject.ComponentAt(i) is not IMeshModifier modifier || !GameObject.ComponentAt(i).isOn)
                continue;
            Modify(built, modifier);
        }
        Element.SetMesh(built);
        // Some know their texture only once the mesh is built.
        SetTexture(MainTexture);
    }

    /// <summary>Each stretch with a texture of its own is handed over by itself.</summary>
    private static void Modify(MeshBuilder built, IMeshModifier modifier)
    {
        modified.Clear();
        foreach (var run in built.Runs)
        {
            triangles.Clear();
            built.AddTriangles(run.Start, run.Count, triangles);
            modifier.ModifyMesh(triangles);
            modified.Texture = run.Texture;
            modified.AddTriangleList(triangles);
        }
        built.CopyFrom(modified);
    }

    private void RebuildMaterial()
    {
        var own = Material;
        var used = own;
        Mask? mask = null;
        for (var i = 0; i < GameObject.ComponentCount; i++)
        {
            var component = GameObject.ComponentAt(i);
            if (component is not IMaterialModifier modifier || !component.isOn)
                continue;
            used = modifier.Modify(used) ?? used;
            mask = component as Mask ?? mask;
        }
        var changed = !ReferenceEquals(used, Element.Material) || !ReferenceEquals(mask?.PopMaterial, Element.PopMaterial);
        Element.Material = used;
        Element.PopMaterial = mask?.PopMaterial;
        Element.MayVanish = mask is null && ReferenceEquals(own, Canvas.DefaultMaterial);
        if (changed)
            Element.Layer?.LookChanged(Element);
        SetTexture(MainTexture);
    }

    private void SetTexture(Texture? texture)
    {
        if (ReferenceEquals(texture, Element.Texture))
            return;
        Element.Texture = texture;
        Element.Layer?.LookChanged(Element);
    }
}
