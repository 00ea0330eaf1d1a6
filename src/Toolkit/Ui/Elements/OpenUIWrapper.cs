using System.Globalization;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>The wrapper that scripts use, with tweens of what the element shows. Each gives null when the element has no such part. Times are in seconds.</summary>
public class OpenUIWrapper : UIWrapper
{
    public Tween? TweenColor_Image(Color endValue, float duration) => Image is { } image ? Tweens.Color(image, endValue, duration) : null;

    public Tween? TweenFade_Image(float endValue, float duration) => Image is { } image ? Tweens.Fade(image, endValue, duration) : null;

    public Tween? TweenFillAmount_Image(float endValue, float duration) => Image is { } image ? Tweens.Fill(image, endValue, duration) : null;

    public Tween? TweenGradientColor_Image(Gradient gradient, float duration) => Image is { } image ? Tweens.Gradient(image, gradient, duration) : null;

    /// <summary>The same as <see cref="TweenColor_Image"/>.</summary>
    public Tween? TweenBlendableColor_Image(Color endValue, float duration) => TweenColor_Image(endValue, duration);

    public Tween? TweenColor_RawImage(Color endValue, float duration) => RawImage is { } image ? Tweens.Color(image, endValue, duration) : null;

    public Tween? TweenFade_RawImage(float endValue, float duration) => RawImage is { } image ? Tweens.Fade(image, endValue, duration) : null;

    public Tween? TweenColor_Text(Color endValue, float duration) => Text is { } label ? Tweens.Color(label, endValue, duration) : null;

    /// <inheritdoc cref="Tweens.Count"/>
    public Tween? TweenCounter_Text(int fromValue, int endValue, float duration, bool addThousandsSeparator, CultureInfo? culture) =>
        Text is { } label ? Tweens.Count(label, fromValue, endValue, duration, addThousandsSeparator, culture) : null;

    public Tween? TweenFade_Text(float endValue, float duration) => Text is { } label ? Tweens.Fade(label, endValue, duration) : null;

    /// <summary>Types a plain text, or a rich one when there is no plain one.</summary>
    /// <inheritdoc cref="Tweens.Type" path="/param"/>
    public Tween? TweenText_Text(string endValue, float duration, bool richTextEnabled, Scramble scrambleMode, string? scrambleChars) =>
        (Text as TextGraphic ?? RichText) is { } label ? Tweens.Type(label, endValue, duration, richTextEnabled, scrambleMode, scrambleChars) : null;

    /// <inheritdoc cref="Tweens.BlendColor"/>
    public Tween? TweenBlendableColor_Text(Color endValue, float duration) => Text is { } label ? Tweens.BlendColor(label, endValue, duration) : null;
}
