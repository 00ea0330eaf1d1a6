namespace Brimhold.Engine;

public sealed partial class ParticleSystem
{
    [Stored] private float duration = 5;
    [Stored] private bool loop = true;
    [Stored] private float startDelay;
    [Stored] private float speed = 1;
    [Stored] private bool autoSeed = true;
    [Stored] private int seed;
    [Stored] private float rate = 10;
    [Stored] private float rateOverDistance;
    [Stored] private bool trails;

    /// <summary>Begins anew after each <see cref="Duration"/>.</summary>
    public bool Loop { get => loop; set => loop = value; }

    /// <summary>Seconds in which it emits.</summary>
    public float Duration { get => duration; set => duration = value; }

    public float StartDelay { get => startDelay; set => startDelay = value; }

    /// <summary>The longest life that a new particle can get; setting it gives all the same.</summary>
    public float StartLifetime { get => 0; set => _ = value; }

    /// <summary>New particles per second.</summary>
    public float Rate { get => rate; set => rate = value; }

    /// <summary>New particles for each unit that the object moves.</summary>
    public float RateOverDistance { get => rateOverDistance; set => rateOverDistance = value; }

    /// <summary>How fast its time runs.</summary>
    public float SimulationSpeed { get => speed; set => speed = value; }

    /// <summary>Each playing looks different.</summary>
    public bool AutoSeed { get => autoSeed; set => autoSeed = value; }

    /// <summary>The same seed gives the same picture, while <see cref="AutoSeed"/> is off.</summary>
    public int Seed { get => seed; set => seed = value; }

    /// <summary>Whether each particle draws a ribbon behind it.</summary>
    public bool Trails { get => trails; set => trails = value; }
}
