using System.IO;
using Brimhold.Engine;
using Brimhold.Framework.Util;
using Quarn.Runtime.Util;

namespace Quarn.Modular.Update;

/// <summary>Names and places of updates and packaged content.</summary>
public static class UpdateConfig
{
    public const string UPDATE_PLATFORM_BASE = "Android";

    /// <summary>The module with everything that belongs to no resource pack.</summary>
    public const string APK_BASE_MODULE_NAME = "base";

    /// <summary>The type of the language packs.</summary>
    public const string RES_PACK_LOCALIZE_MODULE_NAME = "localize";
    public const string ASSETBUNDLE_SUFFIX = ".bundle";
    public const string ASSET_BUNDLE_MAP_PATH = "Assets/DataConfig/resBundle.txt";
    public const string MODULE_INFO_FILE_PATH = "Assets/DataConfig/ModuleInfoFile";

    /// <summary>The list of the packaged files, and its bundle.</summary>
    public const string APK_ASSTBUNDLE_INFO_FILE = "apk_assetbundlesInfo";
    public const string APK_ASSETBUNDLE_INFO_BUNDLE = "config/apk_assetbundlesinfo.bundle";

    /// <summary>The stored key of the version of the downloaded content.</summary>
    public const string RES_VERSION_KEY = "Update_Res_Ver";

    /// <summary>The stored key of the client version that the downloads belong to.</summary>
    public const string RES_VERSION_CHECK_KEY = "CSVersion";

    /// <summary>The stored key that is there while an update has begun and not ended: some files are of its release already.</summary>
    public const string HOT_UPDATE_KEY = "IsHotUpdateing";

    public const string ASSET_BUNDLE_MAP_FILE = "resBundle";
    public const string ASSET_BUNDLE_MAP = "resbundle.bundle";
    public const string ASSET_BUNDLE_MAP_FULL_NAME = "config/resbundle.bundle";

    /// <summary>The application configuration: as a remote file, and as delivered with the client.</summary>
    public const string applicationConfigName = "applicationConfig.txt";
    public const string APPLICATIONCONNFIG_BUNDLE_NAME = "applicationConfig.bundle";
    public const string APPLICATIONCONFIG_BUNDLE_PATH = "config/applicationConfig.bundle";

    /// <summary>Of the downloaded archives. It must be that of the pack tool, which reads the same settings.</summary>
    public static string ZIP_PASSWORD => ClientSettings.Get("ZIP_PASSWORD");

    /// <summary>Where a new client is downloaded to.</summary>
    public static string APK_DOWNLOAD_PATH => PathHelper.Combine(Folders.PersistentData, "downApk.apk");

    /// <summary>The content that the client was delivered with.</summary>
    public static string STREAMING_ASSET_PATH => PathHelper.Combine(Folders.PackagedContent, UPDATE_PLATFORM_BASE);

    /// <summary>The downloaded content.</summary>
    public static string UPDATE_ASSET_PATH => PathHelper.Combine(Folders.PersistentData, "update");

    /// <summary>The downloaded file when there is one, else the packaged one.</summary>
    public static string GetResPath(string path)
    {
        var downloaded = PathHelper.Combine(UPDATE_ASSET_PATH, path);
        return File.Exists(downloaded) ? downloaded : PathHelper.Combine(STREAMING_ASSET_PATH, path);
    }
}
