/*
 * Gets the player's Play Games profile for a login, signing him in on the way unless a strategy
 * forbids it. GooglePGSAuthorizationAction makes a new manager for each request; the manager first
 * asks its helper whether the player is authenticated, and then reads the profile straight away,
 * or signs him in and reads it afterwards, or gives up. Results travel back through nested
 * callbacks, and the steps after that first check have error codes of their own, which tell where
 * the path ended. The strategy is asked during the run and not once beforehand, so its answer may
 * change between steps.
 */
using ORN.Core.Components;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Account;

/// <summary>Decides whether Play Games may show its own dialog.</summary>
public interface IPGSPopStrategy
{
    /// <summary>Asked anew at each step.</summary>
    bool CanPopSignPGS();
    /// <summary>
    /// Called once the sign-in has answered, whether it succeeded or not, and before the completion
    /// runs. A strategy that allows only so many dialogs can count them here.
    /// </summary>
    void PoppedSignPGS();
}

/// <param name="result">null after a failure</param>
public delegate void GetGooglePGSAuthenticationProfileResult(ORNError error, GooglePGSAuthenticationProfileResult? result);

/// <summary>Finds out who the player is at Play Games, and has him sign in there if he may be asked. Each step is reported.</summary>
public class GooglePGSManager(string? googlePGSWebClientId)
{
    private const string TAG = "GooglePGSManager";

    private readonly GooglePGSHelper googlePGSHelper = new(googlePGSWebClientId);

    /// <summary>
    /// Check both values: without an error, authenticated can still be false, which OnSignedIn
    /// turns into 117204.
    /// </summary>
    public delegate void OnSignPGSForProfileResult(ORNError error, bool authenticated);

    private static EventComponent Events => ComponentManager.EventCmpt();

    /// <param name="scene">For the report: what the answer is needed for.</param>
    public bool HasInstalled(string scene)
    {
        // Each call also sends an install report, even when it is only
        // PGSPopStrategyForHasInstalled that asks.
        var hasInstalled = googlePGSHelper.HasInstalled();
        Events.LogPGSInstallState(hasInstalled, scene);
        UniformLogger.Debug(TAG, $"hasInstalled ：{hasInstalled}");
        return hasInstalled;
    }

    /// <param name="strategy">null always lets Play Games ask.</param>
    /// <param name="scene">For the reports.</param>
    public void GetGooglePGSAuthenticationProfile(IPGSPopStrategy? strategy, string scene, GetGooglePGSAuthenticationProfileResult? completion)
    {
        // Evaluated at each call, and asking can have effects: with PGSPopStrategyForHasInstalled
        // it may send an install report. A player who isn't authenticated, with no error, costs
        // two calls, one for the state report and one for the decision.
        bool CanPop() => strategy == null || strategy.CanPopSignPGS();
        UniformLogger.Debug(TAG, "getGooglePGSAuthenticationProfile");
        googlePGSHelper.IsAuthenticated((error, message, authenticated) =>
        {
            UniformLogger.Debug(TAG, "isAuthenticated onComplete");
            if (error.IsOccurred())
            {
                UniformLogger.Warn(TAG, "getGooglePGSAuthenticationProfile " + message);
                Events.LogPGSCallIsauthenticated(message);
                Events.LogPGSAuthenticatedState("authenticated_exception", scene, CanPop());
            }
            UniformLogger.Debug(TAG, $"isAuthenticated：{authenticated}");
            Events.LogPGSAuthenticatedState(authenticated ? "authenticated_has" : "authenticated_has_not", scene, CanPop());
            if (authenticated)
                ReadProfile(completion);
            else if (CanPop())
            {
                UniformLogger.Debug(TAG, "Google GPS popup enabled.");
                SignPGSForProfile((failure, isSignedIn) =>
                {
                    strategy?.PoppedSignPGS();
                    OnSignedIn(failure, isSignedIn, completion);
                });
            }
            else
            {
                UniformLogger.Debug(TAG, "Google GPS popup has been disabled.");
                // 117205 means that no sign-in was tried because the strategy refused. There is no
                // cause to pass along, unlike with 117202 and 117203.
                completion?.Invoke(ORNError.Error("117205"), null);
            }
        });
    }

    /// <summary>
    /// Signs in without asking a strategy, so whoever calls this directly has to decide that
    /// himself. The error goes on unchanged; it is wrapped only in OnSignedIn.
    /// </summary>
    public void SignPGSForProfile(OnSignPGSForProfileResult? completion) => googlePGSHelper.SignIn((error, authenticated) =>
    {
        if (error.IsNone())
            UniformLogger.Debug(TAG, $"isAuthenticated：{authenticated}");
        else
            UniformLogger.Warn(TAG, "signinGooglePGS" + error.GetReadableUniqueCode());
        completion?.Invoke(error, authenticated);
    });

