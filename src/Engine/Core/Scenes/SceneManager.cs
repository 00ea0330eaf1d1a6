using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>A scene that loads or unloads in the background.</summary>
public sealed class SceneOperation : Operation
{
    internal SceneOperation(string sceneName) => SceneName = sceneName;

    public string SceneName { get; }

    /// <summary>false lets the load stop at nine tenths, until the objects may come to life.</summary>
    public bool MayActivate { get; set; } = true;

    internal SceneBuild? Build { get; set; }

    internal bool Single { get; init; }

    /// <summary>What has come of a load.</summary>
    internal Scene? Loaded { get; set; }

    internal Scene? Unloading { get; init; }

    /// <summary>The load whose scene is to go again.</summary>
    internal SceneOperation? UnloadingAfter { get; init; }

    internal void Report(float progress) => Progress = progress;
}

/// <summary>Loads and unloads scenes, and keeps objects that outlive them.</summary>
public static class SceneManager
{
    private const double BuildMilliseconds = 4, UnseenBuildMilliseconds = 1000;
    private static readonly List<Scene> scenes = [];
    private static readonly List<SceneOperation> running = [];
    private static Scene kept = new("Kept");

    /// <summary>Where new objects go.</summary>
    public static Scene Active { get; private set; } = AddScene("Untitled");

    public static event Action<Scene>? Loaded;

    public static event Action<Scene>? Unloaded;

    internal static IEnumerable<Scene> All
    {
        get
        {
            for (var i = 0; i < scenes.Count; i++)
                yield return scenes[i];
            yield return kept;
        }
    }

    public static Scene? Find(string name) => scenes.Find(s => s.Name == name);

    /// <summary>Adds a scene now: its objects live when the call returns.</summary>
    /// <returns>null, with one logged line, when no open bundle has it.</returns>
    public static Scene? Load(string name)
    {
        if (SceneSource.Build(name) is { } roots)
            return Enter(name, roots);
        EngineLog.Error($"The scene \"{name}\" is in none of the open bundles");
        return null;
    }

    /// <summary>
    /// Loads in the background, one scene after the other in the order in which they were asked for. A single scene takes the
    /// place of all others between two frames.
    /// </summary>
    public static SceneOperation? LoadAsync(string name, bool single = true)
    {
        if (SceneSource.Begin(name) is not { } build)
        {
            EngineLog.Error($"The scene \"{name}\" is in none of the open bundles");
            return null;
        }
        var operation = new SceneOperation(name) { Build = build, Single = single };
        running.Add(operation);
        return operation;
    }

    /// <summary>Forgets the scenes that still load: they never come, and nobody hears of them.</summary>
    public static void DropLoads()
    {
        foreach (var operation in running)
            operation.Build?.Abandon();
        running.RemoveAll(static o => o.Build is not null || o.UnloadingAfter is not null);
    }

    /// <summary>A scene that still loads goes as soon as it has come.</summary>
    /// <returns>null when no such scene is loaded or on its way.</returns>
    public static SceneOperation? UnloadAsync(string name)
    {
        var scene = Find(name);
        var load = scene is null ? running.FindLast(o => o.Build is not null && o.SceneName == name) : null;
        if (scene is null && load is null)
            return null;
        var operation = new SceneOperation(name) { Unloading = scene, UnloadingAfter = load };
        running.Add(operation);
        return operation;
    }

    /// <summary>Takes the object out of its scene, so that it survives the loading of others.</summary>
    public static void KeepAcrossScenes(GameObject target) => Move(target, kept);

    public static void MoveToActive(GameObject target) => Move(target, Active);

    public static bool IsKept(GameObject target) => ReferenceEquals(target.Scene, kept);

    /// <summary>Between two frames: the only time at which a scene takes the place of others.</summary>
    internal static void RunPending()
    {
        // One scene at a time, and a frame for each: who asked for it finds it there when he is told.
        var mayLoad = true;
        for (var i = 0; i < running.Count; i++)
        {
            var operation = running[i];
            if (operation.Build is not null && !mayLoad)
                continue;
            mayLoad &= operation.Build is null;
            if (!Advance(operation))
                continue;
            // The scene's own objects may have dropped all loads.
            if (running.Remove(operation))
                i--;
            operation.Finish();
        }
    }

    internal static void Reset()
    {
        running.Clear();
        while (scenes.Count > 0)
            Remove(scenes[0]);
        kept.Clear();
        kept = new Scene("Kept") { IsLoaded = true };
        Loaded = null;
        Unloaded = null;
        Active = AddScene("Untitled");
    }

    private static bool Advance(SceneOperation operation)
    {
        if (operation.Build is not { } build)
        {
            if (operation.UnloadingAfter is { IsDone: false })
                return false;
            // A single load may have been faster.
            if ((operation.Unloading ?? operation.UnloadingAfter?.Loaded) is { IsLoaded: true } old)
                Remove(old);
            if (scenes.Count == 0)
                Active = AddScene("Untitled");
            return true;
        }
        // While no camera shows anything, nobody minds a long frame.
        if (!build.Step(Camera.Active.Count > 0 ? BuildMilliseconds : UnseenBuildMilliseconds))
        {
            operation.Report(0.9f * build.Progress);
            return false;
        }
        operation.Report(0.9f);
        if (!operation.MayActivate)
            return false;
        if (operation.Single)
        {
            // The old objects must be gone before the new ones are created: the new singletons take the old ones' places.
            LifeCycle.RunPendingDestroys();
            while (scenes.Count > 0)
                Remove(scenes[0]);
        }
        operation.Loaded = Enter(operation.SceneName, build.Roots);
        return true;
    }

    private static Scene Enter(string name, List<GameObject> roots)
    {
        var first = scenes.Count == 0;
        var scene = AddScene(name);
        if (first)
            Active = scene;
        foreach (var root in roots)
            scene.AddRoot(root);
        LifeCycle.BringAll(roots);
        Raise(Loaded, scene);
        return scene;
    }

    private static Scene AddScene(string name)
    {
        var scene = new Scene(name) { IsLoaded = true };
        scenes.Add(scene);
        return scene;
    }

    private static void Remove(Scene scene)
    {
        scene.Clear();
        scenes.Remove(scene);
        if (ReferenceEquals(Active, scene) && scenes.Count > 0)
            Active = scenes[^1];
        Raise(Unloaded, scene);
    }

    private static void Move(GameObject target, Scene scene)
    {
        if (target.transform.parent is not null)
            target.transform.SetParent(null);
        // That may have woken it, and its hooks may have ended it or hung it below another one.
        if (target.destroyed || target.transform.parent is not null || ReferenceEquals(target.rootScene, scene))
            return;
        target.transform.Detach();
        scene.AddRoot(target);
    }

    private static void Raise(Action<Scene>? listeners, Scene scene)
    {
        if (listeners is null)
            return;
        foreach (var listener in listeners.GetInvocationList())
        {
            try
            {
                ((Action<Scene>)listener)(scene);
            }
            catch (Exception e)
            {
                EngineLog.Exception(e, $"a listener for the scene \"{scene.Name}\"");
            }
        }
    }
}
