/*
 * Covers the smaller value types and helpers: tolerant comparison, colours, name hashes,
 * smoothing, curves, gradients and random numbers. The tests share no state and can be read in any
 * order. Most compare with values worked out by hand, and theories list the edge cases as rows.
 * Where a result is rounded the tolerance is given; where none is given the result has to match
 * exactly.
 */
using System.Linq;
using Xunit;

namespace Brimhold.Engine.Tests;

public sealed class ValueTests
{
    /// <summary>
    /// The operators == and != allow a difference of about 1e-5, while Equals is exact. Normalized
    /// uses a similar limit: a vector of length 1e-5 becomes zero, one of 2e-5 gets length 1.
    /// </summary>
    [Fact]
    public void VectorsAreSameWithinRoundingButEqualOnlyExactly()
    {
        var a = new Vector3(1, 2, 3);
        Assert.True(a == new Vector3(1, 2, 3 + 9e-6f));
        Assert.False(a.Equals(new Vector3(1, 2, 3 + 9e-6f)));
        Assert.True(a != new Vector3(1, 2, 3 + 1.1e-5f));
        Assert.Equal(default, new Vector3(1e-5f, 0, 0).Normalized);
        Assert.Equal(1, new Vector3(2e-5f, 0, 0).Normalized.x);
    }

    /// <summary>
    /// The allowed difference grows with the numbers: 0.0005 passes at 1000, whereas next to 0 even
    /// 1e-38 is too much.
    /// </summary>
    [Theory]
    [InlineData(0, 0, true)]
    [InlineData(0, 1e-44f, true)]
    [InlineData(0, 1e-38f, false)]
    [InlineData(1000, 1000.0005f, true)]
    [InlineData(1000, 1000.002f, false)]
    public void ApproximatelyFollowsTheSizeOfTheNumbers(float a, float b, bool same) => Assert.Equal(same, Maths.Approximately(a, b));

    /// <summary>
    /// Short forms double each digit, so F80 is FF, 88, 00, and a fourth digit is the alpha. Names
    /// ignore case, but hex needs the leading #. Text that can't be read, null included, returns
    /// false and gives white.
    /// </summary>
    [Theory]
    [InlineData("#FF8000", true, 255, 128, 0, 255)]
    [InlineData("#ff800040", true, 255, 128, 0, 64)]
    [InlineData("#F80", true, 255, 136, 0, 255)]
    [InlineData("Orange", true, 255, 165, 0, 255)]
    [InlineData("green", true, 0, 128, 0, 255)]
    [InlineData("FF8000", false, 255, 255, 255, 255)]
    [InlineData("#FF80", true, 255, 255, 136, 0)]
    [InlineData("#FF800", false, 255, 255, 255, 255)]
    [InlineData("#GG8000", false, 255, 255, 255, 255)]
    [InlineData("", false, 255, 255, 255, 255)]
    [InlineData(null, false, 255, 255, 255, 255)]
    public void ColoursParse(string? text, bool valid, byte r, byte g, byte b, byte a)
    {
        Assert.Equal(valid, Color.TryParse(text, out var color));
        Assert.Equal(new Color32(r, g, b, a), (Color32)color);
    }

    [Fact]
    public void ColoursRoundToTheEvenByteAndBack()
    {
        // Halves go to the even neighbour: 127.5 becomes 128, but 2.5 becomes 2. Values outside 0
        // to 1 are clamped, so -3 gives 0 and 8 gives 255.
        Assert.Equal(new Color32(128, 2, 0, 255), (Color32)new Color(127.5f / 255, 2.5f / 255, -3, 8));
        foreach (var k in Enumerable.Range(0, 256))
        {
            Color c = new Color32((byte)k, 0, 0);
            Assert.Equal(k / 255f, c.r);
            Assert.Equal(k, ((Color32)c).r);
        }
        // No leading #, and the alpha comes last, so a # has to be put in front before TryParse
        // will take it.
        Assert.Equal("FF800040", ((Color)new Color32(255, 128, 0, 64)).ToHtml());
    }

    /// <summary>
    /// These are the published values of 32-bit FNV-1a. Hashes that have been stored would no
    /// longer match if the function changed.
    /// </summary>
    [Theory]
    [InlineData("", 0x811C9DC5)]
    [InlineData("a", 0xE40C292C)]
    [InlineData("foobar", 0xBF9CF968)]
    public void NameHashesAreTheWellKnownOnes(string name, uint hash) => Assert.Equal(hash, NameHash.Of(name));

    [Theory]
    [InlineData("Grün")]
    [InlineData("名字🏰x")]
    public void NameHashesWorkOnUtf8(string name)
    {
        // A plain FNV-1a over the UTF-8 bytes to compare with; the literal makes this a uint, so
        // the multiplication wraps round at 32 bits.
        var hash = 2166136261;
        foreach (var b in System.Text.Encoding.UTF8.GetBytes(name))
            hash = (hash ^ b) * 16777619;
        Assert.Equal(hash, NameHash.Of(name));
    }

    [Fact]
    public void SmoothingArrivesWithoutSwingingOverWhateverTheFrameRate()
    {
        float coarse = 0, fine = 0, coarseSpeed = 0, fineSpeed = 0, last = 0;
        for (var i = 0; i < 100; i++)
        {
            coarse = Maths.SmoothDamp(coarse, 10, ref coarseSpeed, 0.3f, 0.04f);
            // Four steps of 0.01 against one of 0.04: both must be at nearly the same place after
            // each round.
            for (var j = 0; j < 4; j++)
                fine = Maths.SmoothDamp(fine, 10, ref fineSpeed, 0.3f, 0.01f);
            Assert.Equal(fine, coarse, 1e-3f);
            // Never back and never beyond the target, but for rounding.
            Assert.InRange(coarse, last, 10.0001f);
            last = coarse;
        }
        Assert.Equal(10, coarse, 1e-3f);

        float speed = 0;
        // At a maximum speed of 5, a step of 0.1 seconds can cover 0.5 at most.
        Assert.InRange(Maths.SmoothDamp(0, 1000, ref speed, 0.3f, 0.1f, maxSpeed: 5), 0, 0.5f);
    }

