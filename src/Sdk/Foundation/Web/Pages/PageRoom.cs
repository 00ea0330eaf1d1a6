using System;
using Brimhold.Engine;

namespace Brimhold.Sdk.Foundation.Web;

/// <summary>
/// The room that a page and its frame have in the window. In a wide window they grow, for their words would be as small as the window is
/// low. It follows a window that is turned while a page is open.
/// </summary>
public class PageRoom : Behaviour
{
    /// <summary>The width for which the frame is drawn.</summary>
    private const float UsualWidth = 1080;

    private const float MostGrowth = 1.6f, LongestLine = 1904;

    private static readonly Vector2 margin = new(44, 104);

    protected override void OnEnable() => Fit();

    protected override void OnRectChanged() => Fit();

    private void Fit()
    {
        if (Transform is not RectTransform { Parent: RectTransform { Rect: { width: > 0 } window } } room)
            return;
        var growth = Math.Clamp(window.width / UsualWidth, 1, MostGrowth);
        var size = new Vector2(Math.Min((window.width - margin.x) / growth, LongestLine), (window.height - margin.y) / growth);
        room.LocalScale = new Vector3(growth, growth, 1);
        room.SizeDelta = size - new Vector2(window.width, window.height);
    }
}
