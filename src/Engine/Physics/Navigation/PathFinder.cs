using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>
/// Finds ways over a navigation mesh: first the triangles to cross, then the shortest line through them. It keeps its notes between
/// searches, so that a search costs only what it looks at. Main thread only.
/// </summary>
internal sealed class PathFinder
{
    /// <summary>How a triangle has been reached: straight from the last turn, between two points that narrow the view from there.</summary>
    private struct Note
    {
        /// <summary>The search that wrote the note; an older one counts as none.</summary>
        public int Search;
        public bool IsClosed;
        public int Before;
        /// <summary>The length of the whole way if nothing else stands in it.</summary>
        public float Cost;
        /// <summary>Up to the last turn.</summary>
        public float Walked;
        public Vector3 Apex, Right, Left;
    }

    private Note[] notes = [];
    private (float Cost, int Triangle)[] heap = new (float, int)[256];
    private int waiting;
    private int search;
    private readonly List<int> crossed = [];
    private readonly List<NavPoint> turns = [];
    private readonly List<(Vector3 Right, Vector3 Left)> gates = [];

    /// <summary>How many triangles the last search has looked at.</summary>
    public int Visited { get; private set; }

    /// <summary>Both places lie on the same island.</summary>
    /// <param name="corners">Gets the places at which the way turns, with its start and its end.</param>
    public void Find(NavMesh mesh, in NavPoint from, in NavPoint to, List<Vector3> corners)
    {
        corners.Clear();
        corners.Add(from.Position);
        Visited = 0;
        if (from.Triangle != to.Triangle)
        {
            Search(mesh, from, to);
            Pull(mesh, from, to);
            CutShort(mesh, to, corners);
        }
        if (corners[^1] != to.Position)
            corners.Add(to.Position);
    }

    /// <summary>The triangles may have led round a place where the ground is open; such a turn is left out.</summary>
    private void CutShort(NavMesh mesh, in NavPoint to, List<Vector3> corners)
    {
        for (var i = 1; i < turns.Count; i++)
        {
            var next = i + 1 < turns.Count ? turns[i + 1].Position : to.Position;
            while (i > 0 && mesh.Sees(turns[i - 1], next))
                turns.RemoveAt(i--);
        }
        for (var i = 1; i < turns.Count; i++)
            corners.Add(turns[i].Position);
    }

    private void Search(NavMesh mesh, in NavPoint from, in NavPoint to)
    {
        if (notes.Length < mesh.TriangleCount)
            notes = new Note[mesh.TriangleCount];
        search++;
        waiting = 0;
        var goal = to.Position;
        notes[from.Triangle] = new Note { Search = search, Before = -1, Apex = from.Position };
        Push(0, from.Triangle);
        while (waiting > 0)
        {
            var triangle = Pop();
            ref var note = ref notes[triangle];
            if (note.IsClosed)
                continue;
            note.IsClosed = true;
            Visited++;
            if (triangle == to.Triangle)
                return;
            for (var side = 0; side < 3; side++)
            {
                var next = mesh.NeighbourOf(triangle, side);
                if (next < 0 || next == note.Before)
                    continue;
                ref var other = ref notes[next];
                var isKnown = other.Search == search;
                if (isKnown && other.IsClosed)
                    continue;
                (var right, var left) = mesh.Side(triangle, side);
                var reached = note.Before < 0 ? note with { Right = right, Left = left } : Narrow(note, right, left);
                reached.Cost = reached.Walked + LengthOver(reached, goal);
                if (isKnown && other.Cost <= reached.Cost)
                    continue;
                (reached.IsClosed, reached.Before) = (false, triangle);
                other = reached;
                Push(reached.Cost, next);
            }
        }
    }

