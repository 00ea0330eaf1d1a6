using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>
/// A raw image whose texture is chosen by name at run time, and is there only while it is shown. A <see cref="BgAutoFit"/> beside it
/// fits each new texture to the screen.
/// </summary>
public class UIDynamicRawImage : RawImage
{
    /// <inheritdoc cref="UIDynamicImage._loadAsync"/>
    public bool _loadAsync = true;

    /// <inheritdoc cref="UIDynamicImage._defaultName"/>
    [Stored] private string? _defaultName = "";

    /// <inheritdoc cref="UIDynamicImage._shownName"/>
    [Stored] private string? _shownName;
    [Stored] private bool m_AutoSetNativeSize;

    private readonly Loaded named;
    private BgAutoFit? _autoFit;

    public UIDynamicRawImage() => named = new Loaded(this);

    /// <summary>The name of the texture that is shown or on its way; empty after one could not be had.</summary>
    public string? CurrentTexture
    {
        get => named.Name;
        set => named.Choose(value, ref _defaultName, ref _shownName, _loadAsync);
    }

    /// <inheritdoc cref="UIDynamicImage.AutoSetNativeSize"/>
    public bool AutoSetNativeSize { get => m_AutoSetNativeSize; set => m_AutoSetNativeSize = value; }

    /// <inheritdoc cref="UIDynamicImage.OnLoadSpriteFinish"/>
    public void OnLoadTextureFinish(Action<Texture2D?>? callback) => named.OnLoadFinish(callback);

    public void SetGray() => SetGrayEx(true);

    public void SetNormal() => SetGrayEx(false);

    public void SetGrayEx(bool gray) => UnityExtension.SetGray(this, gray);

    public bool IsGray() => UnityExtension.IsGray(this);

    /// <inheritdoc cref="UIDynamicImage.SetSingleColor"/>
    public void SetSingleColor(string htmlColor) => PictureLook.SetSingleColor(this, htmlColor);

    protected override void Awake() => _autoFit = GetComponent<BgAutoFit>();

    protected override void OnEnable() => named.Enable(_defaultName, _shownName, _loadAsync);

    protected override void OnRelease()
    {
        named.Close();
        base.OnRelease();
    }

    private sealed class Loaded(UIDynamicRawImage image) : NamedPicture<Texture2D>(image)
    {
        protected override Texture2D? Shown { get => image.Texture as Texture2D; set => image.Texture = value; }

        protected override bool WantsNativeSize => image.m_AutoSetNativeSize;

        protected override Texture2D? DefaultOf(ISpriteService cache) => cache.DefaultTexture;

        protected override void Load(ISpriteService cache, string name, bool isAsync, Action<string, Texture2D?> callBack) =>
            cache.LoadTexture(name, isAsync, callBack);

        protected override void Release(ISpriteService cache, string name, Action<string, Texture2D?> callBack) =>
            cache.ReleaseTexture(name, callBack);

        protected override void Answered()
        {
            if (image._autoFit)
                image._autoFit.UpdateBackgroundSize(image);
        }
    }
}
