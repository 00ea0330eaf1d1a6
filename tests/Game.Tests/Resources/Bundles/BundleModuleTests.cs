using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Toolkit.Resources;
using Xunit;

namespace Brimhold.Game.Tests.Resources;

public sealed class BundleModuleTests : IDisposable
{
    private readonly BundleStage stage = new();

    public void Dispose() => stage.Dispose();

    [Fact]
    public void ABundleOpensWithAllThatItNeedsAndKeepsItOpen()
    {
        stage.Content.Write("words/Hello.txt", "hello");
        stage.WriteTemplate("ui", "Door", "Hello");
        stage.WriteTemplate("town", "Gate", "Hello");
        stage.Start();

        var calls = new List<string>();
        stage.Module.LoadAssetBundle("ui.bundle", i => calls.Add($"all {i!.IsReady}"), ResourceLoadMethod.Sync, selfCompleteCallback: i => calls.Add($"self {i!.IsReady}"));
        Assert.Equal(["self False", "all True"], calls);
        var (ui, words) = (stage.Find("ui.bundle")!, stage.Find("words.bundle")!);
        Assert.Equal("hello", ((GameObject)ui.LoadAssetSync("Door")!).GetComponent<BundleProbe>()!.text!.Text);
        Assert.Equal((0, 1), (ui.RefCount, words.RefCount));
        stage.Open("town.bundle");
        Assert.Equal(2, words.RefCount);

        // An open one answers within the call.
        calls.Clear();
        stage.Module.LoadAssetBundle("ui.bundle", i => calls.Add($"all {i!.IsReady}"), selfCompleteCallback: i => calls.Add($"self {i!.IsReady}"));
        Assert.Equal(["all True", "self True"], calls);

        stage.Module.ForceUnloadSpecificResource("ui.bundle");
        stage.Module.UnloadAllUnsedNormalLoadedAssetBundle();
        Assert.Null(stage.Find("town.bundle"));
        Assert.Null(stage.Find("ui.bundle"));
        stage.Module.UnloadAllUnsedNormalLoadedAssetBundle();
        Assert.Null(stage.Find("words.bundle"));
    }

    [Theory, InlineData(false), InlineData(true)]
    public void ARequestThatCantWaitOvertakesQueuedOnes(bool reading)
    {
        stage.Content.Write("words/Hello.txt", "hello");
        stage.WriteTemplate("ui", "Door", "Hello");
        stage.Start();

        var answers = new List<AssetBundleInfo?>();
        void Take(AssetBundleInfo? info) => answers.Add(info);
        stage.Module.LoadAssetBundle("ui.bundle", answers.Add, loadType: ResourceLoadType.PermanentLoad);
        stage.Module.LoadAssetBundle("ui.bundle", Take);
        stage.Module.LoadAssetBundle("ui.bundle", Take); // the same again counts once
        Assert.Empty(answers);
        if (reading)
            stage.Module.Update(0);
        var now = stage.Open("ui.bundle");
        Assert.Equal([now, now], answers);
        Assert.True(stage.Module.TryGetLoadedABType("ui.bundle", out var type, out _));
        Assert.Equal(ResourceLoadType.NormalLoad, type);

        stage.Frame(5);
        Assert.Equal(2, answers.Count);
        Assert.Empty(stage.Module.LoadingABTaskDict);
        Assert.All(stage.Module.AssetBundleAsyncQueueList, q => Assert.Equal(0, q.GetLoaderCount()));
        Assert.Same(now, stage.Open("ui.bundle", ResourceLoadType.PermanentLoad));
        stage.Open("ui.bundle");
        Assert.Contains("ui.bundle", stage.Module.GetSpecificLoadTypeMap(ResourceLoadType.PermanentLoad)!);
    }

    [Fact]
    public void ARequestThatCantWaitHurriesWhatTheBundleNeeds()
    {
        stage.Content.Write("words/Hello.txt", "hello");
        stage.WriteTemplate("ui", "Door", "Hello");
        stage.Start();
        var answers = new List<AssetBundleInfo?>();
        stage.Module.LoadAssetBundle("ui.bundle", answers.Add);
        stage.Until(() => stage.Find("ui.bundle") is not null);
        Assert.Empty(answers);
        Assert.True(stage.Open("ui.bundle")!.IsReady);
        Assert.Single(answers);
        Assert.Equal(1, stage.Find("words.bundle")!.RefCount);
    }

