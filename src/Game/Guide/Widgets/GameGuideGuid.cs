using Brimhold.Engine;
using Framework.Guide;

namespace GameApp.Guide;

/// <inheritdoc/>
public class GuideGuid : Framework.Guide.GuideGuid;

/// <summary>Marks a place on a screen. Nothing asks for it.</summary>
public class GuideTagNode : Behaviour;

/// <summary>How scripts find the widgets that guides point at.</summary>
public static class GuideGuidUtil
{
    public static void AddGuid(Framework.Guide.GuideGuid guid) => GuideGuidUtl.OnAdd(guid, true);

    public static void RemoveGuid(Framework.Guide.GuideGuid guid) => GuideGuidUtl.OnRemove(guid);

    /// <returns>null also for one that isn't the game's own.</returns>
    /// <inheritdoc cref="GuideGuidUtl.FindGuide"/>
    public static GuideGuid? GetGuide(int guid, string? pathTag) => GuideGuidUtl.FindGuide(guid, pathTag) as GuideGuid;

    /// <inheritdoc cref="GuideGuidUtl.FindGuide"/>
    public static Transform? GetWidget(int guid, string? pathTag) => GuideGuidUtl.GetWidget(guid, pathTag, -1);

    /// <inheritdoc cref="GuideGuidUtl.GetNodeFullPath"/>
    public static string GetNodeFullPath(Transform? node) => GuideGuidUtl.GetNodeFullPath(node);

    /// <inheritdoc cref="GuideTag.GetParentLayerCnt"/>
    public static int GetParentLayerCnt(Transform? src, Transform? dst) => GuideTag.GetParentLayerCnt(src, dst);

    public static void AddTagNode(GuideTagNode node)
    {
    }

    public static void RemoveTagNode(GuideTagNode node)
    {
    }

    public static GuideTagNode? GetTagNode(GuideGuid guid) => null;
}
