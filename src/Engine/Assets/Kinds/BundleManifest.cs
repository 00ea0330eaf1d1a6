using System;

namespace Brimhold.Engine;

/// <summary>
/// Tells which other bundles each bundle needs, directly or through others. The packed content has it as an object and as JSON
/// of the same fields, which <see cref="JsonMap"/> reads.
/// </summary>
public sealed class BundleManifest : DataAsset
{
    [Serializable]
    public sealed class Entry
    {
        public string name = "";
        public string[] dependencies = [];
    }

    /// <summary>All bundles but the manifest's own, ordered by name. One with variants is there once for each.</summary>
    public Entry[] bundles = [];

    public string[] AllBundles => Array.ConvertAll(bundles, b => b.name);

    /// <returns>Empty for a bundle that stands alone or isn't known.</returns>
    public string[] DependenciesOf(string bundle) => Array.Find(bundles, b => b.name == bundle)?.dependencies ?? [];
}
