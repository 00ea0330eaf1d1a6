/*
 * Hands out used cutscenes, playables, agent trees, tracks and drivers, and makes a new one when
 * none fits. The Free methods end an object first and shelve it afterwards, so what is taken again
 * has been through its Destroy or OnDestroy. Drivers lie in stacks by a key made from the kind of
 * clip or event they serve. Two shared lists serve driver searches and track steps; each request
 * empties them, so a caller must be done with a list before the next request.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Framework.AT.Runtime;

namespace Brimhold.Game.Cutscene;

/// <summary>Keeps what cutscenes are made of for the next ones. Main thread only.</summary>
public static class CutscenePool
{
    public const int MAX_POOL = 32;

    private static readonly Shelf<CutsceneInstance> instances = new(MAX_POOL);
    private static readonly Shelf<CutscenePlayable> playables = new(MAX_POOL);
    private static readonly Shelf<AgentTree> trees = new(MAX_POOL);
    private static readonly Shelf<CutsceneTrack> tracks = new(4 * MAX_POOL);
    private static readonly Dictionary<long, Stack<ACutsceneDriver>> drivers = new(8);
    private static readonly List<CacheTrackDriver> foundDrivers = new(8);
    private static readonly List<int> heldClips = new(2);

    /// <summary>Empty, for a search. The next search takes it again.</summary>
    public static List<CacheTrackDriver> CacheTrackDrivers
    {
        get
        {
            foundDrivers.Clear();
            return foundDrivers;
        }
    }

    /// <summary>Empty, for the clips that a track holds while it steps.</summary>
    public static List<int> GetCacheIndexs()
    {
        heldClips.Clear();
        return heldClips;
    }

    /// <summary>
    /// Lets go of what the last search found; the static list would otherwise keep those drivers,
    /// tracks and clips in memory. The shelves stay as they are.
    /// </summary>
    public static void ClearCache()
    {
        foundDrivers.Clear();
        heldClips.Clear();
    }

    /// <summary>Names a kind of clip or event, and with it the drivers that can serve it. Large custom types share the keys of other kinds.</summary>
    public static long GetDaterKey(EDataType type, IDataer dataer) => GetDaterKey(type, dataer.GetIdType(), IDataerUtl.GetCustomTypeID(dataer));

    /// <inheritdoc cref="GetDaterKey(EDataType, IDataer)"/>
    public static long GetDaterKey(EDataType type, ushort typeId, uint customType) => (long)type << 32 | (long)typeId << 16 | customType;

    public static CutsceneInstance MallocCutscene(CutsceneManager manager)
    {
        var instance = instances.Take();
        instance.SetCutsceneManager(manager);
        return instance;
    }

    public static void FreeCutscene(CutsceneInstance instance)
    {
        instance.Destroy();
        instances.Put(instance);
    }

    public static CutscenePlayable MallocPlayable() => playables.Take();

    public static void FreePlayable(CutscenePlayable playable)
    {
        playable.Destroy();
        // A busy one is dropped: a loop over its tracks is still running further up the call
        // stack, and a new cutscene that took it would fill the same list under that loop.
        if (!playable.IsBusy)
            playables.Put(playable);
    }

    public static AgentTree MallocAgentTree() => trees.Take();

    public static void FreeAgentTree(AgentTree tree)
    {
        tree.Destroy();
        trees.Put(tree);
    }

    public static CutsceneTrack MallockTrack() => tracks.Take();

    public static void FreeTrack(CutsceneTrack track)
    {
        track.Destroy();
        tracks.Put(track);
    }

    /// <returns>null when neither the pool nor the clip or event itself has a driver.</returns>
    public static ACutsceneDriver? MallocDriver(CutsceneInstance instance, EDataType type, IDataer dataer)
    {
        var key = GetDaterKey(type, dataer);
        ACutsceneDriver? driver;
        // Kinds can share a key: type 0 with custom type 65536 and type 1 with custom type 0 give
        // the same lower bits. ServedType tells them apart. Only the top of the stack is looked
        // at; if it served another type, the stack is left alone and a new driver is made.
        if (drivers.TryGetValue(key, out var free) && free.TryPeek(out var last) && last.ServedType == dataer.GetIdType())
            driver = free.Pop();
        else
            driver = dataer.CreateDriver();
        driver?.Serve(instance, key, dataer.GetIdType());
        return driver;
    }

    public static void FreeDriver(ACutsceneDriver? driver)
    {
        if (driver is null)
            return;
        try
        {
            // Runs while the key and the cutscene are still set. If it throws, the driver is still
            // detached and shelved below.
            driver.OnDestroy();
        }
        catch (Exception e)
        {
            EngineLog.Exception(e, $"ending a {driver.GetType().Name} of a cutscene");
        }
        var key = driver.GetKey();
        driver.SetKey(0);
        driver.SetCutscene(null);
        // Key 0 marks one that has been given back already. Pushing it again would let two clips
        // get the same driver.
        if (key == 0)
            return;
        if (!drivers.TryGetValue(key, out var free))
            drivers.Add(key, free = new Stack<ACutsceneDriver>());
        if (free.Count < 2 * MAX_POOL)
            free.Push(driver);
    }

    private sealed class Shelf<T>(int most) where T : class, new()
    {
        private readonly Stack<T> free = new(most);

        public T Take() => free.TryPop(out var used) ? used : new T();

        public void Put(T used)
        {
            if (free.Count < most)
                free.Push(used);
        }
    }
}
