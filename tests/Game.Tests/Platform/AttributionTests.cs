using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Threading.Tasks;
using Brimhold.Engine;
using Quillon;
using Xunit;

namespace Brimhold.Game.Tests.Platform;

/// <summary>What vendors hear of players, and on which day.</summary>
public sealed class AttributionTests : IDisposable
{
    private readonly Stage stage = new();
    private readonly Vendor vendor = new();
    private readonly Clock clock = new();

    public AttributionTests()
    {
        DateTimeHelper.Clock = clock;
        QuillonSDK.UnInitialize(); // the last game's vendors stay until the next one
        QuillonSDK.AttachVendor(vendor);
    }

    public void Dispose()
    {
        QuillonSDK.UnInitialize();
        QuillonSDK.SetIsDebug(false);
        DateTimeHelper.Clock = TimeProvider.System;
        stage.Dispose();
    }

    private sealed class Clock : TimeProvider
    {
        public DateTimeOffset Now = new(2026, 3, 30, 10, 0, 0, TimeSpan.FromHours(2));

        public override TimeZoneInfo LocalTimeZone { get; } = TimeZoneInfo.CreateCustomTimeZone("here", TimeSpan.FromHours(2), "here", "here");
        public override DateTimeOffset GetUtcNow() => Now.ToUniversalTime();
    }

    private sealed class Vendor : ORNADVendor, IOptionInfoTask
    {
        public readonly List<string> Heard = [];

        public void SendEvent(string name, Dictionary<string, object?> customParams) =>
            Heard.Add($"{name} {string.Join(' ', customParams.Select(p => $"{p.Key}={p.Value}"))}".Trim());

        public void SetUserConsent(string? userRegion, List<ORNADVendorType> agree, List<ORNADVendorType> disagree) =>
            Heard.Add($"{userRegion}: {string.Join(' ', agree)} / {string.Join(' ', disagree)}");

        public void GetFirebaseAnalyticsInstanceId(Action<Task<string>>? continuation) => continuation?.Invoke(Task.FromResult("i5"));

        public void Initialize(string gameId, bool fullyInitialize)
        {
        }

        public void UnInitialize()
        {
        }

        public void SetIsDebug(bool debug)
        {
        }
    }

    private string LogIn(string time, bool isNew = false)
    {
        clock.Now = DateTimeOffset.Parse(time + " +02:00", System.Globalization.CultureInfo.InvariantCulture);
        vendor.Heard.Clear();
        QuillonSDK.SendGeneralEvents(new ORNPlayer("77"), "", isNew);
        return string.Join(", ", vendor.Heard);
    }

    [Fact]
    public void EachDayAndEachReturnIsCountedOnce()
    {
        Assert.Equal(
            "SIGN_UP userid=77 method=guest, APP_LAUNCH userid=77 ga4f_aiid=i5, PLATFORM_VERSION_AND_ABOVE userid=77, "
            + "orn_complete_registration orn_complete_registration_method= userid=77",
            LogIn("2026-03-30 10:00", isNew: true));
        Assert.Equal("", LogIn("2026-03-30 23:59"));
        Assert.Equal("APP_LAUNCH userid=77 ga4f_aiid=i5", LogIn("2026-03-31 00:59"));
        Assert.Equal("DAY2_RETENTION userid=77", LogIn("2026-03-31 01:00"));
        Assert.Equal("APP_LAUNCH userid=77 ga4f_aiid=i5", LogIn("2026-04-01 00:30")); // still the second day
        Assert.Equal("DAY3_RETENTION userid=77", LogIn("2026-04-01 02:00"));
        Assert.Equal("APP_LAUNCH userid=77 ga4f_aiid=i5, DAY7_RETENTION userid=77", LogIn("2026-04-05 12:00"));
        Assert.Equal("APP_LAUNCH userid=77 ga4f_aiid=i5", LogIn("2026-04-07 12:00"));
    }

    [Fact]
    public void TheDevicesTokenWaitsForTheConsentAndNoLogHasIt()
    {
        Directory.CreateDirectory(Folders.PersistentData + "/ad");
        File.WriteAllText(Folders.PersistentData + "/ad/orn_ad_info.profile", "device-4711");
        using var log = new LogLines();
        QuillonSDK.SetIsDebug(true);
        QuillonSDK.TrackUninstall();
        Assert.Contains("device-4711", Preferences.GetString("pending_tasks"));
        QuillonSDK.SetORNUserConsent("EU", ["APPSFLYER_SDK", "CHAT_SDK"], ["FACEBOOK_ANALYTICS_SDK"]);
        Assert.False(Preferences.Has("pending_tasks"));
        Assert.Equal(["EU: AppsFlyer / Facebook"], vendor.Heard);
        Assert.Contains(log.Lines, line => line.Contains("TrackUninstallInternal"));
        Assert.DoesNotContain(log.Lines, line => line.Contains("4711"));
    }

    [Fact]
    public void WhatOlderClientsHaveStoredStillCounts()
    {
        Preferences.SetInt("zev.times", 2);
        Preferences.SetInt("zev.flag", 1);
        Preferences.SetString("zev.date", "1774857600");
        Assert.Equal((2, true, 1774857600), (LocalStorage.ReadInt("orn.times"), LocalStorage.ReadBoolean("orn.flag"), LocalStorage.ReadLong("orn.date")));
        LocalStorage.WriteBoolean("orn.flag", false);
        Assert.False(LocalStorage.ReadBoolean("orn.flag"));
        LocalStorage.DeleteKey("orn.date");
        Assert.Equal(0, LocalStorage.ReadLong("orn.date"));
    }

    [Theory]
    [InlineData("2.4.1.17 SU3", "2.4.1+17 with SU3")]
    [InlineData("2.4.1", "2.4.1+2.4.1")]
    [InlineData("2.5.0-beta.2", "2.5.0-beta.2")]
    [InlineData("", "")]
    public void VersionsTellTheirBuild(string text, string version) => Assert.Equal(version, ORNQuillonSDKVersion.Generate(text));
}
