/*
 * Sends requests through the SDK's HTTP client to a realm started on this machine and checks how
 * they end. The constructor starts the realm and maps every host name to its port, so the requests
 * keep their real-looking addresses. Tests script the realm's next answers with SetNext, build a
 * request with Ask and pass it to Run, which drives frames until the callback fires. Ending
 * records each outcome as text, so one comparison covers code and message. Dispose undoes the
 * static host mapping before the stage and the realm go.
 */
using System;
using System.Collections.Generic;
using System.Linq;
using System.Security.Cryptography;
using System.Text;
using Brimhold.Engine;
using Brimhold.Realm;
using Brimhold.Realm.Services;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.Helper;
using ORN.Core.Components.Engine;
using ORN.Foundation.Net.HTTP;
using ORN.Foundation.Net.HTTP.Request;
using ORN.Foundation.Net.HTTP.Response;
using Xunit;

namespace Brimhold.Sdk.Tests.Foundation;

/// <summary>Requests as the SDK sends them, to a realm on this machine.</summary>
public sealed class RequestTests : IDisposable
{
    private const string Host = "https://service.brimhold.example", Info = "/api/baseinfo", Survey = "/business/survey/event_questionnaire_create";

    /// <summary>
    /// Initializers run from top to bottom, so the stage exists before the client asks for the
    /// global game object's TaskManager.
    /// </summary>
    private readonly Stage stage = new();
    private readonly Realm.Realm realm;
    private readonly HTTPClient client = new(ORNGlobalGameObject.GetInstance().TaskManager);

    public RequestTests()
    {
        realm = Realm.Realm.Start(new RealmOptions { DataFolder = stage.DataFolder + "/realm", FilesFolder = stage.DataFolder + "/published" });
        WebHosts.Map("*", "127.0.0.1", realm.Port);
        // The host is https, so the client has to accept the certificate the realm made for
        // itself.
        WebHosts.RealmCertificate = realm.Certificate;
    }

    public void Dispose()
    {
        // The mapping is static and would send later tests to a realm that has stopped.
        WebHosts.Clear();
        stage.Dispose();
        realm.Dispose();
    }

    /// <summary>
    /// Answers and errors go into the same list, so a request that ended twice, in whatever way,
    /// would leave two entries.
    /// </summary>
    private sealed class Ending : HTTPCallback
    {
        public readonly List<string> All = [];
        public readonly List<float> Progress = [];
        public IHTTPResponse? Response;

        public void OnProgress(IHTTPRequest request, float progress) => Progress.Add(progress);

        public void OnResponse(IHTTPRequest request, IHTTPResponse? response)
        {
            Response = response;
            All.Add($"{response!.GetCode()}");
        }

        public void OnConnectionError(IHTTPRequest request, HTTPException exception) => All.Add($"{exception.GetError()} {exception.Message}");
    }

    /// <summary>
    /// Uses a configuration without retry; a test that needs another one calls RequestConfig again
    /// and replaces it.
    /// </summary>
    private static HTTPRequest.Builder Ask(string path, string method = "GET") =>
        new HTTPRequest.Builder().Domain(Host).Path(path, null).Method(method).RequestConfig(Once());

    /// <summary>
    /// Retry is off so that a scripted failure is seen. A second attempt would meet the realm's
    /// normal answer and hide it.
    /// </summary>
    private static HTTPRequestConfig Once(int milliseconds = 30000)
    {
        var config = new HTTPRequestConfig();
        config.SetConnectTimeOut(milliseconds);
        config.SetShouldRetry(false);
        return config;
    }

    /// <summary>Runs the request to its end, and a few frames more, in which nothing may follow.</summary>
    private Ending Run(IHTTPRequest request)
    {
        var ending = new Ending();
        var call = client.Request(request);
        call.Execute(ending);
        // Cancel answers true once the call is running, but the outcome still arrives and is
        // awaited below.
        Assert.True(call.Cancel(true));
        stage.Until(() => ending.All.Count > 0);
        // Ten more frames give a wrong second callback the time to show itself.
        stage.Frame(10);
        Assert.Single(ending.All);
        return ending;
    }

    [Fact]
    public void AnAnswerComesWithItsTextAndHeaders()
    {
        var request = Ask(Info).Build();
        var ending = Run(request);
        Assert.Equal("200", ending.All[0]);
        // The realm reports the address it was called from, which is the loopback one.
        Assert.Equal("127.0.0.1", JObject.Parse(ending.Response!.GetBody()!.GetString())["data"]!["ipv4"]);
        Assert.Equal("application/json", ending.Response.GetHeaders().GetValue("CONTENT-TYPE"));
        Assert.NotEmpty(request.GetFinalHeaders().GetValue("x-send-date"));
        // Headers added while sending appear in the final ones; the request's own set stays as it
        // was built.
        Assert.Equal("", request.GetHeaders().GetValue("x-send-date"));
    }

