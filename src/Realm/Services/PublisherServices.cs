using System;
using System.Collections.Concurrent;
using System.Collections.Generic;
using System.Net;
using System.Text;
using System.Threading;
using System.Threading.Tasks;
using Brimhold.Realm.Servers;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.Features;

namespace Brimhold.Realm.Services;

/// <summary>
/// Stands in for the publisher's services: each path has an answer of its own, and the next one can be set to see how the client takes
/// it. Open to all threads.
/// </summary>
public sealed class PublisherServices
{
    /// <summary>Bytes of a request that brings no files, and of one that does.</summary>
    private const int LongestForm = 256 << 10, LongestUpload = 30 << 20;

    private sealed record Service(Func<ServiceRequest, ServiceAnswer> Answer, SignatureCheck? Check, int LongestBody);

    private delegate ServiceAnswer? SignatureCheck(ServiceRequest request, IReadOnlyDictionary<string, string> keys);

    private readonly Dictionary<string, Service> services = [];
    private readonly ConcurrentDictionary<string, ConcurrentQueue<ServiceAnswer>> next = new();
    private readonly SessionKeys sessions;

    /// <summary>Each takes several times its length in memory, so the others wait.</summary>
    private readonly SemaphoreSlim uploads = new(2);

    internal PublisherServices(SessionKeys sessions) => this.sessions = sessions;

    /// <summary>How long an upload may take once its turn has come. Two that come drop by drop would hold up all others.</summary>
    internal TimeSpan UploadPatience { get; set; } = TimeSpan.FromSeconds(10);

    internal int FreeUploads => uploads.CurrentCount;

    /// <summary>What the platform tells its clients first.</summary>
    public ApplicationConfiguration Configuration { get; } = new();

    /// <summary>The players and their accounts.</summary>
    public required MemberService Members { get; init; }

    /// <summary>Under which names they play.</summary>
    public required Characters Characters { get; init; }

    /// <summary>In which players are written to.</summary>
    public PlayerLanguages Languages { get; init; } = new();

    /// <summary>What players have to sign, and have signed.</summary>
    public required AgreementService Agreements { get; init; }

    /// <summary>What is for sale, and to whom.</summary>
    public required PaymentHub PaymentHub { get; init; }

    /// <summary>What players have paid for, and got.</summary>
    public required PaymentGateway PaymentGateway { get; init; }

    /// <summary>Gifts for players who know the right word.</summary>
    public required GiftCodes GiftCodes { get; init; }

    /// <summary>What players say about each other.</summary>
    public ReportCentre Reports { get; } = new();

    /// <summary>What is new for the players.</summary>
    public required NoticeService Notices { get; init; }

    /// <summary>What players look like, and what they show each other.</summary>
    public required PictureStore Pictures { get; init; }

    /// <summary>Who wants to hear from the game outside of it.</summary>
    public PushRegistry Push { get; } = new();

    /// <summary>What clients report about themselves.</summary>
    public EventStreams Events { get; } = new();

    /// <summary>How old players are, and what the law lets them do.</summary>
    public AgeService Ages { get; } = new();

    /// <summary>What players and testers have sent in.</summary>
    public FileStorage Storage { get; } = new();

    /// <summary>Where the makers read what testers write.</summary>
    public DebugRoom DebugRoom { get; } = new();

    /// <summary>The games' secret keys by game id.</summary>
    public ConcurrentDictionary<string, string> Keys { get; } = new()
    {
        [SampleGame.DebuggerId] = SampleGame.DebuggerKey,
    };

    /// <summary>The following requests of that path get these answers, one each, whatever the service would say.</summary>
    public void SetNext(string path, params ReadOnlySpan<ServiceAnswer> answers)
    {
        var queue = next.GetOrAdd(path, _ => new());
        foreach (var answer in answers)
            queue.Enqueue(answer);
    }

    /// <summary>Whether an answer of <see cref="SetNext"/> still waits for its request.</summary>
    public bool HasNext(string path) => next.TryGetValue(path, out var answers) && !answers.IsEmpty;

