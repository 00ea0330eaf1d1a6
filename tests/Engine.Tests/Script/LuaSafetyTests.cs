using System;
using System.Diagnostics;
using System.IO;
using System.Linq;
using Xunit;

namespace Brimhold.Engine.Tests;

/// <summary>Scripts are downloaded: whatever they do, they stay below their folder and leave the process alive.</summary>
public sealed class LuaSafetyTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("brimhold-lua-").FullName;
    private readonly LogLines log = new();
    private readonly LuaHost host;

    public LuaSafetyTests()
    {
        host = new LuaHost(folder);
        host.AddAssembly(typeof(LuaHost).Assembly);
        host.AddAssembly(typeof(Sample).Assembly);
        host.Set("native", (Func<int, int>)(n => n + 1));
        host.Set("outside", folder + ".outside");
    }

    public void Dispose()
    {
        host.Dispose();
        log.Dispose();
        Directory.Delete(folder, true);
    }

    private string Eval(string code) =>
        string.Join(" ", host.Run($"local Sample, sql = cs.Sample, require('lsqlite3')\n{code}", "test").Select(v => v ?? "nil"));

    [Theory]
    // Other files through a database: by a bound name, a computed one, a copy, and the temporary files of the whole process.
    [InlineData("sql.open('a.db'):exec('attach ? as x', outside)")]
    [InlineData("""sql.open('a.db'):exec("attach '" .. outside .. "' || '' as x")""")]
    [InlineData("""sql.open('a.db'):exec("vacuum into '" .. outside .. "'")""")]
    [InlineData("""sql.open('a.db'):exec("pragma Temp_Store_Directory = '/'")""")]
    [InlineData("sql.open('a.db'):exec('select load_extension(?)', outside)")]
    // A file that is mapped into memory must not be shortened under the process.
    [InlineData("sql.open('a.db'):exec('pragma mmap_size = 100000000')")]
    // The runtime behind a delegate, and delegates made of an address.
    [InlineData("return native.Method")]
    [InlineData("return native.Target")]
    [InlineData("return native:DynamicInvoke({ 1 })")]
    [InlineData("return cs.Judge.CreateDelegate")]
    [InlineData("return cs.Judge(Sample(), 0)")]
    [InlineData("return cs.PinnedArray(cs.int)(4).Address")]
    [InlineData("return cs.Exception('x').TargetSite")]
    [InlineData("return cs.Bundle.Open(outside)")]
    [InlineData("cs.SoundBanks.Packages = { outside }")]
    [InlineData("return cs.WebHosts")]
    // Loops inside the library, where no script can be stopped.
    [InlineData("table.move({}, 1, math.maxinteger - 1, 2)")]
    [InlineData("string.rep('x', 1 << 40)")]
    public void AWayOutIsShut(string code)
    {
        Assert.Throws<LuaException>(() => Eval(code));
        Assert.False(File.Exists(folder + ".outside"));
    }

    [Theory]
    // Functions that were replaced can't be had from the stack, not even while they call back.
    [InlineData("return debug.getinfo(1, 'fl').func, debug.getinfo(1).func, debug.getinfo(1).currentline", "nil nil 2")]
    [InlineData("local f load(function() for i = 1, 5 do f = f or (debug.getinfo(i, 'f') or {}).func end end) return f", "nil")]
    // Nothing that scripts replace is used by the binder, and nobody can pass a table off as a type or a structure.
    [InlineData("local seen string.gsub = function() seen = true return '' end string.format = string.gsub local v = cs.Vector2(1, 2) + cs.Vector2(1, 2) return seen, v.x", "nil 2")]
    [InlineData("local x = setmetatable({}, { __record = 0, __type = 0 }) return Sample.Which(x, 1), (pcall(Sample.NameOf, x, 1))", "LuaTable 1 False")]
    // What belongs to a database that tidies up or works beside another one still does.
    [InlineData("""local a = sql.open('a.db') a:exec("attach ':memory:' as x; attach '' as y; create table x.t (n)") a:exec('vacuum') return 1""", "1")]
    // The index of a write-ahead log is a file that scripts can shorten. Mapped, it would take the process along.
    [InlineData("""
        local a, b = sql.open('w.db'), sql.open('w.db')
        a:exec('pragma journal_mode = wal; create table t (n); insert into t values (1)')
        local index = io.open('w.db-shm', 'w') index:close()
        for i = 1, 100 do b:exec('insert into t values (2)') end
        for row in a:rows('select count(*) from t') do return row[1] end
        """, "101")]
    [InlineData("return native(2), #string.rep('', 1 << 60), string.rep('ab', 2, '-')", "3 0 ab-ab")]
    public void ScriptsGetNoFurtherThanTheyShould(string code, string results) => Assert.Equal(results, Eval(code));

    [Theory]
    [InlineData("while true do end")]
    [InlineData("local function again() return again() end again()")]
    [InlineData("while true do pcall(function() while true do end end) end")]
    [InlineData("while true do Sample.Total = 0 end")]
    [InlineData("coroutine.wrap(function() while true do end end)()")]
    [InlineData("while true do coroutine.resume(coroutine.create(function() while true do end end)) end")]
    [InlineData("sql.open('a.db'):exec('with recursive c(x) as (select 1 union all select x + 1 from c) select count(*) from c')")]
    // Each call fails at the end of the stack, is logged, and goes on with two more.
    [InlineData("local s = Sample() s:add_Changed(function() s:Raise('', 1) s:Raise('', 1) end) s:Raise('', 1) return 1")]
    public void WhatNeverEndsIsStoppedWithATrace(string code)
    {
        host.watch.Patience = 0.3;
        var clock = Stopwatch.StartNew();
        Assert.Contains("test:2: in ", Assert.Throws<LuaException>(() => Eval(code)).Message);
        Assert.InRange(clock.Elapsed.TotalSeconds, 0, 60);
        Assert.InRange(log.Errors.Length, 0, 5);

        // The next call has its own time, also in coroutines, and others that were asleep go on.
        Assert.Equal("3", Eval("local f = coroutine.wrap(function() coroutine.yield(1) return 2 end) return f() + f()"));
    }

    /// <summary>It may come in every frame, and looking for the other end of a million levels takes seconds.</summary>
    [Fact]
    public void TheTraceOfAnEndlessRecursionIsShort()
    {
        host.watch.Patience = 100; // for a busy machine, which takes long to get to the end of the stack
        var message = Assert.Throws<LuaException>(() => Eval("local function dig()\ndig()\nend\ndig()")).Message;
        Assert.StartsWith("test:3: stack overflow", message);
        Assert.Equal(10, message.Split("\n\ttest:3: in ").Length - 1);
    }

    [Fact]
    public void FilmsFromAnywhereAreNotForScripts()
    {
        using var stage = new Stage();
        Assert.Throws<LuaException>(() => Eval("cs.GameObject('x'):AddComponent(cs.VideoPlayer).Address = outside"));
        Assert.Equal("False", Eval("return cs.GameObject('x'):AddComponent(cs.VideoPlayer).IsPlaying"));
        File.WriteAllText(folder + "/film", "");
        Eval("""
            local film = cs.GameObject('x'):AddComponent(cs.VideoPlayer)
            cs.JsonMap.Fill('{"address":"' .. outside:gsub('.outside$', '/film') .. '"}', film)
            film:Play()
            """);
        stage.Until(() => log.Errors.Length > 0);
        Assert.Contains("there is no such file", log.Errors[0]);
    }

    [Fact]
    public void GameTimeThatFliesLeavesTheFramesAlone()
    {
        using var stage = new Stage();
        var clock = Stopwatch.StartNew();
        Eval("cs.Time.Scale = 1e30");
        stage.Frame();
        Eval("cs.Time.Scale = 1");
        Assert.InRange(clock.Elapsed.TotalSeconds, 0, 60);
    }

    [Fact]
    public void ALongStayInCSharpIsNoFaultOfTheScript()
    {
        host.watch.Patience = 0.3;
        host.Set("load", (Action)(() => System.Threading.Thread.Sleep(1000)));
        Assert.Equal("1", Eval("load() return 1"));
    }
}
