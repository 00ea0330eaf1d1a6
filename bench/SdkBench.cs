/*
 * Starts a local realm and an engine host in a temporary folder, directs web requests to that
 * realm and initializes the SDK against it. One signed request then supplies the address and
 * headers that the two plain senders reuse, so they do no building or signing of their own. The
 * SDK and the bare sender make progress only while frames run on the calling thread, whereas the
 * runtime's client works on the thread pool. The mappings in WebHosts are shared state, set before
 * the first request and cleared after the last.
 */
using System;
using System.Collections.Generic;
using System.IO;
using System.Net.Http;
using System.Threading;
using System.Threading.Tasks;
using Brimhold.Engine;
using Brimhold.Engine.Tests;
using Brimhold.Formats.Bundles;
using Brimhold.Formats.Content;
using Brimhold.Realm;
using Brimhold.Realm.Services;
using ORN.Core.Components;
using ORN.Core.Components.Service;
using ORN.Core.Components.Service.Refactor.Link;
using ORN.Core.Configuration;
using ORN.Framework;

namespace Brimhold.Bench;

/// <summary>
/// Requests that the platform's SDK builds, signs, sends and reads, against the same ones with headers that were made before: sent bare
/// in the same frames, and by the runtime's own client from all threads. All have as many under way.
/// </summary>
public static class SdkBench
{
    private const int Requests = 1000, AtOnce = 16;
    private const string Path = "/business/survey/event_questionnaire_create";

    /// <summary>
    /// The last value holds &amp; and =, so it has to be escaped in the body or it would be read as
    /// further fields.
    /// </summary>
    private static readonly Dictionary<string, string?> form = new() { ["source_type"] = "1", ["account"] = "12345678", ["name"] = "spring survey", ["detail"] = "page=1&answer=2" };

    public static void Run()
    {
        var folder = Directory.CreateTempSubdirectory("brimhold-bench-").FullName;
        // Has to come before the host, which is given this content folder when it starts.
        Package(folder + "/content");
        using var host = new EngineHost(new HostOptions { Graphics = false, Offscreen = true, DataFolder = folder, ContentFolder = folder + "/content" });
        using var realm = Realm.Realm.Start(new RealmOptions { DataFolder = folder + "/realm", FilesFolder = folder + "/published" });
        WebHosts.Map("*", "127.0.0.1", realm.Port);
        WebHosts.RealmCertificate = realm.Certificate;
        var sdk = new Kungfu(new ORNConfigurationProvider(SampleGame.Id, null));
        var isReady = false;
        sdk.Initialize(_ => isReady = true);
        // The answer to the initialization arrives while frames run, so merely waiting here would
        // never end.
        while (!isReady)
            host.RunFrame(1 / 60f);

        var first = Send(host, 1);
        using var client = new HttpClient(WebHosts.NewHandler());
        var url = first.Request!.GetURL()!;
        var headers = first.Request.GetFinalHeaders().GetHeaders();
        Measure.Ratio($"{Requests} signed requests against bare ones", () => Send(host, Requests), () => SendBare(host, url, headers), settle: WaitForEvents);
        Measure.Ratio($"{Requests} signed requests against the runtime's client", () => Send(host, Requests), () => SendByRuntime(client, url, headers), settle: WaitForEvents);
        sdk.Uninitialize();
        WebHosts.Clear();
        // Both are ended by hand because they work inside the folder that is deleted next; their
        // using declarations would do so only when the method returns, and then dispose them a
        // second time.
        host.Dispose();
        realm.Dispose();
        Directory.Delete(folder, true);
    }

    /// <summary>The sealed settings, which hold the game's key.</summary>
    internal static void Package(string folder)
    {
        var bundle = new BundleWriter();
        // The settings are stored under a name without the .txt ending that the file has in the
        // checkout.
        bundle.Add("ORNSDK/conf.toml", AssetKinds.Text, File.ReadAllBytes(Checkout.Content + "/builtin/ORNSDK/conf.toml.txt"), []);
        Directory.CreateDirectory(folder);
        using var file = File.Create($"{folder}/{BundlePlan.BuiltInBundle}");
        bundle.Write(file);
    }

    /// <returns>the last answer; like those of the other sides, the others can go</returns>
    private static LinkResponse Send(EngineHost host, int count)
    {
        // Needs a count of at least 1, since with 0 there is no last answer to return.
        LinkResponse? last = null;
        int sent = 0, answered = 0, refused = 0;
        while (answered < count)
        {
            // Fills up to 16 requests under way: the first pass sends 16, and if three are
            // answered during a frame, the next pass sends three more.
            for (; sent < count && sent - answered < AtOnce; sent++)
                ComponentManager.ServiceCmpt().CreateServiceBuilder(ServiceModuleType.Survey).SetPath(Path).SetMethod("POST").SetBody(form).Build().Request(Take);
            host.RunFrame(1 / 60f);
        }
        // Refusals are reported only after the last answer, so no request of this batch is still
        // under way when it throws.
        return refused == 0 ? last! : throw new InvalidOperationException($"{refused} requests were refused");

        void Take(LinkResponse answer)
        {
            last = answer;
            // Refused requests count as answered too, otherwise the loop above would wait for them
            // forever.
            answered++;
            if (!answer.IsSuccess() || answer.ResponseCode != 200)
                refused++;
        }
    }

    /// <summary>Each signed request is also reported to the statistics, a moment later.</summary>
    private static void WaitForEvents() => Thread.Sleep(500);

    private static void SendBare(EngineHost host, string url, Dictionary<string, string> headers)
    {
        var underWay = new List<WebRequest>();
        int sent = 0, answered = 0;
        while (answered < Requests)
        {
            for (; sent < Requests && sent - answered < AtOnce; sent++)
            {
                var fields = new WebForm();
                foreach ((var name, var value) in form)
                    fields.AddField(name, value!);
                var request = WebRequest.Post(url, fields);
                foreach ((var name, var value) in headers)
                    request.SetHeader(name, value);
                underWay.Add(request.Send());
            }
            host.RunFrame(1 / 60f);
            // Requests still under way stay in the list, and their status isn't looked at. A
            // finished one is either removed and counted or, with another status than 200 or an
            // empty body, ends the measurement with an exception.
            answered += underWay.RemoveAll(request => request.IsDone && (request.Status == 200 && request.Text.Length > 0
                ? true : throw new InvalidOperationException("A request was refused")));
        }
    }

    /// <summary>
    /// Blocks the caller until the whole batch is through and runs no frames; an exception from a
    /// request comes out here.
    /// </summary>
    private static void SendByRuntime(HttpClient client, string url, Dictionary<string, string> headers) =>
        Parallel.ForAsync(0, Requests, new ParallelOptions { MaxDegreeOfParallelism = AtOnce }, async (_, cancel) =>
        {
            using var request = new HttpRequestMessage(HttpMethod.Post, url) { Content = new FormUrlEncodedContent(form!) };
            // Headers that belong to the content, such as Content-Type, are turned down here
            // without an exception; the form content brings its own.
            foreach ((var name, var value) in headers)
                request.Headers.TryAddWithoutValidation(name, value);
            using var response = await client.SendAsync(request, cancel);
            await response.Content.ReadAsStringAsync(cancel);
        }).GetAwaiter().GetResult();
}
