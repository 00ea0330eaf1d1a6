using System;
using System.Collections.Generic;
using System.IO;
using Brimhold.Engine;
using Brimhold.Toolkit.Resources;
using Quarn.Modular.Ioc;
using Quarn.Runtime;

namespace HexTiles;

/// <summary>
/// Brings the open map its assets: counted ones from its own bundles or from any, and scene objects from the pool. Who has
/// loaded an asset gives it back under the same name. What arrives when the map is closed already calls nobody back.
/// </summary>
public class ResLoadManager : TSingleton<ResLoadManager>
{
    private const string LOG_HEAD = "[资源加载]";

    /// <summary>What the map's bundles have, as far as maps that complete it could have it, too.</summary>
    private readonly HashSet<string> _mainAssetNameSet = new(StringComparer.OrdinalIgnoreCase);

    private readonly Dictionary<string, Loan> _configResRef = [];
    private readonly Dictionary<string, Loan> _textureResRef = [];
    private readonly Dictionary<string, Loan> _commonResRef = [];

    /// <summary>Who asked for something before the map's bundles had come.</summary>
    private readonly List<Action> waiting = [];

    private ResourceLoader? _loader;
    private AbstractResourceInfo? _mainCfgAB;
    private AbstractResourceInfo? _mainTextureAB;
    private AbstractResourceInfo? _patchCfgAB;
    private AbstractResourceInfo? _patchTextureAB;
    private string _sceneName = "";
    private string? _patchCfgMapName;
    private string? _patchTexMapName;
    private bool _isInitMap;
    private bool _bRunAssetBundle;
    private int opening;

    /// <summary>Counts the maps, so that what comes late isn't taken for the next one's.</summary>
    private int visit;

    /// <summary>How often an asset is in use, and where it came from.</summary>
    private sealed class Loan
    {
        public int Count;
        public AbstractResourceInfo? Bundle;
    }

    // Objects come back also when no map is open any more.
    private static IAssetPoolService? Pool => IoCRepository.Instance.Get<IAssetPoolService>();

    /// <summary>Opens a map. While one is open, nothing happens.</summary>
    public void InitMap(string idMap)
    {
        if (_isInitMap)
            return;
        _isInitMap = true;
        _sceneName = idMap;
        _loader ??= ResourceLoader.Create();
        _bRunAssetBundle = AssetBundleConfig.ResourceLoadMode == ResourceLoadMode.AssetBundle;
        CommonDefine.PathConfig.RunAssetBundle = _bRunAssetBundle;
        if (!_bRunAssetBundle)
            return;
        OpenMain("config", bundle => _mainCfgAB = bundle);
        OpenMain("texture", bundle => _mainTextureAB = bundle);
    }

    /// <summary>Opens the bundles of the maps that complete this one. Either may be empty. The step <see cref="LoadStepType.Prepare"/> waits for them.</summary>
    public void InitMapPatchRes(string? patchCfgMapName, string? patchTexMapName)
    {
        if (!_isInitMap)
        {
            Log.Error("{0}地图没初始化，不能提前加载Patch资源", LOG_HEAD);
            return;
        }
        (_patchCfgMapName, _patchTexMapName) = (patchCfgMapName, patchTexMapName);
        if (!_bRunAssetBundle)
            return;
        _mainAssetNameSet.Clear();
        OpenPatch(patchCfgMapName, "config", _mainCfgAB, bundle => _patchCfgAB = bundle);
        OpenPatch(patchTexMapName, "texture", _mainTextureAB, bundle => _patchTextureAB = bundle);
    }

    /// <summary>From now on everything comes from the map's own bundles.</summary>
    public void ClearPatchRes()
    {
        _patchCfgMapName = _patchTexMapName = null;
        _patchCfgAB = _patchTextureAB = null;
        _mainAssetNameSet.Clear();
    }

    /// <summary>From the configuration; the callback gets null when there is no such asset.</summary>
    public void LoadMapAssetAtPath(string name, Action<EngineObject?>? callback, ResourceLoadMethod method, Type? type) =>
        WhenOpen(() => Load(GetWorkCfgAB(name), _configResRef, name, callback, method, type, warns: true));

    public void UnLoadConfigAsset(string name, EngineObject? asset)
    {
        if (asset is not null && Return(_configResRef, name) is { } loan)
            loan.Bundle?.UnLoadeAsset(asset);
    }

