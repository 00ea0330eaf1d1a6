using System;
using System.Collections.Generic;
using System.Linq;
using System.Threading.Tasks;
using Brimhold.Engine;
using Brimhold.Toolkit.Script;
using Plateform;
using Xunit;

namespace Brimhold.Game.Tests.Platform;

/// <summary>Web requests that the scripts number themselves.</summary>
public sealed class ScriptRequestTests : IDisposable
{
    private readonly Stage stage = new();
    private readonly LuaHost lua = new();
    private readonly TaskCompletionSource held = new();
    private readonly TinyServer server;

    public ScriptRequestTests()
    {
        server = new TinyServer(async (request, stream) =>
        {
            if (request.Head.Contains("/held"))
                await held.Task;
            await TinyServer.Write(stream, request.Head.Contains("/lost") ? "HTTP/1.1 404 Not Found\r\nContent-Length: 4\r\n\r\ngone" : "HTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\nok");
        });
        LuaEventMgr.Instance.RegisterFunc((int)LuaEventDefine.LUA_HttpDownLoad, (LuaFunction)lua.Run("""
            heard = {}
            return function(id, body, failed)
                heard[#heard + 1] = id .. ' ' .. body .. ' ' .. tostring(failed)
                if again then local ask = again; again = nil; ask(id) end
            end
            """, "test")[0]!);
    }

    public void Dispose()
    {
        held.TrySetResult();
        EasyHttpRequetMgr.Instance.Destroy();
        LuaEventMgr.Instance.RemoveAllListeners();
        server.Dispose();
        lua.Dispose();
        stage.Dispose();
    }

    private string[] Heard => ((string)lua.Run("return table.concat(heard, ',')", "test")[0]!).Split(',', StringSplitOptions.RemoveEmptyEntries);

    private void Ask(int id, string path = "", EasyHttpRequetMgr.LogicType type = EasyHttpRequetMgr.LogicType.Normal) =>
        EasyHttpRequetMgr.Instance.CreateHttpRequest((short)id, server.Address + path, type);

    private void WaitFor(Func<bool> done)
    {
        stage.Until(() =>
        {
            EasyHttpRequetMgr.Instance.Update();
            return done();
        });
    }

    [Fact]
    public void EachRequestIsAnsweredOnceAlsoAfterAFailure()
    {
        Ask(-1);
        Ask(1);
        Ask(2, "lost");
        EasyHttpRequetMgr.Instance.CreateHttpRequest(3, "file:///etc/hostname", EasyHttpRequetMgr.LogicType.Normal);
        Assert.Empty(Heard); // nobody is answered while he still asks
        EasyHttpRequetMgr.Instance.CreateHttpRequest(4, "http://127.0.0.1:1/", EasyHttpRequetMgr.LogicType.Normal);
        WaitFor(() => Heard.Length == 4);
        stage.Frame(5);
        Assert.Equal(["1 ok false", "2 gone true", "3  true", "4  true"], Heard.Order());
    }

    [Fact]
    public void AnnouncementsComeFromTheWebAlone()
    {
        string? told = null;
        var loader = new GameObject("loader").AddComponent<TFLSDKGameObject>();
        loader.LoadAnnotice("file:///etc/hostname", text => told = text);
        Assert.Equal("", told);
        loader.LoadAnnotice(server.Address, text => told = text);
        WaitFor(() => told == "ok");
    }

    [Fact]
    public void ElevenRunAtOnceAndOneThatHasWaitedDoesntTakeTheNumberOfAnother()
    {
        for (var id = 1; id <= 11; id++)
            Ask(id, "held");
        Ask(12); // waits, like the next two
        Ask(13);
        Ask(13);
        Ask(5); // has its number already
        WaitFor(() => server.Requests.Count == 11);
        stage.Frame(5);
        Assert.Equal(11, server.Requests.Count);
        held.SetResult();
        WaitFor(() => Heard.Length >= 13);
        WaitFor(() => server.Requests.Count >= 13);
        Assert.Equal(Enumerable.Range(1, 13), Heard.Select(line => int.Parse(line.Split(' ')[0])).Distinct().Order());
    }

    [Fact]
    public void WhoHearsOfAFailureMayAskAgainAtOnce()
    {
        List<int> asked = [];
        lua.Set("ask", (Action<int>)(id =>
        {
            asked.Add(id);
            Ask(id);
        }));
        lua.Run("again = ask", "test");
        Ask(7, "lost");
        WaitFor(() => Heard.Length == 2);
        Assert.Equal(["7 gone true", "7 ok false"], Heard);
    }

    [Fact]
    public void AGiftCodeGoesOutAsItWasSignedAndStaysOutOfTheLog()
    {
        using var log = new LogLines();
        Assert.Equal("", PlateformInterface.GetCdKeyUrl("ABC", "u", "3", ""));
        var sign = PlateformInterface.GetCdKeyUrl("ABC+1", "u", "3", "s0");
        Ask(1, type: EasyHttpRequetMgr.LogicType.CDKey);
        WaitFor(() => Heard.Length == 1);
        var fields = Assert.Single(server.Requests).Text.Split('&').Select(Uri.UnescapeDataString).ToArray();
        Assert.Equal("char_id code game_id mp_id server_id timestamp user_id sign", string.Join(' ', fields.Select(field => field.Split('=')[0])));
        Assert.Equal("sign=" + sign, fields[^1]);
        Assert.Equal(sign, Quarn.Runtime.Util.Util.GetMd5Hash(string.Join('&', fields[..^1]) + "s0"));
        Assert.DoesNotContain(log.Lines, line => line.Contains("ABC") || line.Contains(sign));
    }
}