    [Fact]
    public void ManyBundlesAreReadInTheBackground()
    {
        var names = Enumerable.Range(0, 40).Select(i => $"b{i}.bundle").ToList();
        foreach (var name in names)
            stage.WriteTemplate(Path.GetFileNameWithoutExtension(name), "T" + name, "Hello");
        stage.Content.Write("words/Hello.txt", "hello");
        stage.Start();

        var ready = 0;
        names.ForEach(n => stage.Module.LoadAssetBundle(n, info => ready += info!.IsReady ? 1 : 0));
        Assert.Equal([2, 2, 1], new[] { 0, 9, 10 }.Select(i => stage.Module.AssetBundleAsyncQueueList[i].GetLoaderCount()));
        stage.Until(() => ready == 40);
        Assert.Equal(40, stage.Find("words.bundle")!.RefCount);
    }

    /// <summary>Whatever goes wrong, everybody gets an answer and nothing stays pending.</summary>
    [Fact]
    public void WhatCantBeOpenedAnswersNull()
    {
        stage.Content.Write("words/Hello.txt", "hello");
        stage.Content.Write("rules/Rules.txt", "rules");
        stage.WriteTemplate("ui", "Door", "Hello");
        stage.Start();
        stage.Files.Missing.Add("words.bundle");
        var answers = new List<string>();
        void Ask(string name, ResourceLoadMethod method = ResourceLoadMethod.ASync) =>
            stage.Module.LoadAssetBundle(name, i => answers.Add(i?.AssetBundleName ?? "none"), method);

        Ask("");
        Ask("words.bundle", ResourceLoadMethod.Sync);
        Assert.Equal(["none", "none"], answers);

        // One that needs it opens without.
        answers.Clear();
        Ask("ui.bundle");
        stage.Until(() => answers.Count == 1);
        Assert.Equal("ui.bundle", answers[0]);
        Assert.Null(((GameObject)stage.Find("ui.bundle")!.LoadAssetSync("Door")!).GetComponent<BundleProbe>()!.text);

        // A cancelled load goes on when somebody else asks before its turn.
        answers.Clear();
        Ask("rules.bundle");
        Assert.True(stage.Module.StopLoadAssetBundle("Rules"));
        Ask("rules.bundle");
        stage.Until(() => answers.Count == 1);
        Assert.Equal(["rules.bundle"], answers);
        stage.Module.ForceUnloadSpecificResource("rules.bundle");
        answers.Clear();
        Ask("rules.bundle");
        Assert.True(stage.Module.StopLoadAssetBundle("Rules"));
        stage.Frame();
        Assert.Equal(["none"], answers);
        Assert.Empty(stage.Module.LoadingABTaskDict);
        Assert.False(stage.Module.StopLoadAssetBundle("Nobody"));
    }

    [Fact]
    public void AMissingFileIsDownloadedFirst()
    {
        stage.Content.Write("words/Hello.txt", "hello");
        stage.WriteTemplate("ui", "Door", "Hello");
        stage.Start();
        stage.Files.Downloads["words.bundle"] = null;
        stage.Files.Missing.Add("words.bundle");

        var answers = new List<AssetBundleInfo?>();
        stage.Module.LoadAssetBundle("ui.bundle", answers.Add, ResourceLoadMethod.Sync);
        stage.Module.LoadAssetBundle("words.bundle", answers.Add, ResourceLoadMethod.Sync);
        stage.Frame(3);
        Assert.Empty(answers);
        stage.Files.Finish("words.bundle", false);
        Assert.Equal([stage.Find("ui.bundle"), null], answers);

        answers.Clear();
        stage.Files.Downloads["words.bundle"] = null;
        stage.Module.LoadAssetBundle("words.bundle", answers.Add);
        stage.Files.Missing.Clear();
        stage.Files.Finish("words.bundle", true);
        stage.Until(() => answers.Count == 1);
        Assert.True(answers[0]!.IsReady);
    }