    /// <summary>
    /// 401 and 304 reach the caller as answers, to be judged there. 204, 404 and 500 end as error
    /// 906, with 204 worded differently from the others.
    /// </summary>
    [Theory]
    [InlineData(401, "401")]
    [InlineData(304, "304")]
    [InlineData(204, "906 http request error for server2.204")]
    [InlineData(404, "906 http request error for server.HTTP status 404")]
    [InlineData(500, "906 http request error for server.HTTP status 500")]
    public void StatusesAreAnswersOrFailures(int status, string end)
    {
        // Scripts the next answer for this path; once the scripted ones are used up, the realm
        // answers normally again.
        realm.Services.SetNext(Info, ServiceAnswer.OfStatus(status));
        Assert.Equal(end, Run(Ask(Info).Build()).All[0]);
    }

    [Fact]
    public void SilenceEndsWithTheTimeOutAndIsTriedOnceMore()
    {
        // The first request uses one silence; the second, with its retry, uses the other two.
        realm.Services.SetNext(Info, ServiceAnswer.Silence, ServiceAnswer.Silence, ServiceAnswer.Silence);
        Assert.Equal("905 http request error for net.Request timeout", Run(Ask(Info).RequestConfig(Once(1000)).Build()).All[0]);
        var twice = Once(1000);
        twice.SetShouldRetry(true);
        var request = Ask(Info).RequestConfig(twice).Build();
        Assert.StartsWith("905", Run(request).All[0]);
        // The realm would speak again, and one request gets only one second attempt in its life.
        realm.Services.SetNext(Info, ServiceAnswer.OfStatus(500));
        // A retry would have met the normal answer and ended with 200, so 906 proves that none was
        // made. The run after it finds the script empty and succeeds.
        Assert.StartsWith("906", Run(request).All[0]);
        Assert.Equal("200", Run(request).All[0]);
    }

    /// <summary>Read as JSON it would take many times its length.</summary>
    [Fact]
    public void AnAnswerWithoutEndIsNone()
    {
        // One byte more than 8 MiB, so the limit itself is what refuses it.
        realm.Services.SetNext(Info, new ServiceAnswer(200, "", "application/json") { Bytes = new byte[(8 << 20) + 1] });
        Assert.StartsWith("905", Run(Ask(Info).Build()).All[0]);
    }

    [Fact]
    public void ASecondAttemptMayBringTheAnswer()
    {
        realm.Services.SetNext(Info, ServiceAnswer.OfStatus(503));
        // Without a configuration of its own the request retries by default: 503 first, then the
        // normal 200.
        Assert.Equal("200", Run(Ask(Info).RequestConfig(null).Build()).All[0]);
    }

    [Fact]
    public void WhatCantBeSentFailsWithACode()
    {
        // Nothing is sent for the first two: a missing domain gives 900 and an unsupported method
        // 903. An unusable address fails like a broken connection, with 905.
        Assert.Equal("900 domain is null.", Run(new HTTPRequest.Builder().Build()).All[0]);
        Assert.Equal("903 unSupport request DELETE", Run(Ask(Info, "DELETE").Build()).All[0]);
        Assert.StartsWith("905", Run(new HTTPRequest.Builder().Domain("no address").RequestConfig(Once()).Build()).All[0]);
        // Line breaks in a name or value, and a length that contradicts the body, must not keep
        // the request from being sent and answered.
        var odd = Ask(Info).Headers(new() { ["two\nlines"] = "1", ["x"] = "a\r\nb", ["content-length"] = "3" }).Build();
        Assert.Equal("200", Run(odd).All[0]);
    }

    /// <summary>
    /// Notes its priority for a request and "priority:error/status" for a failure, so the shared
    /// list shows the order across interceptors. It can change the request, or throw once the
    /// answer is there.
    /// </summary>
    private sealed class Interceptor(int priority, List<string> calls, Action<IHTTPRequest>? change = null, bool failsLate = false) : HTTPInterceptor
    {
        public int Priority() => priority;
        public void InterceptException(IHTTPRequest request, HTTPException exception, int responseCode) => calls.Add($"{priority}:{exception.GetError()}/{responseCode}");

        public void InterceptRequest(IHTTPRequest request)
        {
            calls.Add($"{priority}");
            change?.Invoke(request);
        }

        public void InterceptResponse(IHTTPRequest request, IHTTPResponse response)
        {
            if (failsLate)
                throw new InvalidOperationException("an interceptor's fault");
        }
    }

