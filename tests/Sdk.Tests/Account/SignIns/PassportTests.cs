using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Sdk.Account;
using Xunit;

namespace Brimhold.Sdk.Tests.Account;

/// <summary>The publisher's own account, from the button to the player's return.</summary>
public sealed class PassportTests : IDisposable
{
    private readonly SignInStage stage = new();

    public void Dispose() => stage.Dispose();

    private void Bind() => SignInStage.Guideline.GetAccountBindScene().GetORNAccountBindingSceneV2().Bind((error, user) =>
        stage.Heard.Add($"{error.GetReadableUniqueCode()} {user}".Trim()));

    /// <summary>Logs in to whoever the account belongs to, or makes him.</summary>
    private void LogIn() => SignInStage.Guideline.GetAccountLoginScene().GetORNAccountLoginSceneV2().CheckCandidate((error, result, context) =>
    {
        void Tell(ORN.Core.Error.ORNError failure, ORN.Core.Components.Session.ORNSession? session, string? banned) =>
            stage.Heard.Add($"{failure.GetReadableUniqueCode()} {session?.GetUserId()}{banned}".Trim());
        if (result == null)
            Tell(error, null, null);
        else if (result.HasBound)
            context!.Login(Tell);
        else
            context!.CreateAndLogin(Tell);
    });

    [Fact]
    public void AnAccountThatAGuestHasBound_BringsHimBack()
    {
        Bind();
        stage.Choose("Ysolde");
        Assert.Equal("0", stage.Game.Result());
        LogIn();
        stage.Choose("Somebody new");
        var other = stage.Game.Result();
        Assert.NotEqual("0 " + stage.Guest, other);
        Assert.True(AccountStage.Session.IsAccountNewlyCreated());
        Bind();
        stage.Choose("Ysolde");
        Assert.Equal("111411-12204 " + stage.Guest, stage.Game.Result());
        LogIn();
        stage.Choose("Ysolde");
        Assert.Equal("0 " + stage.Guest, stage.Game.Result());
        // Also after the program's next start.
        Assert.Equal(stage.Guest, stage.Game.Start());
        Assert.Null(SignInStage.Page);
    }
}
