using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Game.Troops.Avoidance;

// Finds the best velocity within a circle that keeps to all lines.
public partial class WorldPhysic
{
    private readonly List<Line> relaxed = [];

    /// <summary>The best velocity on one line that keeps to those before it.</summary>
    /// <param name="directionOpt">As far as possible in a direction; else as near as possible to a velocity.</param>
    /// <returns>false when there is none</returns>
    public static bool linearProgram1(List<Line> lines, int lineNo, float radius, Vector3 optVelocity, bool directionOpt, ref Vector3 result)
    {
        var (direction, point) = lines[lineNo];
        var middle = -Vector3.Dot(point, direction);
        var discriminant = middle * middle + radius * radius - point.SqrLength;
        if (discriminant < 0)
            return false;
        var half = MathF.Sqrt(discriminant);
        float low = middle - half, high = middle + half;
        for (var i = 0; i < lineNo; i++)
        {
            var denominator = RVOMath.det(direction, lines[i].direction);
            var numerator = RVOMath.det(lines[i].direction, point - lines[i].point);
            if (MathF.Abs(denominator) <= RVOMath.RVOEPSILON)
            {
                if (numerator < 0)
                    return false;
                continue;
            }
            var crossing = numerator / denominator;
            if (denominator >= 0)
                high = MathF.Min(high, crossing);
            else
                low = MathF.Max(low, crossing);
            if (low > high)
                return false;
        }
        var at = directionOpt
            ? Vector3.Dot(optVelocity, direction) > 0 ? high : low
            : Math.Clamp(Vector3.Dot(direction, optVelocity - point), low, high);
        result = point + direction * at;
        return true;
    }

    /// <returns>the first line that can't be kept, or the number of lines</returns>
    /// <inheritdoc cref="linearProgram1"/>
    public static int linearProgram2(List<Line> lines, float radius, Vector3 optVelocity, bool directionOpt, ref Vector3 result)
    {
        result = directionOpt ? optVelocity * radius : Vector3.ClampLength(optVelocity, radius);
        for (var i = 0; i < lines.Count; i++)
        {
            if (lines[i].Violation(result) > 0 && !linearProgram1(lines, i, radius, optVelocity, directionOpt, ref result))
                return i;
        }
        return lines.Count;
    }

    /// <summary>When not all lines can be kept: breaks those against walkers as little as possible, and never one against an obstacle.</summary>
    /// <param name="numObstLines">They come first.</param>
    /// <param name="beginLine">The first that can't be kept.</param>
    public void linearProgram3(List<Line> lines, int numObstLines, int beginLine, float radius, ref Vector3 result)
    {
        var distance = 0f;
        for (var i = beginLine; i < lines.Count; i++)
        {
            var line = lines[i];
            if (line.Violation(result) <= distance)
                continue;
            relaxed.Clear();
            for (var j = 0; j < numObstLines; j++)
                relaxed.Add(lines[j]);
            for (var j = numObstLines; j < i; j++)
            {
                var other = lines[j];
                var determinant = RVOMath.det(line.direction, other.direction);
                Vector3 point;
                if (MathF.Abs(determinant) > RVOMath.RVOEPSILON)
                    point = line.point + line.direction * (RVOMath.det(other.direction, line.point - other.point) / determinant);
                else if (Vector3.Dot(line.direction, other.direction) > 0)
                    continue;
                else
                    point = (line.point + other.point) * 0.5f;
                relaxed.Add(new Line((other.direction - line.direction).Normalized, point));
            }
            var before = result;
            if (linearProgram2(relaxed, radius, RVOMath.LeftOf(line.direction), true, ref result) < relaxed.Count)
                result = before;
            distance = line.Violation(result);
        }
    }
}
