using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>An image whose sprite is chosen by name at run time, and is there only while it is shown.</summary>
public class UIDynamicImage : Image
{
    /// <summary>Whether the game goes on while the sprite is loaded; the image shows a default one meanwhile.</summary>
    public bool _loadAsync = true;

    /// <summary>What is shown whenever the image is enabled without another name.</summary>
    [Stored, NamesAsset] private string? _defaultName;

    /// <summary>With it copies have the name that their model shows, too, and hold the sprite for themselves.</summary>
    [Stored] private string? _shownName;
    [Stored] private bool m_AutoSetNativeSize;

    private readonly NamedSprite named;

    public UIDynamicImage() => named = new Loaded(this);

    /// <summary>The name of the sprite that is shown or on its way; empty after one could not be had.</summary>
    public string? CurrentSprite
    {
        get => named.Name;
        set => named.Choose(value, ref _defaultName, ref _shownName, _loadAsync);
    }

    /// <summary>Whether the image takes the size of each sprite that has been loaded.</summary>
    public bool AutoSetNativeSize { get => m_AutoSetNativeSize; set => m_AutoSetNativeSize = value; }

    /// <summary>Calls back once with the sprite or null: when the present load ends, or now if there is none. Only the latest callback waits.</summary>
    public void OnLoadSpriteFinish(Action<Sprite?>? callback) => named.OnLoadFinish(callback);

    public void SetGray() => SetGrayEx(true);

    public void SetNormal() => SetGrayEx(false);

    public void SetGrayEx(bool gray) => UnityExtension.SetGray(this, gray);

    public bool IsGray() => UnityExtension.IsGray(this);

    /// <summary>Fills the sprite's shape with one colour.</summary>
    /// <param name="htmlColor">A text that names no colour leaves the present one.</param>
    public void SetSingleColor(string htmlColor) => PictureLook.SetSingleColor(this, htmlColor);

    protected override void OnEnable() => named.Enable(_defaultName, _shownName, _loadAsync);

    protected override void OnRelease()
    {
        named.Close();
        base.OnRelease();
    }

    private sealed class Loaded(UIDynamicImage image) : NamedSprite(image)
    {
        protected override Sprite? Shown { get => image.Sprite; set => image.Sprite = value; }

        protected override bool WantsNativeSize => image.m_AutoSetNativeSize;
    }
}
