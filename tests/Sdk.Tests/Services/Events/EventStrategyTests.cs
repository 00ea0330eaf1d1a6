using System;
using System.Diagnostics;
using Brimhold.Sdk.Tests.Kernel;
using ORN.Core;
using ORN.Modules.EventCollection.Internal;
using ORN.Modules.EventCollection.Internal.Client;
using ORN.Modules.EventCollection.Internal.Filter;
using ORN.Modules.EventCollection.Internal.VO;
using ORN.Modules.EventCollection.VO;
using Xunit;

namespace Brimhold.Sdk.Tests.Services.Events;

public sealed class EventStrategyTests : IDisposable
{
    private const string Streams = """ "streams":["id","key","r;sdk","r;game"] """;

    private readonly KernelStage kernel = new();

    public void Dispose() => kernel.Dispose();

    /// <summary>Each as: events, mebibytes, minutes, levels, patterns.</summary>
    [Theory]
    [InlineData("", "1 1 30 511 ", "1 1 30 511 ", "1 1 30 511 ")]
    [InlineData(""" "global":{"edges":[100,5,10]},"sdk-VERSION":{"edges":[20,2,1]} """, "20 2 1 511 ", "100 5 10 511 ", "1 1 30 511 ")]
    [InlineData(""" "global":{"edges":[100,5,10],"levels":496},"game":{"edges":[7,7,7],"discarded":["x"]} """, "100 5 10 496 ", "7 7 7 496 ", "1 1 30 511 ")]
    [InlineData(""" "global":{"edges":[9,9,9],"discarded":["a"]},"sdk":{"edges":["no"],"levels":3},"game-1/2":{"discarded":["b"]},"user":{"levels":8} """, "9 9 9 511 a", "9 9 9 511 b", "1 1 30 8 ")]
    public void ForEachValueTheNarrowestSectionCounts(string sections, string sdk, string game, string user)
    {
        var meta = Meta(Streams + (sections.Length > 0 ? "," : "") + sections.Replace("VERSION", ORNSDKContext.Version.GenerateProduct()));
        var config = EventCollectionConfig.Create(meta, "1/2");
        Assert.Equal((sdk, game, user), (Show(config.SDKConfig()), Show(config.GameConfig()), Show(config.CurrentConfig())));

        static string Show(EventStrategyConfig one) =>
            $"{one.maxRecordCount} {one.maxCacheSize} {one.sendInternal} {one.eventLevel} {string.Join(',', one.eventNameFilters ?? [])}";
    }

    [Theory]
    [InlineData(""" "global":{"edges":[1,2,3]} """, true)]
    [InlineData(""" "global":{"edges":[1,2,3]},"vips":["7"],"user":{"levels":511} """, true)]
    [InlineData(""" "global":{"edges":[1,2]} """, false)]
    [InlineData(""" "global":{"levels":5} """, false)]
    [InlineData(""" "global":{"edges":[1,2,3],"levels":512} """, false)]
    [InlineData(""" "global":{"edges":[1,2,3]},"game":{"discarded":"x"} """, false)]
    [InlineData(""" "global":{"edges":[1,2,3],"discarded":[null]} """, false)]
    [InlineData(""" "global":{"edges":[1,2,3]},"game":5 """, false)]
    public void WhatMakesNoSenseIsNotFollowed(string sections, bool isGood)
    {
        Assert.Equal(isGood, EventHub.VerifyEventCollection(Meta($"{Streams},{sections}"), "1/2"));
        Assert.False(EventHub.VerifyEventCollection(Meta($""" "streams":["id","key","r;sdk"],{sections}"""), "1/2"));
    }

    [Fact]
    public void APatternThatWouldHoldTheGameUpIsLeftOut()
    {
        var strategy = new EventStrategyConfig("") { eventNameFilters = ["(a+)+$", "(", "^b"] };
        var filter = new EventNameFilter();
        var clock = Stopwatch.StartNew();
        for (var i = 0; i < 100; i++)
            Assert.True(filter.IsAcceptable(Packet(new string('a', 60) + "!"), strategy));
        Assert.True(clock.Elapsed.TotalSeconds < 5);
        Assert.False(filter.IsAcceptable(Packet("b"), strategy));
        // It would match this one.
        Assert.True(filter.IsAcceptable(Packet("aaa"), strategy));
    }

    [Theory]
    [InlineData("x", 4, 0x1F0, false)]
    [InlineData("x", 5, 0x1F0, true)]
    [InlineData("x", 0, 511, false)]
    [InlineData("sdk.device", 4, 0, true)]
    public void LevelsAreChosenByBits(string name, int level, int mask, bool isAccepted) =>
        Assert.Equal(isAccepted, new EventLevelFilter().IsAcceptable(Packet(name, level), new EventStrategyConfig("") { eventLevel = mask }));

    private static string Meta(string sections) => """{"ec":{"v1":{""" + sections + "}}}";

    private static SingleEventPacket Packet(string name, int level = 1) => new(new("", "", "", "", "", "", ""), new ORNEvent(name, null), "", level, "");
}
