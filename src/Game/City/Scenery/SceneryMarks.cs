using Brimhold.Engine;
using Brimhold.Toolkit.Audio;

namespace Brimhold.Game.City;

/// <summary>Draws the particles below it in their natural order, whatever order they were stored with.</summary>
public class ResetEffectOrderInLayer : Behaviour
{
    private ParticleRenderer[] particleRenderers = [];

    protected override void Awake() => particleRenderers = GameObject.GetComponentsInChildren<ParticleRenderer>(true);

    protected override void OnEnable()
    {
        foreach (var renderer in particleRenderers)
            renderer.SortingOrder = 0;
    }
}

/// <summary>Lets movements make sounds: their clips call it.</summary>
public class AudioPlayCall : Behaviour
{
    public void PlayAudio(string audioEvent) => AudioHelper.PostEventByName(audioEvent, GameObject);
}

/// <summary>Marks a place for authors.</summary>
public class LandMarkGizmod : Behaviour
{
    public enum MarkType
    {
        JustPos = 0,
        Enemy = 1,
        Player = 2,
    }

    public MarkType markType;
    public bool IsBoss;
    public short Id;
}

/// <summary>The trees that a new player's first workers cut.</summary>
public class InnerCityGuideTreeHelper : Behaviour
{
    public GameObject? Tree1, Tree2, Tree3;
}
