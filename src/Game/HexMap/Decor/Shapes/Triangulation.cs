using System.Collections.Generic;
using Brimhold.Engine;

namespace HexTiles;

/// <summary>The axis that an outline is seen along.</summary>
public enum CompareAxle
{
    X = 0,
    Y = 1,
    Z = 2,
}

/// <summary>
/// Cuts the area inside an outline into triangles, ear by ear. The outline runs counter-clockwise, seen from above with z pointing
/// up the page, and doesn't cross itself.
/// </summary>
public class Triangulation
{
    private readonly List<Vector3> _polygonVertexs;
    private readonly List<int> _vertexsSequence = [];
    private readonly NodeManager _nodeManager = new();
    private readonly SplitResult result = new();
    private CompareAxle _compareAxle = CompareAxle.Y;

    /// <param name="polygonVertexs">Read, never changed.</param>
    public Triangulation(List<Vector3> polygonVertexs)
    {
        _polygonVertexs = polygonVertexs;
        _nodeManager.Init(polygonVertexs);
    }

    public void SetCompareAxle(CompareAxle compareAxle) => _compareAxle = compareAxle;

    /// <returns>Three numbers of outline points for each triangle; null when the outline runs the wrong way or crosses itself.</returns>
    public int[]? GetTriangles()
    {
        while (_nodeManager.LinkedListLength > 2)
        {
            if (SplitPolygon() == null)
                return null;
        }
        return [.. _vertexsSequence];
    }

    /// <summary>Cuts off one triangle.</summary>
    /// <returns>What was found on the way, valid until the next cut; null when nothing can be cut off.</returns>
    public SplitResult? SplitPolygon()
    {
        result.Clear();
        var first = _nodeManager.FirstNode;
        var node = first;
        do
        {
            (IsConcave(node) ? result.concaveVertexs : result.raisedVertexs).Add(node);
            node = node.nextNode;
        }
        while (node != first);

        foreach (var raised in result.raisedVertexs)
        {
            if (!IsEar(raised))
                continue;
            result.polygonEars.Add(raised);
            _vertexsSequence.Add(raised.lastNode.id);
            _vertexsSequence.Add(raised.id);
            _vertexsSequence.Add(raised.nextNode.id);
            _nodeManager.RemoveNode(raised);
            return result;
        }
        return null;
    }

    /// <summary>Seen along y. Points on an edge or a corner are inside.</summary>
    public bool IsIn(Vector3 p, Vector3 a, Vector3 b, Vector3 c)
    {
        var ab = (p.z - a.z) * (p.x - b.x) - (p.x - a.x) * (p.z - b.z);
        var bc = (p.z - b.z) * (p.x - c.x) - (p.x - b.x) * (p.z - c.z);
        var ca = (p.x - a.x) * (p.z - c.z) - (p.z - a.z) * (p.x - c.x);
        return (ab >= 0 && bc >= 0 && ca >= 0) || (ab <= 0 && bc <= 0 && ca <= 0);
    }

    private bool IsConcave(Node node)
    {
        Vector3 before = node.vertex - node.lastNode.vertex, after = node.nextNode.vertex - node.vertex;
        var turn = _compareAxle switch
        {
            CompareAxle.X => before.y * after.z - before.z * after.y,
            CompareAxle.Z => before.x * after.y - before.y * after.x,
            _ => before.z * after.x - before.x * after.z,
        };
        return turn > 0;
    }

    private bool IsEar(Node node)
    {
        Node last = node.lastNode, next = node.nextNode;
        for (var other = next.nextNode; other != last; other = other.nextNode)
        {
            if (IsIn(other.vertex, last.vertex, node.vertex, next.vertex))
                return false;
        }
        return true;
    }

    /// <summary>A point of the outline with its neighbours among those that are left.</summary>
    public class Node
    {
        public int id;
        public Vector3 vertex;
        public Node lastNode = null!, nextNode = null!;
    }

    /// <summary>The points that are left, as a ring.</summary>
    public class NodeManager
    {
        private readonly List<Node> _nodeList = [];

        public int LinkedListLength => _nodeList.Count;

        public Node FirstNode => _nodeList[0];

        public void Init(List<Vector3> vertexs)
        {
            _nodeList.Clear();
            for (var i = 0; i < vertexs.Count; i++)
                _nodeList.Add(new Node { id = i, vertex = vertexs[i] });
            for (var i = 0; i < _nodeList.Count; i++)
                Join(_nodeList[i], _nodeList[(i + 1) % _nodeList.Count]);
        }

        public void RemoveNode(Node node)
        {
            _nodeList.Remove(node);
            Join(node.lastNode, node.nextNode);
        }

        private static void Join(Node last, Node next)
        {
            last.nextNode = next;
            next.lastNode = last;
        }
    }

    /// <summary>What one cut has found. Only the first ear is looked for: it is the one that is cut off.</summary>
    public class SplitResult
    {
        public readonly List<Node> raisedVertexs = [], concaveVertexs = [], polygonEars = [];

        internal void Clear()
        {
            raisedVertexs.Clear();
            concaveVertexs.Clear();
            polygonEars.Clear();
        }
    }
}
