using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>An open bundle file. Its assets are built when they are asked for, and once.</summary>
public sealed class Bundle : EngineObject
{
    private Bundle() { }

    public IReadOnlyList<string> AssetNames => [];

    public EngineObject? MainAsset => null;

    /// <returns>null, with one logged line, when the file is missing or no bundle.</returns>
    public static Bundle? Open(string path, long offset = 0) => null;

    public static BundleOperation OpenAsync(string path, long offset = 0) => new();

    public T? Load<T>(string name) where T : EngineObject => (T?)Load(name, typeof(T));

    public EngineObject? Load(string name, Type type) => null;

    public AssetOperation LoadAsync<T>(string name) where T : EngineObject => LoadAsync(name, typeof(T));

    public AssetOperation LoadAsync(string name, Type type) => new();

    public EngineObject[] LoadAll() => [];

    public T[] LoadAll<T>() where T : EngineObject => [];

    /// <summary>Forgets one loaded asset: it equals null from now on, and the next load builds it anew.</summary>
    public void Release(EngineObject? asset) { }

    /// <summary>Closes the file. Loaded assets live on unless <paramref name="withObjects"/> is set.</summary>
    public void Unload(bool withObjects) { }
}

public sealed class BundleOperation : Operation
{
    /// <summary>The opened bundle; asking before the end finishes the opening at once. null when it failed.</summary>
    public Bundle? Bundle => null;
}

public sealed class AssetOperation : Operation
{
    /// <summary>The loaded asset; null while the load runs, and when there is none of that name and kind.</summary>
    public EngineObject? Asset => null;
}
