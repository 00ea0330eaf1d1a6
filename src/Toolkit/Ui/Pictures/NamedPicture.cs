using System;
using Brimhold.Engine;
using Quarn.Modular.Ioc;

namespace Brimhold.Toolkit.Ui;

/// <summary>
/// Shows a picture of the cache on an element, by its name. While it has a name, it holds that picture; until the picture is there,
/// the element shows the cache's default one.
/// </summary>
internal abstract class NamedPicture<T> where T : EngineObject
{
    private readonly Graphic owner;
    private readonly Action<string, T?> arrived;
    private ISpriteService? _iSpriteMgr;
    private Action<T?>? _loadFinishCB;
    private bool _bloading;
    private bool _bEnable;

    protected NamedPicture(Graphic owner)
    {
        this.owner = owner;
        // The cache knows its users by their callbacks.
        arrived = OnGetImageCallBack;
    }

    /// <summary>null until there was a name, empty after a picture could not be had.</summary>
    public string? Name { get; private set; }

    /// <summary>Whether the named picture is shown or on its way.</summary>
    public bool IsThere => _bloading || Shown && Shown.Name == Name;

    /// <summary>What the element shows now.</summary>
    protected abstract T? Shown { get; set; }

    /// <summary>Whether the element takes the size of each picture that arrives.</summary>
    protected abstract bool WantsNativeSize { get; }

    /// <summary>Shows another picture. Before the element is first enabled, the name is only noted as the default.</summary>
    /// <inheritdoc cref="Enable"/>
    public void Choose(string? name, ref string? defaultName, ref string? shownName, bool isAsync)
    {
        (defaultName, shownName) = _bEnable ? (defaultName, name) : (name, null);
        if (_bEnable && name != Name)
            Show(name, isAsync);
    }

    /// <summary>The element is shown: one without a name gets its default.</summary>
    /// <param name="defaultName">What is shown whenever the element is enabled without another name.</param>
    /// <param name="shownName">With it copies have the name that their model shows, too, and hold the picture for themselves.</param>
    public void Enable(string? defaultName, string? shownName, bool isAsync)
    {
        var name = _bEnable || string.IsNullOrEmpty(shownName) ? defaultName : shownName;
        _bEnable = true;
        if (string.IsNullOrEmpty(Name) && !string.IsNullOrEmpty(name))
            Show(name, isAsync);
    }

    public void Show(string? name, bool isAsync)
    {
        GiveBack();
        Name = name;
        if (string.IsNullOrEmpty(name))
        {
            Shown = null;
            return;
        }
        _iSpriteMgr ??= IoCRepository.Instance.Get<ISpriteService>();
        if (_iSpriteMgr is null)
        {
            OnGetImageCallBack(name, null);
            return;
        }
        if (isAsync && (!Shown || Shown.Name != name))
            Shown = DefaultOf(_iSpriteMgr);
        // Even what is loaded at once may come later: when somebody else is loading it already.
        _bloading = true;
        Load(_iSpriteMgr, name, isAsync, arrived);
    }

    public void OnLoadFinish(Action<T?>? callback)
    {
        if (_bloading)
            _loadFinishCB = callback;
        else
            callback?.Invoke(Shown);
    }

    /// <summary>For an element that has ended.</summary>
    public void Close()
    {
        GiveBack();
        Name = "";
        _loadFinishCB = null;
    }

    protected abstract T? DefaultOf(ISpriteService cache);

    protected abstract void Load(ISpriteService cache, string name, bool isAsync, Action<string, T?> callBack);

    protected abstract void Release(ISpriteService cache, string name, Action<string, T?> callBack);

    /// <summary>Runs after every answer, also when there is no picture.</summary>
    protected virtual void Answered()
    {
    }

    private void GiveBack()
    {
        _bloading = false;
        if (!string.IsNullOrEmpty(Name) && _iSpriteMgr is not null)
            Release(_iSpriteMgr, Name, arrived);
    }

    /// <param name="name">Empty when the cache has ended.</param>
    private void OnGetImageCallBack(string name, T? picture)
    {
        // Another listener of the same answer may have destroyed the element or named another picture.
        if (!owner || name.Length > 0 && name != Name)
            return;
        _bloading = false;
        if (picture != null)
        {
            Shown = picture;
            if (WantsNativeSize)
                owner.SetNativeSize();
        }
        else
        {
            if (name.Length > 0)
                EngineLog.Warn($"There is no picture \"{name}\" for \"{owner.Name}\"");
            Name = "";
        }
        var finished = _loadFinishCB;
        _loadFinishCB = null;
        finished?.Invoke(picture);
        Answered();
    }
}

/// <inheritdoc/>
internal abstract class NamedSprite(Graphic owner) : NamedPicture<Sprite>(owner)
{
    protected override Sprite? DefaultOf(ISpriteService cache) => cache.DefaultSprite;

    protected override void Load(ISpriteService cache, string name, bool isAsync, Action<string, Sprite?> callBack) =>
        cache.LoadSprite(name, isAsync, callBack);

    protected override void Release(ISpriteService cache, string name, Action<string, Sprite?> callBack) =>
        cache.ReleaseSprite(name, callBack);
}
