using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Framework.AT.Runtime;

namespace Brimhold.Game.Cutscene;

/// <summary>A driver with the track and the clip or event that it works for.</summary>
public readonly record struct CacheTrackDriver(ACutsceneDriver pDriver, CutsceneTrack pTrack, IDataer pDater);

/// <summary>Plays one part of a cutscene: its time runs, its tracks follow, and it ends when time or tracks have run out.</summary>
public sealed partial class CutscenePlayable
{
    private readonly List<CutsceneTrack> m_vTracks = [];
    private CutsceneInstance? m_pCutscene;
    private EPlayableStatus m_eStatus;
    private CutsceneData? m_CutsceneData;
    private float m_fPlayTime;
    private float m_fDuration;

    /// <summary>
    /// How slow the game's time may get for this cutscene: it goes on by at least this part of the real time. Ends with the cutscene.
    /// </summary>
    public float LeastTimeScale { get; set; }

    public ushort GetId() => m_CutsceneData?.id ?? 0;

    public string? GetName() => m_CutsceneData?.name;

    public CutsceneInstance? GetCutscene() => m_pCutscene;

    public void SetCutscene(CutsceneInstance? instance) => m_pCutscene = instance;

    public float GetTime() => m_fPlayTime;

    public float GetDuration() => m_fDuration;

    public EPlayableStatus GetStatus() => m_eStatus;

    public void RefreshDuration() => m_fDuration = m_CutsceneData?.GetDuration() ?? 0;

    public bool Create(CutsceneData? data) => false;

    public void Destroy()
    {
    }

    public void Clear()
    {
    }

    public void ClearTracks()
    {
    }

    public void Play()
    {
    }

    public void Pause()
    {
    }

    public void Resume()
    {
    }

    /// <param name="bTimeOver">Whether what hasn't happened yet still happens.</param>
    public void Stop(bool bTimeOver)
    {
    }

    /// <summary>Goes to another second. What has happened doesn't happen again; at the end the cutscene stops.</summary>
    public void SetTime(float seconds)
    {
    }

    public void Update(float fDelta)
    {
    }

    public void UpdateFrame(float fDelta)
    {
    }

    /// <summary>Everybody who works for this cutscene. The list is shared: it holds until the next search or the frame's end.</summary>
    /// <param name="driverType">Exactly this class; null for all.</param>
    public List<CacheTrackDriver> GetDrivers(Type? driverType) => [];

    public ACutsceneDriver? CreateDriver(EDataType type, IDataer dataer) => m_pCutscene?.CreateDriver(type, dataer);

    public void FreeDriver(ACutsceneDriver? driver) => m_pCutscene?.FreeDriver(driver);

    /// <inheritdoc cref="CutsceneInstance.SetObject"/>
    public void SetObject(ObjId objId, ICutsceneObject? obj, bool bAutoDestroy) => m_pCutscene?.SetObject(objId, obj, bAutoDestroy);

    public void RemoveObject(ICutsceneObject? obj) => m_pCutscene?.RemoveObject(obj);

    public ICutsceneObject? GetObject(ObjId objId) => m_pCutscene?.GetObject(objId);
}
