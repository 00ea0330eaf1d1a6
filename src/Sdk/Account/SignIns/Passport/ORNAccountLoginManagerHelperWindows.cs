using System;
using System.Collections.Generic;
using System.Linq;
using ORN.Base.Foundation.Helper;
using ORN.Core.Components;
using ORN.Core.Configuration;
using ORN.Core.Error;
using ORN.Foundation.Log;
using ORN.Foundation.Wrappers.Helpers;
using ORN.Framework;

namespace Brimhold.Sdk.Account;

/// <summary>Signs the player in on a page in the SDK's own window. The page ends with an address that tells how it went.</summary>
public sealed class ORNAccountLoginManagerHelperWindows : IORNAccountLoginManagerHelper
{
    private const string TAG = "ORNAccountLoginManagerHelperWindows", ApiVersion = "3.0";

    private BrowserSignIn? signIn;

    public void Init(ORNConfiguration configuration)
    {
    }

    public void EnterWeb(ORNConfiguration configuration, ORNAccountScenario scenario, bool isForAudting, string gameId, string secretKey,
        string deviceRegisterId, string uiid, string ua, int headerBackground, ORNFamilyProfile? family, ORNAccountWebTokenDelegate? completion,
        string? errorTip, string? errorReloadTip)
    {
        UniformLogger.Debug(TAG, "EnterWeb Create WindowsWebViewUI");
        signIn?.Cancel();
        if (ModulesManager.ShareInstance().GetWindowsWebView().GetWindowsWebView() is not { } window)
        {
            UniformLogger.Error(TAG, "orniWindowsWebViewUi is null");
            completion?.Invoke(SignInErrors.Make(PassportErrors.Unexpected), null, false);
            return;
        }
        var host = ComponentManager.ServiceCmpt().GetWebUrl("account").URL();
        var address = host + "/" + SignedPage(scenario, isForAudting, gameId, deviceRegisterId, uiid, family?.Entity?.Alias ?? "");
        var current = signIn = new BrowserSignIn(window, () => completion?.Invoke(SignInErrors.Make(PassportErrors.Cancelled), "", false));
        window.AddNavStateChange(() => HandleResult(current, new Uri(host), window.GetCurrentLoadedUrl(), completion));
        UniformLogger.Debug(TAG, "EnterWeb :" + LogMask.Address(address));
        new WebviewDialogHelperWindows().Show(address, window, null, true);
    }

    public void EnterNativeApp(ORNAccountScenario scenario, bool isForAudting, string gameId, string secretKey, ORNFamilyProfile? family,
        ORNAccountWebTokenDelegate? completion)
    {
    }

    internal static string SignedPage(ORNAccountScenario scenario, bool isForAudting, string gameId, string deviceRegisterId, string uiid, string familyAlias)
    {
        var queries = new Dictionary<string, string> { ["scenario"] = NameOf(scenario) };
        if (scenario == ORNAccountScenario.Login)
            queries["for_audting"] = isForAudting ? "1" : "0";
        var resource = "embed/entry?" + string.Join('&', queries.Select(pair => $"{pair.Key}={pair.Value}"));
        // The page is signed with a key that anybody can make, since its address is shown: the game's own must not be guessed from it.
        var key = MD5Helper.GetMd5String(gameId);
        var headers = new ORNAccountCommonHeadsBuilder(gameId, key, ApiVersion, deviceRegisterId, uiid, familyAlias).Build(resource, queries);
        return resource + string.Concat(headers.Where(header => header.Key != "x-orn-family")
            .Select(header => $"&{header.Key["x-".Length..].Replace('-', '_')}={Uri.EscapeDataString(header.Value)}"));
    }

    private static string NameOf(ORNAccountScenario scenario)
    {
        switch (scenario)
        {
            case ORNAccountScenario.Binding: return "bind";
            case ORNAccountScenario.Login: return "sign_in";
            case ORNAccountScenario.Auth: return "auth";
            default:
                UniformLogger.Error(TAG, "ORNAccountScenario does not recognize");
                return "";
        }
    }

    /// <param name="host">Whose page was opened. It may lead to others, which are not asked who the player is.</param>
    private static void HandleResult(BrowserSignIn signIn, Uri host, string url, ORNAccountWebTokenDelegate? completion)
    {
        if (!Uri.TryCreate(url, UriKind.Absolute, out var address) || !address.AbsolutePath.Contains("embed/result")
            || Uri.Compare(host, address, UriComponents.SchemeAndServer, UriFormat.SafeUnescaped, StringComparison.OrdinalIgnoreCase) != 0 || !signIn.Finish())
            return;
        var values = AddressValues.Read(address.Query.TrimStart('?'));
        var code = values.GetValueOrDefault("code", "");
        var isAccountNewlyCreated = values.GetValueOrDefault("is_new_user", "0") == "1";
        UniformLogger.Debug(TAG, $"msg :{values.GetValueOrDefault("msg")} code :{code} isAccountNewlyCreated :{isAccountNewlyCreated}");
        if (code == "0")
            completion?.Invoke(ORNError.NoneError(), values.GetValueOrDefault("token", ""), isAccountNewlyCreated);
        else
            completion?.Invoke(PassportErrors.FromRaw(code), values.GetValueOrDefault("token", ""), false);
    }
}
