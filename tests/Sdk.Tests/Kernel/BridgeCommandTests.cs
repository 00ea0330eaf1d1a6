using System;
using System.Collections.Generic;
using Brimhold.Realm.Services;
using Newtonsoft.Json.Linq;
using ORN.Bridge.Common;
using ORN.Bridge.NotificationCenter;
using ORN.Bridge.Service;
using ORN.Core.Components;
using ORN.Core.Components.Session;
using Xunit;

namespace Brimhold.Sdk.Tests.Kernel;

/// <summary>What modules get that know nothing but the bridge.</summary>
public sealed class BridgeCommandTests : IDisposable, IORNBridgeNotificationObserver
{
    private readonly KernelStage kernel = new();
    private readonly List<string> heard = [];

    public BridgeCommandTests() => kernel.Initialize();

    public void Dispose() => kernel.Dispose();

    void IORNBridgeNotificationObserver.OnNotification(ORNBridgeNotification notification) => heard.Add(((JObject)notification.GetObject()!).ToString(Newtonsoft.Json.Formatting.None));

    private static object? Execute(string uri, object? param = null, ORNBridgeCallback? callback = null) => ORNBridge.ExecuteCommonBridge(uri, param, callback);

    [Fact]
    public void CommandsAreKnownLetterByLetter()
    {
        Assert.Equal(SampleGame.Id, Execute("ornsdk://config/game_id"));
        Assert.Equal("brimhold", Execute("ornsdk://config/ec_streamName"));
        Assert.Equal(4, Execute("ornsdk://config/remote_notification_service"));
        Assert.Equal(kernel.Kungfu.UDID, Execute("ornsdk://device/udid"));
        Assert.Null(Execute("ornsdk://config/ec_streamname"));
        Assert.Null(Execute("ornsdk://config/game_id?x=1"));
        Assert.Null(Execute("orn://appConf/secret_key"));
        Assert.Null(Execute("ornsdk://i18n/text", 5));

        Execute("ornsdk://local_storage/write", new JObject { ["type"] = "long", ["key"] = "orn.sdk.test", ["value"] = 1L << 40 });
        Assert.Equal(1L << 40, Execute("ornsdk://local_storage/read", new JObject { ["type"] = "long", ["key"] = "orn.sdk.test" }));
        Execute("ornsdk://local_storage/write", new JObject { ["type"] = "bool", ["key"] = "orn.sdk.flag", ["value"] = "perhaps" });
        Assert.Equal(false, Execute("ornsdk://local_storage/has_key", new JObject { ["key"] = "orn.sdk.flag" }));
    }

    [Fact]
    public void NotificationsReachModulesAndCallbacksAlsoAfterANewStart()
    {
        kernel.Initialize();
        var session = new ORNSession();
        session.SetUserId("7");
        session.SetSSOToken("t");
        session.SetLoginType(ORNLoginType.Guest);
        ORNBridge.NotificationCenter.AddObserver(NotificationNames.LoggedIn, this);
        ORNBridgeCallback fails = _ => throw new InvalidOperationException("on purpose"), hears = result => heard.Add(((JObject)result!).ToString(Newtonsoft.Json.Formatting.None));
        var add = new JObject { ["action"] = "add" };
        object? first = Execute("ornsdk://notifiy/logined", add, fails), second = Execute("ornsdk://notifiy/logined", add, hears);
        Assert.Equal(second, Execute("ornsdk://notifiy/logined", add, hears));
        ComponentManager.NotificationCenterCmpt().PostNotificationEasy(NotificationNames.LoggedIn, session);
        Assert.Equal(["""{"userid":"7","ssotoken":"t"}""", """{"user_id":"7","sso_token":"t","login_type":"guest","is_account_newly_created":false}"""], heard);
        foreach (var id in (object?[])[first, second])
            Execute("ornsdk://notifiy/logined", new JObject { ["action"] = "remove", ["id"] = (int)id! });
        ComponentManager.NotificationCenterCmpt().PostNotificationEasy(NotificationNames.LoggedIn, session);
        Assert.Equal(3, heard.Count);
    }

    [Fact]
    public void ATimerThatHasRunIsNotTakenForALaterOne()
    {
        var runs = 0;
        ORNBridgeRunnable count = () => runs++;
        ORNBridgeInternal.AddTimerTaskDelegate!(count, 0);
        kernel.Stage.Until(() => runs == 1);
        ORNBridgeInternal.AddTimerTaskDelegate!(count, 0.05f);
        ORNBridgeInternal.RemoveTimerTaskDelegate!(count);
        ORNBridgeInternal.AddTimerTaskDelegate!(() => runs += 10, 0.1f);
        kernel.Stage.Until(() => runs > 10);
        Assert.Equal(11, runs);
    }

    private sealed class Watching(List<string> seen) : IORNBridgeHTTPInterceptor
    {
        public void InterceptRequest(ORNBridgeHTTPRequest request) => seen.Add($"{new Uri(request.Url!).Query} {string.Join(',', request.Body!.From!)}");

        public void InterceptException(ORNBridgeHTTPRequest request, ORNBridgeHTTPException exception, int responseCode)
        {
        }

        public void InterceptResponse(ORNBridgeHTTPRequest request, ORNBridgeHTTPResponse response)
        {
        }
    }

    [Fact]
    public void ParametersOfTheFirstVersionGoIntoAddressAndFormUnlessTheseHaveTheirOwn()
    {
        var request = new ORNBridgeRequest { Path = KernelStage.Survey, Method = "POST", Parameters = new() { ["a"] = "1" }, BridgeInterceptor = [new Watching(heard)] };
        ORNBridgeInternal.SendRequestDelegate!(request, null);
        request.Body = new() { ["b"] = "2" };
        ORNBridgeInternal.SendRequestDelegate!(request, null);
        kernel.Stage.Until(() => heard.Count == 2);
        Assert.Equal(["?a=1 [a, 1]", "?a=1 [b, 2]"], heard);
    }

    [Fact]
    public void RequestsAreSignedAndAnswered()
    {
        var answers = new List<ORNBridgeLinkResponse>();
        var request = new ORNBridgeRequest { Path = KernelStage.Survey, Method = "POST", Body = new() { ["key"] = "1" } };
        Assert.NotEmpty(ORNBridge.SendRequestV2(request, answers.Add, null)!);
        kernel.Stage.Until(() => answers.Count == 1);
        Assert.Equal((200, null, null), (answers[0].ResponseCode, answers[0].HttpError, answers[0].BusinessError));
        request.Interceptors["TextContentCache"] = ["no obfuscator"];
        Assert.Equal("", ORNBridge.SendRequestV2(request, answers.Add, null));
    }
}
