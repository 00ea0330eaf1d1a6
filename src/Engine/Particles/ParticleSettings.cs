using System;

namespace Brimhold.Engine;

/// <summary>A number for each new particle, somewhere between two.</summary>
[Serializable]
public struct NumberRange(float min, float max)
{
    public float min = min;
    public float max = max;

    public NumberRange(float always) : this(always, always)
    {
    }

    internal readonly float Pick(RandomSource random) => min == max ? min : random.Range(min, max);
}

public enum ParticleOrigin
{
    Point = 0,
    Sphere = 1,
    /// <summary>The half above the ground.</summary>
    HalfSphere = 2,
    /// <summary>Out of a disc upwards, opening by the angle.</summary>
    Cone = 3,
    /// <summary>In a box, upwards.</summary>
    Box = 4,
    /// <summary>From a ring outwards, along the ground.</summary>
    Circle = 5,
}

/// <summary>Where particles are born and which way they go. Up is the object's own y axis.</summary>
[Serializable]
public sealed class ParticleShape
{
    public ParticleOrigin origin = ParticleOrigin.Cone;
    public float radius = 1;
    /// <summary>Of a cone, in degrees from its axis.</summary>
    public float angle = 25;
    /// <summary>0 only at the edge, 1 everywhere inside.</summary>
    public float depth = 1;
    public Vector3 size = Vector3.One;
    /// <summary>0 to 1: how much a direction of its own turns each particle.</summary>
    public float scatter;

    internal void Pick(RandomSource random, out Vector3 place, out Vector3 direction)
    {
        (place, direction) = (Vector3.Zero, Vector3.Up);
        switch (origin)
        {
            case ParticleOrigin.Point:
                direction = random.InsideUnitSphere.Normalized;
                break;
            case ParticleOrigin.Sphere or ParticleOrigin.HalfSphere:
                direction = random.InsideUnitSphere.Normalized;
                if (origin == ParticleOrigin.HalfSphere)
                    direction.y = MathF.Abs(direction.y);
                place = direction * (radius * (1 - depth * (1 - MathF.Cbrt(random.Value))));
                break;
            case ParticleOrigin.Cone:
                var around = OnRing(random);
                var reach = 1 - depth * (1 - MathF.Sqrt(random.Value));
                place = around * (radius * reach);
                // The farther out, the more it leans.
                var (sine, cosine) = MathF.SinCos(angle * reach * Maths.DegToRad);
                direction = around * sine + Vector3.Up * cosine;
                break;
            case ParticleOrigin.Box:
                place = new Vector3((random.Value - 0.5f) * size.x, (random.Value - 0.5f) * size.y, (random.Value - 0.5f) * size.z);
                break;
            case ParticleOrigin.Circle:
                direction = OnRing(random);
                place = direction * (radius * (1 - depth * (1 - MathF.Sqrt(random.Value))));
                break;
        }
        if (scatter > 0)
            direction = Vector3.Lerp(direction, random.InsideUnitSphere.Normalized, scatter).Normalized;
    }

    private static Vector3 OnRing(RandomSource random)
    {
        var (sine, cosine) = MathF.SinCos(random.Value * MathF.PI * 2);
        return new Vector3(cosine, 0, sine);
    }
}

/// <summary>Many at once.</summary>
[Serializable]
public struct ParticleBurst
{
    /// <summary>Seconds from the beginning of each cycle.</summary>
    public float time;
    public NumberRange count;
    /// <summary>How often it comes again within the cycle, and how long after the last.</summary>
    public int repeats;
    public float interval;
}

/// <summary>Air that moves: a slow swirl through which all particles pass.</summary>
[Serializable]
public struct ParticleSwirl
{
    /// <summary>How much it pushes, in units per square second; 0 for none.</summary>
    public float strength;
    /// <summary>Units from one turn to the next.</summary>
    public float width;
    /// <summary>Turns in a second.</summary>
    public float pace;
}

public enum ParticleMoment
{
    Birth = 0,
    Death = 1,
}

/// <summary>Another system, below this one, that emits where a particle of this one is born or dies.</summary>
[Serializable]
public struct SubParticles
{
    public ParticleSystem? system;
    public ParticleMoment at;
    public NumberRange count;
    /// <summary>The share of the particle's own movement that the new ones take along.</summary>
    public float momentum;
}

/// <summary>The ribbons that particles draw behind them.</summary>
[Serializable]
public sealed class ParticleTrails
{
    public float seconds = 0.3f;
    /// <summary>As a share of the particle's size, where it is and at the end.</summary>
    public float startWidth = 1;
    public float endWidth;
}
