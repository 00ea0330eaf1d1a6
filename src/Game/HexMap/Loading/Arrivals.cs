using System;
using System.Collections.Generic;
using System.Runtime.InteropServices;
using Brimhold.Engine;
using Brimhold.Toolkit.Resources;
using Quarn.Runtime;

namespace HexTiles;

/// <summary>Something that stands on the land and needs an instance from the pool.</summary>
internal interface IArrival
{
    /// <summary>In the world.</summary>
    Vector3 Place { get; }

    /// <summary>Whether it is shown and hasn't asked yet.</summary>
    bool IsWanted { get; }

    /// <summary>Belongs to <see cref="Arrivals"/>. It outlives a reset, so that what serves again isn't listed twice.</summary>
    bool IsListed { get; set; }

    /// <summary>It is its turn to ask the pool.</summary>
    void Ask();
}

/// <summary>
/// Who may ask the pool next. The pool serves a limited number in each frame, one after another, so that after a quick drag all that
/// was passed would come before what is seen. Here the nearest to the view's centre goes first, and what has gone is left out.
/// </summary>
internal class Arrivals : TSingleton<Arrivals>
{
    private readonly List<IArrival> waiting = [];

    /// <summary>How far each is from the view's centre, less than 0: those that go first stand last.</summary>
    private readonly List<float> order = [];

    private int frame, asked;

    /// <summary>Lets it ask, at once when there is no crowd.</summary>
    public void Add(IArrival arrival)
    {
        if (arrival.IsListed)
            return;
        if (waiting.Count == 0 && TakeTurn())
        {
            arrival.Ask();
            return;
        }
        arrival.IsListed = true;
        waiting.Add(arrival);
    }

    /// <summary>Once a frame.</summary>
    public void Update()
    {
        if (waiting.Count == 0)
            return;
        Sort();
        while (waiting.Count > 0 && TakeTurn())
        {
            var next = waiting[^1];
            waiting.RemoveAt(waiting.Count - 1);
            next.IsListed = false;
            next.Ask();
        }
    }

    protected override void OnDispose()
    {
        base.OnDispose();
        foreach (var arrival in waiting)
            arrival.IsListed = false;
        waiting.Clear();
    }

    private void Sort()
    {
        var center = MapTrapezoidManager.Instance.pointOnMap_c;
        var kept = 0;
        order.Clear();
        for (var i = 0; i < waiting.Count; i++)
        {
            var arrival = waiting[i];
            arrival.IsListed = arrival.IsWanted;
            if (!arrival.IsListed)
                continue;
            order.Add(-(arrival.Place - center).SqrLength);
            waiting[kept++] = arrival;
        }
        waiting.RemoveRange(kept, waiting.Count - kept);
        CollectionsMarshal.AsSpan(order).Sort(CollectionsMarshal.AsSpan(waiting));
    }

    /// <summary>What arrives asks for materials as well. If the pool's own queue grew by them, it would no longer bring the nearest first.</summary>
    private bool TakeTurn()
    {
        if (AssetPoolModule.assetPoolModule?.WaitingCount >= AssetPoolModule.MutiFrameTaskCount)
            return false;
        if (frame != Time.FrameCount)
            (frame, asked) = (Time.FrameCount, 0);
        return asked++ < AssetPoolModule.MutiFrameTaskCount;
    }
}
