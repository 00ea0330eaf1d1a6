using System;

namespace Brimhold.Engine;

/// <summary>
/// A family of glyphs. Characters that it lacks come from the system's other fonts, so that every language appears.
/// </summary>
public sealed class Font : EngineObject
{
    /// <summary>The built-in font, which also goes by the name <c>Arial.ttf</c>.</summary>
    public static Font Default => throw new NotImplementedException();

    /// <returns>The built-in font or a font of the system by its family name; null when there is none.</returns>
    public static Font? Find(string name) => throw new NotImplementedException();

    /// <summary>Whether the font itself or a fallback of it can draw the character.</summary>
    public bool HasCharacter(char character) => throw new NotImplementedException();
}
