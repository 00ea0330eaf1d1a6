namespace Brimhold.Toolkit.Resources;

/// <summary>How long a bundle that nobody uses may stay open. An open bundle moves up on request, never down.</summary>
public enum ResourceLoadType
{
    /// <summary>Closed after a short time without use.</summary>
    NormalLoad = 0,

    /// <summary>Kept open for an hour without use, unless memory runs low.</summary>
    PreLoad = 1,

    /// <inheritdoc cref="PreLoad"/>
    PermanentLoad = 2,
}

public enum ResourceLoadMethod
{
    /// <summary>Answers before the call returns, unless the file must be downloaded first.</summary>
    Sync = 1,

    /// <summary>Answers in a later frame, or at once when everything is there already.</summary>
    ASync = 2,
}

/// <summary>Where assets come from. This client only ever runs with <see cref="AssetBundle"/>; what branches on the others is for authors' editors.</summary>
public enum ResourceLoadMode
{
    AssetBundle = 0,

    /// <summary>From the authors' files. This client has no such facility: it opens no bundles then and finds no assets.</summary>
    AssetDataBase = 1,
    Invalide = 2,
}

/// <summary>The steps of opening a bundle.</summary>
public enum ResourceLoadState
{
    /// <summary>Not started, or replaced by another loader.</summary>
    None = 1,
    DownLoad = 2,
    Waiting = 3,
    Loading = 4,

    /// <summary>The bundle's own file is open; the bundles that it needs are being opened.</summary>
    SelfComplete = 5,
    AllComplete = 6,
    Error = 7,
    Cancel = 8,
}

/// <param name="info">null when the bundle can't be opened</param>
public delegate void LoadABCompleteNotifier(AssetBundleInfo? info);

/// <summary>Tells that a bundle's own file is open.</summary>
/// <param name="loader">null when the bundle can't be opened</param>
public delegate void LoadedABSelfCompleteNotifier(string assetBundleName, AssetBundleLoader? loader);

/// <summary>Kinds of resources by which content may sort them.</summary>
public static class GameResType
{
    public const int NONE = 0;
    public const int AUDIO = 1;
    public const int EFFECT = 2;
    public const int FONT = 3;
    public const int MODEL = 4;
    public const int SCENE = 5;
    public const int ATLAS = 6;
    public const int SPRITE = 7;
    public const int TABLE = 8;
    public const int UI = 9;
}
