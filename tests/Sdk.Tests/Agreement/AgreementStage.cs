using System;
using System.Collections.Generic;
using Brimhold.Realm.Services;
using Brimhold.Sdk.Agreement;
using Brimhold.Sdk.Tests.Account;
using ORN.Core;
using ORN.Core.Error;
using ORN.Framework;
using Xunit;

namespace Brimhold.Sdk.Tests.Agreement;

/// <summary>A game whose players sign, and a realm that asks them to.</summary>
internal sealed class AgreementStage : IDisposable
{
    public const string CheckPath = "/ums/policy/consent_mode/check", SubmitPath = "/ums/policy/consent_mode/submit";

    /// <param name="width">As large as the screen is to be; 0 draws nothing.</param>
    public AgreementStage(int width = 0, int height = 0)
    {
        Account = new AccountStage(width, height);
        Service.Region = RealmRegion.Other;
    }

    public AccountStage Account { get; }
    public AgreementService Service => Account.Services.Agreements;
    public static ORNAgreementSigningImpl Module => ModulesManager.ShareInstance().GetAgreementSigning();

    public void Dispose() => Account.Dispose();

    /// <summary>As if the player had signed then.</summary>
    /// <param name="days">Less than none after a clock that was ahead once.</param>
    public static void SignedBefore(double days) => new AgreementSigningStorage().UpdateLastSigningTimestamp(ORNSDKContext.GetNowTimeStamp() - (long)(days * 86400));

    /// <summary>Starts the program anew, up to the question whether there is something to sign.</summary>
    /// <returns>the status to sign, or null when the player gets on at once</returns>
    public ORNAgreementSigningStatus? Start()
    {
        Assert.Equal("0", Account.Kernel.Initialize().GetCode());
        (_, var status, _, _) = Check();
        return status?.Value == ORNAgreementSigningStatusValue.ShouldRenew ? status : null;
    }

    public (ORNError Error, ORNAgreementSigningStatus? Status, List<string>? Agrees, List<string>? Disagrees) Check()
    {
        var heard = new List<(ORNError, ORNAgreementSigningStatus?, List<string>?, List<string>?)>();
        Module.CheckAgreementsPendingSigning(null, (error, status, agrees, disagrees) => heard.Add((error, status, agrees, disagrees)));
        Account.Kernel.Stage.Until(() => heard.Count > 0);
        return Assert.Single(heard);
    }

    /// <summary>Logs in, and brings the signature to the service as the game does then.</summary>
    /// <returns>the error's code</returns>
    public string LogInAndUpload()
    {
        Account.Begin();
        Account.Result();
        return Upload();
    }

    public string Upload() => End(done => Module.Sign(error => done(error)));

    public string End(Action<Action<ORNError>> begin)
    {
        var heard = new List<ORNError>();
        begin(heard.Add);
        Account.Kernel.Stage.Until(() => heard.Count > 0);
        return Assert.Single(heard).GetCode();
    }
}
