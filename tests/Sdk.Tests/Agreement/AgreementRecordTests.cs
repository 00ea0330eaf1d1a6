using System;
using System.IO;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Sdk.Agreement;
using Brimhold.Sdk.Tests.Kernel;
using ORN.Base.Foundation.ORNObject;
using Xunit;

namespace Brimhold.Sdk.Tests.Agreement;

/// <summary>What the service says may lack any part. Nothing that is missing may hide an agreement or a player's choice.</summary>
public sealed class AgreementRecordTests : IDisposable
{
    private readonly KernelStage kernel = new();

    public void Dispose() => kernel.Dispose();

    [Theory]
    [InlineData("""{"popUp":1}""", "ShouldRenew 1 OTHER, agreements -, boxes -, consents -, guardian no")]
    [InlineData("""{"userRegion":"eu","popUpType":3,"popUpData":{}}""", "Signed 3 EU, agreements , boxes , consents -, guardian no")]
    [InlineData("""{"popUp":"1","popUpType":2,"popUpData":{"policyIds":[3,"1",9,null,3],"checkboxes":[{"policyIds":{"a":1,"b":9}},7]},"policies":[null,{"id":1},{"id":3,"url":null}]}""",
        "ShouldRenew 2 OTHER, agreements 3 1 3, boxes 1-, consents -, guardian yes")]
    [InlineData("""{"popUp":1,"policies":{},"popUpData":[],"consentedData":{"a":1,"b":"x","c":0,"d":null,"e":2}}""",
        "ShouldRenew 1 OTHER, agreements -, boxes -, consents ae|c, guardian no")]
    public void AnAnswerThatLacksPartsKeepsTheOthers(string data, string expected)
    {
        var status = new AgreementSigningServiceV2().CreateStatusFromResponse(ORNJObjectUnsafe.Parse(data));
        var file = status.PrepareFileToBeSigned(null)!.GetAgreements();
        var boxes = status.AgreementSigningOptions?.SelectMany(box => box.agreements!.Values.Select(agreement => agreement?.ID.ToString() ?? "-"));
        var consents = status.CacheConsents is { } known ? string.Concat(known.agrees) + "|" + string.Concat(known.disagrees) : "-";
        Assert.Equal(expected, $"{status.Value} {status.Type} {status.UserRegion}, agreements {(file == null ? "-" : string.Join(' ', file.Select(agreement => agreement.ID)))}, "
            + $"boxes {(boxes == null ? "-" : string.Concat(boxes))}, consents {consents}, guardian {(status.AgreementSigningGuardianVerification == null ? "no" : "yes")}");
    }

    [Fact]
    public void IdsFromOutsideNameNoFileElsewhere()
    {
        kernel.Initialize();
        var cacher = new AgreementSigningDataCacher();
        cacher.CacheAgreementCheckData("""{"data":{"userRegion":"EU"}}""");
        cacher.CacheAgreementSigningDataFor(new GameUser("../../1", "..\\2/3"));
        var folder = Path.Combine(Folders.PersistentData, "agreementsigning_cache");
        Assert.Contains(Directory.GetFiles(folder), file => new FileInfo(file).Length > 0 && file.EndsWith("_2_3", StringComparison.Ordinal));
        Assert.Empty(cacher.ReadAgreementDataCache());
    }

    [Theory]
    [InlineData("https://pages.example/guardian", "https://pages.example/guardian?game_id=1&a%20b=c%26d&e=")]
    [InlineData(null, "?game_id=1&a%20b=c%26d&e=")]
    public void TheGuardianPageHearsWhoAsks(string? url, string expected) =>
        Assert.Equal(expected, ORNGuardianVerificationChildhood.BuildUrl(url + "?game_id=1", new() { ["a b"] = "c&d", ["e"] = "" }));
}
