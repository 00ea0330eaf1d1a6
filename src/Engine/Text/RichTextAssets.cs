using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>
/// The sprites and fonts that rich texts name. What was found is remembered; a name that nobody knows is asked for again by the next layout,
/// since its asset may have been loaded meanwhile.
/// </summary>
public static class RichTextAssets
{
    private static readonly Dictionary<string, Sprite> sprites = [];
    private static readonly Dictionary<string, Font> fonts = [];

    /// <summary>Answers for a name, given with its hash (<see cref="NameHash"/>); the first that is not null counts.</summary>
    public static event Func<int, string, Sprite?>? SpriteRequested;

    /// <inheritdoc cref="SpriteRequested"/>
    public static event Func<int, string, Font?>? FontRequested;

    /// <summary>Forgets all names, so that they are asked for again.</summary>
    public static void ClearNames()
    {
        sprites.Clear();
        fonts.Clear();
    }

    internal static void Reset()
    {
        ClearNames();
        SpriteRequested = null;
        FontRequested = null;
    }

    internal static Sprite? FindSprite(string name) => Find(name, sprites, SpriteRequested);

    internal static Font? FindFont(string name) => Find(name, fonts, FontRequested) ?? Font.Find(name);

    private static T? Find<T>(string name, Dictionary<string, T> known, Func<int, string, T?>? requested) where T : EngineObject
    {
        if (known.TryGetValue(name, out var asset) && !asset.IsDestroyed)
            return asset;
        foreach (var resolver in Delegate.EnumerateInvocationList(requested))
        {
            if (resolver((int)NameHash.Of(name), name) is { IsDestroyed: false } found)
                return known[name] = found;
        }
        return null;
    }
}
