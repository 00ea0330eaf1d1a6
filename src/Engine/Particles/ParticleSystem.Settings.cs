using System;

namespace Brimhold.Engine;

// What authors set. All speeds and sizes are in the object's own units.
public sealed partial class ParticleSystem
{
    [Stored] private float duration = 5;
    [Stored] private bool loop = true;
    [Stored] private float startDelay;
    /// <summary>A looping system begins as if it had played for long, without its delay. So it does after <see cref="Clear"/>, too.</summary>
    [Stored] private bool warm;
    [Stored] private float speed = 1;
    [Stored] private bool playOnEnable = true;
    [Stored] private bool autoSeed = true;
    [Stored] private int seed;
    /// <summary>What is born stays behind in the world when the object moves on.</summary>
    [Stored] private bool inWorld = true;
    [Stored] private int most = 1000;

    [Stored] private float rate = 10;
    [Stored] private float rateOverDistance;
    /// <summary>Changes the rate over the duration, 0 to 1.</summary>
    [Stored] private Curve rateOverDuration = new();
    [Stored] private ParticleBurst[] bursts = [];
    [Stored] private ParticleShape shape = new();

    [Stored] private NumberRange lifetime = new(5);
    [Stored] private NumberRange startSpeed = new(5);
    [Stored] private NumberRange size = new(1);
    /// <summary>Degrees.</summary>
    [Stored] private NumberRange turn;
    /// <summary>Degrees in a second.</summary>
    [Stored] private NumberRange spin;
    /// <summary>Each particle has a colour somewhere between the two.</summary>
    [Stored] private Color color = Color.White;
    [Stored] private Color otherColor = Color.White;

    /// <summary>How heavy particles are: 1 falls as a stone does, less than 0 rises.</summary>
    [Stored] private float gravity;
    /// <summary>Change of speed in a second, in the world.</summary>
    [Stored] private Vector3 wind;
    /// <summary>How fast the air takes their speed, as a share in a second.</summary>
    [Stored] private float damping;
    [Stored] private ParticleSwirl swirl;
    /// <summary>Factors over the particle's life, 0 to 1.</summary>
    [Stored] private Curve sizeOverLife = new();
    [Stored] private Gradient colorOverLife = new();

    [Stored] private bool trails;
    [Stored] private ParticleTrails trail = new();
    [Stored] private SubParticles[] subSystems = [];

    /// <summary>Begins anew after each <see cref="Duration"/>.</summary>
    public bool Loop { get => loop; set => loop = value; }

    /// <summary>Seconds in which it emits.</summary>
    public float Duration { get => duration; set => duration = Math.Max(StepSeconds, value); }

    public float StartDelay { get => startDelay; set => startDelay = value; }

    /// <summary>The longest life that a new particle can get. Setting it gives all the same.</summary>
    public float StartLifetime { get => lifetime.max; set => lifetime = new NumberRange(value); }

    /// <summary>New particles per second.</summary>
    public float Rate { get => rate; set => rate = value; }

    /// <summary>New particles for each unit that the object moves.</summary>
    public float RateOverDistance { get => rateOverDistance; set => rateOverDistance = value; }

    /// <summary>How fast its time runs.</summary>
    public float SimulationSpeed { get => speed; set => speed = Math.Max(0, value); }

    /// <summary>Each playing looks different.</summary>
    public bool AutoSeed { get => autoSeed; set => autoSeed = value; }

    /// <summary>The same seed gives the same picture, while <see cref="AutoSeed"/> is off.</summary>
    public int Seed { get => seed; set => seed = value; }

    /// <summary>Whether each particle draws a ribbon behind it.</summary>
    public bool Trails { get => trails; set => trails = value; }

    public bool PlayOnEnable { get => playOnEnable; set => playOnEnable = value; }

    /// <summary>The most particles that live at a time.</summary>
    public int Most { get => most; set => most = value; }

    /// <summary>How fast they set out.</summary>
    public NumberRange StartSpeed { get => startSpeed; set => startSpeed = value; }

    public NumberRange Size { get => size; set => size = value; }

    public ParticleShape Shape { get => shape; set => shape = value; }

    public ParticleBurst[] Bursts { get => bursts; set => bursts = value; }

    /// <summary>They move with this system and emit nothing by themselves.</summary>
    public SubParticles[] SubSystems
    {
        get => subSystems;
        set
        {
            subSystems = value;
            DriveSubSystems();
        }
    }

    public bool InWorld { get => inWorld; set => inWorld = value; }

    public float Gravity { get => gravity; set => gravity = value; }

    public Color Color { get => color; set => color = otherColor = value; }

    public Curve SizeOverLife
    {
        get => sizeOverLife;
        set => (sizeOverLife, course) = (value, null);
    }

    public Gradient ColorOverLife
    {
        get => colorOverLife;
        set => (colorOverLife, course) = (value, null);
    }

    /// <summary>Whether pictures can be turned at all.</summary>
    internal bool Turns => turn.min != 0 || turn.max != 0 || spin.min != 0 || spin.max != 0;

    /// <summary>How far a particle may reach beyond its place.</summary>
    /// <param name="stretch">Units for each unit of speed.</param>
    internal float Margin(float stretch)
    {
        var largest = size.max * Course.LargestSize * (inWorld ? Math.Abs(Transform.LossyScale.x) : 1);
        var fastest = Math.Max(Math.Abs(startSpeed.min), Math.Abs(startSpeed.max)) + Math.Abs(gravity) * Fall * lifetime.max;
        return largest * 0.75f + fastest * (stretch + (trails ? trail.seconds : 0));
    }
}
