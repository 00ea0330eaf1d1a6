/*
 * Typed reads and writes of the tree's variables, which are declared in the shared data but get
 * their current values in a store that belongs to this tree. A write checks the declared kind and
 * then goes to that store; a read takes the stored value, or the declared one while nothing is
 * stored. The port methods turn a node and an index into a variable's number and then call the
 * same getters and setters. Reading what enters a node first looks for the linked node that ran
 * last, whereas writing goes to the port's own variable. SetArguments hands the values of a call
 * to a node's ports before the node is queued.
 */
using Brimhold.Engine;

namespace Framework.AT.Runtime;

// The variables by their numbers, and what enters and leaves the nodes. Whoever takes a variable for another kind gets a line in the log.
public partial class AgentTree
{
    /// <summary>
    /// Holds only what was written since the tree was created. Clear gives it back to the pool and
    /// sets null here, after the exit task has run, so the last nodes still see their values and
    /// the next run begins with the declared ones.
    /// </summary>
    private VariableKV? m_vRuntimeVariables;

    /// <summary>
    /// Taken from the pool at the first use, and a read of a declared variable counts as a use too.
    /// </summary>
    public VariableKV GetRuntimeVariable() => m_vRuntimeVariables ??= VariablePool.GetVariableKV();

    public bool SetBool(short guid, bool value)
    {
        // The declaration decides, since a stored value under another kind would not be found by
        // the getters. A refused write changes nothing and returns false.
        if (!Declared<VariableBool>(guid, out _))
            return false;
        GetRuntimeVariable().SetBool(guid, value);
        return true;
    }

    public bool SetInt(short guid, int value)
    {
        if (!Declared<VariableInt>(guid, out _))
            return false;
        GetRuntimeVariable().SetInt(guid, value);
        return true;
    }

    public bool SetString(short guid, string? value)
    {
        if (!Declared<VariableString>(guid, out _))
            return false;
        GetRuntimeVariable().SetString(guid, value);
        return true;
    }

    public bool SetObjId(short guid, ObjId value)
    {
        if (!Declared<VariableObjId>(guid, out _))
            return false;
        GetRuntimeVariable().SetObjId(guid, value);
        return true;
    }

    /// <summary>A vector takes it for each of its parts.</summary>
    public bool SetFloat(short guid, float value) => SetNumbers(guid, new Vector4(value, value, value, value));

    /// <summary>A number takes the first part, a shorter vector the first ones; what a longer one has beyond them becomes 0.</summary>
    public bool SetVec2(short guid, Vector2 value) => SetNumbers(guid, value);

    /// <inheritdoc cref="SetVec2"/>
    public bool SetVec3(short guid, Vector3 value) => SetNumbers(guid, value);

    /// <inheritdoc cref="SetVec2"/>
    public bool SetVec4(short guid, Vector4 value) => SetNumbers(guid, value);

    /// <summary>
    /// The default is only for a number that isn't declared as this kind, or for a tree without
    /// data. A declared variable that wasn't written yet gives its declared value instead.
    /// </summary>
    public bool GetBool(short guid, bool defVal) =>
        !Declared<VariableBool>(guid, out var declared) ? defVal : GetRuntimeVariable().GetBool(guid, out var value) ? value : declared.value;

    /// <summary>
    /// With variable 7 declared as 3, GetInt(7, 5) gives 3 before any write; if 7 is a float or
    /// isn't declared, it gives 5 and logs a line.
    /// </summary>
    public int GetInt(short guid, int defVal) =>
        !Declared<VariableInt>(guid, out var declared) ? defVal : GetRuntimeVariable().GetInt(guid, out var value) ? value : declared.value;

    /// <summary>
    /// Stricter than SetFloat: a vector can be set from a number, but reading it as one is refused
    /// and gives the default.
    /// </summary>
    public float GetFloat(short guid, float defVal) =>
        !Declared<VariableFloat>(guid, out var declared) ? defVal : GetRuntimeVariable().GetFloat(guid, out var value) ? value : declared.value;

    public string? GetString(short guid, string? defVal) =>
        !Declared<VariableString>(guid, out var declared) ? defVal : GetRuntimeVariable().GetString(guid, out var value) ? value : declared.value;

    public Vector2 GetVec2(short guid) =>
        !Declared<VariableVec2>(guid, out var declared) ? default : GetRuntimeVariable().GetVec2(guid, out var value) ? value : declared.value;

    public Vector3 GetVec3(short guid) =>
        !Declared<VariableVec3>(guid, out var declared) ? default : GetRuntimeVariable().GetVec3(guid, out var value) ? value : declared.value;

    public Vector4 GetVec4(short guid) =>
        !Declared<VariableVec4>(guid, out var declared) ? default : GetRuntimeVariable().GetVec4(guid, out var value) ? value : declared.value;

    public ObjId GetObjId(short guid) =>
        !Declared<VariableObjId>(guid, out var declared) ? default : GetRuntimeVariable().GetObjId(guid, out var value) ? value : declared.value;

