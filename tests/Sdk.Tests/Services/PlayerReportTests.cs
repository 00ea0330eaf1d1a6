using System.Linq;
using Brimhold.Realm.Services;
using ORN.Modules.InGameReporting.VO;
using Xunit;

namespace Brimhold.Sdk.Tests.Services;

public class PlayerReportTests
{
    private static string Report(PlayingStage stage, string content) => stage.Ask(told => stage.Kungfu.GetPreparedInGameReporting().Report(
        new ORNRuleViolation { userId = "77", nickname = "Toren & Söhne", content = content, remark = "again=+" }, error => told(error.GetCode())));

    [Fact]
    public void AReportArrivesAsItWasWritten()
    {
        using var stage = new PlayingStage();
        Assert.Equal("0", Report(stage, "你 <b>&amp;</b>"));
        Assert.Equal(new Complaint("Elira", "Toren & Söhne", "你 <b>&amp;</b>", "again=+"), Assert.Single(stage.Services.Reports.Complaints));
        Assert.Equal("330106", Report(stage, ""));
        stage.Server = null;
        Assert.Equal("0", Report(stage, "and again"));
        stage.Character = null;
        Assert.Equal("330105", Report(stage, "and again"));
        Assert.Equal(2, stage.Services.Reports.Complaints.Count);
    }

    [Fact]
    public void WhoComplainsWithoutEndIsNoLongerHeard()
    {
        using var stage = new PlayingStage();
        var refused = Enumerable.Range(0, 20).Count(_ => Report(stage, "Toren snores") != "0");
        Assert.InRange(refused, 1, 10);
        Assert.Equal(20 - refused, stage.Services.Reports.Complaints.Count);
    }
}
