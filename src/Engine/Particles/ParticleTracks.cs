using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>Where particles were at their last moments, for the ribbons that they draw. All are noted at the same time.</summary>
internal sealed class ParticleTracks
{
    /// <summary>Places that are remembered of each particle.</summary>
    public const int Length = 12;

    private readonly Stack<int> free = new();
    private Vector3[] places = [];
    private int[] begun = [];
    private int notes;

    public int Take()
    {
        if (!free.TryPop(out var track))
        {
            track = begun.Length;
            Array.Resize(ref begun, Math.Max(16, begun.Length * 2));
            Array.Resize(ref places, begun.Length * Length);
            for (var i = begun.Length - 1; i > track; i--)
                free.Push(i);
        }
        begun[track] = notes;
        return track;
    }

    public void Release(int track) => free.Push(track);

    public void Note(ParticleSet particles)
    {
        ReadOnlySpan<float> x = particles[ParticleLane.X], y = particles[ParticleLane.Y], z = particles[ParticleLane.Z];
        var tracks = particles.Tracks;
        for (var i = 0; i < tracks.Length; i++)
        {
            if (tracks[i] >= 0)
                places[tracks[i] * Length + notes % Length] = new Vector3(x[i], y[i], z[i]);
        }
        notes++;
    }

    /// <summary>Fills in the places from the latest back.</summary>
    /// <returns>how many there are</returns>
    public int Read(int track, Span<Vector3> into)
    {
        var count = Math.Min(Length, notes - begun[track]);
        for (var i = 0; i < count; i++)
            into[i] = places[track * Length + (notes - 1 - i) % Length];
        return count;
    }
}
