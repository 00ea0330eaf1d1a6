/*
 * Shares loaded sprites and textures among users by counting on two levels. Each item counts its
 * users in retain, and _assetbundleRef counts the items that exist for each bundle. Load creates
 * or joins an item, Loaded answers those who wait, and Release gives one use back; the latter two
 * end in RecycleUnused, which removes an item without users and lowers its bundle's count.
 * OnUpdate lets CleanMemory close bundles whose count has reached zero. Requests are served only
 * between OnStart and OnEnd, while there is a loader.
 */
using System;
using System.Collections.Generic;
using System.IO;
using Brimhold.Engine;
using Brimhold.Toolkit.Resources;
using Quarn;
using Quarn.Base;
using Quarn.Modular;
using Quarn.Modular.Ioc;
using Quarn.Runtime.Collections;
using Quarn.Runtime.Memory;

namespace Brimhold.Toolkit.Ui;

/// <summary>
/// Keeps the pictures of the interface while somebody holds their names, each loaded once. Bundles that no picture in use comes from
/// are closed every few seconds, so that a picture which is wanted again soon is still there.
/// </summary>
public class SpriteManager : UpdateModule, ISpriteService
{
    private const string DefaultName = "DynamicDefault";
    private const float MillisecondsBetweenSweeps = 3000;

    /// <summary>
    /// Counts items, not users: one sprite with five users adds 1. An entry at zero stays until the
    /// next sweep, and a new load before then raises it again.
    /// </summary>
    private readonly Dictionary<string, int> _assetbundleRef = [];
    private readonly Dictionary<string, SpriteItem> _spritesDict = [];
    private readonly Dictionary<string, TextureItem> _textureDict = [];
    /// <summary>
    /// Used only within a sweep and kept so that each one can fill the same list.
    /// </summary>
    private readonly List<string> _delAssetbundleList = [];
    private ResourceLoader? _loader;
    private Texture2D? _defaultTexture;
    private Sprite? _defaultSprite;
    private float _checkClearTime;
    [Autowired] private IAssetLocalHelper _iAssetHelper = null!;

    public Sprite? DefaultSprite => _defaultSprite;

    public Texture2D? DefaultTexture => _defaultTexture;

    public void LoadSprite(string name, bool bAsync, Action<string, Sprite?> callBack) => Load(_spritesDict, name, bAsync, callBack);

    public void ReleaseSprite(string name, Action<string, Sprite?> callBack) => Release(_spritesDict, name, callBack);

    public void LoadTexture(string name, bool bAsync, Action<string, Texture2D?> callBack) => Load(_textureDict, name, bAsync, callBack);

    public void ReleaseTexture(string name, Action<string, Texture2D?> callBack) => Release(_textureDict, name, callBack);

    /// <summary>Closes the bundles that no picture in use comes from.</summary>
    public void CleanMemory()
    {
        _delAssetbundleList.Clear();
        foreach (var (bundle, count) in _assetbundleRef)
        {
            if (count <= 0)
                _delAssetbundleList.Add(bundle);
        }
        foreach (var bundle in _delAssetbundleList)
        {
            // The clean callback is registered in OnInit, before OnStart creates the loader, so
            // there may be none yet.
            _loader?.UnLoadAssetbundle(bundle);
            _assetbundleRef.Remove(bundle);
        }
        _delAssetbundleList.Clear();
    }

    public void ShowDetailMemory(TextWriter? writer)
    {
        if (writer == null)
            return;
        writer.WriteLine(">>>>>>> SpriteManager Begin <<<<<<<<");
        writer.WriteLine("....AssetBundle Ref Info");
        foreach (var (bundle, count) in _assetbundleRef)
            writer.WriteLine("  assetbundleName: {0}, count:{1}", bundle, count);
        writer.WriteLine("....Sprite Ref Info");
        foreach (var (name, item) in _spritesDict)
            writer.WriteLine("  sprite: {0}, count: {1}", name, item.retain);
        writer.WriteLine("....Texture Ref Info");
        foreach (var (name, item) in _textureDict)
            writer.WriteLine("  texture: {0}, count: {1}", name, item.retain);
        writer.WriteLine(">>>>>> SpriteManager End <<<<<<");
    }

    protected override void OnInit()
    {
        base.OnInit();
        IoCRepository.Instance.Bind<ISpriteService>(this);
        MemoryMonitor.RegisterClean(CleanMemory);
        MemoryMonitor.RegisterPrint(ShowDetailMemory);
    }

    protected override void OnStart()
    {
        base.OnStart();
        _loader = ResourceLoader.Create();
        _checkClearTime = 0;
        // This use is not given back, so the default texture and its bundle stay until OnEnd.
        LoadTexture(DefaultName, false, UseDefault);
    }

    protected override void OnUpdate(float deltaTime)
    {
        _checkClearTime += deltaTime * 1000;
        if (_checkClearTime <= MillisecondsBetweenSweeps)
            return;
        _checkClearTime = 0;
        CleanMemory();
    }

