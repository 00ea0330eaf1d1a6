using System.Collections.Generic;
using System.Diagnostics.CodeAnalysis;
using System.IO;
using System.Linq;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Resources;

// The open bundles, and how those that nobody uses are closed.
public partial class AssetBundleModule
{
    /// <summary>The open bundles by name, for each load type.</summary>
    private readonly Dictionary<string, AssetBundleInfo>[] _allLoadedABInfoDict = [[], [], []];

    /// <summary>Bundles about to be closed, the next one last. Empty between two calls.</summary>
    private readonly List<AssetBundleInfo> _unusedABInfoList = [];

    /// <summary>Milliseconds since the last search for unused bundles.</summary>
    private float _checkAssetTime;

    public virtual void UnloadAllUnsedPreLoadedAssetBundle() => CloseUnused(ResourceLoadType.PreLoad);

    public virtual void UnloadAllUnsedNormalLoadedAssetBundle() => CloseUnused(ResourceLoadType.NormalLoad);

    public virtual void ForceUnloadSpecificResource(string assetBundleName)
    {
        if (!TryGetLoadedABType(assetBundleName, out var type, out var info))
            return;
        var waiting = info.LoadCompleteCallBack;
        info.LoadCompleteCallBack = null;
        Close(info, type);
        Callers.Answer(waiting, null);
    }

    public bool TryGetLoadedABType(string abName, out ResourceLoadType type, [NotNullWhen(true)] out AssetBundleInfo? abi)
    {
        for (type = ResourceLoadType.NormalLoad; type <= ResourceLoadType.PermanentLoad; type++)
        {
            if (_allLoadedABInfoDict[(int)type].TryGetValue(abName, out abi))
                return true;
        }
        (type, abi) = (ResourceLoadType.NormalLoad, null);
        return false;
    }

    public IReadOnlyDictionary<string, AssetBundleInfo>? GetSpecificLoadTypeMap(ResourceLoadType loadType) =>
        (uint)loadType < (uint)_allLoadedABInfoDict.Length ? _allLoadedABInfoDict[(int)loadType] : null;

    public int GetUnusedABNumber(ResourceLoadType loadType)
    {
        var count = 0;
        foreach (var info in _allLoadedABInfoDict[(int)loadType].Values)
            count += info.IsUnused() ? 1 : 0;
        return count;
    }

    /// <summary>Closes everything that nobody uses, however long it was to stay open.</summary>
    public void CleanMemory()
    {
        CloseUnused(ResourceLoadType.NormalLoad);
        CloseUnused(ResourceLoadType.PreLoad);
        CloseUnused(ResourceLoadType.PermanentLoad);
        CloseUnneeded();
    }

    public void ShowDetailMemory(StreamWriter? writer)
    {
        if (writer is null)
            return;
        writer.WriteLine(">>>>>> AssetBundleModule Info Begin <<<<<<");
        writer.WriteLine("....AssetBundleInfo");
        for (var type = ResourceLoadType.NormalLoad; type <= ResourceLoadType.PermanentLoad; type++)
        {
            writer.WriteLine("......AssetbundleInfo {0}", type);
            foreach (var (name, info) in _allLoadedABInfoDict[(int)type])
                writer.WriteLine("  AssetBundle: {0},  count: {1}, LastUseTime:{2}", name, info.RefCount, info.LastUseTime);
        }
        writer.WriteLine("....AssetBundleLoader");
        foreach (var (name, loader) in _loadingABTaskDict)
            writer.WriteLine("   Loading AssetBundle: {0}, LoadMethod:{1}, LoadType:{2}, LoadState:{3}", name, loader.LoadMethod, loader.LoadType, loader.LoadState);
        writer.WriteLine(">>>>>> AssetBundleModule Info End <<<<<<");
    }

