using System;
using System.Collections.Generic;
using Brimhold.Realm.Services;
using Brimhold.Sdk.Services;
using Brimhold.Sdk.Tests.Account;
using ORN.Bridge.Common;
using Xunit;

namespace Brimhold.Sdk.Tests.Services.Operations;

public sealed class NoticeHubTests : IDisposable
{
    private const string Notices = "/business/message_integration/get_notice";

    private readonly AccountStage stage = new();

    /// <summary>Error, whether it is a former answer, and what is new at the customer service and in the membership.</summary>
    private readonly List<string> heard = [];

    public NoticeHubTests()
    {
        stage.Kernel.Kungfu.InitializeSubModuleDelegate(() =>
        {
            ORNOperationsKit.Prepare();
            ORNOperationsKit.Get().GetNoticeHub().InitUserNoticeRefreshListener((error, isCache, result) =>
                heard.Add($"{error.Code} {isCache} {result?.TshNotice?.Notice} {result?.PrimeMembershipNotice?.Notice}"));
        });
        stage.Services.SetNext(Notices, ServiceAnswer.Data(Array.Empty<int>()));
        stage.Start();
    }

    public void Dispose() => stage.Dispose();

    private string Take()
    {
        stage.Kernel.Stage.Until(() => heard.Count > 0);
        var one = Assert.Single(heard);
        heard.Clear();
        return one;
    }

    private string Refresh(ServiceAnswer? answer)
    {
        if (answer != null)
            stage.Services.SetNext(Notices, answer);
        ORNOperationsKit.Get().GetNoticeHub().TriggerUserNoticeRefresh();
        return Take();
    }

    private static ServiceAnswer News(object ticket) => ServiceAnswer.Data(new object[]
    {
        new { scene = "ticket", data = new { notice = 1 } },
        new { scene = "ticket", data = new { notice = ticket } },
        new { scene = "prime", data = new { notice = 1, show_entry = 1 } },
        new { scene = "news", data = "anything" },
        new { scene = "game_shop", data = new[] { new { id = 1, end = 1_900_000_000_000 } } },
        7,
    });

    [Fact]
    public void WhatTheServiceCannotSayIsTakenFromItsLastAnswer()
    {
        Assert.Equal("710104 False  ", Take()); // by itself after the login
        Assert.Equal("710103 False  ", Refresh(News("many")));
        Assert.Equal("710104 False  ", Refresh(ServiceAnswer.Refusal(7, "closed")));
        Assert.Equal("0 False 3 1", Refresh(News(3)));
        foreach (var useless in (ServiceAnswer[])[News("many"), ServiceAnswer.Data(Array.Empty<int>()), ServiceAnswer.Refusal(7, "closed")])
            Assert.Equal("0 True 3 0", Refresh(useless));
        Assert.Equal("0 False 2 1", Refresh(null));
    }

    [Fact]
    public void WhoeverClosesAPanelHasReadItAndNobodyElseHearsOfHisNotices()
    {
        Take();
        Refresh(News(3));
        ORNBridge.NotificationCenter.Post("ORNNoticeHubImplTSHCloseEvent", null);
        Assert.Equal("0 True 0 1", Take());
        // Another one plays, of whom nothing is known.
        var player = AccountStage.Session.GetUserId();
        AccountStage.Session.SetUserId("another");
        Assert.Equal("710104 False  ", Refresh(ServiceAnswer.Refusal(7, "closed")));
        ORNBridge.NotificationCenter.Post("ORNNoticeHubImplTSHCloseEvent", null);
        Assert.Empty(heard);
        AccountStage.Session.SetUserId(player);
        // The player goes while the service still thinks.
        ORNOperationsKit.Get().GetNoticeHub().TriggerUserNoticeRefresh();
        var former = ORNOperationsKit.Get().GetNoticeHub();
        stage.Kernel.Kungfu.Uninitialize();
        ORNBridge.NotificationCenter.Post("ORNNoticeHubImplTSHCloseEvent", null);
        stage.Kernel.Stage.Frame(60);
        Assert.Empty(heard);
        Assert.NotSame(former, ORNOperationsKit.Get().GetNoticeHub());
    }
}
