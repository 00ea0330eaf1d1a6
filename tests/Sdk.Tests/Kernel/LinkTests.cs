using System;
using System.Collections.Generic;
using System.Linq;
using System.Threading;
using Brimhold.Engine;
using Brimhold.Realm.Services;
using ORN.Core;
using ORN.Core.Components;
using ORN.Core.Components.Service;
using ORN.Core.Components.Service.Refactor;
using ORN.Core.Components.Service.Refactor.Interceptor;
using ORN.Core.Components.Service.Refactor.Link;
using ORN.Core.Components.Service.Refactor.Module;
using ORN.Foundation.Helpers;
using Xunit;

namespace Brimhold.Sdk.Tests.Kernel;

/// <summary>Requests on their way to the publisher, whose gateway has two addresses.</summary>
public sealed class LinkTests : IDisposable
{
    private const string First = "apis.brimhold.example", Second = "apis-standby.brimhold.example";

    private readonly KernelStage kernel = new();

    public LinkTests() => kernel.Initialize();

    public void Dispose() => kernel.Dispose();

    private static string? Host(LinkResponse response) => response.Request!.GetDomain()?["https://".Length..];

    private LinkResponse Ask(ServiceModuleType module = ServiceModuleType.Survey) => kernel.Run(KernelStage.Ask(module: module).SetConnectTimeOut(1000));

    [Fact]
    public void TheGatewayTakesWhatIsSigned()
    {
        foreach (var request in (ILinkServiceBuilder[])
            [KernelStage.Ask(), KernelStage.Ask().SetBody([]), KernelStage.Ask().SetQuery(new() { ["q"] = "ü 1+1" }), KernelStage.Ask(KernelStage.Survey + "?a=b%20c"), KernelStage.Ask().SetJsonStringBody("{}")])
        {
            var response = kernel.Run(request);
            Assert.True(response.ResponseCode == 200 && response.IsSuccess(), $"{response.Request!.GetURL()} {response.Request.GetBody()}: {response.Result}");
        }
        kernel.Realm.Services.Keys[SampleGame.Id] = "another";
        var refused = kernel.Run(KernelStage.Ask());
        Assert.Equal(401, refused.ResponseCode);
        Assert.Equal("80000006", Classify(refused).GetUnderlyingException().GetCode());
    }

    [Theory]
    [InlineData("")]
    [InlineData("?mock_type=a%20b&lang=1")]
    public void TheMemberServiceTakesWhatIsSigned(string query)
    {
        var data = ComponentManager.DataCenterCmpt();
        var request = ComponentManager.ServiceCmpt().CreateServiceBuilder(ServiceModuleType.AccountSimulator, "https://cgi.brimhold.example")
            .SetPath("/client/login_server_simulator/login" + query).SetMethod("POST").SetBody(new() { ["user_id"] = "7", ["x"] = "not signed" })
            .AddInterceptor(new APIBaseClientHeadersInterceptor(() => new ORNSignHeadersBuilder(SampleGame.Id, SampleGame.Key, "2.7", data.GetUDID(), data.GetUIID())));
        Assert.True(kernel.Run(request).IsSuccess());
    }

    public static TheoryData<string> Faults => ["dead", "slow", "page", "500", "502"];

    private void Break(string fault, int times = 1)
    {
        var answer = fault switch
        {
            "slow" => ServiceAnswer.Silence,
            "page" => ServiceAnswer.Html,
            "500" => ServiceAnswer.OfStatus(500),
            _ => ServiceAnswer.OfStatus(502),
        };
        if (fault == "dead")
            KernelStage.Kill(First);
        else
            kernel.Realm.Services.SetNext(KernelStage.Survey, [.. Enumerable.Repeat(answer, times)]);
    }

    [Theory]
    [MemberData(nameof(Faults))]
    public void TheFirstAddressFailsTheNextOneAnswersAndIsRemembered(string fault)
    {
        Break(fault);
        var response = Ask();
        Assert.Equal((Second, true), (Host(response), response.IsSuccess()));
        Assert.Equal(Second, Host(Ask()));
    }

    [Theory]
    [InlineData("slow")]
    [InlineData("page")]
    [InlineData("500")]
    public void ARememberedAddressThatFailsIsTriedAgainAndThenForgotten(string fault)
    {
        Assert.Equal(First, Host(Ask()));
        Break(fault, 2);
        var failed = Ask();
        Assert.Equal((First, false), (Host(failed), failed.IsSuccess()));
        Break(fault);
        Assert.Equal((Second, true), (Host(failed = Ask()), failed.IsSuccess()));
    }

    [Fact]
    public void ABrokenOffRequestIsNotTriedAgainAndBlamesNoAddress()
    {
        Assert.Equal(First, Host(Ask()));
        Break("slow");
        using var cancellation = new CancellationTokenSource();
        var answers = new List<LinkResponse>();
        KernelStage.Ask().SetConnectTimeOut(0).SetCancellation(cancellation.Token).Build().Request(answers.Add);
        kernel.Stage.Frame(10);
        Assert.Empty(answers);
        cancellation.Cancel();
        kernel.Stage.Until(() => answers.Count > 0);
        kernel.Stage.Frame(10);
        Assert.True(Assert.Single(answers).IsHttpError());
        Assert.Equal(First, Host(Ask()));
    }

    [Fact]
    public void ARefusalByTheServiceChangesNoAddress()
    {
        kernel.Realm.Services.SetNext(KernelStage.Survey, ServiceAnswer.Refusal(1203, "No"), new ServiceAnswer(401, """{"data":{}}"""), new ServiceAnswer(200, "no json"));
        var refused = Ask();
        Assert.Equal((First, new LinkError(1203, 200)), (Host(refused), refused.BusinessError));
        Assert.Equal(new LinkError(LinkError.RefusedStatus, 401), Ask().HttpError);
        Assert.Equal(new LinkError(LinkError.DataFormat, 200), Ask().BusinessError);
        Assert.Equal(First, Host(Ask()));
    }

