using System;
using Brimhold.Engine;
using Brimhold.Toolkit.Script;
using Xunit;

namespace Brimhold.Game.Tests.Script;

public sealed class LuaEventMgrTests : IDisposable
{
    private readonly LuaHost host = new();
    private readonly LuaEventMgr events = new();

    public void Dispose() => host.Dispose();

    private void Register(int id, string body) => events.RegisterFunc(id, (LuaFunction)host.Run($"return function(...) {body} end", "test")[0]!);

    [Fact]
    public void ArgumentsReachTheScriptAsTheyAre()
    {
        host.Run("kinds = {} function note(...) for i = 1, select('#', ...) do local v = select(i, ...) kinds[#kinds + 1] = math.type(v) or type(v) end end", "test");
        Register(8, "note(...) body = select(3, ...)");
        events.CallFunc(8, 4000000000u, (ushort)7, new byte[] { 65, 0, 255 });
        events.CallFunc(8, 1f, 1, true);
        events.CallFunc(8, LuaEventDefine.LUA_STOP, (string?)null, 1L, "x", 0.5, 'c', (object)5, (Action)(() => { }));
        events.CallFunc(8);

        Assert.Equal("integer integer string float integer boolean integer nil integer string float string integer userdata",
            host.Run("return table.concat(kinds, ' ')", "test")[0]);
        events.CallFunc(8, 1u, (ushort)1, new byte[] { 65, 0, 255 });
        Assert.Equal([3L, 255L], host.Run("return #body, body:byte(3)", "test"));
    }

    [Fact]
    public void TheFirstFunctionStaysUntilItIsRemoved()
    {
        Assert.Equal("", events.CallGetStrFunc(34, "en"));
        Assert.Null(events.InvokeFunc(34));
        Register(34, "return 'first ' .. ..., 2");
        Register(34, "return 'second'");
        Assert.Equal("first en", events.CallGetStrFunc(34, "en"));
        Assert.Equal(["first 1", 2L], events.InvokeFunc(34, 1));
        events.UnRegisterFunc(34);
        Register(34, "return ...");
        Assert.Equal([1L, "b", true], events.CallGetFunc3(34, 1, "b", true)!);
        events.RemoveAllListeners();
        Assert.Null(events.GetFunc(34));
    }

    [Fact]
    public void AFailingFunctionGivesNoResultAndIsLogged()
    {
        using var log = new LogLines();
        Register(29, "error('no login scene')");

        events.CallFunc(29);
        Assert.Equal("", events.CallGetStrFunc(29, 1));
        Assert.Null(events.InvokeFunc(29));

        Assert.Contains(log.Lines, l => l.Contains("no login scene"));
    }

    [Fact]
    public void AScriptMayRemoveItsFunctionWhileItRuns()
    {
        host.Set("events", (Action<int>)events.UnRegisterFunc);
        Register(6, "events(6) collectgarbage() count = (count or 0) + 1");

        events.CallFunc(6, 5L);
        events.CallFunc(6, 5L);

        Assert.Equal(1L, host.Get<object>("count"));
    }
}
