/*
 * Runs small Lua scripts in a LuaHost and checks how values, calls, errors and object lifetimes
 * cross between C# and Lua. Most tests go through Eval, which makes Sample known to the script and
 * turns the results into one string to compare; others use Run, Set and Get to pass tables,
 * functions and delegates directly. The later tests let both garbage collectors run, since an
 * object held by a script is kept alive from two sides. The constructor gives each test a host
 * with its own folder, and Dispose takes them down again.
 */
using System;
using System.Collections.Generic;
using System.Globalization;
using System.IO;
using System.Linq;
using System.Runtime.CompilerServices;
using Xunit;

namespace Brimhold.Engine.Tests;

public sealed class LuaHostTests : IDisposable
{
    /// <summary>
    /// Field initializers run before the constructor's body, so the folder exists when NewHost
    /// needs it. xUnit makes a new instance for each test case, which therefore shares neither
    /// files nor globals with another.
    /// </summary>
    private readonly string folder = Directory.CreateTempSubdirectory("brimhold-lua-").FullName;
    private readonly LuaHost host;
    private readonly LogLines log = new();

    public LuaHostTests() => host = NewHost();

    /// <summary>
    /// Scripts find types by name in the assemblies added here: the engine's own and the one that
    /// holds Sample. A test that needs a second interpreter calls this again and gets one over the
    /// same folder.
    /// </summary>
    private LuaHost NewHost()
    {
        var made = new LuaHost(folder);
        made.AddAssembly(typeof(LuaHost).Assembly);
        made.AddAssembly(typeof(Sample).Assembly);
        return made;
    }

    public void Dispose()
    {
        log.Dispose();
        host.Dispose();
        // Comes last, after the host that works in the folder has ended.
        Directory.Delete(folder, true);
    }

    /// <summary>The script's results, each with its kind: 2 is an integer, 2.0 a float.</summary>
    private string Eval(string code) => string.Join(" ", host.Run($"local Sample = cs.Sample\n{code}", "test").Select(Show));

    /// <summary>
    /// A float keeps one to three decimals, so 2.0 stays distinct from the integer 2. Numbers are
    /// written the same way under any system language.
    /// </summary>
    private static string Show(object? value) => value switch
    {
        null => "nil",
        double d => d.ToString("0.0##", CultureInfo.InvariantCulture),
        _ => Convert.ToString(value, CultureInfo.InvariantCulture)!,
    };

