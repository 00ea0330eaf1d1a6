/*
 * Runs delegates from three lists: in the engine's Update, in its LateUpdate, and in a routine
 * that measures real time and also works off the delayed destructions. The static Add methods get
 * the manager from CreateInstance, while the Del methods reach only one that lives. Entries leave
 * a list during its own Run, so a Del or a lost owner takes effect there. The routine stops once
 * it has neither calls nor destructions left, and then ends the manager too if the other two lists
 * are empty.
 */
using System;
using System.Collections;
using System.Collections.Generic;
using Brimhold.Engine;
using Quarn.Base;
using Quarn.Runtime;
using Quarn.Runtime.Collections;

namespace Brimhold.Toolkit.Hud;

/// <summary>
/// Calls back once in each frame, lower orders first, and destroys things after a while. Who names an owner is forgotten with it.
/// The object behind it comes when it is needed and goes when nothing is left to do.
/// </summary>
public class FrameUpdateManager : Behaviour
{
    public delegate void OnUpdate(float delta);

    private static FrameUpdateManager? mInst;

    private readonly UpdateList mOnUpdate = new(), mOnLate = new(), mOnCoro = new();
    private readonly BetterList<DestroyEntry> mDest = new();
    private double mTime = Time.RealTime;
    private bool mStartCoro;

    /// <summary>It goes with this frame; what comes now needs another one.</summary>
    private bool isEnding;

    /// <summary>Scripts may have left calls behind.</summary>
    static FrameUpdateManager() => GameSession.Ended += static () =>
    {
        if (!mInst)
            return;
        // The queue goes with the manager, so what still waits in it is destroyed here without
        // regard to its time.
        for (var i = 0; i < mInst.mDest.size; i++)
            Destroy(mInst.mDest.buffer![i].obj);
        DestroyNow(mInst.GameObject);
    };

    private readonly record struct DestroyEntry(EngineObject obj, double time);

    private bool HasRoutineWork => mOnCoro.Count > 0 || mDest.size > 0;

    public static void AddUpdate(Component? mb, int updateOrder, OnUpdate func) => CreateInstance().mOnUpdate.Add(mb, updateOrder, func);

    public static void AddLateUpdate(Component? mb, int updateOrder, OnUpdate func) => CreateInstance().mOnLate.Add(mb, updateOrder, func);

    /// <summary>Called in real time, whatever the game's time does.</summary>
    public static void AddRoutine(Component? mb, int updateOrder, OnUpdate func)
    {
        CreateInstance().mOnCoro.Add(mb, updateOrder, func);
        // Comes after the add, as AutoStartCoro starts nothing while there is no work.
        mInst!.AutoStartCoro();
    }

    public static void DelUpdate(OnUpdate func) => Living?.mOnUpdate.Del(func);

    public static void DelLateUpdate(OnUpdate func) => Living?.mOnLate.Del(func);

    public static void DelRoutine(OnUpdate func) => Living?.mOnCoro.Del(func);

    /// <summary>Destroys the object after this many seconds of real time.</summary>
    public static void AddDestroy(EngineObject? obj, float delay)
    {
        if (obj == null)
            return;
        if (delay <= 0)
        {
            EngineObject.Destroy(obj);
            return;
        }
        // Kept as a point in time: asked at 10 s with a delay of 2.5, the object goes at the first
        // routine step later than 12.5 s.
        CreateInstance().mDest.Add(new DestroyEntry(obj, Time.RealTime + delay));
        mInst!.AutoStartCoro();
    }

    public static void Tool_Destroy(EngineObject? obj)
    {
        // A GameObject leaves its parent first, so the parent doesn't count it among its children
        // while the destruction is pending.
        if (obj is GameObject thing && thing)
            thing.Transform.SetParent(null, true);
        EngineObject.Destroy(obj);
    }

    public static FrameUpdateManager CreateInstance()
    {
        if (mInst)
            return mInst;
        // A manager found in the scene is taken over, but not one that is ending, since new calls
        // would go down with it.
        if (GameObject.FindFirst<FrameUpdateManager>() is { isEnding: false } present)
            return mInst = present;
        var holder = new GameObject(nameof(FrameUpdateManager)) { Flags = ObjectFlags.Hidden | ObjectFlags.NeverSaved };
        holder.DontDestroyOnLoad();
        return mInst = holder.AddComponent<FrameUpdateManager>();
    }

    protected override void Start() => AutoStartCoro();

    protected override void Update()
    {
        // Only the manager that mInst names may stay; another one removes itself here, also while
        // mInst is null.
        if (mInst != this)
            Destroy(GameObject);
        else
            mOnUpdate.Run(Time.DeltaTime);
    }

    protected override void LateUpdate() => mOnLate.Run(Time.DeltaTime);

    protected override void OnApplicationQuit() => DestroyNow(GameObject);

