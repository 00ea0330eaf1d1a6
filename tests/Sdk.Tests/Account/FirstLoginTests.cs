/*
 * Starts the SDK, often more than once, against a realm that answers normally unless a test has
 * queued other answers for a path. Start returns what the game heard: a user id, an error code or
 * a report such as a ban, while Members.Count tells how many accounts the realm holds. The first
 * start makes a guest, and ForgetSession then forces the next one to find him by the device. xUnit
 * makes a new instance, and so a new stage, for each case, which is why the ids can be written
 * out.
 */
using System;
using Brimhold.Realm.Services;
using ORN.Core.Components;
using Xunit;

namespace Brimhold.Sdk.Tests.Account;

/// <summary>A player without a session: no fault may cost him the account of his device.</summary>
public sealed class FirstLoginTests : IDisposable
{
    private readonly AccountStage stage = new();

    public void Dispose() => stage.Dispose();

    /// <summary>
    /// Each row pairs an answer to the device check with the code that the start must report. A
    /// refusal becomes 110604 and the service's own number, so 7 gives 110604-7. A well-formed
    /// answer without a user_id is a failure too, unlike the user_id "0" in
    /// ACheckThatFailsAfterTheGuestWasRefusedIsTold, after which a guest is asked for.
    /// </summary>
    public static TheoryData<ServiceAnswer, string> Failures { get; } = new()
    {
        { ServiceAnswer.Html, "110605-5001" },
        { new ServiceAnswer(200, ""), "110601-1003" },
        { new ServiceAnswer(200, """{"error":{"code":0},"data":{"user_id":"""), "110605-5001" },
        { ServiceAnswer.Data(null), "110605-5001" },
        { ServiceAnswer.Data(new { device_id = "", guest_id = "" }), "110605-5001" },
        { ServiceAnswer.Refusal(7, "No"), "110604-7" },
        { ServiceAnswer.Refusal(910, "No"), "110604-910" },
        { ServiceAnswer.OfGateway(80000006, "No"), "110604-80000006" },
    };

    [Fact]
    public void TheFirstStartMakesAGuestAndTheNextOnesTakeHimUp()
    {
        var user = stage.Start();
        Assert.Equal(("70001", true), (user, AccountStage.Session.IsAccountNewlyCreated()));
        Assert.NotEmpty(AccountStage.GuestId);
        Assert.Equal(user, stage.Start());
        Assert.False(AccountStage.Session.IsAccountNewlyCreated());
        // With the session gone, only the check of the device can lead to the same user; a second
        // guest would raise the count to two.
        AccountStage.ForgetSession();
        Assert.Equal(user, stage.Start());
        Assert.Equal(1, stage.Services.Members.Count);
    }

    /// <summary>The page that he has asked for doesn't open, and that is all.</summary>
    [Fact]
    public void WhoHasNeverLoggedInCannotBeLoggedOut()
    {
        var refusal = ServiceAnswer.Refusal(7, "No");
        stage.Services.SetNext(AccountStage.CheckDevice, refusal, refusal, refusal, refusal, refusal, refusal, refusal, refusal);
        Assert.Equal("110604-7", stage.Start());
        stage.Services.SetNext(AccountStage.SsoToken, ServiceAnswer.Refusal(910, "No"));
        ComponentManager.SessionCmpt().RequestSSOTokenForWeb("page", (error, _) => stage.Heard.Add($"no token {error.IsOccurred()}"));
        // The exact text leaves no room for a second report, such as the end of a session that he
        // never had.
        Assert.Equal("no token True", stage.Result());
    }

    [Theory]
    [MemberData(nameof(Failures))]
    public void WhenNobodyCanTellWhetherTheDeviceHasAnAccountNoneIsMade(ServiceAnswer failure, string error)
    {
        var user = stage.Start();
        AccountStage.ForgetSession();
        // The service's other addresses are asked, too.
        stage.Services.SetNext(AccountStage.CheckDevice, failure, failure, failure, failure, failure, failure, failure, failure);
        Assert.Equal(error, stage.Start());
        // One member means that no other guest was made, and the empty id means that nobody was
        // logged in by guess.
        Assert.Equal((1, ""), (stage.Services.Members.Count, AccountStage.Session.GetUserId()));
        Assert.NotNull(stage.Alert);
    }

    [Fact]
    public void ARefusedDeviceGetsOneNewIdAndKeepsItWhenThatIsRefused()
    {
        stage.Kernel.Initialize();
        (var guest, var device) = (AccountStage.GuestId, stage.Kernel.Kungfu.UDID);
        var refusals = new[] { ServiceAnswer.Refusal(915, "No"), ServiceAnswer.Refusal(916, "No") };
        stage.Services.SetNext(AccountStage.CheckDevice, refusals);
        stage.Services.SetNext(AccountStage.MakeGuest, refusals[1]);
        Assert.Equal("110904-916", stage.Start());
        (var newGuest, var newDevice) = (AccountStage.GuestId, stage.Kernel.Kungfu.UDID);
        Assert.False(newGuest == guest || newDevice == device);

        // Another start may try it again.
        stage.Services.SetNext(AccountStage.MakeGuest, refusals[0]);
        Assert.Equal("70001", stage.Start());
        // The first start changed both ids, while this one, refused with 915, changes the guest's
        // id and leaves the device's as it was.
        Assert.False(newGuest == AccountStage.GuestId);
        Assert.Equal(newDevice, stage.Kernel.Kungfu.UDID);
    }

    [Fact]
    public void ACheckThatFailsAfterTheGuestWasRefusedIsTold()
    {
        stage.Services.SetNext(AccountStage.CheckDevice, ServiceAnswer.Data(new { user_id = "0", device_id = "", guest_id = "" }), ServiceAnswer.Refusal(7, "No"));
        stage.Services.SetNext(AccountStage.MakeGuest, ServiceAnswer.Refusal(915, "No"));
        Assert.Equal("110604-7", stage.Start());
    }

    [Fact]
    public void ABannedPlayerHearsOfTheBanAndGetsNoOtherAccount()
    {
        var user = stage.Start();
        AccountStage.ForgetSession();
        var ban = ServiceAnswer.Refusal(911, "Banned", new { user_id = user });
        // Only the first start meets the ban at the check; the second gets a normal check and
        // meets it at the login.
        stage.Services.SetNext(AccountStage.CheckDevice, ban);
        stage.Services.SetNext(AccountStage.LoginDevice, ban, ban);
        Assert.Equal("banned:General:" + user, stage.Start());
        Assert.Equal("banned:General:" + user, stage.Start());
        Assert.Equal(1, stage.Services.Members.Count);
    }

    /// <summary>The form is signed anew at each sending.</summary>
    [Fact]
    public void AWeakNetworkStillMakesAGuest()
    {
        // A single 502 is queued, so the next sending within the same start gets the guest.
        stage.Services.SetNext(AccountStage.MakeGuest, ServiceAnswer.OfStatus(502));
        Assert.Equal("70001", stage.Start());
    }

    [Fact]
    public void AnAccountWhoseAnswerNeverCameIsThereAtTheNextStart()
    {
        stage.Begin();
        // Waits until the realm has the account, not until the SDK has heard of it, so the next
        // start must find it by the device.
        stage.Kernel.Stage.Until(() => stage.Services.Members.Count > 0);
        // The answer comes to the SDK that has started anew, and may not end in it.
        Assert.Equal("70001", stage.Start());
        Assert.Equal(1, stage.Services.Members.Count);
    }
}
