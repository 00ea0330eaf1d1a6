using System;
using System.Collections.Generic;
using System.Runtime.CompilerServices;
using System.Threading;
using Brimhold.Engine;
using Brimhold.Engine.Tests.Assets;
using Brimhold.Toolkit.Resources;
using Xunit;

namespace Brimhold.Game.Tests.Resources;

public sealed class ResourceLoaderTests : IDisposable
{
    private readonly BundleStage stage = new();
    private readonly ResourceLoader loader;
    private readonly List<string> answers = [];

    public ResourceLoaderTests()
    {
        stage.Content.Write("words/Hello.txt", "hello");
        stage.Content.Write("words/Bye.txt", "bye");
        stage.WriteTemplate("ui", "Door", "Hello");
        stage.Content.Write("ui/Town.scene.json", """{ "objects": [ { "name": "Town" } ] }""");
        stage.Start();
        loader = ResourceLoader.Create();
    }

    public void Dispose() => stage.Dispose();

    [Fact]
    public void ALoaderHoldsEachBundleOnceUntilItIsCleared()
    {
        loader.LoadAsset("Nobody", Take);
        Assert.Equal(["none"], answers);
        answers.Clear();

        loader.LoadAsset("Hello", Take, ResourceLoadMethod.Sync);
        loader.LoadAsset("Bye", Take, ResourceLoadMethod.Sync, resType: typeof(TextAsset));
        loader.LoadAsset("Door", Take, ResourceLoadMethod.Sync, resType: typeof(TextAsset));
        Assert.Equal(["Hello", "Bye", "none"], answers);
        var words = stage.Find("words.bundle")!;
        Assert.Equal(2, words.RefCount); // the loader and ui.bundle

        loader.UnLoadAssetbundle("words.bundle");
        loader.UnLoadAssetbundle("words.bundle");
        Assert.Equal(1, words.RefCount);
        ResourceLoader.Destroy(loader);
        stage.Module.CleanMemory();
        stage.Module.CleanMemory();
        Assert.Null(stage.Find("words.bundle"));
    }

    [Theory, InlineData(false), InlineData(true)]
    public void WhatIsUnderWayWhenTheLoaderIsClearedAnswersNull(bool bundleIsOpen)
    {
        if (bundleIsOpen)
            stage.Open("words.bundle");
        loader.LoadAsset("Hello", Take);
        loader.LoadAssetbundle("ui.bundle", info => answers.Add(info is null ? "none" : "ui"));
        Assert.Empty(answers);
        loader.Clear();
        loader.Init();
        stage.Until(() => answers.Count == 2);
        Assert.Equal(["none", "none"], answers);
        Assert.Equal(0, stage.Find("ui.bundle")!.RefCount);
    }

    [Fact]
    public void AnInstanceKeepsItsBundleOpenAndSoDoesAnOwner()
    {
        GameObject? one = null, two = null;
        var owner = new GameObject("Owner");
        loader.LoadGameObject("Door", made => one = made, ResourceLoadMethod.Sync);
        loader.LoadGameObject("Door", made => two = made);
        loader.LoadAssetByOwner("Bye", owner, Take);
        loader.LoadAssetByOwner("Bye", null, Take);
        Assert.Equal("hello", one!.GetComponent<BundleProbe>()!.text!.Text);
        stage.Until(() => two is not null && answers.Count == 2);
        Assert.Equal(["none", "Bye"], answers);
        Assert.NotSame(one, two);

        EngineObject.DestroyNow(one);
        stage.Module.CleanMemory();
        Assert.NotNull(stage.Find("ui.bundle"));
        EngineObject.DestroyNow(two);
        stage.Module.CleanMemory();
        Assert.Null(stage.Find("ui.bundle"));
        stage.Module.CleanMemory();
        Assert.NotNull(stage.Find("words.bundle"));
        EngineObject.DestroyNow(owner);
        stage.Module.CleanMemory();
        Assert.Null(stage.Find("words.bundle"));
    }

