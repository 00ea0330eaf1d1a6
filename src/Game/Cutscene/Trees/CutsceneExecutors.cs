/*
 * Node handlers through which an agent tree controls its own cutscene. Each handler gets the
 * cutscene from the tree, checks the node's number of inports and then plays, pauses, resumes,
 * stops, moves or binds. The classes keep no state, so what lasts between calls lives in the tree
 * and the cutscene. A handler returns false when the tree has no cutscene or the port count
 * doesn't fit, and true once it got past that check, even when a binding was passed over.
 */
using Brimhold.Engine;
using Brimhold.Game.Cutscene;

namespace Framework.AT.Runtime;

/// <summary>Plays the part that waits, or puts another one in its place, which then waits until it is played.</summary>
public static class CutscenePlayExecutor
{
    public static bool OnExecute(AgentTree pAgent, BaseNode pNode)
    {
        if (pAgent.GetCutscene() is not { } cutscene || pNode.GetInportCount() < 1)
            return false;
        // Port 0 holds the id of the part to play, with 0 as the fallback value.
        var id = pAgent.GetInportInt(pNode, 0, 0);
        // The tree's own id starts the cutscene itself and leaves outport 0 as it is. Another id
        // is looked up in the graph, and what CreatePlayable returns goes to outport 0 for later
        // nodes. Without a graph, CreatePlayable gets null.
        if (id == cutscene.GetCutsceneId())
            cutscene.Play();
        else
            pAgent.SetOutportInt(pNode, 0, cutscene.CreatePlayable(cutscene.GetGraph()?.GetSubCutscene(id)));
        return true;
    }
}

public static class CutscenePauseExecutor
{
    public static bool OnExecute(AgentTree pAgent, BaseNode pNode)
    {
        // Port 0 has to exist, but its value isn't read: the pause goes to the tree's own cutscene
        // whatever id stands there.
        if (pAgent.GetCutscene() is not { } cutscene || pNode.GetInportCount() < 1)
            return false;
        cutscene.Pause();
        return true;
    }
}

public static class CutsceneResumeExecutor
{
    public static bool OnExecute(AgentTree pAgent, BaseNode pNode)
    {
        if (pAgent.GetCutscene() is not { } cutscene || pNode.GetInportCount() < 1)
            return false;
        cutscene.Resume();
        return true;
    }
}

public static class CutsceneStopExecutor
{
    public static bool OnExecute(AgentTree pAgent, BaseNode pNode)
    {
        if (pAgent.GetCutscene() is not { } cutscene || pNode.GetInportCount() < 1)
            return false;
        cutscene.Stop();
        return true;
    }
}

/// <summary>The second value is where to go on, in seconds.</summary>
public static class CutsceneSeekExecutor
{
    public static bool OnExecute(AgentTree pAgent, BaseNode pNode)
    {
        // Three ports are required although only port 1, the time, is read.
        if (pAgent.GetCutscene() is not { } cutscene || pNode.GetInportCount() < 3)
            return false;
        cutscene.SetTime(pAgent.GetInportFloat(pNode, 1, 0));
        return true;
    }
}

/// <summary>Gives the third value to a group of the part that is played. The second one names both, the part in its upper half.</summary>
public static class CutsceneBindTrackExecutor
{
    public static bool OnExecute(AgentTree pAgent, BaseNode pNode)
    {
        // Exactly three ports, where the other handlers accept more than they need.
        if (pAgent.GetCutscene() is not { } cutscene || pNode.GetInportCount() != 3)
            return false;
        var target = pAgent.GetInportInt(pNode, 1, 0);
        // The upper 16 bits are the part, the lower 16 the group: 0x00050002 means group 2 of part
        // 5. A value for another part is passed over without a log, and the node still succeeds.
        if (target >> 16 == cutscene.GetCutsceneId())
            Bind(pAgent, pNode, cutscene, unchecked((ushort)target));
        return true;
    }

    private static void Bind(AgentTree tree, BaseNode node, CutsceneInstance cutscene, ushort group)
    {
        // The kind of port 2 picks the getter, and with it the overload of BindGroupTrackData. A
        // new kind needs its own case here, or it ends in the error below.
        var type = tree.GetInportVarType(node, 2);
        switch (type)
        {
            case EVariableType.eInt:
                cutscene.BindGroupTrackData(group, tree.GetInportInt(node, 2, 0));
                break;
            case EVariableType.eFloat:
                cutscene.BindGroupTrackData(group, tree.GetInportFloat(node, 2, 0));
                break;
            case EVariableType.eString:
                cutscene.BindGroupTrackData(group, tree.GetInportString(node, 2, null));
                break;
            case EVariableType.eBool:
                cutscene.BindGroupTrackData(group, tree.GetInportBool(node, 2, false));
                break;
            case EVariableType.eVec2:
                cutscene.BindGroupTrackData(group, tree.GetInportVec2(node, 2));
                break;
            case EVariableType.eVec3:
                cutscene.BindGroupTrackData(group, tree.GetInportVec3(node, 2));
                break;
            case EVariableType.eVec4:
                cutscene.BindGroupTrackData(group, tree.GetInportVec4(node, 2));
                break;
            case EVariableType.eObjId:
                cutscene.BindGroupTrackData(group, tree.GetInportObjId(node, 2));
                break;
            default:
                // Nothing is bound in this case, yet OnExecute still returns true, so the log line
                // is the only sign of it.
                EngineLog.Error($"CutsceneBindTrackExecutor: Unsupported variable type {type} for binding track data.");
                break;
        }
    }
}
