using System.IO;
using System.Linq;
using Brimhold.Realm.Services;
using Brimhold.Sdk.Services;
using Brimhold.Sdk.Tests.Account;
using ORN.Core;
using Xunit;

namespace Brimhold.Sdk.Tests.Services.Operations;

public class PushTaskTests
{
    private const string Register = "/common/push/register_device";

    private static readonly string folder = "task/push/";

    private static void Write(string name, string text)
    {
        Directory.CreateDirectory(ORNSDKContext.DataPathAppend(folder));
        File.WriteAllText(ORNSDKContext.DataPathAppend(folder + name), text);
    }

    private static string Left() => string.Join(' ', Directory.GetFiles(ORNSDKContext.DataPathAppend(folder)).Select(Path.GetFileName).Order());

    /// <summary>Whatever lies in the folder: nothing blocks the rest, and nothing is sent twice.</summary>
    [Fact]
    public void EachFileArrivesOnceTheNewestFirst()
    {
        using var stage = new AccountStage();
        stage.Start();
        var push = stage.Services.Push;
        Write("10", """{"function":"set_open","data":{"message_id":"m0"}}""");
        Write("20", """{"function":"set_open","data":{"message_id":"m1","message_state":"2"}}""");
        Write("100", """{"function":"register","data":{"push_message_type":"8","user_id":"u","gameid":"g","reg_id":"token","country":""}}""");
        Write("200", """{"function":"register","data":{"push_message_type":"8","user_id":"u","gameid":"g","reg_id":""}}""");
        Write("300", """{"function":"regis""");
        Write("notes.txt", "not a task");
        var task = new ORNPushTaskImpl();
        task.Do(); // it may still be in writing
        Assert.Equal("10 100 20 200 300 notes.txt", Left());
        task.Do();
        task.Do();
        Assert.Equal("10 100 20 300.damaged notes.txt", Left());

        stage.Services.SetNext(Register, ServiceAnswer.Refusal(7, "closed"));
        task.Do();
        task.Do(); // the first one is still under way
        stage.Kernel.Stage.Frame(5);
        stage.Kernel.Stage.Until(() =>
        {
            task.Do();
            return push.Opened.Count > 1 && !File.Exists(ORNSDKContext.DataPathAppend(folder + "10"));
        });
        Assert.Equal("300.damaged notes.txt", Left());
        Assert.Equal(("", "2"), (push.Opened["m0"], push.Opened["m1"]));
        var device = Assert.Single(push.Devices).Value;
        Assert.Equal("d_push_disabled d_regid d_type g_id user_id", string.Join(' ', device.Keys.Where(key => key is not "timestamp").Order()));
    }
}
