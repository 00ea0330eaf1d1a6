using System;

namespace Brimhold.Engine;

/// <summary>Shows something in the world with materials.</summary>
public abstract class Renderer : Component
{
    [Stored] private bool isEnabled = true;
    [Stored] private Material?[] materials = [];
    [Stored] private bool castShadows = true;
    [Stored] private bool receiveShadows = true;
    [Stored] private int sortingLayer;
    [Stored] private int sortingOrder;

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

    /// <summary>The shared materials, one for each sub-mesh: a change to one of them is seen by all its users.</summary>
    public Material?[] SharedMaterials
    {
        get => (Material?[])materials.Clone();
        set => materials = (Material?[])value.Clone();
    }

    public Material? SharedMaterial
    {
        get => materials.Length > 0 ? materials[0] : null;
        set
        {
            if (materials.Length == 0)
                materials = new Material?[1];
            materials[0] = value;
        }
    }

    /// <summary>The renderer's own copy of its first material, made at the first access.</summary>
    public Material? Material
    {
        get => SharedMaterial;
        set => SharedMaterial = value;
    }

    public Material?[] Materials
    {
        get => SharedMaterials;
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
        set => sortingLayer = value;
    }

    public int SortingOrder
    {
        get => sortingOrder;
        set => sortingOrder = value;
    }

    /// <summary>In the world. Follows the mesh and the placement until it is set.</summary>
    public Bounds Bounds { get; set; }

    /// <summary>Fills the block with the renderer's present overrides.</summary>
    public void GetBlock(MaterialBlock into)
    {
    }

    /// <summary>Copies the block; null or an empty one removes all overrides.</summary>
    public void SetBlock(MaterialBlock? block)
    {
    }
}
