/*
 * Checks how JsonMap fills existing objects, makes new ones from text and writes them back. The
 * small private types below start with values other than their types' defaults, so a test can tell
 * a field that was left alone from one that was cleared. Fill is tried on classes and on boxed
 * structs, with partial, oversized and broken input.
 */
using System;
using System.Collections.Generic;
using Xunit;

namespace Brimhold.Engine.Tests.Assets;

public sealed class JsonMapTests
{
    /// <summary>
    /// Has no member for 0; in JSON its members are written as their numbers.
    /// </summary>
    private enum Side
    {
        Left = 1,
        Right = 4,
    }

    private struct Point
    {
        public short x;
        public Vector3 at;
        public Color32 shade;
        public Color tint;
        public string label;
    }

    private sealed class Part
    {
        public int Number = 7;
        public string Name = "part";
    }

    private sealed class Clip
    {
        public float duration = 2;
        public long id;
        public Side side = Side.Left;
        public bool on = true;
        public string text = "first";
        public int[] numbers = [1, 2, 3];
        public List<Part> parts = [new Part(), new Part()];
        public Part? own = new() { Number = 9 };
        public Curve curve = new();
        [NotStored] public int counter = 5;
        /// <summary>
        /// Private and without a mark, so the text can't reach it and it isn't written either.
        /// </summary>
        private int secret = 6;

        public int Secret => secret;
    }

    [Fact]
    public void TextNamesWhatChangesAndLeavesTheRest()
    {
        var clip = new Clip();
        // The id is 2^53 + 1, which a double can't hold, so it must be read as a whole number. A
        // list is replaced by new elements, hence Name "part" again, while "own" is filled in
        // place and keeps its Number 9. A null leaves the text as it was.
        JsonMap.Fill(
            """{"duration":0.1,"id":9007199254740993,"side":4,"unknown":[{"a":{}}],"parts":[{"Number":1}],"own":{"Name":"x"},"counter":1,"secret":1,"text":null}""",
            clip);

        Assert.Equal(0.1f, clip.duration);
        Assert.Equal(9007199254740993, clip.id);
        Assert.Equal(Side.Right, clip.side);
        Assert.Equal("first", clip.text);
        Assert.Equal([1, 2, 3], clip.numbers);
        Assert.Equal((1, "part"), (Assert.Single(clip.parts).Number, clip.parts[0].Name));
        Assert.Equal((9, "x"), (clip.own!.Number, clip.own.Name));
        Assert.Equal((5, 6), (clip.counter, clip.Secret));
    }

    [Fact]
    public void DataSurvivesTheWayThereAndBackWithoutBlanks()
    {
        var clip = new Clip { duration = 1f / 3, text = "a \"b\"\n€", own = null, numbers = [] };
        clip.curve.SetKeys([new CurveKey(0, 1, 2, 3), new CurveKey(1, 4)]);
        clip.curve.After = CurveEnd.Mirror;

        var json = JsonMap.ToJson(clip);
        var back = JsonMap.FromJson<Clip>(json);

        // The null "own" lies between the checked start and end; the comparison of both texts
        // below covers it.
        Assert.StartsWith("""{"duration":0.33333334,"id":0,"side":1,"on":true,"text":"a \"b\"\n€","numbers":[],"parts":[{"Number":7,"Name":"part"},""", json);
        Assert.EndsWith("""
            "curve":{"keys":[{"time":0,"value":1,"inTangent":2,"outTangent":3},{"time":1,"value":4,"inTangent":0,"outTangent":0}],"before":0,"after":2}}
            """, json);
        Assert.Equal(json, JsonMap.ToJson(back));
        Assert.Equal(clip.duration, back.duration);
        Assert.Equal(clip.curve.Evaluate(0.3f), back.curve.Evaluate(0.3f));
    }

    [Fact]
    public void AWholeNumberTooLongForItsFieldComesAsNearAsItCan()
    {
        var clip = new Clip();
        // 1e20 fits a float, but -1e20 lies below the range of a long and stops at its smallest
        // value.
        JsonMap.Fill("""{"duration":100000000000000000000,"id":-100000000000000000000}""", clip);

        Assert.Equal((1e20f, long.MinValue), (clip.duration, clip.id));
    }

    [Fact]
    public void AColourThatCantBeReadCostsNothingElse()
    {
        using var log = new LogLines();
        object point = new Point { shade = new Color32(1, 2, 3), tint = Color.Red };
        // Both colours are unreadable and keep their values with one error each, and the label
        // after them is still read.
        JsonMap.Fill("""{"shade":"#12","tint":"gren","label":"b"}""", point);
        Assert.Equal((new Color32(1, 2, 3), Color.Red, "b"), (((Point)point).shade, ((Point)point).tint, ((Point)point).label));
        Assert.Equal(2, log.Errors.Length);
    }

    [Fact]
    public void ABoxedValueChangesInItsBox()
    {
        // Must stay an object: passing a Point would box a copy, and the changes would be lost
        // with it.
        object box = new Point { x = 3, label = "kept" };
        // 70000 is above 32767 and stops there; "at" states only y, so x and z stay 0.
        JsonMap.Fill("""{"x":70000,"at":{"y":2}}""", box);

        var point = (Point)box;
        Assert.Equal((short.MaxValue, new Vector3(0, 2, 0), "kept"), (point.x, point.at, point.label));
    }

    /// <summary>
    /// The last case is a whole object with something after it. Since duration must still be 2, the
    /// text has to be checked to its end before anything is written.
    /// </summary>
    [Theory]
    [InlineData("")]
    [InlineData("{\"duration\":")]
    [InlineData("{\"duration\":1} 2")]
    public void BrokenTextIsRefusedAndChangesNothing(string json)
    {
        var clip = new Clip();
        Assert.ThrowsAny<FormatException>(() => JsonMap.Fill(json, clip));
        Assert.Equal(2, clip.duration);
    }

    [Fact]
    public void DataThatLeadsBackToItselfEndsWithAnError()
    {
        var ring = new Ring();
        ring.next = ring;
        Assert.Throws<InvalidOperationException>(() => JsonMap.ToJson(ring));
    }

    private sealed class Ring
    {
        public Ring? next;
    }
}
