using System;
using Brimhold.Engine;

namespace Brimhold.Game.Samples;

/// <summary>Fields for languages that run to the left leave the cursor before what is pasted. With this beside them players go on writing behind it.</summary>
[Needs(typeof(InputField))]
public sealed class PasteCursor : Behaviour
{
    private InputField field = null!;
    private int behind;

    protected override void Awake() => field = GetComponent<InputField>()!;

    protected override void LateUpdate()
    {
        if (Input.KeyPressed(KeyCode.V) && (Input.KeyHeld(KeyCode.LeftControl) || Input.KeyHeld(KeyCode.RightControl)))
            field.CursorPlace = field.text.Length - behind;
        behind = field.text.Length - Math.Max(field.CursorPlace, field.SelectionStart);
    }
}
