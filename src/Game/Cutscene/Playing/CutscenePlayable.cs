using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Framework.AT.Runtime;

namespace Brimhold.Game.Cutscene;

/// <summary>A driver with the track and the clip or event that it works for.</summary>
public readonly record struct CacheTrackDriver(ACutsceneDriver pDriver, CutsceneTrack pTrack, IDataer pDater);

/// <summary>Plays one part of a cutscene: its time runs, its tracks follow, and it stops when time or tracks have run out.</summary>
public sealed partial class CutscenePlayable
{
    private readonly List<CutsceneTrack> m_vTracks = [];
    private readonly Action<int, BinderUnityObject, bool> onBinder;
    private CutsceneInstance? m_pCutscene;
    private EPlayableStatus m_eStatus;
    private CutsceneData? m_CutsceneData;
    private float m_fPlayTime;
    private float m_fDuration;
    private int walks;

    public CutscenePlayable() => onBinder = OnBinderCutsceneObject;

    /// <summary>
    /// How slow the game's time may get for this cutscene: it goes on by at least this part of the real time. Ends with the cutscene.
    /// </summary>
    public float LeastTimeScale { get; set; }

    /// <summary>
    /// It is walking its tracks. A script that is called there can end the cutscene, whose parts must not play another one then
    /// before the walk is over.
    /// </summary>
    internal bool IsBusy => walks > 0;

    /// <summary>It is paused until the player has answered a talk or a guide, or somebody resumes it otherwise.</summary>
    internal bool IsTalking { get; private set; }

    public ushort GetId() => m_CutsceneData?.id ?? 0;

    public string? GetName() => m_CutsceneData?.name;

    public CutsceneInstance? GetCutscene() => m_pCutscene;

    public void SetCutscene(CutsceneInstance? instance) => m_pCutscene = instance;

    public float GetTime() => m_fPlayTime;

    public float GetDuration() => m_fDuration;

    public EPlayableStatus GetStatus() => m_eStatus;

    public void RefreshDuration() => m_fDuration = m_CutsceneData?.GetDuration() ?? 0;

    /// <returns>false when there is nothing to play.</returns>
    public bool Create(CutsceneData? data)
    {
        if (m_eStatus > EPlayableStatus.Destroy)
        {
            EngineLog.Warn("CutscenePlayable is already created, cannot create again.");
            return true;
        }
        Clear();
        if (data is null)
            return false;
        m_CutsceneData = data;
        m_eStatus = EPlayableStatus.Create;
        foreach (var group in data.groups)
        {
            if (group.HasFlag(EGroupFlag.UnActive))
                continue;
            foreach (var track in group.tracks)
            {
                if (track.IsValidTrack())
                    AddTrack(group, track);
            }
        }
        RefreshDuration();
        ObjectBinderUtils.OnBinderCutsceneObject += onBinder;
        return m_vTracks.Count > 0;
    }

    public void Destroy()
    {
        if (m_eStatus == EPlayableStatus.Destroy)
            return;
        m_eStatus = EPlayableStatus.Destroy;
        Clear();
        OnDirtyStatus();
        m_pCutscene = null;
    }

    public void Clear()
    {
        (m_fPlayTime, m_fDuration, LeastTimeScale, IsTalking) = (0, 0, 0, false);
        ObjectBinderUtils.OnBinderCutsceneObject -= onBinder;
        ClearTracks();
        ClearBindings();
        m_CutsceneData = null;
    }

    public void ClearTracks()
    {
        foreach (var track in m_vTracks)
        {
            if (IsBusy)
                track.Destroy();
            else
                CutscenePool.FreeTrack(track);
        }
        m_vTracks.Clear();
    }

    public void Play()
    {
        if (m_eStatus < EPlayableStatus.Create)
            EngineLog.Error("CutscenePlayable is not created, cannot play.");
        else if (m_eStatus == EPlayableStatus.Start)
            EngineLog.Warn("CutscenePlayable is already playing, cannot play again.");
        else
            ChangeTo(EPlayableStatus.Start, PlayableTask.Play);
    }

    public void Pause()
    {
        if (m_eStatus < EPlayableStatus.Create)
            EngineLog.Error("CutscenePlayable is not created, cannot pause.");
        else if (m_eStatus != EPlayableStatus.Pause)
            ChangeTo(EPlayableStatus.Pause, PlayableTask.Pause);
    }

    /// <inheritdoc cref="IsTalking"/>
    internal void PauseForTalk()
    {
        Pause();
        IsTalking = m_eStatus == EPlayableStatus.Pause;
    }

    public void Resume()
    {
        if (m_eStatus == EPlayableStatus.Pause)
            ChangeTo(EPlayableStatus.Start, PlayableTask.Resume);
    }

