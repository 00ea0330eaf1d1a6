using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Sdk.Agreement;
using ORN.Core.Error;
using Plateform;
using Plateform.AdsEvent;
using Quillon;
using Xunit;

namespace Brimhold.Game.Tests.Platform;

/// <summary>What the trackers are told of the game's events, each in its own words.</summary>
public sealed class VendorTests : IDisposable
{
    private readonly Stage stage = new();
    private string[] errors = [];

    public VendorTests()
    {
        InitFlowHelper.SharedInstance().TrackAD("1001");
        QuillonSDK.SendGeneralEvents(new ORNPlayer("77"), "", false);
    }

    public void Dispose()
    {
        QuillonSDK.UnInitialize();
        FirebaseClient.Client = new FirebaseClient();
        stage.Dispose();
    }

    private string[] Told(Action act)
    {
        using var log = new LogLines();
        act();
        errors = log.Errors;
        return [.. log.Lines.Where(line => line.StartsWith("Facebook: ") || line.StartsWith("Firebase: ") || line.StartsWith("AppsFlyer: ") || line.StartsWith("qlnsdk: "))];
    }

    public static TheoryData<string, Action, string[]> Events => new()
    {
        { "level", () => PlateformInterface.LevelUp(12, 3), ["Facebook: fb_mobile_level_achieved fb_level=3", "Firebase: level_up character=12 level=3"] },
        {
            "purchase", () => PlateformInterface.Purchase(4.99f, "EUR"), ["Facebook: purchase 4.99 EUR product_title=EUR num_items=4.99"]
        },
        {
            "guide", () => PlateformInterface.TutorialComplete("5", "first steps"),
            [
                "Facebook: fb_mobile_tutorial_completion fb_content=first steps fb_content_id=5 fb_success=1",
                "Firebase: tutorial_complete",
                "AppsFlyer: af_tutorial_completion af_content=first steps af_tutorial_id=5 af_success=1 userid=77",
            ]
        },
        { "group", () => PlateformInterface.JoinGroup("g7"), ["Firebase: join_group group_id=g7", "AppsFlyer: join_group group_id=g7 userid=77"] },
        { "deed", () => PlateformInterface.UnlockedAchievement(8), ["Facebook: fb_mobile_achievement_unlocked fb_description=8", "Firebase: unlock_achievement achievement_id=8"] },
        { "earned", () => PlateformInterface.EarnVirtualCurrency("gold", 50), ["Firebase: earn_virtual_currency virtual_currency_name=gold value=50 currency=USD"] },
        {
            "spent", () => PlateformInterface.SpendVirtualCurrency("gold", 2, "shop", 7.5, "sword"),
            [
                "Facebook: fb_mobile_spent_credits 7.5 fb_content=gold fb_content_id=2 fb_content_type=shop",
                "Firebase: spend_virtual_currency virtual_currency_name=gold value=7.5 item_name=sword currency=USD",
            ]
        },
        { "version", () => PlateformInterface.ORNSendEvents("PLATFORM_VERSION_AND_ABOVE"), ["Firebase: ANDROID_6_AND_ABOVE", "AppsFlyer: ANDROID_6_AND_ABOVE"] },
        { "research", () => PlateformInterface.ORNSendEvents("Market_Research_Sign_Up"), ["AppsFlyer: SIGN_UP"] },
        { "step", () => PlateformInterface.ORNSendEvents("Battle_Win"), ["Firebase: Battle_Win"] },
        {
            "the game's own", () => PlateformInterface.SendAdsEvent("feast", """{"guests":3,"cost":2.5,"id":5000000000,"day":"2026-03-30T10:00:00Z","of":null}"""),
            [.. new[] { "Facebook", "Firebase", "AppsFlyer" }.Select(name => $"{name}: feast guests=3 cost=2.5 id=5000000000 day=2026-03-30T10:00:00Z of= userid=77")]
        },
        { "without a name", () => PlateformInterface.SendAdsEvent("", "{}"), [] },
        { "to one alone", () => PlateformInterface.SendAFAdsEvent("feast", ""), ["AppsFlyer: feast"] },
    };

    [Theory]
    [MemberData(nameof(Events))]
    public void EachTrackerHearsItInItsOwnWords(string what, Action act, string[] expected)
    {
        Assert.Equal(expected, Told(act));
        Assert.True(errors.Length == 0, what);
    }

    [Fact]
    public void AnEventThatLacksWhatATrackerNeedsReachesTheOthers()
    {
        Assert.Equal(["AppsFlyer: SIGN_UP"], Told(() => PlateformInterface.SendAdsEvent("SIGN_UP", "")));
        Assert.Single(errors);
        Assert.Equal(["Firebase: spend_virtual_currency value=much currency=USD"],
            Told(() => PlateformInterface.SendAdsEvent("orn_spend_virtual_currency", """{"orn_spend_virtual_currency_value":"much"}""")));
        Assert.Single(errors);
        Assert.Equal(["Facebook: feast userid=77", "Firebase: feast userid=77", "AppsFlyer: feast userid=77"], Told(() => PlateformInterface.SendAdsEvent("feast", "{broken")));
        Assert.Single(errors);
    }

