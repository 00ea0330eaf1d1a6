using Brimhold.Engine;

namespace Brimhold.Game.Samples;

/// <summary>Lets the raw image beside it, whose picture is that of the whole screen, show the part of it that lies behind the image.</summary>
[Needs(typeof(RawImage))]
public sealed class ScreenPart : Behaviour
{
    private static readonly Vector3[] corners = new Vector3[4];

    private RawImage image = null!;

    protected override void Awake() => image = GetComponent<RawImage>()!;

    protected override void LateUpdate()
    {
        image.RectTransform.GetWorldCorners(corners);
        var camera = image.Canvas?.EventCamera;
        var screen = new Vector2(Screen.Width, Screen.Height);
        Vector2 low = RectTools.WorldToScreen(camera, corners[0]) / screen, high = RectTools.WorldToScreen(camera, corners[2]) / screen;
        image.UvRect = new Rect(low.x, low.y, high.x - low.x, high.y - low.y);
    }
}