    /// <summary>
    /// Writes the port's own variable even when a link supplies the value, so GetInportBool may
    /// still return what the linked node holds.
    /// </summary>
    public bool SetInportBool(BaseNode node, int index, bool value) => Find(node.GetInports(), index, out var guid) && SetBool(guid, value);

    public bool SetInportInt(BaseNode node, int index, int value) => Find(node.GetInports(), index, out var guid) && SetInt(guid, value);

    public bool SetInportFloat(BaseNode node, int index, float value) => Find(node.GetInports(), index, out var guid) && SetFloat(guid, value);

    public bool SetInportString(BaseNode node, int index, string? value) => Find(node.GetInports(), index, out var guid) && SetString(guid, value);

    public bool SetInportVec2(BaseNode node, int index, Vector2 value) => Find(node.GetInports(), index, out var guid) && SetVec2(guid, value);

    public bool SetInportVec3(BaseNode node, int index, Vector3 value) => Find(node.GetInports(), index, out var guid) && SetVec3(guid, value);

    public bool SetInportVec4(BaseNode node, int index, Vector4 value) => Find(node.GetInports(), index, out var guid) && SetVec4(guid, value);

    /// <summary>
    /// Nodes linked to this port read the same variable, so the value reaches them without being
    /// copied.
    /// </summary>
    public bool SetOutportInt(BaseNode node, int index, int value) => Find(node.GetOutports(), index, out var guid) && SetInt(guid, value);

    public bool SetOutportFloat(BaseNode node, int index, float value) => Find(node.GetOutports(), index, out var guid) && SetFloat(guid, value);

    public bool SetOutportString(BaseNode node, int index, string? value) => Find(node.GetOutports(), index, out var guid) && SetString(guid, value);

    public bool SetOutportVec2(BaseNode node, int index, Vector2 value) => Find(node.GetOutports(), index, out var guid) && SetVec2(guid, value);

    public bool SetOutportVec3(BaseNode node, int index, Vector3 value) => Find(node.GetOutports(), index, out var guid) && SetVec3(guid, value);

    public bool SetOutportVec4(BaseNode node, int index, Vector4 value) => Find(node.GetOutports(), index, out var guid) && SetVec4(guid, value);

    /// <summary>
    /// The default also covers an index that the node has no port for.
    /// </summary>
    public bool GetInportBool(BaseNode node, int index, bool defVal) => FindSource(node, index, out var guid) ? GetBool(guid, defVal) : defVal;

    /// <summary>
    /// The int read alone sets the last argument, so a link to a node that declares variables is
    /// looked up among what enters that node, even if the link's type says it leaves.
    /// </summary>
    public int GetInportInt(BaseNode node, int index, int defVal) => FindSource(node, index, out var guid, true) ? GetInt(guid, defVal) : defVal;

    public float GetInportFloat(BaseNode node, int index, float defVal) => FindSource(node, index, out var guid) ? GetFloat(guid, defVal) : defVal;

    public string? GetInportString(BaseNode node, int index, string? defVal) => FindSource(node, index, out var guid) ? GetString(guid, defVal) : defVal;

    public Vector2 GetInportVec2(BaseNode node, int index) => FindSource(node, index, out var guid) ? GetVec2(guid) : default;

    public Vector3 GetInportVec3(BaseNode node, int index) => FindSource(node, index, out var guid) ? GetVec3(guid) : default;

    public Vector4 GetInportVec4(BaseNode node, int index) => FindSource(node, index, out var guid) ? GetVec4(guid) : default;

    public ObjId GetInportObjId(BaseNode node, int index) => FindSource(node, index, out var guid) ? GetObjId(guid) : default;

    /// <summary>
    /// Reads the port's own variable and follows no links.
    /// </summary>
    public int GetOutportInt(BaseNode node, int index, int defVal) => Find(node.GetOutports(), index, out var guid) ? GetInt(guid, defVal) : defVal;

    /// <summary>The kind of the port's own variable, also when another one gives the value.</summary>
    public EVariableType GetInportVarType(BaseNode node, int index) =>
        Find(node.GetInports(), index, out var guid) && m_pData?.GetVariable(guid) is { } variable ? variable.GetVariableType() : EVariableType.eNone;

    /// <summary>Where a port takes its value from: the node that has run last. One that only declares variables needn't have run.</summary>
    /// <returns><see cref="DummyPort.DEF"/> when the port gives its own value.</returns>
    public DummyPort GetDummyPort(BaseNode node, int index, bool inport)
    {
        var ports = inport ? node.GetInports() : node.GetOutports();
        var source = DummyPort.DEF;
        if (ports is null || index < 0 || index >= ports.Length)
            return source;
        // Nodes that have run are counted from 1, so 0 makes those that haven't run lose. With
        // links to nodes that ran as 4th and 9th and one that never ran, the 9th is chosen.
        var latest = 0L;
        foreach (var link in ports[index].dummyPorts ?? [])
        {
            if (GetNode(link.guid) is not { } other)
                continue;
            // 1 is the lowest count a run can have, so an unrun declaring node is used only if no
            // other linked node ran later.
            if (!m_vNodeExecTime.TryGetValue(link.guid, out var time) && other.type == (int)EActionType.eNewVariable)
                time = 1;
            // On a tie the link that comes first in the array stays.
            if (time <= latest)
                continue;
            latest = time;
            // The link is a struct, so this is a copy. Setting its node leaves the shared data
            // untouched, and IsValid needs that node.
            source = link;
            source.pNode = other;
        }
        return source;
    }

