using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Framework.AT.Runtime;

namespace Brimhold.Game.Cutscene;

/// <summary>A cutscene as it was written: its parts, of which the first one is played unless another is asked for, and their logic.</summary>
public class CutsceneGraph
{
    public List<CutsceneNode> vCutscenes = [];
    public AgentTreeData? agentTree;

    [NotStored] public EngineObject? m_pOwnerObject;

    /// <returns>false for a text that can't be read; it has been logged.</returns>
    public bool OnDeserialize(string content)
    {
        vCutscenes.Clear();
        try
        {
            JsonMap.Fill(content, this);
            CutsceneData.Mend(ref vCutscenes);
            vCutscenes.RemoveAll(node => node.cutSceneData is null);
            foreach (var node in vCutscenes)
                node.cutSceneData.OnDeserialize();
            return agentTree is null || agentTree.Deserialize(null);
        }
        catch (Exception e)
        {
            EngineLog.Exception(e, "reading a cutscene");
            return false;
        }
    }

    public CutsceneData? GetEnterCutscene() => vCutscenes.Count > 0 ? vCutscenes[0].cutSceneData : null;

    public CutsceneData? GetSubCutscene(string name) => vCutscenes.Find(node => node.cutSceneData.name == name)?.cutSceneData;

    public CutsceneData? GetSubCutscene(int id) => vCutscenes.Find(node => node.cutSceneData.id == id)?.cutSceneData;

    public void SetOwnerObject(EngineObject? obj) => m_pOwnerObject = obj;
}

public class CutsceneNode
{
    public CutsceneData cutSceneData = new();
}
