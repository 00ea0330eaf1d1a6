using Brimhold.Engine;

namespace Brimhold.Sdk.Panels;

/// <param name="originalImage">null when there was no picture.</param>
/// <param name="croppedImage">null when nothing could be cut out.</param>
public delegate void ORNImageCropperDelegate(bool result, Texture2D? originalImage, Texture2D? croppedImage);

/// <param name="ImageCropper">The panel's object.</param>
public record struct ORNImageCropperUIGameObjects(GameObject? ImageCropper);

/// <summary>Brings in a cropper panel that the game has placed in its own interface.</summary>
public abstract class ORNImageCropperUIDelegate
{
    public abstract ORNImageCropperUIGameObjects WillSetupUIGameObjects();

    /// <summary>Here the game says what its buttons do.</summary>
    public virtual void DidSetUpImageCropperObject(ORNImageCropperBehaviour imageCropperBehaviour)
    {
    }
}

public class ORNDidSetupImageCropperUIListener;

/// <summary>Keeps what the game has said about its cropper, for whoever opens one.</summary>
public sealed class ORNImageCropperImpl
{
    public ORNImageCropperUIDelegate? UIDelegate { get; private set; }
    public ORNDidSetupImageCropperUIListener? UIListener { get; private set; }

    public void SetDelegate(ORNImageCropperUIDelegate? uiDelegate) => UIDelegate = uiDelegate;

    public void SetDidSetupUIListener(ORNDidSetupImageCropperUIListener? uiListener) => UIListener = uiListener;
}
