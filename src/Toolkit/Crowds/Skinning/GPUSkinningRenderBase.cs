using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Crowds;
using Brimhold.Toolkit.Render;
using Quarn.Base;

namespace Game.GPUSkinning;

/// <summary>Draws all things of one name: here such as don't move by themselves, with one mesh and one material.</summary>
public class GPUSkinningRenderBase(GPUSkinningManager manager) : IClear
{
    /// <summary>A figure is left out by its place alone, so one just outside may still reach into the picture.</summary>
    private const float ViewMargin = 1.1f;

    private const string ShadowPass = "ShadowCaster";

    // What is drawn next. It is copied at each draw, so all renders share it.
    private protected static readonly GPUSkinObject[] Figures = new GPUSkinObject[GPUSkinningManager.MaxInstancedNum];
    private protected static readonly Matrix4x4[] Places = new Matrix4x4[GPUSkinningManager.MaxInstancedNum];
    private protected static readonly float[] Floats = new float[GPUSkinningManager.MaxInstancedNum];
    private static readonly Vector4[] vectors = new Vector4[GPUSkinningManager.MaxInstancedNum];

    /// <summary>The entities by their numbers, with their material types.</summary>
    private readonly Dictionary<int, int> EntityIdDict = [];

    /// <summary>The same by material type, made anew after each change.</summary>
    private readonly Dictionary<int, List<Copy>> GpuSkinObjMap = [];

    private readonly MaterialBlock block = new();
    private Mesh? _mesh;
    private Material? _mat;
    private Camera? _drawCamera;
    private bool IsDirty = true;

    private protected readonly record struct Copy(GPUSkinObject Figure, ObjectEntityItem Entity);

    private protected int Layer { get; private set; }

    private protected Camera? DrawCamera => _drawCamera ? _drawCamera : null;

    internal virtual bool CanDraw => _mesh && _mat;

    /// <summary>Whether its model has ended, as those of a scene do with it.</summary>
    private bool IsLost => _mesh is { IsDestroyed: true } || _mat is { IsDestroyed: true };

    /// <summary>A model that can't be drawn is never seen.</summary>
    public virtual void Init(object info, bool bUseGPUInstancing, bool lightShadow, bool bPlayer, int nRenderLayer, E_Camera_Def drawCameraType)
    {
        LookThrough(drawCameraType, nRenderLayer);
        var model = info as GameObject;
        _mesh = model?.GetComponent<MeshFilter>()?.Mesh;
        _mat = model?.GetComponent<MeshRenderer>()?.Material;
        if (_mat)
            Prepare(_mat, bUseGPUInstancing, lightShadow);
    }

    public void AddEntity(int hashId, int matType)
    {
        if (EntityIdDict.TryGetValue(hashId, out var known) && known == matType)
            return;
        EntityIdDict[hashId] = matType;
        IsDirty = true;
    }

    public void RemoveEntity(int hashId) => IsDirty |= EntityIdDict.Remove(hashId);

    public virtual void UpdateMaterialTexture(string propertyName, Texture? tex)
    {
        if (_mat)
            _mat.SetTexture(propertyName, tex);
    }

    /// <summary>Draws one frame. Only the first material type is seen.</summary>
    public virtual void OnRender(bool isUseInstancing)
    {
        if (!Sort().TryGetValue(0, out var things) || things.Count == 0)
            return;
        if (IsLost)
        {
            manager.RenewModel(things[0].Entity);
            // What can't be had again isn't asked for in every frame.
            if (IsLost)
                (_mesh, _mat) = (null, null);
        }
        if (!_mesh || !_mat)
            return;
        for (var next = 0; Collect(things, ref next) is > 0 and var count;)
        {
            if (isUseInstancing)
            {
                block.SetVectors(GPUSkinningManager.MpbVector4PropertyID, vectors.AsSpan(0, count));
                block.SetFloats(GPUSkinningManager.MpbFloatPropertyID, Floats.AsSpan(0, count));
                Draw.Instanced(_mesh, 0, _mat, Places, count, block, Layer, DrawCamera);
                continue;
            }
            for (var i = 0; i < count; i++)
            {
                block.SetVector(GPUSkinningManager.MpbVector4PropertyID, vectors[i]);
                block.SetFloat(GPUSkinningManager.MpbFloatPropertyID, Floats[i]);
                Draw.Mesh(_mesh, Places[i], _mat, 0, Layer, DrawCamera, block);
            }
        }
    }

    public virtual void Clear()
    {
        (_mesh, _mat, _drawCamera, Layer) = (null, null, null, 0);
        EntityIdDict.Clear();
        GpuSkinObjMap.Clear();
        block.Clear();
    }

    /// <param name="clip">From the world to the picture, where x and y run from -1 to 1.</param>
    /// <param name="factor">How far beyond the edges still counts.</param>
    public static bool PositionInView(in Matrix4x4 clip, Vector3 position, float factor)
    {
        var at = clip * new Vector4(position.x, position.y, position.z, 1);
        var edge = at.w * factor;
        return MathF.Abs(at.x) < edge && MathF.Abs(at.y) < edge && at.z <= edge;
    }

    private protected static void Prepare(Material material, bool instancing, bool shadows)
    {
        material.Instancing = instancing;
        material.SetPassEnabled(ShadowPass, shadows);
    }

    private protected void LookThrough(E_Camera_Def camera, int layer) => (_drawCamera, Layer) = (CameraMgr.Instance.GetCameraByType(camera), layer);

    private protected Dictionary<int, List<Copy>> Sort()
    {
        if (!IsDirty)
            return GpuSkinObjMap;
        IsDirty = false;
        foreach (var copies in GpuSkinObjMap.Values)
            copies.Clear();
        foreach (var id in EntityIdDict.Keys)
        {
            if (manager.GetEntity(id) is not { SkinObj: { } figure } entity)
                continue;
            if (!GpuSkinObjMap.TryGetValue(figure.MatType, out var copies))
                GpuSkinObjMap.Add(figure.MatType, copies = []);
            copies.Add(new Copy(figure, entity));
        }
        return GpuSkinObjMap;
    }

    /// <summary>Takes as many of those in view as one draw can have. All that belongs to a copy is taken at once, so that it stays together.</summary>
    /// <returns>0 when none is left</returns>
    private protected int Collect(List<Copy> copies, ref int next)
    {
        var seesAll = DrawCamera is null;
        var clip = seesAll ? default : _drawCamera!.CullingMatrix;
        var count = 0;
        for (; next < copies.Count && count < Places.Length; next++)
        {
            var (figure, entity) = copies[next];
            if (!seesAll && !PositionInView(clip, figure.Position, ViewMargin))
                continue;
            (Figures[count], Places[count]) = (figure, figure.Worldmatrix);
            (Floats[count], vectors[count]) = (entity.floatPropertyValue, entity.vectorPropertyValue);
            count++;
        }
        return count;
    }
}
