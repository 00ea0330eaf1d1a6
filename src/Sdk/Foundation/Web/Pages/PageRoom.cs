using System;
using Brimhold.Engine;

namespace Brimhold.Sdk.Foundation.Web;

/// <summary>
/// The room that a page and its frame have in the window: as much as the page needs. In a wide window they grow, for their words would be as small
/// as the window is low. It follows a window that is turned while a page is open.
/// </summary>
public class PageRoom : Behaviour
{
    /// <summary>The width for which the frame is drawn. Longer lines would be hard to read.</summary>
    private const float UsualWidth = 1080;

    private const float MostGrowth = 1.6f;

    /// <summary>What the frame adds to its page, and how low it can be: a page that doesn't come is told of in it, too.</summary>
    private const float FrameHeight = 108, LeastHeight = 640;

    private static readonly Vector2 margin = new(44, 104);

    private PageView? page;
    private float pageHeight;

    protected override void OnEnable()
    {
        page = GetComponentInChildren<PageView>(true);
        Fit();
    }

    protected override void OnRectChanged() => Fit();

    /// <summary>The frame never gets lower while it is open, or its buttons would jump from page to page.</summary>
    protected override void LateUpdate()
    {
        if (!page || page.WholeHeight <= pageHeight)
            return;
        pageHeight = page.WholeHeight;
        Fit();
    }

    private void Fit()
    {
        if (Transform is not RectTransform { Parent: RectTransform { Rect: { width: > 0 } window } } room)
            return;
        var growth = Math.Clamp(window.width / UsualWidth, 1, MostGrowth);
        var most = (window.Size - margin) / growth;
        var size = new Vector2(Math.Min(most.x, UsualWidth), Math.Min(most.y, Math.Max(pageHeight + FrameHeight, LeastHeight)));
        room.LocalScale = new Vector3(growth, growth, 1);
        room.SizeDelta = size - new Vector2(window.width, window.height);
    }
}