    /// <summary>From the textures; the callback gets null when there is no such asset.</summary>
    public void LoadMapTextureAtPath(string name, Action<EngineObject?>? callback, ResourceLoadMethod method, Type? type) =>
        WhenOpen(() => Load(GetWorkTextureAB(name), _textureResRef, name, callback, method, type, warns: false));

    public void UnLoadTexturedAsset(string name, EngineObject? asset)
    {
        if (asset is not null && Return(_textureResRef, name) is { } loan)
            loan.Bundle?.UnLoadeAsset(asset);
    }

    /// <summary>From any bundle; the callback gets null when there is no such asset.</summary>
    public void LoadAssetAtPath<M>(string name, Action<M?>? callback, ResourceLoadMethod method) where M : EngineObject
    {
        if (_loader == null)
        {
            Log.Warn("{0}LoadAssetAtPath error:{1} as {2}", LOG_HEAD, name, typeof(M));
            callback?.Invoke(null);
            return;
        }
        var asked = visit;
        Lend(_commonResRef, name);
        _loader.LoadAsset(name, asset =>
        {
            if (IsOver(asked, name))
                return;
            var wanted = asset as M;
            if (wanted == null)
            {
                Return(_commonResRef, name);
                Log.Warn("{0}LoadAssetAtPath error:{1} as {2}", LOG_HEAD, name, typeof(M));
            }
            callback?.Invoke(wanted);
        }, method);
    }

    public void UnLoadCommonAsset(string name, EngineObject? asset)
    {
        if (asset is not null && Return(_commonResRef, name) != null)
            _loader?.UnLoadAsset(asset);
    }

    /// <summary>An instance of a template from the pool; the callback gets null when there is no such template.</summary>
    public void LoadAssetFromPool(string name, bool bAsync, Action<GameObject?>? callback)
    {
        if (Pool is not { } pool)
        {
            callback?.Invoke(null);
            return;
        }
        var asked = visit;
        pool.RequestAsset(name, bAsync, asset =>
        {
            if (IsOver(asked, name))
            {
                GiveBack(asset);
                return;
            }
            if (asset is GameObject instance && instance != null)
            {
                if (instance.GetComponent<AssetItem>() == null)
                    instance.AddComponent<AssetItem>();
                callback?.Invoke(instance);
                return;
            }
            Log.Warn(asset == null ? "{0}LoadAssetFromPool error:{1}" : "{0}LoadAssetFromPool error:{1} as {2}", LOG_HEAD, name, typeof(GameObject));
            GiveBack(asset);
            callback?.Invoke(null);
        });
    }

    /// <summary>Gives an instance back to the pool, also when no map is open any more.</summary>
    public void Recycle(GameObject? obj) => GiveBack(obj);

    /// <summary>The bundle that serves this name: what the map itself lacks comes from the one that completes it, if that is open.</summary>
    public AbstractResourceInfo? GetWorkCfgAB(string name) => Work(name, _mainCfgAB, _patchCfgAB);

    /// <inheritdoc cref="GetWorkCfgAB"/>
    public AbstractResourceInfo? GetWorkTextureAB(string name) => Work(name, _mainTextureAB, _patchTextureAB);

    /// <summary>The same file in the folder of the map that completes this one.</summary>
    public string GetPatchCfgAssetPathInEditor(string path) => path.Replace($"/{_sceneName}/", $"/{_patchCfgMapName}/");

    /// <inheritdoc cref="GetPatchCfgAssetPathInEditor"/>
    public string GetPatchTexAssetPathInEditor(string path) => path.Replace($"/{_sceneName}/", $"/{_patchTexMapName}/");

    /// <summary>Closes the map.</summary>
    public void release()
    {
        _isInitMap = false;
        visit++;
        opening = 0;
        waiting.Clear();
        ClearPatchRes();
        _mainCfgAB = _mainTextureAB = null;
        _configResRef.Clear();
        _textureResRef.Clear();
        _commonResRef.Clear();
        var loader = _loader;
        _loader = null;
        ResourceLoader.Destroy(loader);
    }

    protected override void OnDispose()
    {
        base.OnDispose();
        release();
    }

