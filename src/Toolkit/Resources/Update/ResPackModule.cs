/*
 * Keeps the device's resource packs in memory and in one database collection, and makes enabling a
 * pack disable the enabled one of the same type. On start the packs come from the database; when
 * it holds none, they come from the local configuration through UpdateResPackInfo, which can merge
 * a newer configuration in the same way. Changes go to memory first, then to the database.
 * _resPackDict finds a pack by name and _resTypeDict lists the names of each type, so a pack that
 * enters or leaves must do so in both.
 */
using System.Collections.Generic;
using System.Linq;
using Quarn;
using Quarn.Modular;
using Quarn.Modular.Database;
using Quarn.Modular.Ioc;
using Quarn.Modular.Update;
using Quarn.Runtime.Logging;

namespace Brimhold.Toolkit.Resources;

/// <inheritdoc cref="IResPackService"/>
/// <remarks>The packs and the player's choices are kept in the local database.</remarks>
public class ResPackModule : ModuleBase, IResPackService
{
    private const string DB_RESPACK_COLLECTION = "ResPackMgr";

    [Autowired] private IApplicationService applicationService = null!;
    [Autowired] private IDatabaseService databaseService = null!;
    [Autowired] private IAssetsCheckService assetsCheckService = null!;
    [Autowired] private IAssetLocalHelper assetLocalHelper = null!;

    private readonly Dictionary<string, ResModuleInfo> _resPackDict = [];
    private readonly Dictionary<string, List<string>> _resTypeDict = []; // names in the order of adding
    /// <summary>
    /// Scratch set of UpdateResPackInfo, which relies on finding it empty.
    /// </summary>
    private readonly HashSet<string> _tmpCollect = [];
    private ILog? _log;

    public List<ResModuleInfo> GetAllResPackInfo() => [.. _resPackDict.Values];

    /// <summary>
    /// The list is new but holds the module's own pack objects, so changing one changes the
    /// module's state without storing it.
    /// </summary>
    public List<ResModuleInfo> GetEnableResPackInfo() => [.. _resPackDict.Values.Where(pack => pack.bUse)];

    public string GetEnableResPackNameByType(string type)
    {
        var name = EnabledOf(type)?.name ?? "";
        _log?.InfoFormat("get enable ResPackName, type:{0},name:{1}", type, name);
        return name;
    }

    public void UpdateResPackInfo()
    {
        if (applicationService.GetApplicationResModuleInfo() is not { } current)
            return;
        _tmpCollect.UnionWith(_resPackDict.Keys);
        foreach (var pack in current)
        {
            _log?.InfoFormat("Update Res Pack Info, name:{0},type:{1}, bUse:{2}", pack.name, pack.type, pack.bUse);
            if (_resPackDict.TryGetValue(pack.name, out var known))
            {
                // The configuration's own flag counts only for packs that are not known yet.
                pack.bUse = known.bUse;
                _tmpCollect.Remove(pack.name);
                if (known.type == pack.type)
                {
                    // The name is already in its type's list; going through Enter again would list
                    // it twice.
                    Store(pack);
                    continue;
                }
                // The type has changed, so the name must leave the old type's list while
                // _resPackDict still holds the old object. AddResPack then files it under the new
                // type.
                RemoveResPack(pack.name);
            }
            AddResPack(pack.name, pack);
        }
        // What is left was known but is missing from the configuration.
        foreach (var gone in _tmpCollect)
            RemoveResPack(gone);
        _tmpCollect.Clear();
    }

    public void RemoveResPack(string name)
    {
        _log?.InfoFormat("Remove Res Pack, name:{0}", name);
        if (!_resPackDict.Remove(name, out var pack))
            return;
        databaseService.Remove<ResModuleInfo>(name, DB_RESPACK_COLLECTION, _log);
        _resTypeDict[pack.type].Remove(name);
    }

    public void AddResPack(string name, ResModuleInfo info)
    {
        if (_resPackDict.ContainsKey(name))
            return;
        _log?.InfoFormat("Add Res Pack , name:{0}, type:{1}", name, info.type);
        // The newcomer yields: if pack A of a type is enabled, a pack B added with bUse set enters
        // disabled. Packs with an empty type don't compete.
        if (info.type.Length > 0 && EnabledOf(info.type) != null)
            info.bUse = false;
        Enter(name, info);
        databaseService.Store([KeyValuePair.Create(name, info)], DB_RESPACK_COLLECTION, _log);
    }

