using System;
using System.Collections.Generic;
using System.Diagnostics;
using System.IO;
using System.Linq;
using System.Net.Sockets;
using System.Security.Cryptography.X509Certificates;
using System.Text.Json;
using System.Threading;
using Brimhold.Engine;
using Brimhold.Realm;
using Brimhold.Realm.Services;
using Brimhold.Sdk.Account;
using Brimhold.Sdk.Native;
using Brimhold.Sdk.Tests.Foundation.Ui;
using ORN.Core.Components;
using ORN.Core.Components.Session;
using ORN.Core.Configuration;
using ORN.Core.Error;
using ORN.Framework;
using Xunit;

namespace Brimhold.Sdk.Tests.Payment;

/// <summary>
/// The game is killed while its player buys one thing after another, and the gateway fails now and then. In the end he has all that he has paid for.
/// </summary>
public sealed class KilledPurchaseTests
{
    private const string Order = "BRIMHOLD_SHOP_TO_KILL";

    /// <summary>In milliseconds. A purchase takes about as long.</summary>
    private const int LongestWait = 120;

    /// <summary>Set BRIMHOLD_KILLS for more.</summary>
    private static readonly int kills = int.TryParse(Environment.GetEnvironmentVariable("BRIMHOLD_KILLS"), out var count) ? count : 8;

    [Fact]
    public void WhatWasPaidIsDeliveredOnceWheneverTheGameIsKilled()
    {
        var folder = Directory.CreateTempSubdirectory("brimhold-killed-").FullName;
        using var realm = Realm.Realm.Start(new RealmOptions { DataFolder = folder + "/realm", FilesFolder = folder + "/published" });
        File.WriteAllBytes(folder + "/public.cer", realm.Certificate.RawData);
        realm.Services.PaymentGateway.ProcessingTime = TimeSpan.FromSeconds(2);
        var random = new Random(Environment.TickCount);
        RealmFault?[] faults = [null, null, RealmFault.Refuse, RealmFault.Unheard, RealmFault.Twice, RealmFault.Processing];
        var open = 0;
        for (var i = 0; i < kills; i++)
        {
            realm.Faults.Clear();
            if (faults[random.Next(faults.Length)] is { } fault)
                realm.Faults.Add(fault, "/notify", 1);
            // Some time after he has paid, or after the store has used up what he paid for.
            Func<SampleSale, bool> isCounted = i % 2 == 0 ? _ => true : sale => sale.IsUsedUp;
            var before = ReadSales(folder).Count(isCounted);
            using var game = Start(folder, realm.Port, buys: true);
            while (ReadSales(folder).Count(isCounted) == before)
            {
                Assert.False(game.HasExited);
                Thread.Sleep(1);
            }
            Thread.Sleep(random.Next(LongestWait));
            game.Kill();
            game.WaitForExit();
            open += ReadSales(folder).Exists(sale => !sale.IsUsedUp) ? 1 : 0;
        }
        realm.Faults.Clear();
        using (var last = Start(folder, realm.Port, buys: false))
        {
            Assert.True(last.WaitForExit(TimeSpan.FromMinutes(1)));
            Assert.Equal(0, last.ExitCode);
        }

        var sales = ReadSales(folder);
        var gateway = realm.Services.PaymentGateway;
        Stage.Wait(() => gateway.Orders.All(order => order.Delivery > 0));
        TestContext.Current.SendDiagnosticMessage($"{kills} kills, {open} of them during a purchase; {sales.Count} paid, {gateway.Orders.Count} delivered");
        Assert.NotEqual(0, open);
        Assert.Equal(
            sales.Select(sale => $"{sale.Purchase.OrderId} {sale.Purchase.Sku} {sale.Account}").Order(),
            gateway.Orders.Select(order => $"{order.Number} {order.Item} {order.User}").Order());
        foreach (var paid in sales.GroupBy(sale => sale.Account))
            Assert.Equal(paid.GroupBy(sale => sale.Purchase.Sku).ToDictionary(item => item.Key!, item => (item.Count(), item.Count())), gateway.Count(paid.Key!));
        Directory.Delete(folder, true);
    }

    private static List<SampleSale> ReadSales(string folder)
    {
        var file = folder + "/data/files/store/sales.json";
        return File.Exists(file) ? JsonSerializer.Deserialize<List<SampleSale>>(File.ReadAllBytes(file))! : [];
    }

    private static Process Start(string folder, int port, bool buys)
    {
        var start = new ProcessStartInfo(Environment.ProcessPath!) { RedirectStandardOutput = true };
        if (Path.GetFileNameWithoutExtension(Environment.ProcessPath) == "dotnet")
            start.ArgumentList.Add(typeof(KilledPurchaseTests).Assembly.Location);
        foreach (var argument in new[] { "-method", $"{typeof(KilledPurchaseTests).FullName}.{nameof(RunsInTheGameThatIsKilled)}", "-explicit", "only" })
            start.ArgumentList.Add(argument);
        start.Environment["DOTNET_EnableDiagnostics"] = "0"; // whose files a killed program leaves behind
        start.Environment[Order] = string.Join('|', folder, PanelStage.BuiltIn, port, buys);
        var game = Process.Start(start)!;
        game.BeginOutputReadLine();
        return game;
    }

    [Fact(Explicit = true)]
    public void RunsInTheGameThatIsKilled()
    {
        if (Environment.GetEnvironmentVariable(Order)?.Split('|') is not [var folder, var content, var port, var buys])
            return;
        using var host = new EngineHost(new HostOptions { Graphics = false, DataFolder = folder + "/data", ContentFolder = content });
        WebHosts.Map("*", "127.0.0.1", int.Parse(port));
        WebHosts.RealmCertificate = X509CertificateLoader.LoadCertificateFromFile(folder + "/public.cer");
        ComponentManager.ServerTimeCmpt().AskServer = (_, _) => throw new SocketException((int)SocketError.HostNotFound);
        using var shopper = new Shopper(() => host.RunFrame(0.3f));
        var player = new Player();
        var kungfu = new Kungfu(new ORNConfigurationProvider(SampleGame.Id, null));
        kungfu.Initialize(error => kungfu.QuickLogin(player));
        shopper.Run(() => player.IsLoggedIn);
        shopper.Open();
        string[] items = ["1001", "1002", "1003", "1004"];
        for (var i = 0; buys == bool.TrueString; i++)
        {
            shopper.Buy(items[i % items.Length]);
            shopper.Answers();
        }
        shopper.Run(() => SampleStore.Sales.All(sale => sale.IsUsedUp));
    }

    private sealed class Player : ORNStartQuickLoginUIListener
    {
        public bool IsLoggedIn { get; private set; }

        public void OnLoggedIn(ORNSession session) => IsLoggedIn = true;

        public void OnError(ORNError error, ORNShowLoginFailureAlertAction? alertAction) => throw new InvalidOperationException(error.GetReadableUniqueCode());
    }
}
