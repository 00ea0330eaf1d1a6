/*
 * Checks the wrappers around Newtonsoft.Json that the SDK reads and writes JSON with. The safe
 * object answers unreadable input with a default or an empty object, while the unsafe one throws
 * for most of it. Most reading tests share the constant Text, which holds a trap for each rule: a
 * key with a dot, a null and a text that looks like a date.
 */
using System;
using System.Linq;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.Extensions;
using ORN.Base.Foundation.ORNObject;
using Xunit;

namespace Brimhold.Sdk.Tests.Foundation;

public class JsonTests
{
    /// <summary>
    /// "a.b" is one key: GetValue takes it whole, whereas GetFiled splits its path at the dots.
    /// </summary>
    private const string Text = """{"data":{"result":true,"n":12,"nothing":null,"at":"2026-01-31T08:00:00+08:00"},"a.b":"whole","list":["x","y"]}""";

    [Fact]
    public void ASafeObjectGivesTheDefaultForWhatCantBeRead()
    {
        var json = ORNJObjectSafe.Parse(Text);
        Assert.True(json.GetFiled("data.result", false));
        Assert.Equal(12L, json.GetFiled("data.n", 0L));
        Assert.Equal("whole", json.GetValue("a.b", ""));
        Assert.Equal(["x", "y"], json.GetFiled<string[]>("list", null)!);
        // Missing, null, a step through a boolean, an array read as a number, and an empty path:
        // all give the default.
        foreach (var path in (string[])["data.missing", "data.nothing", "data.result.x", "list", ""])
            Assert.Equal(7, json.GetFiled(path, 7));
        Assert.Equal("d", json["missing"].ToObject("d"));
        // Null, empty, an array, broken JSON and a second object after the first all become an
        // empty object.
        foreach (var bad in (string?[])[null, "", "[1]", "{", "{} {}"])
            Assert.Equal("{}", ORNJObjectSafe.Parse(bad).ToSimpleString());
    }

    [Fact]
    public void AnUnsafeObjectLetsItsCallerKnow()
    {
        var json = ORNJObjectUnsafe.Parse(Text);
        // A missing path still gives the default here; stepping through a value that is no object
        // throws.
        Assert.Equal(7, json.GetFiled("data.missing", 7));
        Assert.ThrowsAny<Exception>(() => json.GetFiled("data.result.x", 7));
        Assert.ThrowsAny<Exception>(() => json["missing"].ToObject("d"));
        Assert.ThrowsAny<JsonException>(() => ORNJObjectUnsafe.Parse("[1]"));
    }

    [Fact]
    public void TextsThatLookLikeDatesComeBackUnchanged()
    {
        var json = ORNJObjectSafe.Parse(Text);
        Assert.Equal("2026-01-31T08:00:00+08:00", json.GetFiled("data.at", ""));
        // The date must also survive the conversion of a nested object, not just the first parse.
        Assert.Equal("2026-01-31T08:00:00+08:00", json["data"].ToObject<ORNJObject>(null)!.GetValue("at", ""));
        Assert.Equal(Text, json.JObject!.ToSimpleString());
    }

    [Fact]
    public void WritingAPathMakesTheWayOnlyWhenForced()
    {
        var json = new ORNJObjectSafe();
        // Without force a missing parent stops the write, and nothing is left half made.
        json.SetFiled("a.b.c", 1, false);
        Assert.Equal("{}", json.ToSimpleString());
        json.SetFiled("a.b.c", 1, true);
        // The path now leads through the number at "c"; this must not throw.
        json.SetFiled("a.b.c.d", 1, true);
        json.Add("z", 1);
        json.Add("a", JValue.CreateNull());
        // Replaces the number stored under "z" and keeps its place in the order.
        json.AddArray("z", ["one two"]);
        Assert.Equal("""{"a":null,"z":["one two"]}""", json.JObject!.ToSimpleString());
    }

    [Fact]
    public void ArraysReadJsonThatIsNone()
    {
        var array = ORNJArraySafe.Parse("""[{"n":1},2]""");
        // The 2 converts to an empty object and not to null, or the result would be -1 instead of
        // 0.
        Assert.Equal([1, 0], array.Select(item => item.ToObject<ORNJObject>(null)?.GetValue("n", 0) ?? -1));
        Assert.Equal(("2", ""), (array.GetString(1), array.GetString(2)));
        var none = ORNJArraySafe.Parse("""{"n":3}""");
        Assert.Empty(none);
        // An object parsed as an array counts no items but still hands out its content.
        Assert.Equal((0, 3), (none.Count, none.ToObject<ORNJObject>(null)!.GetValue("n", 0)));
        Assert.ThrowsAny<JsonException>(() => ORNJArraySafe.Parse("no JSON"));
    }
}
