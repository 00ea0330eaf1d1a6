using System;
using Brimhold.Engine;
using Brimhold.Sdk.Foundation.Texts;

namespace Brimhold.Game.Samples;

/// <summary>A field in which players write in any language and see Arabic and Hebrew as they read them. Its text is as it was typed.</summary>
public sealed class WritingField : InputFieldRTLAdapter
{
    /// <summary>The platform's fields leave the cursor before what is pasted; players go on writing behind it.</summary>
    protected override void Press(KeyEvent key)
    {
        var behind = text.Length - Math.Max(CursorPlace, SelectionStart);
        base.Press(key);
        if (key.Key == KeyCode.V && (key.Modifiers & (KeyModifiers.Control | KeyModifiers.System)) != 0 && (key.Modifiers & (KeyModifiers.Shift | KeyModifiers.Alt)) == 0)
            CursorPlace = text.Length - behind;
    }
}
