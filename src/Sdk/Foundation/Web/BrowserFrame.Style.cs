/*
 * Lets callers restyle the bar, buttons and error texts at any time. Most setters keep the value
 * in a field and also pass it to the part if that exists; ApplyStyle, called from Start after
 * Bind, runs them again with the kept values. The setters for the back button, the home button and
 * the error panel keep nothing and act only on parts already found.
 */
using Brimhold.Engine;

namespace ORN.Base.Foundation.UI;

// How the frame looks. What is set before its parts are found is applied when the page opens.
public sealed partial class BrowserFrame
{
    private string? title, titleColor, navBarColor, errorTip, errorReloadTip;
    private bool navBarVisible = true, navBarCloseButtonVisible = true;
    private Sprite? closeButtonImageSprite, backButtonImageSprite, homeButtonImageSprite;

    public void SetTitle(string? text)
    {
        // The kept title also decides what happens later: only while it is null or empty does a
        // loaded page put its own title into the bar.
        title = text;
        SetText(TitleText, text, "title");
    }

    /// <param name="color">Anything without a "#" is none.</param>
    public void SetTitleColor(string? color)
    {
        titleColor = color;
        if (TitleText is { } label && TryRead(color, "titleColor", out var read))
            label.Color = read;
    }

    /// <summary>A flat colour in the place of the header's picture.</summary>
    public void SetNavBarBackGround(string? color)
    {
        navBarColor = color;
        // An unreadable colour leaves both the tint and the picture of the header as they are.
        if (!navBarImage || !TryRead(color, "navBarColor", out var read))
            return;
        navBarImage.Color = read;
        navBarImage.Sprite = null;
    }

    /// <summary>Without the bar the page takes its room, too; the bar itself stays where it is.</summary>
    public void SetNavBarVisible(bool visible)
    {
        navBarVisible = visible;
        // Moves the page's upper right corner: (2, -84) leaves room for the header, (2, 0) fills
        // the height.
        browserArea?.OffsetMax = new Vector2(PageOverhang, visible ? -HeaderHeight : 0);
    }

    public void SetNavBarCloseButtonVisible(bool visible)
    {
        navBarCloseButtonVisible = visible;
        SetCloseButtonVisible(visible);
    }

    /// <summary>
    /// Doesn't keep the value, so a call before Start is overruled there by
    /// navBarCloseButtonVisible.
    /// </summary>
    public void SetCloseButtonVisible(bool visible) => closeButton?.GameObject.SetActive(visible);

    /// <summary>
    /// Holds until the next navigation or successful load, when ShowBack sets it by whether the
    /// browser can go back.
    /// </summary>
    public void SetNavBarBackButtonVisible(bool visible) => backButton?.GameObject.SetActive(visible);

    /// <summary>
    /// Bind hides the home button, so it takes a call with false after that to show it.
    /// </summary>
    public void SetHomePageHidden(bool hidden) => homeButton?.GameObject.SetActive(!hidden);

    public void SetErrorTip(string? text)
    {
        errorTip = text;
        SetText(Part<Text>("Error.Panel.Tip"), text, "errorTip");
    }

    public void SetErrorReloadTip(string? text)
    {
        errorReloadTip = text;
        SetText(Part<Text>("Error.Panel.Reload.Text"), text, "errorReloadTip");
    }

    public void SetCloseButtonImageSprite(Sprite? sprite) => SetPicture(ref closeButtonImageSprite, sprite, closeButton);

    public void SetBackButtonImageSprite(Sprite? sprite) => SetPicture(ref backButtonImageSprite, sprite, backButton);

    public void SetHomeButtonImageSprite(Sprite? sprite) => SetPicture(ref homeButtonImageSprite, sprite, homeButton);

    public void ShowErrorPanel() => errorPanel?.SetActive(true);

    public void HideErrorPanel() => errorPanel?.SetActive(false);

    private void ApplyStyle()
    {
        SetTitle(title);
        SetTitleColor(titleColor);
        SetNavBarBackGround(navBarColor);
        SetNavBarVisible(navBarVisible);
        SetNavBarCloseButtonVisible(navBarCloseButtonVisible);
        SetErrorTip(errorTip);
        SetErrorReloadTip(errorReloadTip);
        SetCloseButtonImageSprite(closeButtonImageSprite);
        SetBackButtonImageSprite(backButtonImageSprite);
        SetHomeButtonImageSprite(homeButtonImageSprite);
    }

    /// <summary>
    /// A null or empty text leaves the label unchanged, so it can't be used to clear one.
    /// </summary>
    private void SetText(Text? label, string? text, string what)
    {
        if (!label || string.IsNullOrEmpty(text))
            return;
        Debug($"{what}:{text}");
        label.text = text;
    }

    /// <summary>
    /// A null sprite is kept but doesn't touch the button, which goes on showing the picture it got
    /// in Bind.
    /// </summary>
    private void SetPicture(ref Sprite? field, Sprite? sprite, Button? button)
    {
        field = sprite;
        if (sprite)
            button?.GetComponent<Image>()?.Sprite = sprite;
    }

    /// <summary>
    /// "red" is turned down before parsing, "#ff0000" goes on to the parser. After false, the
    /// colour that comes out is not to be used.
    /// </summary>
    private bool TryRead(string? color, string what, out Color read)
    {
        read = default;
        if (color?.Contains('#') != true)
            return false;
        Debug($"{what}:{color}");
        return Color.TryParse(color, out read);
    }
}
