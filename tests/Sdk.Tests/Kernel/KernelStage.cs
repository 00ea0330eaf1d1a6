using System;
using System.Collections.Generic;
using System.Net.Sockets;
using System.Runtime.CompilerServices;
using Brimhold.Engine;
using Brimhold.Realm;
using Brimhold.Realm.Services;
using Brimhold.Sdk.Panels;
using Brimhold.Sdk.Tests.Foundation.Ui;
using ORN.Core;
using ORN.Core.Components;
using ORN.Core.Components.Service;
using ORN.Core.Components.Service.Refactor;
using ORN.Core.Components.Service.Refactor.Link;
using ORN.Core.Configuration;
using ORN.Core.Error;
using ORN.Framework;
using Xunit;

namespace Brimhold.Sdk.Tests.Kernel;

/// <summary>The SDK as a game starts it, with what is packaged, and a realm that answers for all of the publisher's hosts.</summary>
internal sealed class KernelStage : IDisposable
{
    /// <summary>A service that takes only requests signed with the game's key.</summary>
    public const string Survey = "/business/survey/event_questionnaire_create";

    /// <param name="width">0: nothing is drawn.</param>
    public KernelStage(int width = 0, int height = 0)
    {
        Stage = new Stage(width, height, PanelStage.BuiltIn);
        Realm = Brimhold.Realm.Realm.Start(new RealmOptions { DataFolder = Stage.DataFolder + "/realm", FilesFolder = Stage.DataFolder + "/published" });
        WebHosts.Map("*", "127.0.0.1", Realm.Port);
        WebHosts.RealmCertificate = Realm.Certificate;
        var time = ComponentManager.ServerTimeCmpt();
        (IsSynchronized(time), Expiry(time)) = (false, 0);
        time.AskServer = (_, _) => throw new SocketException((int)SocketError.HostNotFound);
        Kungfu = new Kungfu(new ORNConfigurationProvider(SampleGame.Id, null) { WindowsWebViewPanelGameObject = MarloWindowsWebViewUI.PackagedTemplate });
    }

    public Stage Stage { get; }
    public Realm.Realm Realm { get; }
    public Kungfu Kungfu { get; }

    /// <summary>Runs the SDK's start to its callback.</summary>
    public ORNError Initialize()
    {
        var answers = new List<ORNError>();
        Kungfu.Initialize(answers.Add);
        Stage.Until(() => answers.Count > 0);
        return answers[0];
    }

    /// <summary>Leads one of the publisher's hosts to where nobody listens.</summary>
    public static void Kill(string host) => WebHosts.Map(host, "127.0.0.1", 1);

    public static ILinkServiceBuilder Ask(string path = Survey, string method = "POST", ServiceModuleType module = ServiceModuleType.Survey) =>
        ComponentManager.ServiceCmpt().CreateServiceBuilder(module).SetPath(path).SetMethod(method).SetBody(new() { ["name"] = "a b&c=d+é" });

    /// <summary>Runs a request to its end, and some frames more, in which nothing may follow.</summary>
    public LinkResponse Run(ILinkServiceBuilder builder)
    {
        var answers = new List<LinkResponse>();
        builder.Build().Request(answers.Add);
        Stage.Until(() => answers.Count > 0);
        Stage.Frame(10);
        return Assert.Single(answers);
    }

    public void Dispose()
    {
        Kungfu.Uninitialize();
        ORNSDKContext.GetNowTimeStampMillisecondAction = null;
        WebHosts.Clear();
        Stage.Dispose();
        Realm.Dispose();
    }

    // What the clock knows outlives the SDK's end, as it should, but not a test.
    [UnsafeAccessor(UnsafeAccessorKind.Field, Name = "isSynchronized")]
    private static extern ref bool IsSynchronized(ServerTime time);

    [UnsafeAccessor(UnsafeAccessorKind.Field, Name = "expiresTimeNTP")]
    private static extern ref long Expiry(ServerTime time);
}
