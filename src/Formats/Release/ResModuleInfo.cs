namespace Quarn.Modular.Update;

/// <summary>A part of a release that players can have or not, with a file list of its own. Languages are the main use.</summary>
/// <remarks>The local database gives null for empty texts.</remarks>
public class ResModuleInfo
{
    public string _name = "";
    public string _type = "";
    public bool _bUse;
    public bool _bBlock;
    public int _flag;
    public bool _bZip;
    public AssetItemInfo? _assetItem;
    public AssetItemInfo? _zipItem;
    public AssetItemInfo? _zipUpdateItem;

    /// <summary>Unique. One of several that exclude each other is called by its type, "-" and its variant, such as <c>localize-en</c>.</summary>
    public string name { get => _name; set => _name = value ?? ""; }

    /// <summary>Of one type only one can be enabled; an empty type excludes nothing.</summary>
    public string type { get => _type; set => _type = value ?? ""; }

    /// <summary>Enabled.</summary>
    public bool bUse { get => _bUse; set => _bUse = value; }

    /// <summary>Can't be enabled.</summary>
    public bool bBlock { get => _bBlock; set => _bBlock = value; }

    /// <summary>1 for what must be there before the game starts; the rest may come while it runs.</summary>
    public int flag { get => _flag; set => _flag = value; }

    public bool bZip { get => _bZip; set => _bZip = value; }

    /// <summary>The bundle with the file list, a text named after the module.</summary>
    public AssetItemInfo? assetItem { get => _assetItem; set => _assetItem = value; }

    /// <summary>An archive of all files of the module.</summary>
    public AssetItemInfo? zipItem { get => _zipItem; set => _zipItem = value; }

    /// <summary>An archive of the files that this release has changed.</summary>
    public AssetItemInfo? zipUpdateItem { get => _zipUpdateItem; set => _zipUpdateItem = value; }
}
