using System;
using System.Collections.Generic;
using System.IO;
using Brimhold.Realm.Services;
using Brimhold.Sdk.Account;
using Brimhold.Sdk.Tests.Kernel;
using ORN.Core;
using ORN.Core.Components;
using ORN.Core.Components.Session;
using ORN.Core.Error;
using Xunit;

namespace Brimhold.Sdk.Tests.Account;

/// <summary>A game that logs its players in, and writes down all that it hears.</summary>
internal sealed class AccountStage(int width = 0, int height = 0) : IDisposable, ORNStartQuickLoginUIListener, ORNGlobalSessionErrorListener
{
    public const string CheckDevice = "/ums/member/binding/guest", LoginDevice = "/ums/member/access_token/guest", MakeGuest = "/ums/member/guest";
    public const string VerifyKey = "/ums/member/access_token/get", SsoToken = "/ums/member/sso_token", Bindings = "/ums/member/binding";

    /// <summary>Users by their ids, errors by their codes, in the order in which the game has heard of them.</summary>
    public List<string> Heard { get; } = [];

    public KernelStage Kernel { get; } = new(width, height);

    public PublisherServices Services => Kernel.Realm.Services;
    public static ORNAccountModule Module => ORNAccountModule.SharedInstance()!;
    public static ORNSession Session => Module.SessionManager.CurrentORNSession;
    public static string GuestId => ComponentManager.DataCenterCmpt().GetGuestID();

    public ORNShowLoginFailureAlertAction? Alert { get; private set; }

    public void Dispose() => Kernel.Dispose();

    /// <summary>Starts the SDK, as after a start of the program, and logs in.</summary>
    /// <returns>all that the game has heard of it</returns>
    public string Start()
    {
        Begin();
        return Result();
    }

    public void Begin()
    {
        Assert.Equal("0", Kernel.Initialize().GetCode());
        Kernel.Kungfu.globalSessionErrorListener = this;
        Heard.Clear();
        Kernel.Kungfu.QuickLogin(this);
    }

    /// <summary>As if nobody had ever logged in. The device keeps its ids.</summary>
    public static void ForgetSession()
    {
        new SessionLocalStorage().Write(new ORNSession());
        foreach (var file in Directory.GetFiles(ORNSDKContext.DataPath, "VITAL*"))
            File.Delete(file);
    }

    /// <summary>Waits for the next answers, and a while longer, in which nothing may follow.</summary>
    public string Result()
    {
        Kernel.Stage.Until(() => Heard.Count > 0);
        Kernel.Stage.Frame(10);
        var heard = string.Join(' ', Heard);
        Heard.Clear();
        return heard;
    }

    /// <summary>Logs in to another player, as the account panels do.</summary>
    public ORNSession Switch(string name)
    {
        var done = new List<AccountLoginResult?>();
        var profile = new ORNGoogleAccountAuthenticationProfile();
        profile.SetToken(name + ".1");
        new ThirdPartyCreateAndLoginTask(ScenarioOnBanned.Switching, profile).CreateAndLogin((_, result) => done.Add(result));
        Kernel.Stage.Until(() => done.Count > 0);
        return Assert.Single(done)!.Session!;
    }

    void ORNStartQuickLoginUIListener.OnLoggedIn(ORNSession session) => Heard.Add(session.GetUserId());

    void ORNStartQuickLoginUIListener.OnError(ORNError error, ORNShowLoginFailureAlertAction? alertAction)
    {
        Alert = alertAction;
        Heard.Add(error.GetReadableUniqueCode());
    }

    void ORNGlobalSessionErrorListener.OnSessionInvalidated(ORNError error, ORNSession previousSession) =>
        Heard.Add($"ended:{error.GetCode()}:{previousSession.GetUserId()}");

    void ORNGlobalSessionErrorListener.OnBanned(ORNSession previousSession, ScenarioOnBanned scenario, string bannedUserId) =>
        Heard.Add($"banned:{scenario}:{bannedUserId}");
}