    private const string Google = "GOOGLE_ANALYTICS_SDK", AppsFlyer = "APPSFLYER_SDK";

    [Theory]
    [InlineData(null, "", "", "Firebase: consent granted, AppsFlyer: needs no consent")]
    [InlineData("US", "", Google, "Firebase: consent granted, AppsFlyer: needs no consent")]
    [InlineData("EU", Google, "", "Firebase: consent granted, AppsFlyer: consent granted")]
    [InlineData("eu", "", Google, "Firebase: consent denied, AppsFlyer: consent denied")]
    [InlineData("eu", Google, AppsFlyer, "Firebase: consent granted, AppsFlyer: consent denied")]
    [InlineData("eu", AppsFlyer, "", "")]
    public void InEuropeThePlayerDecides(string? region, string agreed, string refused, string expected)
    {
        var told = Told(() => QuillonSDK.SetORNUserConsent(region, [agreed], [refused]));
        Assert.Equal(expected, string.Join(", ", told.Where(line => line != "AppsFlyer: starts"))); // which it does once in a process
    }

    /// <summary>At once, and not only from the next start on.</summary>
    [Fact]
    public void WhatAPlayerSavesInTheSettingsReachesTheTrackersAndAFailureDoesNot()
    {
        var settings = new ORNAgreementSigningInSetting { UserRegion = "EU" };
        QuillonSDK.SetORNUserConsent("EU", [Google], []);
        Assert.Equal(["Firebase: consent denied", "AppsFlyer: consent denied"], Told(() => Save(ORNError.NoneError(), [], [Google, AppsFlyer])));
        Assert.Empty(Told(() => Save(ORNError.Error("320601"), [Google, AppsFlyer], [])));
        Assert.Equal(["Firebase: consent granted", "AppsFlyer: consent denied"], Told(() => Save(ORNError.NoneError(), [Google], [AppsFlyer])));

        void Save(ORNError error, List<string> agreed, List<string> refused) => AgreementSigningHelper.Instance.OnSigningFinished(error, settings, agreed, refused);
    }

    private sealed class Missing : FirebaseClient
    {
        public override void CheckAndFixDependencies(Action<int> completed) => completed(3);
    }

    [Fact]
    public void WithoutFirebasesClientTheOthersGoOn()
    {
        FirebaseClient.Client = new Missing();
        InitFlowHelper.SharedInstance().TrackAD("1001");
        Assert.Equal(["Facebook: feast userid=77", "AppsFlyer: feast userid=77"], Told(() => PlateformInterface.ORNSendEvents("feast")));

        PlateformInterface.isFirebaseInit = false;
        var sender = new FirebaseEventTracker();
        Assert.Empty(Told(() => sender.SendEvent("feast", "")));
        Assert.Empty(Told(() => PlateformInterface.FirebaseLogEvent("start", "7")));
        PlateformInterface.StartFirebase(); // looked at is enough
        Assert.Equal(["Facebook: feast userid=77", "AppsFlyer: feast userid=77"], Told(() => sender.SendEvent("feast", "")));
        Assert.Equal(["Firebase: start userid=7"], Told(() => PlateformInterface.FirebaseLogEvent("start", "7")));
    }

    [Fact]
    public void KeysStayOutOfTheLogAndThePublishersOwnServiceGetsNumbersAsNumbers()
    {
        using var log = new LogLines();
        var vendor = new ORNVendorAWS(new("k0", "1", "a0", "s0", "here", "stream"), new("7", ""));
        InitFlowHelper.SharedInstance().TrackAD("1001");
        Assert.DoesNotContain(log.Lines, line => line.Contains("s0") || line.Contains("a0") || line.Contains("k0") || line.Contains("vK7mQz2RtYw9HsLx4BnPd3"));

        Dictionary<string, object?> step = new() { ["step"] = 3L };
        Assert.Equal(["qlnsdk: user 77", """qlnsdk: feast {"step":3}"""], Told(() => vendor.SendEvent("feast", step)));
        Assert.Equal(["qlnsdk: user 77", """qlnsdk: tutorial_begin {"step":"3"}"""], Told(() => vendor.SendEvent("orn_tutorial_begin", step)));
        Assert.Equal(["qlnsdk: user 77"], Told(() => vendor.SendEvent("orn_level_up", step)));
        Dictionary<string, object?> purchase = new() { ["orn_purchase_amount"] = 2.5f, ["orn_purchase_currency"] = "EUR" };
        Assert.Equal(["qlnsdk: user 77"], Told(() => vendor.SendEvent("orn_purchase", purchase)));
        Assert.Single(errors);
        purchase["orn_purchase_parameters"] = null;
        Assert.Equal(["qlnsdk: user 77", "qlnsdk: purchase 2.5 EUR"], Told(() => vendor.SendEvent("orn_purchase", purchase)));
        Assert.Equal("""{"game_id":"7"}""", new ORNAWSContext(null, "", null, null, null, "7").ToString());
    }
}
