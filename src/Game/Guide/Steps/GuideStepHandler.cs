namespace Framework.Guide;

/// <summary>What the built-in kinds of steps show and wait for.</summary>
public static class GuideStepHandler
{
    /// <returns>Whether the step was set up here.</returns>
    public static bool OnGuideExecuteNode(StepNode step) => false;

    /// <returns>Whether the step is done.</returns>
    public static bool OnGuideCheckSign(StepNode step, CallbackParam param) => false;

    /// <returns>Whether the game needn't be told.</returns>
    public static bool OnGuideNodeAutoNext(StepNode step) => false;
}
