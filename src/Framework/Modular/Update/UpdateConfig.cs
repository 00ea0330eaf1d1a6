using Brimhold.Engine;
using Quarn.Runtime.Util;

namespace Quarn.Modular.Update;

/// <summary>Where updates and packaged content lie.</summary>
public static class UpdateConfig
{
    public const string UPDATE_PLATFORM_BASE = "Android";

    /// <summary>The content that the client was delivered with.</summary>
    public static readonly string STREAMING_ASSET_PATH = PathHelper.Combine(Folders.PackagedContent, UPDATE_PLATFORM_BASE);
}
