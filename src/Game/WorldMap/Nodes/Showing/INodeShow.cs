using System;
using Brimhold.Engine;

namespace Brimhold.Game.WorldMap;

public enum NodeShowType
{
    /// <summary>An object of its own.</summary>
    GameObject = 0,

    /// <summary>A copy that is drawn together with others like it.</summary>
    Instancing = 1,
    None = 2,
    EditorShow = 3,
}

/// <summary>
/// A way to show nodes. Each shown node gets an id; ids that it doesn't hold are ignored. Positions are those of the layer,
/// angles are Euler degrees.
/// </summary>
public interface INodeShow
{
    /// <summary>Called with the id when a node's object has been loaded and placed; not for objects that are used again.</summary>
    void SetOnLoaded(Action<INodeShow, int>? onLoaded);

    int Show(NodeInfo data, Vector3 pos, Vector3 scale = default, Vector3 eulerAngles = default);

    void Hide(int showID);

    /// <param name="destory">false leaves scene objects where they are.</param>
    void Clear(bool destory = true);

    /// <summary>Raises the node by a height.</summary>
    void ModifyNodePositionY(int showID, float y);

    /// <summary>Makes the node so many times as large.</summary>
    void ModifyNodeScale(int showID, float s);

    GameObject? GetNode(int showID);

    int GetLoadingCount();

    void SetNodePos(int showID, Vector3 pos);

    void SetVisible(bool v);

    /// <summary>Sets a value of the node's own. Only copies have them.</summary>
    void SetNodeFloatParam(int showID, int propertyID, float value);

    /// <summary>Sets a value for all copies that look like the node.</summary>
    void SetFloatParam(int showID, int propertyID, float value);
}
