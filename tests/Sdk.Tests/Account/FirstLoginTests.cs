using System;
using Brimhold.Realm.Services;
using Brimhold.Sdk.Account;
using Brimhold.Sdk.Tests.Kernel;
using Xunit;

namespace Brimhold.Sdk.Tests.Account;

/// <summary>A player without a session: no fault may cost him the account of his device.</summary>
public sealed class FirstLoginTests : IDisposable
{
    private readonly AccountStage stage = new();

    public void Dispose() => stage.Dispose();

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
    public void TheFirstStart_MakesAGuest_AndTheNextOnesTakeHimUp()
    {
        var user = stage.Start();
        Assert.Equal(("70001", true), (user, AccountStage.Session.IsAccountNewlyCreated()));
        Assert.NotEmpty(AccountStage.GuestId);
        Assert.Equal(user, stage.Start());
        Assert.False(AccountStage.Session.IsAccountNewlyCreated());
        AccountStage.ForgetSession();
        Assert.Equal(user, stage.Start());
        Assert.Equal(1, stage.Services.Members.Count);
    }

    [Theory]
    [MemberData(nameof(Failures))]
    public void WhenNobodyCanTellWhetherTheDeviceHasAnAccount_NoneIsMade(ServiceAnswer failure, string error)
    {
        var user = stage.Start();
        AccountStage.ForgetSession();
        // The service's other addresses are asked, too.
        stage.Services.SetNext(AccountStage.CheckDevice, failure, failure, failure, failure, failure, failure, failure, failure);
        Assert.Equal(error, stage.Start());
        Assert.Equal((1, ""), (stage.Services.Members.Count, AccountStage.Session.GetUserId()));
        Assert.NotNull(stage.Alert);
    }
}
