using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Realm.Servers;

namespace Brimhold.Realm.Services;

/// <summary>
/// The people behind the game, as players meet them: pages to read, and word of what is new there. Whoever opens a page has read it. Open to all
/// threads.
/// </summary>
public sealed class NoticeService(Records records, PlayerLanguages? languages = null)
{
    private const string Kept = "readings";
    private const int InvalidToken = 910;

    /// <param name="Texts">Title and body in English, and perhaps in Chinese and Thai.</param>
    private sealed record Page(string Name, string Scene, int News, params (string Title, string Body)[] Texts);

    private static readonly Page[] pages =
    [
        new("hub", "ticket", 2, ("The steward's desk", """
            <h1>The steward's desk</h1>
            <p><b>Word from the steward.</b> Your letter about the creaking gate has come. The carpenter will see to it before the next snow.</p>
            <p><b>And another one.</b> The owl that you have lost sits on the chapel's roof. She doesn't want to come down.</p>
            <p>Ask about <a href="/service/chat">anything else</a>, or read the <a href="/pages/terms">terms of the hold</a>.</p>
            """), ("管家的书桌", """
            <h1>管家的书桌</h1>
            <p><b>管家来信。</b>您那封关于城门吱嘎作响的信收到了。下一场雪之前，木匠会去修好它。</p>
            <p><b>还有一封。</b>您走失的猫头鹰正蹲在礼拜堂的屋顶上，不肯下来。</p>
            <p>您可以<a href="/service/chat">询问其他事情</a>，或阅读<a href="/pages/terms">城堡条款</a>。</p>
            """), ("โต๊ะของพ่อบ้าน", """
            <h1>โต๊ะของพ่อบ้าน</h1>
            <p><b>ข่าวจากพ่อบ้าน</b> จดหมายของคุณเรื่องประตูที่ดังเอี๊ยดมาถึงแล้ว ช่างไม้จะซ่อมก่อนหิมะตกครั้งหน้า</p>
            <p><b>และอีกฉบับ</b> นกฮูกที่คุณทำหายเกาะอยู่บนหลังคาโบสถ์ มันไม่ยอมลงมา</p>
            <p>ถาม<a href="/service/chat">เรื่องอื่น</a> หรืออ่าน<a href="/pages/terms">ข้อตกลงของปราสาท</a></p>
            """)),
        new("farewell", "", 0, ("Leave the hold", """
            <h1>Leave the hold</h1>
            <p>Whoever goes hands back his key, his house and his horse. The gatekeeper waits for thirty days, in case you think again.</p>
            <p><a href="javascript:closeView()">I'd rather stay</a></p>
            """)),
        new("chat", "livechat", 0, ("A word at the fire", """
            <h1>A word at the fire</h1>
            <p>Somebody is always awake in the guardroom. Sit down, he'll be with you when the soup is ready.</p>
            """), ("炉边谈话", """
            <h1>炉边谈话</h1>
            <p>守卫室里总有人醒着。请坐，等汤煮好了他就来陪您。</p>
            """), ("คุยกันข้างกองไฟ", """
            <h1>คุยกันข้างกองไฟ</h1>
            <p>ในห้องยามมีคนตื่นอยู่เสมอ เชิญนั่ง เขาจะมาหาคุณเมื่อซุปเสร็จ</p>
            """)),
        new("community", "game_community", 1, ("The market square", """
            <h1>The market square</h1>
            <p><b>New on the board:</b> the fair stays for another week, and the tailor has learnt to sew banners.</p>
            """)),
        new("membership", "prime", 1, ("The steward's table", """
            <h1>The steward's table</h1>
            <p>Friends of the hold sit further up. There are fresh candles, and the bread comes earlier.</p>
            """)),
    ];

    private readonly List<Reading> readings = records.Read<Reading>(Kept);

    internal static readonly (string Path, Func<NoticeService, ServiceRequest, ServiceAnswer> Answer)[] PageRoutes =
        [.. pages.Select(page => ("/service/" + page.Name, (Func<NoticeService, ServiceRequest, ServiceAnswer>)((service, request) => service.Show(page, request))))];

    internal ServiceAnswer Describe(ServiceRequest request)
    {
        if (request.User is not { } user)
            return ServiceAnswer.Refusal(InvalidToken, "Nobody is logged in with this token");
        lock (readings)
        {
            var read = readings.Find(reading => reading.User == user)?.Scenes ?? [];
            return ServiceAnswer.Data(pages.Where(page => page.Scene.Length > 0).Select(page => new
            {
                scene = page.Scene,
                data_type = 1,
                data = new { notice = read.Contains(page.Scene) ? 0 : page.News, show_entry = 1 },
            }));
        }
    }

    private ServiceAnswer Show(Page page, ServiceRequest request)
    {
        if (page.News > 0 && request.User is { } user)
            Remember(user, page.Scene);
        var (title, body) = languages is null ? page.Texts[0] : languages.Pick(request.User, page.Texts);
        return ServicePages.Page(title, body);
    }

    private void Remember(string user, string scene)
    {
        lock (readings)
        {
            var reading = readings.Find(known => known.User == user);
            if (reading == null)
                readings.Add(reading = new Reading { User = user });
            if (reading.Scenes.Contains(scene))
                return;
            reading.Scenes.Add(scene);
            records.Write(Kept, readings);
        }
    }
}
