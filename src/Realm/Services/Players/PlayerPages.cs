using System;
using System.Linq;
using System.Net;
using Brimhold.Realm.Servers;

namespace Brimhold.Realm.Services;

/// <summary>Pages that know the player by the token in their address: the forum, the payment talk, the survey and the devices.</summary>
internal static class PlayerPages
{
    private sealed record SurveyWords(
        string Title, string Question, string Reward, string[] Answers, string Rather, string Thanks, string Written, string Seal, string Back);

    private static readonly SurveyWords[] surveys =
    [
        new("A question at the gate", "How do you like the hold?", "There is a small reward for an answer.",
            ["It feels like home", "The beds are hard", "More cheese, please"], "I'd rather not say",
            "Thank you", "The chronicler has it. Your seal ends the survey.", "Put your seal under it", "Back to the game"),
        new("城门口的问题", "您喜欢这座城堡吗？", "回答有小小的奖励。", ["像家一样", "床太硬了", "请多来点奶酪"], "我不想说",
            "谢谢您", "编年史官已经记下来了。盖上印章，问卷就结束了。", "盖上您的印章", "返回游戏"),
        new("คำถามที่ประตู", "คุณชอบปราสาทนี้ไหม", "มีรางวัลเล็กๆ สำหรับคำตอบ", ["เหมือนอยู่บ้าน", "เตียงแข็งไป", "ขอชีสเพิ่ม"], "ไม่อยากบอก",
            "ขอบคุณ", "อาลักษณ์จดไว้แล้ว ประทับตราแล้วก็เสร็จสิ้น", "ประทับตราของคุณ", "กลับไปที่เกม"),
    ];

    public static ServiceAnswer Forum(ServiceRequest request) => ServicePages.Page("The forum", $"""
        <p>{Greet(request)}</p>
        <h3>Wolves at the east gate</h3><p>Seen twice this week. Bring a torch, and don't bring the sheep.</p>
        <h3>Who has borrowed my ladder?</h3><p>It is the long one. The bell tower isn't finished yet.</p>
        <hr><p><a href="javascript:closeView()">Back to the game</a></p>
        """);

    public static ServiceAnswer PaymentTalk(ServiceRequest request) => ServicePages.Page("The treasurer listens", $"""
        <p>{Greet(request)} Did something that you have paid for not come?</p>
        <p>He already knows your device: {WebUtility.HtmlEncode(request["game_info"])}</p>
        <hr><p><a href="javascript:closeView()">Back to the game</a></p>
        """);

    /// <summary>Who plays on the device that asks, and whether he can on others.</summary>
    public static ServiceAnswer Devices(ServiceRequest request, MemberService members, Characters characters)
    {
        var device = WebUtility.HtmlEncode(request["orn_udid"].ToUpperInvariant() is { Length: > 6 } id ? id[..6] : request["orn_udid"]);
        var user = request.User ?? "";
        var name = WebUtility.HtmlEncode(characters.FindLatest(user) ?? "Guest");
        var hasAccount = members.HasAccount(request.User);
        return ServicePages.Page(request.Pick("Your devices", "您的设备", "อุปกรณ์ของคุณ"), request.Pick($"""
            <h1>The keys to your hold</h1>
            <p><b>This device</b> ({device}): {name}, player {user}</p>
            <p>{(hasAccount
                ? "Your account opens the gate for you on any other device, too."
                : "Link an account to your hold, and it opens the gate for you on any other device, too.")}</p>
            <hr><p><a href="javascript:closeView()">Back to the game</a></p>
            """, $"""
            <h1>您城堡的钥匙</h1>
            <p><b>此设备</b>（{device}）：{name}，玩家 {user}</p>
            <p>{(hasAccount ? "您的账号在其他设备上也能为您打开城门。" : "为您的城堡绑定一个账号，在其他设备上也能打开城门。")}</p>
            <hr><p><a href="javascript:closeView()">返回游戏</a></p>
            """, $"""
            <h1>กุญแจสู่ปราสาทของคุณ</h1>
            <p><b>อุปกรณ์นี้</b> ({device}): {name} ผู้เล่น {user}</p>
            <p>{(hasAccount ? "บัญชีของคุณเปิดประตูให้คุณบนอุปกรณ์อื่นได้ด้วย" : "ผูกบัญชีกับปราสาทของคุณ แล้วจะเปิดประตูบนอุปกรณ์อื่นได้ด้วย")}</p>
            <hr><p><a href="javascript:closeView()">กลับไปที่เกม</a></p>
            """));
    }

    public static ServiceAnswer Survey(ServiceRequest request)
    {
        var words = request.Pick(surveys);
        return request["answer"].Length > 0
            ? ServicePages.Page(words.Thanks, $"""
                <p>{words.Written}</p>
                <p><a href="javascript:surveyComplete()">{words.Seal}</a></p>
                <hr><p><a href="javascript:closeWebView()">{words.Back}</a></p>
                """)
            : ServicePages.Page(words.Title, $"""
                <h1>{words.Question}</h1>
                <p>{(request["bonus"] == "1" ? words.Reward : "")}</p>
                {string.Concat(words.Answers.Select(answer => $"<p>{Answer(request, answer)}</p>"))}
                <hr><p><a href="javascript:closeWebView()">{words.Rather}</a></p>
                """);
    }

    private static string Answer(ServiceRequest request, string text) =>
        $"<a href=\"{request.Path}?key={Uri.EscapeDataString(request["key"])}&sso_token={Uri.EscapeDataString(request["sso_token"])}&answer={Uri.EscapeDataString(text)}\">{text}</a>";

    private static string Greet(ServiceRequest request)
    {
        if (request.User is not { } user)
            return "Welcome, stranger.";
        return $"Welcome, {WebUtility.HtmlEncode(request["name"] is { Length: > 0 } name ? name : "traveller " + user)}.";
    }
}
