using System;
using System.Linq;
using Brimhold.Framework.Tests.Logging;
using Quarn.Runtime.Driving.AOP;
using Quarn.Runtime.Driving.Device;
using Xunit;

namespace Brimhold.Framework.Tests.Runtime;

public sealed class DeviceTests
{
    [Fact]
    public void WithoutABackEndTheServicesAnswerNothing()
    {
        var device = Device.Instance;
        device.Vibrate(10);
        Assert.Equal((DeviceDefine.DeviceType.UnKnow, 0, false, 10000), (device.DeviceType(), device.GetROMTotalSize(), device.RequestReview(), device.GetDeviceScore()));
        Assert.Null(device.GetLocation());
        Assert.Equal((true, false), (device.ScreenState.Value, device.HeadsetPlugState.Value));
    }

    [Theory]
    [InlineData("Game.Script.Run (System.Int32 a) in /src/game/Script.cs:12", "Game.Script Run Script.cs 12")]
    [InlineData("Game.Script.Run () (at <filename unknown>:0)\nno frame\n  Game.Script:Other.Go (a, b)", "Game.Script Run Game.Script 0|Game.Script:Other Go Game.Script:Other 0")]
    [InlineData("Game.Script.Run () in C:\\src\\Script.cs:7\nGame.Script.Lost ()", "Game.Script Run Script.cs 7")]
    [InlineData("stack traceback:\nGame.Script.Run ()", "")]
    [InlineData("", "")]
    public void StackTracesAreReadFrameByFrame(string trace, string expected)
    {
        var frames = AndroidHelper.ParseStackTraceString(trace);
        Assert.Equal(expected, string.Join("|", frames.Select(f => $"{f["class"]} {f["method"]} {f["file"]} {f["line"]}")));
    }

    [Fact]
    public void AFailureOfAScriptReachesTheCrashClient()
    {
        using var stage = new Stage();
        using var log = new LogLines();
        AndroidHelper.RecordException("LuaError", "no such tile", "Game.Script.Run () in /src/Script.cs:12\nGame.Script.Go () in /src/Script.cs:99999999999\n");
        Assert.Equal(["java.lang.Exception: LuaError : no such tile\n  at Game.Script.Run(Script.cs:12)\n  at Game.Script.Go(Script.cs:0)"], log.Lines);
        Assert.EndsWith("libs", AndroidHelper.GetSODir());
        Assert.NotNull(AndroidHelper.GetPlugin());
        Assert.Null(AndroidHelper.GetSDKPlugin());
    }

    [Fact]
    public void ACallThroughTheProxyIsLoggedOnBothSides()
    {
        using var log = new FrameworkLog();
        var target = new TestAOP.MyAOP();
        InvocationProxy.Instance.SetProxy(new LogInvocationHandler(), target, "SetA", [7]);
        InvocationProxy.Instance.Invoke();
        Assert.Equal(7, target.mA);
        Assert.Equal(["DEBUG Pre Process", "ERROR a = 7", "DEBUG Post Process"], log.All);
        InvocationProxy.Instance.SetMethod("SetB");
        Assert.Throws<MissingMethodException>(InvocationProxy.Instance.Invoke);
    }
}
