/*
 * Tests how the publisher's JSON becomes rules and what those rules then allow: a minor's spending
 * by age level, fields that can't be read, and hours of play. The tests call the parsing and
 * checking functions directly, without an SDK that runs. Two things they share with other tests,
 * the current culture and the SDK's clock, are replaced here and put back in Dispose, which xUnit
 * calls after each case.
 */
using System;
using System.Globalization;
using Brimhold.Sdk.Agreement;
using ORN.Core;
using Xunit;

namespace Brimhold.Sdk.Tests.Agreement.Compliance;

/// <summary>What the publisher's rules let a player do. What they don't say restricts nobody, and what can't be read costs only itself.</summary>
public sealed class ComplianceRuleTests : IDisposable
{
    /// <summary>
    /// Read before the constructor's body runs, since field initializers come first; later it would
    /// be the comma culture that Dispose puts back.
    /// </summary>
    private readonly CultureInfo culture = CultureInfo.CurrentCulture;

    /// <summary>On a device that writes amounts with a comma.</summary>
    public ComplianceRuleTests()
    {
        // The invariant culture is read-only, so a copy is changed. With these separators swapped,
        // parsing by the device's culture would take "50.5" for 505.
        var other = (CultureInfo)CultureInfo.InvariantCulture.Clone();
        (other.NumberFormat.NumberDecimalSeparator, other.NumberFormat.NumberGroupSeparator) = (",", ".");
        CultureInfo.CurrentCulture = other;
    }

    public void Dispose()
    {
        CultureInfo.CurrentCulture = culture;
        ORNSDKContext.GetNowTimeStampMillisecondAction = null;
    }

    /// <summary>
    /// Formats without regard to the device, so that a comma in a result can't come from here.
    /// "none" means no caps at all, "0 0 0 " caps that name no amount.
    /// </summary>
    private static string Describe(ORNPurchaseRestriction? caps) =>
        caps == null ? "none" : string.Create(CultureInfo.InvariantCulture, $"{caps.Single} {caps.Daily} {caps.Monthly} {caps.Tips?.Restricted}");

    /// <summary>
    /// What isn't said becomes 0, and spaces around an amount do no harm. A word in place of an
    /// amount costs that stage its caps, but not the other stage. A minor of unknown age is held to
    /// the youngest stage.
    /// </summary>
    [Theory]
    [InlineData("""{"stage1":{"cap":{"single":"-1"},"text":{"restricted":"young"}},"stage2":{"cap":{"single":" 50.5 ","monthly":"200"}}}""", "-1 0 0 young", "-1 0 0 young", "50.5 0 200 ")]
    [InlineData("""{"stage1":{"cap":{"single":50}},"stage2":{"cap":{"single":"much"}}}""", "0 0 0 ", "0 0 0 ", "none")]
    [InlineData("""{"stage1":{}}""", "none", "none", "none")]
    [InlineData("\"words\"", "none", "none", "none")]
    public void WhatAMinorMaySpendGoesByHisAge(string caps, string unknown, string youngest, string older)
    {
        var rules = ComplianceConfiguration.Create($$$"""{"on":1,"minors":{"on":1,"stagedPaymentCap":{{{caps}}}}}""")!;
        string At(ORNJuvenilesLevel level) =>
            Describe(ORNComplianceRestrictions.CreateMinorRestrictions(new() { IsMinor = true, JuvenilesLevel = level }, rules).PurchaseRestriction);
        Assert.Equal((unknown, youngest, older), (At(ORNJuvenilesLevel.Unknow), At(ORNJuvenilesLevel.Level1), At(ORNJuvenilesLevel.Level2)));
    }

    /// <summary>
    /// true, 1 and "1" switch something on, while "yes" doesn't. A guest section may itself be a
    /// string of JSON. A name section that is no object is dropped alone, but an unreadable switch
    /// at the top makes the whole document null.
    /// </summary>
    [Theory]
    [InlineData("{}", "False - - - -")]
    [InlineData("""{"on":true,"realname":{"on":"1","mode":"FORCE"},"guest":{"on":"yes","durationAllowed":{"general":"1.5","legalHolidays":""}}}""", "True True Force False 1.5/0")]
    [InlineData("""{"on":"1","realname":"no","guest":"{\"on\":1,\"periodAllowed\":{\"from\":\"25:00\"}}","verifying":{}}""", "True - - True -")]
    [InlineData("""{"on":"maybe"}""", "null")]
    [InlineData("no rules", "null")]
    public void RulesAreReadAsFarAsTheyCan(string document, string expected)
    {
        var rules = ComplianceConfiguration.Create(document);
        var guest = rules?.GuestComplianceConfig;
        var duration = guest?.DurationAllowed is { } allowed ? string.Create(CultureInfo.InvariantCulture, $"{allowed.General}/{allowed.LegalHolidays}") : "-";
        Assert.Equal(expected, rules == null ? "null"
            : $"{rules.On} {rules.RealNameConfig?.On.ToString() ?? "-"} {rules.RealNameConfig?.Mode switch { null => "-", var mode => ComplianceHelper.GetMode(mode) }}".TrimEnd()
                + $" {guest?.On.ToString() ?? "-"} {duration}");
        // The third document has a period that starts at 25:00. It has to be dropped while the
        // guest section around it stays, as its "True" shows.
        Assert.Null(guest?.PeriodAllowed);
    }

    /// <summary>
    /// Both ends belong to the period: 21:00:00 is allowed and 21:00:01 refused. From 22:00 to 2:00
    /// it runs over midnight. With equal ends nobody may play, and an end of 24:00 leaves even noon
    /// allowed.
    /// </summary>
    [Theory]
    [InlineData("20:00", "21:00", "20:00:00 21:00:00", "19:59:59 21:00:01")]
    [InlineData("22:00", "2:00", "23:30:00 01:15:00", "12:00:00")]
    [InlineData("0:00", "0:00", "", "00:00:00 20:30:00")]
    [InlineData("20:00", "24:00", "12:00:00", "")]
    public void AMinorsHoursGoByTheDevicesClock(string start, string end, string allowed, string refused)
    {
        foreach ((var times, var isRefused) in new[] { (allowed, false), (refused, true) })
        {
            foreach (var time in times.Split(' ', StringSplitOptions.RemoveEmptyEntries))
            {
                // Kind Local makes the conversion use the device's time zone, so the instant
                // handed over is the one at which the device's own clock shows this time.
                DateTimeOffset now = DateTime.SpecifyKind(new DateTime(2026, 5, 4) + TimeSpan.Parse(time, CultureInfo.InvariantCulture), DateTimeKind.Local);
                ORNSDKContext.GetNowTimeStampMillisecondAction = now.ToUnixTimeMilliseconds;
                Assert.Equal(isRefused, ORNComplianceStatus.CheckViolation(new() { Start = start, End = end }));
            }
        }
    }
}
