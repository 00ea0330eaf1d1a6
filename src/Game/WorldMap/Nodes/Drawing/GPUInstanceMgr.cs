using System.Collections.Generic;
using OpenScripts.GameApp.LODMap.Tools;

namespace Brimhold.Game.WorldMap;

/// <summary>Draws the sets of copies that run, once per frame.</summary>
public class GPUInstanceMgr : Singleton<GPUInstanceMgr>
{
    private readonly List<GpuInstance> _InstanceList = [];
    private readonly List<GpuInstance> _runningInstanceList = [];

    /// <summary>Makes a set that doesn't run yet.</summary>
    public GpuInstance CreateInstance()
    {
        var made = new GpuInstance();
        _InstanceList.Add(made);
        return made;
    }

    public void SetInstanceAction(GpuInstance aGpuInstance, bool v)
    {
        if (!v)
            _runningInstanceList.Remove(aGpuInstance);
        else if (!_runningInstanceList.Contains(aGpuInstance))
            _runningInstanceList.Add(aGpuInstance);
    }

    public void DeleteInstance(GpuInstance aGpuInstance)
    {
        _InstanceList.Remove(aGpuInstance);
        SetInstanceAction(aGpuInstance, false);
    }

    public void Update(float deltaTime)
    {
        foreach (var running in _runningInstanceList)
            running.Update();
    }

    /// <summary>Nothing runs any more; the sets keep their copies for whoever starts them again.</summary>
    public void Clear()
    {
        _InstanceList.Clear();
        _runningInstanceList.Clear();
    }
}