    public bool EnableResPack(string name)
    {
        var bRet = false;
        if (_resPackDict.TryGetValue(name, out var pack))
        {
            // A blocked pack is not switched on; one already enabled skips this and still yields
            // true.
            if (pack is { bBlock: false, bUse: false })
            {
                if (pack.type.Length > 0 && EnabledOf(pack.type) is { } other)
                    DisableResPack(other.name);
                pack.bUse = true;
                Store(pack);
            }
            bRet = pack.bUse;
        }
        _log?.InfoFormat("enable res pack, name:{0} bRet:{1}", name, bRet);
        return bRet;
    }

    public void DisableResPack(string name)
    {
        _log?.InfoFormat(" Disable ResPack, name:{0}", name);
        if (!_resPackDict.TryGetValue(name, out var pack) || !pack.bUse)
            return;
        pack.bUse = false;
        Store(pack);
    }

    /// <summary>Enables the pack and changes to its variants of the bundles.</summary>
    public bool EnablePackAssetVariantByName(string name)
    {
        var before = "";
        if (_resPackDict.TryGetValue(name, out var pack) && pack is { bBlock: false, bUse: false })
        {
            // Read before EnableResPack, which disables this pack. The second part between dashes
            // is taken, so a-en-b gives en; a name without a dash stays whole.
            before = GetEnableResPackNameByType(pack.type);
            if (before.Split('-') is [_, var variant, ..])
                before = variant;
        }
        var bRet = EnableResPack(name);
        assetsCheckService.EnablePackAssetVariantByName(before, name);
        return bRet;
    }

    protected override void OnInit()
    {
        IoCRepository.Instance.Bind<IResPackService>(this);
        _log = LogManager.GetLogger(typeof(ResPackModule));
    }

    protected override void OnStart()
    {
        List<ResModuleInfo> stored = [.. databaseService.FindAllData<ResModuleInfo>(DB_RESPACK_COLLECTION)];
        if (stored.Count == 0)
        {
            // Must come first, as UpdateResPackInfo does nothing without a configuration. That
            // call also stores the packs, so the loop below has nothing to add.
            applicationService.LoadLocalApplicationConfig(assetLocalHelper.IsAssetBundleModule());
            UpdateResPackInfo();
        }
        foreach (var pack in stored)
            _genResPackCache(pack);
    }

    protected override void OnEnd()
    {
        // Only memory is emptied; the records stay for the next OnStart.
        _resPackDict.Clear();
        _resTypeDict.Clear();
        _tmpCollect.Clear();
    }

    protected override void OnDispose()
    {
        IoCRepository.Instance.UnBind<IResPackService>();
        IoCRepository.Instance.UnBind<ResPackModule>();
    }

    /// <summary>
    /// Each listed name must be a key of _resPackDict, or the lookup throws.
    /// </summary>
    private ResModuleInfo? EnabledOf(string type) => _resTypeDict.TryGetValue(type, out var names)
        ? names.Select(name => _resPackDict[name]).FirstOrDefault(pack => pack.bUse)
        : null;

    /// <summary>
    /// Takes a stored pack with its flag as it is, without writing it back.
    /// </summary>
    private void _genResPackCache(ResModuleInfo info)
    {
        if (_resPackDict.ContainsKey(info.name))
            return;
        _log?.InfoFormat("gen ResPackCache, res name:{0},type:{1}, bUse:{2},", info.name, info.type, info.bUse);
        Enter(info.name, info);
    }

    private void Enter(string name, ResModuleInfo info)
    {
        _resPackDict[name] = info;
        if (!_resTypeDict.TryGetValue(info.type, out var names))
            _resTypeDict[info.type] = names = [];
        names.Add(name);
    }

    private void Store(ResModuleInfo pack)
    {
        // If the write fails, the change lasts only until the packs are next read from the
        // database.
        _resPackDict[pack.name] = pack;
        databaseService.Store([KeyValuePair.Create(pack.name, pack)], DB_RESPACK_COLLECTION, _log);
    }
}
