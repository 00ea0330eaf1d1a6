using System;
using System.Diagnostics.CodeAnalysis;

namespace Brimhold.Engine;

/// <summary>Shows something in the world with materials.</summary>
public abstract class Renderer : Component, IPlacementListener
{
    private static readonly int lightmapTexture = Shader.PropertyId("_Lightmap"), lightmapPlace = Shader.PropertyId("_Lightmap_ST");

    [Stored] private bool isEnabled = true;
    [Stored] private Material?[] materials = [];
    [Stored] private bool castShadows = true;
    [Stored] private bool receiveShadows = true;
    [Stored] private int sortingLayer;
    [Stored] private int sortingOrder;
    [Stored] private int lightmapIndex = -1;
    [Stored] private Vector4 lightmapScaleOffset = new(1, 1);
    private MaterialBlock? block, litBlock;
    private int litVersion = -1;
    private Bounds bounds;
    private bool boundsGiven;
    private Mesh? watched;

    /// <summary>The renderer's place in the <see cref="RendererTable"/>; -1 while it is off.</summary>
    internal int tableSlot = -1;
    internal bool placementQueued;
    /// <summary>The renderer's place among those that watch the same mesh.</summary>
    internal int watcherSlot;
    /// <summary>The frame in which it last changed its place.</summary>
    internal int movedAt = int.MinValue / 2;

    public bool enabled
    {
        get => isEnabled;
        set
        {
            if (isEnabled == value)
                return;
            isEnabled = value;
            LifeCycle.Refresh(this);
        }
    }

    internal override bool WantsOn => isEnabled;

    /// <summary>The first of the materials that all users share: a change to it is seen by all of them.</summary>
    public Material? SharedMaterial
    {
        get => materials.Length > 0 ? materials[0] : null;
        set
        {
            if (materials.Length == 0)
                materials = new Material?[1];
            Replace(0, value);
        }
    }

    /// <summary>One for each part of the mesh; a further one draws the last part again. Reading gives a new array.</summary>
    public Material?[] SharedMaterials
    {
        get => (Material?[])materials.Clone();
        set
        {
            var last = materials;
            materials = (Material?[])value.Clone();
            foreach (var material in last)
                EndUnused(material);
        }
    }

    /// <summary>The renderer's own copy of its first material, made at the first access. It ends with the renderer.</summary>
    public Material? Material
    {
        get => materials.Length > 0 ? Own(0) : null;
        set => SharedMaterial = value;
    }

    public Material?[] Materials
    {
        get
        {
            for (var i = 0; i < materials.Length; i++)
                Own(i);
            return SharedMaterials;
        }
        set => SharedMaterials = value;
    }

    public bool CastShadows
    {
        get => castShadows;
        set => castShadows = value;
    }

    public bool ReceiveShadows
    {
        get => receiveShadows;
        set => receiveShadows = value;
    }

    public int SortingLayer
    {
        get => sortingLayer;
        set => sortingLayer = Math.Clamp(value, short.MinValue, short.MaxValue);
    }

    public int SortingOrder
    {
        get => sortingOrder;
        set => sortingOrder = Math.Clamp(value, short.MinValue, short.MaxValue);
    }

    /// <summary>Which of the <see cref="Lightmaps"/> holds this renderer's baked light; -1: none.</summary>
    public int LightmapIndex
    {
        get => lightmapIndex;
        set
        {
            lightmapIndex = value;
            litVersion = -1;
        }
    }

    /// <summary>Where in the lightmap: size, then place, in parts of it.</summary>
    public Vector4 LightmapScaleOffset
    {
        get => lightmapScaleOffset;
        set
        {
            lightmapScaleOffset = value;
            litVersion = -1;
        }
    }

    /// <summary>In the world. Follows what is shown and where, until it is set.</summary>
    public Bounds Bounds
    {
        get => boundsGiven ? bounds : ComputeBounds();
        set
        {
            bounds = value;
            boundsGiven = true;
            PlacementChanged(Transform);
        }
    }

    /// <summary>Fills the block with the renderer's present overrides.</summary>
    public void GetBlock(MaterialBlock into)
    {
        if (block is null)
            into.Clear();
        else
            into.CopyFrom(block);
    }

    /// <summary>Copies the block; null or an empty one removes all overrides.</summary>
    public void SetBlock(MaterialBlock? from)
    {
        litVersion = -1;
        if (from is null || from.IsEmpty)
        {
            block = null;
            return;
        }
        (block ??= new MaterialBlock()).CopyFrom(from);
    }

    public bool HasBlock => block is not null;

    void IPlacementListener.PlacementChanged(Transform transform) => PlacementChanged(transform);

