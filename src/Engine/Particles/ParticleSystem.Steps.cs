/*
 * Carries a particle system through one step of StepSeconds. Advance calls Run once for each step
 * that is due, with the object's place at that step's end; Run steps the systems below, moves and
 * buries the old particles, then lets Emit work out how many are born and how long ago. Bear fills
 * in every lane of the newborn. Pass links systems: at a birth or death it calls Bear on a system
 * below, which may pass on in turn.
 */
using System;

namespace Brimhold.Engine;

// What happens in a step: all that lives moves on, some die, new ones are born.
public sealed partial class ParticleSystem
{
    private const float Fall = 9.81f, Rounding = 1e-4f;

    private ParticleCourse? course;
    /// <summary>
    /// The first is the object's place at the last frame, between which and the present one Advance
    /// interpolates; the second is its place at the end of the last step, from which Emit gets its
    /// velocity.
    /// </summary>
    private Vector3 lastPlace, emittedFrom;
    /// <summary>Parts of particles that are still to be born, by time and by way.</summary>
    private float owed, owedByWay;

    private bool IsWarm => warm && loop;

    private int DelaySteps => IsWarm ? 0 : (int)MathF.Round(startDelay / StepSeconds);

    /// <summary>
    /// At least 1, because Emit divides by it and takes remainders.
    /// </summary>
    private int CycleSteps => Math.Max(1, (int)MathF.Round(duration / StepSeconds));

    private bool MayEmit => loop || steps < DelaySteps + CycleSteps;

    /// <param name="place">Of the object at the end of the step.</param>
    private void Run(Vector3 place)
    {
        // Those below come first: what they get in this step is born at its end.
        foreach (var sub in subSystems)
        {
            // A driven system returns early from Step and GoTo, so this call is what moves its
            // particles on.
            if (sub.system is { destroyed: false, isOn: true } system)
                system.Run(system.Transform.Position);
        }
        // Moving comes before emitting because Bear already puts newborns where they are at the
        // end of the step.
        if (Particles.Count > 0)
            MoveParticles();
        if (state != Playing.No && !IsDriven && MayEmit && (IsWarm || steps >= DelaySteps))
            Emit((int)(steps - DelaySteps), place);
        // Also noted in steps without emission, so that the first velocity after a delay spans one
        // step and not the whole wait.
        emittedFrom = place;
    }

    private void MoveParticles()
    {
        var push = new Vector3(wind.x, wind.y - gravity * Fall, wind.z);
        // Wind and gravity are given along the world's axes, while particles that aren't in the
        // world keep local speeds.
        if (!inWorld && push != Vector3.Zero)
            push = Transform.InverseTransformVector(push);
        if (swirl.strength != 0)
            Particles.Swirl(swirl, steps * StepSeconds, StepSeconds);
        var died = Particles.Move(StepSeconds, push, MathF.Exp(-damping * StepSeconds));
        // Spreads the remembered places over the trail's time: 1 s / (12 * 0.02 s) + 0.5 gives
        // 4.67, so one note every 4 steps.
        if (trails && steps % Math.Max(1, (int)(trail.seconds / (ParticleTracks.Length * StepSeconds) + 0.5f)) == 0)
            Tracks.Note(Particles);
        if (died)
            Bury();
    }

    /// <summary>
    /// Age is the part of life that is over, so 1 is the end. Compact comes last because Pass and
    /// the tracks need the indices of the dead.
    /// </summary>
    private void Bury()
    {
        ReadOnlySpan<float> ages = Particles[ParticleLane.Age];
        var tracks = Particles.Tracks;
        for (var i = 0; i < ages.Length; i++)
        {
            if (ages[i] < 1)
                continue;
            if (tracks[i] >= 0)
                Tracks.Release(tracks[i]);
            if (subSystems.Length > 0)
                Pass(ParticleMoment.Death, i);
        }
        Particles.Compact();
    }

