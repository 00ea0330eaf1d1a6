using System;
using System.Collections.Generic;
using Brimhold.Engine;
using OpenScripts.GameApp.LODMap.Tools;
using Quarn.Runtime;

namespace Brimhold.Game.WorldMap;

/// <summary>
/// Tells the scripts which parts are shown on the map, and lets them reach these by the ids that they were told. It knows the
/// players of each level's first layer.
/// </summary>
public class NodeMgr : Singleton<NodeMgr>
{
    private readonly Dictionary<int, NodePlayer> _nodePlayerDict = [];
    private bool _enable = true;

    // Ids of the player, the group and the showing, then the part's custom type.
    private Action<int, int, int, uint>? OnAddNode, OnNodeUpdate, OnRemoveNode;

    /// <summary>Player and showing id.</summary>
    private Action<int, int>? OnNodeLoaded;
    private Action<int>? OnPlayerShow, OnPlayerHide, OnPlayerClear;

    /// <summary>The scripts that listen have ended, and so has what they switched off.</summary>
    static NodeMgr() => GameSession.Ended += Release;

    /// <summary>Kept for the scripts alone.</summary>
    public bool GUPInstanceEnabled { get; set; } = true;

    public void NoticeAddNodePlayerData(NodePlayer aNodePlayer, NodePlayerData aData)
    {
        if (!_enable)
            return;
        Register(aNodePlayer);
        Raise(OnAddNode, aNodePlayer, aData);
    }

    public void NoticeNodeUpdate(NodePlayer aNodePlayer, NodePlayerData aData) => Raise(OnNodeUpdate, aNodePlayer, aData);

    /// <summary>Comes before the part is hidden, which can still be reached.</summary>
    public void NoticeRemovePlayerData(NodePlayer aNodePlayer, NodePlayerData aData) => Raise(OnRemoveNode, aNodePlayer, aData);

    public void NodeLoaded(NodePlayer aNodePlayer, int showingID)
    {
        if (_enable)
            OnNodeLoaded?.Invoke(aNodePlayer.GetHashCode(), showingID);
    }

    public void NoticeShowPlayer(NodePlayer aNodePlayer)
    {
        Register(aNodePlayer);
        OnPlayerShow?.Invoke(aNodePlayer.GetHashCode());
    }

    public void NoticeHidePlayer(NodePlayer aNodePlayer)
    {
        Register(aNodePlayer);
        OnPlayerHide?.Invoke(aNodePlayer.GetHashCode());
    }

    public void NoticeClearPlayerData(NodePlayer aNodePlayer)
    {
        if (_enable)
            OnPlayerClear?.Invoke(aNodePlayer.GetHashCode());
    }

    public void NoticeRemovePlayer(NodePlayer aNodePlayer) => _nodePlayerDict.Remove(aNodePlayer.GetHashCode());

    /// <returns>null for parts without an object of their own, and while it loads.</returns>
    public GameObject? GetNode(int playerID, int groupID, int showingID) => Player(playerID)?.GetNode(showingID);

    /// <summary>Raises the part by a height.</summary>
    public void ModifyNodePositionY(int playerID, int groupID, int showingID, float y) => Player(playerID)?.ModifyNodePositionY(showingID, y);

    /// <summary>Makes the part so many times as large.</summary>
    public void ModifyNodeScale(int playerID, int groupID, int showingID, float y) => Player(playerID)?.ModifyNodeScale(showingID, y);

    public void SetNodeFloatParam(int playerID, int groupID, int showingID, int propertyID, float value) =>
        Player(playerID)?.SetNodeFloatParam(showingID, propertyID, value);

    /// <summary>Whether parts are told of. Layers are told of in any case.</summary>
    public void SetEnabled(bool v) => _enable = v;

    public void AddOnAddNode(Action<int, int, int, uint> callback) => OnAddNode += callback;

    public void RemoveOnAddNode(Action<int, int, int, uint> callback) => OnAddNode -= callback;

    public void AddOnRemoveNode(Action<int, int, int, uint> callback) => OnRemoveNode += callback;

    public void RemoveOnRemoveNode(Action<int, int, int, uint> callback) => OnRemoveNode -= callback;

    public void AddOnNodeUpdate(Action<int, int, int, uint> callback) => OnNodeUpdate += callback;

    public void RemoveOnNodeUpdate(Action<int, int, int, uint> callback) => OnNodeUpdate -= callback;

    public void AddOnNodeLoaded(Action<int, int> callback) => OnNodeLoaded += callback;

    public void RemoveOnNodeLoaded(Action<int, int> callback) => OnNodeLoaded -= callback;

    public void AddOnPlayerShow(Action<int> callback) => OnPlayerShow += callback;

    public void RemoveOnPlayerShow(Action<int> callback) => OnPlayerShow -= callback;

    public void AddOnPlayerHide(Action<int> callback) => OnPlayerHide += callback;

    public void RemoveOnPlayerHide(Action<int> callback) => OnPlayerHide -= callback;

    public void AddOnPlayerClear(Action<int> callback) => OnPlayerClear += callback;

    public void RemoveOnPlayerClear(Action<int> callback) => OnPlayerClear -= callback;

    private void Register(NodePlayer player) => _nodePlayerDict[player.GetHashCode()] = player;

    private NodePlayer? Player(int playerID) => _nodePlayerDict.GetValueOrDefault(playerID);

    private void Raise(Action<int, int, int, uint>? listeners, NodePlayer player, NodePlayerData data)
    {
        if (_enable)
            listeners?.Invoke(player.GetHashCode(), data.GroupID, data.ShowingID, data.CustomType);
    }
}
