using System.Collections.Generic;
using Brimhold.Engine;

namespace ORN.Base.Foundation.UI.Framework;

/// <summary>Names the movements with which a panel comes and goes. Without names it is there, and gone, at once.</summary>
public class ORNAnimatorControllerInfo
{
    /// <summary>For the framework's asset loader; null leaves the template's own controller.</summary>
    public string? ControllerRelativePath { get; set; }
    public string? EnterStateName { get; set; }
    public string? ExitStateName { get; set; }
}

/// <summary>What could not be loaded is tried again the next time.</summary>
internal sealed class AnimatorControllerCache
{
    private readonly Dictionary<string, AnimatorController?> loaded = [];

    public AnimatorController? Get(string? path)
    {
        if (string.IsNullOrEmpty(path))
            return null;
        if (loaded.TryGetValue(path, out var known) && known)
            return known;
        return loaded[path] = ORNUIFramework.Instance.AssetLoader?.LoadAsset<AnimatorController>(path);
    }
}

/// <summary>What could not be loaded is tried again the next time.</summary>
internal sealed class FontLoader
{
    private const string TAG = "FontLoader";

    private readonly Dictionary<string, Font?> loaded = [];
    private readonly ResourceAssetLoader resources = new("");

    public Font? GetFont(string? fontRelativePath)
    {
        if (fontRelativePath == null)
            return null;
        if (loaded.TryGetValue(fontRelativePath, out var known) && known)
            return known;
        FoundationLog.Debug(TAG, "Load font " + fontRelativePath);
        var font = Load(fontRelativePath);
        if (!font)
            FoundationLog.Warn(TAG, $"Load font {fontRelativePath} failed");
        return loaded[fontRelativePath] = font;
    }

    private Font? Load(string path)
    {
        var loader = ORNUIFramework.Instance.AssetLoader;
        if (loader?.LoadAsset<Font>(path) is { } font)
            return font;
        // A loader made from the usual one has looked there already.
        var isDerived = loader is ResourceAssetLoader && loader.GetType() != typeof(ResourceAssetLoader);
        return isDerived ? null : resources.LoadAsset<Font>(path);
    }
}
