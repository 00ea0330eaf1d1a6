using System;

namespace Brimhold.Engine;

/// <summary>Sprites that belong together and are found by name.</summary>
public sealed class SpriteAtlas : DataAsset
{
    [Stored] private Sprite?[] sprites = [];

    public int Count => sprites.Length;

    /// <returns>null when the atlas has no sprite of that name.</returns>
    public Sprite? Find(string name) => Array.Find(sprites, s => s != null && s.Name == name);
}