    /// <summary>
    /// Each case pairs a script with the text of its results. Out parameters come back after the
    /// return value, as in "False 3" for TryHalf(7). Lists count from 0 as in C#, so pairs yields
    /// "05 16 27" for 5, 6 and 7. A structure is handed over as a copy: p.x = 9 leaves s.place.x at
    /// 1.0 until p is assigned back. An integer goes to the int variant if it fits, and 1 &lt;&lt;
    /// 40 goes to long.
    /// </summary>
    [Theory]
    [InlineData("return Sample.Add(1, 2.5)", "3.5")]
    [InlineData("return Sample.Limit, Sample.Total", "12 0")]
    [InlineData("Sample.Total = 4 local t = Sample.Total Sample.Total = 0 return t", "4")]
    [InlineData("local s = Sample() s.name = 'ä' return s.name, s.colour, s.Big", "ä 7 9223372036854775807")]
    [InlineData("return Sample.Which(1), Sample.Which(1 << 40), Sample.Which(1.0), Sample.Which('x')", "int 1 long 1099511627776 double 1 string x")]
    [InlineData("return Sample.Which(cs.Vector3(4)), Sample.Which(print), Sample.Which(nil, 3), Sample.Which(2.0, 1)", "vector 4 function null 3 Double 1")]
    [InlineData("return Sample.Optional('a'), Sample.Optional('a', nil, 0), Sample.Optional('a', 1, cs.Colour.Red)", "a 5 Green a 5 Red a 1 Red")]
    [InlineData("return Sample.Join('-', 1, 2.5, 'x', true)", "1-2.5-x-True")]
    [InlineData("return Sample.TryHalf(7)", "False 3")]
    [InlineData("return Sample.Divide(17, 5)", "3 2")]
    [InlineData("return Sample.NameOf(cs.Vector3, 2)", "Vector3Vector3")]
    [InlineData("local b = Sample.Reverse('a\\0b') return #b, b:byte(1, 3)", "3 98 0 97")]
    [InlineData("return Sample.Sum({1, 2, 3}), Sample.Sum({})", "6 0")]
    [InlineData("local s = Sample() return #s.Numbers, s.Numbers[0], s.Ages.ann, s.Ages.bob, s.Ages.Count", "3 5 30 nil 1")]
    [InlineData("local s, t = Sample(), {} for i, n in pairs(s.Numbers) do t[#t + 1] = i .. n end return table.concat(t, ' ')", "05 16 27")]
    [InlineData("for colour, price in pairs(Sample().Prices) do return colour, price end", "7 4")]
    [InlineData("local s = Sample() s.rule = function(n) return n * 2 end return s.rule(21)", "42")]
    [InlineData("local s = Sample() local p = s.place p.x = 9 local before = s.place.x s.place = p return before, s.place.x", "1.0 9.0")]
    [InlineData("local v = (cs.Vector3(1, 2, 3) + cs.Vector3.Up) * 2 return v.x, v.y, v.Length > 7, v == cs.Vector3(2, 6, 6)", "2.0 6.0 True True")]
    [InlineData("return cs.Vector3.Dot({x = 1}, {x = 3, y = 5})", "3.0")]
    // As in C#: opaque unless it says how much, and clear without any numbers.
    [InlineData("return cs.Color(1, 0, 0).a, cs.Color(0, 0, 0).a, cs.Color(1, 1, 1, 0).a, cs.Color().a, cs.Vector4(1, 2, 3).w", "1.0 1.0 0.0 0.0 0.0")]
    [InlineData("return Sample.Square(3).Area, pcall(function() return Sample.Square(3).Secret end)", "9.0 False test:2: Hidden has no readable member 'Secret'")]
    [InlineData("return cs.TimeSpan.FromSeconds(90).TotalMinutes", "1.5")]
    // What a structure has only from its base types.
    [InlineData("local a, b = Sample.Between(1, 2), Sample.Between(1, 2) return tostring(a), a == b, a == Sample.Between(1, 3)", "Brimhold.Engine.Tests.Interval True False")]
    [InlineData("local l = cs.List(cs.Vector3)() l:Add({x = 5}) return l.Count, l[0].x", "1 5.0")]
    public void ScriptsUseMembersByName(string code, string results) => Assert.Equal(results, Eval(code));

    /// <summary>
    /// The messages name the member and count arguments from 1, and suggest a name only where a
    /// similar one exists: Optionel leads to Optional, Missing to nothing. A missing argument is
    /// refused before the call, whereas a null that the C# method itself stumbles over is reported
    /// with its exception type.
    /// </summary>
    [Theory]
    [InlineData("Sample.Fail('no gold')", "Fail: no gold (InvalidOperationException)")]
    [InlineData("Sample.Add(1, {})", "Add: argument 2: number expected, got table")]
    [InlineData("Sample.Sum({1.5})", "Sum: argument 1: item 1: 32-bit integer expected, got a float")]
    [InlineData("Sample().Raise('x', 1)", "Raise: call it with ':' (Sample expected, got string)")]
    [InlineData("return Sample.Missing", "Sample has no static member 'Missing'")]
    [InlineData("return cs.Nothing", "there is no type 'Nothing'")]
    [InlineData("return cs.Vector3(1, 2, 3).X", "Vector3 has no readable member 'X'; there is x")]
    [InlineData("return Sample.Optionel", "Sample has no static member 'Optionel'; there is Optional")]
    [InlineData("return cs.Vectr3", "there is no type 'Vectr3'; there are Vector3, Vector2, Vector4")]
    [InlineData("cs.Vector3(1, 2, 3):Set(1)", "Vector3 has no readable member 'Set'")]
    [InlineData("Sample.Which(true)", "no variant takes (boolean), only (integer value), (integer value), (number value), (string value), (Vector3 value), (function value) and 1 more")]
    [InlineData("Sample.NameLength()", "NameLength: argument 1: Sample expected, got nothing")]
    [InlineData("Sample.NameLength(nil, 2)", "NameLength: argument 1: Sample expected, got nothing")]
    [InlineData("local one = Sample() one.name = nil Sample.NameLength(one)", "NameLength: Object reference not set to an instance of an object. (NullReferenceException)")]
    [InlineData("Sample.Paint(256)", "Paint: argument 1: Byte expected, got number")]
    [InlineData("cs.MainThread.Post(nil)", "Post: argument 1: function expected, got nothing")]
    [InlineData("Sample().rule = 5", "rule: argument 1: function expected, got number")]
    public void AFailureInCSharpIsAnErrorOfTheScript(string code, string message)
    {
        // Caught by the script, the error is a plain value that can be returned.
        Assert.EndsWith($"test:2: {message}", Eval($"local ok, e = pcall(function() {code} end) return e"));
        // Uncaught it reaches whoever ran the script, with the place and the trace.
        var error = Assert.Throws<LuaException>(() => Eval(code));
        Assert.StartsWith($"test:2: ", error.Message);
        Assert.Contains("stack traceback", error.Message);
    }

