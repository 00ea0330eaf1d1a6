/*
 * Computes gradient noise: a point gets the sum of what the lattice corners near it give, each a
 * gradient picked by hash and multiplied with the way from that corner. The constructors fill perm
 * from the shared table p, shuffling p first if there is a seed, and the hashes read only perm.
 * One dimension is worked out in Part, two to four in Sum. The methods for land add up Noise at
 * several scales, mostly through Octaves, and Warped bends the point beforehand.
 */
using System;

namespace HexTiles;

/// <summary>Smooth noise between about -1 and 1 in one to four dimensions, and sums of it at several scales, for those who shape land.</summary>
public class SimplexNoise
{
    /// <summary>
    /// For n dimensions F is (sqrt(n + 1) - 1) / n, and G = F / (1 + n * F) undoes it: 0.366 and
    /// 0.211 for n = 2.
    /// </summary>
    private static readonly double F2 = 0.5 * (Math.Sqrt(3) - 1), G2 = (3 - Math.Sqrt(3)) / 6;
    private static readonly double F4 = (Math.Sqrt(5) - 1) / 4, G4 = (5 - Math.Sqrt(5)) / 20;

    /// <summary>
    /// The order matters: one-dimensional noise takes only the first eight, whose x is 1 or -1; the
    /// last four have x 0.
    /// </summary>
    private static readonly Grad[] grad3 =
    [
        new(1, 1, 0), new(-1, 1, 0), new(1, -1, 0), new(-1, -1, 0),
        new(1, 0, 1), new(-1, 0, 1), new(1, 0, -1), new(-1, 0, -1),
        new(0, 1, 1), new(0, -1, 1), new(0, 1, -1), new(0, -1, -1),
    ];

    private static readonly Grad[] grad4 = MakeGrad4();

    /// <summary>Shared by all: a seeded instance changes it for those that are made later.</summary>
    private static readonly short[] p =
    [
        151, 160, 137, 91, 90, 15, 131, 13, 201, 95, 96, 53, 194, 233, 7, 225, 140, 36, 103, 30, 69, 142, 8, 99,
        37, 240, 21, 10, 23, 190, 6, 148, 247, 120, 234, 75, 0, 26, 197, 62, 94, 252, 219, 203, 117, 35, 11, 32,
        57, 177, 33, 88, 237, 149, 56, 87, 174, 20, 125, 136, 171, 168, 68, 175, 74, 165, 71, 134, 139, 48, 27, 166,
        77, 146, 158, 231, 83, 111, 229, 122, 60, 211, 133, 230, 220, 105, 92, 41, 55, 46, 245, 40, 244, 102, 143, 54,
        65, 25, 63, 161, 1, 216, 80, 73, 209, 76, 132, 187, 208, 89, 18, 169, 200, 196, 135, 130, 116, 188, 159, 86,
        164, 100, 109, 198, 173, 186, 3, 64, 52, 217, 226, 250, 124, 123, 5, 202, 38, 147, 118, 126, 255, 82, 85, 212,
        207, 206, 59, 227, 47, 16, 58, 17, 182, 189, 28, 42, 223, 183, 170, 213, 119, 248, 152, 2, 44, 154, 163, 70,
        221, 153, 101, 155, 167, 43, 172, 9, 129, 22, 39, 253, 19, 98, 108, 110, 79, 113, 224, 232, 178, 185, 112, 104,
        218, 246, 97, 228, 251, 34, 242, 193, 238, 210, 144, 12, 191, 179, 162, 241, 81, 51, 145, 235, 249, 14, 239, 107,
        49, 192, 214, 31, 181, 199, 106, 157, 184, 84, 204, 176, 115, 121, 50, 45, 127, 4, 150, 254, 138, 236, 205, 93,
        222, 114, 67, 29, 24, 72, 243, 141, 128, 195, 78, 66, 215, 61, 156, 180,
    ];

    /// <summary>The shared table twice, so that sums of two indices need no wrapping.</summary>
    private readonly short[] perm = new short[512];

    public SimplexNoise() => InitMember();

    public SimplexNoise(long seed) => InitMember(seed);

    public readonly record struct Grad(double x, double y, double z, double w = 0);

    public void InitMember()
    {
        for (var i = 0; i < perm.Length; i++)
            perm[i] = p[i & 255];
    }

