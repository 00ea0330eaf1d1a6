using System;
using Brimhold.Engine;

namespace Brimhold.Game.Cutscene;

/// <summary>
/// Does the work of one clip or event. It is used again for another one of its kind, also in another cutscene: whatever it keeps ends
/// in <see cref="OnDestroy"/>. A hook that answers false leaves its matter to the game.
/// </summary>
public abstract class ACutsceneDriver
{
    private long m_nKey;
    private CutsceneInstance? m_pCutscene;

    /// <summary>It goes back to the pool.</summary>
    public virtual void OnDestroy()
    {
    }

    public virtual bool OnCreateClip(CutsceneTrack track, IBaseClip clip) => false;

    public virtual bool OnDestroyClip(CutsceneTrack track, IBaseClip clip) => false;

    /// <summary>In every frame, wherever the clip stands.</summary>
    public virtual bool OnUpdateClip(CutsceneTrack track, in FrameData frame) => false;

    /// <summary>In every frame within the clip, but for the one that enters it.</summary>
    public virtual bool OnFrameClip(CutsceneTrack track, in FrameData frame) => false;

    public virtual bool OnClipEnter(CutsceneTrack track, in FrameData frame) => false;

    public virtual bool OnClipLeave(CutsceneTrack track, in FrameData frame) => false;

    public virtual bool OnEventTrigger(CutsceneTrack track, IBaseEvent happens) => false;

    /// <summary>The kind that it was made for: keys alone can be shared.</summary>
    internal ushort ServedType { get; private set; }

    internal void Serve(CutsceneInstance instance, long key, ushort typeId) => (m_pCutscene, m_nKey, ServedType) = (instance, key, typeId);

    public void SetCutscene(CutsceneInstance? instance) => m_pCutscene = instance;

    /// <param name="key">See <see cref="CutscenePool.GetDaterKey(EDataType, IDataer)"/>.</param>
    public void SetKey(long key) => m_nKey = key;

    public long GetKey() => m_nKey;

    /// <returns>0 without a cutscene.</returns>
    public int GetCutsceneID() => m_pCutscene?.GetGUID() ?? 0;

    public CutsceneInstance? GetCutscene() => m_pCutscene;

    public void Pause() => m_pCutscene?.Pause();

    public void Resume() => m_pCutscene?.Resume();

    public void SetTime(float seconds) => m_pCutscene?.SetTime(seconds);

    /// <summary>It lies in the pool. It may have been there since something was asked for, and work for another clip by now.</summary>
    public bool IsDestroyed() => m_pCutscene is null || m_nKey == 0;

    /// <param name="onLoaded">Gets null when there is no such asset. May run within this call.</param>
    public bool LoadAsset(string file, Action<EngineObject?> onLoaded, bool bAsync = true) => m_pCutscene?.LoadAsset(file, onLoaded, bAsync) ?? false;

    public bool UnloadAsset(EngineObject? asset) => m_pCutscene?.UnloadAsset(asset) ?? false;

    /// <inheritdoc cref="LoadAsset"/>
    public bool SpawnInstance(string file, Action<GameObject?> onSpawned, bool bAsync = true) =>
        m_pCutscene?.SpawnInstance(file, onSpawned, bAsync) ?? false;

    public void DespawnInstance(GameObject? sceneObject, string? name = null) => m_pCutscene?.DespawnInstance(sceneObject, name);

    public void RemoveObject(ICutsceneObject? obj) => m_pCutscene?.RemoveObject(obj);
}