    private static bool Find(NodePort[]? ports, int index, out short guid)
    {
        var found = ports is not null && index >= 0 && index < ports.Length;
        // 0 is only a filler here; callers must go by the result.
        guid = found ? ports![index].varGuid : (short)0;
        return found;
    }

    /// <param name="declares">Whether a node that declares variables has the value among what enters it, wherever the link leads.</param>
    private bool FindSource(BaseNode node, int index, out short guid, bool declares = false)
    {
        // False means only that the node has no such port. Every later outcome is true, with the
        // port's own variable as the fallback.
        if (!Find(node.GetInports(), index, out guid))
            return false;
        var link = GetDummyPort(node, index, true);
        // No linked node has run yet, so the port's own variable counts.
        if (!link.IsValid())
            return true;
        var entering = link.type == 0 || (declares && link.pNode!.type == (int)EActionType.eNewVariable);
        // Goes one link far: the links of the port found there aren't followed. A slot that the
        // other node lacks leaves the port's own variable in place.
        if (Find(entering ? link.pNode!.GetInports() : link.pNode!.GetOutports(), link.slotIndex, out var source))
            guid = source;
        return true;
    }

    private bool Declared<T>(short guid, out T variable) where T : struct, IVariable
    {
        variable = default;
        // Without data the answer is false and nothing is logged, unlike for a missing or
        // different variable.
        if (m_pData is null)
            return false;
        var declared = m_pData.GetVariable(guid);
        if (declared is T found)
            variable = found;
        else
            Refuse(guid, declared);
        return declared is T;
    }

    /// <summary>
    /// The declared kind chooses how many parts are kept. SetFloat with 2 stores 2 in a float and
    /// (2, 2, 2) in a three-part vector; SetVec2 with (2, 3) stores 2 in a float. An int is
    /// refused, not rounded.
    /// </summary>
    private bool SetNumbers(short guid, Vector4 value)
    {
        if (m_pData is null)
            return false;
        var declared = m_pData.GetVariable(guid);
        // An undeclared number gives null here and ends in the default case.
        switch (declared?.GetVariableType())
        {
            case EVariableType.eFloat:
                GetRuntimeVariable().SetFloat(guid, value.x);
                return true;
            case EVariableType.eVec2:
                GetRuntimeVariable().SetVec2(guid, (Vector2)value);
                return true;
            case EVariableType.eVec3:
                GetRuntimeVariable().SetVec3(guid, (Vector3)value);
                return true;
            case EVariableType.eVec4:
                GetRuntimeVariable().SetVec4(guid, value);
                return true;
            default:
                Refuse(guid, declared);
                return false;
        }
    }

    private static void Refuse(short guid, IVariable? declared) =>
        EngineLog.Error($"guid:{guid}  vairable {(declared is null ? "is null" : $"type is {declared.GetVariableType()}")}");

    private void SetArguments(NodePort[]? ports, VariableList? values)
    {
        // Pairs by position and stops at the shorter side: with three ports and two values the
        // third port keeps what it had. If either is null the comparison is false and nothing is
        // set.
        for (var i = 0; i < ports?.Length && i < values?.GetVarCount(); i++)
        {
            var guid = ports[i].varGuid;
            // The port's declared kind picks both the getter and the setter, so the kinds agree. A
            // port whose variable isn't declared matches no case and is passed over without a log
            // line.
            switch (m_pData?.GetVariable(guid)?.GetVariableType())
            {
                case EVariableType.eBool:
                    SetBool(guid, values.GetBool(i, false));
                    break;
                case EVariableType.eInt:
                    SetInt(guid, values.GetInt(i, 0));
                    break;
                case EVariableType.eFloat:
                    SetFloat(guid, values.GetFloat(i, 0));
                    break;
                case EVariableType.eString:
                    SetString(guid, values.GetString(i, null));
                    break;
                case EVariableType.eVec2:
                    SetVec2(guid, values.GetVec2(i));
                    break;
                case EVariableType.eVec3:
                    SetVec3(guid, values.GetVec3(i));
                    break;
                case EVariableType.eVec4:
                    SetVec4(guid, values.GetVec4(i));
                    break;
                case EVariableType.eObjId:
                    SetObjId(guid, values.GetObjId(i, ObjId.DEF));
                    break;
            }
        }
    }
}
