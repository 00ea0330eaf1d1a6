using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>Brings pointer, wheel and keys to the elements on the screen. One of them works at a time.</summary>
public class EventSystem : Behaviour
{
    /// <summary>null while no scene has brought one.</summary>
    public static EventSystem? Current { get; private set; }

    /// <summary>The element that keys and typed text go to.</summary>
    public GameObject? Selected { get; private set; }

    /// <summary>The element that arrow keys select while none is.</summary>
    [field: Stored] public GameObject? FirstSelected { get; set; }

    /// <summary>A selection is being changed right now; its handlers can't start another.</summary>
    public bool IsSelecting { get; private set; }

    /// <summary>How many pixels a pointer moves before its press becomes a drag.</summary>
    [field: Stored] public int DragThreshold { get; set; } = 10;

    public void Select(GameObject? target) => throw new NotImplementedException();

    /// <summary>Asks all active raycasters and fills the caller's list, topmost hit first.</summary>
    public void Raycast(PointerEvent pointer, List<PointerHit> hits) => throw new NotImplementedException();

    /// <summary>Whether an element lies under the mouse, or under a finger.</summary>
    public bool IsPointerOverUi(long? finger = null) => throw new NotImplementedException();

    /// <summary>The events phase of the frame.</summary>
    internal static void Process()
    {
    }

    internal static void Reset()
    {
        Current = null;
        Raycaster.Reset();
    }
}