    /// <summary>What can be seen from the last turn through one more side. When that is nothing, the way turns at the view's edge.</summary>
    private static Note Narrow(in Note note, Vector3 right, Vector3 left)
    {
        if (NavMesh.Turn(note.Apex, note.Left, right) > 0)
            return TurnAt(note, note.Left, right, left);
        if (NavMesh.Turn(note.Apex, note.Right, left) < 0)
            return TurnAt(note, note.Right, right, left);
        return note with
        {
            Right = NavMesh.Turn(note.Apex, note.Right, right) > 0 ? right : note.Right,
            Left = NavMesh.Turn(note.Apex, note.Left, left) < 0 ? left : note.Left,
        };
    }

    private static Note TurnAt(in Note note, Vector3 corner, Vector3 right, Vector3 left) =>
        note with { Walked = note.Walked + Vector3.Distance(note.Apex, corner), Apex = corner, Right = right, Left = left };

    /// <summary>From the last turn to the goal, round the edge of the view if the goal lies beside it.</summary>
    private static float LengthOver(in Note note, Vector3 goal)
    {
        var over = NavMesh.Turn(note.Apex, note.Left, goal) > 0 ? note.Left : NavMesh.Turn(note.Apex, note.Right, goal) < 0 ? note.Right : note.Apex;
        return Vector3.Distance(note.Apex, over) + Vector3.Distance(over, goal);
    }

    /// <summary>Pulls the way taut between the ends of the sides that it crosses.</summary>
    private void Pull(NavMesh mesh, in NavPoint from, in NavPoint to)
    {
        turns.Clear();
        turns.Add(from);
        crossed.Clear();
        gates.Clear();
        for (var triangle = to.Triangle; triangle >= 0; triangle = notes[triangle].Before)
            crossed.Add(triangle);
        for (var i = crossed.Count - 1; i > 0; i--)
        {
            var side = 0;
            while (mesh.NeighbourOf(crossed[i], side) != crossed[i - 1])
                side++;
            gates.Add(mesh.Side(crossed[i], side));
        }
        gates.Add((to.Position, to.Position));

        // A wedge that every gate narrows. Where it closes, the way turns round that end, and a new one begins.
        var apex = from.Position;
        (var right, var left) = gates[0];
        int rightGate = 0, leftGate = 0;
        for (var i = 1; i < gates.Count; i++)
        {
            (var nextRight, var nextLeft) = gates[i];
            if (NavMesh.Turn(apex, right, nextRight) >= 0)
            {
                if (apex == right || NavMesh.Turn(apex, left, nextRight) < 0)
                {
                    (right, rightGate) = (nextRight, i);
                }
                else
                {
                    i = TurnAt(left, leftGate);
                    continue;
                }
            }
            if (NavMesh.Turn(apex, left, nextLeft) <= 0)
            {
                if (apex == left || NavMesh.Turn(apex, right, nextLeft) > 0)
                {
                    (left, leftGate) = (nextLeft, i);
                }
                else
                {
                    i = TurnAt(right, rightGate);
                }
            }
        }

        int TurnAt(Vector3 corner, int gate)
        {
            if (turns[^1].Position != corner)
                turns.Add(new NavPoint(crossed[^(gate + 1)], corner));
            apex = left = right = corner;
            leftGate = rightGate = gate;
            return gate;
        }
    }

    private void Push(float cost, int triangle)
    {
        if (waiting == heap.Length)
            Array.Resize(ref heap, waiting * 2);
        var at = waiting++;
        while (at > 0 && heap[(at - 1) / 2].Cost > cost)
        {
            heap[at] = heap[(at - 1) / 2];
            at = (at - 1) / 2;
        }
        heap[at] = (cost, triangle);
    }

    private int Pop()
    {
        var result = heap[0].Triangle;
        (float Cost, int) last = heap[--waiting];
        var at = 0;
        while (true)
        {
            var child = at * 2 + 1;
            if (child >= waiting)
                break;
            if (child + 1 < waiting && heap[child + 1].Cost < heap[child].Cost)
                child++;
            if (heap[child].Cost >= last.Cost)
                break;
            heap[at] = heap[child];
            at = child;
        }
        heap[at] = last;
        return result;
    }
}
