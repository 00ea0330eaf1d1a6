/*
 * Node handlers that compare two values, calculate with them or combine two vectors.
 * ConditionExecutor and VarOpExecutor expect a value, an operator and a value of the same kind at
 * ports 0, 1 and 2, which Operands.Check verifies before anything is read. VectorOpExecutor has no
 * operator port: the node's type picks the action, and the vectors stand at ports 0 and 1. Floats
 * and vectors are mostly widened to a Vector4, so that one calculation serves several kinds.
 * Results leave by outport 0, except that a condition answers with its return value and may push
 * another node.
 */
using System;
using Brimhold.Engine;

namespace Framework.AT.Runtime;

/// <summary>
/// These numbers arrive as plain ints at port 1 of a node, so changing one changes what existing
/// nodes compare.
/// </summary>
public enum ECompareOpType : byte
{
    eEqual = 0,
    eNotEqual = 1,
    eGreaterThan = 2,
    eGreaterThanOrEqual = 3,
    eLessThan = 4,
    eLessThanOrEqual = 5,
    /// <summary>Whether two whole numbers have a bit in common.</summary>
    eXor = 6,
    /// <summary>
    /// Only strings know this one, and for them it is case-sensitive. For other kinds it holds
    /// whatever the values are.
    /// </summary>
    eContains = 7,
}

/// <summary>
/// Port 1 of a node gives these as numbers. VarOpExecutor refuses what lies above eDiv, so an
/// operator added behind it has to move that check as well.
/// </summary>
public enum EOpType : byte
{
    eAdd = 0,
    eSub = 1,
    eMul = 2,
    eDiv = 3,
}

/// <summary>Compares two values. The last port that leaves the node names the one that follows when the condition doesn't hold.</summary>
public static class ConditionExecutor
{
    /// <summary>
    /// Widest gap at which two floats still count as equal. The order is compared without it, so 1
    /// and 1.00005 satisfy both eEqual and eLessThan.
    /// </summary>
    private const float SameFloat = 0.0001f;

    public static bool OnExecute(AgentTree pAgent, BaseNode pNode)
    {
        if (pNode.GetInportCount() != 3 || !Operands.Check(pAgent, pNode, "condtion executor input type var error!"))
            return false;
        var type = pAgent.GetInportVarType(pNode, 0);
        // Object ids can't be compared: the node fails without a log line and without pushing the
        // other branch.
        if (type == EVariableType.eObjId)
            return false;
        if (Holds(pAgent, pNode, type, (ECompareOpType)Operands.Operator(pAgent, pNode)))
            return true;
        // The last outport holds the number of the node for the other branch, and 0 means that
        // there is none.
        var otherwise = pAgent.GetOutportInt(pNode, pNode.GetOutportCount() - 1, 0);
        if (otherwise != 0)
            pAgent.PushDoNode(pNode, (short)otherwise);
        // False also after the other branch was pushed, so a caller can't tell from the result
        // whether there was one.
        return false;
    }

    // A comparison that a kind doesn't know holds.
    private static bool Holds(AgentTree tree, BaseNode node, EVariableType type, ECompareOpType op)
    {
        switch (type)
        {
            case EVariableType.eInt:
                var (i, j) = (tree.GetInportInt(node, 0, 0), tree.GetInportInt(node, 2, 0));
                // Despite its name eXor tests a bitwise AND: 6 and 3 share bit 2, so it holds,
                // while 4 and 3 share none.
                return op == ECompareOpType.eXor ? (i & j) != 0 : Holds(op, i == j, i.CompareTo(j));
            case EVariableType.eFloat:
                var (a, b) = (tree.GetInportFloat(node, 0, 0), tree.GetInportFloat(node, 2, 0));
                return Holds(op, MathF.Abs(a - b) <= SameFloat, a.CompareTo(b));
            case EVariableType.eString:
                // Null is read as an empty text, so a missing string equals an empty one and
                // neither comparison has to deal with null.
                var (text, other) = (tree.GetInportString(node, 0, null) ?? "", tree.GetInportString(node, 2, null) ?? "");
                // Containing is decided character by character, equality by the rules of the
                // invariant culture, so the two can judge unusual characters differently.
                return op == ECompareOpType.eContains
                    ? text.Contains(other, StringComparison.Ordinal)
                    : Holds(op, string.Equals(text, other, StringComparison.InvariantCulture));
            case EVariableType.eBool:
                return Holds(op, tree.GetInportBool(node, 0, false) == tree.GetInportBool(node, 2, false));
            default:
                // Vectors come here. They are compared with Equals after widening, without the
                // tolerance that floats get.
                return Holds(op, Operands.Numbers(tree, node, 0, type).Equals(Operands.Numbers(tree, node, 2, type)));
        }
    }

    /// <summary>
    /// For kinds without an order. Greater or less on strings, bools and vectors ends in the last
    /// arm and holds.
    /// </summary>
    private static bool Holds(ECompareOpType op, bool equal) => op switch
    {
        ECompareOpType.eEqual => equal,
        ECompareOpType.eNotEqual => !equal,
        _ => true,
    };