    /// <summary>Closes a few of the bundles that have not been used for longest, but never while others are being opened.</summary>
    private void _checkUnuseAssetBundle(float deltaTime)
    {
        _checkAssetTime += deltaTime * 1000;
        if (!AssetBundleConfig.EnableABRecyclingUnloadUnsed || _checkAssetTime < AssetBundleConfig.CheckUnsedABTimeInterval || _loadingABTaskDict.Count > 0)
            return;
        _checkAssetTime = 0;
        var now = (float)Time.GameTime;
        foreach (var info in _allLoadedABInfoDict[(int)ResourceLoadType.NormalLoad].Values)
        {
            if (now - info.LastUseTime > AssetBundleConfig.ABMinimumLifeTime && info.IsUnused())
                _unusedABInfoList.Add(info);
        }
        _checkLoadResourceByUseInfo(ResourceLoadType.PreLoad, now);
        _checkLoadResourceByUseInfo(ResourceLoadType.PermanentLoad, now);
        _unusedABInfoList.Sort(static (a, b) => b.LastUseTime.CompareTo(a.LastUseTime));
        CloseListed(ResourceLoadType.NormalLoad, AssetBundleConfig.MaxUnloadABNumberPerFrame);
    }

    /// <summary>What was to stay open and has not been used for long becomes a bundle like any other.</summary>
    private void _checkLoadResourceByUseInfo(ResourceLoadType type, float now)
    {
        foreach (var info in _allLoadedABInfoDict[(int)type].Values)
        {
            if (now - info.LastUseTime <= AssetBundleConfig.CheckUpdateLoadTypeTimeInterval || !info.IsUnused())
                continue;
            // Removing doesn't disturb the walk.
            Move(info, type, ResourceLoadType.NormalLoad);
            info.LastUseTime = now;
        }
    }

    /// <summary>Closes what is only held by bundles that nobody uses. Those that need each other would hold each other for ever.</summary>
    private void CloseUnneeded()
    {
        List<AssetBundleInfo> open = [.. _allLoadedABInfoDict.SelectMany(all => all.Values)];
        var holders = open.SelectMany(info => info.Needed).CountBy(info => info).ToDictionary();
        HashSet<AssetBundleInfo> used = [];
        Stack<AssetBundleInfo> found = new(open.Where(info => info.IsAwaited || !info.IsUnused(holders.GetValueOrDefault(info))));
        while (found.TryPop(out var info))
        {
            if (!used.Add(info))
                continue;
            foreach (var needed in info.Needed)
                found.Push(needed);
        }
        CloseExcept(used);
    }

    private void CloseUnused(ResourceLoadType type)
    {
        foreach (var info in _allLoadedABInfoDict[(int)type].Values)
        {
            if (info.IsUnused())
                _unusedABInfoList.Add(info);
        }
        CloseListed(type, int.MaxValue);
    }

    private void CloseListed(ResourceLoadType type, int limit)
    {
        // Those who waited for an asset are answered meanwhile. They may use other bundles of the list, or close them.
        for (; limit > 0 && _unusedABInfoList.Count > 0; limit--)
        {
            var info = _unusedABInfoList[^1];
            _unusedABInfoList.RemoveAt(_unusedABInfoList.Count - 1);
            if (_allLoadedABInfoDict[(int)type].GetValueOrDefault(info.AssetBundleName) == info && info.IsUnused())
                Close(info, type);
        }
        _unusedABInfoList.Clear();
    }

    private void CloseExcept(HashSet<AssetBundleInfo> used)
    {
        for (var type = ResourceLoadType.NormalLoad; type <= ResourceLoadType.PermanentLoad; type++)
        {
            foreach (var info in (AssetBundleInfo[])[.. _allLoadedABInfoDict[(int)type].Values.Except(used)])
                Close(info, type);
        }
    }

    private void Close(AssetBundleInfo info, ResourceLoadType type)
    {
        // An answer during another closing may have closed it already.
        if (_allLoadedABInfoDict[(int)type].Remove(info.AssetBundleName))
            info.Dispose();
    }

    private void Move(AssetBundleInfo info, ResourceLoadType from, ResourceLoadType to)
    {
        _allLoadedABInfoDict[(int)from].Remove(info.AssetBundleName);
        _allLoadedABInfoDict[(int)to].Add(info.AssetBundleName, info);
    }
}
