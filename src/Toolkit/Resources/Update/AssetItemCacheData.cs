namespace Brimhold.Toolkit.Resources;

/// <summary>What is known of a downloaded file.</summary>
public class AssetItemCacheData
{
    public string name { get; set; } = "";

    /// <summary>The version of its content.</summary>
    public string hash { get; set; } = "";

    /// <summary>In bytes.</summary>
    public int size { get; set; }

    /// <summary>When it was last written, in whole seconds of Unix time: another time means that something else has touched it.</summary>
    public int lastTime { get; set; }
}
