using System;
using System.Collections.Generic;

namespace Quarn.Runtime.Tree.BinaryTree;

public class BinaryTreeNode(int value)
{
    private readonly int m_Value = value;
    private BinaryTreeNode? leftTreeNode;
    private BinaryTreeNode? rightTreeNode;

    public int GetValue() => m_Value;

    public void SetLTreeNode(BinaryTreeNode? treenode) => leftTreeNode = treenode;

    public BinaryTreeNode? GetLTreeNode() => leftTreeNode;

    public void SetRTreeNode(BinaryTreeNode? treenode) => rightTreeNode = treenode;

    public BinaryTreeNode? GetRTreeNode() => rightTreeNode;
}

public class BinaryTreeRoot
{
    private BinaryTreeNode? treeRoot;

    public void SetTreeRoot(BinaryTreeNode? treeRoot) => this.treeRoot = treeRoot;

    public BinaryTreeNode? GetTreeRoot() => treeRoot;
}

/// <summary>Builds and walks sorted trees. They are not balanced, so a tree may be as deep as it is large; nothing here recurses.</summary>
public static class BinaryTreeHelper
{
    /// <summary>Adds a leaf: larger values go to the right, all others to the left.</summary>
    public static void CreateTree(BinaryTreeRoot treeRoot, int value)
    {
        var leaf = new BinaryTreeNode(value);
        var node = treeRoot.GetTreeRoot();
        if (node == null)
            treeRoot.SetTreeRoot(leaf);
        while (node != null)
        {
            var right = node.GetValue() < value;
            var child = right ? node.GetRTreeNode() : node.GetLTreeNode();
            if (child == null && right)
                node.SetRTreeNode(leaf);
            else if (child == null)
                node.SetLTreeNode(leaf);
            node = child;
        }
    }

    /// <summary>Each node before its subtrees.</summary>
    public static void PreTraverseBTree(BinaryTreeNode? rootTreeNode) => Visit(rootTreeNode, 0);

    /// <summary>In ascending order.</summary>
    public static void InTraverseBTree(BinaryTreeNode? rootTreeNode) => Visit(rootTreeNode, 1);

    /// <summary>Each node after its subtrees.</summary>
    public static void AfterTraveresBTree(BinaryTreeNode? rootTreeNode) => Visit(rootTreeNode, 2);

    public static void Do(BinaryTreeNode treeNode) => Log.Debug(treeNode.GetValue());

    /// <returns>0 for no tree.</returns>
    public static int GetHeight(BinaryTreeNode? treeNode)
    {
        var height = 0;
        foreach ((_, _, var depth) in Walk(treeNode))
            height = Math.Max(height, depth);
        return height;
    }

    /// <returns>-1 for no tree, and when all values are smaller.</returns>
    public static int GetMax(BinaryTreeNode? rootTreeNode)
    {
        var max = -1;
        foreach ((var node, _, _) in Walk(rootTreeNode))
            max = Math.Max(max, node.GetValue());
        return max;
    }

    private static void Visit(BinaryTreeNode? root, int when)
    {
        foreach ((var node, var subtreesDone, _) in Walk(root))
        {
            if (subtreesDone == when)
                Do(node);
        }
    }

    /// <summary>Comes by each node three times: before, between and after its subtrees.</summary>
    private static IEnumerable<(BinaryTreeNode Node, int SubtreesDone, int Depth)> Walk(BinaryTreeNode? root)
    {
        var path = new Stack<(BinaryTreeNode Node, int SubtreesDone)>();
        if (root != null)
            path.Push((root, 0));
        while (path.TryPop(out var at))
        {
            (var node, var done) = at;
            yield return (node, done, path.Count + 1);
            if (done == 2)
                continue;
            path.Push((node, done + 1));
            var child = done == 0 ? node.GetLTreeNode() : node.GetRTreeNode();
            if (child != null)
                path.Push((child, 0));
        }
    }
}