    /// <param name="bTimeOver">Whether what hasn't happened yet still happens.</param>
    public void Stop(bool bTimeOver)
    {
        if (bTimeOver && !IsOver())
            LetAllHappen();
        // What happened there may have ended it already.
        if (IsOver())
            return;
        m_fPlayTime = 0;
        ChangeTo(EPlayableStatus.Stop, PlayableTask.Stop);
    }

    /// <summary>Goes to another second. What has happened doesn't happen again; at the end the cutscene stops.</summary>
    public void SetTime(float seconds)
    {
        if (m_eStatus < EPlayableStatus.Create)
        {
            EngineLog.Error("CutscenePlayable is not created, cannot set time.");
            return;
        }
        if (float.IsNaN(seconds))
            return;
        m_fPlayTime = Math.Min(Math.Max(seconds, 0), m_fDuration);
        if (m_fPlayTime >= m_fDuration)
            Stop(true);
    }

    /// <param name="fDelta">Only says whether time goes on at all: how far it goes, the engine's frame says.</param>
    public void Update(float fDelta)
    {
        if (m_pCutscene is null || m_CutsceneData is null)
            return;
        if (m_eStatus == EPlayableStatus.Pause)
            UpdateFrame(0);
        if (m_eStatus != EPlayableStatus.Start)
            return;
        var delta = Math.Max(fDelta > 0 ? Time.DeltaTime : 0, LeastTimeScale * Time.UnscaledDeltaTime);
        if (delta > 0)
            UpdateFrame(delta);
    }

    public void UpdateFrame(float fDelta)
    {
        m_fPlayTime += fDelta;
        if (m_fPlayTime > m_fDuration)
        {
            m_fPlayTime = m_fDuration;
            Stop(true);
            return;
        }
        var frame = new FrameData { curTime = m_fPlayTime, totalDuration = m_fDuration, deltaTime = fDelta, eStatus = m_eStatus };
        if (Step(ref frame))
            Stop(true);
    }

    /// <summary>Everybody who works for this cutscene. The list is shared: it holds until the next search or the frame's end.</summary>
    /// <param name="driverType">Exactly this class; null for all.</param>
    public List<CacheTrackDriver> GetDrivers(Type? driverType)
    {
        var found = CutscenePool.CacheTrackDrivers;
        foreach (var track in m_vTracks)
            track.GetDrivers(driverType, found);
        return found;
    }

    public ACutsceneDriver? CreateDriver(EDataType type, IDataer dataer) => m_pCutscene?.CreateDriver(type, dataer);

    public void FreeDriver(ACutsceneDriver? driver) => m_pCutscene?.FreeDriver(driver);

    /// <inheritdoc cref="CutsceneInstance.SetObject"/>
    public void SetObject(ObjId objId, ICutsceneObject? obj, bool bAutoDestroy) => m_pCutscene?.SetObject(objId, obj, bAutoDestroy);

    public void RemoveObject(ICutsceneObject? obj) => m_pCutscene?.RemoveObject(obj);

    public ICutsceneObject? GetObject(ObjId objId) => m_pCutscene?.GetObject(objId);

    private bool Step(ref FrameData frame)
    {
        var finished = true;
        var held = CutscenePool.GetCacheIndexs();
        walks++;
        try
        {
            for (var i = 0; i < m_vTracks.Count; i++)
                finished &= m_vTracks[i].Update(ref frame, held);
        }
        finally
        {
            walks--;
        }
        return finished;
    }

    private void LetAllHappen()
    {
        walks++;
        try
        {
            for (var i = 0; i < m_vTracks.Count; i++)
                m_vTracks[i].StopTrigger();
        }
        finally
        {
            walks--;
        }
    }

    private bool IsOver() => m_eStatus < EPlayableStatus.Create || m_eStatus == EPlayableStatus.Stop;

    private void ChangeTo(EPlayableStatus status, PlayableTask task)
    {
        m_eStatus = status;
        IsTalking = false;
        OnDirtyStatus();
        m_pCutscene?.OnPlayable(task);
    }

    private void OnDirtyStatus() => m_pCutscene?.OnCutsceneStatus(m_eStatus);

    private void AddTrack(CutsceneData.Group group, CutsceneData.Track data)
    {
        var track = CutscenePool.MallockTrack();
        try
        {
            if (track.Create(this, group, data))
            {
                m_vTracks.Add(track);
                return;
            }
        }
        catch (Exception e)
        {
            EngineLog.Exception(e, $"beginning the cutscene \"{GetName()}\"");
        }
        CutscenePool.FreeTrack(track);
        EngineLog.Error($"Create Track Failed! trackId:{data.trackName}");
    }
}
