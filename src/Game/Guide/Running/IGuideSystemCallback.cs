using Brimhold.Engine;

namespace Framework.Guide;

/// <summary>What the guide asks of the game.</summary>
public interface IGuideSystemCallback
{
    /// <param name="bDoing">It starts; else it ends, and still counts as running.</param>
    void OnGuideGroupStatus(BaseNode triggerNode, bool bDoing);

    /// <summary>The event that a command of a node stands for.</summary>
    IUserData? OnGuideBuildEvent(string strEvent);

    /// <param name="pTrigger">Always null.</param>
    /// <returns>Whether it is taken care of.</returns>
    bool OnTriggerGuideEvent(IUserData pEvent, IUserData? pTrigger);

    void OnGuideExecuteNode(BaseNode pNode);

    /// <returns>Whether the node is done.</returns>
    bool OnGuideCheckSign(BaseNode pNode, CallbackParam param);

    /// <summary>The guide leaves the node by itself.</summary>
    void OnGuideNodeAutoNext(BaseNode pNode);

    /// <returns>false to have the step left as failed.</returns>
    bool OnGuideSuccssedListener(BaseNode pNode);

    /// <summary>The text that a tip's id stands for.</summary>
    string? OnGuideLanguageContent(string codeName);

    /// <summary>The panel wants a picture in one of its images.</summary>
    /// <returns>Whether it is taken care of.</returns>
    bool OnGuideLoadAsset(EngineObject? pCall, string file, bool bAsync);
}
