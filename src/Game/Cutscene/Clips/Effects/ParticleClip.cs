using System.Collections.Generic;
using Brimhold.Engine;
using Framework.AT.Runtime;

namespace Brimhold.Game.Cutscene;

/// <summary>Shows an effect, on a slot of the track's actor or somewhere in the scene.</summary>
public class ParticleClip : ABaseClip
{
    public const ushort TypeId = 6;

    [NamesAsset] public string prefabName = "";
    /// <summary>The path of the slot below the actor. The actor himself takes the place of one that he doesn't have.</summary>
    public string bindNode = "";
    /// <summary>As seen from the slot, like the rotation, which is in degrees.</summary>
    public Vector3 position;
    public Vector3 rotate;
    public Vector3 scale = Vector3.One;
    public bool asyncLoad = true;
    /// <summary>The effect becomes an actor of the group, too.</summary>
    public bool bindTrack;
    /// <summary>By which the cutscene then knows it.</summary>
    public int objId;
    /// <summary>Its time is that of the cutscene: it pauses, and can be wound back.</summary>
    public bool syncAxis = true;
    public float playSpeed = 1;

    public override ushort GetIdType() => TypeId;

    public override ACutsceneDriver CreateDriver() => new ParticleDriver();
}

public class ParticleDriver : AInstanceDriver
{
    /// <summary>With the speed that each has when no clip changes it.</summary>
    private readonly List<(ParticleSystem System, float Speed)> m_Particles = [];
    private Transform? m_BindTrans;
    private string m_lastBindNode = "";
    private bool warned;

    public override bool OnClipEnter(CutsceneTrack track, in FrameData frame)
    {
        if (frame.clip.Cast<ParticleClip>() is not { prefabName: { Length: > 0 } prefab } clip)
            return false;
        GiveBack();
        warned = false;
        CheckBindTransform(track, clip);
        m_Instance.Ask(this, prefab, clip.asyncLoad, () => OnInstance(clip));
        if (clip.bindTrack)
            track.BindTrackData(new ObjId(clip.objId, 0), this, false);
        return true;
    }

    public override bool OnFrameClip(CutsceneTrack track, in FrameData frame)
    {
        var clip = frame.clip.Cast<ParticleClip>()!;
        CheckBindTransform(track, clip);
        if (frame.eStatus != EPlayableStatus.Start)
            return true;
        Place(clip);
        foreach (var (system, _) in m_Particles)
        {
            if (system)
                system.Simulate(frame.subTime, false);
        }
        return true;
    }

    /// <summary>Nobody leads an effect that stays after its clip: it goes on by itself.</summary>
    public override bool OnUpdateClip(CutsceneTrack track, in FrameData frame)
    {
        var clip = frame.clip!;
        if (m_Particles.Count == 0 || clip.GetEndEdgeType() != EClipEdgeType.KeepState || frame.curTime <= clip.GetTime() + clip.GetDuration())
            return false;
        foreach (var (system, _) in m_Particles)
        {
            if (system)
                system.Play(false);
        }
        return false;
    }

    public override void OnDestroy()
    {
        base.OnDestroy();
        (m_BindTrans, m_lastBindNode) = (null, "");
    }

    private protected override void GiveBack()
    {
        // The next one to show the effect wants it as it was made.
        foreach (var (system, speed) in m_Particles)
        {
            if (system)
                system.SimulationSpeed = speed;
        }
        m_Particles.Clear();
        base.GiveBack();
    }

    private void OnInstance(ParticleClip clip)
    {
        Place(clip);
        if (!clip.syncAxis)
            return;
        foreach (var system in m_Instance.Object!.GetComponentsInChildren<ParticleSystem>(true))
        {
            m_Particles.Add((system, system.SimulationSpeed));
            if (clip.playSpeed != 1)
                system.SimulationSpeed = clip.playSpeed;
        }
    }

    private void Place(ParticleClip clip) => m_Instance.Place(m_BindTrans, clip.position, clip.rotate, clip.scale);

    private void CheckBindTransform(CutsceneTrack track, ParticleClip clip)
    {
        if (string.IsNullOrEmpty(clip.bindNode) || clip.bindNode == m_lastBindNode && m_BindTrans)
            return;
        m_BindTrans = CutsceneUtil.FindSlot(track, clip.bindNode, this);
        if (m_BindTrans)
            m_lastBindNode = clip.bindNode;
        else if (!warned)
            EngineLog.Warn("ParticleClip: No bind objects found for particle effect.");
        warned = true;
    }
}
