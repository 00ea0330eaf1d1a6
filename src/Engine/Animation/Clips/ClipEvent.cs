using System;

namespace Brimhold.Engine;

/// <summary>
/// Calls a public method by name when a clip or a timeline passes a moment. The method takes nothing, a whole number, a float
/// or a text; which of the values here it gets follows from that.
/// </summary>
[Serializable]
public sealed class ClipEvent
{
    /// <summary>Seconds from the start; 0 and the full length count.</summary>
    public float time;

    public string method = "";
    public double number;
    public string text = "";

    public ClipEvent()
    {
    }

    public ClipEvent(float time, string method, string text = "", double number = 0)
    {
        this.time = time;
        this.method = method;
        this.text = text;
        this.number = number;
    }
}