    [Fact]
    public void TheSameFunctionIsTheSameListener()
    {
        var sample = new Sample();
        host.Set("sample", sample);
        Eval("""
            heard = {}
            function listen(what, value) heard[#heard + 1] = what .. value end
            sample:add_Changed(listen)
            """);
        // The delegate made for listen must survive both collectors while the event holds it.
        GC.Collect();
        GC.WaitForPendingFinalizers();
        host.Tick();
        host.CollectGarbage();
        sample.Raise("a", 1);
        sample.Raise("b", 0.5f);
        Assert.Equal("a1.0 b0.5", Eval("return table.concat(heard, ' ')"));
        // Removing a delegate that equals none of the listeners does nothing in C#, so the count
        // reaches 0 only if the same function yields an equal delegate both times.
        Eval("sample:remove_Changed(listen)");
        Assert.Equal(0, sample.CountListeners());
        Assert.Equal("True", Eval("local s = Sample() s.rule = math.abs return s.rule == math.abs"));
    }

    [Fact]
    public void AFunctionFitsADelegateOfAnySignature()
    {
        // The function returns three values: the delegate's result, then the ref and the out
        // parameter. 2.5 // 1 is 2.0, plus 5 is 7.0, and | 0 turns that into the integer 7.
        host.Run("function judge(name, place, points) return name == 'ann', points + place.x // 1 | 0, 'because' end", "test");
        var judge = host.Get<Judge>("judge")!;
        var points = 5;
        Assert.True(judge("ann", new Vector3(2.5f, 0, 0), ref points, out var reason));
        Assert.Equal((7, "because"), (points, reason));
        Assert.Null(host.Get<Judge>("missing"));
    }

    [Fact]
    public void CallsSurviveCoroutinesCollectionsAndEndlessRecursion()
    {
        // The sum of 1 to 1000 is 500500. Each number passes through a callback that runs the
        // collector while C# is waiting for it, inside a coroutine that then yields. The last call
        // of numbers runs past the loop and returns the area. At the end the rule calls Apply
        // without end, which must come back as 0 and leave an "overflow" in the log.
        Assert.Equal("500500 9.0 True", Eval("""
            local sample, sum = Sample(), 0
            sample.rule = function(n) collectgarbage('step') return n end
            local numbers = coroutine.wrap(function()
                for i = 1, 1000 do coroutine.yield(sample.rule(Sample.Add(i, 0) // 1 | 0)) end
                return Sample.Square(3).Area
            end)
            for i = 1, 1000 do sum = sum + numbers() end
            local area = numbers()
            sample.rule = function(n) return sample:Apply(n) end
            return sum, area, sample:Apply(1) == 0
            """));
        Assert.Contains(log.Lines, line => line.Contains("overflow"));

        // Many short-lived objects and functions, with both collectors at work.
        host.Run("function make(i) local s = cs.Sample() s.name = tostring(i) s.rule = function(n) return n + i end return s end", "test");
        var make = host.Get<Func<int, Sample>>("make")!;
        // Each round makes an object with a function of its own. Tick runs every 100 rounds, and
        // the final count below 15000 shows that a good part of the 20000 objects was released
        // along the way.
        for (var i = 0; i < 20000; i++)
        {
            Assert.Equal(i + 1, make(i).rule!(1));
            if (i % 1000 == 0)
                GC.Collect(0);
            if (i % 100 == 0)
                host.Tick();
        }
        Assert.True(host.ObjectCount < 15000);
    }

