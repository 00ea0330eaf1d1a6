/*
 * Offers the ways to sign in through other platforms, each of which reports "no_login" at once.
 * The platform actions share one GetProfile and the browser ones share one GetAuthToken, so the
 * classes built on them differ only in the settings they take. The action for Play Games keeps its
 * settings readable, but its GetProfile doesn't consult the strategy.
 */
using ORN.Core.Error;

namespace Brimhold.Sdk.Account;

/// <param name="profile">null after a failure</param>
public delegate void OnGetThirdPartyAuthorizationDelegate(ORNError error, ORNThirdPartyAuthorizationProfile? profile);

/// <summary>Asks another platform who the player is there.</summary>
public interface ThirdPartyAuthorizationAction
{
    void GetProfile(OnGetThirdPartyAuthorizationDelegate? getThirdPartyAuthorizationDelegate);
}

/// <summary>Nobody can be asked yet, which callers hear at once.</summary>
public abstract class FutureAuthorizationAction : ThirdPartyAuthorizationAction
{
    /// <summary>
    /// Calls back before it returns, with null for the profile; without a delegate nothing happens.
    /// </summary>
    public void GetProfile(OnGetThirdPartyAuthorizationDelegate? getThirdPartyAuthorizationDelegate) =>
        getThirdPartyAuthorizationDelegate?.Invoke(ORNError.Error("no_login"), null);
}

public class GameCenterAuthorizationAction : FutureAuthorizationAction;

/// <summary>Decides whether Play Games may show its own dialog.</summary>
public interface IPGSPopStrategy
{
    bool CanPopSignPGS();
    void PoppedSignPGS();
}

public class GooglePGSManager(string? googlePGSWebClientId)
{
    public string? GooglePGSWebClientId { get; } = googlePGSWebClientId;
}

public class PGSPopStrategyForHasInstalled(GooglePGSManager helper, string scene) : IPGSPopStrategy
{
    public GooglePGSManager Helper { get; } = helper;
    public string Scene { get; } = scene;

    /// <summary>
    /// Refuses whatever Helper and Scene hold, so under this strategy no dialog is allowed.
    /// </summary>
    public bool CanPopSignPGS() => false;

    public void PoppedSignPGS()
    {
    }
}

public class GooglePGSAuthorizationAction(string? googlePGSWebClientId) : FutureAuthorizationAction
{
    public string? GooglePGSWebClientId { get; } = googlePGSWebClientId;
    public IPGSPopStrategy? PGSPopStrategy { get; set; }
    public string Scene { get; set; } = "";
}

/// <param name="token">null or empty after a failure</param>
public delegate void BrowserSignInDelegate(ORNError error, string? token);

/// <summary>There are no sign-in pages yet, which callers hear at once.</summary>
public abstract class FutureBrowserSignIn
{
    /// <summary>
    /// The callback is required here: null throws, unlike in GetProfile. The token is an empty
    /// string and not null, so test the error rather than comparing the token with null.
    /// </summary>
    public void GetAuthToken(BrowserSignInDelegate completed) => completed(ORNError.Error("no_login"), "");
}

public class ORNFacebookAuth(string appid, string authorizationEndpoint, string redirectURI) : FutureBrowserSignIn
{
    /// <summary>
    /// Puts the parts in as they are: appid 42 gives "?client_id=42&amp;redirect_uri=" followed by
    /// redirectURI. The endpoint must therefore come without a query of its own.
    /// </summary>
    internal string Address => $"{authorizationEndpoint}?client_id={appid}&redirect_uri={redirectURI}";
}

public class ORNGoogleAuth(string clientID, string clientSecret, string authorizationEndpoint, string tokenEndpoint) : FutureBrowserSignIn
{
    /// <summary>
    /// All four are strings, so the compiler won't notice a changed order; readers must unpack them
    /// in the order given here.
    /// </summary>
    internal (string, string, string, string) Settings => (clientID, clientSecret, authorizationEndpoint, tokenEndpoint);
}

public class ORNVKAuth(string appid, string authorizationEndpoint, string redirectURI) : FutureBrowserSignIn
{
    /// <summary>
    /// Same form as in ORNFacebookAuth, but written separately, so a change to one doesn't reach
    /// the other.
    /// </summary>
    internal string Address => $"{authorizationEndpoint}?client_id={appid}&redirect_uri={redirectURI}";
}
