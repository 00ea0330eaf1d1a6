using System;
using System.Collections.Generic;
using System.Threading;
using Brimhold.Engine;

namespace Quarn.Modular.Job;

/// <summary>
/// Tasks that are updated one after another, off the main thread. Adding never waits for the pass under way.
/// Removing waits for it only when the task is being updated right now, so that a task never runs again once it has been removed.
/// </summary>
internal sealed class Lane<TTask> where TTask : struct, ILaneTask
{
    private readonly Lock pass = new();              // held during a whole pass; taken before the list's own lock
    private readonly LinkedList<TTask> tasks = [];   // locked for moments only
    private LinkedListNode<TTask>? current;          // the task that the pass updates
    private bool currentAgain;                       // and that was added once more meanwhile

    public bool IsEmpty
    {
        get
        {
            lock (tasks)
                return tasks.Count == 0;
        }
    }

    /// <summary>
    /// Adds a task that is already here: nothing changes while it waits, but one that is being updated stays for another pass,
    /// since this may be its last slice.
    /// </summary>
    /// <returns>Its id, or -1 when the owner has none here.</returns>
    public int AddAgain(object owner, out bool isRunning)
    {
        lock (tasks)
        {
            var node = Find(t => ReferenceEquals(t.Owner, owner));
            isRunning = node != null && node == current;
            currentAgain |= isRunning;
            return node?.Value.Guid ?? -1;
        }
    }

    public bool Has(int guid)
    {
        lock (tasks)
            return Find(t => t.Guid == guid) != null;
    }

    public void Add(TTask task)
    {
        lock (tasks)
            tasks.AddLast(task);
    }

    public void Remove(Predicate<TTask> match)
    {
        LinkedListNode<TTask>? node;
        lock (tasks)
        {
            node = Find(match);
            if (node == null)
                return;
            if (node != current)
            {
                tasks.Remove(node);
                return;
            }
        }
        lock (pass)
        {
            lock (tasks)
            {
                if (node.List != null)
                    tasks.Remove(node);
            }
        }
    }

    /// <summary>Empties the lane once the pass under way is over.</summary>
    public void Clear()
    {
        lock (pass)
        {
            lock (tasks)
                tasks.Clear();
        }
    }

    /// <summary>
    /// Updates every task once. Those that are done leave the lane and <paramref name="complete"/> hears of them; a failing one is logged and leaves too.
    /// </summary>
    /// <returns>Whether the lane still holds tasks.</returns>
    public bool RunPass(float fFrame, IJobTakeData? takeData, Action<TTask> complete)
    {
        lock (pass)
        {
            int left;
            lock (tasks)
            {
                left = tasks.Count; // tasks that are added meanwhile can't keep the pass going for ever
                current = tasks.First;
            }
            while (current is { } node && left-- > 0)
            {
                var more = false;
                var failed = false;
                try
                {
                    more = node.Value.Update(fFrame, takeData);
                }
                catch (Exception e)
                {
                    failed = true;
                    EngineLog.Exception(e, $"updating the task {node.Value.Owner.GetType().FullName}, which is dropped");
                }
                bool removed;
                lock (tasks)
                {
                    removed = node.List == null; // by the task itself; the others then wait for the next pass
                    current = node.Next;
                    if (!more && !removed && !currentAgain)
                        tasks.Remove(node);
                    currentAgain = false;
                }
                if (!more && !removed && !failed)
                    complete(node.Value);
            }
            lock (tasks)
            {
                current = null;
                return tasks.Count > 0;
            }
        }
    }

    private LinkedListNode<TTask>? Find(Predicate<TTask> match)
    {
        for (var node = tasks.First; node != null; node = node.Next)
        {
            if (match(node.ValueRef))
                return node;
        }
        return null;
    }
}
