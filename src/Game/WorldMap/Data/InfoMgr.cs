using System;
using System.Collections.Generic;
using OpenScripts.GameApp.LODMap.Tools;

namespace Brimhold.Game.WorldMap;

/// <summary>Holds one kind of the world map's information.</summary>
public interface IInfoMgr
{
    /// <summary>Called once, by the registry that made it.</summary>
    void Init();
}

/// <summary>The world map's information managers. Each is made when it is first asked for, and stays.</summary>
public class InfoMgr : Singleton<InfoMgr>
{
    private readonly Dictionary<Type, IInfoMgr> _infoMgrList = [];

    public T GetInfoMgr<T>() where T : class, IInfoMgr, new()
    {
        if (_infoMgrList.TryGetValue(typeof(T), out var known))
            return (T)known;
        var made = new T();
        made.Init();
        _infoMgrList.Add(typeof(T), made);
        return made;
    }
}