    [Fact]
    public void AFailingCallbackIsLoggedAndGivesNoResult()
    {
        var broken = host.Run("return function(n) error('broken ' .. n) end", "test")[0] as LuaFunction;
        // Called as a delegate, a failing function logs its error and gives the default of the
        // result type, here 0. Call, below, throws instead.
        Assert.Equal(0, broken!.As<Func<int, int>>()(3));
        Assert.Contains(log.Errors, line => line.StartsWith("test:1: broken 3") && line.Contains("stack traceback"));
        Assert.Throws<LuaException>(() => broken.Call(3));

        // Through three borders: C# calls Lua calls C# calls Lua.
        host.Set("inner", (Func<int, int>)(n => (int)(long)broken.Call(n)[0]!));
        var text = Assert.Throws<LuaException>(() => host.Run("return inner(5)", "outer")).Message;
        Assert.Contains("broken 5", text);
    }

    [Theory]
    [InlineData("return (cs.Vector3(1, 2, 3) + nil).x", "attempt to index a nil value")]
    [InlineData("local v = cs.Vector3(1, 2, 3) - 'x'", "attempt to perform arithmetic on a nil value")]
    public void AFailedSumOfVectorsNamesTheScript(string code, string message) =>
        Assert.StartsWith($"test:2: {message}", Assert.Throws<LuaException>(() => Eval(code)).Message);

    [Fact]
    public void AFunctionThatFailsAllTheTimeLeavesTheLogReadable()
    {
        host.Run("""
            function update(frame) local gone = nil gone.x = frame end
            function judge(what) error('bad ' .. what) end
            function count() return 'many' end
            function list() return cs.List(5) end
            """, "test");
        host.Get<Action>("list")!();
        var (update, judge, count) = (host.Get<Action<int>>("update")!, host.Get<Action<string>>("judge")!, host.Get<Func<int>>("count")!);
        // 3000 failures must leave only the five different messages in the log, in the order of
        // their first appearance. The failure of list comes first because it is called before the
        // loop, and judge counts twice because its two texts differ.
        for (var i = 0; i < 1000; i++)
        {
            update(i);
            judge(i % 2 == 0 ? "sword" : "shield");
            Assert.Equal(0, count());
        }
        // Only the first line of each entry is compared.
        Assert.Equal(["test:4: new: argument 1: type expected, got number", "test:1: attempt to index a nil value (local 'gone')", "test:2: bad sword",
            "test:3: the function's result: 32-bit integer expected, got string", "test:2: bad shield"], log.Errors.Select(line => line.Split('\n')[0]));
    }

    /// <summary>
    /// The listener fails on hearing the printed line. If the report of that failure reached it
    /// again, it would fail and be reported without end; heard must stay 1.
    /// </summary>
    [Fact]
    public void AListenerOfTheLogDoesNotHearOfItsOwnFailure() => Assert.Equal("1", Eval("""
        local heard = 0
        local function listen() heard = heard + 1 error('deaf') end
        cs.EngineLog.add_Logged(listen)
        print('a word')
        cs.EngineLog.remove_Logged(listen)
        return heard
        """));

