using Brimhold.Engine;
using Brimhold.Toolkit.Resources;
using Quarn.Modular.Update;
using Quarn.Runtime.Util;

namespace Brimhold.Toolkit.Settings;

/// <summary>What this build of the client is: its versions and where it asks for newer ones. Comes with the program.</summary>
public class GameGenParamConfig : DataAsset
{
    private const string CdnUrlKey = "CdnUrl";

    private bool hasCachedFailed;

    /// <summary>The one that came with this client; null until it has been loaded.</summary>
    public static GameGenParamConfig? Current { get; internal set; }

    /// <summary>Whether the list of the bundles' dependencies is read as text instead of as an object.</summary>
    public bool bUseSBP;

    /// <summary>Whether the store delivers the client in parts.</summary>
    public bool bUseAAB;

    /// <summary>The client's own version.</summary>
    public string CSVersion = "1.3.0";

    /// <summary>The version of the content that the client was delivered with.</summary>
    public string InitResVersion = "1.3.0";

    /// <summary>The variant of localised bundles when the language pack's name gives none.</summary>
    public string initLocalizeVariant = "cn";

    public string AppVerUrlAddress = "";

    /// <summary>Asked when the first address doesn't answer.</summary>
    public string SubAppVerUrlAddress = "";

    /// <summary>The version of the content that is there.</summary>
    public static string GetGameAssetVersion() => UserDataManager.HasKey(UpdateConfig.RES_VERSION_KEY)
        ? UserDataManager.GetString(UpdateConfig.RES_VERSION_KEY)
        : Current?.InitResVersion ?? "";

    public string GetUrlAddress() => UsesCached ? UserDataManager.GetString(CdnUrlKey) : AppVerUrlAddress;

    private bool UsesCached => !hasCachedFailed && UserDataManager.HasKey(CdnUrlKey);

    /// <summary>Moves the client to another address for good. One from which it takes no updates would keep the player out of the game.</summary>
    public void CacheUrlAddress(string url)
    {
        if (string.IsNullOrEmpty(url))
            return;
        if (UpdateWeb.IsSafe(url))
            UserDataManager.SetString(CdnUrlKey, url);
        else
            EngineLog.Error($"Updates only come by https, not from \"{url}\"");
    }

    /// <summary>Goes on to another address, for this run only. One that scripts have set is the first to be given up.</summary>
    public void SwitchUrlAddress()
    {
        if (UsesCached)
            hasCachedFailed = true;
        else if (AppVerUrlAddress.Length > 0 && SubAppVerUrlAddress.Length > 0)
            (AppVerUrlAddress, SubAppVerUrlAddress) = (SubAppVerUrlAddress, AppVerUrlAddress);
    }
}

/// <inheritdoc/>
public class OpenGameGenParamConfig : GameGenParamConfig;