    [Fact]
    public void WhoCantWaitGetsTheOldFileWhileTheNewOneComes()
    {
        stage.Content.Write("words/Hello.txt", "hello");
        stage.Start();
        stage.Files.Downloads["words.bundle"] = null;
        Assert.Equal("hello", ((TextAsset)stage.Open("words.bundle")!.LoadAssetSync("Hello")!).Text);
        stage.Files.Finish("words.bundle", true);
        Assert.NotNull(stage.Open("words.bundle"));
    }

    [Fact]
    public void EverybodyIsAnsweredWhenTheFirstCleansUp()
    {
        stage.Content.Write("words/Hello.txt", "hello");
        stage.WriteTemplate("ui", "Door", "Hello");
        stage.Start();
        var ready = 0;
        stage.Module.LoadAssetBundle("ui.bundle", _ => stage.Module.CleanMemory());
        stage.Module.LoadAssetBundle("ui.bundle", info => ready += info!.IsReady ? 1 : 0);
        stage.Until(() => stage.Find("ui.bundle") is not null);
        stage.Module.LoadAssetBundle("ui.bundle", info => ready += info!.IsReady ? 1 : 0, ResourceLoadMethod.Sync);
        Assert.Equal(2, ready);
    }

    [Fact]
    public void UnusedBundlesCloseAfterAWhileTheOldestFirst()
    {
        for (var i = 0; i < 5; i++)
            stage.Content.Write($"b{i}/T{i}.txt", "");
        stage.Start();
        AssetBundleConfig.MaxUnloadABNumberPerFrame = 3;
        AssetBundleConfig.ABMinimumLifeTime = 1;
        AssetBundleConfig.CheckUpdateLoadTypeTimeInterval = 3;
        stage.Module.CleanMemory();
        AssetBundleConfig.CheckUnsedABTimeInterval = float.MaxValue;
        stage.Open("b4.bundle", ResourceLoadType.PermanentLoad);
        for (var i = 3; i >= 0; i--)
        {
            stage.Open($"b{i}.bundle");
            stage.Frame(1, 0.1f);
        }
        stage.Find("b2.bundle")!.Retain();

        string[] Left() => [.. Enumerable.Range(0, 5).Select(i => $"b{i}.bundle").Where(n => stage.Find(n) is not null)];
        void Sweep()
        {
            AssetBundleConfig.CheckUnsedABTimeInterval = 0;
            stage.Frame(1, 0);
            AssetBundleConfig.CheckUnsedABTimeInterval = float.MaxValue;
        }
        Sweep();
        Assert.Equal(5, Left().Length);
        stage.Frame(3, 0.3f);
        Sweep();
        Assert.Equal(["b0.bundle", "b2.bundle", "b4.bundle"], Left()); // 0 has not waited for long enough
        stage.Frame(3, 0.3f);

        // Never while something is being opened.
        stage.Files.Downloads["b3.bundle"] = null;
        stage.Files.Missing.Add("b3.bundle");
        stage.Open("b3.bundle");
        Sweep();
        Assert.Equal(3, Left().Length);
        stage.Files.Finish("b3.bundle", false);
        Sweep();
        Assert.Equal(["b2.bundle", "b4.bundle"], Left());

        // What was to stay becomes one like any other, and goes a while later.
        stage.Frame(5, 0.3f);
        Sweep();
        Assert.Contains("b4.bundle", stage.Module.GetSpecificLoadTypeMap(ResourceLoadType.NormalLoad)!);
        stage.Frame(4, 0.3f);
        Sweep();
        Assert.Equal(["b2.bundle"], Left());
    }

