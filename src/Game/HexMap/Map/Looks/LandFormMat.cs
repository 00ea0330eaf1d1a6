using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Resources;
using Brimhold.Toolkit.Settings;
using Quarn.Modular.Ioc;
using Quarn.Runtime;

namespace HexTiles;

/// <summary>
/// Dresses an object for the ground it stands on: each of its listed renderers gets the material's variant for that landform. The
/// object's children stay hidden until all materials are there.
/// </summary>
public class LandFormMat : Behaviour, IBeginsAnew
{
    private const int NoKey = -1;

    /// <summary>The landform that it starts with, for each who borrows it, unless it was told one before.</summary>
    public int initKey;

    public List<LandFormMatItem?> unionItems = [];

    /// <summary>What each renderer has borrowed from the pool.</summary>
    private readonly Dictionary<Renderer, Material> _dicMaterials = [];

    private int _total, _finish, _activeKey = NoKey, _nextKey = NoKey;
    private bool _bRunning, _bLoad;
    private Action? _finishCallback;

    /// <summary>Counts the changes: materials may arrive long after theirs has ended.</summary>
    private int change;

    /// <summary>The frame in which somebody told it a landform.</summary>
    private int toldIn;

    private static IAssetPoolService? AssetPool => IoCRepository.Instance.Get<IAssetPoolService>();

    /// <summary>Changes to a <see cref="MapLandformType"/>. Ignored while a change is running.</summary>
    /// <param name="cb">Called when all materials are there; not called for a refused key.</param>
    public void RunUnion(int key, Action? cb)
    {
        if (_bRunning || !IsLandform(key))
            return;
        toldIn = Time.FrameCount;
        if (unionItems.Count == 0)
        {
            cb?.Invoke();
            return;
        }
        _finishCallback = cb;
        Run(key);
    }

    /// <summary>Changes to a <see cref="MapLandformType"/>. While a change is running the last key waits for its end.</summary>
    public void ChangeUnionKey(int key)
    {
        if (!IsLandform(key))
            return;
        toldIn = Time.FrameCount;
        if (_bRunning)
            _nextKey = key;
        else if (LookOf(key) == _activeKey)
            TellFinish();
        else
            RunUnion(key, null);
    }

    /// <summary>Gives all materials back. Whoever waits for a change is told by the next one.</summary>
    public void Clear()
    {
        change++;
        (_total, _finish, _activeKey, _nextKey) = (0, 0, NoKey, NoKey);
        (_bRunning, _bLoad) = (false, false);
        foreach (var item in unionItems)
            item?.Clear();
        GiveBack();
    }

    public void SetChildrenVisible(bool visible)
    {
        foreach (var child in Transform)
            child.CustomSetActive(visible);
    }

    /// <summary>One more renderer is dressed, or can't be.</summary>
    public void FinishCount()
    {
        if (_bRunning && ++_finish >= _total)
            OnFinish();
    }

    /// <returns>Nothing for a number that is no landform.</returns>
    public string GetLandFormAssetName(string assetName, MapLandformType type) => SuffixOf(type) is { } suffix ? assetName + suffix : "";

    /// <summary>The same for the path of a material's file.</summary>
    public static string GetLandFormAssetPathByEditor(string assetPath, MapLandformType type)
    {
        var end = assetPath.LastIndexOf(".mat", StringComparison.Ordinal);
        if (end < 0)
        {
            Log.Error("材质路径{0}解析错误", assetPath);
            return "";
        }
        return SuffixOf(type) is { } suffix ? assetPath.Insert(end, suffix) : "";
    }

    protected override void Start()
    {
        if (!_bLoad)
            RunUnion(initKey, null);
    }

    void IBeginsAnew.BeginAnew()
    {
        // It was lent in the frame before this one.
        if (toldIn < Time.FrameCount - 1)
            ChangeUnionKey(initKey);
    }

    protected override void OnDestroy() => Clear();