    /// <param name="step">Counted from the end of the delay; below 0 while it warms up.</param>
    private void Emit(int step, Vector3 place)
    {
        var inCycle = loop ? step % CycleSteps : step;
        // The remainder keeps the sign in C#: with 50 steps in a cycle, warm-up step -3 becomes
        // 47.
        if (inCycle < 0)
            inCycle += CycleSteps;
        var now = rateOverDuration.KeyCount == 0 ? rate : rate * rateOverDuration.Evaluate((float)inCycle / CycleSteps);
        var velocity = (place - emittedFrom) / StepSeconds;
        owed += Math.Max(0, now) * StepSeconds;
        // At a rate of 120 a step owes 2.4: two are born, 0.0117 s and 0.0033 s before its end,
        // and 0.4 stays owed. Less than 1 is ever carried over, so getting here means that the
        // rate is above 0 and can divide.
        for (; owed >= 1 && Particles.Count < most; owed--)
            Bear(1, (owed - 1) / now, place, velocity);
        // Drops whole particles that found no room, so that they don't all burst out once there is
        // some.
        owed %= 1;

        var way = velocity.Length * StepSeconds * rateOverDistance;
        owedByWay += way;
        for (; owedByWay >= 1 && Particles.Count < most; owedByWay--)
            Bear(1, (owedByWay - 1) / way * StepSeconds, place, velocity);
        owedByWay %= 1;

        foreach (ref readonly var burst in bursts.AsSpan())
        {
            for (var i = 0; i < Math.Max(1, burst.repeats); i++)
            {
                var late = (inCycle + 1) * StepSeconds - (burst.time + i * burst.interval);
                // A burst at 0.02 s has late 0 in step 0 and 0.02 in step 1, so only step 1 bears
                // it. The slack at both ends keeps rounding errors from doubling or losing a burst
                // that falls on a step's border.
                if (late > Rounding && late <= StepSeconds + Rounding)
                    Bear((int)MathF.Round(burst.count.Pick(random)), late, place, velocity);
            }
        }
    }

    /// <param name="late">Seconds from their birth to the end of the step.</param>
    /// <param name="place">The middle of the shape at the end of the step, in the world.</param>
    /// <param name="velocity">Of that place.</param>
    /// <param name="momentum">Speed that they bring along, in the world.</param>
    private void Bear(int count, float late, Vector3 place, Vector3 velocity, Vector3 momentum = default)
    {
        count = Math.Min(count, most - Particles.Count);
        if (count <= 0)
            return;
        var frame = Transform.LocalToWorld;
        var scale = inWorld ? Transform.LossyScale.x : 1;
        // In the world, the middle goes back to where the object was at the moment of birth.
        var middle = inWorld ? place - velocity * late : Transform.InverseTransformPoint(place);
        if (!inWorld)
            momentum = Transform.InverseTransformVector(momentum);
        // The order of the random picks is part of what a seed gives; moving or adding one changes
        // the picture.
        for (var i = Particles.Add(count); i < Particles.Count; i++)
        {
            shape.Pick(random, out var start, out var direction);
            var speed = direction * startSpeed.Pick(random);
            if (inWorld)
                (start, speed) = (frame.MultiplyVector(start), frame.MultiplyVector(speed));
            speed += momentum;
            // Catches up on the flight since birth, so momentum must already be in the speed.
            start += middle + speed * late;
            // Part of life per second; a lifetime of 2 s gives 0.5. The lower bound of one step
            // prevents division by zero.
            var aging = 1 / Math.Max(StepSeconds, lifetime.Pick(random));
            Particles[ParticleLane.X][i] = start.x;
            Particles[ParticleLane.Y][i] = start.y;
            Particles[ParticleLane.Z][i] = start.z;
            Particles[ParticleLane.SpeedX][i] = speed.x;
            Particles[ParticleLane.SpeedY][i] = speed.y;
            Particles[ParticleLane.SpeedZ][i] = speed.z;
            Particles[ParticleLane.Age][i] = aging * late;
            Particles[ParticleLane.Aging][i] = aging;
            Particles[ParticleLane.Size][i] = size.Pick(random) * scale;
            Particles[ParticleLane.Turn][i] = turn.Pick(random) * Maths.DegToRad;
            Particles[ParticleLane.Spin][i] = spin.Pick(random) * Maths.DegToRad;
            Particles[ParticleLane.Chance][i] = random.Value;
            Particles.Colors[i] = Color.Lerp(color, otherColor, random.Value);
            Particles.Tracks[i] = trails ? Tracks.Take() : -1;
            // Stays behind the writes above, since Pass reads place and speed from the lanes.
            if (subSystems.Length > 0)
                Pass(ParticleMoment.Birth, i);
        }
    }

    /// <summary>Lets the systems below emit where a particle is born or dies.</summary>
    private void Pass(ParticleMoment moment, int index)
    {
        foreach (ref readonly var sub in subSystems.AsSpan())
        {
            if (sub.at != moment || sub.system is not { destroyed: false, isOn: true } system)
                continue;
            var place = new Vector3(Particles[ParticleLane.X][index], Particles[ParticleLane.Y][index], Particles[ParticleLane.Z][index]);
            var speed = new Vector3(Particles[ParticleLane.SpeedX][index], Particles[ParticleLane.SpeedY][index], Particles[ParticleLane.SpeedZ][index]);
            // Bear expects world values, whichever space this system keeps its own in.
            if (!inWorld)
                (place, speed) = (Transform.TransformPoint(place), Transform.TransformVector(speed));
            system.Bear((int)MathF.Round(sub.count.Pick(random)), 0, place, Vector3.Zero, speed * sub.momentum);
        }
    }
}
