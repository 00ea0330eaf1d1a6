using System;
using System.Buffers.Text;
using System.Collections.Generic;
using System.Linq;
using System.Net;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;

namespace Brimhold.Realm.Services;

/// <summary>
/// The pages on which players say who they are at the publisher and at other platforms. Everybody may be anybody here: the client shows no
/// fields to write in, so each page offers a few people.
/// </summary>
internal static class SignInPages
{
    private const string Cancelled = "1001";

    /// <summary>By the names that the member service knows them by, in English, Chinese and Thai.</summary>
    public static IReadOnlyDictionary<string, string[]> People { get; } = new Dictionary<string, string[]>
    {
        ["ysolde"] = ["Ysolde, who keeps the mill", "伊索尔德，磨坊主人", "อิโซลด์ ผู้ดูแลโรงสี"],
        ["corwin"] = ["Corwin, smith of the lower gate", "科温，下城门的铁匠", "คอร์วิน ช่างตีเหล็กประตูล่าง"],
        ["maren"] = ["Maren, rider of the north road", "玛伦，北路的骑手", "มาเรน ผู้ขี่ม้าแห่งถนนสายเหนือ"],
    };

    internal static readonly (string Method, string Path, Func<ServiceRequest, ServiceAnswer> Answer)[] Routes =
    [
        ("GET", "/embed/entry", AskAtThePublisher),
        ("GET", "/embed/result", ThankYou),
        ("GET", "/v3.2/dialog/oauth", request => AskForToken(request, "Facebook")),
        ("GET", "/authorize", request => AskForToken(request, "VK")),
        ("GET", "/blank.html", ThankYou),
        ("GET", "/o/oauth2/v2/auth", AskForCode),
        ("POST", "/oauth2/v4/token", ChangeCode),
    ];

    /// <summary>Only the name counts; the rest makes each token a new one.</summary>
    public static string MakeToken(string name) => $"{name}.{Guid.NewGuid():N}";

    private static ServiceAnswer ThankYou(ServiceRequest request) => ServicePages.Page(
        request.Pick("Welcome back", "欢迎回来", "ยินดีต้อนรับกลับ"),
        $"<p>{request.Pick("Thank you. The game goes on.", "谢谢，游戏继续。", "ขอบคุณ เกมดำเนินต่อแล้ว")}</p>");

    private static ServiceAnswer AskAtThePublisher(ServiceRequest request)
    {
        if (!IsSigned(request))
        {
            var shut = request.Pick("The gate is shut", "城门已关闭", "ประตูปิดอยู่");
            var why = request.Pick("This page was opened without the seal of the game.", "此页面没有游戏的印章。", "หน้านี้ถูกเปิดโดยไม่มีตราของเกม");
            return ServicePages.Page(shut, $"<p>{why}</p>");
        }
        string Result(string token, bool isNew) => $"/embed/result?code=0&token={token}&is_new_user={(isNew ? 1 : 0)}&msg=";
        return Ask(request, request.Pick("Your Brimhold account", "您的 Brimhold 账号", "บัญชี Brimhold ของคุณ"),
            request["scenario"] == "bind"
                ? request.Pick("Which account shall we link?", "要绑定哪个账号？", "จะเชื่อมบัญชีไหน")
                : request.Pick("Who knocks?", "谁在敲门？", "ใครมาเคาะประตู"),
            People.Select(person => (request.Pick(person.Value), Result(MakeToken(person.Key), false)))
                .Append((request.Pick("Somebody new", "新来的人", "คนใหม่"), Result(MakeToken("guest-" + RandomNumberGenerator.GetHexString(6, true)), true))),
            $"/embed/result?code={Cancelled}&token=&msg=cancelled");
    }

    /// <summary>The token goes straight into the address that the page leads to.</summary>
    private static ServiceAnswer AskForToken(ServiceRequest request, string platform)
    {
        var back = request["redirect_uri"];
        var state = "&state=" + Uri.EscapeDataString(request["state"]);
        return Ask(request, platform, WhoAreYou(request),
            People.Select(person => (request.Pick(person.Value), $"{back}#access_token={MakeToken(person.Key)}{state}")), $"{back}#error=access_denied{state}");
    }

    /// <summary>The code holds the sender's challenge, so that nobody else can change it into a token.</summary>
    private static ServiceAnswer AskForCode(ServiceRequest request)
    {
        var back = $"{request["redirect_uri"]}?state={Uri.EscapeDataString(request["state"])}";
        string Code(string name) => Uri.EscapeDataString($"4/{name}.{request["code_challenge"]}");
        return Ask(request, "Google", WhoAreYou(request), People.Select(person => (request.Pick(person.Value), $"{back}&code={Code(person.Key)}")), back + "&error=access_denied");
    }

    private static ServiceAnswer ChangeCode(ServiceRequest request)
    {
        var challenge = Base64Url.EncodeToString(SHA256.HashData(Encoding.ASCII.GetBytes(request["code_verifier"])));
        var isGood = (request["client_id"], request["client_secret"], request["grant_type"]) == (SampleGame.GoogleId, SampleGame.GoogleSecret, "authorization_code");
        return isGood && request["code"].Split('/', '.') is ["4", var name, var sent] && sent == challenge
            ? new ServiceAnswer(200, JsonSerializer.Serialize(new { access_token = MakeToken(name), token_type = "Bearer" }))
            : new ServiceAnswer(400, """{"error":"invalid_grant"}""");
    }

    /// <summary>Like the headers of other requests; the key is only the game's id, since the whole address is shown.</summary>
    private static bool IsSigned(ServiceRequest request)
    {
        var signed = new SortedDictionary<string, string>(StringComparer.Ordinal) { ["resource"] = request.Path.TrimStart('/') };
        foreach (var name in (string[])["orn_game_id", "orn_nonce", "orn_udid", "orn_uiid"])
            signed["x-" + name.Replace('_', '-')] = request[name];
        foreach (var name in (string[])["scenario", "for_audting"])
        {
            if (request[name].Length > 0)
                signed[name] = request[name];
        }
        var text = string.Join('&', signed.Select(pair => $"{pair.Key}={pair.Value}"));
        return Digest(text + Digest(request["orn_game_id"])) == request["orn_sign"];
    }

    private static string Digest(string text) => Convert.ToHexStringLower(MD5.HashData(Encoding.UTF8.GetBytes(text)));

    private static string WhoAreYou(ServiceRequest request) => request.Pick("Who are you here?", "您在这里是谁？", "ที่นี่คุณคือใคร");

    private static ServiceAnswer Ask(ServiceRequest request, string title, string question, IEnumerable<(string Name, string Address)> people, string no)
    {
        static string Link(string text, string address) => $"""<a href="{WebUtility.HtmlEncode(address)}">{text}</a>""";
        return ServicePages.Page(title, $"<h1>{question}</h1>{string.Concat(people.Select(person => $"<p>{Link(person.Name, person.Address)}</p>"))}<hr>"
            + $"<p>{Link(request.Pick("Not now", "以后再说", "ไว้ก่อน"), no)}</p>");
    }
}