    [Fact]
    public void CurvesPassThroughTheirKeysAndFollowTheirTangents()
    {
        // Given out of order on purpose.
        var curve = new Curve(new CurveKey(2, 4, 0, 0), new CurveKey(0, 0, 1, 1), new CurveKey(4, 0, 0, 0));
        Assert.Equal([0, 2, 4], curve.Keys.ToArray().Select(k => k.time));
        Assert.Equal(4, curve.Evaluate(2));
        // Just after the first key the curve follows its outgoing tangent of 1.
        Assert.Equal(0.001f, curve.Evaluate(0.001f), 1e-5f);
        // Half way between the keys at 0 and 2, the values give 4 / 2 = 2 and the tangent of 1
        // adds 1 * 2 / 8 = 0.25.
        Assert.Equal(2 + 0.25f, curve.Evaluate(1), 1e-5f);
        // A curve without keys is 0 everywhere, and one with a single key keeps that key's value.
        Assert.Equal(0, new Curve().Evaluate(3));
        Assert.Equal(7, new Curve(new CurveKey(1, 7)).Evaluate(-5));
    }

    /// <summary>
    /// The line's value equals its time from 0 to 10. Repeat starts again, so 12 gives 2 and -1
    /// gives 9. Mirror runs back and forth: 12 gives 8, and 23 is 3 into the third pass, which runs
    /// forward again.
    /// </summary>
    [Theory]
    [InlineData(CurveEnd.Hold, -1, 0)]
    [InlineData(CurveEnd.Hold, 12, 10)]
    [InlineData(CurveEnd.Repeat, 12, 2)]
    [InlineData(CurveEnd.Repeat, -1, 9)]
    [InlineData(CurveEnd.Mirror, 12, 8)]
    [InlineData(CurveEnd.Mirror, -1, 1)]
    [InlineData(CurveEnd.Mirror, 23, 3)]
    public void CurvesGoOnBeyondTheirEnds(CurveEnd end, float time, float value)
    {
        var line = Curve.Linear(0, 0, 10, 10);
        (line.Before, line.After) = (end, end);
        Assert.Equal(value, line.Evaluate(time), 1e-4f);
    }

    [Fact]
    public void KeysOfTheSameTimeAndInfiniteTangentsMakeSteps()
    {
        var jump = new Curve(new CurveKey(0, 1), new CurveKey(1, 1), new CurveKey(1, 5), new CurveKey(2, 5));
        // Of two keys at the same time, the first ends the stretch before it and the second counts
        // from that time on.
        Assert.Equal((1, 5, 5), (jump.Evaluate(0.999f), jump.Evaluate(1), jump.Evaluate(1.5f)));
        // An infinite tangent holds the key's value right up to the next key.
        var hold = new Curve(new CurveKey(0, 1, 0, float.PositiveInfinity), new CurveKey(1, 3));
        Assert.Equal((1, 3), (hold.Evaluate(0.999f), hold.Evaluate(1)));
    }

    [Fact]
    public void GradientsMixColourAndAlphaApart()
    {
        var fire = new Gradient([new(Color.Yellow, 1), new(Color.Red, 0)], [new(1, 0), new(0, 0.5f)]);
        // Colour and alpha have keys of their own: a quarter of the way from red to yellow gives
        // green 0.25, while the alpha is half way from 0 to 0.5 and so 0.5 of 1.
        Assert.Equal(new Color(1, 0.25f, 0, 0.5f), fire.Evaluate(0.25f));
        Assert.Equal(new Color(1, 1, 0, 0), fire.Evaluate(2));
        fire.Mode = GradientMode.Fixed;
        // Fixed takes the next key at or after the time without mixing: yellow from the key at 1,
        // alpha 0 from the key at 0.5.
        Assert.Equal(new Color(1, 1, 0, 0), fire.Evaluate(0.25f));
        Assert.Equal(Color.White, new Gradient().Evaluate(0.5f));
    }

    [Fact]
    public void RandomNumbersKeepToTheirRangesAndCanBeRepeated()
    {
        var source = new RandomSource(42);
        var counts = new int[3];
        for (var i = 0; i < 30000; i++)
            counts[source.Range(-1, 2) + 1]++;
        Assert.All(counts, c => Assert.InRange(c, 9500, 10500));
        Assert.Equal(5, source.Range(5, 5));

        var saved = source.State;
        // Drawn into an array at once; a lazy query would draw new numbers each time it is read.
        float[] first = [.. Enumerable.Range(0, 50).Select(_ => source.Range(-2f, 3f))];
        source.State = saved;
        Assert.Equal(first, Enumerable.Range(0, 50).Select(_ => source.Range(-2f, 3f)));
        Assert.All(first, f => Assert.InRange(f, -2, 3));
        Assert.True(first.Max() - first.Min() > 3);
        Assert.All(Enumerable.Range(0, 500), _ => Assert.InRange(source.InsideUnitSphere.Length, 0, 1.0001f));
        // The span from the lowest to the highest int doesn't fit an int itself, so Range has to
        // work it out in a wider or unsigned type.
        Assert.InRange(source.Range(int.MinValue, int.MaxValue), int.MinValue, int.MaxValue - 1);
    }
}