    private static string? SuffixOf(MapLandformType type) => type switch
    {
        MapLandformType.GreenLand or MapLandformType.SandLand => "",
        MapLandformType.SnowLand => "_snow",
        MapLandformType.GuideIsland => "_island",
        MapLandformType.BattleReplay => "_battle",
        _ => null,
    };

    private static bool IsLandform(int key)
    {
        if (key >= (int)MapLandformType.End)
            Log.Error("地貌类型key值({0})范围错误", key);
        return key is >= 0 and < (int)MapLandformType.End;
    }

    /// <summary>Sand wears what green land does.</summary>
    private static int LookOf(int key) => key == (int)MapLandformType.SandLand ? (int)MapLandformType.GreenLand : key;

    private void Run(int key)
    {
        foreach (var item in unionItems)
        {
            // What nobody has dressed yet keeps its own material until the first one arrives.
            if (item is { IsLoad: true })
                item.Clear();
        }
        GiveBack();
        (_activeKey, _nextKey, _total, _finish) = (LookOf(key), NoKey, unionItems.Count, 0);
        (_bRunning, _bLoad) = (true, true);
        var current = ++change;
        foreach (var item in unionItems.ToArray())
        {
            // Whoever was told of the end may have cleared it or begun the next change.
            if (current != change)
                return;
            if (item is { meshRenderer.IsDestroyed: false })
            {
                SetChildrenVisible(false);
                Request(item, current);
                continue;
            }
            if (item is null)
                Log.Error("预制体{0}地貌动态材质有空节点", Name);
            else
                Log.Error("预制体{0}节点{1}没有对应MeshRenderer", Name, item.assetName);
            FinishCount();
        }
    }

    private void Request(LandFormMatItem item, int current)
    {
        var name = GetLandFormAssetName(item.assetName, (MapLandformType)_activeKey);
        if (AssetPool is { } pool)
            pool.RequestAsset(name, true, material => Dress(item, material, current), typeof(Material));
        else
            Dress(item, null, current);
    }

    private void Dress(LandFormMatItem item, EngineObject? arrived, int asked)
    {
        if (asked != change)
        {
            AssetPool?.RecyleAsset(arrived);
            return;
        }
        if (arrived == null)
        {
            Log.Error("LandFormMat RequestAsset Error! AssetName={0} Type{1}", item.assetName, _activeKey);
        }
        else if (arrived is Material material && item.meshRenderer is { IsDestroyed: false } renderer && _dicMaterials.TryAdd(renderer, material))
        {
            item.IsLoad = true;
            material.Name = material.Name.Replace("(Clone)", "");
            renderer.SharedMaterial = material;
        }
        else
        {
            AssetPool?.RecyleAsset(arrived);
        }
        FinishCount();
    }

    private void OnFinish()
    {
        _bRunning = false;
        if (_nextKey != NoKey && LookOf(_nextKey) != _activeKey)
        {
            Run(_nextKey);
            return;
        }
        _nextKey = NoKey;
        SetChildrenVisible(true);
        GraphicQualitySetting.SetItemShadow(GameObject, true);
        TellFinish();
    }

    private void TellFinish()
    {
        var told = _finishCallback;
        _finishCallback = null;
        told?.Invoke();
    }

    private void GiveBack()
    {
        foreach (var material in _dicMaterials.Values)
            AssetPool?.RecyleAsset(material);
        _dicMaterials.Clear();
    }
}

/// <summary>One renderer whose material follows the landform.</summary>
[Serializable]
public class LandFormMatItem
{
    /// <summary>The material's name on green land; those of other landforms add to it.</summary>
    public string assetName = "";

    public Renderer? meshRenderer;

    /// <summary>Known to authors' tools only.</summary>
    public string assetGuid = "";

    private bool _isLoad;

    /// <summary>Whether it is dressed; until then its object is hidden.</summary>
    public bool IsLoad
    {
        get => _isLoad;
        set
        {
            _isLoad = value;
            if (meshRenderer)
                meshRenderer.GameObject.CustomSetActive(value);
        }
    }

    public void Clear()
    {
        IsLoad = false;
        if (meshRenderer)
            meshRenderer.SharedMaterial = null;
    }
}