    /// <summary>
    /// Turns the sign-in's answer into one of three ends: an error becomes 117203 with its cause
    /// passed along, no error but false becomes 117204, and true goes on to the profile.
    /// </summary>
    private void OnSignedIn(ORNError error, bool isSignedIn, GetGooglePGSAuthenticationProfileResult? completion)
    {
        if (error.IsOccurred())
        {
            UniformLogger.Warn(TAG, "signinGooglePGS" + error.GetReadableUniqueCode());
            completion?.Invoke(ORNError.Error("117203", error), null);
        }
        else if (isSignedIn)
            ReadProfile(completion);
        else
        {
            UniformLogger.Warn(TAG, "SignPGSForProfile unauthenticated");
            completion?.Invoke(ORNError.Error("117204"), null);
        }
    }

    /// <summary>
    /// Last step of both ways, for a player already authenticated and for one just signed in.
    /// Success hands on error and result as they came; a failure gives null for the result and
    /// passes the cause along in 117202.
    /// </summary>
    private void ReadProfile(GetGooglePGSAuthenticationProfileResult? completion) => googlePGSHelper.GetGooglePGSAuthenticationProfile((error, message, result) =>
    {
        if (error.IsNone())
        {
            completion?.Invoke(error, result);
            return;
        }
        UniformLogger.Warn(TAG, "getGooglePGSVerifyProfile" + message);
        completion?.Invoke(ORNError.Error("117202", error), null);
    });
}

/// <summary>At the start of the game: only where Play Games is there and the game hasn't forbidden it.</summary>
public class PGSPopStrategyForHasInstalled(GooglePGSManager helper, string scene) : IPGSPopStrategy
{
    // The game's choice of now: a later one is for the next start.
    private readonly bool popupSetting = ORN.Core.Components.Session.ORNAccountModule.SharedInstance()!.DataCenter.CanPopupGooglePGSLoginWhenAutoLogin;

    /// <summary>
    /// With the setting off, the answer is false before HasInstalled is reached, so no install
    /// report is sent either. With it on, the installation is checked afresh at each call, while
    /// the setting stays as it was at construction.
    /// </summary>
    public virtual bool CanPopSignPGS()
    {
        if (popupSetting)
            return helper.HasInstalled(scene);
        UniformLogger.Debug("PGSPopStrategyForAutoLogin", "Game set GPS popup to disabled.");
        return false;
    }

    /// <summary>
    /// Nothing to remember: the answer rests on the setting and the installation, not on earlier
    /// dialogs. A subclass that counts dialogs can override both methods.
    /// </summary>
    public virtual void PoppedSignPGS()
    {
    }
}

/// <summary>Asks Play Games.</summary>
public class GooglePGSAuthorizationAction(string? googlePGSWebClientId) : ThirdPartyAuthorizationAction
{
    /// <inheritdoc cref="GooglePGSManager.GetGooglePGSAuthenticationProfile"/>
    public IPGSPopStrategy? PGSPopStrategy { get; set; }

    /// <summary>For the reports.</summary>
    public string Scene { get; set; } = "";

    public virtual void GetProfile(OnGetThirdPartyAuthorizationDelegate? getThirdPartyAuthorizationDelegate)
    {
        // Copied so that a change to Scene while Play Games is still answering can't split the
        // reports of one request between two scenes.
        var scene = Scene;
        new GooglePGSManager(googlePGSWebClientId).GetGooglePGSAuthenticationProfile(PGSPopStrategy, scene, (error, result) =>
        {
            UniformLogger.Info("GooglePGSAuthorizationAction", "GooglePGS get token:" + error.GetReadableUniqueCode());
            // The profile below is built from the result, so null has to leave here just as an
            // error does.
            if (error.IsOccurred() || result == null)
            {
                getThirdPartyAuthorizationDelegate?.Invoke(error, null);
                return;
            }
            var profile = new ORNGooglePGSAccountAuthenticationProfile(result);
            // Sent only once there is a profile; the other outcomes have left above.
            ComponentManager.EventCmpt().LogPopPGSResult(true, error.GetReadableUniqueCode(), result.PlayerId, scene);
            getThirdPartyAuthorizationDelegate?.Invoke(ORNError.NoneError(), profile);
        });
    }
}
