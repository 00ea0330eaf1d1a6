using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>Moves all agents once in a frame, and lets them make way for each other.</summary>
internal static class NavCrowd
{
    /// <summary>Triangles that searches may look at in a frame; the other agents wait for the next one.</summary>
    private const int MostEffort = 20_000;

    /// <summary>Seconds that an agent looks ahead, and how far.</summary>
    private const float Foresight = 1.5f, Sight = 2.5f;

    private const float Storey = 2;

    private static readonly List<NavAgent> agents = [];
    private static readonly List<NavAgent> walking = [];
    private static int[] heads = new int[64], followers = new int[64];
    private static int turn;

    public static void Add(NavAgent agent) => agents.Add(agent);

    public static void Remove(NavAgent agent) => agents.Remove(agent);

    public static void Reset()
    {
        agents.Clear();
        walking.Clear();
    }

    public static void Step()
    {
        if (agents.Count == 0)
            return;
        var seconds = Time.DeltaTime;
        walking.Clear();
        foreach (var agent in agents)
        {
            if (agent.Locate())
                walking.Add(agent);
        }
        FindPaths();
        if (seconds <= 0)
            return;
        foreach (var agent in walking)
            agent.Decide(seconds);
        SortIn();
        for (var i = 0; i < walking.Count; i++)
            walking[i].Go(MakeWay(walking[i]), seconds);
        SortIn();
        for (var i = 0; i < walking.Count; i++)
            PushApart(i);
        foreach (var agent in walking)
            agent.Stand();
    }

    /// <summary>In turn, so that nobody waits for ever.</summary>
    private static void FindPaths()
    {
        var effort = 0;
        var count = walking.Count;
        for (var i = 0; i < count; i++)
        {
            var agent = walking[(turn + i) % count];
            if (!agent.IsPending)
                continue;
            if (effort >= MostEffort)
            {
                turn = (turn + i) % count;
                return;
            }
            effort += agent.FindPath();
        }
    }

    /// <summary>The agent's wish, turned aside from whom it would run into.</summary>
    private static Vector3 MakeWay(NavAgent agent)
    {
        var wish = agent.Wish;
        if (wish == Vector3.Zero)
            return wish;
        var ahead = wish.Normalized;
        var aside = Vector3.Zero;
        foreach (var other in new Neighbours(agent.Place))
        {
            var gap = Flat(agent.Place - other.Place);
            if (other == agent || MathF.Abs(agent.Place.y - other.Place.y) > Storey || gap.SqrLength > Sight * Sight)
                continue;
            var approach = wish - Flat(other.Velocity);
            var closing = -Vector3.Dot(gap, approach);
            if (closing <= 0)
                continue;
            // How they would pass each other.
            var time = closing / approach.SqrLength;
            var passing = gap + approach * time;
            var room = (agent.Radius + other.Radius) * 1.15f;
            if (time > Foresight || passing.SqrLength > room * room)
                continue;
            var across = passing - ahead * Vector3.Dot(passing, ahead);
            // Straight on, both keep to the right.
            if (across.SqrLength < 0.0025f)
                across = new Vector3(ahead.z, 0, -ahead.x);
            aside += across.Normalized * (wish.Length * (1 - time / Foresight));
        }
        if (aside == Vector3.Zero)
            return wish;
        var way = wish + aside;
        return way.Normalized * MathF.Min(way.Length, wish.Length);
    }

    private static void PushApart(int index)
    {
        var agent = walking[index];
        foreach (var other in new Neighbours(agent.Place, index))
        {
            var gap = Flat(agent.Place - other.Place);
            var overlap = agent.Radius + other.Radius - gap.Length;
            if (overlap <= 0 || MathF.Abs(agent.Place.y - other.Place.y) > Storey)
                continue;
            var away = gap.SqrLength > 1e-8f ? gap.Normalized : Vector3.Right;
            // Who walks gives way to who stands.
            var share = agent.IsFirm == other.IsFirm ? 0.5f : other.IsFirm ? 1 : 0;
            if (share > 0)
                agent.Shift(away * (overlap * share));
            if (share < 1)
                other.Shift(away * (overlap * (share - 1)));
        }
    }

    private static Vector3 Flat(Vector3 way) => way with { y = 0 };

    private static void SortIn()
    {
        var size = Math.Max(64, Maths.NextPowerOfTwo(walking.Count * 2));
        if (heads.Length < size)
            heads = new int[size];
        if (followers.Length < walking.Count)
            followers = new int[size];
        Array.Fill(heads, -1);
        for (var i = 0; i < walking.Count; i++)
        {
            ref var head = ref heads[BinOf(CellOf(walking[i].Place.x), CellOf(walking[i].Place.z))];
            (followers[i], head) = (head, i);
        }
    }

    private static int CellOf(float at) => (int)MathF.Floor(at / Sight);

    private static int BinOf(int x, int z) => (int)((uint)(x * 73856093 ^ z * 19349663) & (uint)(heads.Length - 1));

    /// <summary>All agents in the cells around a place, and some others whose cells share a bin with them.</summary>
    /// <param name="before">Only those that come before this one.</param>
    private ref struct Neighbours(Vector3 place, int before = int.MaxValue)
    {
        private readonly int x = CellOf(place.x), z = CellOf(place.z);
        private int cell = -1, at = -1;

        public readonly Neighbours GetEnumerator() => this;

        public readonly NavAgent Current => walking[at];

        public bool MoveNext()
        {
            do
            {
                at = at < 0 ? -1 : followers[at];
                while (at < 0)
                {
                    if (++cell == 9)
                        return false;
                    at = heads[BinOf(x + cell % 3 - 1, z + cell / 3 - 1)];
                }
            }
            while (at >= before);
            return true;
        }
    }
}
