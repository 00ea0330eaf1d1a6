using System;
using System.Threading;
using Xunit;

namespace Brimhold.Engine.Tests;

public sealed class JavaBridgeTests
{
    public enum Scene { AvatarUpload, ChatImageUpload }

    /// <summary>Stands for a class of the SDK.</summary>
    public sealed class Store(string name)
    {
        public static int opened;
        public static readonly Scene first = Scene.ChatImageUpload;

        public static Store? shared() => null;
        public string describe(string text) => $"{name} text {text}";
        public string describe(long number) => $"{name} long {number}";
        public string describe(object thing) => $"{name} object {thing}";
        public int[] sizes(string[] names) => Array.ConvertAll(names, n => n.Length);
        public void fail() => throw new InvalidOperationException("no store");
        public void buy(JavaProxy listener) => listener.InvokeLater("onBought", new Store("receipt"), 5);
    }

    private sealed class Listener() : JavaProxy("test.Listener")
    {
        public readonly ManualResetEventSlim Called = new();
        public string Answer = "";
        public int Thread;

        public void onBought(JavaObject receipt, long amount)
        {
            Answer = receipt.Call<string>("describe", amount);
            Thread = Environment.CurrentManagedThreadId;
            Called.Set();
        }

        public void onActivityResult(int request, int result, JavaObject intent) => Answer = $"{request} {result} {intent.Call<string>("describe", "x")}";

        public void onNewIntent(object? intent) => Called.Set();
    }

    public JavaBridgeTests() => JavaClasses.Add("test.Store", typeof(Store));

    [Fact]
    public void CallsFindTheOverloadAndConvertWhatPasses()
    {
        using var store = new JavaObject("test.Store", "corner");
        Assert.Equal("corner text a", store.Call<string>("describe", "a"));
        Assert.Equal("corner long 7", store.Call<string>("describe", 7));
        Assert.Equal("corner object [x]", store.Call<string>("describe", ListOf("x")));
        Assert.Equal([1, 2], store.Call<int[]>("sizes", (object)new[] { "a", "bc" }));

        var type = new JavaClass("test.Store");
        type.SetStatic("opened", 3);
        Assert.Equal(3, type.GetStatic<int>("opened"));
        Assert.Null(type.CallStatic<JavaObject?>("shared"));
        Assert.Equal("ChatImageUpload", type.GetStatic<JavaObject>("first").Call<string>("name"));
        Assert.Equal(1, type.GetStatic<JavaObject>("first").Call<int>("ordinal"));
    }

    private static JavaObject ListOf(params object[] items)
    {
        var list = new JavaObject("java.util.ArrayList");
        foreach (var item in items)
            Assert.True(list.Call<bool>("add", item));
        return list;
    }

    [Fact]
    public void WhatIsNotThereRaisesAndExceptionsOfAClassReachTheCaller()
    {
        Assert.Throws<JavaException>(() => new JavaClass("com.example.Missing"));
        using var store = new JavaObject("test.Store", "s");
        Assert.Throws<JavaException>(() => store.Call("describes", "a"));
        Assert.Throws<JavaException>(() => store.Call<int>("describe", "a"));
        Assert.Throws<JavaException>(() => store.CallStatic("describe", "a"));
        Assert.Throws<InvalidOperationException>(() => store.Call("fail"));
        Assert.Throws<JavaException>(() => ListOf().Call<JavaObject>("get", 0));
    }

    [Fact]
    public void ListenersAreCalledOnceFromAnotherThread()
    {
        var listener = new Listener();
        using var store = new JavaObject("test.Store", "s");
        store.Call("buy", listener);
        Assert.True(listener.Called.Wait(5000, TestContext.Current.CancellationToken));
        Assert.Equal("receipt long 5", listener.Answer);
        Assert.NotEqual(Environment.CurrentManagedThreadId, listener.Thread);
    }

    [Fact]
    public void TheActivityHandsBackWhatCameOfATripElsewhere()
    {
        var listener = new Listener();
        var next = new Listener();
        using var activity = new JavaClass(GameActivity.PlayerClass).GetStatic<JavaObject>("currentActivity");
        activity.Call("setActivityResultListener", listener);
        activity.Call("setOnNewIntentResultListener", next);
        GameActivity.currentActivity.SendResult(16897, -1, new Store("shop"));
        GameActivity.currentActivity.SendNewIntent(null);
        Assert.True(next.Called.Wait(5000, TestContext.Current.CancellationToken));
        Stage.Wait(() => listener.Answer.Length > 0);
        Assert.Equal("16897 -1 shop text x", listener.Answer);
        activity.Call("setActivityResultListener", [null]);
        activity.Call("setOnNewIntentResultListener", [null]);
        GameActivity.currentActivity.SendResult(1, 0, null);
    }

    [Fact]
    public void ElementsOutliveTheirHandles()
    {
        var item = new JavaObject("test.Store", "kept");
        using var list = ListOf(item, "text");
        item.Dispose();
        Assert.Throws<ObjectDisposedException>(() => item.Call<string>("describe", "a"));
        Assert.Equal(2, list.Call<int>("size"));
        Assert.Equal("kept text a", list.Call<JavaObject>("get", 0).Call<string>("describe", "a"));
        Assert.Equal("text", list.Call<string>("get", 1));
    }

    [Fact]
    public void TheSystemsOwnClassesAnswer()
    {
        using var stage = new Stage();
        using var activity = new JavaClass(GameActivity.GameClass).GetStatic<JavaObject>("currentActivity");
        activity.Call("hideSplash");
        activity.Call<JavaObject>("getWindow").Call("setFlags", 1024, 1024);
        Assert.StartsWith(stage.DataFolder, activity.Call<JavaObject>("getDir", "libs", 0).Call<string>("getAbsolutePath"));

        var element = new JavaObject("java.lang.StackTraceElement", "Hud", "Show", "hud.lua", 12);
        using var exception = new JavaObject("java.lang.Exception", "broken");
        exception.Call("setStackTrace", (object)new[] { element });
        Assert.Contains("Hud.Show(hud.lua:12)", exception.Call<string>("toString"));

        var now = new JavaClass("java.lang.System").CallStatic<long>("currentTimeMillis");
        Assert.InRange(now, DateTimeOffset.UtcNow.ToUnixTimeMilliseconds() - 5000, DateTimeOffset.UtcNow.ToUnixTimeMilliseconds());
        Assert.True(new JavaClass("android.os.SystemClock").CallStatic<long>("elapsedRealtime") > 0);
        new JavaClass("java.lang.System").CallStatic("exit", 0);
        Assert.Equal(0, stage.Host.ExitCode);
    }
}
