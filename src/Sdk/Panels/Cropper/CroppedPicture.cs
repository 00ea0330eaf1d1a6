using System;
using System.IO;
using Brimhold.Engine;
using ORN.Bridge.Common;

namespace Brimhold.Sdk.Panels;

/// <summary>A picture that is moved and zoomed below a mask, always fills it, and can be cut out there.</summary>
internal sealed class CroppedPicture
{
    private const string TAG = "ImageCropper";
    private const float Closest = 2;

    private readonly Image image;
    private readonly RectTransform mask;
    private float zoom = 1, minZoom = 1, maxZoom = Closest;

    public CroppedPicture(Image image, RectTransform mask)
    {
        (this.image, this.mask) = (image, mask);
        image.PreserveAspect = true;
    }

    /// <summary>null while there is none.</summary>
    public Texture2D? Texture => image.Sprite?.Texture;

    /// <summary>Where the picture lies in its element, unzoomed.</summary>
    private Rect Shown
    {
        get
        {
            var rect = image.RectTransform.Rect;
            var size = image.Sprite!.Rect.Size;
            size *= Math.Min(rect.width / size.x, rect.height / size.y);
            var pivot = image.RectTransform.Pivot;
            return new Rect(rect.x + (rect.width - size.x) * pivot.x, rect.y + (rect.height - size.y) * pivot.y, size.x, size.y);
        }
    }

    /// <summary>The mask alone, without what hangs on it, in the units of the element's parent, where the element moves.</summary>
    private Rect Window
    {
        get
        {
            var (parent, rect) = (image.Transform.Parent!, mask.Rect);
            var low = parent.InverseTransformPoint(mask.TransformPoint(new Vector3(rect.x, rect.y, 0)));
            var high = parent.InverseTransformPoint(mask.TransformPoint(new Vector3(rect.x + rect.width, rect.y + rect.height, 0)));
            return new Rect(low.x, low.y, high.x - low.x, high.y - low.y);
        }
    }

    /// <summary>A file that can't be read shows nothing.</summary>
    public void Load(string path)
    {
        Clear();
        if (Read(path) is not { } texture)
            return;
        image.Sprite = Sprite.Create(texture, new Rect(0, 0, texture.Width, texture.Height), new Vector2(0.5f, 0.5f));
        image.enabled = true;
        Rect shown = Shown, window = Window;
        minZoom = Math.Max(window.width / shown.width, window.height / shown.height);
        maxZoom = Math.Max(Closest, minZoom);
        zoom = Math.Max(1, minZoom);
        Place(window.Center);
    }

    public void Clear()
    {
        image.Sprite = null;
        image.enabled = false;
    }

    /// <param name="steps">Above 0 brings the picture closer.</param>
    public void Zoom(float steps)
    {
        if (image.Sprite is null)
            return;
        var centre = Centre();
        zoom = Maths.Clamp(zoom + steps, minZoom, maxZoom);
        Place(centre);
    }

    /// <summary>Moves the picture with the pointer.</summary>
    public void Drag(PointerEvent e)
    {
        var parent = (RectTransform)image.Transform.Parent!;
        if (image.Sprite is null || !RectTools.ScreenToLocal(parent, e.Position, e.PressCamera, out var now)
            || !RectTools.ScreenToLocal(parent, e.Position - e.Delta, e.PressCamera, out var before))
            return;
        Place(Centre() + now - before);
    }

    /// <summary>Cuts out what is seen through the mask.</summary>
    /// <param name="size">The side of the square result, in pixels.</param>
    /// <exception cref="InvalidOperationException">There is no picture.</exception>
    public Texture2D Crop(int size)
    {
        var texture = Texture ?? throw new InvalidOperationException("There is no picture to cut out");
        var window = Window;
        var pixelsPerUnit = texture.Width / (Shown.width * zoom);
        var offset = window.Center - Centre();
        (var x, var width) = Cut(offset.x, window.width, texture.Width);
        (var y, var height) = Cut(offset.y, window.height, texture.Height);
        return PictureScaler.Scale(texture, x, y, width, height, size);

        (int From, int Length) Cut(float offset, float length, int pixels)
        {
            length *= pixelsPerUnit;
            var from = (int)MathF.Round(offset * pixelsPerUnit + (pixels - length) / 2);
            if (from < 0)
                (length, from) = (length + from, 0);
            return (from, (int)MathF.Round(Math.Min(length, pixels - from)));
        }
    }

    private static Texture2D? Read(string path)
    {
        try
        {
            var texture = new Texture2D(2, 2);
            if (texture.LoadImage(File.ReadAllBytes(path)))
                return texture;
            ORNBridgeLog.Error(TAG, Path.GetFileName(path) + " is no picture");
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or ArgumentException)
        {
            ORNBridgeLog.Error(TAG, "The picture can't be read", e);
        }
        return null;
    }

    private Vector2 Centre()
    {
        var at = image.Transform.LocalPosition;
        return new Vector2(at.x, at.y) + Shown.Center * zoom;
    }

    /// <summary>As near to that place as the mask stays filled.</summary>
    private void Place(Vector2 centre)
    {
        Rect shown = Shown, window = Window;
        // Rounding may leave a picture a hair too small.
        float roomX = Math.Max(0, (shown.width * zoom - window.width) / 2), roomY = Math.Max(0, (shown.height * zoom - window.height) / 2);
        var x = Maths.Clamp(centre.x, window.Center.x - roomX, window.Center.x + roomX);
        var y = Maths.Clamp(centre.y, window.Center.y - roomY, window.Center.y + roomY);
        var element = image.Transform;
        element.LocalScale = new Vector3(zoom, zoom, 1);
        element.LocalPosition = new Vector3(x - shown.Center.x * zoom, y - shown.Center.y * zoom, element.LocalPosition.z);
    }
}
