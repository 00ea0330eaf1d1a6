using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Framework.AT.Runtime;

namespace Brimhold.Game.Cutscene;

/// <summary>
/// Has all running cutscenes, each by a number of its own. A number is given before the cutscene's asset is there, and unknown again
/// once the cutscene has ended or couldn't be loaded.
/// </summary>
public sealed class CutsceneManager
{
    /// <summary>Makes the game's clips and events.</summary>
    public static CreateDataerDelegate? OnCreateDataer;

    /// <summary>Makes drivers for clips and events that have none of their own, by their key.</summary>
    public static CreateDriverDelegate? OnCreateDriver;

    public delegate IDataer? CreateDataerDelegate(EDataType type, ushort typeId);

    public delegate ACutsceneDriver? CreateDriverDelegate(long key);

    private readonly List<ICutsceneCallback> m_vCallbacks = [];
    private readonly Dictionary<int, CutsceneInstance> m_vCutscenes = new(4);

    public static IBaseClip? CreateClip(ushort typeId) => null;

    public static IBaseEvent? CreateEvent(ushort typeId) => null;

    public void RegisterCallback(ICutsceneCallback? callback)
    {
    }

    /// <param name="subName">The part to play; the first one when empty.</param>
    /// <returns>The cutscene's number, or -1. It waits for <see cref="PlayCutscene"/>.</returns>
    public int CreateCutscene(string cutsceneName, string? subName, bool bAsync, bool bEnable) => -1;

    /// <param name="subId">The part to play; the first one beyond 0 to 65534.</param>
    /// <inheritdoc cref="CreateCutscene(string, string, bool, bool)"/>
    public int CreateCutscene(string cutsceneName, int subId, bool bAsync, bool bEnable) => -1;

    public void EnableCutscene(int guid, bool bEnable)
    {
    }

    public bool PlayCutscene(int guid) => false;

    public bool StopCutscene(int guid) => false;

    public bool PauseCutscene(int guid) => false;

    public bool ResumeCutscene(int guid) => false;

    /// <summary>All that play the asset.</summary>
    public bool StopCutscene(string name) => false;

    /// <inheritdoc cref="StopCutscene(string)"/>
    public bool PauseCutscene(string name) => false;

    /// <inheritdoc cref="StopCutscene(string)"/>
    public bool ResumeCutscene(string name) => false;

    public void StopAllCutscenes()
    {
    }

    /// <param name="name">Empty for any.</param>
    public bool IsCutscenePlaying(string? name) => false;

    public List<string>? GetPlayingCutsceneNameList() => null;

    public CutsceneInstance? GetCutscene(int guid) => null;

    public CutsceneInstance? GetCutscene(string? name) => null;

    public bool LoadAsset(string? file, Action<EngineObject?> onLoaded, bool bAsync) => false;

    public void UnloadAsset(EngineObject? asset)
    {
    }

    public bool SpawnInstance(string? file, Action<GameObject?> onSpawned, bool bAsync) => false;

    public void DespawnInstance(GameObject? sceneObject, string? name)
    {
    }

    /// <param name="pIngore">Stands still in this frame.</param>
    public void Update(float deltaTime, CutsceneInstance? pIngore = null)
    {
    }

    public void Shutdown()
    {
    }

    public ACutsceneDriver? CreateDriver(CutsceneInstance instance, EDataType type, IDataer dataer) => null;

    public void FreeDriver(ACutsceneDriver? driver)
    {
    }

    internal void OnCutsceneStatus(CutsceneInstance instance, EPlayableStatus status)
    {
    }

    internal bool OnAgentTreeExecute(AgentTree tree, BaseNode node) => false;
}
