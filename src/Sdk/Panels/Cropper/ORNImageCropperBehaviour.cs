/*
 * Lets the player move, zoom and cut out a picture in a panel that belongs to the game's
 * interface, and hands the result to a callback. SetupUI has to come before Show: it finds the
 * parts by name, builds the CroppedPicture and wires the buttons, and until then loading, dragging
 * and scrolling are skipped. Show keeps the callback and the size, switches the object on and
 * loads the file. Either button ends in Hide, by way of CropperButtons, whose steps the SDK's own
 * cropper panel shares.
 */
using System;
using Brimhold.Engine;
using ORN.Base.Foundation.UI.Framework;
using ORN.Bridge.Common;

namespace Brimhold.Sdk.Panels;

/// <summary>The cropper as a part of the game's own interface: set up once, and switched on for each picture.</summary>
public class ORNImageCropperBehaviour : ORNBaseMonoBehaviour, IDrag, IScroll
{
    [Stored] private float zoomSpeed = 0.05f;

    // Names of the parts, which a template may change.
    [Stored] private string imageCropperRootName = "ORNImageCropperRoot";
    [Stored] private string imageToCropName = "ORNImageCropper.ImageToCrop";
    [Stored] private string maskImageName = "ORNImageCropper.MaskImage";
    [Stored] private string actionsRootName = "ORNImageCropper.NavButtons";
    [Stored] private string cancelButtonName = "ORNImageCropper.CancelButton";
    [Stored] private string cropButtonName = "ORNImageCropper.CropButton";

    private CroppedPicture? picture;
    private Text? cancelText, confirmText;
    private ORNImageCropperDelegate? cropped;
    private int size;

    // Written by the game.
    public Action? OnCancelClick, OnConfirmClick, OnClose;

    /// <exception cref="InvalidOperationException">A part is missing.</exception>
    public void SetupUI()
    {
        picture = new CroppedPicture(Part<Image>(imageToCropName), Part<RectTransform>(maskImageName));
        var buttons = actionsRootName + "/";
        // Both handlers read the fields when they are clicked, so a size, callback or
        // OnCancelClick that is set after this still counts.
        cancelText = SetUp(buttons + cancelButtonName, () => CropperButtons.Cancel(picture, OnCancelClick, Hide));
        confirmText = SetUp(buttons + cropButtonName, () => CropperButtons.Confirm(picture, size, OnConfirmClick, cropped, Hide));
        SetCancelText(GetI18NString(CropperButtons.CancelKey));
        SetConfirmText(GetI18NString(CropperButtons.ConfirmKey));
        SetCancelColor(1, 1, 1, 1);
        SetConfirmColor(1, 1, 1, 1);
    }

    /// <param name="size">The side of the square result, in pixels.</param>
    /// <param name="handler">Isn't called when the player cancels.</param>
    public void Show(string path, int size, ORNImageCropperDelegate? handler)
    {
        (cropped, this.size) = (handler, size);
        GameObject.SetActive(true);
        // The smallest zoom is worked out from the sizes that mask and image have at this moment.
        // If the file can't be read, the panel stays open without a picture.
        picture?.Load(path);
    }

    public void SetCancelText(string? text) => CropperButtons.Write(cancelText, text);
    public void SetConfirmText(string? text) => CropperButtons.Write(confirmText, text);
    public void SetCancelColor(float r, float g, float b, float a) => CropperButtons.Paint(cancelText, new(r, g, b, a));
    public void SetConfirmColor(float r, float g, float b, float a) => CropperButtons.Paint(confirmText, new(r, g, b, a));

    public void OnDragged(PointerEvent e) => picture?.Drag(e);

    /// <summary>
    /// With the speed at 0.05, a scroll of 2 adds 0.1 to the zoom; CroppedPicture keeps the sum
    /// within its limits.
    /// </summary>
    public void OnScrolled(PointerEvent e) => picture?.Zoom(e.Scroll.y * zoomSpeed);

    /// <summary>
    /// Together with the empty Close this leaves hiding the panel to its two buttons and to the
    /// game, which owns the object.
    /// </summary>
    public override bool CanClose() => false;

    public override bool HasChildDialog() => false;

    public override void Close()
    {
    }

    public override void SetLifeCycle(ORNBehaviourLifeCycleInterface? lifeCycle)
    {
    }

    /// <summary>
    /// The object is off before OnClose runs, so a Show called from there isn't undone.
    /// </summary>
    private void Hide()
    {
        GameObject.SetActive(false);
        OnClose?.Invoke();
    }

    /// <summary>
    /// With the names as they stand, the cancel button is sought at
    /// ORNImageCropperRoot/ORNImageCropper.NavButtons/ORNImageCropper.CancelButton, below this
    /// object.
    /// </summary>
    private T Part<T>(string name) where T : Component => Transform.Find($"{imageCropperRootName}/{name}")?.GetComponent<T>()
        ?? throw new InvalidOperationException($"The cropper panel \"{Name}\" has no {typeof(T).Name} {name}");

    private Text? SetUp(string name, Action clicked)
    {
        var button = Part<Button>(name);
        PanelParts.OnClick(button, clicked);
        return button.GetComponentInChildren<Text>(true);
    }
}

/// <summary>What the buttons do in either look of the cropper.</summary>
internal static class CropperButtons
{
    public const string CancelKey = "Image_Cropper_Common_Prompt_Action_Cancel", ConfirmKey = "Image_Cropper_Common_Prompt_Action_Confirm";

    public static void Cancel(CroppedPicture picture, Action? clicked, Action close)
    {
        clicked?.Invoke();
        picture.Clear();
        close();
    }

    public static void Confirm(CroppedPicture picture, int size, Action? clicked, ORNImageCropperDelegate? cropped, Action close)
    {
        clicked?.Invoke();
        // Taken before the cut, so the callback gets the loaded picture even when cutting fails.
        var original = picture.Texture;
        Texture2D? result = null;
        try
        {
            result = picture.Crop(size);
        }
        catch (Exception e) when (e is InvalidOperationException or ArgumentException)
        {
            // Crop throws when no picture is loaded; the result then stays null, and the callback
            // hears false instead of the exception.
            ORNBridgeLog.Error("ImageCropper", e.Message, e);
        }
        try
        {
            cropped?.Invoke(result != null, original, result);
        }
        finally
        {
            // Closes even when the callback throws; the exception then goes on to the caller.
            close();
        }
    }

    public static void Write(Text? label, string? text)
    {
        // Null or empty keeps the label as it is, so a text can be replaced here but not blanked.
        if (!string.IsNullOrEmpty(text))
            PanelParts.Write(label, text);
    }

    public static void Paint(Text? label, Color color)
    {
        if (label)
            label.Color = color;
    }
}
