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
    private const int InvalidToken = 910;

    private sealed record Page(string Name, string Scene, int News, string Title, string Body);

    private static readonly Page[] pages =
    [
        new("hub", "ticket", 2, "The steward's desk", """
            <h1>The steward's desk</h1>
            <p><b>Word from the steward.</b> Your letter about the creaking gate has come. The carpenter will see to it before the next snow.</p>
            <p><b>And another one.</b> The owl that you have lost sits on the chapel's roof. She doesn't want to come down.</p>
            <p>Ask about <a href="/service/chat">anything else</a>, or read the <a href="/pages/terms">terms of the hold</a>.</p>
            """),
        new("farewell", "", 0, "Leave the hold", """
            <h1>Leave the hold</h1>
            <p>Whoever goes hands back his key, his house and his horse. The gatekeeper waits for thirty days, in case you think again.</p>
            <p><a href="javascript:closeView()">I'd rather stay</a></p>
            """),
        new("chat", "livechat", 0, "A word at the fire", """
            <h1>A word at the fire</h1>
            <p>Somebody is always awake in the guardroom. Sit down, he'll be with you when the soup is ready.</p>
            """),
        new("community", "game_community", 1, "The market square", """
            <h1>The market square</h1>
            <p><b>New on the board:</b> the fair stays for another week, and the tailor has learnt to sew banners.</p>
            """),
        new("membership", "prime", 1, "The steward's table", """
            <h1>The steward's table</h1>
            <p>Friends of the hold sit further up. There are fresh candles, and the bread comes earlier.</p>
            """),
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
        return ServicePages.Page(page.Title, page.Body);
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
