using Brimhold.Engine;
using Brimhold.Toolkit.Render;
using Quarn.Modular.UI;

namespace Brimhold.Toolkit.Ui;

/// <summary>Lets a background picture cover the screen.</summary>
public class BgAutoFit : Behaviour
{
    /// <summary>The picture is a <see cref="UIDynamicRawImage"/>, which asks for the fitting whenever it has a new texture.</summary>
    public bool IsDynamicRawImage = true;

    /// <summary>Whether the picture also moves to the middle of the screen, wherever its parent is.</summary>
    public bool IsNeedMoveCenter = true;

    private RawImage? rawImage;

    public void UpdateBackgroundSize(RawImage? image)
    {
        if (!image)
            return;
        rawImage = image;
        UIRoot.UpdateBackgroundSize(image);
        if (!IsNeedMoveCenter || CameraMgr.Instance.GetCameraByType(E_Camera_Def.UICamera) is not { } camera)
            return;
        if (image.Transform.Parent is not RectTransform parent || !UIRoot.HasInstance())
            return;
        var middle = RectTools.WorldToScreen(camera, UIRoot.Instance.Transform.Position);
        if (RectTools.ScreenToLocal(parent, middle, camera, out var local))
            image.Transform.LocalPosition = new Vector3(local.x, local.y, 0);
    }

    protected override void Awake()
    {
        if (UIRoot.HasInstance())
            UIRoot.Instance.AddScreenSizeChangedCallback(FitAgain);
        // Its place is known only when its screen has a parent, but nobody shall see it in another size before.
        if (!IsDynamicRawImage)
            UIRoot.UpdateBackgroundSize(GetComponent<RawImage>());
    }

    protected override void Start()
    {
        if (!IsDynamicRawImage)
            UpdateBackgroundSize(GetComponent<RawImage>());
    }

    protected override void OnDestroy()
    {
        if (UIRoot.HasInstance())
            UIRoot.Instance.RemoveScreenSizeChangedCallback(FitAgain);
    }

    private void FitAgain() => UpdateBackgroundSize(rawImage);
}

/// <inheritdoc/>
public class OpenBgAutoFit : BgAutoFit;
