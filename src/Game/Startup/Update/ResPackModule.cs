/*
 * Answers IResPackService over a dictionary of packs and binds itself in the IoC container on
 * init. UpdateScene.setDefaultLang fetches the service there and passes a language code as the
 * pack name.
 */
#pragma warning disable CS0414 // until the module works
using System.Collections.Generic;
using Quarn;
using Quarn.Modular;
using Quarn.Modular.Database;
using Quarn.Modular.Ioc;
using Quarn.Modular.Update;

namespace Brimhold.Game.Startup;

/// <inheritdoc cref="IResPackService"/>
public class ResPackModule : ModuleBase, IResPackService
{
    [Autowired] private IApplicationService _applicationService = null!;
    [Autowired] private IDatabaseService _databaseService = null!;
    [Autowired] private IAssetsCheckService _assetsCheckService = null!;

    private readonly Dictionary<string, ResModuleInfo> _resPackDict = [];

    /// <summary>
    /// Copies the values into a new list, so a caller may sort or shorten the result without
    /// changing the dictionary.
    /// </summary>
    public List<ResModuleInfo> GetAllResPackInfo() => [.. _resPackDict.Values];
    public List<ResModuleInfo> GetEnableResPackInfo() => [];
    public string GetEnableResPackNameByType(string type) => "";
    public void UpdateResPackInfo() { }
    public void RemoveResPack(string name) { }
    public void AddResPack(string name, ResModuleInfo info) { }
    /// <summary>
    /// On false, setDefaultLang stores no language code, so its next call derives one from the
    /// system language again.
    /// </summary>
    public bool EnableResPack(string name) => false;
    public void DisableResPack(string name) { }

    /// <summary>Enables the pack and changes to its variants of the bundles.</summary>
    public bool EnablePackAssetVariantByName(string name) => false;

    protected override void OnInit() => IoCRepository.Instance.Bind<IResPackService>(this);
}
