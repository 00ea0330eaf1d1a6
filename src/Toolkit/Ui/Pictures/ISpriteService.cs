using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>
/// Lends the pictures of the interface by name. Whoever loads a name gives it back with the same callback.
/// A picture that can't be had arrives as null and needn't be given back.
/// </summary>
public interface ISpriteService
{
    /// <summary>Shown while a picture is on its way; null until it has been loaded itself.</summary>
    Sprite? DefaultSprite { get; }

    /// <inheritdoc cref="DefaultSprite"/>
    Texture2D? DefaultTexture { get; }

    /// <param name="callBack">Gets the name and the picture, maybe before the call returns.</param>
    void LoadSprite(string name, bool bAsync, Action<string, Sprite?> callBack);

    void ReleaseSprite(string name, Action<string, Sprite?> callBack);

    /// <inheritdoc cref="LoadSprite"/>
    void LoadTexture(string name, bool bAsync, Action<string, Texture2D?> callBack);

    void ReleaseTexture(string name, Action<string, Texture2D?> callBack);
}
