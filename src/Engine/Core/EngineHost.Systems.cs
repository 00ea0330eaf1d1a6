namespace Brimhold.Engine;

public sealed partial class EngineHost
{
    /// <summary>Each system joins the frame here, so that this list is the whole order of a frame's work.</summary>
    private void InstallSystems()
    {
        OnPhase(FramePhase.Input, InputSystem.BeginFrame);
        OnClose(InputSystem.Reset);
    }
}
