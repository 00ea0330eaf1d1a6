using Brimhold.Engine;

namespace Brimhold.Game.Cutscene;

/// <summary>The asset of a cutscene. All who play it share its graph.</summary>
public class CutsceneObject : DataAsset
{
    public string cutsceneDataJson = "";

    private readonly CutsceneGraph m_cutsceneGraph = new();
    private bool m_bInited;

    /// <param name="bForce">Reads the text again.</param>
    public CutsceneGraph GetCutsceneGraph(bool bForce = false)
    {
        if (!m_bInited || bForce)
        {
            m_bInited = true;
            if (!string.IsNullOrEmpty(cutsceneDataJson))
                m_cutsceneGraph.OnDeserialize(cutsceneDataJson);
        }
        m_cutsceneGraph.SetOwnerObject(this);
        return m_cutsceneGraph;
    }
}
