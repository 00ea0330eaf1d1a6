using OpenScripts.GameApp.LODMap.Tools;

namespace Brimhold.Game.WorldMap;

/// <summary>Hands out the ids by which all shown nodes are known. None is used twice in one run.</summary>
public class NodeIDMgr : Singleton<NodeIDMgr>
{
    private int _nodeShowingID;

    public int GetNodeShowingID() => _nodeShowingID++;
}