    [Fact]
    public void TablesAndFunctionsAreReadCalledAndDisposed()
    {
        host.Run("""
            Base = {} Base.__index = Base
            function Base.greet(name) return 'hi ' .. name, 2 end
            thing = setmetatable({ 10, 20, label = 'x', nested = { depth = 1.5 } }, Base)
            """, "test");
        using var thing = host.Get<LuaTable>("thing")!;
        Assert.Equal(2, thing.Length);
        Assert.Equal(20, thing.Get<int>(2));
        Assert.Equal(1.5, thing.Get<LuaTable>("nested")!["depth"]);
        // greet is found through the metatable's __index, not in the table itself. The delegate
        // has one result, so the 2 that greet also returns is dropped.
        Assert.Equal("hi you", thing.Get<Func<string, string>>("greet")!("you"));
        Assert.Null(thing["missing"]);
        // Storing null removes the key, so the entries below lack label. They are sorted because
        // Lua promises no order of traversal.
        thing["label"] = null;
        Assert.Equal(["1", "2", "nested"], thing.Entries().Select(e => e.Key.ToString()).Order());
        // Disposing gives up only the C# side's hold: the global made still refers to the table,
        // and the script can read it afterwards.
        using (var made = host.NewTable())
        {
            made["n"] = 7L;
            host.Set("made", made);
        }
        Assert.Equal("7", Eval("return made.n"));

        var greet = thing.Get<LuaFunction>("greet")!;
        Assert.Equal(["hi me", 2L], greet.Call("me"));
        // Disposing twice must do no harm, and neither call may take the function from the script,
        // which still uses it below.
        greet.Dispose();
        greet.Dispose();
        host.Tick();
        Assert.Throws<ObjectDisposedException>(() => greet.Call("me"));
        Assert.Equal("hi still", Eval("return (thing.greet('still'))"));
    }

    [Fact]
    public void ModulesComeFromLoadersByTheirExactName()
    {
        var asked = new List<string>();
        host.AddLoader(name =>
        {
            asked.Add(name);
            return name == "ui.main.View" ? "\uFEFFlocal name = ... return { name = name }"u8.ToArray() : name == "bad" ? "return ]"u8.ToArray() : null;
        });
        // The loader gets the name with its dots unchanged, and a leading byte order mark must not
        // disturb the parser. The second require returns the same table without asking the loader
        // again, hence the single entry in asked.
        Assert.Equal("ui.main.View True", Eval("local v = require('ui.main.View') return v.name, v == require('ui.main.View')"));
        Assert.Equal(["ui.main.View"], asked);
        Assert.Contains("no script named 'other'", Assert.Throws<LuaException>(() => Eval("require('other')")).Message);
        Assert.Contains("bad:1:", Assert.Throws<LuaException>(() => Eval("require('bad')")).Message);
    }

    /// <summary>
    /// Each line must raise an error. io.open stands without an assert, so it has to raise one
    /// itself, where plain Lua would return nil and a message. load does return nil for a refused
    /// binary chunk, which is why that case needs the assert.
    /// </summary>
    [Theory]
    [InlineData("os.execute('true')")]
    [InlineData("io.popen('ls')")]
    [InlineData("package.loadlib('x', 'y')")]
    [InlineData("require('debug').sethook()")]
    [InlineData("assert(load('\\27Lua'))")]
    [InlineData("io.open('/etc/passwd')")]
    [InlineData("io.open('../x', 'w')")]
    [InlineData("cs.File.ReadAllText('/etc/passwd')")]
    [InlineData("cs.LuaHost('/')")]
    [InlineData("cs.Sample():GetType().Assembly:GetType('System.IO.File')")]
    public void ScriptsStayInTheirFolderAndProcess(string code)
    {
        Assert.Throws<LuaException>(() => Eval(code));
        // After the refusal the host must still work, including files in its own folder.
        Assert.Equal("text", Eval("local f = io.open('own.txt', 'w') f:write('text') f:close() return io.open('own.txt'):read('a')"));
    }

    [Fact]
    public void ObjectsAreReleasedWhenScriptsForgetThem()
    {
        // The object is created in a separate method that is never inlined, so that no local
        // variable of this one keeps it alive.
        var weak = Hold();
        host.Run("kept = nil", "test");
        // Runs twice because Lua frees an object with a finalizer only in the cycle after the one
        // that finalized it.
        host.CollectGarbage();
        host.CollectGarbage();
        GC.Collect();
        GC.WaitForPendingFinalizers();
        Assert.False(weak.IsAlive);
        Assert.Equal(0, host.ObjectCount);

        [MethodImpl(MethodImplOptions.NoInlining)]
        WeakReference Hold()
        {
            var sample = new Sample();
            host.Set("kept", sample);
            host.Set("twin", sample);
            // The same C# object set under two names must be equal for the script.
            Assert.Equal("True", Eval("local same = kept == twin twin = nil return same"));
            return new WeakReference(sample);
        }
    }

