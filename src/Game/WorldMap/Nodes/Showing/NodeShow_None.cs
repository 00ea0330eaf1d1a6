/*
 * Fills the place of a real way to show nodes, so that NodeShow can treat nodes without a look
 * like the others; it holds no state, and its calls have nothing to undo.
 */
using System;
using Brimhold.Engine;

namespace Brimhold.Game.WorldMap;

/// <summary>Shows nothing: its nodes have an id and no more.</summary>
public sealed class NodeShow_None : INodeShow
{
    public void SetOnLoaded(Action<INodeShow, int>? onLoaded)
    {
    }

    /// <summary>
    /// The id comes from the same NodeIDMgr as those of the other ways, because NodeShow keeps them
    /// all in one table, where a duplicate would throw.
    /// </summary>
    public int Show(NodeInfo data, Vector3 pos, Vector3 scale = default, Vector3 eulerAngles = default) => NodeIDMgr.GetInstance().GetNodeShowingID();

    public void Hide(int showID)
    {
    }

    public void Clear(bool destory = true)
    {
    }

    public void ModifyNodePositionY(int showID, float y)
    {
    }

    public void ModifyNodeScale(int showID, float s)
    {
    }

    public GameObject? GetNode(int showID) => null;

    public int GetLoadingCount() => 0;

    public void SetNodePos(int showID, Vector3 pos)
    {
    }

    public void SetVisible(bool v)
    {
    }

    public void SetNodeFloatParam(int showID, int propertyID, float value)
    {
    }

    public void SetFloatParam(int showID, int propertyID, float value)
    {
    }
}
