using System;
using System.Text;

namespace Brimhold.Engine;

/// <summary>What stands in place of letters that are still to be typed. Content and scripts use the numbers.</summary>
public enum Scramble
{
    None = 0,
    All = 1,
    Uppercase = 2,
    Lowercase = 3,
    Digits = 4,
    Custom = 5,
}

/// <summary>Types a text over the one that is there.</summary>
internal sealed class TypingTween : Tween
{
    private const string Capitals = "ABCDEFGHIJKLMNOPQRSTUVWXYZ", Small = "abcdefghijklmnopqrstuvwxyz", Digits = "0123456789";

    private readonly TextGraphic target;
    private readonly string text;
    private readonly string letters;
    private readonly bool tags;
    private readonly int visible;
    private readonly StringBuilder shown = new();
    private string before = "";

    public TypingTween(TextGraphic target, string text, float seconds, bool tags, Scramble scramble, string? letters) : base(seconds, target)
    {
        this.target = target;
        this.text = text;
        this.tags = tags;
        this.letters = scramble switch
        {
            Scramble.None => "",
            Scramble.All => Capitals + Small + Digits,
            Scramble.Uppercase => Capitals,
            Scramble.Lowercase => Small,
            Scramble.Digits => Digits,
            _ => letters ?? "",
        };
        for (var i = 0; i < text.Length; i++)
        {
            i = TagEnd(i);
            visible += i < text.Length ? 1 : 0;
        }
    }

    private protected override void Begin() => before = target.text ?? "";

    private protected override void Apply(float part)
    {
        var typed = (int)MathF.Round(visible * Maths.Clamp01(part));
        if (typed == visible)
        {
            target.text = text;
            return;
        }
        shown.Clear();
        var count = 0;
        for (var i = 0; i < text.Length; i++)
        {
            // All tags stay, so that one that is open finds its end.
            var next = TagEnd(i);
            shown.Append(text, i, next - i);
            i = next;
            if (i == text.Length)
                break;
            if (count++ < typed)
                shown.Append(text[i]);
            else if (letters.Length > 0)
                shown.Append(char.IsWhiteSpace(text[i]) ? text[i] : letters[Random.Shared.Next(letters.Length)]);
        }
        if (letters.Length == 0 && !tags && before.Length > typed)
            shown.Append(before, typed, before.Length - typed);
        target.text = shown.ToString();
    }

    /// <returns>the first place from there on that no tag covers</returns>
    private int TagEnd(int at)
    {
        while (tags && at < text.Length && text[at] == '<' && text.IndexOf('>', at) is var end and > 0)
            at = end + 1;
        return at;
    }
}
