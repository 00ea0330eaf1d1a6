using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Settings;
using Brimhold.Toolkit.Ui;
using Quarn.Runtime;

namespace Quarn.Modular.UI;

/// <summary>
/// The root canvas of the interface, which all screens lie under. Screens are drawn for 1080 x 1920 units. A taller window gives them
/// more height; in a wider one they keep to a column of the usual shape in the middle, and masks cover the sides.
/// </summary>
public class UIRoot : MonoSingleton<UIRoot>
{
    private const string TivUiPath = "GameApp/UICamera/UINewRoot/TivUI";
    private const int TivUiOrder = 30000;

    /// <summary>The size that screens are drawn for.</summary>
    public static readonly Vector2 UIResolution = new(1080, 1920);

    /// <summary>Its shape: width by height.</summary>
    public static readonly float targetAspect = 0.5625f;

    private static ScreenOrientation curOrientation;
    private static Vector2 cacheData;
    private static Vector2 rootRectSize;
    private static CanvasScaler? scaler;

    /// <summary>Whether a window that is wider than the usual shape shows a column of that shape.</summary>
    public bool isFitAuto = true;

    /// <summary>The masks, which share a parent, and the column between them.</summary>
    public RectTransform? SafeAreaLeftTf;
    public RectTransform? SafeAreaRightTf;
    public RectTransform? SafeAreaCenterTf;

    private readonly List<SafeAreaPanel> listSafePanels = new(3);
    private readonly UiEvent _screenSizeChangedCallback = new();
    private Transform? _tivTr;

    /// <summary>As it was at the start.</summary>
    public static ScreenOrientation CurOrientation => curOrientation;

    /// <summary>A rectangle of the window's shape in units of the interface.</summary>
    public static float ScreenRectWidth => rootRectSize.x;
    public static float ScreenRectHeight => rootRectSize.y;

    public Canvas Canvas { get; private set; } = null!;

    internal bool AreMasksHidden => Masks is { GameObject.ActiveSelf: false };

    /// <summary>It keeps touches off what lies beside the screens, and offers nothing itself.</summary>
    internal bool IsMask(Component element) => Masks is { } masks && element.Transform.IsChildOf(masks);

    private Transform? Masks => SafeAreaLeftTf ? SafeAreaLeftTf.Parent : SafeAreaRightTf ? SafeAreaRightTf.Parent : null;

    /// <summary>The part of the window that screens use, from 0 to 1. All zero until it is known.</summary>
    public Rect SafeRect { get; private set; }

    /// <summary>The same part in pixels: left, right, bottom, top.</summary>
    public Vector4 GetScreenSize() => new(SafeRect.XMin * Screen.Width, SafeRect.XMax * Screen.Width, 0, Screen.Height);

    /// <summary>Called whenever the window has another shape, after everything has been fitted to it.</summary>
    public void AddScreenSizeChangedCallback(Action callback) => _screenSizeChangedCallback.Add(callback);

    public void RemoveScreenSizeChangedCallback(Action callback) => _screenSizeChangedCallback.Remove(callback);

    /// <summary>The layer with the platform's own panels, above everything of the game.</summary>
    public Transform GetTivUI()
    {
        if (!_tivTr)
            _tivTr = (GameObject.Find(TivUiPath) is { } present ? present : UILayers.Create("TivUI", TivUiOrder)).Transform;
        return _tivTr;
    }

    /// <summary>Keeps a panel clear of notches, from now on.</summary>
    public void RegisterToFitNotchScreen(SafeAreaPanel? panel)
    {
        if (!panel || listSafePanels.Contains(panel))
            return;
        listSafePanels.Add(panel);
        panel.FitNotchScreen(cacheData.x, cacheData.y);
    }

    public void RemoveFromFitNotchScreen(SafeAreaPanel panel) => listSafePanels.Remove(panel);

    public void SetSafeAreaMaskVisible(bool flag) => Masks.CustomSetActive(flag);

    public void OnGetAppVersion(string version) => IGameRoot.Running?.ShowVersion(version);

