using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Settings;
using Quarn.Base;
using Quarn.Runtime;

namespace Brimhold.Game.Troops.Avoidance;

/// <summary>
/// Helps walkers past each other and past what stands in their way. It moves nobody: whoever moves a walker tells it where he is and
/// where he wants to go, asks for his velocity, and takes him there. Walkers and obstacles are named by numbers; unknown ones are ignored,
/// and questions about them answered with zero.
/// </summary>
public partial class WorldPhysic : TSingleton<WorldPhysic>, IUpdate
{
    private const int MostWalkersInLeaf = 32, MostPooledNodes = 64;

    private readonly WorldKDTree m_pKDTree = new(MostWalkersInLeaf);
    private readonly Dictionary<int, RVONode> m_vNodes = new(128);
    private readonly Stack<RVONode> m_vNodePool = new(MostPooledNodes);
    private RVONode? m_pRoot, m_pTail;
    private int m_nNodeId = 1;

    /// <summary>Others see him from the next frame on.</summary>
    /// <param name="speed">Where he wants to go.</param>
    public int AddNode(Vector3 position, Vector3 speed, float radius)
    {
        var node = m_vNodePool.TryPop(out var pooled) ? pooled : new RVONode();
        (node.m_nID, node.m_vPosition, node.m_vSpeed, node.m_fPhysicRadius) = (m_nNodeId++, position, speed, radius);
        node.m_pPrev = m_pTail;
        if (m_pTail is null)
            m_pRoot = node;
        else
            m_pTail.m_pNext = node;
        m_pTail = node;
        m_vNodes.Add(node.m_nID, node);
        return node.m_nID;
    }

    public void RemoveNode(int id)
    {
        if (!m_vNodes.Remove(id, out var node))
            return;
        if (node.m_pPrev is null)
            m_pRoot = node.m_pNext;
        else
            node.m_pPrev.m_pNext = node.m_pNext;
        if (node.m_pNext is null)
            m_pTail = node.m_pPrev;
        else
            node.m_pNext.m_pPrev = node.m_pPrev;
        Free(node);
    }

    public RVONode? GetNode(int id) => m_vNodes.GetValueOrDefault(id);

    public void SetNodePosition(int id, Vector3 position)
    {
        if (GetNode(id) is { } node)
            node.m_vPosition = position;
    }

    public void SetNodeSpeed(int id, Vector3 speed)
    {
        if (GetNode(id) is { } node)
            node.m_vSpeed = speed;
    }

    public void SetNodeVelocity(int id, Vector3 velocity)
    {
        if (GetNode(id) is { } node)
            node.m_Velocity = velocity;
    }

    public void SetNodePhysicRadius(int id, float radius)
    {
        if (GetNode(id) is { } node)
            node.m_fPhysicRadius = radius;
    }

    public Vector3 GetNodePosition(int id) => GetNode(id)?.m_vPosition ?? default;

    public Vector3 GetNodeSpeed(int id) => GetNode(id)?.m_vSpeed ?? default;

    public float GetNodePhysicRadius(int id) => GetNode(id)?.m_fPhysicRadius ?? 0;

    /// <summary>Adds all whom a circle around a walker touches.</summary>
    public void QueryRadius(RVONode? node, float radius, List<RVONode> result, RVONode? except)
    {
        if (node is not null)
            m_pKDTree.QueryRadius(node.m_vPosition, radius, result, except);
    }

    public void Update(float deltaTime)
    {
        m_pKDTree.Clear();
        for (var node = m_pRoot; node is not null; node = node.m_pNext)
        {
            // The tree can't sort in a place that is no number, and would look for it for ever.
            var place = node.m_vPosition;
            if (float.IsFinite(place.x + place.y + place.z))
                m_pKDTree.Set(node, m_pKDTree.Count, false);
        }
        m_pKDTree.Rebuild();
    }

    /// <summary>Forgets all walkers and obstacles. Numbers begin at 1 again.</summary>
    public void Clear()
    {
        foreach (var node in m_vNodes.Values)
            Free(node);
        m_vNodes.Clear();
        m_pRoot = m_pTail = null;
        m_nNodeId = m_nStaticGenID = 1;
        m_pKDTree.Clear();
        m_vStaticObs.Clear();
        m_vCicleStaticObs.Clear();
        m_ObsScaner.Begin(null);
        m_bDirtyObs = true;
    }

    protected override void OnInit() => IGameRoot.Running?.GameCore?.AddUpdate(this);

    protected override void OnDispose()
    {
        Clear();
        IGameRoot.Running?.GameCore?.RemoveUpdate(this);
    }

    private void Free(RVONode node)
    {
        node.Destroy();
        if (m_vNodePool.Count < MostPooledNodes)
            m_vNodePool.Push(node);
    }
}
