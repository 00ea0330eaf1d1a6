using System.Linq;
using Brimhold.Engine;

namespace Plateform;

/// <summary>Gives a field for long texts as much room to scroll in as its text needs.</summary>
public class InputContentSize : Behaviour
{
    private const float LeastWidth = 1546, UsualWidth = 1545.2f, LeastHeight = 715, UsualHeight = 714.42f;

    public Text? text;
    public InputField? input;
    public RectTransform? contents;

    protected override void FixedUpdate()
    {
        if (!text || !input || !contents)
            return;
        var lines = input.text.Split('\n');
        float width = 2 * lines.Max(line => line.Length) * text.FontSize, height = 2 * text.FontSize * lines.Length;
        contents.SizeDelta = new Vector2(width < LeastWidth ? UsualWidth : width, height < LeastHeight ? UsualHeight : height);
    }
}
