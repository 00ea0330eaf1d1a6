namespace Framework.Guide;

/// <summary>What the built-in kinds of execute nodes change on the panel.</summary>
public static class GuideExecudeHandler
{
    /// <returns>Whether the node was executed here.</returns>
    public static bool OnGuideExecuteNode(ExcudeNode node) => false;
}
