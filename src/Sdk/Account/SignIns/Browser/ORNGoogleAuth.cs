using System;
using System.Buffers.Text;
using System.Collections.Generic;
using System.Net;
using System.Net.Sockets;
using System.Security.Cryptography;
using System.Text;
using Newtonsoft.Json;
using ORN.Base.Foundation.ORNObject;
using ORN.Core.Components;
using ORN.Core.Error;
using ORN.Foundation.Log;
using ORN.Foundation.Net.HTTP;
using ORN.Foundation.Net.HTTP.Request;
using ORN.Foundation.Net.HTTP.Response;
using ORN.Framework;

namespace Brimhold.Sdk.Account;

/// <summary>
/// Signs the player in on Google's own page. The page leads to an address of this machine at which nobody listens; its failure brings a
/// code, which is then changed into the token. One object serves one sign-in, whose secrets never reach the log.
/// </summary>
public class ORNGoogleAuth(string clientID, string clientSecret, string authorizationEndpoint, string tokenEndpoint) : HTTPCallback
{
    internal const string CancelCode = "114303";
    private const string TAG = "GoogleAuth", NoConnectionCode = "114304", NoJsonCode = "114305", NoTokenCode = "114306";

    /// <summary>For redirects that the game takes care of by itself.</summary>
    private const string CustomRedirect = "http://127.0.0.1/custom-redirect";

    private const int Patience = 15000;

    private GetThirdAccountWebAuthCodeResultDelegate? getGoogleAuthCodeResultDelegate;
    private BrowserSignIn? signIn;

    /// <summary>Addresses that fail without meaning anything.</summary>
    public List<string> FilterUrls { get; } = [];

    public void GetAuthToken(GetThirdAccountWebAuthCodeResultDelegate? completion)
    {
        UniformLogger.Debug(TAG, $"clientID:{clientID} endpoint:{authorizationEndpoint} tokens:{tokenEndpoint}");
        getGoogleAuthCodeResultDelegate = completion;
        if (ModulesManager.ShareInstance().GetWindowsWebView().GetWindowsWebView() is not { } window)
        {
            Complete(NoConnectionCode);
            return;
        }
        string codeVerifier = BrowserSecrets.Make(), state = BrowserSecrets.Make(), redirectURI = FindRedirectAddress();
        signIn = new BrowserSignIn(window, () => Complete(CancelCode));
        window.AddNavStateChange(() => UniformLogger.Debug(TAG, "Loaded " + LogMask.Address(window.GetCurrentLoadedUrl())));
        window.AddFetchError(info => OnFetchError(ORNJObjectSafe.Parse(info).GetValue("url", "") ?? "", state, code => GetToken(code, redirectURI, codeVerifier)));
        var address = $"{authorizationEndpoint}?response_type=code&scope=openid%20profile&redirect_uri={Uri.EscapeDataString(redirectURI)}&client_id={clientID}"
            + $"&state={state}&code_challenge={Base64Url.EncodeToString(SHA256.HashData(Encoding.ASCII.GetBytes(codeVerifier)))}&code_challenge_method=S256";
        UniformLogger.Debug(TAG, "Open " + LogMask.Address(address));
        window.Open(address);
    }

    void HTTPCallback.OnProgress(IHTTPRequest request, float progress)
    {
    }

    /// <summary>Whatever its status: a failure has no token either.</summary>
    void HTTPCallback.OnResponse(IHTTPRequest request, IHTTPResponse? response)
    {
        string? token;
        try
        {
            token = (string?)JsonText.ParseObject(response?.GetBody()?.GetString() ?? "")["access_token"];
        }
        catch (Exception e) when (e is JsonException or ArgumentException)
        {
            // The message of the exception may hold what couldn't be read.
            UniformLogger.Error(TAG, $"handle google auth result: {e.GetType().Name}");
            Complete(NoJsonCode);
            return;
        }
        if (string.IsNullOrEmpty(token))
            Complete(NoTokenCode);
        else
            getGoogleAuthCodeResultDelegate?.Invoke(ORNError.NoneError(), token);
    }

    void HTTPCallback.OnConnectionError(IHTTPRequest request, HTTPException exception) => Complete(NoConnectionCode);

    private static string FindRedirectAddress()
    {
        using var listener = new TcpListener(IPAddress.Loopback, 0);
        listener.Start();
        return $"https://{listener.LocalEndpoint}/";
    }

    private void OnFetchError(string url, string state, Action<string> onCode)
    {
        UniformLogger.Debug(TAG, "Not loaded: " + LogMask.Address(url));
        if (url.Contains("approval") || url.Contains(CustomRedirect) || FilterUrls.Contains(url) || !Uri.TryCreate(url, UriKind.Absolute, out var address))
            return;
        var values = AddressValues.Read(address.Query.TrimStart('?'));
        if (values.TryGetValue("error", out var error))
        {
            if (error != "access_denied")
                return;
            UniformLogger.Debug(TAG, "ERROR_ACCESS_DENIED");
            signIn!.Cancel();
        }
        else if (values.GetValueOrDefault("state") == state && values.GetValueOrDefault("code") is { Length: > 0 } code && signIn!.Finish())
            onCode(code);
    }

    private void GetToken(string code, string redirectURI, string codeVerifier)
    {
        var patience = new HTTPRequestConfig();
        patience.SetConnectTimeOut(Patience);
        patience.SetReadTimeOut(Patience);
        patience.SetShouldRetry(false);
        var address = new Uri(tokenEndpoint);
        new HTTPClient(ComponentManager.EngineCmpt().TaskManager).Request(new HTTPRequest.Builder()
            .Domain(address.GetLeftPart(UriPartial.Authority))
            .Path(address.PathAndQuery, null)
            .Method("POST")
            .Headers(new() { ["Accept"] = "Accept=text/html,application/xhtml+xml,application/xml;q=0.9,*/*;q=0.8" })
            .Body(new HTTPFormDataRequestBody(new()
            {
                ["code"] = code,
                ["redirect_uri"] = redirectURI,
                ["client_id"] = clientID,
                ["code_verifier"] = codeVerifier,
                ["client_secret"] = clientSecret,
                ["scope"] = "",
                ["grant_type"] = "authorization_code",
            }))
            .RequestConfig(patience)
            .Build()).Execute(this);
    }

    private void Complete(string code)
    {
        UniformLogger.Debug(TAG, "The sign-in has ended with " + code);
        getGoogleAuthCodeResultDelegate?.Invoke(SignInErrors.Make(code), "");
    }
}