    private protected void PlacementChanged(Transform transform)
    {
        if (tableSlot >= 0)
            RendererTable.QueuePlacement(this);
    }

    protected internal override void OnSwitchedOn()
    {
        Transform.AddPlacementListener(this);
        RendererTable.Add(this);
    }

    protected internal override void OnSwitchedOff()
    {
        Watch(null);
        Transform.RemovePlacementListener(this);
        RendererTable.Remove(this);
    }

    protected override void OnRelease()
    {
        foreach (var material in materials)
        {
            if (IsOwn(material))
                DestroyNow(material);
        }
    }

    /// <summary>A copy of the renderer looks the same, whatever becomes of this one: it gets copies of the materials that end with it.</summary>
    internal void CopyOwnMaterials(Component copy, FieldCopier copier)
    {
        foreach (var material in materials)
        {
            if (IsOwn(material) && ReferenceEquals(copier.Map(material), material))
                copier.Add(material, MakeOwn(material, copy));
        }
    }

    /// <summary>The box around what is shown, in the world.</summary>
    private protected abstract Bounds ComputeBounds();

    /// <summary>From here on, the renderer's box follows that of the mesh.</summary>
    private protected void Watch(Mesh? mesh)
    {
        if (ReferenceEquals(mesh, watched))
            return;
        watched?.RemoveWatcher(this);
        watched = mesh;
        mesh?.AddWatcher(this);
    }

    /// <summary>Adds what this camera sees.</summary>
    /// <param name="distance">From the camera along its view direction.</param>
    internal abstract void Collect(Camera camera, DrawList list, float distance);

    private protected void Add(DrawList list, Mesh mesh, in Matrix4x4 matrix, float distance)
    {
        for (var i = 0; i < materials.Length; i++)
        {
            if (materials[i] is { destroyed: false } material)
                Add(list, material, mesh, Math.Min(i, mesh.SubMeshCount - 1), matrix, distance);
        }
    }

    private protected ref DrawItem Add(DrawList list, Material material, Mesh mesh, int subMesh, in Matrix4x4 matrix, float distance)
    {
        ref var item = ref list.Next();
        item.Mesh = mesh;
        item.SubMesh = subMesh;
        item.Material = material;
        item.Block = lightmapIndex < 0 ? block : GetLitBlock();
        item.Matrix = matrix;
        item.Layer = GameObject.Layer;
        item.SortingLayer = sortingLayer;
        item.SortingOrder = sortingOrder;
        item.Distance = distance;
        item.Sequence = InstanceId;
        item.IgnoresShadows = !receiveShadows;
        return ref item;
    }

    /// <summary>Adds a ribbon through the points, turned towards the camera.</summary>
    private protected void AddRibbon(Camera camera, DrawList list, ReadOnlySpan<RibbonPoint> points, float distance)
    {
        var part = QuadStream.Write(points.Length - 1, out var quads);
        Ribbon.Write(points, camera, quads);
        foreach (var material in materials)
        {
            if (material is { destroyed: false })
                Add(list, material, QuadStream.Quads, part, Matrix4x4.Identity, distance);
        }
    }

    private protected Material? MaterialAt(int index) => index < materials.Length && materials[index] is { destroyed: false } material ? material : null;

    /// <summary>The overrides together with the baked light.</summary>
    private MaterialBlock? GetLitBlock()
    {
        if (litVersion == Lightmaps.Version)
            return litBlock;
        litVersion = Lightmaps.Version;
        if (Lightmaps.At(lightmapIndex) is not { destroyed: false } lightmap)
            return litBlock = block;
        litBlock = new MaterialBlock();
        if (block is not null)
            litBlock.CopyFrom(block);
        litBlock.SetTexture(lightmapTexture, lightmap);
        litBlock.SetVector(lightmapPlace, lightmapScaleOffset);
        return litBlock;
    }

    private Material? Own(int index)
    {
        if (materials[index] is not { destroyed: false } material)
            return null;
        return IsOwn(material) ? material : materials[index] = MakeOwn(material, this);
    }

    private bool IsOwn([NotNullWhen(true)] Material? material) => material is { destroyed: false } && material.OwnerId == InstanceId;

    private static Material MakeOwn(Material source, Component owner)
    {
        var copy = Copy(source);
        copy.OwnerId = owner.InstanceId;
        return copy;
    }

    private void Replace(int index, Material? next)
    {
        var last = materials[index];
        materials[index] = next;
        EndUnused(last);
    }

    /// <summary>Own materials end with their last place here. Who writes back those that he has read keeps them.</summary>
    private void EndUnused(Material? last)
    {
        if (IsOwn(last) && Array.IndexOf(materials, last) < 0)
            DestroyNow(last);
    }
}
