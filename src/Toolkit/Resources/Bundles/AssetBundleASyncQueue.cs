using System.Collections.Generic;
using Quarn.Base;

namespace Brimhold.Toolkit.Resources;

/// <summary>Reads bundle files in the background, one at a time.</summary>
public class AssetBundleASyncQueue : IClear, IUpdate
{
    private readonly Queue<AssetBundleLoader> _abQueue = [];

    /// <summary>The waiting loaders by bundle.</summary>
    private readonly Dictionary<string, AssetBundleLoader> _abDict = [];

    public bool IsLoadStart { get; private set; }

    public AssetBundleLoader? CurrentLoadingLoader { get; private set; }

    public void StartABAsyncLoad() => IsLoadStart = true;

    public void EnqueueLoader(AssetBundleLoader loader)
    {
        if (loader.LoadMethod != ResourceLoadMethod.ASync)
            return;
        _abQueue.Enqueue(loader);
        _abDict[loader.AssetBundleName] = loader;
    }

    public int GetLoaderCount() => _abQueue.Count + (CurrentLoadingLoader is null ? 0 : 1);

    public virtual void Update(float deltaTime)
    {
        if (!IsLoadStart)
            return;
        if (CurrentLoadingLoader is { } current)
        {
            if (current.abRequest is { IsDone: false })
                return;
            CurrentLoadingLoader = null;
            if (current.abRequest is { } read)
                current.OnSelfABLoadComplete(read.Bundle);
            else
                AssetBundleLoader.Destroy(current); // another loader has taken the file over
        }
        // Answers to a failed load may end the whole queue.
        while (CurrentLoadingLoader is null && IsLoadStart && _abQueue.TryDequeue(out var next))
            Begin(next);
    }

    /// <summary>Cancels a load that has not begun.</summary>
    public bool StopLoadAssetBundle(string name)
    {
        if (!_abDict.TryGetValue(name, out var loader) || loader.LoadState != ResourceLoadState.Waiting)
            return false;
        loader.LoadState = ResourceLoadState.Cancel;
        return true;
    }

    public virtual void Clear()
    {
        IsLoadStart = false;
        while (_abQueue.TryDequeue(out var loader))
            AssetBundleLoader.Destroy(loader);
        _abDict.Clear();
        AssetBundleLoader.Destroy(CurrentLoadingLoader);
        CurrentLoadingLoader = null;
    }

    private void Begin(AssetBundleLoader loader)
    {
        // A later load of the same bundle may wait here, too.
        if (_abDict.TryGetValue(loader.AssetBundleName, out var listed) && listed == loader)
            _abDict.Remove(loader.AssetBundleName);
        switch (loader.LoadState)
        {
            case ResourceLoadState.None: // another loader has taken its place
                AssetBundleLoader.Destroy(loader);
                break;
            case ResourceLoadState.Cancel:
                loader.Fail();
                break;
            default:
                if (loader.StartRead())
                    CurrentLoadingLoader = loader;
                break;
        }
    }
}
