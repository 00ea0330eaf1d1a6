/*
 * After a login SendGeneralEvents puts the player, the login type and the user's id into static
 * fields, then sends sign-up, launch, retention, system version and registration events in that
 * order. The fields have to be set first, because SendOwn and SendEvent read them. LocalStorage
 * carries the state between runs: the time of the last launch event, the time of the first login,
 * and a flag with a count of attempts for each event that goes through SendOnce. Everything ends
 * in SendEvent, so an exception from a vendor there also cuts off the steps that would follow.
 */
using System;
using System.Collections.Generic;
using System.Globalization;
using System.Linq;
using System.Text.RegularExpressions;
using Brimhold.Engine;

namespace Quillon;

// The events after a login that tell whether players stay. What is stored keeps each from being counted twice.
public static partial class QuillonSDK
{
    private const string Prefix = "orn.ad.sdk.primary.", LaunchDate = Prefix + "launch.date", FirstLogin = Prefix + "ad.day.two.retension";

    /// <summary>After which an event is given up: a client that dies in the midst of one would send it for ever.</summary>
    private const int MostAttempts = 3;

    /// <summary>
    /// Days are counted with the first login as day 1, so day 2 is the morrow. The numbers become
    /// part of stored keys and event names, as in DAY7_RETENTION.
    /// </summary>
    private static readonly int[] retentionDays = [2, 3, 4, 5, 6, 7, 14, 30, 60, 90, 120, 150, 180];

    /// <summary>By the version of the phone's system.</summary>
    private static readonly int[] androidApiLevels = [0, 0, 7, 11, 14, 20, 23, 24, 26, 28, 29, 30];

    private static string loginType = "guest";

    /// <summary>After each login.</summary>
    public static void SendGeneralEvents(ORNPlayer player, string loginType, bool isNewestUser)
    {
        (QuillonSDK.player, QuillonSDK.loginType, currentUserId) = (player, loginType, player.userId);
        // No flag is stored for the sign-up; the caller's answer alone decides.
        if (isNewestUser)
        {
            UniformLogger.Info(TAG, "AD-OnSignUp");
            SendOwn(EventNames.SignUp, ("method", loginType.Length > 0 ? loginType : "guest"));
        }
        SendLaunchEvent();
        SendDayRetentionEvents();
        if (IsAndroidOSVersionAbove(SystemInfo.OperatingSystem))
            SendOnce(Prefix + "ad.os.version.above", Prefix + "ad.os.version.above.times", () => SendOwn(EventNames.PlatformVersionAbove));
        SendOnce(Prefix + "ad.complete_registion", Prefix + "ad.complete_registion.times", () => Send("orn_complete_registration", new()
        {
            ["orn_complete_registration_method"] = loginType,
            ["userid"] = currentUserId,
        }));
    }

    /// <summary>Once on each day.</summary>
    private static void SendLaunchEvent()
    {
        var past = LocalStorage.ReadLong(LaunchDate);
        if (past != 0 && !DateTimeHelper.DoesExceedOneNaturalDay(past))
            return;
        // Written before anything is sent, so a vendor that throws doesn't make the launch go out
        // again on the same day.
        LocalStorage.WriteLong(LaunchDate, DateTimeHelper.GetNowTimeStamp());
        UniformLogger.Info(TAG, "AD-OnLaunch");
        if (vendors.OfType<IOptionInfoTask>().FirstOrDefault() is not { } named)
        {
            SendOwn(EventNames.AppLaunch);
            return;
        }
        named.GetFirebaseAnalyticsInstanceId(lookup =>
        {
            // The order of the pattern matters: Result is read only from a task that has
            // succeeded, so it can neither block nor throw. An empty id, as without consent, leads
            // to the event without it.
            if (lookup is { IsCompletedSuccessfully: true, Result.Length: > 0 })
                SendOwn(EventNames.AppLaunch, ("ga4f_aiid", lookup.Result));
            else
                SendOwn(EventNames.AppLaunch);
        });
    }

    private static void SendDayRetentionEvents()
    {
        var first = LocalStorage.ReadLong(FirstLogin);
        // Zero stands for no login yet. The time is only noted then, so the first login sends no
        // retention event.
        if (first == 0)
        {
            UniformLogger.Info(TAG, "[Day_Retension] no first login time");
            LocalStorage.WriteLong(FirstLogin, DateTimeHelper.GetNowTimeStamp());
            return;
        }
        foreach (var day in retentionDays)
        {
            if (day == 2 ? !DateTimeHelper.IsMorrow(first) : !DateTimeHelper.IsNthDay(first, day))
                continue;
            UniformLogger.Info(TAG, $"[Day_Retension] is day {day} retension");
            // Day 2 gives the very key of FirstLogin; the endings .flag and .times keep its
            // entries apart from the stored time.
            var key = $"{Prefix}ad.day.{(day == 2 ? "two" : day.ToString(CultureInfo.InvariantCulture))}.retension";
            SendOnce(key + ".flag", key + ".times", () => SendOwn($"DAY{day}_RETENTION"));
        }
    }

    /// <param name="system">With a word such as <c>API-31</c>.</param>
    internal static bool IsAndroidOSVersionAbove(string system) =>
        AndroidLevel().Match(system) is { Success: true } level
        && int.Parse(level.ValueSpan, CultureInfo.InvariantCulture) >= androidApiLevels[Math.Clamp(requireAndroidVersion, 0, androidApiLevels.Length - 1)];

    /// <summary>
    /// The count goes up before the sending and the flag is set after it. If send throws or the
    /// program dies, the flag stays unset and a later login tries again, until the count is 3.
    /// </summary>
    private static void SendOnce(string flagKey, string timesKey, Action send)
    {
        var times = LocalStorage.ReadInt(timesKey);
        if (LocalStorage.ReadBoolean(flagKey) || times >= MostAttempts)
            return;
        LocalStorage.WriteInt(timesKey, times + 1);
        send();
        LocalStorage.WriteBoolean(flagKey, true);
    }

    /// <summary>With who the player is.</summary>
    private static void SendOwn(string name, params ReadOnlySpan<(string Key, object? Value)> more)
    {
        Dictionary<string, object?> parameters = new() { ["userid"] = currentUserId };
        foreach (var (key, value) in more)
            parameters[key] = value;
        if (player is { charId.Length: > 0 })
            parameters["char_id"] = player.charId;
        SendEvent(name, parameters);
    }

    /// <summary>
    /// Nine digits at most stay below the limit of int, so the parsing can't overflow. With version
    /// 10 required the level is 29: API-31 passes, API-28 doesn't.
    /// </summary>
    [GeneratedRegex(@"(?<=(^| )API-)\d{1,9}(?= |$)")]
    private static partial Regex AndroidLevel();
}
