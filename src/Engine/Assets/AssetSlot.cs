using System;
using System.IO;
using System.Threading.Tasks;
using Brimhold.Formats.Bundles;

namespace Brimhold.Engine;

/// <summary>
/// One asset of an open bundle. Its object is built when somebody first asks, on the main thread; reading, inflating and
/// decoding may have happened in the background by then.
/// </summary>
internal sealed class AssetSlot(Bundle bundle, BundleEntry entry)
{
    private EngineObject? loaded;
    private WeakReference? resting;
    private EarlyRead? preparing;
    private AssetKind? kind;
    private bool loading;
    private bool failed;

    public Bundle Bundle => bundle;

    public BundleEntry Entry => entry;

    /// <summary>The next asset of the same name, in this bundle or in one that was opened later.</summary>
    public AssetSlot? Next { get; set; }

    /// <summary>The asset can't be built. That has been logged, and it isn't tried again until the asset is released.</summary>
    public bool HasFailed => failed;

    public bool IsPrepared => preparing is not null;

    public EngineObject? Loaded => loaded is { destroyed: false } ? loaded : null;

    /// <summary>Whether the asset can be had as that class. Scenes can't be had as any.</summary>
    public bool Is(Type wanted) => Kind.Type is { } type && wanted.IsAssignableFrom(type);

    private AssetKind Kind
    {
        get
        {
            if (kind is null)
            {
                kind = AssetKind.Of(entry.Kind);
                if (kind.Type is null && entry.Kind != AssetKinds.Scene)
                    EngineLog.Error($"{this} needs the class {entry.Kind}, which doesn't exist");
            }
            return kind;
        }
    }

    /// <summary>Starts the part of the work that needs no main thread.</summary>
    public Task Prepare()
    {
        if (failed || Loaded is not null)
            return Task.CompletedTask;
        var prepare = AssetKind.PreparationOf(entry.Kind);
        preparing ??= new EarlyRead(() => Read(prepare));
        return preparing.Task;
    }

    /// <summary>Lets go of prepared data that nobody has asked for.</summary>
    public void Forget()
    {
        if (!loading)
            preparing = null;
    }

    /// <returns>null, after one logged line, when the asset can't be built.</returns>
    public EngineObject? Load()
    {
        if (Loaded is { } ready)
            return ready;
        if (failed)
            return null;
        // Assets may name each other in a circle; whoever comes round again gets what exists so far.
        if (loading)
            return loaded;
        loading = true;
        try
        {
            var data = preparing is null ? Read(AssetKind.PreparationOf(entry.Kind)) : preparing.Result;
            if (data is not null)
                loaded = Kind.Build(this, data);
            // Built-in resources are found by path and bear the file's name alone; shaders are named by their text.
            if (loaded is not null and not Shader)
                loaded.Name = entry.Name[(entry.Name.LastIndexOf('/') + 1)..];
            (loaded as DataAsset)?.Enable();
        }
        catch (DamagedBundleException e)
        {
            Drop();
            EngineLog.Error($"{this} is damaged: {e.Message}");
        }
        catch (Exception e)
        {
            Drop();
            EngineLog.Exception(e, $"loading {this}");
        }
        finally
        {
            preparing = null;
            loading = false;
            failed = Loaded is null;
        }
        return loaded;
    }

    /// <summary>Makes the object known before it is complete, so that others can point to it.</summary>
    public void Publish(EngineObject half) => loaded = half;

    /// <summary>Ends the object: every reference to it equals null now.</summary>
    public void Drop()
    {
        EngineObject.DestroyNow(loaded);
        loaded = null;
        failed = false;
    }

    /// <summary>Leaves the object to those who use it, until <see cref="Wake"/> takes it back if there were any.</summary>
    public void Rest()
    {
        if (loading || Loaded is not { } asset || (asset.Flags & ObjectFlags.KeepWhenUnused) != 0)
            return;
        resting = new WeakReference(asset);
        loaded = null;
    }

    public void Wake()
    {
        loaded ??= (EngineObject?)resting?.Target;
        resting = null;
    }

    public FieldReader Reader() => new(bundle.Shapes, ToString) { Home = bundle };

    /// <summary>The raw data of a scene, which becomes a tree of its own each time.</summary>
    public byte[] TakeData()
    {
        var data = preparing is null ? Read(AssetKind.PreparationOf(entry.Kind)) : preparing.Result;
        preparing = null;
        return (byte[]?)data ?? throw new DamagedBundleException("it can't be read");
    }

    public override string ToString() => $"\"{entry.Name}\" in {bundle.File.Path}";

    private object? Read(Func<byte[], PackedNames, object?> prepare)
    {
        try
        {
            return prepare(bundle.File.Read(entry), bundle.File.Names);
        }
        catch (ObjectDisposedException)
        {
            // The bundle was closed while the load was under way.
            return null;
        }
        catch (Exception e) when (e is DamagedBundleException or IOException)
        {
            EngineLog.Error($"{this} can't be read: {e.Message}");
            return null;
        }
    }
}
