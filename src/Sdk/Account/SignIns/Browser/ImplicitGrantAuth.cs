using System;
using System.Collections.Generic;
using ORN.Base.Foundation.ORNObject;
using ORN.Core.Error;
using ORN.Foundation.Log;
using ORN.Framework;

namespace Brimhold.Sdk.Account;

/// <param name="authCode">The platform's access token, whatever its name; empty after a failure.</param>
public delegate void GetThirdAccountWebAuthCodeResultDelegate(ORNError error, string authCode);

/// <summary>
/// Signs the player in on a platform's own page, which hands the token over in the address that it leads to in the end. One object serves
/// one sign-in, whose secrets never reach the log.
/// </summary>
public abstract class ImplicitGrantAuth(string appid, string authorizationEndpoint, string redirectURI)
{
    private BrowserSignIn? signIn;
    private string state = "";
    private GetThirdAccountWebAuthCodeResultDelegate? completed;

    private protected abstract string Tag { get; }
    private protected abstract string NoTokenCode { get; }
    private protected abstract string CancelCode { get; }

    public void GetAuthToken(GetThirdAccountWebAuthCodeResultDelegate? completion)
    {
        UniformLogger.Debug(Tag, $"appid:{appid} endpoint:{authorizationEndpoint} redirect:{redirectURI}");
        completed = completion;
        if (ModulesManager.ShareInstance().GetWindowsWebView().GetWindowsWebView() is not { } window)
        {
            Complete(NoTokenCode);
            return;
        }
        signIn = new BrowserSignIn(window, () => Complete(CancelCode));
        state = BrowserSecrets.Make();
        window.AddNavStateChange(() => Handle(window.GetCurrentLoadedUrl()));
        window.AddFetchError(info => OnFetchError(ORNJObjectSafe.Parse(info)));
        var address = $"{authorizationEndpoint}?client_id={appid}&redirect_uri={Request(redirectURI)}&state={state}";
        UniformLogger.Debug(Tag, "Open " + LogMask.Address(address));
        window.Open(address);
    }

    /// <summary>The end of the page's address, from the redirect address on, which isn't escaped.</summary>
    private protected abstract string Request(string redirectURI);

    private protected virtual void OnFetchError(ORNJObjectSafe error) => Handle(error.GetValue("url", "") ?? "");

    private protected void Fail(string code)
    {
        if (signIn!.Finish())
            Complete(code);
    }

    /// <returns>what the redirect's address holds besides itself</returns>
    private protected abstract string ReadParameters(Uri address);

    private void Handle(string url)
    {
        if (url.Length == 0 || !url.StartsWith(redirectURI, StringComparison.Ordinal) || !Uri.TryCreate(url, UriKind.Absolute, out var address) || !signIn!.Finish())
            return;
        var values = AddressValues.Read(ReadParameters(address));
        UniformLogger.Debug(Tag, "The page has answered with " + string.Join(", ", values.Keys));
        // Whoever leads the player to the redirect address by himself doesn't know what was sent.
        if (values.GetValueOrDefault("state") == state && values.GetValueOrDefault("access_token") is { Length: > 0 } token)
            completed?.Invoke(ORNError.NoneError(), token);
        else
            Complete(values.ContainsKey("error") ? CancelCode : NoTokenCode);
    }

    private void Complete(string code)
    {
        UniformLogger.Debug(Tag, "The sign-in has ended with " + code);
        completed?.Invoke(SignInErrors.Make(code), "");
    }
}

/// <inheritdoc/>
public class ORNFacebookAuth(string appid, string authorizationEndpoint, string redirectURI) : ImplicitGrantAuth(appid, authorizationEndpoint, redirectURI)
{
    private protected override string Tag => "FacebookAuth";
    private protected override string NoTokenCode => "114402";
    private protected override string CancelCode => "114403";

    private protected override string Request(string redirectURI) => redirectURI + "&response_type=token";

    /// <summary>Both the query and the fragment.</summary>
    private protected override string ReadParameters(Uri address) => $"{address.Query.TrimStart('?')}&{address.Fragment.TrimStart('#')}";
}

/// <inheritdoc/>
public class ORNVKAuth(string appid, string authorizationEndpoint, string redirectURI) : ImplicitGrantAuth(appid, authorizationEndpoint, redirectURI)
{
    private protected override string Tag => "ORNVKAuth";
    private protected override string NoTokenCode => "114602";
    private protected override string CancelCode => "114603";

    private protected override string Request(string redirectURI) =>
        $"{redirectURI}{(redirectURI.Contains('?') ? '&' : '?')}display=page&response_type=token&scope=WALL,PHOTOS,OFFLINE&v=5.52";

    private protected override string ReadParameters(Uri address) => address.Fragment.TrimStart('#').Split('#')[0];

    private protected override void OnFetchError(ORNJObjectSafe error)
    {
        if (error.GetValue("error", "") == "ERR_ABORTED")
            Fail("114607");
        else
            base.OnFetchError(error);
    }
}
