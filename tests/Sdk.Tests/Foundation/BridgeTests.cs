using System;
using System.Collections.Generic;
using System.Linq;
using Newtonsoft.Json.Linq;
using ORN.Bridge.Common;
using ORN.Bridge.Error;
using ORN.Bridge.NotificationCenter;
using ORN.Bridge.Service;
using Xunit;

namespace Brimhold.Sdk.Tests.Foundation;

public sealed class BridgeTests : IDisposable
{
    private static readonly List<string> calls = [];

    private readonly List<string> log = [];

    public BridgeTests()
    {
        calls.Clear();
        ORNBridgeInternal.LogDelegate = (record, _) => log.Add($"{record["level"]}: {record["message"]}");
    }

    public void Dispose()
    {
        ORNBridgeInternal.Reset();
        ORNBridgeInternal.LogDelegate = null;
    }

    private sealed class Module(string name, object? answer) : IORNSubModule, IORNSubComponent
    {
        public bool Leaves = true;

        public string Name => name;
        public string[] Schemas => ["test"];

        public object? ExecuteBridgeCommand(string uri, object? param, ORNBridgeCallback? callback) => Note($"{uri} {param}");

        public bool Destroy() => Leaves;
        public void OnInitialized() => Note("initialized");
        public void OnGameIdChanged(string oldOne, string newOne) => Note($"{oldOne} to {newOne}");
        public void OnUserIdChanged(string oldOne, string newOne) => Note($"{oldOne} to {newOne}");
        public void OnMetaLoaded(string meta) => Note(meta);

        private object? Note(string what)
        {
            calls.Add($"{name} {what}");
            return answer as Exception is { } failure ? throw failure : answer;
        }
    }

    [Fact]
    public void CommandsReachAllModulesOfTheirScheme()
    {
        Assert.Null(ORNBridge.ExecuteCommonBridge("test://a/b", null, null));
        Assert.Equal("warn: URI not supported: test://a/b", log[^1]);
        ORNBridge.RegisterModuleBridgeImp(new Module("bad", new InvalidOperationException("a module's fault")));
        ORNBridge.RegisterModuleBridgeImp(new Module("none", null));
        ORNBridge.RegisterModuleBridgeImp(new Module("one", 1));
        ORNBridge.RegisterModuleBridgeImp(new Module("two", 2));
        ORNBridge.RegisterModuleBridgeImp(new Module("two", 3));
        Assert.Equal(1, ORNBridge.ExecuteCommonBridge<int>("TEST://a/b", "p", null));
        Assert.Equal(["bad", "none", "one", "two"], calls.Select(call => call.Split(' ')[0]));
        Assert.Throws<InvalidCastException>(() => ORNBridge.ExecuteCommonBridge<string>("test://a", null, null));
    }

    [Fact]
    public void AModuleThatFailsKeepsNoOtherFromHearing()
    {
        var bad = new Module("bad", new InvalidOperationException("a module's fault")) { Leaves = false };
        ORNBridge.RegisterModuleBridgeImp(bad);
        ORNBridge.RegisterModuleBridgeImp(new Module("good", null));
        ORNBridgeInternal.OnGameIdChanged("1", "2");
        ORNBridgeInternal.OnMetaLoaded("meta");
        ORNBridgeInternal.Reset();
        ORNBridgeInternal.OnInitialized();
        Assert.Equal(["bad 1 to 2", "good 1 to 2", "bad meta", "good meta", "bad initialized"], calls);
        bad.Leaves = true;
    }

    private sealed class Observer(string name, Action? action = null) : IORNBridgeNotificationObserver
    {
        public void OnNotification(ORNBridgeNotification notification)
        {
            calls.Add($"{name} {notification.GetObject()}");
            action?.Invoke();
        }
    }

    [Fact]
    public void ObserversMayFailAndLeaveDuringAPost()
    {
        var center = ORNBridge.NotificationCenter;
        Observer? once = null;
        once = new Observer("once", () => center.RemoveObserver("n", once!));
        center.AddObserver("n", once);
        center.AddObserver("n", once);
        center.AddObserver("n", new Observer("bad", () => throw new InvalidOperationException("an observer's fault")));
        center.AddObserver("n", new Observer("good"));
        center.Post("n", 1);
        center.Post("n", 2);
        center.Post("other", 3);
        Assert.Equal(["once 1", "bad 1", "good 1", "bad 2", "good 2"], calls);
    }

    private static readonly ORNBridgeBaseErrorCodeAdaptor codes = new("unknown", "net", "url", "server", "empty", "format", "refused");

    [Theory]
    [InlineData("""{"data":[1,2]}""", "done 2")]
    [InlineData("""{"error":{"code":0},"data":"[1]"}""", "done 1")]
    [InlineData("""{"data":{"a":1}}""", "error format-5001")]
    [InlineData("no JSON", "error format-5001")]
    [InlineData("""{"error":"denied","data":[1]}""", "error format-5001")]
    [InlineData("""{"error":{"code":"E42"},"data":[1]}""", "error format-5001")]
    [InlineData("", "error unknown-1003")]
    [InlineData("""{"error":{"code":12,"message":"no"},"data":"why"}""", "refused refused-12 12 why")]
    [InlineData("""{"type":"api_gateway","code":80000000,"message":"no"}""", "refused refused-80000000 80000000 ")]
    [InlineData("""{"type":"api_gateway","code":79999999}""", "error format-5001")]
    [InlineData("""{"a":1}""", "refused refused-5001 5001 ")]
    public void AnAnswerEndsInOneCallback(string body, string end)
    {
        var listener = new ORNBridgeLinkResponseDataFormatListener<object>(new ORNBridgeLinkResponse { Result = body }, codes);
        listener.Callback(data => data.Count, count => calls.Add($"done {count}"), error => calls.Add($"error {error.GetReadableUniqueCode()}"),
            (error, _, code, data) => calls.Add($"refused {error.GetReadableUniqueCode()} {code} {data}"));
        Assert.Equal([end], calls);
    }

    [Fact]
    public void NumbersThatCantBeReadAreNoResult()
    {
        var response = new ORNBridgeLinkResponse { Result = """{"data":[]}""" };
        new ORNBridgeLinkResponseDataFormatListener<int>(response, codes).Callback(
            data => data[5].Value<int>(), count => calls.Add($"done {count}"), error => calls.Add($"error {error.Code}"));
        new ORNBridgeLinkResponseListener(new ORNBridgeLinkResponse { HttpError = new ORNBridgeLinkError(4000, 905, null) }, codes).Callback(
            () => calls.Add("done"), error => calls.Add($"error {error.GetReadableUniqueCode()}"), null);
        foreach (var code in (string[])["\"denied\"", "80000000000"])
        {
            new ORNBridgeLinkResponseListener(new ORNBridgeLinkResponse { Result = $$"""{"type":"api_gateway","code":{{code}}}""" }, codes).Callback(
                () => calls.Add("done"), error => calls.Add($"error {error.GetReadableUniqueCode()}"), null);
        }
        Assert.Equal(["error format", "error net-4000", "error format-5001", "error format-5001"], calls);
    }

    [Fact]
    public void TheSharedSuccessStaysAsItIs()
    {
        ORNModuleError.NoneError().GetBaseError();
        ORNModuleError.NoneError().SetBaseError(ORNModuleError.Error("5"));
        Assert.Equal("0", ORNModuleError.NoneError().GetReadableUniqueCode());
        Assert.Equal("7-0", With(ORNModuleError.Error("7")).GetReadableUniqueCode());

        static ORNModuleError With(ORNModuleError error)
        {
            error.GetBaseError();
            return error;
        }
    }
}
