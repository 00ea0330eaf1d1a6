/*
 * Compares the script bridge with hand-written Lua calls in both directions. First a loop in Lua
 * calls into C#, then C# raises events that a Lua function receives, with three numbers and with a
 * byte array. Both sides of each comparison make 200,000 calls.
 */
using System;
using Brimhold.Engine;
using Brimhold.Game.ScriptApi;
using Brimhold.Toolkit.Script;

namespace Brimhold.Bench;

/// <summary>How the scripts reach the client and the client the scripts, beside calls written by hand for just this purpose.</summary>
public static class FacadeBench
{
    private const int Calls = 200_000;

    public static void Run()
    {
        using var host = new LuaHost(System.IO.Path.GetTempPath());
        host.AddAssembly(typeof(LuaHelper).Assembly);
        using var byHand = new ByHand();
        // The loop runs inside Lua, so C# enters once and Lua calls out 200,000 times. The local
        // spares each turn a global lookup.
        var plain = byHand.Function("local native = native return function(n) for i = 1, n do native.take(i, 7) end end");
        var ours = (LuaFunction)host.Run("local LuaHelper = cs.LuaHelper return function(n) for i = 1, n do LuaHelper.OnSceneExit(i, 7) end end", "bench")[0]!;
        var loop = ours.As<Action<int>>();
        Measure.Ratio("Lua calls the facade with two numbers", () => loop(Calls), () => byHand.Call(plain, Calls), 51);

        const int id = (int)LuaEventDefine.LUA_GSReceiverProcess;
        const string receiver = "return function(command, sequence, body) end";
        var events = new LuaEventMgr();
        // Both sides compile the same receiver with an empty body, which leaves only the way there
        // to compare.
        events.RegisterFunc(id, (LuaFunction)host.Run(receiver, "bench")[0]!);
        var receive = byHand.Function(receiver);
        Measure.Ratio("an event with three numbers", () =>
        {
            for (var i = 0; i < Calls; i++)
                events.CallFunc(id, (uint)i, (ushort)1, 2);
        }, () =>
        {
            for (var i = 0; i < Calls; i++)
                byHand.Call(receive, i, 1, 2);
        }, 51);
        // One array serves all calls, so its allocation isn't timed.
        var message = new byte[512];
        Measure.Ratio("an event with a message of 512 bytes", () =>
        {
            for (var i = 0; i < Calls; i++)
                events.CallFunc(id, (uint)i, (ushort)1, message);
        }, () =>
        {
            for (var i = 0; i < Calls; i++)
                byHand.Call(receive, i, 1, message);
        }, 51);
    }
}
