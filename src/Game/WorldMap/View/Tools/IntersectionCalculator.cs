using System;

namespace OpenScripts.GameApp.LODMap.Tools.IntersectionCalculator;

/// <summary>Where to head for to meet somebody who moves straight on. For the scripts.</summary>
public static class IntersectionCalculator
{
    private const double Tiny = 1e-9;

    /// <param name="thetaB">The heading of B that meets A soonest, in radians.</param>
    /// <returns>false when B can't reach A.</returns>
    public static bool CalculateOptimalAngle(double xA0, double yA0, double thetaA, double v1, double xB0, double yB0, double v2, out double thetaB)
    {
        thetaB = 0;
        double dx = xB0 - xA0, dy = yB0 - yA0;
        var distance = Math.Sqrt(dx * dx + dy * dy);
        if (distance < Tiny)
            return true;
        // As fast as A moves across the line between them, B has to.
        var across = v1 * (Math.Sin(thetaA) * dx - Math.Cos(thetaA) * dy) / distance;
        if (v2 <= 0 || Math.Abs(across) > v2 + Tiny)
            return false;
        var bearing = Math.Atan2(dy, dx);
        var lead = Math.Asin(Math.Clamp(across / v2, -1, 1));
        double first = bearing + lead, second = bearing + Math.PI - lead;
        double t1 = TimeUntilMeeting(first), t2 = TimeUntilMeeting(second);
        if (double.IsInfinity(t1) && double.IsInfinity(t2))
            return false;
        thetaB = Math.IEEERemainder(t1 <= t2 ? first : second, 2 * Math.PI);
        return true;

        double TimeUntilMeeting(double heading)
        {
            double ax = v1 * Math.Cos(thetaA) - v2 * Math.Cos(heading), ay = v1 * Math.Sin(thetaA) - v2 * Math.Sin(heading);
            if (Math.Abs(ax) < Tiny && Math.Abs(ay) < Tiny)
                return double.PositiveInfinity;
            var time = Math.Abs(ax) > Tiny ? dx / ax : dy / ay;
            var meets = time >= -Tiny && Math.Abs(ax * time - dx) < 1e-6 && Math.Abs(ay * time - dy) < 1e-6;
            return meets ? Math.Max(time, 0) : double.PositiveInfinity;
        }
    }
}
