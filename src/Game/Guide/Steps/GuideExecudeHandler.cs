/*
 * Turns an execute node into calls on the guide's panel, chosen by the node's type. Mask and tip
 * nodes open the panel before they set it up, while the order node only changes its order. A node
 * that is dealt with leaves the panel marked as doing something; without a panel, or for another
 * type, the answer is false and nothing is changed.
 */
using Brimhold.Engine;

namespace Framework.Guide;

/// <summary>The nodes that change the guide's panel: mask, tips and order. Ports as in <see cref="GuideStepHandler"/>.</summary>
public static class GuideExecudeHandler
{
    /// <returns>Whether it was one of them.</returns>
    public static bool OnGuideExecuteNode(ExcudeNode node)
    {
        if (GuideSystem.getInstance().GetGuidePanel() is not { } panel)
            return false;
        switch ((GuideExcudeType)node.type)
        {
            case GuideExcudeType.MaskAble:
                ExcudeMaskNode(node, panel);
                break;
            case GuideExcudeType.Tips:
                ExcudeTipsNode(node, panel);
                break;
            case GuideExcudeType.TipsByGUI:
                ExcudeTipsNodeByGUI(node, panel);
                break;
            case GuideExcudeType.SetGuideOger:
                panel.SetOrder(node.Int(0));
                break;
            default:
                return false;
        }
        panel.m_bDoing = true;
        return true;
    }

    public static void ExcudeMaskNode(ExcudeNode node, GuidePanel panel)
    {
        // Only the setup is skipped here: the caller still marks the panel and reports the node as
        // handled.
        if (node._Ports.Count == 0)
        {
            EngineLog.Error($"引导组:{node.guideGroupGUID},节点:{node.Guid},的端口数据为空!");
            return;
        }
        panel.Open();
        panel.SetMaskSpeed(node.Part(7));
        // A scale of 0 or a missing port gives 1 by 1, so the shape keeps its size. The speed
        // above is in thousandths: 500 gives 0.5.
        panel.SetMaskShapeScale(node.Scale(4));
        panel.SetMaskShape((EMaskType)node.Int(3));
        panel.SetMaskActive(node.Is(0));
        panel.SetMaskColor(node.Color(1));
        panel.SetPenetrateEnable(node.Is(2), node.Int(5), node.Str(6));
    }

    /// <summary>A tip at a place of its own.</summary>
    public static void ExcudeTipsNode(ExcudeNode node, GuidePanel panel)
    {
        panel.Open();
        // Port 9 counts only while port 8 is exactly 1; otherwise 0 is passed. The zeros and empty
        // strings stand where the other kind of tip names its widgets.
        panel.AddTipDock((EDescBGType)node.Int(0), Text(node, 1), Text(node, 2), node.Color(3), node.Is(8) ? node.Int(9) : 0, 0,
            new Vector3(node.Int(5), node.Int(6), node.Int(7)), node.Is(4), 0, "", 0, "", node.Is(10));
        panel.SetAvatarEnable(node.Is(11), node.Str(12));
    }

    /// <summary>A tip that follows a widget.</summary>
    public static void ExcudeTipsNodeByGUI(ExcudeNode node, GuidePanel panel)
    {
        panel.Open();
        // Ports 4 to 7 name the widgets, and 8 and 9 give an offset without depth. Port 10
        // switches port 11 on.
        panel.AddTipDock((EDescBGType)node.Int(0), Text(node, 1), Text(node, 2), node.Color(3), node.Is(10) ? node.Int(11) : 0,
            node.Int(12), new Vector3(node.Int(8), node.Int(9), 0), false, node.Int(4), node.Str(5), node.Int(6), node.Str(7), node.Is(13));
        panel.SetAvatarEnable(node.Is(14), node.Str(15));
    }

    private static string Text(ExcudeNode node, int port) => GuideSystem.getInstance().ConvertLanguage(node.Str(port));
}
