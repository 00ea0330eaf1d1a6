using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using Brimhold.Formats.Bundles;

namespace Brimhold.Engine;

/// <summary>
/// An open bundle file. Its assets are built when they are asked for, and once: asking again gives the same object.
/// Assets that they refer to are looked up by name, in this bundle first and then in all others that are open.
/// </summary>
public sealed class Bundle : EngineObject
{
    private readonly AssetSlot[] slots;

    internal Bundle(BundleFile file)
    {
        File = file;
        Name = Path.GetFileName(file.Path);
        Shapes = new ShapeLinks(file.Names);
        slots = Array.ConvertAll(file.Entries, e => new AssetSlot(this, e));
        Assets.Add(slots);
    }

    /// <summary>In stored order. A picture is there twice, as a texture and as a sprite, but its name is told once.</summary>
    public IReadOnlyList<string> AssetNames => field ??= [.. slots.Select(s => s.Entry.Name).Distinct()];

    /// <summary>The first asset.</summary>
    public EngineObject? MainAsset => slots.FirstOrDefault(s => s.Is(typeof(EngineObject)))?.Load();

    internal BundleFile File { get; }

    internal ShapeLinks Shapes { get; }

    /// <param name="offset">Where in the file the bundle begins.</param>
    /// <returns>null, with one logged line, when the file is missing or no sound bundle.</returns>
    [HiddenFromScripts]
    public static Bundle? Open(string path, long offset = 0) => OpenFile(path, offset) is { } file ? new Bundle(file) : null;

    [HiddenFromScripts]
    public static BundleOperation OpenAsync(string path, long offset = 0) => new(path, offset);

    public T? Load<T>(string name) where T : EngineObject => (T?)Load(name, typeof(T));

    /// <returns>null when the bundle has no asset of exactly that name and kind; a derived kind will do.</returns>
    public EngineObject? Load(string name, Type type) => Find(name, type)?.Load();

    public AssetOperation LoadAsync<T>(string name) where T : EngineObject => LoadAsync(name, typeof(T));

    public AssetOperation LoadAsync(string name, Type type) => new(Find(name, type) is { } slot ? [slot] : []);

    /// <summary>All assets in stored order.</summary>
    public EngineObject[] LoadAll() => LoadAll<EngineObject>();

    public T[] LoadAll<T>() where T : EngineObject => [.. slots.Where(s => s.Is(typeof(T))).Select(s => s.Load()).OfType<T>()];

    public AssetOperation LoadAllAsync() => new(Array.FindAll(slots, s => s.Is(typeof(EngineObject))));

    /// <summary>Ends one loaded asset: it equals null from now on, and the next load builds it anew.</summary>
    public void Release(EngineObject? asset)
    {
        if (asset is not null)
            Array.Find(slots, s => ReferenceEquals(s.Loaded, asset))?.Drop();
    }

    /// <summary>Closes the file. Loaded assets live on unless <paramref name="withObjects"/> is set; then they equal null.</summary>
    public void Unload(bool withObjects)
    {
        if (IsDestroyed)
            return;
        Assets.Remove(slots);
        if (withObjects)
        {
            foreach (var slot in slots)
                slot.Drop();
        }
        DestroyNow(this);
    }

    protected override void OnRelease() => File.Dispose();

    /// <summary>May run on any thread.</summary>
    internal static BundleFile? OpenFile(string path, long offset)
    {
        try
        {
            return BundleFile.Open(path, offset);
        }
        catch (Exception e) when (e is DamagedBundleException or IOException or UnauthorizedAccessException or ArgumentException)
        {
            EngineLog.Error($"The bundle {path} can't be opened: {e.Message}");
            return null;
        }
    }

    private AssetSlot? Find(string name, Type type)
    {
        RequireAlive();
        return Assets.Find(name, type, s => ReferenceEquals(s.Bundle, this));
    }
}
