using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Game.Tests.Resources;
using Brimhold.Toolkit.Resources;
using HexTiles;
using Quarn.Modular.Ioc;
using Xunit;

namespace Brimhold.Game.Tests.HexMap;

public sealed class ResLoadTests : IDisposable
{
    private readonly BundleStage stage = new();
    private readonly LentThings things = new();
    private readonly List<string?> got = [];

    public ResLoadTests()
    {
        IoCRepository.Instance.Bind<IAssetPoolService>(things);
        stage.Content.Write("scene/land/config/Fields.txt", "land");
        stage.Content.Write("scene/land/texture/Ground.txt", "land");
        stage.Content.Write("scene/snow/config/Glacier.txt", "snow");
        stage.Start();
    }

    private static ResLoadManager Loader => ResLoadManager.Instance;

    public void Dispose()
    {
        Loader.Destroy();
        MapLoadingManager.Instance.Destroy();
        stage.Dispose();
    }

    [Theory, InlineData(true), InlineData(false)]
    public void WhatIsAskedOfAMapWaitsForItsBundles(bool arrives)
    {
        Delay("land");
        Loader.InitMap("land");
        Ask("Fields");
        stage.Frame(3);
        Assert.Empty(got);
        Deliver("land", arrives);
        stage.Until(() => got.Count > 0);
        Assert.Equal([arrives ? "land" : null], got);
    }

    [Fact]
    public void NobodyIsCalledWhenTheMapWasLeftMeanwhile()
    {
        Delay("land");
        Loader.InitMap("land");
        Ask("Fields");
        things.IsLate = true;
        Loader.LoadAssetFromPool("Oak", true, oak => got.Add(oak?.Name));
        Loader.Destroy();
        Loader.InitMap("land");
        things.Deliver();
        Deliver("land", true);
        stage.Frame(5);
        Assert.Empty(got);
        Assert.Empty(things.Lent);
    }

    [Fact]
    public void AnotherMapCompletesThisOneAsSoonAsItsBundleIsOpen()
    {
        var isPrepared = false;
        MapLoadingManager.Instance.StartLoading(null);
        MapLoadingManager.Instance.RegisterLoadStep(LoadStepType.Prepare, () =>
        {
            Loader.InitMap("land");
            Delay("snow");
            Loader.InitMapPatchRes("snow", "nowhere");
        });
        MapLoadingManager.Instance.RegisterLoadStep(LoadStepType.End, () => isPrepared = true);
        Frame(4);
        Assert.False(isPrepared);
        Ask("Fields");
        Loader.LoadMapTextureAtPath("Ground", Take, ResourceLoadMethod.Sync, typeof(TextAsset));
        Deliver("snow", true);
        stage.Until(() =>
        {
            Frame(1);
            return isPrepared;
        });
        Ask("Glacier");
        Ask("Fields");
        Assert.Equal(["land", "land", "snow", "land"], got);
    }

    [Fact]
    public void AnAssetLivesUntilItsLastUserGivesItBack()
    {
        Loader.InitMap("land");
        Loader.InitMap("snow");
        var assets = new List<EngineObject?>();
        for (var i = 0; i < 2; i++)
            Loader.LoadMapAssetAtPath("Fields", assets.Add, ResourceLoadMethod.Sync, typeof(TextAsset));
        Loader.UnLoadConfigAsset("Fields", assets[0]);
        Assert.True(assets[0] != null);
        Loader.UnLoadConfigAsset("Fields", assets[0]);
        Assert.True(assets[0] == null);
        Loader.UnLoadConfigAsset("Fields", assets[0]);
        Ask("Fields");
        Assert.Equal(["land"], got);
    }

    /// <summary>Ground that has left the view before its picture came, and ground that shows the same one.</summary>
    [Theory, InlineData("config"), InlineData("texture"), InlineData("any")]
    public void WhoGivesAnAssetBackAtOnceLeavesItToThoseWhoWaitForItToo(string from)
    {
        var name = from == "texture" ? "Ground" : "Fields";
        var answers = new List<EngineObject?>();
        void Load(Action<EngineObject?> then)
        {
            if (from == "config")
                Loader.LoadMapAssetAtPath(name, then, ResourceLoadMethod.ASync, typeof(TextAsset));
            else if (from == "texture")
                Loader.LoadMapTextureAtPath(name, then, ResourceLoadMethod.ASync, typeof(TextAsset));
            else
                Loader.LoadAssetAtPath<TextAsset>(name, then, ResourceLoadMethod.ASync);
        }
        void GiveBack(EngineObject? asset)
        {
            Loader.UnLoadConfigAsset(name, asset);
            Loader.UnLoadTexturedAsset(name, asset);
            Loader.UnLoadCommonAsset(name, asset);
        }
        Loader.InitMap("land");
        Load(GiveBack);
        Load(answers.Add);
        stage.Until(() => answers.Count > 0);
        Assert.True(answers[0]);
        GiveBack(answers[0]);
        Assert.False(answers[0]);
    }

    [Fact]
    public void WithoutBundlesThereIsNothingButAnAnswer()
    {
        var before = AssetBundleConfig.ResourceLoadMode;
        AssetBundleConfig.ResourceLoadMode = ResourceLoadMode.AssetDataBase;
        try
        {
            Loader.InitMap("land");
            Loader.InitMapPatchRes("snow", null);
            Ask("Fields");
            Assert.Equal([null], got);
            Assert.Equal("Assets/Res/SceneMap/2/config/map_1_0.bytes", CommonDefine.PathConfig.GetHexChunkDataCfg("2", 1, 0));
        }
        finally
        {
            AssetBundleConfig.ResourceLoadMode = before;
        }
    }

    /// <summary>The map's configuration must be downloaded first.</summary>
    private void Delay(string map)
    {
        stage.Files.Missing.Add($"scene/{map}/config.bundle");
        stage.Files.Downloads[$"scene/{map}/config.bundle"] = null;
    }

    private void Deliver(string map, bool arrives)
    {
        if (arrives)
            stage.Files.Missing.Clear();
        stage.Files.Finish($"scene/{map}/config.bundle", arrives);
    }

    private void Ask(string name) => Loader.LoadMapAssetAtPath(name, Take, ResourceLoadMethod.Sync, typeof(TextAsset));

    private void Take(EngineObject? asset) => got.Add((asset as TextAsset)?.Text);

    private void Frame(int count)
    {
        for (; count > 0; count--)
        {
            stage.Frame();
            MapLoadingManager.Instance.Update();
        }
    }
}
