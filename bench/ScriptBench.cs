using System;
using Brimhold.Engine;
using KeraLua;

namespace Brimhold.Bench;

/// <summary>Calls between scripts and C# through the binder, against functions written by hand with the Lua library.</summary>
public static class ScriptBench
{
    private const int Calls = 200_000;

    private static readonly KeraLua.LuaFunction AddByHand = state =>
    {
        var lua = Lua.FromIntPtr(state)!;
        lua.PushNumber(lua.ToNumber(1) + lua.ToNumber(2));
        return 1;
    };

    public static double Add(double a, double b) => a + b;

    public static void Run()
    {
        using var host = new LuaHost(System.IO.Path.GetTempPath());
        host.AddAssembly(typeof(ScriptBench).Assembly);
        host.AddAssembly(typeof(LuaHost).Assembly);
        using var lua = new Lua();
        lua.Register("add", AddByHand);
        const string loop = "return function(n) local sum = 0 for i = 1, n do sum = add(i, sum) end return sum end";

        var ours = Function(host, "local add = cs.ScriptBench.Add " + loop);
        lua.DoString("local add = add " + loop);
        lua.SetGlobal("loop");
        Measure.Ratio("Lua calls C#, two numbers", () => ours(Calls), () =>
        {
            lua.GetGlobal("loop");
            lua.PushInteger(Calls);
            lua.PCall(1, 0, 0);
        }, 51);

        var sum = host.Run("return function(a, b, c) return a + b + c end", "bench")[0] as Engine.LuaFunction;
        var call = sum!.As<Func<double, double, double, double>>();
        lua.DoString("function sum(a, b, c) return a + b + c end");
        Measure.Ratio("C# calls Lua, three numbers", () =>
        {
            for (var i = 0; i < Calls; i++)
                call(i, 2, 3);
        }, () =>
        {
            for (var i = 0; i < Calls; i++)
            {
                lua.GetGlobal("sum");
                lua.PushNumber(i);
                lua.PushNumber(2);
                lua.PushNumber(3);
                lua.PCall(3, 1, 0);
                lua.ToNumber(-1);
                lua.Pop(1);
            }
        }, 51);

        var property = Function(host, "local span = cs.TimeSpan(1, 2, 3) return function(n) for i = 1, n do local m = span.Minutes end end");
        Measure.Ratio("Lua reads a property, against a call by hand", () => property(Calls), () =>
        {
            lua.GetGlobal("loop");
            lua.PushInteger(Calls);
            lua.PCall(1, 0, 0);
        }, 51);

        var overloads = Function(host, "local Mathf = cs.Math return function(n) for i = 1, n do Mathf.Max(i, 2.5) end end");
        Measure.Ratio("Lua calls one of 13 overloads, against a call by hand", () => overloads(Calls), () =>
        {
            lua.GetGlobal("loop");
            lua.PushInteger(Calls);
            lua.PCall(1, 0, 0);
        }, 51);

        var vectors = Function(host, "local V = cs.Vector3 return function(n) local v = V(1, 2, 3) for i = 1, n do v = V.Lerp(v, v, 0.5) end end");
        Measure.Ratio("Lua passes two vectors and gets one, against a call by hand", () => vectors(Calls), () =>
        {
            lua.GetGlobal("loop");
            lua.PushInteger(Calls);
            lua.PCall(1, 0, 0);
        }, 51);
    }

    private static Action<int> Function(LuaHost host, string code) => ((Engine.LuaFunction)host.Run(code, "bench")[0]!).As<Action<int>>();
}
