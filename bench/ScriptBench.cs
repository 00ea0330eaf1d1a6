/*
 * Times calls across the border between Lua and C#, in both directions, through the binder of the
 * script host and through a handwritten counterpart. For calls from Lua, a pair of scripts differs
 * only in how it gets the function or object, and shares the loop. For calls into Lua, both sides
 * run the same function and the loop is in C#. Both hosts live until the end of the run, since the
 * bound delegates and kept references belong to them.
 */
using System;
using Brimhold.Engine;

namespace Brimhold.Bench;

/// <summary>
/// Calls between scripts and C# through the binder. Beside them stands what one would write by hand for just this call:
/// native callbacks and a function kept by reference, without any wrapper object, check or trace.
/// </summary>
public static class ScriptBench
{
    private const int Calls = 200_000;

    public static double Add(double a, double b) => a + b;

    public static void Run()
    {
        using var host = new LuaHost(System.IO.Path.GetTempPath());
        host.AddAssembly(typeof(ScriptBench).Assembly);
        host.AddAssembly(typeof(LuaHost).Assembly);
        using var byHand = new ByHand();

        Compare("Lua calls C#, two numbers",
            "local add = cs.ScriptBench.Add", "local add = native.add",
            "local sum = 0 for i = 1, n do sum = add(i, sum) end");
        // The handwritten object is an empty table, so a read of Minutes misses and goes through
        // __index to the native getter.
        Compare("Lua reads a property",
            "local span = cs.TimeSpan(1, 2, 3)", """
            local getters = { Minutes = native.minutes }
            local span = setmetatable({}, { __index = function(object, name) return getters[name](object) end })
            """,
            "for i = 1, n do local m = span.Minutes end");
        // An integer and a fraction come in together, so the binder has to choose an overload for
        // mixed arguments.
        Compare("Lua calls one of 13 overloads, against one that is alone",
            "local max = cs.Math.Max", "local max = native.add",
            "for i = 1, n do max(i, 2.5) end");
        Compare("Lua passes two vectors and gets one",
            "local V = cs.Vector3 local lerp, v = V.Lerp, V(1, 2, 3)", "local lerp, v = native.lerp, native.vector(1, 2, 3)",
            "for i = 1, n do v = lerp(v, v, 0.5) end");

        const string sum = "return function(a, b, c) return a + b + c end";
        var call = ((LuaFunction)host.Run(sum, "bench")[0]!).As<Func<double, double, double, double>>();
        var reference = byHand.Function(sum);
        Measure.Ratio("C# calls Lua, three numbers", () =>
        {
            for (var i = 0; i < Calls; i++)
                call(i, 2, 3);
        }, () =>
        {
            for (var i = 0; i < Calls; i++)
                byHand.Call(reference, i, 2, 3);
        }, 51);

        void Compare(string what, string ours, string plain, string loop)
        {
            // The setup runs once, when the chunk is run; the function that it returns keeps the
            // locals and gets the number of calls as n, so looking up cs.ScriptBench.Add isn't
            // timed.
            var (a, b) = ($"{ours} return function(n) {loop} end", byHand.Function($"{plain} return function(n) {loop} end"));
            var bound = ((LuaFunction)host.Run(a, "bench")[0]!).As<Action<int>>();
            Measure.Ratio(what, () => bound(Calls), () => byHand.Call(b, Calls), 51);
        }
    }
}