    [Fact]
    public void OneLoadOfAnAssetAnswersAllWhoWaitForIt()
    {
        var words = stage.Open("words.bundle")!;
        words.LoadAsset("Hello", ResourceLoadMethod.ASync, Take);
        words.LoadAsset("Hello", ResourceLoadMethod.Sync, Take);
        Assert.Empty(answers);
        Assert.Equal("hello", ((TextAsset)words.LoadAssetSync("Hello")!).Text);
        Assert.Equal(["Hello", "Hello"], answers);
        stage.Frame(3);
        Assert.Equal(2, answers.Count);

        words.LoadAsset("Bye", ResourceLoadMethod.ASync, Take);
        var all = new List<int>();
        words.LoadAllAsset(ResourceLoadMethod.ASync, assets => all.Add(assets!.Length));
        words.LoadAllAsset(ResourceLoadMethod.ASync, assets => all.Add(assets!.Length));
        stage.Until(() => all.Count == 2 && answers.Count == 3);
        Assert.Equal([2, 2], all);

        // Closing answers who still waits; what comes later is dropped.
        var hello = words.LoadAssetSync("Hello");
        words.UnLoadeAsset(words.LoadAssetSync("Bye"));
        answers.Clear();
        words.LoadAsset("Bye", ResourceLoadMethod.ASync, Take);
        words.LoadAsset("Bye", ResourceLoadMethod.ASync, Take);
        stage.Module.ForceUnloadSpecificResource("words.bundle");
        Assert.Equal(["none", "none"], answers);
        Assert.True(hello == null);
        stage.Frame(3);
        Assert.Equal(2, answers.Count);
    }

    [Fact]
    public void AnAssetThatNobodyUsesGoesWhileItsBundleStaysOpen()
    {
        var words = stage.Open("words.bundle")!;
        var used = words.LoadAssetSync("Hello");
        var dropped = LoadAllAndDrop();
        EngineMemory.UnloadUnused();
        Assert.False(dropped.IsAlive);
        Assert.Equal(["Hello"], words.LoadedAssetMap.Keys);
        Assert.Same(used, words.LoadAssetSync("Hello"));

        words.LoadAllAsset(ResourceLoadMethod.Sync, assets => Assert.Equal(2, assets!.Length));
        Assert.Equal("bye", ((TextAsset)words.LoadAssetSync("Bye")!).Text);

        [MethodImpl(MethodImplOptions.NoInlining)]
        WeakReference LoadAllAndDrop()
        {
            words.LoadAllAsset(ResourceLoadMethod.Sync, assets => Assert.Equal(2, assets!.Length));
            return new WeakReference(words.LoadAssetSync("Bye"));
        }
    }

    [Fact]
    public void APictureIsHadAsATextureAndAsASprite()
    {
        stage.Content.Write("ui/Crest.png", ContentFolder.Png(2, 2));
        stage.Pack();
        var ui = stage.Open("ui.bundle")!;
        var kinds = new List<Type>();
        void Ask(ResourceLoadMethod method, Type? type = null) => ui.LoadAsset("Crest", method, asset => kinds.Add(asset!.GetType()), type);

        Ask(ResourceLoadMethod.ASync, typeof(Sprite));
        Ask(ResourceLoadMethod.ASync, typeof(Texture2D));
        Ask(ResourceLoadMethod.ASync);
        stage.Until(() => kinds.Count == 3);
        Ask(ResourceLoadMethod.Sync, typeof(Texture2D));
        Ask(ResourceLoadMethod.ASync, typeof(Sprite));
        Assert.Equal([typeof(Sprite), typeof(Texture2D), typeof(Sprite), typeof(Texture2D), typeof(Sprite)], kinds);
    }

    [Fact]
    public void AFailingCallerKeepsNobodyFromHisAnswer()
    {
        stage.Module.LoadAssetBundle("ui.bundle", _ => throw new InvalidOperationException("first"));
        stage.Module.LoadAssetBundle("ui.bundle", info => answers.Add(info!.AssetBundleName));
        Assert.Equal("first", Assert.Throws<InvalidOperationException>(() => stage.Open("ui.bundle")).Message);
        Assert.Equal(["ui.bundle"], answers);
        Assert.True(stage.Open("ui.bundle")!.IsReady);
        Assert.Empty(stage.Module.LoadingABTaskDict);
    }

    [Fact]
    public void EndingTheModuleClosesEverythingAlsoWhatIsStillBeingRead()
    {
        loader.LoadAsset("Hello", Take, ResourceLoadMethod.Sync);
        loader.LoadAssetbundle("ui.bundle", null);
        stage.Module.Update(0); // begins to read
        stage.Module.End();
        stage.Module.LoadAssetBundle("ui.bundle", info => answers.Add(info?.AssetBundleName ?? "none"), ResourceLoadMethod.Sync);
        Assert.Equal(["Hello", "none"], answers);
        for (var i = 0; i < 50; i++)
        {
            stage.Frame();
            Thread.Sleep(1);
        }
        Assert.False(SceneSource.Has("Town")); // no open bundle has it

        stage.Module.Start();
        loader.Clear();
        loader.Init();
        loader.LoadAsset("Door", Take, ResourceLoadMethod.Sync);
        Assert.Equal("Door", answers[^1]);
        Assert.True(SceneSource.Has("Town"));
    }

    private void Take(EngineObject? asset) => answers.Add(asset == null ? "none" : asset.Name);
}
