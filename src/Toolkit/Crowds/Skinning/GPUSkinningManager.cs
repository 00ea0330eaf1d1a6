using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Crowds;
using Brimhold.Toolkit.Render;
using Brimhold.Toolkit.Resources;
using Quarn.Modular;
using Quarn.Modular.Ioc;
using Quarn.Runtime.Collections;

namespace Game.GPUSkinning;

/// <summary>
/// Owns all that is drawn in crowds. Each thing is an entity with a number; all that show the same model are drawn together.
/// What is asked about an unknown number is ignored.
/// </summary>
public partial class GPUSkinningManager : UpdateModule
{
    /// <summary>The most copies in one draw.</summary>
    public const int MaxInstancedNum = Draw.MaxCopies;

    // What shaders call the values of each copy.
    public static int MpbVtfSkinFrameVector4ID;
    public static int MpbVector4PropertyID;
    public static int MpbFloatPropertyID;

    public static bool UseGPUInstancing;

    /// <summary>While it is off nothing is drawn, though time goes on.</summary>
    public static bool UseGPUSkinning = true;

    private static readonly Dictionary<string, int> _nameDict = new(163);

    /// <summary>Hundreds may miss the same thing, which is told once.</summary>
    private static readonly HashSet<string> told = [];

    /// <summary>Told with the number of an entity whose time is over.</summary>
    public Action<int>? LuaEntityTimeEnd;

    private readonly Dictionary<int, ObjectEntityItem> _entityDict = [];
    private readonly HashSet<int> _entityUpdateDict = [];

    /// <summary>What was said last of each entity while all are updated: that it is to be in the future, or that it isn't.</summary>
    private readonly HashSet<int> _pendingAddUpdates = [], _pendingRemoveUpdates = [];
    private bool _isUpdating;

    /// <summary>Grows when all names lose their numbers.</summary>
    internal static int NamesVersion { get; private set; }

    /// <summary>Names of models and movements have numbers from 1 on, which last as long as the game.</summary>
    /// <returns>-1 without a name</returns>
    public static int GetNameId(string? name)
    {
        if (string.IsNullOrEmpty(name))
            return -1;
        if (!_nameDict.TryGetValue(name, out var id))
            _nameDict.Add(name, id = _nameDict.Count + 1);
        return id;
    }

    internal static void TellOnce(string fault)
    {
        if (told.Add(fault))
            EngineLog.Error(fault);
    }

    /// <param name="blightShadow">Whether it casts a shadow. All with the same model do as the first of them.</param>
    public ObjectEntityItem CreateObjectEntity(bool blightShadow) => Create<ObjectEntityItem>(blightShadow);

    public ModelEntityItem CreateModelEntity() => Create<ModelEntityItem>(false);

    /// <inheritdoc cref="CreateObjectEntity"/>
    public ResCollectionEntitytItem CreateResCollectEntity(bool blightShadow) => Create<ResCollectionEntitytItem>(blightShadow);

    public void RemoveObjectEntity(int id)
    {
        if (!_entityDict.TryGetValue(id, out var entity))
            return;
        ClassPoolMgr.Recycle(entity);
        _entityDict.Remove(id);
    }

    public void RemoveResCollectEntity(int id) => RemoveObjectEntity(id);

    public void RemoveModelEntity(int id)
    {
        if (GetEntity(id) is { } entity)
            CountDown(entity.NameId);
        RemoveObjectEntity(id);
    }

    public void RemoveBattleEntity(int id) => RemoveModelEntity(id);

    public ObjectEntityItem? GetEntity(int id) => _entityDict.GetValueOrDefault(id);

    public GPUSkinObject? GetEntitySkinObj(int id) => GetEntity(id)?.SkinObj;

    public void AddUpdate(int id)
    {
        if (!_isUpdating)
        {
            _entityUpdateDict.Add(id);
            return;
        }
        _pendingAddUpdates.Add(id);
        _pendingRemoveUpdates.Remove(id);
    }

    public void RemoveUpdate(int id)
    {
        if (!_isUpdating)
        {
            _entityUpdateDict.Remove(id);
            return;
        }
        _pendingRemoveUpdates.Add(id);
        _pendingAddUpdates.Remove(id);
    }

    public void SetLuaEntityTimeEnd(Action<int>? callback) => LuaEntityTimeEnd = callback;

    public void CallLuaEntityTimeEnd(int id) => LuaEntityTimeEnd?.Invoke(id);

    protected override void OnInit()
    {
        UseGPUInstancing = GraphicsFeatures.Instancing;
        MpbVtfSkinFrameVector4ID = Shader.PropertyId(UseGPUInstancing ? SkinnedMeshAnimation.FrameInfoPropertyName : "FramePrecent");
        MpbVector4PropertyID = Shader.PropertyId("Gpu_Instanced_Vector4_Param");
        MpbFloatPropertyID = Shader.PropertyId("Gpu_Instanced_Float_Param");
    }

    protected override void OnStart() => _loader = ResourceLoader.Create();

    protected override void OnUpdate(float deltaTime)
    {
        UpdateEntities(deltaTime);
        if (!UseGPUSkinning || !CameraMgr.Instance.IsSceneRender())
            return;
        foreach (var render in _renderDict.Values)
            render.OnRender(UseGPUInstancing);
    }

    protected override void OnEnd()
    {
        LuaEntityTimeEnd = null;
        foreach (var entity in _entityDict.Values)
            entity.ClearByForeach();
        _entityDict.Clear();
        _entityUpdateDict.Clear();
        ForgetModels();
        _nameDict.Clear();
        NamesVersion++;
        told.Clear();
        UseGPUSkinning = true;
    }

    protected override void OnDispose() => IoCRepository.Instance.UnBind<GPUSkinningManager>();

    private void UpdateEntities(float deltaTime)
    {
        _isUpdating = true;
        try
        {
            foreach (var id in _entityUpdateDict)
                GetEntity(id)?.Update(deltaTime);
        }
        finally
        {
            // Also after a callback that has failed: else nothing would ever join or leave again.
            _isUpdating = false;
            _entityUpdateDict.UnionWith(_pendingAddUpdates);
            _entityUpdateDict.ExceptWith(_pendingRemoveUpdates);
            _pendingAddUpdates.Clear();
            _pendingRemoveUpdates.Clear();
        }
    }

    private T Create<T>(bool shadow) where T : ObjectEntityItem, new()
    {
        var entity = ClassPoolMgr.AutoCreate<T>();
        entity.Init(UseGPUSkinning, UseGPUInstancing);
        entity.IsLightShadow = shadow;
        _entityDict[entity.GetHashCode()] = entity;
        return entity;
    }
}
