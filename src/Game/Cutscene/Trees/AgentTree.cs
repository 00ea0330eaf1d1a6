using Brimhold.Engine;
using Brimhold.Game.Cutscene;

namespace Framework.AT.Runtime;

/// <summary>Runs the logic of one cutscene.</summary>
public class AgentTree
{
    private CutsceneInstance? m_pCutscene;

    public void SetCutscene(CutsceneInstance? instance) => m_pCutscene = instance;

    public CutsceneInstance? GetCutscene() => m_pCutscene;

    public bool Create(CutsceneGraph? data) => Create(data?.agentTree);

    public bool Create(AgentTreeData? agentTree) => false;

    public void Enable(bool bEnable)
    {
    }

    /// <returns>false once the cutscene plays nothing and the logic has come to its end, its exit task included.</returns>
    public bool Update(float deltaTime) => false;

    /// <param name="bAutoReleaseAgvs">Whether the arguments go back to their pool, also when nothing runs.</param>
    public bool ExecuteTask(int type, VariableList? vArgvs, bool bAutoReleaseAgvs) => false;

    /// <summary>Runs a node with the next update.</summary>
    public bool ExecuteNode(BaseNode? pNode, VariableList? vArgvs, bool bAutoReleaseAgvs) => false;

    public BaseNode? GetNode(short guid) => null;

    public bool SetBool(short guid, bool value) => false;

    public bool SetInt(short guid, int value) => false;

    public bool SetFloat(short guid, float value) => false;

    public bool SetString(short guid, string? value) => false;

    public bool SetVec2(short guid, Vector2 value) => false;

    public bool SetVec3(short guid, Vector3 value) => false;

    public bool SetVec4(short guid, Vector4 value) => false;

    public void Clear()
    {
    }

    public void Destroy()
    {
    }
}
