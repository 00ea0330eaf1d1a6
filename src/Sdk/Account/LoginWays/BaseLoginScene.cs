using System;
using Brimhold.Sdk.Services;
using ORN.Core.Components;
using ORN.Core.Components.Session;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Account;

/// <summary>Whether the account that the player wants to log in with belongs to a user already.</summary>
public class ORNCheckCandidateResult
{
    public bool HasBound { get; set; }
    public string? UserId { get; set; }
}

/// <summary>The second step of a login: to the user that was found, or to a new one.</summary>
public interface ORNLoginOperationContext
{
    /// <summary>Holds for all later logins with accounts of this kind.</summary>
    void SetBandScene(ScenarioOnBanned scene);
    void Login(ORNAccountLoginDelegate? loginDelegate);
    void CreateAndLogin(ORNAccountLoginDelegate? loginDelegate);
}

/// <summary>Logs the player in with one kind of account, in two steps between which he may be asked.</summary>
public interface IORNLoginScene
{
    /// <summary>Called when the player has done his part, and has to wait.</summary>
    void SetOnThirdTokenRetrieved(Action? onRetrieved);
    void CheckCandidate(ORNCheckCandidateResultHandler? handler);
}

/// <param name="profile">null after a failure, as is <paramref name="result"/></param>
public delegate void BaseCheckResultHandler(ORNError error, ORNThirdPartyAuthorizationProfile? profile, ORNCheckCandidateResult? result);

/// <summary>
/// What all logins with accounts of other platforms have in common. Several may be under way. A sign-in that outlives the SDK's end, or its
/// new start, logs nobody in, and nobody hears of it.
/// </summary>
public class BaseLoginScene
{
    private const string TAG = "BaseLoginScene";

    private readonly ORNAccountModule? module = ORNAccountModule.SharedInstance();
    private ScenarioOnBanned sceneOfBanned;

    /// <summary>The other platform has told who the player is.</summary>
    public event Action? ThirdProfileRetrieved;

    public void SetBandScene(ScenarioOnBanned scene) => sceneOfBanned = scene;

    public void Login(ThirdPartyAuthorizationAction profile, bool isAccountNewlyCreated, ORNAccountLoginDelegate? loginDelegate) => GetProfile(profile,
        found => new ThirdPartyLoginTask(sceneOfBanned, found) { IsAccountNewlyCreated = isAccountNewlyCreated }
            .Login((error, result) => Finish(error, result, loginDelegate)),
        error => Finish(error, null, loginDelegate));

    public void CreateAndLogin(ThirdPartyAuthorizationAction profile, ORNAccountLoginDelegate? loginDelegate) => GetProfile(profile,
        found => new ThirdPartyCreateAndLoginTask(sceneOfBanned, found).CreateAndLogin((error, result) => Finish(error, result, loginDelegate)),
        error => Finish(error, null, loginDelegate));

    public void CheckCandidate(ThirdPartyAuthorizationAction action, BaseCheckResultHandler handler) => GetProfile(action, profile =>
    {
        var task = new CheckThirdPartyHasBindTask(profile);
        task.SetCheckAccountBindStateDelegate((error, result) => OnChecked(error, result, handler));
        task.CheckHasBind();
    }, error =>
    {
        EventComponent.LogError(error);
        OnChecked(Translate(error), null, handler);
    });

    internal static void Finish(ORNError error, AccountLoginResult? result, ORNAccountLoginDelegate? loginDelegate) =>
        loginDelegate?.Invoke(error, result?.Session, result?.NotAllowOperateUserId);

    private static ORNError Translate(ORNError error) => error.GetCode() switch
    {
        "117102" => ORNError.Error("115514", error),
        "117101" => ORNError.Error("115513", error),
        "117002" => ORNError.Error("115611", error),
        "117001" => ORNError.Error("115612", error),
        _ => error,
    };

    private static void OnChecked(ORNError error, CheckHasBindResult? result, BaseCheckResultHandler handler)
    {
        UniformLogger.Debug(TAG, "CheckCandidate  error: " + error.GetReadableUniqueCode());
        if (result == null || error.IsOccurred())
        {
            EventComponent.LogError(error);
            GameCallback.Run(TAG, () => handler(error, null, null));
            return;
        }
        GameCallback.Run(TAG, () => handler(error, result.Profile, new ORNCheckCandidateResult { UserId = result.UserId, HasBound = result.HasBind() }));
    }

    private void GetProfile(ThirdPartyAuthorizationAction action, Action<ORNThirdPartyAuthorizationProfile> onProfile, Action<ORNError> onFailed) =>
        action.GetProfile((error, profile) =>
        {
            if (module is not { IsDestroyed: false })
            {
                UniformLogger.Info(TAG, "The SDK has ended since the sign-in began, whose answer is dropped");
                return;
            }
            if (error.IsOccurred() || profile == null)
            {
                onFailed(error.IsOccurred() ? error : ORNError.Error(AccountErrors.Unexpected));
                return;
            }
            ThirdProfileRetrieved?.Invoke();
            onProfile(profile);
        });
}

/// <summary>Goes on with the account that was checked.</summary>
public class BaseThirdPartyLoginContext(BaseLoginScene? loginScene, ThirdPartyAuthorizationAction thirdAuthAction) : ORNLoginOperationContext
{
    /// <summary>The sign-in has just made the account.</summary>
    protected bool isAccountNewlyCreated;

    public virtual void SetBandScene(ScenarioOnBanned scene) => loginScene?.SetBandScene(scene);
    public virtual void Login(ORNAccountLoginDelegate? loginDelegate) => loginScene?.Login(thirdAuthAction, isAccountNewlyCreated, loginDelegate);
    public virtual void CreateAndLogin(ORNAccountLoginDelegate? loginDelegate) => loginScene?.CreateAndLogin(thirdAuthAction, loginDelegate);
}

/// <inheritdoc/>
public class ORNAccountLoginContext : BaseThirdPartyLoginContext
{
    public ORNAccountLoginContext(BaseLoginScene loginScene, bool isNewlyCreated, ORNThirdPartyAuthorizationProfile? profile)
        : base(loginScene, new ProfileThirdPartyAuthorizationAction(profile)) => isAccountNewlyCreated = isNewlyCreated;
}
