namespace Brimhold.Formats.Bundles;

/// <summary>One line of a bundle's table of assets.</summary>
public sealed class BundleEntry
{
    /// <summary>The name by which the asset is asked for. A picture stands in the table as a texture and as a sprite of the same name.</summary>
    public required string Name { get; init; }

    /// <summary>The class of the loaded object, or <see cref="AssetKinds.Scene"/>.</summary>
    public required string Kind { get; init; }

    /// <summary>Where the data begins, counted from the start of the bundle.</summary>
    public required long Offset { get; init; }

    /// <summary>Bytes in the file.</summary>
    public required int StoredLength { get; init; }

    /// <summary>Bytes after inflating; equal to <see cref="StoredLength"/> when the data is plain.</summary>
    public required int Length { get; init; }

    public required bool Deflated { get; init; }

    /// <summary>CRC-32C of the stored bytes.</summary>
    public required uint Checksum { get; init; }

    /// <summary>The assets that this one names directly.</summary>
    public required string[] Uses { get; init; }
}

/// <summary>Kinds of asset that have a packed form of their own; all others are records of their class.</summary>
public static class AssetKinds
{
    public const string Template = "GameObject";
    public const string Scene = "Scene";
    public const string Text = "TextAsset";
    public const string Texture = "Texture2D";
    public const string Sprite = "Sprite";
    public const string Mesh = "Mesh";
    public const string AnimationClip = "AnimationClip";
    public const string Material = "Material";
    public const string Font = "Font";
    public const string Shader = "Shader";
    public const string Sound = "SoundClip";
    public const string Video = "VideoClip";
}
