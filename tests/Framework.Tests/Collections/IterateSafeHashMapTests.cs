using System;
using System.Collections;
using System.Collections.Generic;
using System.Linq;
using Quarn.Runtime.Collections.Map;
using Xunit;

namespace Brimhold.Framework.Tests.Collections;

public class IterateSafeHashMapTests
{
    private static IterateSafeHashMapImpl<int, string?> Table(int count)
    {
        var table = new IterateSafeHashMapImpl<int, string?>();
        for (var i = 0; i < count; i++)
            table.Add(i, "v" + i);
        return table;
    }

    /// <summary>The keys in the order of a walk during which each step may change the table.</summary>
    private static string Walk(IterateSafeHashMapImpl<int, string?> table, Action<int>? change = null)
    {
        var keys = new List<int>();
        foreach ((var key, _) in table)
        {
            keys.Add(key);
            change?.Invoke(key);
        }
        return string.Join(' ', keys);
    }

    [Fact]
    public void AgreesWithADictionary()
    {
        var random = new Random(5);
        var table = new IterateSafeHashMap<int, int>(10);
        var plain = new Dictionary<int, int>();
        for (var i = 0; i < 20_000; i++)
        {
            var key = random.Next(-300, 300);
            switch (random.Next(5))
            {
                case 0 or 1:
                    Assert.True(table.Add(key, i));
                    plain[key] = i;
                    break;
                case 2 or 3:
                    Assert.Equal(plain.Remove(key), table.Remove(key));
                    break;
                default:
                    Assert.Equal(plain.TryGetValue(key, out var expected), table.TryGetValue(key, out var value));
                    Assert.Equal((expected, expected), (value, table[key]));
                    break;
            }
            if (i % 5000 == 4999)
                table.Clear();
            if (i % 5000 == 4999)
                plain.Clear();
            Assert.Equal(plain.Count, table.Count);
        }
        Assert.Equal(plain.OrderBy(p => p.Key), table.TEnumerable.OrderBy(p => p.Key));
    }

    [Fact]
    public void AWalkGoesOnThroughChanges()
    {
        var table = Table(3);
        Assert.Equal("0 1 2 3", Walk(table, key =>
        {
            if (key == 0)
                table.Add(3, ""); // grows the table
        }));
        Assert.Equal("0 2 3", Walk(table, key =>
        {
            if (key == 0)
                table.Remove(1);
        }));
        Assert.Equal("0 2 3", Walk(table, key =>
        {
            if (key == 2)
                table.Add(9, ""); // takes the free slot behind the walk
        }));
        Assert.Equal("0 9 2 3", Walk(table));
        Assert.Equal("0", Walk(table, _ => table.Clear()));
        table = Table(4);
        Assert.Equal("0 1 2 3", Walk(table, key => table.Remove(key)));
        Assert.True(table.IsEmpty);
    }

    [Fact]
    public void ARefusedKeyLeavesNothingBehind()
    {
        var table = new IterateSafeHashMapImpl<string?, int>(StringComparer.Ordinal); // which takes no null
        Assert.Throws<ArgumentNullException>(() => table.Add(null, 1));
        Assert.Equal((0, false), (table.Count, table.GetEnumerator().MoveNext()));
    }

    [Fact]
    public void FreedSlotsAreTakenLastFirst()
    {
        var table = Table(3);
        table.Remove(1);
        table.Remove(2);
        table.Add(7, null);
        table.Add(8, null);
        Assert.Equal("0 8 7", Walk(table));
        Assert.True(table.ContainsValue(null) && !table.ContainsValue("v1"));
    }

    [Fact]
    public void OpenWalksCanBeEndedAndBegunAnew()
    {
        var table = Table(2);
        using IEnumerator<KeyValuePair<int, string?>> pairs = table.GetEnumerator();
        using var keys = ((IEnumerable<int>)table.Keys).GetEnumerator();
        Assert.True(pairs.MoveNext() && keys.MoveNext());
        table.KillIterators();
        Assert.False(pairs.MoveNext() || keys.MoveNext());
        pairs.Reset();
        Assert.True(pairs.MoveNext());
        Assert.Equal(0, pairs.Current.Key);
    }

    [Fact]
    public void ViewsShowTheTableAndIgnoreWhatDoesNotFit()
    {
        var table = Table(2);
        ICollection<int> keys = table.Keys;
        table.Add(new KeyValuePair<int, string?>(1, "new"));
        Assert.False(table.Remove(new KeyValuePair<int, string?>(1, "v1")) || keys.Remove(1));
        keys.Clear();
        Assert.Same(keys, table.Keys);
        Assert.Equal([0, 1], keys);
        Assert.Equal(["v0", "new"], table.Values);

        IDictionary untyped = table;
        untyped["text"] = "x";
        untyped[5] = 5;
        untyped[6] = "six";
        Assert.Equal((3, "six", null, false), (table.Count, untyped[6], untyped["text"], untyped.Contains("text")));
        var text = "";
        foreach (DictionaryEntry entry in untyped)
            text += entry.Key + "" + entry.Value + " ";
        Assert.Equal("0v0 1new 6six ", text);

        var entries = new DictionaryEntry[3];
        untyped.CopyTo(entries, 0);
        Assert.Equal(6, entries[2].Key);
        untyped.CopyTo(new string[3], 0); // can't hold pairs
        var objects = new object[4];
        untyped.Values.CopyTo(objects, 1);
        Assert.Equal<object?>([null, "v0", "new", "six"], objects);
        Assert.Throws<IndexOutOfRangeException>(() => table.Keys.CopyTo(new int[2], 0));
        Assert.Same(table.SyncRoot, table.Keys.SyncRoot);
    }
}