    [Fact]
    public void WithoutANetworkRequestsFailAndWorkOnceItIsBack()
    {
        KernelStage.Kill(First);
        KernelStage.Kill(Second);
        var failed = Ask();
        Assert.Equal(LinkError.NoConnection, failed.HttpError!.BaseErrorCode);
        Assert.Equal("110202", Classify(failed).GetCode());
        WebHosts.Map(Second, "127.0.0.1", kernel.Realm.Port);
        Assert.True(Ask().IsSuccess());
    }

    [Fact]
    public void AnAddressOfItsOwnIsTriedAsOftenAsItsModuleWants()
    {
        var url = $"https://{First}";
        (ServiceModuleType, int)[] modules = [(ServiceModuleType.AppConf, 1), (ServiceModuleType.AppRating, 2)];
        foreach ((var module, var attempts) in modules)
        {
            kernel.Realm.Services.SetNext("/api/baseinfo", [.. Enumerable.Repeat(ServiceAnswer.OfStatus(500), attempts)]);
            var response = kernel.Run(ComponentManager.ServiceCmpt().CreateServiceBuilder(module, url).SetPath("/api/baseinfo"));
            Assert.True(response.IsHttpError());
            Assert.True(kernel.Run(ComponentManager.ServiceCmpt().CreateServiceBuilder(module, url).SetPath("/api/baseinfo")).IsSuccess());
        }
        // Without any address it is no file on this machine that answers.
        Assert.True(kernel.Run(ComponentManager.ServiceCmpt().CreateServiceBuilder(ServiceModuleType.AppConf, null).SetPath("/etc/hostname")).IsHttpError());
    }

    [Fact]
    public void TheConfigurationsAddressesTakeThePlaceOfThePackagedOnes()
    {
        Load("""{"apis":{"updated_at":"7","v1":{"mode":"pick-over","prefixes":[[1,"a.brimhold.example",0],[1,"short.example"],[0,"b.brimhold.example",9]]}}}""");
        KernelStage.Kill("a.brimhold.example");
        Assert.Equal("b.brimhold.example", Host(Ask()));
        // As after a restart: the one that has worked comes first, until there is another list.
        var kept = new LinkRule("orn.sdk.api.gateway.rule.config", ["x", "https://b.brimhold.example", "y"]) { RuleMode = LinkRuleMode.PickOver, UpdatedAt = "7" };
        Assert.Equal(["https://b.brimhold.example", "y", "x"], kept.GetLinks());
        kept.UpdatedAt = "8";
        Assert.Equal("x", kept.GetLinks()[0]);
        // Nothing said, and nonsense: the packaged ones answer.
        Load("""{"ums_rr":{"prefixes":["https://m1.example","https://m2.example"]}}""");
        Assert.Equal(First, Host(Ask()));
        var addresses = ServiceURLBuilderManager.SharedInstance();
        Assert.Equal(["https://m1.example/x", "https://m2.example/x"], addresses.GetServiceUrlBuilder(RuleType.UMS, "/x").Build());
        Load("nonsense");
        Assert.Equal(First, Host(Ask()));
        Assert.Equal(2, addresses.GetServiceUrlBuilder(RuleType.UMS, "/x").Build().Count);

        static void Load(string meta) => ComponentManager.NotificationCenterCmpt().PostNotificationEasy(NotificationNames.MetaLoaded, meta);
    }

    [Fact]
    public void AWrongClockIsSetByATimeServerBeforeTheCallerHears()
    {
        long Wrong() => DateTimeOffset.UtcNow.AddDays(-1).ToUnixTimeMilliseconds();
        ORNSDKContext.GetNowTimeStampMillisecondAction = Wrong;
        var refused = Ask();
        Assert.Equal((401, "80000001"), (refused.ResponseCode, Classify(refused).GetUnderlyingException().GetCode()));
        ComponentManager.ServerTimeCmpt().AskServer = NTPServerHelper.GetTimestamp;
        Assert.Equal(401, Ask().ResponseCode);
        Assert.True(Ask().IsSuccess());
    }

    [Fact]
    public void UnchangedTextsComeFromTheirFilesUnlessTheseAreDamaged()
    {
        var cacher = new HttpResponseCacher(kernel.Stage.DataFolder + "/cache");
        const string url = "https://a.example/list";
        Assert.Equal("", cacher.ReadETagFromCache(url));
        cacher.CacheHttpResponse(url, "e1", "yesterday", "the text");
        Assert.Equal(("e1", "yesterday", "the text"), (cacher.ReadETagFromCache(url), cacher.ReadLastModifiedFromCache(url), cacher.ReadResponseFromCache(url)));
        var file = Assert.Single(System.IO.Directory.GetFiles(kernel.Stage.DataFolder + "/cache"));
        var whole = System.IO.File.ReadAllText(file);
        foreach (var damaged in (string[])[whole.Replace("the text", "the tex"), whole[..40], ""])
        {
            System.IO.File.WriteAllText(file, damaged);
            Assert.Equal(("", "", ""), (cacher.ReadETagFromCache(url), cacher.ReadLastModifiedFromCache(url), cacher.ReadResponseFromCache(url)));
        }
    }

    private static ORN.Core.Error.ORNError Classify(LinkResponse response) =>
        LinkResponseProcess.Generator(response, new("110201", "110202", "110202", "110203", "110205", "110205", "110204")).Error;
}
