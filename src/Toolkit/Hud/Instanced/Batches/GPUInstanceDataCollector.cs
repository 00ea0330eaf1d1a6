using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Hud;

/// <summary>
/// All data of a batch's instances: one store for their places and one for each named shader value. All get the same entries in the same
/// order, so the jobs, which walk them alike, put everything that belongs to an instance at the same place of each array.
/// </summary>
public sealed class GPUInstanceDataCollector(int capacity) : IDisposable
{
    /// <summary>The jobs of one frame: one for each named store, and one for the places.</summary>
    private const int MaxJobs = 8;

    private readonly GPUInstanceTransform gpuInstanceTransform = new(capacity);
    private readonly List<(string Name, int Id, GPUInstanceData<Matrix4x4, Matrix4x4> Store)> float4x4Values = [];
    private readonly JobHandle[] jobhandles = new JobHandle[MaxJobs];
    private readonly int[] mInstanceCount = [0];
    private bool mDispose;

    /// <summary>As many as the last jobs have written. Only to be read once they have ended.</summary>
    public int instanceCount => mInstanceCount[0];

    public bool expansion
    {
        get => gpuInstanceTransform.expansion;
        set => gpuInstanceTransform.expansion = value;
    }

    /// <returns>The store of that name, which is made when it is missing.</returns>
    public GPUInstanceData<Matrix4x4, Matrix4x4> TryGetFloat4x4(string name)
    {
        foreach (var (known, _, store) in float4x4Values)
        {
            if (known == name)
                return store;
        }
        if (float4x4Values.Count == MaxJobs - 1)
            throw new InvalidOperationException($"Instances can't have more than {MaxJobs - 1} values of their own, so there is no room for {name}");
        var added = new GPUInstanceData<Matrix4x4, Matrix4x4>(capacity);
        float4x4Values.Add((name, Shader.PropertyId(name), added));
        return added;
    }

    public int AddFloat4x4(string name, int hashcode, in RenderDataState<Matrix4x4> value) => mDispose ? -1 : TryGetFloat4x4(name).Add(hashcode, value);

    public void SetFloat4x4(string name, int idx, in RenderDataState<Matrix4x4> value)
    {
        if (!mDispose)
            TryGetFloat4x4(name).Set(idx, value);
    }

    public int AddTransformId(int hashcode, in RenderDataState<int> transformId) => gpuInstanceTransform.Add(hashcode, transformId);

    public void SetTransformId(int idx, in RenderDataState<int> transformId) => gpuInstanceTransform.Set(idx, transformId);

    public void Remove(int hashcode)
    {
        gpuInstanceTransform.Remove(hashcode);
        foreach (var (_, _, store) in float4x4Values)
            store.Remove(hashcode);
    }

    public void AddExpansionNotif(Action notify) => gpuInstanceTransform.AddExpansionNotif(notify);

    public void RemoveExpansionNotif(Action notify) => gpuInstanceTransform.RemoveExpansionNotif(notify);

    public void TriggerNotif() => gpuInstanceTransform.TriggerNotif();

    public Matrix4x4[] GetObjectToWorld(int index) => gpuInstanceTransform.GetArray(index);

    /// <summary>Gives one draw the values of its instances.</summary>
    /// <param name="index">Counts draws of <see cref="HudRendererBatch.batchMaxCount"/> instances.</param>
    public void FullPropertyBlack(int index, int instances, MaterialBlock propertyBlock)
    {
        foreach (var (_, id, store) in float4x4Values)
            propertyBlock.SetMatrices(id, store.GetArray(index).AsSpan(0, instances));
    }

    /// <summary>Lets jobs write what the next draws need.</summary>
    public JobHandle ToJob(TransformCollector transformCollector, JobHandle dependsOn)
    {
        var jobs = 0;
        foreach (var (_, _, store) in float4x4Values)
        {
            jobhandles[jobs++] = new FillGPUInstanceFloat4x4Job { Roots = transformCollector.transformSort, Store = store }.Schedule(dependsOn);
        }
        jobhandles[jobs++] = new FillGPUInstanceTransformJob
        {
            Transforms = transformCollector.transformData,
            Roots = transformCollector.transformSort,
            Store = gpuInstanceTransform,
            InstanceCount = mInstanceCount,
        }.Schedule(dependsOn);
        return JobHandle.Combine(jobhandles.AsSpan(0, jobs));
    }

    public void Dispose()
    {
        mDispose = true;
        mInstanceCount[0] = 0;
        foreach (var (_, _, store) in float4x4Values)
            store.Dispose();
        float4x4Values.Clear();
        gpuInstanceTransform.Dispose();
    }

    private struct FillGPUInstanceFloat4x4Job : IJob
    {
        public JobList<TransformSort> Roots;
        public GPUInstanceData<Matrix4x4, Matrix4x4> Store;

        public readonly void Execute()
        {
            var count = 0;
            foreach (ref readonly var root in Roots.Items)
            {
                foreach (ref readonly var entry in Store.renderdataHashMap.Of(root.transId))
                {
                    if (entry.show)
                        Store.renderData[count++] = entry.data;
                }
            }
        }
    }

    private struct FillGPUInstanceTransformJob : IJob
    {
        public JobList<TransformData> Transforms;
        public JobList<TransformSort> Roots;
        public GPUInstanceTransform Store;
        public int[] InstanceCount;

        public readonly void Execute()
        {
            var count = 0;
            foreach (ref readonly var root in Roots.Items)
            {
                foreach (ref readonly var entry in Store.renderdataHashMap.Of(root.transId))
                {
                    if (entry.show)
                        Store.renderData[count++] = Transforms[entry.data].localToWorld;
                }
            }
            InstanceCount[0] = count;
        }
    }
}