    [Fact]
    public void InterceptorsChangeACopyInTheirOrder()
    {
        var calls = new List<string>();
        // Registered first but run last. It reads what the interceptor of priority 100 wrote and
        // adds "2", so "12" proves the order.
        client.AddHTTPInterceptor(new Interceptor(-100, calls, request => request.GetHeaders().AddHeader("X-Last", request.GetHeaders().GetValue("x-first") + "2")));
        client.AddHTTPInterceptor(new Interceptor(100, calls, request => request.GetHeaders().AddHeader("x-first", "1")));
        client.AddHTTPInterceptor(new Interceptor(0, calls));
        realm.Services.SetNext(Info, ServiceAnswer.OfStatus(500));
        var request = Ask(Info).Build();
        Run(request);
        // Higher priorities go first, for failures as well as requests; 906 is the SDK's code and
        // 500 the realm's status.
        Assert.Equal("100 0 -100 100:906/500 0:906/500 -100:906/500", string.Join(' ', calls));
        // Interceptors work on a copy, so the built request can be sent again without piling up
        // their headers.
        Assert.Equal(("", "12"), (request.GetHeaders().GetValue("x-last"), request.GetFinalHeaders().GetValue("x-last")));
    }

    [Theory]
    [InlineData(false, "904 http error for RuntimeException!!")]
    [InlineData(true, "902 http read error.")]
    public void AnInterceptorThatFailsEndsTheRequest(bool late, string end)
    {
        // Failing early gives 904, failing on the answer 902. In both cases the interceptor's own
        // message is not passed on.
        client.AddHTTPInterceptor(new Interceptor(0, [], late ? null : _ => throw new InvalidOperationException("an interceptor's fault"), late));
        Assert.Equal(end, Run(Ask(Info).Build()).All[0]);
    }

    /// <summary>Signs as the link layer will, so that the realm's check is checked, too.</summary>
    private static void Sign(IHTTPRequest request, string key)
    {
        var headers = new Dictionary<string, string> { ["date"] = DateTime.UtcNow.ToString("r") };
        // The digest covers the encoded bytes exactly as they are sent; hashing the fields in any
        // other form would not match.
        if (request.GetBody() is HTTPFormDataRequestBody form)
            headers["digest"] = "SHA-256=" + Convert.ToBase64String(SHA256.HashData(form.GetDataEncodeContent()!));
        // One line "name: value" per header, then the request line, for example "POST /path?a=1".
        // The order must be that of the names listed in the authorization header; both come from
        // the same dictionary.
        var text = string.Concat(headers.Select(header => $"{header.Key}: {header.Value}\n")) + $"{request.GetMethod()} {new Uri(request.GetURL()!).PathAndQuery}";
        var signature = Convert.ToBase64String(HMACSHA256.HashData(Encoding.UTF8.GetBytes(key), Encoding.UTF8.GetBytes(text)));
        // The names are joined before the new entry is stored, so "authorization" does not list
        // itself.
        headers["authorization"] = $"hmac username=\"game\", algorithm=\"hmac-sha256\", headers=\"{string.Join(' ', headers.Keys)} request-line\", signature=\"{signature}\"";
        request.GetHeaders().AddHeaders(headers);
    }

    [Theory]
    [InlineData("secret", "200")]
    [InlineData("another", "401")]
    public void TheRealmTakesOnlyWhatIsSigned(string key, string end)
    {
        // Registers the secret of the user name "game" that Sign puts into its header.
        realm.Services.Keys["game"] = "secret";
        client.AddHTTPInterceptor(new Interceptor(-100, [], request => Sign(request, key)));
        // The name holds characters that escaping rules treat differently, and one field is null,
        // so signed and sent bytes would differ if they were encoded twice in different ways.
        var form = new HTTPFormDataRequestBody(new() { ["name"] = "Ümit: a+b & 'c' (d)~*!", ["none"] = null });
        Assert.Equal(end, Run(Ask(Survey + "?a=1", "POST").Body(form).Build()).All[0]);
    }

    [Theory]
    [InlineData("secret", 0)]
    [InlineData("another", 12101)]
    public void TheOlderSignatureLeavesTheFormOut(string key, int code)
    {
        realm.Services.Keys["game"] = "secret";
        // Query values, the path after "/client/" and the x-orn headers, sorted by name and not
        // escaped. The key is appended before hashing, and the form's user_id is missing.
        const string text = "a=b c&resource=login_server_simulator/login&x-orn-evo=1;orn=s2&x-orn-game-id=game&x-orn-nonce=7&x-orn-udid=d&x-orn-uiid=i";
        var headers = new Dictionary<string, string>
        {
            ["x-orn-game-id"] = "game",
            ["x-orn-nonce"] = "7",
            ["x-orn-udid"] = "d",
            ["x-orn-uiid"] = "i",
            ["x-orn-evo"] = "1;orn=s2",
            ["x-orn-sign"] = MD5Helper.GetMd5String(text + key),
        };
        var request = new HTTPRequest.Builder().Domain(Host).Path("/client/login_server_simulator/login", new() { ["a"] = "b c" }).Method("POST")
            .Body(new HTTPFormDataRequestBody(new() { ["user_id"] = "5" })).Headers(headers).RequestConfig(Once()).Build();
        // A wrong signature still comes back as an answer with a body; the refusal, 12101, stands
        // in its JSON.
        Assert.Equal(code, JObject.Parse(Run(request).Response!.GetBody()!.GetString())["error"]!["code"]);
    }

