/*
 * Shows the cropper as a panel that the SDK's interface framework opens and closes. Show keeps
 * path, size and callback and asks for the panel; OnBindObject finds the parts and wires the
 * buttons, and OnBindData, which needs the picture made there, loads the file and sets the labels.
 * Drags and scrolls go to the CroppedPicture. Both buttons run the steps in CropperButtons and end
 * in CloseUIPanel.
 */
using System;
using Brimhold.Engine;
using ORN.Base.Foundation.UI.Framework;

namespace Brimhold.Sdk.Panels;

/// <summary>The cropper as one of the SDK's own panels. The back key leaves it open.</summary>
public class ORNMarloImageCropperBehaviour : ORNUIModuleBaseBehaviour, IDrag, IScroll
{
    [Stored] private float zoomSpeed = 0.05f;

    private CroppedPicture? picture;
    private Text? cancelText, cropText;
    private ORNImageCropperDelegate? cropped;
    private string imagePath = "";
    private int size;

    // Written by whoever shows it.
    public Action? OnCancelClick, OnConfirmClick, OnClose;

    /// <inheritdoc cref="ORNImageCropperBehaviour.Show"/>
    public void Show(string path, int size, ORNImageCropperDelegate? handler)
    {
        (cropped, imagePath, this.size) = (handler, path, size);
        // The values have to be stored by now: OnBindData loads the path, and the confirm button
        // uses the other two.
        ShowUIPanel();
    }

    public void SetCancelText(string? text) => CropperButtons.Write(cancelText, text);
    public void SetConfirmText(string? text) => CropperButtons.Write(cropText, text);
    public void SetCancelColor(float r, float g, float b, float a) => CropperButtons.Paint(cancelText, new(r, g, b, a));
    public void SetConfirmColor(float r, float g, float b, float a) => CropperButtons.Paint(cropText, new(r, g, b, a));

    public void OnDragged(PointerEvent e) => picture?.Drag(e);

    public void OnScrolled(PointerEvent e) => picture?.Zoom(e.Scroll.y * zoomSpeed);

    public override ORNUIPriority GetUIPriority() => ORNUIPriority.Priority;

    // Without one, what lies behind it would close.
    public override ORNBackKeyHandler? GetUIBackKeyHandler() => static () => { };

    protected override void OnBindObject()
    {
        var image = BindGameObject<Image>(null, "ORNImageCropper.ImageToCrop");
        var mask = BindGameObject<RectTransform>(null, "ORNImageCropper.MaskImage");
        // Where SetupUI in the game's own look throws, this returns with no picture set, and
        // loading, dragging and scrolling skip it.
        if (!image || !mask)
            return;
        // The handlers hold on to the local, which can't be null as the field can; size and
        // callbacks are still read at the click.
        var bound = picture = new CroppedPicture(image, mask);
        cancelText = BindGameObject<Text>(null, "ORNImageCropper.CancelButton.Text");
        cropText = BindGameObject<Text>(null, "ORNImageCropper.CropButton.Text");
        PanelParts.OnClick(BindGameObject<Button>(null, "ORNImageCropper.CancelButton"), () => CropperButtons.Cancel(bound, OnCancelClick, CloseUIPanel));
        PanelParts.OnClick(BindGameObject<Button>(null, "ORNImageCropper.CropButton"),
            () => CropperButtons.Confirm(bound, size, OnConfirmClick, cropped, CloseUIPanel));
    }

    protected override void OnBindData()
    {
        picture?.Load(imagePath);
        SetCancelText(GetI18NString(CropperButtons.CancelKey));
        SetConfirmText(GetI18NString(CropperButtons.ConfirmKey));
        SetCancelColor(1, 1, 1, 1);
        SetConfirmColor(1, 1, 1, 1);
    }

    protected override void OnClosed() => OnClose?.Invoke();
}
