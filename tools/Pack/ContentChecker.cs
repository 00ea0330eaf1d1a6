using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using Brimhold.Formats.Bundles;
using Brimhold.Formats.Content;

namespace Brimhold.Pack;

/// <summary>
/// Finds what would only show in the running client: two assets of one name, references to nothing, and, when the program's
/// classes are known, unknown classes and fields and values of the wrong kind.
/// </summary>
internal sealed class ContentChecker
{
    private readonly ContentLibrary library;
    private readonly ClassCatalog? classes;
    private readonly KnownNames names;

    public ContentChecker(ContentLibrary library, ClassCatalog? classes, ShaderNames? shaders)
    {
        this.library = library;
        this.classes = classes;
        names = new KnownNames(library, shaders);
    }

    public void Run()
    {
        foreach (var named in names.Assets.Values)
            CheckName(named);
        foreach (var asset in library.Assets)
        {
            if (asset.Kind == AssetKinds.Scene)
                CheckPlace(asset);
            foreach (var used in UsedAssets.Of(asset))
                CheckReference(asset, used);
            foreach (var drawn in asset.Objects ?? [])
                CheckMaterials(asset, drawn);
            new DataChecker(names, AddValue).Run(asset);
            if (classes is not null)
                new ValueChecker(classes, names, AddValue).Run(asset);

            void AddValue(int line, string message) => library.Faults.Add(new ContentFault(asset.ValuesFile, line, message));
        }
    }

    /// <summary>A file may give several assets of one name, such as a texture and a sprite; and variants of a bundle share their names.</summary>
    private void CheckName(List<ContentAsset> named)
    {
        if (named[0].Name.AsSpan().IndexOfAny("|\n\r") >= 0)
            Add(named[0], 0, $"\"{named[0].Name}\" can't be a name: it has a | or a line break");
        foreach (var second in named.Skip(1).DistinctBy(a => a.File))
        {
            var first = named.Find(a => a.File != second.File && IsBuiltIn(a) == IsBuiltIn(second));
            if (first is not null && !AreVariants(first, second) && library.Assets.IndexOf(first) < library.Assets.IndexOf(second))
                Add(second, 0, $"\"{second.Name}\" is also the name of {first.File}");
        }
    }

    /// <summary>The game looks for a scene in the bundle with the scene's name. One that scripts add to another lies in that one's bundle.</summary>
    private void CheckPlace(ContentAsset scene)
    {
        var place = library.Plan.Of(Folder(scene));
        if (!IsBuiltIn(scene) && !library.Assets.Exists(a => a.Kind == AssetKinds.Scene && IsNamedAfter(a) && library.Plan.Of(Folder(a)) == place))
            Add(scene, 0, $"the game looks for this scene in another bundle: {BundlePlan.FileName} needs \"{Folder(scene)}\": \"{BundleOf(scene)}\"");

        bool IsNamedAfter(ContentAsset other) => place.Name.Equals(BundleOf(other), StringComparison.OrdinalIgnoreCase);

        static string BundleOf(ContentAsset own) => $"scene/dynamicload/{own.Name}.bundle";
    }

    private void CheckReference(ContentAsset asset, AssetReference reference)
    {
        if (!names.Assets.TryGetValue(reference.Name, out var found))
            Add(asset, reference.Line, names.MissingAsset(reference.Name) ?? $"\"{reference.Name}\" is there in variants only");
        else if (IsBuiltIn(asset) && !found.Exists(IsBuiltIn))
            Add(asset, reference.Line, $"\"{reference.Name}\" is in a bundle, which may not be open when this built-in asset is loaded");
    }

    /// <summary>Parts of a mesh for which there is no material aren't drawn.</summary>
    private void CheckMaterials(ContentAsset asset, ContentObject drawn)
    {
        var mesh = drawn.Components.SelectMany(c => c.Fields).FirstOrDefault(f => f is { Name: "mesh", Value: AssetReference }).Value as AssetReference;
        var renderer = drawn.Components.Find(c => c.Class is "MeshRenderer" or "SkinnedMeshRenderer");
        if (mesh is null || renderer is null || names.Assets.GetValueOrDefault(mesh.Name)?.Find(a => a.Kind == AssetKinds.Mesh) is not { Record: RecordValue head })
            return;
        var parts = (head["indices"] as ListValue)?.Items.Count ?? 0;
        var materials = (renderer.Fields.Find(f => f.Name == "materials").Value as ListValue)?.Items.Count ?? 0;
        // One without any gets them from a script.
        if (materials > 0 && materials < parts)
            Add(asset, renderer.Line, $"the mesh \"{mesh.Name}\" has {parts} parts with a material each, but its {renderer.Class} has only {materials}");
    }

    private bool AreVariants(ContentAsset a, ContentAsset b)
    {
        BundlePlace one = library.Plan.Of(Folder(a)), other = library.Plan.Of(Folder(b));
        return one.Name == other.Name && one.Variant != other.Variant;
    }

    private static string Folder(ContentAsset asset) => Path.GetDirectoryName(asset.File)!.Replace('\\', '/');

    private static bool IsBuiltIn(ContentAsset asset) => asset.File.StartsWith(BundlePlan.BuiltInFolder + "/", StringComparison.Ordinal);

    private void Add(ContentAsset asset, int line, string message) => library.Faults.Add(new ContentFault(asset.File, line, message));
}
