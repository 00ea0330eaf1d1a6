namespace Brimhold.Engine;

/// <summary>A film as it was delivered; libVLC reads it.</summary>
public sealed class VideoClip(byte[] bytes) : EngineObject
{
    /// <summary>The file's own bytes, not a copy.</summary>
    public byte[] Bytes => bytes;
}
