using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Realm.Servers;

namespace Brimhold.Realm.Services;

/// <summary>
/// The people behind the game, as players meet them: pages to read, and word of what is new there. Whoever opens a page has read it. Open to all
/// threads.
/// </summary>
public sealed class NoticeService(Records records)
{
    private const string Kept = "readings";
    /// <param name="Texts">Title and body in English, and perhaps in Chinese and Thai.</param>
    private sealed record Page(string Name, string Scene, int News, params (string Title, string Body)[] Texts);

    private static readonly Page[] pages =
    [
        new("hub", "ticket", 2, ("Letters from the steward", """
            <h3>Welcome to the hold</h3>
            <p>The gate is open, the soup is warm, and the builders wait for your word.</p>
            <h3>The fair has come</h3>
            <p>Its wheel turns for everybody, and the old lock still keeps its secret.</p>
            <p>Look into the <a href="/service/chat">guardroom</a>, or read the <a href="/pages/terms">terms of the hold</a>.</p>
            """), ("管家的来信", $"""
            <h3>欢迎来到城堡</h3>
            <p>城门开着，汤还热着，工匠们就等您一句话。</p>
            <h3>庆典开始了</h3>
            <p>命运之轮人人可转，那把古老的锁还守着它的秘密。</p>
            <p>您可以去<a href="/service/chat">守卫室</a>看看，或阅读<a href="/pages/terms?game_id={SampleGame.ChineseId}">城堡条款</a>。</p>
            """), ("จดหมายจากพ่อบ้าน", """
            <h3>ยินดีต้อนรับสู่ปราสาท</h3>
            <p>ประตูเปิดอยู่ ซุปยังอุ่น และเหล่าช่างรอคำสั่งของคุณ</p>
            <h3>งานกลางฤดูร้อนมาถึงแล้ว</h3>
            <p>วงล้อเสี่ยงโชคหมุนให้ทุกคน และแม่กุญแจโบราณยังเก็บความลับไว้</p>
            <p>แวะดู<a href="/service/chat">ห้องยาม</a> หรืออ่าน<a href="/pages/terms">ข้อกำหนดของปราสาท</a></p>
            """)),
        new("farewell", "", 0, ("Leave the hold", """
            <p>Whoever goes hands back his key, his house and his horse. The gatekeeper waits for thirty days, in case you think again.</p>
            <p><a href="javascript:closeView()">I'd rather stay</a></p>
            """)),
        new("chat", "livechat", 0, ("The guardroom", """
            <p>Nobody sits here. Warm your hands at the fire, and ask the others in your land: they read what you say in the chat.</p>
            """), ("守卫室", """
            <p>这里没有人值守。请在火边暖暖手，有事就在聊天里问问同一领地的人，他们看得到。</p>
            """), ("ห้องยาม", """
            <p>ไม่มีใครนั่งอยู่ที่นี่ ผิงไฟให้มืออุ่น แล้วถามคนอื่นในดินแดนของคุณทางแชตเถอะ พวกเขาอ่านอยู่</p>
            """)),
        new("community", "game_community", 1, ("The market square", """
            <p><b>New on the board:</b> the fair stays for another week, and the tailor has learnt to sew banners.</p>
            """)),
        new("membership", "prime", 1, ("The steward's table", """
            <p>Friends of the hold sit further up. There are fresh candles, and the bread comes earlier.</p>
            """)),
    ];

    private readonly List<Reading> readings = records.Read<Reading>(Kept);

    internal static readonly (string Path, Func<NoticeService, ServiceRequest, ServiceAnswer> Answer)[] PageRoutes =
        [.. pages.Select(page => ("/service/" + page.Name, (Func<NoticeService, ServiceRequest, ServiceAnswer>)((service, request) => service.Show(page, request))))];

    internal ServiceAnswer Describe(ServiceRequest request)
    {
        if (request.User is not { } user)
            return ServiceAnswer.NotLoggedIn;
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
        var (title, body) = request.Pick(page.Texts);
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