    private void AddAll()
    {
        Add("GET", "/api/baseinfo", _ => ServiceAnswer.Data(new
        {
            ipv4 = IPAddress.Loopback.ToString(),
            ipv6 = IPAddress.IPv6Loopback.ToString(),
            timestamp = DateTimeOffset.UtcNow.ToUnixTimeSeconds(),
            ip_type = 0,
        }));
        Add("POST", "/business/survey/event_questionnaire_create", _ => ServiceAnswer.Data(null), GatewaySignature.Check);
        Add("POST", "/client/login_server_simulator/login", _ => ServiceAnswer.Data(null), MemberSignature.Check);
        Add("POST", "/client/login_server_simulator/check", _ => ServiceAnswer.Data(null), MemberSignature.Check);
        Add("GET", "/client/login_server_simulator/virtual_platform_accounts", _ => ServiceAnswer.Data(SignInPages.People.Keys), MemberSignature.Check);
        Add("POST", "/client/login_server_simulator/virtual_platform_token",
            request => ServiceAnswer.Data(new { virtual_token = SignInPages.MakeToken(request["platform_uid"]) }), MemberSignature.Check);
        foreach (var edition in SampleGame.Editions)
        {
            Keys[edition] = SampleGame.Key;
            Add("GET", $"/appconf/{edition}/{ApplicationConfiguration.Name}", request => Configuration.Answer(request));
            Add("GET", $"/appconf/{edition}/{AgeService.Rules}", request => ApplicationConfiguration.Answer(request, Ages.DescribeRules()));
            Add("GET", $"/appdist/{edition}", _ => ServiceAnswer.Data(new
            {
                store = new { id = edition, name = "the market", bundle_id = "example.brimhold", web_url = "https://pages.brimhold.example/pages/market" },
            }));
            Add("GET", $"/game/forum/{edition}", PlayerPages.Forum);
            Add("GET", $"/game/livechat/{edition}/payment", PlayerPages.PaymentTalk);
        }
        Add("POST", "/ea/message/v1/sendMessage", DebugRoom.Take, GatewaySignature.Check);
        Add("POST", "/storage/game_storage/push", Storage.Take, GatewaySignature.Check, LongestUpload);
        Add("POST", "/storage/game_storage/protracted/cdn/push", Storage.Take, GatewaySignature.Check, LongestUpload);
        Add("PUT", "/api/v1/upload", Storage.TakeFromPage, null, LongestUpload);
        Add("POST", "/common/translation/get", Interpreter.Translate, GatewaySignature.Check);
        Add("POST", "/event/cdkey/exchange", request => GiftCodes.Redeem(request), GatewaySignature.Check);
        Add("POST", "/report_center/report_info/complain/do", request => Reports.Take(request, Members), GatewaySignature.Check);
        Add("GET", "/pages/complaints", Reports.Show);
        Add("POST", "/report_center/report_info/score/do", Reports.TakeOpinion, GatewaySignature.Check);
        Add("GET", "/pages/market", Reports.Sell);
        Add("GET", "/pages/opinions", Reports.ShowOpinions);
        Add("GET", "/gamer/index.html", PlayerPages.Survey);
        Add("GET", "/game/device/entry", request => PlayerPages.Devices(request, Members, Characters));
        Add("POST", "/report_center/app_bug_collect/collect", Storage.TakeReport, GatewaySignature.Check, LongestUpload);
        foreach ((var method, var path, var answer) in MemberService.Routes)
            Add(method, path, request => answer(Members, request), GatewaySignature.Check);
        foreach ((var method, var path, var answer) in AgreementService.Routes)
            Add(method, path, request => answer(Agreements, request), GatewaySignature.Check);
        foreach ((var method, var path, var answer) in AgreementService.PageRoutes)
            Add(method, path, request => answer(Agreements, request));
        foreach ((var method, var path, var answer) in PaymentHub.Routes)
            Add(method, path, request => answer(PaymentHub, request), GatewaySignature.Check);
        foreach ((var method, var path, var answer) in PaymentGateway.Routes)
            Add(method, path, request => answer(PaymentGateway, request), GatewaySignature.Check);
        Add("GET", "/ums/verify/client/get_state", request => Ages.DescribePlayer(request), GatewaySignature.Check);
        foreach ((var path, var answer) in AgeService.PageRoutes)
            Add("GET", path, request => answer(Ages, request));
        foreach ((var method, var path, var answer) in SignInPages.Routes)
            Add(method, path, answer);
        Add("GET", "/business/message_integration/get_notice", request => Notices.Describe(request), GatewaySignature.Check);
        foreach ((var path, var answer) in NoticeService.PageRoutes)
            Add("GET", path, request => answer(Notices, request));
        Add("POST", "/business/resource_storage/upload", request => Pictures.Take(request), GatewaySignature.Check, LongestUpload);
        Add("GET", "/pictures", request => Pictures.Show(request));
        Add("POST", "/common/push/register_device", Push.Register, GatewaySignature.Check);
        Add("POST", "/common/push/set_msg_opened", Push.Open, GatewaySignature.Check);
        Add("POST", "/", Events.Take, null, LongestUpload);
        Add("GET", "/pages/reports", Events.Show);
        Add("GET", "/pages/welcome", _ => ServicePages.Welcome);
        Add("GET", "/pages/terms", ServicePages.Terms);
        Add("GET", "/pages/privacy", ServicePages.Privacy);
    }

