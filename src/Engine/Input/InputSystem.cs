namespace Brimhold.Engine;

/// <summary>Turns the queued events into the state of one frame.</summary>
internal static class InputSystem
{
    public static void BeginFrame()
    {
    }

    public static void Reset()
    {
        InputQueue.Clear();
    }
}