    public void InitMember(long seed)
    {
        var random = new Random(seed.GetHashCode());
        // Starting from the numbers in order makes the result independent of what an earlier seed
        // left in p.
        for (short i = 0; i < p.Length; i++)
            p[i] = i;
        // Only swaps, so p keeps each of 0 to 255 exactly once, as the hashes need.
        for (var k = 0; k < p.Length; k++)
        {
            var d = random.Next(255);
            (p[k], p[d]) = (p[d], p[k]);
        }
        InitMember();
    }

    /// <summary>Rounds down.</summary>
    public static int fastfloor(double x) => x < (int)x ? (int)x - 1 : (int)x;

    public static double dot(Grad g, double x, double y, double z = 0, double w = 0) => g.x * x + g.y * y + g.z * z + g.w * w;

    public double Noise(double x)
    {
        // Only the two whole numbers around x count. Halfway between them, with gradients 1 and
        // -1, each part is 0.75^4 * 0.5 = 0.158, and the factor brings their sum to 1.
        var i = fastfloor(x);
        return 3.1604938271604 * (Part(i, x - i) + Part(i + 1, x - i - 1));

        // The fourth power fades a part to 0 at distance 1, so nothing jumps when x enters the
        // next cell. The mask repeats the noise every 256 units.
        double Part(int cell, double away) => Math.Pow(1 - away * away, 4) * grad3[perm[cell & 255] % 8].x * away;
    }

    public double Noise(double x, double y) => 70.1475 * Sum([x, y], F2, G2, 0.5, grad3);

    public double Noise(double x, double y, double z) => 32.696434 * Sum([x, y, z], 1 / 3.0, 1 / 6.0, 0.6, grad3);

    public double Noise(double x, double y, double z, double w) => 27.29 * Sum([x, y, z, w], F4, G4, 0.6, grad4);

    // In the sums each octave's scale is deltaWLen times the last one's, and its weight deltaAmp times.

    public double Noise2DFBM(double x, double y, int nOctaves, double deltaAmp, double deltaWLen) =>
        Octaves(nOctaves, 0.5, deltaAmp, deltaWLen, scale => Noise(x * scale, y * scale));

    public double Noise3DFBM(double x, double y, double z, int nOctaves, double deltaAmp, double deltaWLen) =>
        Octaves(nOctaves, 0.5, deltaAmp, deltaWLen, scale => Noise(x * scale, y * scale, z * scale));

    /// <summary>
    /// Starting at 1 - deltaAmp makes the weights add up to 1 - deltaAmp^nOctaves: 0.75 + 0.1875 =
    /// 0.9375 for 0.25 and two octaves.
    /// </summary>
    public double Hill2DFBM(double x, double y, int nOctaves, double deltaAmp, double deltaWLen) =>
        Octaves(nOctaves, 1 - deltaAmp, deltaAmp, deltaWLen, scale => Noise(x * scale, y * scale));

    /// <summary>With sharp ridges.</summary>
    public double Wasteland2DFBM(double x, double y, int nOctaves, double deltaAmp, double deltaWLen) =>
        Octaves(nOctaves, 1 - deltaAmp, deltaAmp, deltaWLen, scale => 1 - Math.Abs(Noise(x * scale, y * scale)));

    /// <summary>Ridges that wind.</summary>
    public double WarpedFbm(double x, double y, int nOctaves, double deltaAmp, double deltaWLen) =>
        Warped(x, y, (u, v) => Wasteland2DFBM(u, v, nOctaves, deltaAmp, deltaWLen));

    public double HillFbm(double x, double y, int nOctaves, double deltaAmp, double deltaWLen) =>
        Warped(x, y, (u, v) => Hill2DFBM(u, v, nOctaves, deltaAmp, deltaWLen));

