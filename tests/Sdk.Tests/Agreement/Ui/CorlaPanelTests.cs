using Brimhold.Realm.Services;
using Xunit;

namespace Brimhold.Sdk.Tests.Agreement.Ui;

public sealed class CorlaPanelTests
{
    [Theory]
    [InlineData(RealmRegion.Other)]
    [InlineData(RealmRegion.Europe)]
    [InlineData(RealmRegion.Korea)]
    public void Look(RealmRegion region)
    {
        using var stage = new AgreementPanelStage(region);
        stage.Check();
        stage.Picture("agree-" + region);
        if (region == RealmRegion.Europe)
        {
            stage.TouchOnce("AgreementSigningDialogEurope.Action.Bottom.Action");
            stage.Picture("agree-Europe2");
        }
        Assert.Equal("shown", stage.Take());
    }
}
