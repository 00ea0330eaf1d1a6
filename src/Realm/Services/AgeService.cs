using System;
using System.Collections.Concurrent;
using System.Collections.Generic;
using System.Globalization;
using System.Text.Json;

namespace Brimhold.Realm.Services;

/// <summary>What the realm believes of players who haven't proved anything to it.</summary>
public enum KnownAge
{
    /// <summary>There is no law that asks.</summary>
    None,
    Guest,

    /// <summary>Their papers are being looked at.</summary>
    Verifying,
    Minor,
    Adult,
}

/// <summary>How old players are, and in which hours those may play who aren't known to be adults.</summary>
/// <param name="From">By the player's clock, such as <c>20:00</c>; null for all day.</param>
public sealed record RealmAge(KnownAge Is = KnownAge.None, string? From = null, string? To = null)
{
    /// <param name="text">Such as <c>minor</c> or <c>minor:20:00-21:00</c>.</param>
    /// <exception cref="FormatException">It is no age; the message says why.</exception>
    public static RealmAge Parse(string text)
    {
        var parts = text.Split(':', 2);
        if (!Enum.TryParse(parts[0], true, out KnownAge age) || !Enum.IsDefined(age))
            throw new FormatException($"An age is {string.Join(", ", Enum.GetNames<KnownAge>())}, not {text}");
        if (parts.Length == 1)
            return new(age);
        if (parts[1].Split('-') is [var from, var to] && IsTime(from) && IsTime(to))
            return new(age, from, to);
        throw new FormatException($"The hours of play are written like minor:20:00-21:00, not {text}");
    }

    private static bool IsTime(string text) => TimeOnly.TryParseExact(text, "H:mm", CultureInfo.InvariantCulture, DateTimeStyles.None, out _);
}

/// <summary>Knows who the players are, by their age or by what they have proved on its page, and the rules for minors. Open to all threads.</summary>
public sealed class AgeService
{
    public const string Rules = "compliance_v4";

    /// <summary>In seconds. Somebody who tries another age at the next start needn't wait.</summary>
    private const int Memory = 10;

    /// <summary>Until the realm ends.</summary>
    private readonly ConcurrentDictionary<string, KnownAge> proved = new();

    internal static readonly (string Path, Func<AgeService, ServiceRequest, ServiceAnswer> Answer)[] PageRoutes =
    [
        ("/cn/user", (_, request) => ServicePages.Page("实名认证", $"""
            <h1>请问您是谁？</h1>
            <p>守门人要看一眼您的证件。</p>
            <p>{Link(request, KnownAge.Adult, "我已满 18 周岁")}</p>
            <p>{Link(request, KnownAge.Minor, "我未满 18 周岁")}</p>
            <p>{Link(request, KnownAge.Verifying, "证件在家里，我稍后寄来")}</p>
            """)),
        ("/cn/user/proved", (service, request) =>
        {
            if (request.User is { } user && Enum.TryParse(request["is"], out KnownAge age))
                service.proved[user] = age;
            return ServicePages.Page("实名认证", "<h1>谢谢</h1><p>守门人记住您了。</p><p><a href=\"javascript:closeView()\">返回游戏</a></p>");
        }),
    ];

    /// <summary>From now on.</summary>
    public RealmAge Age { get; set; } = new();

    internal ServiceAnswer DescribePlayer(ServiceRequest request)
    {
        if (request.User is not { } user)
            return ServiceAnswer.NotLoggedIn;
        var age = proved.GetValueOrDefault(user, Age.Is);
        var isKnown = age is KnownAge.Minor or KnownAge.Adult;
        return ServiceAnswer.Data(new
        {
            state = isKnown ? 1 : age == KnownAge.Verifying ? 0 : -1,
            is_adult = age == KnownAge.Minor ? 0 : 1,
            juveniles_level = age == KnownAge.Minor ? 2 : 0,
            name = isKnown ? "石小溪" : "",
            idcard = isKnown ? "330000********0000" : "",
            pi = isKnown ? "sample-" + user : null,
            cache = new { duration = Memory, expires_at = DateTimeOffset.UtcNow.ToUnixTimeSeconds() + Memory },
            extra = new { today_is_legal_holiday = 0 },
        });
    }

    internal string DescribeRules()
    {
        if (Age.Is == KnownAge.None)
            return """{"on": 0}""";
        var hours = Age.From == null ? "每天都可以" : $"只能在每天{Age.From}到{Age.To}之间";
        return JsonSerializer.Serialize(new
        {
            on = 1,
            realname = new { on = 1, mode = "force" },
            verifying = new { asAdult = 0 },
            guest = new
            {
                on = 1,
                advanceNotice = "守门人还不认识您。<color=#E0A935>进入城堡之前，请先完成实名认证。</color>",
                periodAllowed = Hours($"守门人还不认识您。实名认证之前，您{hours}进入城堡。"),
                paymentCap = new { text = new { restricted = "守门人还不认识您，集市的商人暂时不能卖东西给您。请先完成实名认证。" }, cap = Cap("-1", "-1") },
            },
            minors = new
            {
                on = 1,
                advanceNotice = $"您未满 18 周岁，{hours}进入城堡。\n\n- 未满 12 周岁：不能在集市消费；\n- 未满 16 周岁：每次不超过 50 元，每月不超过 200 元；\n"
                    + "- 未满 18 周岁：每次不超过 100 元，每月不超过 400 元。\n请妥善安排游戏时间，记得早点休息。",
                periodAllowed = Hours($"您未满 18 周岁，<color=#E0A935>{hours}</color>进入城堡。城门现在关着，请到时候再来。"),
                stagedPaymentCap = new
                {
                    stage1 = new { text = Spent("您未满 12 周岁，不能在集市消费。"), cap = Cap("-1", "-1") },
                    stage2 = new { text = Spent("您未满 16 周岁，每次不能超过 50 元，每月不能超过 200 元。本月已消费 {usedQuota} 元。"), cap = Cap("50", "200") },
                    stage3 = new { text = Spent("您未满 18 周岁，每次不能超过 100 元，每月不能超过 400 元。本月已消费 {usedQuota} 元。"), cap = Cap("100", "400") },
                },
            },
        });
    }

    private static object Spent(string text) => new { restricted = text };

    private static object Cap(string single, string monthly) => new { single, monthly };

    private static string Link(ServiceRequest request, KnownAge age, string text) =>
        $"<a href=\"/cn/user/proved?sso_token={Uri.EscapeDataString(request["sso_token"])}&is={age}\">{text}</a>";

    private object? Hours(string refusal) => Age.From == null ? null : new { from = Age.From, to = Age.To, text = new { restricted = refusal } };
}
