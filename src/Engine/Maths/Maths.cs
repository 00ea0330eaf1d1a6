using System;
using System.Numerics;

namespace Brimhold.Engine;

/// <summary>Number helpers that the runtime's <see cref="MathF"/> lacks. Angles are in degrees.</summary>
public static class Maths
{
    public const float DegToRad = MathF.PI / 180;
    public const float RadToDeg = 180 / MathF.PI;

    /// <summary>Vectors whose squared distance is below this are <c>==</c>.</summary>
    internal const float SameSqrDistance = 9.99999944e-11f;
    /// <summary>A vector of this length or less has no direction.</summary>
    internal const float ShortestDirection = 1e-5f;

    public static float Clamp(float value, float min, float max) => value < min ? min : value > max ? max : value;
    public static int Clamp(int value, int min, int max) => value < min ? min : value > max ? max : value;
    public static float Clamp01(float value) => value < 0 ? 0 : value > 1 ? 1 : value;

    /// <summary>From a to b; t is clamped to 0..1.</summary>
    public static float Lerp(float a, float b, float t) => a + (b - a) * Clamp01(t);
    public static float LerpUnclamped(float a, float b, float t) => a + (b - a) * t;

    /// <returns>where value lies between a and b, 0..1; 0 when a and b are the same</returns>
    public static float InverseLerp(float a, float b, float value) => a == b ? 0 : Clamp01((value - a) / (b - a));

    /// <summary>Equal but for rounding, by the size of the numbers.</summary>
    public static bool Approximately(float a, float b) =>
        MathF.Abs(a - b) < MathF.Max(1e-6f * MathF.Max(MathF.Abs(a), MathF.Abs(b)), 8 * float.Epsilon);

    public static float SmoothStep(float a, float b, float t)
    {
        t = Clamp01(t);
        return a + (b - a) * (t * t * (3 - 2 * t));
    }

    /// <returns>value modulo length, never negative</returns>
    public static float Repeat(float value, float length) => Clamp(value - MathF.Floor(value / length) * length, 0, length);

    /// <summary>Runs from 0 to length and back as value grows.</summary>
    public static float PingPong(float value, float length) => length - MathF.Abs(Repeat(value, length * 2) - length);

    /// <returns>the shortest turn from one angle to another, -180 to 180</returns>
    public static float DeltaAngle(float from, float to)
    {
        var delta = Repeat(to - from, 360);
        return delta > 180 ? delta - 360 : delta;
    }

    public static float LerpAngle(float a, float b, float t) => a + DeltaAngle(a, b) * Clamp01(t);

    public static float MoveTowards(float from, float to, float maxStep) =>
        MathF.Abs(to - from) <= maxStep ? to : from + MathF.Sign(to - from) * maxStep;

    public static float MoveTowardsAngle(float from, float to, float maxStep)
    {
        var delta = DeltaAngle(from, to);
        return MathF.Abs(delta) <= maxStep ? to : from + MathF.Sign(delta) * maxStep;
    }

    /// <summary>
    /// Moves towards a target like a critically damped spring: fast at first, then gently, without swinging over.
    /// The caller keeps the velocity between calls. The way takes about <paramref name="smoothTime"/> seconds.
    /// </summary>
    public static float SmoothDamp(float current, float target, ref float velocity, float smoothTime, float deltaTime, float maxSpeed = float.PositiveInfinity)
    {
        (var fade, var rate) = Damping(smoothTime, deltaTime);
        var reach = maxSpeed * smoothTime;
        var gap = Clamp(current - target, -reach, reach);
        var goal = current - gap;
        var push = (velocity + gap * rate) * deltaTime;
        velocity = (velocity - push * rate) * fade;
        return goal + (gap + push) * fade;
    }

    /// <summary><see cref="SmoothDamp"/> the shorter way round the circle.</summary>
    public static float SmoothDampAngle(float current, float target, ref float velocity, float smoothTime, float deltaTime, float maxSpeed = float.PositiveInfinity) =>
        SmoothDamp(current, current + DeltaAngle(current, target), ref velocity, smoothTime, deltaTime, maxSpeed);

    /// <summary>The exact solution of the spring over one step: how much is left, and the spring's rate.</summary>
    internal static (float Fade, float Rate) Damping(float smoothTime, float deltaTime)
    {
        var rate = 2 / MathF.Max(smoothTime, 1e-4f);
        return (MathF.Exp(-rate * deltaTime), rate);
    }

    public static int FloorToInt(float value) => (int)MathF.Floor(value);
    public static int CeilToInt(float value) => (int)MathF.Ceiling(value);
    /// <summary>Halves round to the even number.</summary>
    public static int RoundToInt(float value) => (int)MathF.Round(value);

    public static bool IsPowerOfTwo(int value) => BitOperations.IsPow2(value);

    /// <returns>the smallest power of two that is not below value; 1 for value below 1</returns>
    public static int NextPowerOfTwo(int value) => value < 1 ? 1 : (int)BitOperations.RoundUpToPowerOf2((uint)value);
}
