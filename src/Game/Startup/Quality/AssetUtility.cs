using System;
using System.Diagnostics.CodeAnalysis;
using Brimhold.Engine;

namespace Brimhold.Game.Startup;

/// <summary>Reads bundles that hold a single asset.</summary>
public static class AssetUtility
{
    /// <summary>Closes the bundle, found or not.</summary>
    public static bool LoadBinText([NotNullWhen(true)] out byte[]? fileData, Bundle? bundle)
    {
        fileData = TakeText(bundle, text => text.Bytes);
        return fileData != null;
    }

    /// <inheritdoc cref="LoadBinText"/>
    public static bool LoadText([NotNullWhen(true)] out string? fileText, Bundle? bundle)
    {
        fileText = TakeText(bundle, text => text.Text);
        return fileText != null;
    }

    /// <summary>The bundle stays open.</summary>
    public static Texture? LoadTexture(Bundle? bundle) => Find<Texture>(bundle);

    // The contents are taken before the bundle goes with all that was loaded from it.
    private static T? TakeText<T>(Bundle? bundle, Func<TextAsset, T> read) where T : class
    {
        if (bundle == null)
            return null;
        var contents = Find<TextAsset>(bundle) is { } text ? read(text) : null;
        bundle.Unload(true);
        return contents;
    }

    private static T? Find<T>(Bundle? bundle) where T : EngineObject
    {
        if (bundle == null)
            return null;
        return bundle.MainAsset as T ?? (bundle.AssetNames is [var first, ..] ? bundle.Load<T>(first) : null);
    }
}