    [Fact]
    public void BundlesThatNeedEachOtherCloseWhenNobodyElseUsesThem()
    {
        stage.Content.Write("words/Hello.txt", "hello");
        stage.Content.Write("town/Welcome.txt", "welcome");
        stage.Content.Write("town/Gate.template.json", """
            { "objects": [ { "name": "Gate", "components": [ { "type": "Transform" }, { "type": "BundleProbe", "fields": { "part": { "asset": "Sign" } } } ] } ] }
            """);
        stage.WriteTemplate("sign", "Sign", "Welcome");
        stage.WriteTemplate("sign", "Post", "Hello");
        stage.Start();
        string[] Left() => [.. new[] { "town.bundle", "sign.bundle", "words.bundle" }.Where(n => stage.Find(n) is not null)];

        // Held by somebody, or by a thing that was made of it.
        var sign = stage.Open("sign.bundle", ResourceLoadType.PermanentLoad)!;
        sign.Retain();
        stage.Module.CleanMemory();
        Assert.Equal(3, Left().Length);
        GameObject? gate = null;
        stage.Open("town.bundle")!.LoadGameObject("Gate", ResourceLoadMethod.Sync, made => gate = made);
        sign.Release();
        stage.Module.CleanMemory();
        Assert.Equal(3, Left().Length);
        Assert.Equal("welcome", gate!.GetComponent<BundleProbe>()!.part!.GetComponent<BundleProbe>()!.text!.Text);

        // By somebody who still waits for a part of it.
        EngineObject.DestroyNow(gate);
        string? told = null;
        stage.Open("sign.bundle")!.LoadAsset("Post", ResourceLoadMethod.ASync, asset => told = asset?.Name);
        stage.Module.CleanMemory();
        stage.Until(() => told == "Post");

        stage.Module.CleanMemory();
        Assert.Empty(Left());
        Assert.True(stage.Open("town.bundle")!.IsReady);
    }

    [Fact]
    public void TheListsAreReadAnewAfterAnUpdate()
    {
        stage.Content.Write("words/Hello.txt", "hello");
        stage.WriteTemplate("sign", "Sign", "Hello");
        stage.Content.Write("town/Gate.template.json", """
            { "objects": [ { "name": "Gate", "components": [ { "type": "Transform" }, { "type": "BundleProbe", "fields": { "part": { "asset": "Sign" } } } ] } ] }
            """);
        stage.Start();
        stage.Open("town.bundle"); // nobody uses it, but it needs the others
        var helper = Quarn.Modular.Ioc.IoCRepository.Instance.Get<IAssetLocalHelper>()!;
        Assert.True(helper.CheckAssetRes("Hello", out var entry));
        Assert.Equal("words.bundle", entry!.assetbundle);
        Assert.False(helper.CheckAssetRes("hello"));

        stage.Content.Write("words/More.txt", "more");
        stage.WriteTemplate("ui", "Door", "More");
        stage.Pack();
        foreach (var text in new[] { false, true })
        {
            AssetBundleConfig.BUseSBP = text;
            stage.Module.ReloadAssetBundleResInfo();
            Assert.Null(stage.Find("words.bundle"));
            Assert.True(helper.CheckAssetRes("More"));
            Assert.Equal(["words.bundle"], helper.GetAssetBundleDepInfo("ui.bundle")!);
            helper.GetAssetBundleAllDepDict().Clear();
        }
        AssetBundleConfig.BUseSBP = false;
        // A list that can't be read leaves the last one.
        stage.Files.Missing.Add("config/resbundle.bundle");
        stage.Module.ReloadAssetBundleResInfo();
        Assert.True(helper.CheckAssetRes("More"));
    }

    [Fact]
    public void AClosedRecordServesNoOtherBundleWhileSomebodyHoldsIt()
    {
        stage.Content.Write("words/en/Hello.txt", "hello");
        stage.Content.Write("words/fr/Hello.txt", "bonjour");
        stage.Content.Write("rules/Rules.txt", "");
        stage.Content.Write("bundles.json", """
            { "words/en": { "bundle": "words.bundle", "variant": "en" }, "words/fr": { "bundle": "words.bundle", "variant": "fr" } }
            """);
        stage.Start();
        stage.Files.Variants["words.bundle"] = "words.bundle.en";
        var loader = ResourceLoader.Create();
        string? Read()
        {
            string? text = null;
            loader.LoadTextAsset("Hello", asset => text = asset?.Text, (int)ResourceLoadMethod.Sync);
            return text;
        }
        Assert.Equal("hello", Read());
        var english = stage.Find("words.bundle.en")!;

        stage.Files.Variants["words.bundle"] = "words.bundle.fr";
        stage.Module.ForceUnloadSpecificResource("words.bundle.en");
        for (var i = 0; i < 8; i++)
            Assert.NotSame(english, stage.Module.CreateAssetBundleInfo("x", null));
        Assert.Equal("bonjour", Read());
        Assert.Equal(1, stage.Find("words.bundle.fr")!.RefCount);
        ResourceLoader.Destroy(loader);
        Assert.Equal(0, stage.Find("words.bundle.fr")!.RefCount);
    }
}