    /// <summary>
    /// Takes the four ordered operators and hands the rest to the overload without an order, which
    /// also decides equality.
    /// </summary>
    private static bool Holds(ECompareOpType op, bool equal, int order) => op switch
    {
        ECompareOpType.eGreaterThan => order > 0,
        ECompareOpType.eGreaterThanOrEqual => order >= 0,
        ECompareOpType.eLessThan => order < 0,
        ECompareOpType.eLessThanOrEqual => order <= 0,
        _ => Holds(op, equal),
    };
}

/// <summary>Calculates with two values of a kind. What is divided by 0 becomes 0.</summary>
public static class VarOpExecutor
{
    /// <summary>
    /// Calculates port 0 with port 2 by the operator at port 1 and writes outport 0. A refusal
    /// logs, returns false and leaves the outport unwritten.
    /// </summary>
    public static bool OnExecute(AgentTree pAgent, BaseNode pNode)
    {
        if (pNode.GetInportCount() != 3 || pNode.GetOutportCount() == 0)
            return Operands.Refuse(Operands.WrongCount);
        if (!Operands.Check(pAgent, pNode, Operands.NoValue))
            return false;
        var type = pAgent.GetInportVarType(pNode, 0);
        var op = (EOpType)Operands.Operator(pAgent, pNode);
        switch (type)
        {
            case EVariableType.eString:
                // Strings are handled before the general operator check, so every operator but
                // eAdd ends here with its own message. A null operand adds nothing to the joined
                // text.
                if (op != EOpType.eAdd)
                    return Operands.Refuse("String only supports Add (concat) operation.");
                pAgent.SetOutportString(pNode, 0, pAgent.GetInportString(pNode, 0, null) + pAgent.GetInportString(pNode, 2, null));
                return true;
            case EVariableType.eBool or EVariableType.eObjId:
                return Operands.Refuse("Unsupported variable type for operation.");
            // Has to stand before the numeric cases, because their last arm takes any remaining
            // operator for a division. Without it, operator 4 would divide.
            case var _ when op > EOpType.eDiv:
                return Operands.Refuse($"Unsupported EOpType for {Name(type)}");
            case EVariableType.eInt:
                pAgent.SetOutportInt(pNode, 0, Calculate(op, pAgent.GetInportInt(pNode, 0, 0), pAgent.GetInportInt(pNode, 2, 0)));
                return true;
            default:
                // A float is copied into all four components, calculated four times and read back
                // from x by SetResult. Vectors are calculated component by component.
                var (a, b) = (Operands.Numbers(pAgent, pNode, 0, type), Operands.Numbers(pAgent, pNode, 2, type));
                Operands.SetResult(pAgent, pNode, type, op switch
                {
                    EOpType.eAdd => a + b,
                    EOpType.eSub => a - b,
                    EOpType.eMul => Vector4.Scale(a, b),
                    _ => new Vector4(Divide(a.x, b.x), Divide(a.y, b.y), Divide(a.z, b.z), Divide(a.w, b.w)),
                });
                return true;
        }
    }

    /// <summary>
    /// Sums, differences and products wrap on overflow: int.MaxValue + 1 gives int.MinValue. Only
    /// eAdd to eDiv get here, so the last arms are the division, which cuts towards zero: -7 / 2 is
    /// -3.
    /// </summary>
    private static int Calculate(EOpType op, int a, int b) => op switch
    {
        EOpType.eAdd => unchecked(a + b),
        EOpType.eSub => unchecked(a - b),
        EOpType.eMul => unchecked(a * b),
        _ when b == 0 => 0,
        // The smallest number has no counterpart; dividing it would throw.
        _ when b == -1 => unchecked(-a),
        _ => a / b,
    };

    /// <summary>
    /// A divisor that is only approximately 0 gives 0 too. This works per component, so (6, 4)
    /// divided by (3, 0) is (2, 0). It also keeps 0 / 0 in unused components from becoming NaN.
    /// </summary>
    private static float Divide(float a, float b) => Maths.Approximately(b, 0) ? 0 : a / b;

    private static string Name(EVariableType type) => type switch
    {
        EVariableType.eInt => "int",
        EVariableType.eFloat => "float",
        EVariableType.eVec2 => "Vector2",
        EVariableType.eVec3 => "Vector3",
        _ => "Vector4",
    };
}

