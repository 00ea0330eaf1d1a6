using Brimhold.Engine;
using Brimhold.Game.Startup;
using Quarn.Runtime;

namespace Quarn.Modular.UI;

/// <summary>
/// The root canvas of the interface, which all screens lie under. Screens are drawn for 1080 x 1920 units; a taller window gets more
/// height and a wider one more width.
/// </summary>
public class UIRoot : MonoSingleton<UIRoot>
{
    private const string TivUiPath = "GameApp/UICamera/UINewRoot/TivUI";
    private const int TivUiOrder = 30000;

    private static readonly Vector2 UIResolution = new(1080, 1920);
    private static Vector2 rootRectSize;
    private static CanvasScaler? scaler;

    /// <summary>Whether screens keep to a column of the usual shape in the middle of a wider window.</summary>
    public bool isFitAuto = true;

    private Transform? _tivTr;

    /// <summary>The screen's shape that the interface is drawn for: width by height.</summary>
    public static float targetAspect => UIResolution.x / UIResolution.y;

    /// <summary>A rectangle of the window's shape in UI units.</summary>
    public static float ScreenRectWidth => rootRectSize.x;
    public static float ScreenRectHeight => rootRectSize.y;

    /// <summary>The part of the window that screens use, from 0 to 1.</summary>
    public Rect SafeRect { get; private set; }

    /// <summary>The layer with the platform's own panels, above everything of the game.</summary>
    public Transform GetTivUI()
    {
        if (_tivTr == null)
            _tivTr = (GameObject.Find(TivUiPath) is { } present ? present : GameHelper.CreateUILayerRoot("TivUI", TivUiOrder)).Transform;
        return _tivTr;
    }

    /// <summary>Lets a picture cover the screen without changing its shape.</summary>
    public static void UpdateBackgroundSize(RawImage? image)
    {
        if (image == null || Instance.Transform is not RectTransform root)
            return;
        var (rect, own) = (root.Rect, image.RectTransform.Rect);
        var shape = image.Texture is { } texture && texture != null ? (float)texture.Width / texture.Height : own.width / own.height;
        var byWidth = scaler?.ScreenMatch == ScreenMatch.Expand || Screen.Width > Screen.Height || shape < rootRectSize.x / rootRectSize.y;
        var width = byWidth ? rect.width * Instance.SafeRect.width : rect.height * shape;
        image.RectTransform.AnchorMin = image.RectTransform.AnchorMax = new Vector2(0.5f, 0.5f);
        image.RectTransform.SizeDelta = new Vector2(width, width / shape);
    }

    protected override void OnInit()
    {
        base.OnInit();
        scaler = GetComponent<CanvasScaler>();
        FitScreen();
    }

    protected override void OnDispose()
    {
        scaler = null;
        base.OnDispose();
    }

    protected override void OnRectChanged() => FitScreen();

    private void FitScreen()
    {
        if (scaler == null)
            return;
        var (wide, high) = ((float)Screen.Width, (float)Screen.Height);
        var shape = wide / high;
        var part = isFitAuto && shape > targetAspect ? targetAspect / shape : 1;
        SafeRect = new Rect((1 - part) / 2, 0, part, 1);
        var isNarrow = shape < targetAspect;
        scaler.Match = isNarrow ? 0 : 1;
        rootRectSize = isNarrow || wide >= high ? new Vector2(UIResolution.y * shape, UIResolution.y) : new Vector2(UIResolution.x, UIResolution.x / shape);
    }
}

/// <inheritdoc/>
public class OpenUIRoot : UIRoot;
