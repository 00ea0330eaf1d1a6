using System;
using System.Linq;
using Brimhold.Realm;
using Brimhold.Realm.Services;
using Brimhold.Sdk.Services;
using ORN.Core.Error;
using ORN.Modules.GameActivities.CDKey;
using Xunit;

namespace Brimhold.Sdk.Tests.Services;

public class GiftCodeTests
{
    private const string Path = "/event/cdkey/exchange";

    private static string Redeem(PlayingStage stage, string code, bool breaks = false) =>
        stage.Ask(told => stage.Kungfu.GetPreparedGameActivities().GetCDKeyController().Redeem(code, new Game(told, breaks)));

    private sealed class Game(Action<string> told, bool breaks) : ORNOnCDKeyRedeemCallback
    {
        public void OnRedeemed(ORNRedeemedResult result)
        {
            told($"{result.IsRedeemSuccess} {result.Code} {result.Message} {result.Award?.Items?[0].Number}");
            if (breaks)
                throw new InvalidOperationException("The game stumbles over its gift");
        }

        public void OnFailure(ORNError error) => told(error.GetReadableUniqueCode());
    }

    [Fact]
    public void ACodeBringsItsGiftOnceToEachCharacter()
    {
        using var stage = new PlayingStage();
        Assert.Equal("True 0 granted 500", Redeem(stage, " firstlight", breaks: true));
        Assert.Equal("False 1002 used ", Redeem(stage, "FIRSTLIGHT"));
        Assert.Equal("False 1001 unknown ", Redeem(stage, "a&b=c"));
        stage.Character = new(new string('x', 17));
        Assert.Equal("False 1004 nobody ", Redeem(stage, "FIRSTLIGHT"));
        stage.Character = new("Toren");
        Assert.Equal("True 0 granted 500", Redeem(stage, "FIRSTLIGHT"));
        Assert.All(stage.Services.PaymentGateway.Orders, order => Assert.Equal(1, order.Delivery));
    }

    [Fact]
    public void ARepeatedRequestIsToldWhatTheFirstOneDidNotHear()
    {
        using var stage = new PlayingStage();
        stage.Faults.Add(RealmFault.Unheard, Path, times: 1);
        Assert.Equal("True 0 granted 500", Redeem(stage, "FIRSTLIGHT"));
        Assert.Equal("False 1002 used ", Redeem(stage, "FirstLight"));
        Assert.Single(stage.Services.PaymentGateway.Orders);
    }

    [Fact]
    public void WhatGoesWrongHasACode()
    {
        using var stage = new PlayingStage();
        foreach (var answer in (string[])["""{"error":{"code":0},"data":{}}""", """{"error":{"code":"E42"},"data":{"award":{}}}"""])
        {
            stage.Services.SetNext(Path, new ServiceAnswer(200, answer));
            Assert.Equal("410103-5001", Redeem(stage, "HARVEST"));
        }
        stage.Server = null;
        Assert.Equal("410103", Redeem(stage, "HARVEST"));
        Assert.Empty(stage.Services.PaymentGateway.Orders);
        (stage.Server, stage.Character) = (new(1), new("0")); // so the game calls a player who has none yet
        Assert.Equal("410103", Redeem(stage, "HARVEST"));
        Assert.Empty(stage.Services.PaymentGateway.Orders);
        stage.Character = new("Elira");
        stage.Services.SetNext(Path, Enumerable.Repeat(ServiceAnswer.Break, 20).ToArray());
        Assert.StartsWith("410102-", Redeem(stage, "HARVEST"));
    }
}
