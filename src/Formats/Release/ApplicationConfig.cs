using System.Collections.Generic;

namespace Quarn.Modular.Update;

/// <summary>What the version check tells every client: which clients may play, and which content is current and where.</summary>
public partial class ApplicationConfig
{
    /// <summary>The newest client.</summary>
    public string appVersion = "";

    /// <summary>Older clients are advised to update.</summary>
    public string appMinVersion = "";

    /// <summary>Older clients must update.</summary>
    public string appForceVersion = "";

    /// <summary>The newest content.</summary>
    public string resVersion = "";

    /// <summary>Where content is downloaded from.</summary>
    public string resUrl = "";

    /// <summary>The folder of the current content there, below the platform's; empty for <see cref="resUrl"/> itself.</summary>
    public string updateDir = "";

    /// <summary>The client that a store reviews at the moment.</summary>
    public string submitStateVer = "";

    /// <summary>Clients are replaced through the store's page instead of a download.</summary>
    public bool jumpAppStore;

    public bool openSubPack;

    /// <summary>The files that are needed later are downloaded at the start, too.</summary>
    public bool startUpdatePackRes;

    /// <summary>The store's page or the new client's package.</summary>
    public string appUrl = "";

    public List<ResModuleInfo> resModuleList = [];

    public ResModuleInfo? GetResModuleInfo(string name) => resModuleList.Find(module => module.name == name);
}