    protected override void OnEnd()
    {
        base.OnEnd();
        _defaultTexture = null;
        // UseDefault created this sprite, so it is destroyed here, while the texture came from the
        // loader and is only let go.
        EngineObject.DestroyNow(_defaultSprite);
        _defaultSprite = null;
        // Those who hear that their picture won't come may ask for another one, which they are refused from here on.
        var loader = _loader;
        _loader = null;
        Empty(_spritesDict);
        Empty(_textureDict);
        _assetbundleRef.Clear();
        _delAssetbundleList.Clear();
        ResourceLoader.Destroy(loader);
    }

    protected override void OnDispose()
    {
        base.OnDispose();
        MemoryMonitor.UnRegisterClean(CleanMemory);
        MemoryMonitor.UnRegisterPrint(ShowDetailMemory);
    }

    private static void Empty<TItem>(Dictionary<string, TItem> items) where TItem : IClear
    {
        // The items are copied and the dictionary emptied first, so that a listener who calls back
        // during recycling finds no item and can't change what is being walked through.
        TItem[] all = [.. items.Values];
        items.Clear();
        foreach (var item in all)
            ClassPoolMgr.Recycle(item);
    }

    private void UseDefault(string name, Texture2D? texture)
    {
        if (texture == null)
            return;
        _defaultTexture = texture;
        _defaultSprite = Sprite.Create(texture, new Rect(0, 0, texture.Width, texture.Height), new Vector2(0.5f, 0.5f), 100, new Vector4(1, 1, 1, 1));
    }

    private void Load<TItem, T>(Dictionary<string, TItem> items, string name, bool bAsync, Action<string, T?> callBack)
        where TItem : PictureItem<T>, new()
        where T : EngineObject
    {
        // Refused requests are answered at once and count nothing.
        if (_loader is null || !_iAssetHelper.CheckAssetRes(name, out var info))
        {
            callBack(name, null);
            return;
        }
        if (!items.TryGetValue(name, out var item))
        {
            items[name] = item = ClassPoolMgr.AutoCreate<TItem>();
            // Raised only when an item is created, to match the single decrease in RecycleUnused.
            _assetbundleRef[info!.assetbundle] = _assetbundleRef.GetValueOrDefault(info.assetbundle) + 1;
        }
        // Counted before any callback or load, since a synchronous load may end inside LoadAsset,
        // and an item with no users would be recycled there.
        item.retain++;
        if (item.picture != null)
        {
            callBack(name, item.picture);
            return;
        }
        // Removing first keeps a callback from waiting twice. Each call has still been counted, so
        // two loads with one callback give one answer but need two releases.
        item.onLoadingCallback -= callBack;
        item.onLoadingCallback += callBack;
        // Later requests join the load that is under way, whichever method they ask for.
        if (item.bLoading)
            return;
        // Set before the call, because Loaded ignores items that aren't loading and may run before
        // LoadAsset returns.
        item.bLoading = true;
        var method = bAsync ? ResourceLoadMethod.ASync : ResourceLoadMethod.Sync;
        _loader.LoadAsset(name, asset => Loaded(items, name, asset as T), method, ResourceLoadType.NormalLoad, typeof(T));
    }

    private void Loaded<TItem, T>(Dictionary<string, TItem> items, string name, T? picture)
        where TItem : PictureItem<T>
        where T : EngineObject
    {
        // An answer may arrive after OnEnd has emptied the dictionary.
        if (!items.TryGetValue(name, out var item) || !item.bLoading)
            return;
        item.bLoading = false;
        item.picture = picture;
        // Nobody gives back what didn't come.
        if (picture == null)
            item.retain = 0;
        // The state is complete by now, so listeners may load or release the same name from within
        // their callback.
        item.Answer(name);
        // Removes the item if the load failed, so that the next request tries again, or if
        // everybody gave it back while it was loading.
        RecycleUnused(items, name, item);
    }

    private void Release<TItem, T>(Dictionary<string, TItem> items, string name, Action<string, T?> callBack)
        where TItem : PictureItem<T>
        where T : EngineObject
    {
        if (!items.TryGetValue(name, out var item))
            return;
        // Only the answer is called off. The load goes on, and Loaded clears up after it.
        if (item.bLoading)
            item.onLoadingCallback -= callBack;
        // Below zero, the picture would go while a later user still shows it.
        if (item.retain > 0)
            item.retain--;
        RecycleUnused(items, name, item);
    }

    private void RecycleUnused<TItem>(Dictionary<string, TItem> items, string name, TItem item) where TItem : PictureItem
    {
        // An answer's listener may have given the item back already.
        if (item.retain != 0 || item.bLoading || !ReferenceEquals(items.GetValueOrDefault(name), item))
            return;
        items.Remove(name);
        ClassPoolMgr.Recycle(item);
        // Lowers the count without closing the bundle. With two items from one bundle it goes from
        // 2 to 1 to 0, and the next sweep closes it.
        if (_iAssetHelper.CheckAssetRes(name, out var info) && _assetbundleRef.TryGetValue(info!.assetbundle, out var count))
            _assetbundleRef[info.assetbundle] = count - 1;
    }
}
