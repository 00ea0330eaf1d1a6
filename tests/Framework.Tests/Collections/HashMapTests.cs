using System;
using System.Collections.Generic;
using Brimhold.Framework.Tests.Logging;
using Quarn.Runtime.Collections.Map;
using Xunit;

namespace Brimhold.Framework.Tests.Collections;

public class HashMapTests
{
    [Fact]
    public void KeepsOneValueForEachKey()
    {
        Map<string, string?> map = new HashMap<string, string?>(2);
        Assert.True(map.IsEmpty);
        Assert.True(map.Add("a", "1"));
        Assert.Throws<ArgumentException>(() => map.Add("a", "2"));
        Assert.Equal(("1", 1), (map["a"], map.Count));
        map["a"] = null;
        map["b"] = "3";
        Assert.Equal(2, map.Count);
        Assert.True(map.ContainsValue(null) && map.ContainsValue("3") && !map.ContainsValue("1"));
        Assert.Throws<KeyNotFoundException>(() => map["c"]);
        Assert.False(map.TryGetValue("c", out var none) || map.Remove("c"));
        Assert.Null(none);
        Assert.True(map.Remove("a") && !map.ContainsKey("a"));
        map.Clear();
        Assert.True(map.IsEmpty);
    }

    [Fact]
    public void WalksReportAMissingHandlerAndPassItsFailureOn()
    {
        var map = new HashMap<int, string> { [1] = "a", [2] = "b", [3] = "c" };
        using (var log = new FrameworkLog())
        {
            map.Foreach(null);
            map.ForeachKeys(null);
            map.ForeachValues(null);
            Assert.Equal(
                [
                    "FATAL Foreach 的 KeyValuePairHandler<TKey, TValue> 不能为空",
                    "FATAL ForeachKeys 的 Handler<T> 不能为空",
                    "FATAL ForeachValues 的 Handler<T> 不能为空",
                ],
                log.All);
        }
        var keys = 0;
        var text = "";
        map.Foreach((key, value) => text += key + value);
        map.ForeachKeys(key => keys += key);
        map.ForeachValues(value => text += value);
        Assert.Equal(("1a2b3cabc", 6), (text, keys));

        var calls = 0;
        Assert.Throws<FormatException>(() => map.Foreach((_, _) =>
        {
            if (++calls == 2)
                throw new FormatException();
        }));
        Assert.Equal(2, calls);
    }
}
