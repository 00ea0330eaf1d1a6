using System;
using Brimhold.Engine;

namespace Brimhold.Game.Troops;

/// <summary>
/// Moves all troops of the map straight to where they are sent, on several threads. Each troop has a place in it, by which it is named;
/// unknown places are ignored.
/// </summary>
public class TroopMoveServer : IJobServer
{
    private const int Capacity = 1024;

    private TroopMoveCollector? _collector;

    public void OnInit() => _collector = new TroopMoveCollector(Capacity);

    public void OnDeInit() => _collector?.Dispose();

    public void OnLateUpdate()
    {
        if (_collector is not { } collector)
            return;
        collector.ToJob().Complete();
        collector.CheckArrivals();
    }

    /// <inheritdoc cref="TroopMoveCollector.Add"/>
    public int Add(Transform transform) => _collector?.Add(transform) ?? -1;

    public void Move(int index, Vector3 targetPos, float speed) => _collector?.Move(index, targetPos, speed);

    /// <summary>Stops a troop and reports that. <see cref="SetDisable"/> doesn't report.</summary>
    public void Pause(int index) => _collector?.Pause(index);

    public void Resume(int index) => _collector?.SetEnable(index);

    public void Remove(int index) => _collector?.Remove(index);

    public void SetEnable(int index) => _collector?.SetEnable(index);

    /// <summary>The troop stands where it is, and nobody is told.</summary>
    public void SetDisable(int index) => _collector?.SetDisable(index);

    /// <summary>Told a troop's place, with true in every frame in which it stands at its target, and false when it is paused.</summary>
    public void SetCallback(Action<int, bool>? callback)
    {
        if (_collector is { } collector)
            collector.Callback = callback;
    }
}
