using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Crowds;
using Brimhold.Toolkit.Render;
using Brimhold.Toolkit.Resources;

namespace Game.GPUSkinning;

// The models that crowds show, and what draws each of them.
public partial class GPUSkinningManager
{
    private readonly Dictionary<int, GPUSkinningRenderBase> _renderDict = [];
    private readonly Dictionary<int, SkinnedMeshAnimation> _skinMeshAniDict = [];

    /// <summary>How many entities show a model, by the number of its name.</summary>
    private readonly Dictionary<int, int> _skinMeshCountDict = [];

    private readonly Dictionary<int, GameObject> _skinObjDict = [];
    private ResourceLoader? _loader;

    public GPUSkinningRenderBase? GetEntityRender(int nameId) => _renderDict.GetValueOrDefault(nameId);

    /// <summary>Lets an entity be drawn with those that show its present model, and no longer with those of the model before.</summary>
    public void RenderChange(int hashId)
    {
        if (GetEntity(hashId) is not { useGPUSkin: true } entity)
            return;
        if (_renderDict.TryGetValue(entity.LastNameId, out var before))
            before.RemoveEntity(hashId);
        if (entity.Name.Length > 0 && entity.IsRenderShow)
            RenderOf(entity)?.AddEntity(hashId, entity.MatType);
    }

    public void RenderMatTypeChange(int hashId)
    {
        if (GetEntity(hashId) is { IsRenderShow: true } entity)
            GetEntityRender(entity.NameId)?.AddEntity(hashId, entity.MatType);
    }

    public void RenderRemoveEntity(int hashId)
    {
        if (GetEntity(hashId) is { } entity)
            GetEntityRender(entity.NameId)?.RemoveEntity(hashId);
    }

    /// <summary>For scripts that tell of each change. The values of all copies are read anew for every frame.</summary>
    public void ChangeMaterialProperty(int hashId)
    {
    }

    /// <summary>Loads a model once for all, and counts who shows it.</summary>
    /// <param name="lastNameId">The number of the model that the caller has shown so far.</param>
    public SkinnedMeshAnimation? GetSkinMeshByName(string name, int lastNameId)
    {
        var id = GetNameId(name);
        if (_skinMeshAniDict.GetValueOrDefault(id) == null)
            _loader?.LoadAsset(name, Keep, ResourceLoadMethod.Sync, ResourceLoadType.NormalLoad, typeof(SkinnedMeshAnimation));
        _skinMeshCountDict.TryAdd(id, 0);
        if (lastNameId != id)
        {
            CountDown(lastNameId);
            _skinMeshCountDict[id]++;
        }
        if (_skinMeshAniDict.GetValueOrDefault(id) is { IsDestroyed: false } found)
            return found;
        TellOnce($"There is no model \"{name}\" for crowds, so nothing is seen of those who show it");
        return null;

        void Keep(EngineObject? asset)
        {
            if (asset is SkinnedMeshAnimation model)
                _skinMeshAniDict[id] = model;
        }
    }

    /// <summary>The one object whose mesh and material all things of that name share.</summary>
    public GameObject? GetObjMeshByName(string name)
    {
        var id = GetNameId(name);
        // It goes with the scene in which it was made.
        if (_skinObjDict.GetValueOrDefault(id) == null)
        {
            _skinObjDict.Remove(id);
            _loader?.LoadAsset(name, Keep, ResourceLoadMethod.Sync, ResourceLoadType.NormalLoad, typeof(GameObject));
        }
        if (_skinObjDict.TryGetValue(id, out var found))
            return found;
        TellOnce($"There is no template \"{name}\", so nothing is seen of the things that show it");
        return null;

        void Keep(EngineObject? asset)
        {
            if (asset is not GameObject template)
                return;
            var made = EngineObject.Copy(template);
            made.Transform.LocalPosition = made.Transform.LocalEulerAngles = Vector3.Zero;
            made.Transform.LocalScale = Vector3.One;
            _skinObjDict[id] = made;
        }
    }

    /// <summary>Lets go of moving models that nobody shows.</summary>
    public void CleanMemory()
    {
        foreach (var (id, count) in _skinMeshCountDict)
        {
            if (count > 0 || !_skinMeshAniDict.Remove(id, out var model))
                continue;
            // What draws it would go on with a model that has ended.
            if (_renderDict.Remove(id, out var render))
                render.Clear();
            _loader?.UnLoadAsset(model);
            _skinMeshCountDict.Remove(id);
        }
    }

    private GPUSkinningRenderBase? RenderOf(ObjectEntityItem entity)
    {
        if (_renderDict.TryGetValue(entity.NameId, out var render) && render.CanDraw)
            return render;
        // Just after a change of its name an entity still holds the model of the last one. It asks again when it has the new one.
        var figure = entity.SkinObj;
        EngineObject? model = entity.useSkinMesh ? _skinMeshAniDict.GetValueOrDefault(entity.NameId) : _skinObjDict.GetValueOrDefault(entity.NameId);
        if (figure is null || model == null || !ReferenceEquals(model, entity.useSkinMesh ? figure.SkinnedInfo : figure.ObjMeshInfo))
            return null;
        render ??= entity.useSkinMesh ? new GPUSkinningRender(this) : new GPUSkinningRenderBase(this);
        var camera = entity.RenderLayer == LayerDefine.UnPostProcessLayer ? E_Camera_Def.UnPostProcessCamera : E_Camera_Def.SceneCamera;
        render.Init(model, UseGPUInstancing, entity.IsLightShadow, entity.IsPlayer, entity.RenderLayer, camera);
        _renderDict.TryAdd(entity.NameId, render);
        return render;
    }

    /// <summary>Things may outlive the scene that took their common model along.</summary>
    internal void RenewModel(ObjectEntityItem entity)
    {
        entity.SkinObj?.Init(GetObjMeshByName(entity.Name));
        RenderOf(entity);
    }

    private void CountDown(int nameId)
    {
        if (_skinMeshCountDict.TryGetValue(nameId, out var count))
            _skinMeshCountDict[nameId] = Math.Max(0, count - 1);
    }

    private void ForgetModels()
    {
        foreach (var render in _renderDict.Values)
            render.Clear();
        foreach (var made in _skinObjDict.Values)
            EngineObject.Destroy(made);
        foreach (var model in _skinMeshAniDict.Values)
            _loader?.UnLoadAsset(model);
        _renderDict.Clear();
        _skinObjDict.Clear();
        _skinMeshAniDict.Clear();
        _skinMeshCountDict.Clear();
        ResourceLoader.Destroy(_loader);
        _loader = null;
    }
}
