using System;
using Brimhold.Engine;
using Quarn.Modular.Ioc;

namespace Brimhold.Toolkit.Resources;

/// <summary>Loads of the usual kinds of assets. A missing asset, or one of another kind, answers null.</summary>
public static class ResourceLoaderExtension
{
    /// <summary>Does nothing: sprites are assets of their own and are loaded by name.</summary>
    public static void LoadMultipleSprite(this ResourceLoader loader, string resName, string spriteName, Action<Sprite?>? callback)
    {
    }

    public static void LoadAtlasSprite(this ResourceLoader loader, string atlasName, string spriteName, Action<Sprite?>? callback) =>
        Load<SpriteAtlas>(loader, atlasName, atlas => callback?.Invoke(atlas?.Find(spriteName)));

    public static void LoadAnimationClip(this ResourceLoader loader, string name, Action<AnimationClip?>? callback) => Load(loader, name, callback);

    public static void LoadAnimatorController(this ResourceLoader loader, string name, Action<AnimatorController?>? callback) => Load(loader, name, callback);

    public static void LoadSkeletonData(this ResourceLoader loader, string name, Action<SkeletonData?>? callback) => Load(loader, name, callback);

    /// <param name="async">A <see cref="ResourceLoadMethod"/>.</param>
    public static void LoadTextAsset(this ResourceLoader loader, string name, Action<TextAsset?>? callback, int async = 2) => Load(loader, name, callback, async);

    /// <inheritdoc cref="LoadTextAsset"/>
    public static void LoadVideoClip(this ResourceLoader loader, string name, Action<VideoClip?>? callback, int async = 2) => Load(loader, name, callback, async);

    public static void LoadAsset(this ResourceLoader loader, string name, Action<EngineObject?>? callback, bool aSync) =>
        loader.LoadAsset(name, callback, aSync ? ResourceLoadMethod.ASync : ResourceLoadMethod.Sync);

    /// <summary>Gives a living instance of a template, which may have been waiting in a pool.</summary>
    /// <inheritdoc cref="LoadTextAsset"/>
    public static void LoadUI(this ResourceLoader loader, string name, Component? parent, Action<GameObject?>? callback, int async = 2)
    {
        if (IoCRepository.Instance.Get<IAssetPoolService>()?.PopPreloadGO(name) is { } idle)
        {
            idle.Transform.SetParent(parent != null ? parent.Transform : null, false);
            idle.Name = name;
            idle.CustomSetActive(true);
            callback?.Invoke(idle);
            return;
        }
        loader.LoadAsset(name, asset => callback?.Invoke((asset as GameObject).InstantiateEx(parent ? parent.GameObject : null)), (ResourceLoadMethod)async);
    }

    private static void Load<T>(ResourceLoader loader, string name, Action<T?>? callback, int method = (int)ResourceLoadMethod.ASync) where T : EngineObject =>
        loader.LoadAsset(name, asset => callback?.Invoke(asset as T), (ResourceLoadMethod)method, ResourceLoadType.NormalLoad, typeof(T));
}
