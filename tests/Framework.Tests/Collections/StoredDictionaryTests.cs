using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using Quarn.Runtime.Collections;
using Xunit;

namespace Brimhold.Framework.Tests.Collections;

public sealed class Palette : Behaviour
{
    public CharIntDictionary signs = [];
    public StringColorArrayDictionary colors = [];
    public StringObjectDictionary parts = [];
}

public class StoredDictionaryTests
{
    [Fact]
    public void AComponentsDictionariesAreCopiedWithIt()
    {
        using var stage = new Stage();
        var palette = new GameObject("a").AddComponent<Palette>();
        palette.signs['7'] = 70;
        palette.colors["warm"] = [Color.Red, Color.White];
        palette.parts["self"] = palette;
        var copy = EngineObject.Copy(palette);
        Assert.Equal((70, Color.White), (copy.signs['7'], copy.colors["warm"][1]));
        Assert.Same(copy, copy.parts["self"]);
        copy.signs['7'] = 1;
        Assert.Equal(70, palette.signs['7']);
    }

    [Theory]
    [InlineData("""{"_keys":["a","b","a"],"_values":["1","2","3"]}""", "a3 b2")]
    [InlineData("""{"_keys":["a","b","a"],"_values":["1","2"]}""", "old0")]
    [InlineData("""{"_keys":["a"]}""", "old0")]
    [InlineData("""{"_keys":[],"_values":[]}""", "")]
    public void StoredPairsReplaceTheOldOnesWhenTheyMatch(string json, string pairs)
    {
        var map = new StringStringDictionary { ["old"] = "0" };
        JsonMap.Fill(json, map);
        Assert.Equal(pairs, string.Join(' ', map.Select(p => p.Key + p.Value)));
        Assert.Equal(pairs, string.Join(' ', JsonMap.FromJson<StringStringDictionary>(JsonMap.ToJson(map)).Select(p => p.Key + p.Value)));
    }

    [Fact]
    public void CopyFromReplacesEverything()
    {
        var map = new SerializableDictionary<string, int>(new Dictionary<string, int> { ["a"] = 1 });
        map.CopyFrom(new Dictionary<string, int> { ["b"] = 2 });
        Assert.Equal(["b"], map.Keys);
        map.CopyFrom(map);
        Assert.Empty(map);
    }
}