    /// <summary>
    /// A destroyed manager tests as false though its reference isn't null, so ?. alone would still
    /// reach it.
    /// </summary>
    private static FrameUpdateManager? Living => mInst ? mInst : null;

    private void AutoStartCoro()
    {
        // One routine at a time: what a callback of the routine adds finds mStartCoro set and is
        // served by the running one.
        if (!mStartCoro && HasRoutineWork)
            StartRoutine(RoutineFunction());
    }

    private IEnumerator RoutineFunction()
    {
        mStartCoro = true;
        while (RoutineUpdate())
            yield return null;
        mStartCoro = false;
    }

    /// <returns>false when there is nothing left to do here</returns>
    private bool RoutineUpdate()
    {
        var now = Time.RealTime;
        var delta = now - mTime;
        // mTime stays unchanged here, so short steps add up: nothing runs at 0.0004 s or 0.0008 s,
        // and at 0.0012 s the calls get the whole 0.0012.
        if (delta < 0.001)
            return true;
        mTime = now;
        mOnCoro.Run((float)delta);
        // Backwards, so that a removal doesn't make the loop pass over an entry.
        for (var i = mDest.size - 1; i >= 0; i--)
        {
            if (mDest.buffer![i].time >= now)
                continue;
            Tool_Destroy(mDest.buffer[i].obj);
            mDest.RemoveAt(i);
        }
        if (HasRoutineWork)
            return true;
        if (mOnUpdate.Count == 0 && mOnLate.Count == 0)
        {
            Destroy(GameObject);
            // The object still exists for now and could be found by CreateInstance; the flag and
            // the emptied mInst make that build a new one.
            isEnding = true;
            mInst = null;
        }
        return false;
    }

    private sealed class UpdateEntry : IClear
    {
        public int index;
        public OnUpdate? func;
        public Component? mb;

        /// <summary>It ends with its owner; without one it has ended.</summary>
        public bool isOwned;

        /// <summary>
        /// A null owner leaves isOwned false, which tells a call that stays until Del from one
        /// whose owner has gone.
        /// </summary>
        public void Set(Component? owner, int order, OnUpdate call) => (index, func, mb, isOwned) = (order, call, owner, owner != null);

        public void Clear() => (index, func, mb, isOwned) = (0, null, null, false);
    }

    /// <summary>Runs from its end. What is added during a run is called from the next one on.</summary>
    private sealed class UpdateList
    {
        private readonly List<UpdateEntry> entries = [];
        private bool isRunning, needsSort;

        public int Count => entries.Count;

        public void Add(Component? owner, int order, OnUpdate func)
        {
            ArgumentNullException.ThrowIfNull(func); // nobody after it would be called any more
            if (Find(func) is { } known)
            {
                // A function stands once in a list. Adding it again also revives an entry that Del
                // has marked and Run hasn't removed yet.
                known.Set(owner, order, func);
                return;
            }
            var entry = ClassPoolMgr.AutoCreate<UpdateEntry>();
            entry.Set(owner, order, func);
            entries.Add(entry);
            needsSort |= order != 0;
            // Sorting during Run would move entries under its index, so some could be called twice
            // or left out; Run sorts when it is through.
            if (!isRunning)
                Sort();
        }

        /// <summary>It goes at its next turn.</summary>
        public void Del(OnUpdate func)
        {
            // Makes the entry look like one whose owner has gone. Removing it here could shift
            // entries under a Run in progress; Count includes it until then.
            if (Find(func) is { } known)
                (known.isOwned, known.mb) = (true, null);
        }

        public void Run(float delta)
        {
            isRunning = true;
            // New entries land behind i, and removing at i shifts only those already passed.
            for (var i = entries.Count - 1; i >= 0; i--)
            {
                var entry = entries[i];
                if (entry.isOwned && entry.mb == null)
                {
                    entries.RemoveAt(i);
                    ClassPoolMgr.Recycle(entry);
                    continue;
                }
                // An exception that got out would skip the remaining calls and leave isRunning
                // set; in the routine it would also leave mStartCoro set, so none would start
                // again.
                try
                {
                    entry.func!(delta);
                }
                catch (Exception e)
                {
                    EngineLog.Exception(e, $"calling {entry.func!.Method.DeclaringType?.Name}.{entry.func.Method.Name} in each frame");
                }
            }
            isRunning = false;
            Sort();
        }

        private UpdateEntry? Find(OnUpdate func)
        {
            // Delegates are equal when target and method are, so a newly made delegate of the same
            // method finds its entry.
            for (var i = entries.Count - 1; i >= 0; i--)
            {
                if (entries[i].func == func)
                    return entries[i];
            }
            return null;
        }

        private void Sort()
        {
            // Descending, because Run starts at the end: 5, 0, -1 is called as -1, 0, 5. Equal
            // orders may change places, as List.Sort isn't stable.
            if (needsSort)
                entries.Sort(static (a, b) => b.index.CompareTo(a.index));
            needsSort = false;
        }
    }
}