    /// <summary>Lets a picture cover the part of the window that screens use, without changing the picture's shape.</summary>
    public static void UpdateBackgroundSize(RawImage? image)
    {
        if (!image || !HasInstance() || Instance.Transform is not RectTransform root)
            return;
        var (wide, high) = (root.Rect.width * Instance.SafeRect.width, root.Rect.height);
        var own = image.RectTransform.Rect;
        var shape = image.Texture ? (float)image.Texture.Width / image.Texture.Height : own.width / own.height;
        if (!(shape > 0 && high > 0))
            return;
        image.RectTransform.AnchorMin = image.RectTransform.AnchorMax = new Vector2(0.5f, 0.5f);
        image.RectTransform.SizeDelta = shape < wide / high ? new Vector2(wide, wide / shape) : new Vector2(high * shape, high);
    }

    protected override void OnInit()
    {
        curOrientation = Screen.Orientation;
        ReadInsets();
        base.OnInit();
        if (GetComponent<Canvas>() is { } present)
            Canvas = present;
        else
        {
            Canvas = GameObject.AddComponent<Canvas>();
            Canvas.RenderMode = CanvasMode.Overlay;
        }
        scaler = GetComponent<CanvasScaler>();
        if (scaler)
        {
            FitScreen();
            FitNotchScreen();
            return;
        }
        GameObject.GetComponentEx<GraphicRaycaster>();
        scaler = GameObject.AddComponent<CanvasScaler>();
        scaler.ScaleMode = ScaleMode.ReferenceSize;
        scaler.ReferenceSize = UIResolution;
    }

    protected override void OnDispose()
    {
        listSafePanels.Clear();
        scaler = null;
        base.OnDispose();
    }

    protected override void OnRectChanged()
    {
        if (!scaler)
            return;
        FitScreen();
        FitNotchScreen();
        _screenSizeChangedCallback.Raise();
    }

    /// <summary>What notches cover, as shares of the screen: below and above on an upright screen, else left and right.</summary>
    private static void ReadInsets()
    {
        var insets = UIPlaces.SafeAreaInsets; // left, right, bottom, top
        cacheData = curOrientation == ScreenOrientation.Portrait
            ? new Vector2(insets.z / Screen.Height, insets.w / Screen.Height)
            : new Vector2(insets.x / Screen.Width, insets.y / Screen.Width);
    }

    /// <summary>Lets an area reach over the whole height, between two shares of the width.</summary>
    internal static void Stretch(RectTransform? area, float left, float right)
    {
        if (!area)
            return;
        area.AnchorMin = new Vector2(left, 0);
        area.AnchorMax = new Vector2(right, 1);
        area.OffsetMin = area.OffsetMax = default;
    }

    private void FitScreen()
    {
        var (wide, high) = ((float)Screen.Width, (float)Screen.Height);
        var shape = wide / high;
        var hasMasks = isFitAuto && shape > targetAspect;
        var share = hasMasks ? targetAspect / shape : 1;
        SafeRect = new Rect((1 - share) / 2, 0, share, 1);
        SetSafeAreaMaskVisible(hasMasks);
        Stretch(SafeAreaLeftTf, 0, SafeRect.XMin);
        Stretch(SafeAreaRightTf, SafeRect.XMax, 1);
        Stretch(SafeAreaCenterTf, SafeRect.XMin, SafeRect.XMax);

        // A window that is narrower than usual has the usual width, all others the usual height.
        var isNarrow = shape < targetAspect;
        scaler!.Match = isNarrow ? 0 : 1;
        // Grids count in the same call how many columns they have room for.
        scaler.Apply();
        rootRectSize = isNarrow || wide >= high ? new Vector2(UIResolution.y * shape, UIResolution.y) : new Vector2(UIResolution.x, UIResolution.x / shape);
    }

    private void FitNotchScreen()
    {
        foreach (var panel in listSafePanels)
        {
            if (panel)
                panel.FitNotchScreen(cacheData.x, cacheData.y);
        }
    }
}

/// <inheritdoc/>
public class OpenUIRoot : UIRoot;
