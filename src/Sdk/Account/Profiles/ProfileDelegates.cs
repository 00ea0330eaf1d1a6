using Brimhold.Framework.Util;
using ORN.Core.Components.Session;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Account;

/// <param name="profile">Holds a token only after a success.</param>
public delegate void ORNThirdAccountProfileResultDelegate(ORNThirdPartyAccountProfileResult result, ORNThirdPartyAuthorizationProfile? profile);

/// <summary>Signs the player in on another platform.</summary>
public interface ORNThirdAccountProfileDelegate
{
    void Get(ORNThirdAccountProfileResultDelegate? resultDelegate);
}

/// <summary>
/// Only says that the game supports a way to log in that the SDK signs in to by itself: it is never asked, and never answers.
/// </summary>
public abstract class SelfServedProfileDelegate : ORNThirdAccountProfileDelegate
{
    public void Get(ORNThirdAccountProfileResultDelegate? resultDelegate)
    {
    }
}

/// <inheritdoc/>
public class ORNAccountProfileDelegateImpl : SelfServedProfileDelegate;

/// <inheritdoc/>
public class ORNAppleIDAccountProfileDelegateImpl : SelfServedProfileDelegate;

/// <inheritdoc/>
public class ORNDeviceAccountProfileDelegateImpl : SelfServedProfileDelegate;

/// <inheritdoc/>
public class ORNGameCenterAccountProfileDelegateImpl : SelfServedProfileDelegate;

/// <inheritdoc/>
public class ORNGooglePGSAccountProfileDelegateImpl : SelfServedProfileDelegate;

/// <summary>Signs in on the platform's own page, in the embedded browser. The game brings the settings.</summary>
public abstract class BrowserProfileDelegate : ORNThirdAccountProfileDelegate
{
    /// <summary>What the sign-in reports when the player has closed the page.</summary>
    private protected abstract string CancelCode { get; }

    public virtual void Get(ORNThirdAccountProfileResultDelegate? resultDelegate) => SignIn((error, token) =>
    {
        UniformLogger.Info(GetType().Name, "The platform has answered: " + error.GetReadableUniqueCode());
        var result = error.IsNone() ? ORNThirdPartyAccountProfileResult.Success
            : error.GetCode() == CancelCode ? ORNThirdPartyAccountProfileResult.Canceled : ORNThirdPartyAccountProfileResult.Error;
        var profile = MakeProfile();
        profile.SetToken(token);
        profile.SetThirdPartyAccountProfileResult(result);
        resultDelegate?.Invoke(result, profile);
    });

    private protected abstract void SignIn(GetThirdAccountWebAuthCodeResultDelegate completed);

    private protected abstract ORNThirdPartyAuthorizationProfile MakeProfile();
}

public abstract class ORNFacebookProfileDelegateImpl : BrowserProfileDelegate
{
    private protected override string CancelCode => "114403";

    public abstract string ThirdPlatformAppId();
    public abstract string ThirdPlatformRedirectURI();
    public virtual string ThirdPlatformAuthorizationEndpoint() => ClientSettings.Get("SDK_FACEBOOK_SIGN_IN") + "/v3.2/dialog/oauth";

    private protected override void SignIn(GetThirdAccountWebAuthCodeResultDelegate completed) =>
        new ORNFacebookAuth(ThirdPlatformAppId(), ThirdPlatformAuthorizationEndpoint(), ThirdPlatformRedirectURI()).GetAuthToken(completed);

    private protected override ORNThirdPartyAuthorizationProfile MakeProfile()
    {
        var profile = new ORNThirdPartyAuthorizationProfile();
        profile.SetPlatform(ORNLoginType.Facebook);
        return profile;
    }
}

public abstract class ORNGoogleProfileDelegateImpl : BrowserProfileDelegate
{
    private protected override string CancelCode => "114303";

    public abstract string ThirdPlatformAppId();

    /// <summary>Never for the log.</summary>
    public abstract string ThirdPlatformSecret();
    public virtual string ThirdPlatformAuthorizationEndpoint() => ClientSettings.Get("SDK_GOOGLE_SIGN_IN") + "/o/oauth2/v2/auth";
    public virtual string ThirdPlatformTokenEndpoint() => ClientSettings.Get("SDK_GOOGLE_TOKENS") + "/oauth2/v4/token";

    private protected override void SignIn(GetThirdAccountWebAuthCodeResultDelegate completed) =>
        new ORNGoogleAuth(ThirdPlatformAppId(), ThirdPlatformSecret(), ThirdPlatformAuthorizationEndpoint(), ThirdPlatformTokenEndpoint()).GetAuthToken(completed);

    private protected override ORNThirdPartyAuthorizationProfile MakeProfile()
    {
        var profile = new ORNGoogleAccountAuthenticationProfile();
        profile.SetTokenType(ORNGoogleAccountTokenType.AccessToken);
        return profile;
    }
}

public abstract class ORNVKProfileDelegateImpl : BrowserProfileDelegate
{
    private protected override string CancelCode => "114603";

    public abstract string ThirdPlatformAppId();
    public abstract string ThirdPlatformRedirectURI();
    public virtual string ThirdPlatformAuthorizationEndpoint() => ClientSettings.Get("SDK_VK_SIGN_IN") + "/authorize";

    private protected override void SignIn(GetThirdAccountWebAuthCodeResultDelegate completed) =>
        new ORNVKAuth(ThirdPlatformAppId(), ThirdPlatformAuthorizationEndpoint(), ThirdPlatformRedirectURI()).GetAuthToken(completed);

    private protected override ORNThirdPartyAuthorizationProfile MakeProfile() => new ORNVKAccountAuthenticationProfile();
}
