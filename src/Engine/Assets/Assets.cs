using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using Brimhold.Formats.Bundles;
using Brimhold.Formats.Content;

namespace Brimhold.Engine;

/// <summary>The assets of all open bundles, in one name space.</summary>
[HiddenFromScripts]
public static class Assets
{
    /// <summary>The first asset of each name; others of the same name follow it in order of opening.</summary>
    private static readonly Dictionary<string, AssetSlot> byName = [];

    /// <summary>
    /// Opens a content folder as authors keep it, as if it were one packed bundle. For tests and tools: everything is read anew
    /// each time. Faults in the content are logged.
    /// </summary>
    public static Bundle OpenLoose(string folder)
    {
        var library = ContentLibrary.Read(folder);
        var isBuiltIn = library.Assets.ToLookup(a => a.File.StartsWith(BundlePlan.BuiltInFolder + "/", StringComparison.Ordinal));
        if (isBuiltIn[true].Any())
            BuiltIn.Use(Pack(isBuiltIn[true], folder + "/" + BundlePlan.BuiltInFolder, library.Faults));
        var bundle = Pack(isBuiltIn[false], folder, library.Faults);
        foreach (var fault in library.Faults)
            EngineLog.Error(fault.ToString());
        return bundle;
    }

    /// <summary>Finds an asset of any open bundle; one of the given bundle comes first.</summary>
    internal static EngineObject? Find(string name, Type type, Bundle? first)
    {
        var slot = first is null ? null : Find(name, type, s => ReferenceEquals(s.Bundle, first));
        return (slot ?? Find(name, type, _ => true))?.Load();
    }

    internal static AssetSlot? Find(string name, Type type, Func<AssetSlot, bool> fits)
    {
        var slot = First(name);
        while (slot is not null && !(fits(slot) && slot.Is(type)))
            slot = slot.Next;
        return slot;
    }

    /// <summary>The scene of that name in the bundle that was opened first.</summary>
    internal static AssetSlot? FindScene(string name)
    {
        var slot = First(name);
        while (slot is not null && slot.Entry.Kind != AssetKinds.Scene)
            slot = slot.Next;
        return slot;
    }

    /// <summary>Lets go of every loaded asset that nothing refers to; asking for it again builds it anew.</summary>
    internal static void UnloadUnused()
    {
        Shader.ForgetLastUses();
        AssetSlot[] slots = [.. byName.Values.SelectMany(Chain)];
        foreach (var slot in slots)
            slot.Rest();
        GC.Collect();
        foreach (var slot in slots)
            slot.Wake();
    }

    internal static AssetSlot? First(string name) => byName.GetValueOrDefault(name);

    internal static void Add(AssetSlot[] slots)
    {
        foreach (var slot in slots)
        {
            if (byName.TryAdd(slot.Entry.Name, slot))
                continue;
            var last = byName[slot.Entry.Name];
            while (last.Next is not null)
                last = last.Next;
            last.Next = slot;
        }
    }

    internal static void Remove(AssetSlot[] slots)
    {
        foreach (var slot in slots)
        {
            var name = slot.Entry.Name;
            if (!byName.TryGetValue(name, out var at))
                continue;
            if (ReferenceEquals(at, slot))
            {
                if (slot.Next is null)
                    byName.Remove(name);
                else
                    byName[name] = slot.Next;
                continue;
            }
            while (at.Next is not null && !ReferenceEquals(at.Next, slot))
                at = at.Next;
            at.Next = at.Next?.Next;
        }
    }

    private static IEnumerable<AssetSlot> Chain(AssetSlot first)
    {
        for (var slot = first; slot is not null; slot = slot.Next)
            yield return slot;
    }

    /// <summary>Closes everything when a host ends.</summary>
    internal static void Reset()
    {
        BuiltIn.Reset();
        while (byName.Count > 0)
            byName.Values.First().Bundle.Unload(withObjects: true);
    }

    private static Bundle Pack(IEnumerable<ContentAsset> assets, string path, List<ContentFault> faults)
    {
        var writer = new BundleWriter { Compression = false };
        foreach (var asset in assets)
            asset.AddTo(writer, faults);
        var file = new MemoryStream();
        writer.Write(file);
        return new Bundle(BundleFile.Open(file.ToArray(), path));
    }
}
