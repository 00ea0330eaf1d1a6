using Brimhold.Engine;

namespace Brimhold.Game.Startup;

internal static class Labels
{
    /// <summary>Templates may leave a label out.</summary>
    public static void SetText(this Text? label, string text)
    {
        if (label != null)
            label.text = text;
    }
}