    [Fact]
    public void BodiesGoOutInTheirForms()
    {
        using var server = new TinyServer();
        string Send(string method, HTTPRequestBody? body)
        {
            // The path already has a query, so the parameter must follow with "&" and not with a
            // second "?".
            Run(new HTTPRequest.Builder().Domain(server.Address.TrimEnd('/')).Path("/a?x=1", new() { ["y"] = "b c" }).Method(method).Body(body).RequestConfig(Once()).Build());
            Assert.True(server.Requests.TryDequeue(out var received));
            Assert.StartsWith($"{method} /a?x=1&y=b%20c HTTP/1.1\r\n", received.Head);
            Assert.Contains("Charset: UTF-8\r\n", received.Head);
            // Without a body there is no such line, and the kind is empty; that gives "" for the
            // null case below.
            var kind = received.Head.Split("\r\n").FirstOrDefault(line => line.StartsWith("Content-Type: "), "").Replace("Content-Type: ", "");
            // Cuts off what follows the semicolon, such as a boundary, which would differ from run
            // to run.
            return $"{kind.Split(';')[0]} {received.Text}".Trim();
        }

        var fields = new Dictionary<string, string?> { ["a"] = "1:2 3", ["b"] = null };
        foreach (var method in (string[])["POST", "PUT", "PATCH"])
        {
            // The null field is left out, and the colon is escaped in lower case.
            Assert.Equal("application/x-www-form-urlencoded a=1%3a2%203", Send(method, new HTTPFormDataRequestBody(fields)));
            Assert.Equal("""application/json {"a":"ü"}""", Send(method, new HTTPJsonDataRequestBody("""{"a":"ü"}""")));
            Assert.Equal("application/octet-stream raw", Send(method, new HTTPByteDateRequestBody("raw"u8.ToArray())));
            Assert.Equal("", Send(method, null));
        }
        var parts = Send("POST", new HTTPMultipartFormDataRequestBody(fields, new() { ["file"] = new() { ["a.txt"] = "text"u8.ToArray(), ["gone"] = null } }));
        Assert.StartsWith("multipart/form-data", parts);
        Assert.Contains("filename=\"a.txt\"", parts);
        // A file whose content is null is skipped together with its name.
        Assert.DoesNotContain("gone", parts);
    }

    [Fact]
    public void ALargeBodyReportsItsWay()
    {
        var ending = Run(Ask(Info, "POST").Body(new HTTPByteDateRequestBody(new byte[8 << 20])).Build());
        // Equal to its own sorted, distinct copy means that the progress rises without repeating a
        // value.
        Assert.Equal(ending.Progress.Order().Distinct(), ending.Progress);
        Assert.All(ending.Progress, progress => Assert.InRange(progress, 0.01f, 1));
    }

    [Fact]
    public void AddressesAreRewrittenWithTheirQueries()
    {
        // Three sources feed the query: the domain, the path, where the value "1=2" holds a second
        // equals sign, and the parameters.
        var request = new HTTPRequest.Builder().Domain("https://d.example?d=1").Path("/a?x=1=2&x=3", new() { ["y"] = "b c" }).Build();
        // The domain's own "d" does not count among the raw parameters.
        Assert.Equal(["x", "y"], request.GetRawParameters().Keys);
        // Takes over scheme, host and path, but neither the port nor the new query. Of the two "x"
        // the last one, 3, survives.
        request.ChangeUrl("https://h.example:8443/b?q=1");
        Assert.Equal("https://h.example/b?x=3&d=1&y=b%20c", request.GetURL());
        // This and the next address lack a host and are ignored; the one after them changes scheme
        // and host but keeps "/b", as its own path is just "/".
        request.ChangeUrl("not an address");
        request.ChangeUrl("/c");
        request.ChangeUrl("http://i.example/");
        var more = new Dictionary<string, string?> { ["x"] = "4", ["y"] = "5", ["z"] = null };
        request.AppendQuery(more, true);
        // The passed dictionary is changed: "x" was replaced in the existing query and is taken
        // out, "y" and "z" remain.
        Assert.Equal(["y", "z"], more.Keys);
        Assert.Equal("http://i.example/b?x=4&d=1&y=5&z=", request.GetURL());
        // With false, names already present keep their values, so the address stays the same.
        request.AppendQuery(new() { ["x"] = "6", ["y"] = "6" }, false);
        Assert.Equal("http://i.example/b?x=4&d=1&y=5&z=", request.GetURL());
    }
}
