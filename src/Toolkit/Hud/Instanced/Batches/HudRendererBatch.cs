using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Render;

namespace Brimhold.Toolkit.Hud;

/// <summary>
/// The labels that share a material, a mesh and an atlas: thousands of them in one draw. From each late update to the next update jobs
/// work out what that frame draws. Whoever changes something in between waits for them.
/// </summary>
public sealed class HudRendererBatch
{
    /// <summary>Instances in one draw.</summary>
    public const int batchMaxCount = CommandList.MaxCopies;

    /// <summary>Room for so many instances and canvases at first.</summary>
    public const int capacity = 512;

    private readonly TransformCollector transformCollector = new(capacity);
    private readonly GPUInstanceDataCollector renderDataCollector = new(capacity);
    private readonly HashSet<HudCanvasRenderer> hudCanvasRenderer = [];
    private readonly Material material;
    private readonly Mesh mesh;
    private readonly MaterialBlock propertyBlock = new();
    private readonly CommandList m_cmdBuffer = CommandList.Take("Labels");
    private Camera? m_renderCamer;
    private JobHandle jobHandle;

    /// <param name="_fontAsset">Whether there is one decides if the batch can show texts; their letters are the same for all fonts.</param>
    public HudRendererBatch(Material _material, Mesh _mesh, AtlasMapping? _atlasMapping, FontAsset? _fontAsset)
    {
        (material, mesh) = (_material, _mesh);
        RenderContext.CameraFinished += OnCameraFinished;
        material.Instancing = true;
        if (_atlasMapping && material.HasProperty("_AtlasTex"))
        {
            propertyBlock.SetTexture("_AtlasTex", _atlasMapping.atlasTex);
            propertyBlock.SetInt("_AtlasWidth", _atlasMapping.width);
            propertyBlock.SetInt("_AtlasHeight", _atlasMapping.height);
            propertyBlock.SetTexture("_AtlasMappingTex", _atlasMapping.atlasMappingTex);
            propertyBlock.SetInt("_AtlasMappingWidth", _atlasMapping.atlasMappingWidth);
            propertyBlock.SetInt("_AtlasMappingHeight", _atlasMapping.atlasMappingHeight);
        }
        if (_fontAsset && material.HasProperty("_MainTex"))
        {
            var font = FontAsset.Default;
            propertyBlock.SetTexture("_MainTex", font.Atlas);
            propertyBlock.SetInt("_TextureWidth", font.Atlas.Width);
            propertyBlock.SetInt("_TextureHeight", font.Atlas.Height);
            propertyBlock.SetTexture("_FontMappingTex", font.Mapping);
            propertyBlock.SetInt("_FontMappingWidth", font.Mapping.Width);
            propertyBlock.SetInt("_FontMappingHeight", font.Mapping.Height);
        }
    }

    /// <summary>What the present frame draws.</summary>
    public int instanceCount { get; private set; }

    /// <summary>It draws nothing any more; whoever was in it must look for another.</summary>
    internal bool IsOver { get; private set; }

    private TransformCollector Transforms
    {
        get
        {
            Wait();
            return transformCollector;
        }
    }

    private GPUInstanceDataCollector Data
    {
        get
        {
            Wait();
            return renderDataCollector;
        }
    }

    /// <returns>the canvas's slot</returns>
    public int AddTransform(Transform transform, bool root) => Transforms.Add(transform, root);

    public void RemoveTransform(int index) => Transforms.Remove(index);

    public void SetTransformEnable(int index, Transform transform) => Transforms.SetEnable(index, transform);

    public void SetTransformDisable(int index) => Transforms.SetDisable(index);

    public void SetBounds(int index, Vector2 center, Vector2 size) => Transforms.SetBounds(index, center, size);

    /// <returns>the entry's place; -1 after the end</returns>
    public int AddFloat4x4(string name, int hashcode, in RenderDataState<Matrix4x4> value) => Data.AddFloat4x4(name, hashcode, value);

    public void SetFloat4x4(string name, int idx, in RenderDataState<Matrix4x4> value) => Data.SetFloat4x4(name, idx, value);

    /// <returns>the entry's place; -1 after the end</returns>
    public int AddTransformId(int hashcode, in RenderDataState<int> transId) => Data.AddTransformId(hashcode, transId);

    public void SetTransformId(int idx, in RenderDataState<int> transId) => Data.SetTransformId(idx, transId);

    /// <summary>Takes away all instances of a root canvas.</summary>
    public void RemoveData(int hashcode) => Data.Remove(hashcode);

    public void AddExpansionNotif(Action notify) => renderDataCollector.AddExpansionNotif(notify);

    public void RemoveExpansionNotif(Action notify) => renderDataCollector.RemoveExpansionNotif(notify);

    /// <summary>The canvas gives its instances anew before the next jobs begin.</summary>
    public void TriggerReorder(HudCanvasRenderer canvasRenderer) => hudCanvasRenderer.Add(canvasRenderer);

    /// <summary>Where the instances of one draw stand, in the order in which they are drawn.</summary>
    internal Matrix4x4[] DrawnPlaces(int draw) => Data.GetObjectToWorld(draw);

    internal void OnUpdate()
    {
        Wait();
        instanceCount = renderDataCollector.instanceCount;
        if (renderDataCollector.expansion)
        {
            renderDataCollector.expansion = false;
            renderDataCollector.TriggerNotif();
        }
        // Labels may stand before the camera does, and outlive it.
        if (!m_renderCamer)
            m_renderCamer = CameraMgr.Instance.GetCameraByType(E_Camera_Def.SceneCamera);
        m_cmdBuffer.Clear();
        for (var first = 0; first < instanceCount; first += batchMaxCount)
        {
            var chunk = first / batchMaxCount;
            var instances = Math.Min(batchMaxCount, instanceCount - first);
            renderDataCollector.FullPropertyBlack(chunk, instances, propertyBlock);
            m_cmdBuffer.DrawInstanced(mesh, 0, material, 0, renderDataCollector.GetObjectToWorld(chunk), instances, propertyBlock);
        }
    }

    /// <summary>Before the update of a frame that must not show what was worked out for it.</summary>
    internal void CollectAnew()
    {
        Wait();
        renderDataCollector.TriggerNotif();
        OnLateUpdate();
    }

    internal void OnLateUpdate()
    {
        if (!jobHandle.IsCompleted)
            return;
        foreach (var canvas in hudCanvasRenderer)
        {
            try
            {
                canvas.OnReorder();
            }
            catch (Exception e)
            {
                EngineLog.Exception(e, $"collecting the labels of {canvas}");
            }
        }
        hudCanvasRenderer.Clear();
        var places = transformCollector.ToJob(HudRendererCenter.cameravp, HudRendererCenter.forward);
        jobHandle = renderDataCollector.ToJob(transformCollector, places);
    }

    internal void OnDestroy()
    {
        Wait();
        IsOver = true;
        transformCollector.Dispose();
        renderDataCollector.Dispose();
        RenderContext.CameraFinished -= OnCameraFinished;
        m_renderCamer = null;
        hudCanvasRenderer.Clear();
        instanceCount = 0;
        m_cmdBuffer.Return();
    }

    private void Wait()
    {
        jobHandle.Complete();
        jobHandle = default;
    }

    private void OnCameraFinished(RenderContext context, Camera camera)
    {
        if ((camera == m_renderCamer || camera.Kind == CameraKind.SceneView) && m_cmdBuffer.HasCommands)
            context.Run(m_cmdBuffer);
    }
}