    /// <summary>Rough on the heights and smooth in the valleys.</summary>
    /// <param name="exponentArrr">A weight for each octave.</param>
    public double BasinFbm(double x, double y, int nOctaves, double[] exponentArrr, double deltaWLen, double offset)
    {
        // Entry 0 is read even if nOctaves is 0; otherwise the array needs at least nOctaves
        // entries.
        var result = (Noise(x, y) + offset) * exponentArrr[0];
        var weight = result;
        var scale = 1.0;
        for (var o = 1; o < nOctaves; o++)
        {
            scale *= deltaWLen;
            // The previous octave's value, capped at 1, scales this one, so low ground gets little
            // detail. After 0.4, a noise of 0.1 with offset 0.7 and exponent 1 adds 0.4 * 0.8 / 2
            // = 0.16 in octave 1.
            weight = Math.Min(weight, 1) * (Noise(x * scale, y * scale) + offset) * exponentArrr[o] / (o + 1);
            result += weight;
        }
        return result;
    }

    private static double Octaves(int count, double weight, double deltaAmp, double deltaWLen, Func<double, double> noise)
    {
        var (sum, scale) = (0.0, 1.0);
        for (; count > 0; count--)
        {
            sum += weight * noise(scale);
            weight *= deltaAmp;
            scale *= deltaWLen;
        }
        return sum;
    }

    /// <summary>
    /// Runs land three times: twice for the shifts and once at the shifted point. Without the 10.5
    /// the shifts in x and y would be equal, and the point would move only along the diagonal.
    /// </summary>
    private static double Warped(double x, double y, Func<double, double, double> land) =>
        land(x + 0.3 * land(x, y), y + 0.3 * land(x + 10.5, y));

    private static Grad[] MakeGrad4()
    {
        var all = new Grad[32];
        // i / 8 picks the axis that is 0, and the low three bits the signs of the others: 13 gives
        // (-1, 0, 1, -1).
        for (var i = 0; i < all.Length; i++)
        {
            double a = Sign(i, 4), b = Sign(i, 2), c = Sign(i, 1);
            all[i] = (i / 8) switch
            {
                0 => new(0, a, b, c),
                1 => new(a, 0, b, c),
                2 => new(a, b, 0, c),
                _ => new(a, b, c, 0),
            };
        }
        return all;

        static double Sign(int i, int bit) => (i & bit) == 0 ? 1 : -1;
    }

    /// <summary>
    /// Adds what the corners of the simplex around a point give. Skewing turns the simplices into halves, sixths or parts of a
    /// cube, whose corners are reached from the first by one step along each axis, the longest way first.
    /// </summary>
    private double Sum(ReadOnlySpan<double> point, double skew, double unskew, double reach, Grad[] gradients)
    {
        var n = point.Length;
        Span<int> cell = stackalloc int[n], order = stackalloc int[n];
        // Four long whatever n is, because dot takes four; cleared, so that axes beyond n add
        // nothing.
        Span<double> away = stackalloc double[4], from = stackalloc double[4];
        away.Clear();
        double skewed = 0, unskewed = 0;
        foreach (var x in point)
            skewed += x;
        for (var d = 0; d < n; d++)
        {
            cell[d] = fastfloor(point[d] + skewed * skew);
            unskewed += cell[d];
        }
        // Unskews the cell's first corner and keeps the way from there to the point.
        for (var d = 0; d < n; d++)
            from[d] = point[d] - (cell[d] - unskewed * unskew);
        order.Clear();
        for (var a = 0; a < n; a++)
        {
            // Each pair of axes counts one for the larger offset, which ranks them from 0 to n -
            // 1. On a tie the later axis wins, but in three dimensions the earlier.
            for (var b = a + 1; b < n; b++)
                order[from[a] > from[b] || n == 3 && from[a] == from[b] ? a : b]++;
        }
        var sum = 0.0;
        for (var corner = 0; corner <= n; corner++)
        {
            var left = reach;
            var hash = 0;
            for (var d = n - 1; d >= 0; d--)
            {
                // Corner 0 steps along no axis, corner n along all. With from (0.5, 0.1) the order
                // is (1, 0), so corner 1 is (1, 0) and corner 2 is (1, 1).
                var step = order[d] >= n - corner ? 1 : 0;
                away[d] = from[d] - step + corner * unskew;
                left -= away[d] * away[d];
                // The index is at most 255 + 1 + 255 = 511, the last of perm.
                hash = perm[(cell[d] & 255) + step + hash];
            }
            if (left > 0)
                sum += left * left * left * left * dot(gradients[hash % gradients.Length], away[0], away[1], away[2], away[3]);
        }
        return sum;
    }
}