    [Fact]
    public void AnEndedInterpreterLeavesTheNextOneAlone()
    {
        var old = NewHost();
        var sample = new Sample();
        old.Set("s", sample);
        old.Run("s.rule = function(n) return n + 1 end old = { s }", "old");
        var table = old.Get<LuaTable>("old");
        // Both interpreters now hold the same object, so ending the old one must not release it
        // for the new one.
        host.Set("s", sample);
        host.Run("keep = s", "new");

        // Asked to end by its own script, it first lets the script return.
        old.Set("finish", (Action)old.Dispose);
        Assert.Equal("after", old.Run("finish() return 'after'", "old")[0]);
        Assert.True(old.IsDisposed);

        // A living function would give 2; one whose interpreter has ended gives the default, 0.
        Assert.Equal(0, sample.rule!(1));
        // Disposing a leftover table, a Tick and the finalizers all come after the end of their
        // interpreter, and must not touch the new one.
        table!.Dispose();
        old.Tick();
        GC.Collect();
        GC.WaitForPendingFinalizers();
        Assert.Equal("sample", host.Run("return keep.name", "new")[0]);
    }

    [Fact]
    public void ADestroyedObjectIsGoneForScripts()
    {
        using var stage = new Stage();
        var thing = new GameObject("thing");
        host.Set("thing", thing);
        Assert.Equal("True thing", Eval("return cs.alive(thing), thing.Name"));
        EngineObject.DestroyNow(thing);
        Assert.Equal("False False", Eval("return cs.alive(thing), cs.alive(nil)"));
        // A destroyed object is passed on as nil, even though the C# reference is not null.
        host.Set("again", thing);
        Assert.Equal("nil", Eval("return again"));
    }

    [Fact]
    public void WhatIsDrawnLaterCanNotBeTakenAway()
    {
        using var stage = new Stage();
        // pcall returns false and the message; select(2, ...) picks the message.
        Assert.EndsWith("SizeOverLife: argument 1: Curve expected, got nothing",
            Eval("return select(2, pcall(function() cs.GameObject('x'):AddComponent(cs.ParticleSystem).SizeOverLife = nil end))"));
        // Here nil is accepted, but the property reads back as something named 'x', the name of
        // the view's own object, and not as nil.
        Assert.Equal("x", Eval("local view = cs.GameObject('x'):AddComponent(cs.ScrollView) view.Viewport = nil return view.Viewport.Name"));
    }

    [Fact]
    public void ADestroyedObjectIsFreedThoughItsListenerNamesIt()
    {
        using var stage = new Stage();
        // Button, listener and script function refer to each other in a ring that crosses between
        // the two collectors, and the global last holds the button besides. Destroying the object
        // has to break this.
        host.Run("""
            function open(button)
                button.Clicked:Add(function() print(button.Name) end)
                last = button
            end
            """, "test");
        var weak = Open();
        // What one collector lets go may free something for the other only in its next run, so
        // they take turns several times.
        for (var i = 0; i < 3; i++)
        {
            host.CollectGarbage();
            GC.Collect();
            GC.WaitForPendingFinalizers();
        }
        Assert.False(weak.IsAlive);
        Assert.Equal("False nil", Eval("return cs.alive(last), cs.GameObject.Find('thing')"));
        Assert.StartsWith("test:1: the object has been destroyed", Assert.Throws<LuaException>(() => host.Run("return last.Name", "test")).Message);

        // Kept out of line so that thing does not live on in the caller's frame. The button is
        // drawn once before it is destroyed, and another frame passes afterwards.
        [MethodImpl(MethodImplOptions.NoInlining)]
        WeakReference Open()
        {
            var thing = new GameObject("thing", typeof(RectTransform), typeof(Button));
            host.Get<Action<Button>>("open")!(thing.GetComponent<Button>()!);
            stage.Frame();
            EngineObject.DestroyNow(thing);
            stage.Frame();
            return new WeakReference(thing);
        }
    }
}
