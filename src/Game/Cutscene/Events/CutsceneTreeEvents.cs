/*
 * Writes texts from an event into variables of the cutscene's agent tree and, for one of the two
 * events, then runs the node. The drivers get the tree through the track and the node by nodeGuid,
 * choose its in or out ports, and hand them to TreePorts with the event's values. There a value's
 * index picks the port, the port's varGuid picks the variable, and the variable's type decides how
 * the text is parsed. Writing has to come before running, or the node would work with the old
 * values.
 */
using System;
using System.Globalization;
using Brimhold.Engine;
using Framework.AT.Runtime;

namespace Brimhold.Game.Cutscene;

/// <summary>Gives values to a node of the cutscene's logic.</summary>
public abstract class ACutsceneTreeEvent : ABaseEvent
{
    public short nodeGuid;
    public Port[]? paramPorts;

    public struct Port
    {
        /// <summary>Among the node's ports.</summary>
        public int index;
        /// <summary>The parts of a vector stand between bars.</summary>
        public string? value;
    }
}

public class CutsceneSetATPort : ACutsceneTreeEvent
{
    public const ushort TypeId = 2;

    public override ushort GetIdType() => TypeId;

    public override ACutsceneDriver CreateDriver() => new CutsceneSetATPortDriver();
}

/// <summary>Also runs the node.</summary>
public class CutsceneExecuteAT : ACutsceneTreeEvent
{
    public const ushort TypeId = 3;

    public override ushort GetIdType() => TypeId;

    public override ACutsceneDriver CreateDriver() => new CutsceneExecuteATNodeDriver();
}

public class CutsceneSetATPortDriver : ACutsceneDriver
{
    public override bool OnEventTrigger(CutsceneTrack track, IBaseEvent happens)
    {
        // The result of Write is dropped here: when it ends early, the values written before that
        // stay.
        if (happens is CutsceneSetATPort set && track.GetCutscene()?.GetAgentTree() is { } tree && tree.GetNode(set.nodeGuid) is { } node)
            TreePorts.Write(tree, node.GetInports(), set.paramPorts);
        return true;
    }
}

public class CutsceneExecuteATNodeDriver : ACutsceneDriver
{
    public override bool OnEventTrigger(CutsceneTrack track, IBaseEvent happens)
    {
        // Without a tree or the node nothing is written or run, and the answer is still true.
        if (happens is not CutsceneExecuteAT run || track.GetCutscene()?.GetAgentTree() is not { } tree || tree.GetNode(run.nodeGuid) is not { } node)
            return true;
        // What a task gets are its arguments, which leave it.
        if (TreePorts.Write(tree, node.IsTask() ? node.GetOutports() : node.GetInports(), run.paramPorts))
            tree.ExecuteNode(node, null, true);
        return true;
    }
}

internal static class TreePorts
{
    /// <summary>
    /// Keeps parsing independent of the machine's culture: "1.5" is one and a half everywhere.
    /// </summary>
    private static readonly CultureInfo numbers = CultureInfo.InvariantCulture;

    /// <summary>A value that can't be read leaves its port as it is.</summary>
    /// <returns>false when a port has no variable: it ends there.</returns>
    public static bool Write(AgentTree tree, NodePort[]? ports, ACutsceneTreeEvent.Port[]? values)
    {
        // A missing list counts as length 0. The result is then true, so an event without values
        // still runs its node.
        var count = Math.Min(ports?.Length ?? 0, values?.Length ?? 0);
        for (var i = 0; i < count; i++)
        {
            // The port comes from the value's own index and not from its place in the list: values
            // with the indexes 2 and 0 fill ports[2] first, then ports[0]. An index out of range
            // skips only that value.
            var (index, text) = (values![i].index, values[i].value);
            if (index < 0 || index >= ports!.Length)
                continue;
            var guid = ports[index].varGuid;
            // The graph's variable is needed only for its type; the value goes into the tree under
            // the same guid. Returning false here keeps CutsceneExecuteATNodeDriver from running
            // the node.
            if (tree.GetCutscene()?.GetGraph()?.agentTree?.GetVariable(guid) is not { } variable)
                return false;
            Write(tree, guid, variable.GetVariableType(), text ?? "");
        }
        return true;
    }

    private static void Write(AgentTree tree, short guid, EVariableType type, string text)
    {
        // When a guard fails no case matches and nothing is set: "1.5" for an eInt changes
        // nothing. Strings have no guard, so a missing text empties the variable.
        switch (type)
        {
            case EVariableType.eInt when int.TryParse(text, NumberStyles.Integer, numbers, out var number):
                tree.SetInt(guid, number);
                break;
            case EVariableType.eFloat when float.TryParse(text, NumberStyles.Float, numbers, out var number):
                tree.SetFloat(guid, number);
                break;
            case EVariableType.eString:
                tree.SetString(guid, text);
                break;
            case EVariableType.eBool when bool.TryParse(text, out var flag):
                tree.SetBool(guid, flag);
                break;
            case EVariableType.eVec2 when Parts(text, 2) is { } v:
                tree.SetVec2(guid, new Vector2(v[0], v[1]));
                break;
            case EVariableType.eVec3 when Parts(text, 3) is { } v:
                tree.SetVec3(guid, new Vector3(v[0], v[1], v[2]));
                break;
            case EVariableType.eVec4 when Parts(text, 4) is { } v:
                tree.SetVec4(guid, new Vector4(v[0], v[1], v[2], v[3]));
                break;
        }
    }

    /// <summary>
    /// All or nothing: "1|2.5|0" with a count of 3 gives 1, 2.5 and 0, but with a count of 2 it
    /// gives null, as does "1||0" with 3, because an empty part isn't a number. Callers can
    /// therefore index up to count without a check.
    /// </summary>
    private static float[]? Parts(string text, int count)
    {
        var parts = text.Split('|');
        var numbers = new float[count];
        if (parts.Length != count)
            return null;
        for (var i = 0; i < count; i++)
        {
            if (!float.TryParse(parts[i], NumberStyles.Float, TreePorts.numbers, out numbers[i]))
                return null;
        }
        return numbers;
    }
}
