using System;
using System.IO;
using System.Security.Cryptography;
using Brimhold.Formats;

namespace Brimhold.Engine;

public sealed partial class WebRequest
{
    private Texture2D? texture;
    private Bundle? bundle;
    private SoundClip? sound;

    /// <summary>The answer as a picture; null when it is none. Made once, and the caller's to destroy.</summary>
    public Texture2D? Texture
    {
        get
        {
            if (texture is not null || !IsSuccess)
                return texture;
            var decoded = new Texture2D(1, 1);
            if (decoded.LoadImage(Data))
                return texture = decoded;
            EngineObject.DestroyNow(decoded);
            return null;
        }
    }

    /// <summary>The answer as an open bundle; null when it is none.</summary>
    public Bundle? Bundle
    {
        get
        {
            if (bundle is not null || !IsSuccess)
                return bundle;
            if (FilePath(Address) is { } local)
                return bundle = Bundle.Open(local);
            // Bundles are read from files. Named by its content, the same answer takes its place only once.
            var path = $"{Folders.TemporaryCache}/web/{Convert.ToHexStringLower(SHA256.HashData(Data))}.bundle";
            try
            {
                if (!File.Exists(path))
                {
                    Directory.CreateDirectory(Path.GetDirectoryName(path)!);
                    WholeFile.Write(path, Data, Data.Length);
                }
                return bundle = Bundle.Open(path);
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                EngineLog.Error($"The bundle from {Address} can't be kept in {path}: {e.Message}");
                return null;
            }
        }
    }

    /// <summary>The answer as a sound, from a WAV file; null when it is none.</summary>
    public SoundClip? Sound => sound ??= IsSuccess ? SoundClip.FromWav(Data) : null;
}
