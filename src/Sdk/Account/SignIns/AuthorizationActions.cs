using ORN.Core.Components;
using ORN.Core.Error;
using ORN.Foundation.Log;
using ORN.Foundation.Wrappers.Helpers;

namespace Brimhold.Sdk.Account;

/// <param name="profile">null after a failure</param>
public delegate void OnGetThirdPartyAuthorizationDelegate(ORNError error, ORNThirdPartyAuthorizationProfile? profile);

/// <summary>Asks another platform who the player is there. Each request gets one answer.</summary>
public interface ThirdPartyAuthorizationAction
{
    void GetProfile(OnGetThirdPartyAuthorizationDelegate? getThirdPartyAuthorizationDelegate);
}

public class AppleAuthorizationAction : ThirdPartyAuthorizationAction
{
    private const string TAG = "AppleLoginWebThirdPartyAuthorizationAction";

    public virtual void GetProfile(OnGetThirdPartyAuthorizationDelegate? getThirdPartyAuthorizationDelegate) =>
        new ORNAppleLoginManager(ComponentManager.DataCenterCmpt().Configuration).Login((error, result) =>
        {
            UniformLogger.Warn(TAG, "1");
            if (error.IsOccurred() || result == null)
            {
                getThirdPartyAuthorizationDelegate?.Invoke(error.IsOccurred() ? error : ORNError.Error(AppleErrors.NoToken), null);
                return;
            }
            UniformLogger.Warn(TAG, "2");
            getThirdPartyAuthorizationDelegate?.Invoke(ORNError.NoneError(), new ORNAppleAccountAuthorizationProfile
            {
                idToken = result.idToken,
                authCode = result.authCode,
                username = result.username,
                email = result.email,
                clientId = result.clientId,
            });
        });
}

public class GameCenterAuthorizationAction : ThirdPartyAuthorizationAction
{
    public virtual void GetProfile(OnGetThirdPartyAuthorizationDelegate? getThirdPartyAuthorizationDelegate)
    {
        var isAnswered = false;
        new GameCenterHelper().GetProfile((token, cancel) =>
        {
            UniformLogger.Info("GameCenterThirdPartyAuthorizationAction", $"A token has come, empty: {string.IsNullOrEmpty(token)}");
            if (isAnswered)
                return;
            isAnswered = true;
            if (string.IsNullOrEmpty(token))
            {
                getThirdPartyAuthorizationDelegate?.Invoke(ORNError.Error(cancel ? "117102" : "117101"), null);
                return;
            }
            var profile = new ORNGameCenterAccountAuthenticationProfile();
            profile.SetToken(token);
            getThirdPartyAuthorizationDelegate?.Invoke(ORNError.NoneError(), profile);
        });
    }
}

/// <summary>Asks for the publisher's own account.</summary>
public class OrnAccountAuthorizationAction(ORNAccountScenario scenario) : ThirdPartyAuthorizationAction
{
    private readonly ORNAccountLoginManager manager = new(ComponentManager.DataCenterCmpt().Configuration);

    public virtual void GetProfile(OnGetThirdPartyAuthorizationDelegate? getThirdPartyAuthorizationDelegate) =>
        manager.Login(scenario, new ORNAccountBindDelegateImpl(getThirdPartyAuthorizationDelegate));

    private sealed class ORNAccountBindDelegateImpl(OnGetThirdPartyAuthorizationDelegate? completed) : ORNAccountLoginManagerRequestTokenDelegate
    {
        public void OnError(ORNError error) => completed?.Invoke(error, null);
        public void OnCanceled() => completed?.Invoke(ORNError.Error(PassportErrors.Cancelled, ORNError.NoneError()), null);

        public void OnSuccess(ORNAccountTokenResult? result)
        {
            if (result == null)
            {
                UniformLogger.Warn("AccountThirdPartyAuthorizationAction", "数据异常！");
                completed?.Invoke(ORNError.Error(PassportErrors.Unexpected), null);
                return;
            }
            var profile = new ORNPassportAuthorizationProfile { IsAccountNewlyCreated = result.IsAccountNewlyCreated() };
            profile.SetToken(result.GetToken());
            completed?.Invoke(ORNError.NoneError(), profile);
        }
    }
}

/// <summary>Asks the game, which has clients of other platforms. Without a delegate of the game nobody answers.</summary>
public class ProfileDelegateAuthorizationAction(ORNThirdAccountProfileDelegate? thirdAccountProfileDelegate) : ThirdPartyAuthorizationAction
{
    public virtual void GetProfile(OnGetThirdPartyAuthorizationDelegate? getThirdPartyAuthorizationDelegate)
    {
        UniformLogger.Debug("ProfileDelegateAuthorizationAction", "Get ThirdPartyAuthorizationDelegate");
        thirdAccountProfileDelegate?.Get(GameAnswer.Once((result, profile) =>
        {
            if (result == ORNThirdPartyAccountProfileResult.Success)
                getThirdPartyAuthorizationDelegate?.Invoke(ORNError.NoneError(), profile);
            else
                getThirdPartyAuthorizationDelegate?.Invoke(ORNError.Error(result == ORNThirdPartyAccountProfileResult.Canceled ? "117002" : "117001"), null);
        }));
    }
}

/// <summary>Has the answer already.</summary>
public class ProfileThirdPartyAuthorizationAction(ORNThirdPartyAuthorizationProfile? profile) : ThirdPartyAuthorizationAction
{
    public virtual void GetProfile(OnGetThirdPartyAuthorizationDelegate? getThirdPartyAuthorizationDelegate) =>
        getThirdPartyAuthorizationDelegate?.Invoke(ORNError.NoneError(), profile);
}

/// <summary>Asks another action until it has got a profile, and gives that one from then on.</summary>
public class CachedProfileThirdPartyAuthorizationAction(ThirdPartyAuthorizationAction authorizationAction) : ThirdPartyAuthorizationAction
{
    private ORNThirdPartyAuthorizationProfile? cachedProfile;

    public virtual void GetProfile(OnGetThirdPartyAuthorizationDelegate? getThirdPartyAuthorizationDelegate)
    {
        if (cachedProfile != null)
        {
            getThirdPartyAuthorizationDelegate?.Invoke(ORNError.NoneError(), cachedProfile);
            return;
        }
        authorizationAction.GetProfile((error, profile) =>
        {
            if (error.IsNone())
                cachedProfile = profile;
            getThirdPartyAuthorizationDelegate?.Invoke(error, profile);
        });
    }
}

/// <summary>The game's code may answer twice, or say that it has signed the player in and bring nothing that shows it.</summary>
internal static class GameAnswer
{
    public static ORNThirdAccountProfileResultDelegate Once(ORNThirdAccountProfileResultDelegate answer)
    {
        var isAnswered = false;
        return (result, profile) =>
        {
            if (isAnswered)
                return;
            isAnswered = true;
            answer(result == ORNThirdPartyAccountProfileResult.Success && profile == null ? ORNThirdPartyAccountProfileResult.Error : result, profile);
        };
    }
}