/// <summary>Calculates with two vectors. One that goes from the first to the second also takes how much of the way it makes in a second.</summary>
public static class VectorOpExecutor
{
    public static bool OnExecutor(AgentTree pAgent, BaseNode pNode)
    {
        // One handler serves several node types, and whatever isn't dot, cross or distance is
        // treated as a lerp.
        var action = (EActionType)pNode.type;
        var count = pNode.GetInportCount();
        // Two ports pass for each action. A third, the speed, is accepted only for a lerp.
        if ((count != 2 && !(count == 3 && action == EActionType.eLerp)) || pNode.GetOutportCount() == 0)
            return Operands.Refuse(Operands.WrongCount);
        var type = pAgent.GetInportVarType(pNode, 0);
        if (type == EVariableType.eNone)
            return Operands.Refuse(Operands.NoValue);
        if (pAgent.GetInportVarType(pNode, 1) != type)
            return Operands.Refuse("condtion op type error!");
        // The cross product exists for two and three components only. Such a node logs its message
        // but counts as done: it returns true with outport 0 unwritten, unlike the refusals above.
        if (type is not (EVariableType.eVec2 or EVariableType.eVec3 or EVariableType.eVec4)
            || (type == EVariableType.eVec4 && action == EActionType.eCrossVariable))
        {
            Operands.Refuse(action switch
            {
                EActionType.eDotVariable => "Dot only supports Vec2/Vec3/Vec4",
                EActionType.eCrossVariable => "Cross only supports Vec2/Vec3",
                EActionType.eDistanceVariable => "Distance only supports Vec2/Vec3/Vec4",
                _ => "Lerp only supports Vec2/Vec3/Vec4",
            });
            return true;
        }
        // Shorter vectors are widened to four components. Dot and distance run over all four, so
        // they rely on the added ones contributing nothing.
        var (a, b) = (Operands.Numbers(pAgent, pNode, 0, type), Operands.Numbers(pAgent, pNode, 1, type));
        switch (action)
        {
            case EActionType.eDotVariable:
                pAgent.SetOutportFloat(pNode, 0, Vector4.Dot(a, b));
                break;
            case EActionType.eCrossVariable when type == EVariableType.eVec2:
                // In two dimensions the result is a single signed number: (1, 0) with (0, 1) gives
                // 1 * 1 - 0 * 0 = 1, and swapping the two gives -1.
                pAgent.SetOutportFloat(pNode, 0, a.x * b.y - a.y * b.x);
                break;
            case EActionType.eCrossVariable:
                pAgent.SetOutportVec3(pNode, 0, Vector3.Cross((Vector3)a, (Vector3)b));
                break;
            case EActionType.eDistanceVariable:
                pAgent.SetOutportFloat(pNode, 0, Vector4.Distance(a, b));
                break;
            default:
                // The speed is scaled by the frame time: at 0.02 seconds and a speed of 5, this
                // call goes 0.1 of the way from a to b.
                Operands.SetResult(pAgent, pNode, type, Vector4.Lerp(a, b, Time.DeltaTime * pAgent.GetInportFloat(pNode, 2, 0)));
                break;
        }
        return true;
    }
}

/// <summary>What nodes that work with two values have in common: the operator stands between them.</summary>
internal static class Operands
{
    public const string WrongCount = "condtion executor inport or outport count error!";
    public const string NoValue = "condtion input var type error!";

    /// <summary>
    /// Logs only the first thing that is wrong: no value at port 0, an operator that is no int, or
    /// a second value of another kind. The caller passes the first message, as the handlers word it
    /// differently.
    /// </summary>
    public static bool Check(AgentTree tree, BaseNode node, string noValue)
    {
        var type = tree.GetInportVarType(node, 0);
        if (type == EVariableType.eNone)
            return Refuse(noValue);
        if (tree.GetInportVarType(node, 1) != EVariableType.eInt)
            return Refuse("condtion op type error!");
        return tree.GetInportVarType(node, 2) == type || Refuse("condtion op type type var error!");
    }

    /// <summary>
    /// Only the lowest byte counts: 257 is read as 1, and 256 as 0, the first operator.
    /// </summary>
    public static byte Operator(AgentTree tree, BaseNode node) => unchecked((byte)tree.GetInportInt(node, 1, 0));

    /// <summary>A number alone counts as a vector of it.</summary>
    public static Vector4 Numbers(AgentTree tree, BaseNode node, int port, EVariableType type)
    {
        switch (type)
        {
            case EVariableType.eVec2:
                return tree.GetInportVec2(node, port);
            case EVariableType.eVec3:
                return tree.GetInportVec3(node, port);
            case EVariableType.eVec4:
                return tree.GetInportVec4(node, port);
            default:
                // Only a float should get here. Callers sort out ints, strings, bools and object
                // ids first, since this getter reads the port as a float.
                var number = tree.GetInportFloat(node, port, 0);
                return new Vector4(number, number, number, number);
        }
    }

    /// <summary>
    /// Vec2 and Vec3 results also leave as a Vec4, so only a float is told apart here.
    /// </summary>
    public static void SetResult(AgentTree tree, BaseNode node, EVariableType type, Vector4 result)
    {
        if (type == EVariableType.eFloat)
            tree.SetOutportFloat(node, 0, result.x);
        else
            tree.SetOutportVec4(node, 0, result);
    }

    /// <returns>false</returns>
    public static bool Refuse(string why)
    {
        // The constant false lets a check log and leave in one statement, as in "return
        // Refuse(...)" or behind an "||".
        EngineLog.Error(why);
        return false;
    }
}
