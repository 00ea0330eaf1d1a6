using Brimhold.Engine;

namespace Framework.Guide;

/// <summary>Names the game's own types of nodes for the authoring tools.</summary>
public class GuideCustomAgent : DataAsset
{
    public AgentUnit[] vTriggerAgents = [];
    public AgentUnit[] vStepAgents = [];
    public AgentUnit[] vExecuteAgents = [];

    public class AgentUnit
    {
        public uint customType;
        public string name = "";
        public AgentArgv[] inputs = [];
        public AgentArgv[] outputs = [];
    }

    public class AgentArgv
    {
        public string name = "";
        public string displayType = "";
        public EBitGuiType bBit;
        public EArgvFalg Flag = EArgvFalg.All;
        public bool canEdit = true;
    }
}