    private void Add(string method, string path, Func<ServiceRequest, ServiceAnswer> answer, SignatureCheck? check = null, int longestBody = LongestForm) =>
        services.Add($"{method} {path}", new Service(answer, check, longestBody));

    internal void AddTo(WebApplication web)
    {
        AddAll();
        web.Use(async (context, proceed) =>
        {
            string path = context.Request.Path;
            if (next.TryGetValue(path, out var queue) && queue.TryDequeue(out var answer))
                await Send(context, answer);
            else if (services.TryGetValue($"{context.Request.Method} {path}", out var service))
            {
                await Send(context, await Answer(service, context));
            }
            else
                await proceed(context);
        });
    }

    private async Task<ServiceAnswer> Answer(Service service, HttpContext context)
    {
        if (context.Request.ContentLength > service.LongestBody)
            return ServiceAnswer.OfStatus(StatusCodes.Status413PayloadTooLarge);
        context.Features.Get<IHttpMaxRequestBodySizeFeature>()!.MaxRequestBodySize = service.LongestBody;
        if (service.LongestBody <= LongestForm || context.Request.ContentLength <= LongestForm)
            return await Read();
        await uploads.WaitAsync(context.RequestAborted);
        try
        {
            using var patience = new CancellationTokenSource(UploadPatience);
            await using var end = patience.Token.Register(context.Abort);
            return await Read();
        }
        finally
        {
            uploads.Release();
        }

        async Task<ServiceAnswer> Read()
        {
            var request = await ServiceRequest.Read(context.Request, sessions, Languages);
            return service.Check?.Invoke(request, Keys) ?? service.Answer(request);
        }
    }

    private static async Task Send(HttpContext context, ServiceAnswer answer)
    {
        if (answer == ServiceAnswer.Silence)
            await Task.Delay(Timeout.Infinite, context.RequestAborted);
        if (answer == ServiceAnswer.Break)
        {
            context.Abort();
            return;
        }
        if (answer.After is { } moment)
            await moment.WaitAsync(context.RequestAborted);
        context.Response.StatusCode = answer.Status;
        foreach ((var name, var value) in answer.Headers)
            context.Response.Headers[name] = value;
        var body = answer.Bytes.Length > 0 ? answer.Bytes : Encoding.UTF8.GetBytes(answer.Text);
        if (body.Length == 0)
            return;
        context.Response.ContentType = answer.ContentType;
        await context.Response.Body.WriteAsync(body, context.RequestAborted);
    }
}
