/*
 * Times pushing 10,000 events through the event SDK against building as many similar JSON texts by
 * hand. Run starts an engine and a local realm, points web requests at that realm and runs frames
 * until the SDK and its configuration are ready. One unmeasured Send then brings a real packet to
 * the realm, and WriteTexts takes its context and app for its own texts. Afterwards the SDK, the
 * host and the realm are shut down before the folder they share is deleted.
 */
using System;
using System.Collections.Generic;
using System.IO;
using System.Threading;
using Brimhold.Engine;
using Brimhold.Realm;
using Brimhold.Realm.Services;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using ORN.Core.Configuration;
using ORN.Framework;
using ORN.Framework.Listener;
using ORN.Framework.VO;
using ORN.Modules.AppConf.VO;
using ORN.Modules.EventCollection;
using ORN.Modules.EventCollection.VO;

namespace Brimhold.Bench;

/// <summary>
/// What sending events takes of the main thread, up to where others store and send them, against writing the texts of the same events into
/// a list. The realm takes them meanwhile.
/// </summary>
public static class EventBench
{
    private const int Events = 10000;

    private sealed class Loading : ORNAppConfListener
    {
        /// <summary>
        /// Only OnInitialized sets this, so the frame loop in Run can't mistake a failback for a
        /// loaded configuration.
        /// </summary>
        public bool IsDone { get; private set; }

        public void OnInitialized(ORNPrimaryAppConf appConf, ORNEasternStandardTime? easternStandardTime) => IsDone = true;
        public void OnFailback(ORNPrimaryAppConfBackup? appConfBackup, ORNEasternStandardTime? easternStandardTime) => throw new InvalidOperationException("The realm has told nothing");
    }

    public static void Run()
    {
        var folder = Directory.CreateTempSubdirectory("brimhold-bench-").FullName;
        SdkBench.Package(folder + "/content");
        using var host = new EngineHost(new HostOptions { Graphics = false, Offscreen = true, DataFolder = folder, ContentFolder = folder + "/content" });
        using var realm = Realm.Realm.Start(new RealmOptions { DataFolder = folder + "/realm", FilesFolder = folder + "/published" });
        // The mapping and the certificate are set before the SDK exists, so that its first request
        // already goes to the local realm.
        WebHosts.Map("*", "127.0.0.1", realm.Port);
        WebHosts.RealmCertificate = realm.Certificate;
        var sdk = new Kungfu(new ORNConfigurationProvider(SampleGame.Id, null));
        var isReady = false;
        sdk.Initialize(_ => isReady = true);
        while (!isReady)
            host.RunFrame(1 / 60f);
        var loading = new Loading();
        sdk.LoadAppConf("server_config", loading);
        while (!loading.IsDone)
            host.RunFrame(1 / 60f);

        var collector = sdk.GetPreparedEventCollection()!.UnmanagedEventCollector();
        Send(collector);
        while (realm.Services.Events.Events.IsEmpty)
            host.RunFrame(1 / 60f);
        // The latest arrival serves as the pattern. The loop above guarantees that there is one,
        // as ^1 would throw on an empty array.
        var packet = JObject.Parse(realm.Services.Events.Events.ToArray()[^1].Text);
        Measure.Ratio($"sending {Events} events against writing their texts into a list", () => Send(collector), () => WriteTexts(packet), 7);
        sdk.Uninitialize();
        // The last events are still on their way to the disk.
        while (Directory.GetLastWriteTimeUtc(folder + "/cache/EventCollection/game/KinesisRecorder") > DateTime.UtcNow.AddSeconds(-1))
            Thread.Sleep(100);
        WebHosts.Clear();
        // Both are disposed ahead of their using declarations because the folder is deleted next,
        // so Dispose has to bear a second call at the end of the method.
        host.Dispose();
        realm.Dispose();
        Directory.Delete(folder, true);
    }

    private static void Send(ORNUnmanagedEventCollector collector)
    {
        for (var i = 0; i < Events; i++)
        {
            var value = new ORNEventValue();
            value.Put("building", "sawmill");
            value.Put("level", $"{i}");
            collector.Push("built", value, ORNEventImportance.Important, ORNEventEscalation.None);
        }
    }

    private static List<string> WriteTexts(JObject packet)
    {
        // Both parts become text once and go in as JRaw, which spares the loop from walking their
        // trees 10,000 times.
        string context = packet["context"]!.ToString(Formatting.None), app = packet["app"]!.ToString(Formatting.None);
        var texts = new List<string>();
        for (var i = 0; i < Events; i++)
        {
            // Milliseconds are split into seconds and three padded digits: 5007 gives the time
            // 5.007 and the server_time 5.000.
            var now = DateTimeOffset.UtcNow.ToUnixTimeMilliseconds();
            texts.Add(new JObject
            {
                ["app"] = new JRaw(app),
                ["context"] = new JRaw(context),
                ["event"] = new JObject
                {
                    ["name"] = "game.built",
                    ["level"] = 4,
                    ["time"] = $"{now / 1000}.{now % 1000:000}",
                    ["ip"] = "127.0.0.1",
                    ["server_time"] = $"{now / 1000}.000",
                    ["value"] = new JObject { ["building"] = "sawmill", ["level"] = $"{i}" },
                },
                ["version"] = "v4",
            }.ToString(Formatting.None));
        }
        return texts;
    }
}
