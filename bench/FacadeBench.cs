using System;
using Brimhold.Engine;
using Brimhold.Game.Script;
using KeraLua;

namespace Brimhold.Bench;

/// <summary>How the scripts reach the client and the client the scripts, against functions written by hand with the Lua library.</summary>
public static class FacadeBench
{
    private const int Calls = 200_000;

    private static readonly KeraLua.LuaFunction TakeByHand = state =>
    {
        var lua = Lua.FromIntPtr(state)!;
        lua.ToInteger(1);
        lua.ToInteger(2);
        return 0;
    };

    public static void Run()
    {
        using var host = new LuaHost(System.IO.Path.GetTempPath());
        host.AddAssembly(typeof(LuaHelper).Assembly);
        using var lua = new Lua();
        lua.Register("take", TakeByHand);
        lua.DoString("local take = take function loop(n) for i = 1, n do take(i, 7) end end");
        var ours = (Engine.LuaFunction)host.Run("local LuaHelper = cs.LuaHelper return function(n) for i = 1, n do LuaHelper.OnSceneExit(i, 7) end end", "bench")[0]!;
        var loop = ours.As<Action<int>>();
        Measure.Ratio("Lua calls the facade with two numbers", () => loop(Calls), () =>
        {
            lua.GetGlobal("loop");
            lua.PushInteger(Calls);
            lua.PCall(1, 0, 0);
        }, 51);

        const int id = (int)LuaEventDefine.LUA_GSReceiverProcess;
        var events = new LuaEventMgr();
        events.RegisterFunc(id, (Engine.LuaFunction)host.Run("return function(command, sequence, body) end", "bench")[0]!);
        lua.DoString("function receive(command, sequence, body) end");
        var message = new byte[512];
        Measure.Ratio("an event with three numbers", () =>
        {
            for (var i = 0; i < Calls; i++)
                events.CallFunc(id, (uint)i, (ushort)1, 2);
        }, () =>
        {
            for (var i = 0; i < Calls; i++)
            {
                lua.GetGlobal("receive");
                lua.PushInteger(i);
                lua.PushInteger(1);
                lua.PushInteger(2);
                lua.PCall(3, 0, 0);
            }
        }, 51);
        Measure.Ratio("an event with a message of 512 bytes", () =>
        {
            for (var i = 0; i < Calls; i++)
                events.CallFunc(id, (uint)i, (ushort)1, message);
        }, () =>
        {
            for (var i = 0; i < Calls; i++)
            {
                lua.GetGlobal("receive");
                lua.PushInteger(i);
                lua.PushInteger(1);
                lua.PushBuffer(message);
                lua.PCall(3, 0, 0);
            }
        }, 51);
    }
}
