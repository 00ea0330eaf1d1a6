using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Game.WorldMap;

/// <summary>
/// Copies that are drawn together, in batches by their material: a copy joins its material's batch, whatever its own mesh is.
/// They are seen while the set runs, see <see cref="GPUInstanceMgr"/>.
/// </summary>
public class GpuInstance
{
    private readonly MaterialBlock mpb = new();
    private readonly Dictionary<Material, GPUInstanceData> gpuInstanceDatas = [];
    private readonly Matrix4x4[] worldMatrix = new Matrix4x4[Draw.MaxCopies];
    private readonly float[] floatParams = new float[Draw.MaxCopies];

    /// <param name="aNode">Must have its mesh.</param>
    public void AddNode(GpuInstanceNode aNode)
    {
        var look = aNode.GpuInstanceMesh!;
        if (!gpuInstanceDatas.TryGetValue(look.mat!, out var batch))
            gpuInstanceDatas.Add(look.mat!, batch = new GPUInstanceData(look.mesh!, look.mat!));
        batch.Add(aNode);
    }

    public void RemoveNode(GpuInstanceNode aNode) => BatchOf(aNode)?.Remove(aNode);

    /// <summary>Gives one copy a value of its own, also while it waits for its mesh.</summary>
    public void SetNodeFloatParam(GpuInstanceNode aNode, int propertyID, float value)
    {
        (aNode.floatParams ??= [])[propertyID] = value;
        BatchOf(aNode)?.Register(propertyID);
    }

    /// <summary>Gives a value to all copies of the node's batch that have none of their own. Lost while the node waits for its mesh.</summary>
    public void SetFloatParam(GpuInstanceNode aNode, int propertyID, float value)
    {
        if (BatchOf(aNode) is { } batch)
            batch.floatParam[propertyID] = value;
    }

    public void Clear() => gpuInstanceDatas.Clear();

    /// <summary>Draws every copy, for this frame.</summary>
    public void Update()
    {
        foreach (var batch in gpuInstanceDatas.Values)
        {
            var copies = batch.transformList;
            for (var start = 0; start < copies.Count; start += Draw.MaxCopies)
                DrawCopies(batch, start, System.Math.Min(Draw.MaxCopies, copies.Count - start));
        }
    }

    private GPUInstanceData? BatchOf(GpuInstanceNode node) =>
        node.GpuInstanceMesh?.mat is { } material ? gpuInstanceDatas.GetValueOrDefault(material) : null;

    private void DrawCopies(GPUInstanceData batch, int start, int count)
    {
        var copies = batch.transformList;
        for (var i = 0; i < count; i++)
            worldMatrix[i] = copies[start + i].GpuInstanceTransform.Matrix4x4;
        mpb.Clear();
        foreach (var (property, value) in batch.floatParam)
            mpb.SetFloat(property, value);
        foreach (var property in batch.propertyIDList)
        {
            var common = batch.floatParam.GetValueOrDefault(property);
            for (var i = 0; i < count; i++)
                floatParams[i] = copies[start + i].floatParams is { } own && own.TryGetValue(property, out var value) ? value : common;
            mpb.SetFloats(property, floatParams);
        }
        Draw.Instanced(batch.mesh, 0, batch.mat, worldMatrix, count, mpb, castShadows: false, receiveShadows: false);
    }

    private sealed class GPUInstanceData(Mesh mesh, Material mat)
    {
        public readonly Mesh mesh = mesh;
        public readonly Material mat = mat;
        public readonly List<GpuInstanceNode> transformList = [];

        /// <summary>The properties for which some copy has or had a value of its own.</summary>
        public readonly List<int> propertyIDList = [];

        /// <summary>What holds for the whole batch.</summary>
        public readonly Dictionary<int, float> floatParam = [];

        public void Add(GpuInstanceNode node)
        {
            node.place = transformList.Count;
            transformList.Add(node);
            if (node.floatParams == null)
                return;
            foreach (var property in node.floatParams.Keys)
                Register(property);
        }

        /// <summary>The last copy takes the free place, so that the cost doesn't grow with the batch.</summary>
        public void Remove(GpuInstanceNode node)
        {
            var place = node.place;
            if (place >= transformList.Count || transformList[place] != node)
                place = transformList.IndexOf(node);
            if (place < 0)
                return;
            var last = transformList[^1];
            transformList[place] = last;
            last.place = place;
            transformList.RemoveAt(transformList.Count - 1);
        }

        public void Register(int property)
        {
            if (!propertyIDList.Contains(property))
                propertyIDList.Add(property);
        }
    }
}
