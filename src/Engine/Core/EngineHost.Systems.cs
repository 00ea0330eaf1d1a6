namespace Brimhold.Engine;

public sealed partial class EngineHost
{
    /// <summary>
    /// Each system joins the frame here. Within a phase the order of these lines decides; <c>Install</c> adds a system's own steps.
    /// </summary>
    private void InstallSystems()
    {
        OnClose(Preferences.Close);
        if (window is not null)
        {
            OnClose(() => window.KeepSize(isLast: true));
            SystemInfo.ReadGraphics(window.Gl);
        }
        Screen.Follow(window);
        RenderSystem.Install(this);
        OnPhase(FramePhase.Input, () => Screen.Follow(window));
        OnPhase(FramePhase.FixedStep, PhysicsWorld.StepByItself);
        OnClose(PhysicsWorld.Reset);
        OnPhase(FramePhase.Animate, NavCrowd.Step);
        OnClose(Navigation.Reset);
        OnClose(Assets.Reset);
        // Before the layout, which must see poses that were changed late in the frame.
        AnimationSystem.Install(this);
        EffectSystem.Install(this);
        SoundEngine.Install(this);
        CanvasSystem.Install(this);
        OnPhase(FramePhase.Input, InputSystem.BeginFrame);
        OnPhase(FramePhase.Input, GestureSystem.Process);
        OnPhase(FramePhase.Events, EventSystem.Process);
        OnClose(InputSystem.Reset);
        OnClose(GestureSystem.Reset);
        OnClose(EventSystem.Reset);
        OnClose(Font.Reset);
        OnClose(RichTextAssets.Reset);
    }
}