    private void Open(string map, string kind, Action<AbstractResourceInfo?> then) =>
        _loader!.LoadAssetbundle($"scene/{map}/{kind}.bundle", then, ResourceLoadMethod.Sync);

    /// <summary>A bundle that must be downloaded first comes some frames later. Until then nothing can be asked of the map.</summary>
    private void OpenMain(string kind, Action<AbstractResourceInfo?> keep)
    {
        var asked = visit;
        opening++;
        Open(_sceneName, kind, bundle =>
        {
            if (asked != visit)
                return;
            keep(bundle);
            opening--;
            // Whoever is answered may close the map, which forgets the others.
            while (opening == 0 && waiting.Count > 0)
            {
                var ask = waiting[0];
                waiting.RemoveAt(0);
                ask();
            }
        });
    }

    private void OpenPatch(string? map, string kind, AbstractResourceInfo? main, Action<AbstractResourceInfo> keep)
    {
        if (string.IsNullOrEmpty(map))
            return;
        var asked = visit;
        var proof = MapLoadStepProof.Create(LoadStepType.Prepare, $"{map}/{kind}");
        MapLoadingManager.Instance.RegisterLoadAsset(proof, 1);
        Open(map, kind, bundle =>
        {
            if (asked == visit)
                MapLoadingManager.Instance.LoadAssetFinish(proof, 1);
            MapLoadStepProof.Destroy(proof);
            if (asked != visit || bundle == null)
                return;
            keep(bundle);
            if (main is not AssetBundleInfo { Bundle: { } own })
                return;
            foreach (var name in own.AssetNames)
                _mainAssetNameSet.Add(Path.GetFileNameWithoutExtension(name));
        });
    }

    private AbstractResourceInfo? Work(string name, AbstractResourceInfo? main, AbstractResourceInfo? patch) =>
        patch == null || _mainAssetNameSet.Contains(name) ? main : patch;

    private void WhenOpen(Action ask)
    {
        if (opening > 0)
            waiting.Add(ask);
        else
            ask();
    }

    private void Load(
        AbstractResourceInfo? bundle,
        Dictionary<string, Loan> loans,
        string name,
        Action<EngineObject?>? callback,
        ResourceLoadMethod method,
        Type? type,
        bool warns)
    {
        if (bundle == null)
        {
            Log.Warn("{0}LoadMapAssetAtPath error:{1} as {2}", LOG_HEAD, name, type);
            callback?.Invoke(null);
            return;
        }
        var asked = visit;
        var loan = Lend(loans, name);
        bundle.LoadAsset(name, method, asset =>
        {
            if (IsOver(asked, name))
                return;
            if (asset != null)
            {
                loan.Bundle ??= bundle;
                if (loan.Bundle != bundle)
                    Log.Error("{0}已从{1}加载{2}，又从{3}加载)", LOG_HEAD, NameOf(loan.Bundle), name, NameOf(bundle));
            }
            else
            {
                Return(loans, name);
                if (warns)
                    Log.Warn("{0}LoadMapAssetAtPath error:{1} as {2}", LOG_HEAD, name, type);
            }
            callback?.Invoke(asset);
        }, type);
    }

    private bool IsOver(int asked, string name)
    {
        if (asked == visit)
            return false;
        Log.Debug("{0}ResLoadManager已经被析构，资源{1}加载完成", LOG_HEAD, name);
        return true;
    }

    private static string NameOf(AbstractResourceInfo bundle) => (bundle as AssetBundleInfo)?.AssetBundleName ?? "";

    /// <summary>Who still waits counts, too, or somebody who gives the asset back at once would end it for him.</summary>
    private static Loan Lend(Dictionary<string, Loan> loans, string name)
    {
        if (!loans.TryGetValue(name, out var loan))
            loans.Add(name, loan = new Loan());
        loan.Count++;
        return loan;
    }

    /// <returns>what was lent, once nobody uses it any more</returns>
    private static Loan? Return(Dictionary<string, Loan> loans, string name)
    {
        if (!loans.TryGetValue(name, out var loan) || --loan.Count > 0)
            return null;
        loans.Remove(name);
        return loan;
    }

    private static void GiveBack(EngineObject? asset)
    {
        if (asset == null)
            return;
        (asset as GameObject)?.SetActive(false);
        Pool?.RecyleAsset(asset);
    }
}
