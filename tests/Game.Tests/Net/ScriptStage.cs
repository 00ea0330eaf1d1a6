using System;
using System.IO;
using System.Runtime.CompilerServices;
using Brimhold.Engine;
using Brimhold.Toolkit.Net;
using Brimhold.Toolkit.Script;
using Quarn.Modular.Ioc;
using Quarn.Modular.NetWork;

namespace Brimhold.Game.Tests.Net;

/// <summary>The network module and an interpreter whose functions can hear the client's events.</summary>
internal sealed class ScriptStage : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("brimhold-net-").FullName;
    private readonly NetworkModule network = (NetworkModule)IoCRepository.Instance.Create(typeof(NetworkModule), typeof(NetworkModule));

    public ScriptStage()
    {
        network.Start();
        Lua = new LuaHost(folder);
        Lua.AddAssembly(typeof(LuaEventMgr).Assembly);
    }

    public LuaHost Lua { get; }

    /// <param name="function">The code of a function.</param>
    public void On(LuaEventDefine id, string function) =>
        LuaEventMgr.Instance.RegisterFunc((int)id, (LuaFunction)Lua.Run("return " + function, id.ToString())[0]!);

    public void Frame() => network.Update(0);

    public void Until(Func<bool> done, [CallerArgumentExpression(nameof(done))] string what = "") => Stage.Until(Frame, done, what);

    public void Dispose()
    {
        RemoteBuilderMgr.CloseConnect();
        LuaEventMgr.Instance.RemoveAllListeners();
        network.Dispose();
        IoCRepository.Instance.UnBind<NetworkModule>();
        Lua.Dispose();
        Directory.Delete(folder, true);
    }
}
