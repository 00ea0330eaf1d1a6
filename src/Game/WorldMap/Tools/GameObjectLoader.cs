using System;
using System.Collections.Generic;
using Brimhold.Engine;
using OpenScripts.GameApp.LODMap.Tools.SysMessage;

namespace OpenScripts.GameApp.LODMap.Tools.ResourcesTool;

/// <param name="Callback">Gets the name, the task's id, and the object or null.</param>
public record GameObjectLoader_Param(string Name, Action<string, int, GameObject?> Callback);

/// <summary>The object loads of one owner, each with its callback. The owner must dispose of it, or the message bus holds it for good.</summary>
public sealed class GameObjectLoader : IDisposable
{
    private readonly Dictionary<int, GameObjectLoader_Param> _callbackList = [];

    public GameObjectLoader() => SysMessageMgr.GetInstance().RegiesterMessage(SysMessageTypes.ResourceLoaned, OnArrived);

    /// <returns>The task's id, by which the load can be stopped.</returns>
    public int LoadGameObject(string name, Action<string, int, GameObject?> callback)
    {
        var task = ResourceMgr.GetInstance().LoadGameObject(name);
        _callbackList[task] = new(name, callback);
        return task;
    }

    /// <summary>The callback won't come, and the object goes as soon as it arrives.</summary>
    public void StopLoad(int taskID)
    {
        if (_callbackList.Remove(taskID))
            ResourceMgr.GetInstance().ReleaseLoad(taskID);
    }

    /// <summary>Stops all loads.</summary>
    public void Clear()
    {
        foreach (var task in _callbackList.Keys)
            ResourceMgr.GetInstance().ReleaseLoad(task);
        _callbackList.Clear();
    }

    public void Dispose()
    {
        Clear();
        SysMessageMgr.GetInstance().UnRegiesterMessage(SysMessageTypes.ResourceLoaned, OnArrived);
    }

    private bool OnArrived(SysMessageTypes type, int task, object? data)
    {
        if (_callbackList.Remove(task, out var load))
            load.Callback(load.Name, task, ResourceMgr.GetInstance().GetGameObject(task));
        return true;
    }
}
