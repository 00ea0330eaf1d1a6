namespace Brimhold.Engine;

/// <summary>The scene's baked light. Renderers name a texture of it by position.</summary>
public static class Lightmaps
{
    private static Texture2D?[] colors = [];

    /// <summary>Replaced as a whole; reading gives a new array.</summary>
    public static Texture2D?[] Colors
    {
        get => (Texture2D?[])colors.Clone();
        set
        {
            colors = (Texture2D?[])value.Clone();
            Version++;
        }
    }

    internal static int Version { get; private set; }

    internal static Texture2D? At(int index) => (uint)index < (uint)colors.Length ? colors[index] : null;

    internal static void Reset() => Colors = [];
}
