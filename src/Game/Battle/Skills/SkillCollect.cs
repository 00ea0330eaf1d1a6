using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Crowds;

namespace GameApp.Battle;

/// <summary>Sits on the root of an effect and lists the parts that follow the fight's speed or leave trails.</summary>
public class SkillCollect : Behaviour
{
    public List<Animator?>? animatorList;

    /// <summary>When there is one, its timelines count alone.</summary>
    public UnionPrefab? unionPrefab;

    /// <summary>When there is one, its timeline counts before <see cref="playableDirectorList"/>.</summary>
    public TimelineDynamicBind? timelineDynamicBind;
    public List<Director?>? playableDirectorList;
    public ParticleSystem?[]? particleSystemList;
    public List<TrailRenderer?>? trailList;

    /// <summary>After a jump no trail leads back to where the effect was before.</summary>
    public void ClearTrail()
    {
        foreach (var particles in particleSystemList ?? [])
        {
            if (!particles || !particles.Trails)
                continue;
            particles.Stop();
            particles.Clear();
            particles.Play();
        }
        foreach (var trail in trailList ?? [])
        {
            if (trail)
                trail.Clear();
        }
    }
}

/// <inheritdoc/>
public class OpenSkillCollect : SkillCollect;
