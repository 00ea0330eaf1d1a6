using System;
using Brimhold.Engine;

namespace Brimhold.Game.Startup;

/// <summary>Loads of the usual kinds of assets. An asset of another kind answers null.</summary>
public static class ResourceLoaderExtension
{
    /// <summary>Does nothing: sprites are assets of their own and are loaded by name.</summary>
    public static void LoadMultipleSprite(this ResourceLoader loader, string resName, string spriteName, Action<Sprite?>? callback)
    {
    }

    public static void LoadAtlasSprite(this ResourceLoader loader, string atlasName, string spriteName, Action<Sprite?>? callback) => throw new NotImplementedException();

    public static void LoadAnimationClip(this ResourceLoader loader, string name, Action<AnimationClip?>? callback) => throw new NotImplementedException();

    public static void LoadAnimatorController(this ResourceLoader loader, string name, Action<AnimatorController?>? callback) => throw new NotImplementedException();

    public static void LoadSkeletonData(this ResourceLoader loader, string name, Action<SkeletonData?>? callback) => throw new NotImplementedException();

    public static void LoadAsset(this ResourceLoader loader, string name, Action<EngineObject?>? callback, bool aSync) => throw new NotImplementedException();

    /// <param name="async">A <see cref="ResourceLoadMethod"/>.</param>
    public static void LoadUI(this ResourceLoader loader, string name, Component? parent, Action<GameObject?>? callback, int async = 2) => throw new NotImplementedException();

    /// <inheritdoc cref="LoadUI"/>
    public static void LoadTextAsset(this ResourceLoader loader, string name, Action<TextAsset?>? callback, int async = 2) => throw new NotImplementedException();
}
