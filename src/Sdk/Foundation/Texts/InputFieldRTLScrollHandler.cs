/*
 * Listens for cursor moves of the adapter on the same object and, when a corner of the cursor lies
 * outside the viewport, sets the vertical position from a hidden edge.
 */
using Brimhold.Engine;

namespace Brimhold.Sdk.Foundation.Texts;

/// <summary>Keeps the cursor in sight while a field's text scrolls in a view.</summary>
[Needs(typeof(InputFieldRTLAdapter))]
public class InputFieldRTLScrollHandler : Behaviour
{
    [Stored] private ScrollView? m_scrollRect;

    protected override void Awake() => GetComponent<InputFieldRTLAdapter>()!.InputFieldRtl.onCaretPositionChangedEvent.Add(Follow);

    private void Follow()
    {
        if (m_scrollRect is not { IsDestroyed: false, Content: { } content } view)
            return;
        var caret = GetComponent<InputFieldRTLAdapter>()!.InputFieldRtl.CaretCursorInfo;
        bool seesLower = Sees(caret.XMin, caret.YMin), seesUpper = Sees(caret.XMax, caret.YMax);
        if (seesLower && seesUpper)
            return;
        // When neither corner is seen, the lower edge decides.
        var target = seesLower ? caret.YMax : caret.YMin;
        var whole = content.Rect;
        // The share of the content's height below the target: with YMin -200 and height 200, a
        // target of -50 gives 150 / 200 = 0.75.
        view.VerticalPosition = whole.height == 0 ? 0 : Maths.Clamp01((target - whole.YMin) / whole.height);

        bool Sees(float x, float y)
        {
            var point = view.Viewport.InverseTransformPoint(content.TransformPoint(new Vector3(x, y, 0)));
            return RectUtilsExt.ContainsInclusive(view.Viewport.Rect, new Vector2(point.x, point.y));
        }
    }
}
