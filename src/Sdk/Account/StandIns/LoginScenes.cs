using System;
using System.Collections.Generic;
using ORN.Core.Components.Session;
using ORN.Core.Configuration;
using ORN.Core.Error;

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
    void SetBandScene(ScenarioOnBanned scene);
    void Login(ORNAccountLoginDelegate? loginDelegate);
    void CreateAndLogin(ORNAccountLoginDelegate? loginDelegate);
}

/// <summary>Logs the player in with one kind of account, in two steps between which he may be asked.</summary>
public interface IORNLoginScene
{
    void SetOnThirdTokenRetrieved(Action? onRetrieved);
    void CheckCandidate(ORNCheckCandidateResultHandler? handler);
}

public delegate void BaseCheckResultHandler(ORNError error, ORNThirdPartyAuthorizationProfile? profile, ORNCheckCandidateResult? result);

/// <summary>Nobody can log in with other accounts yet, which callers hear at once.</summary>
public class BaseLoginScene
{
    public event Action? ThirdProfileRetrieved;

    public ScenarioOnBanned SceneOfBanned { get; private set; }

    public void SetBandScene(ScenarioOnBanned scene) => SceneOfBanned = scene;

    public void Login(ThirdPartyAuthorizationAction profile, bool isAccountNewlyCreated, ORNAccountLoginDelegate? loginDelegate) =>
        loginDelegate?.Invoke(ORNError.Error("no_login"), null, null);

    public void CreateAndLogin(ThirdPartyAuthorizationAction profile, ORNAccountLoginDelegate? loginDelegate) =>
        loginDelegate?.Invoke(ORNError.Error("no_login"), null, null);

    public void CheckCandidate(ThirdPartyAuthorizationAction action, BaseCheckResultHandler handler) => action.GetProfile((error, profile) =>
    {
        if (error.IsNone())
            ThirdProfileRetrieved?.Invoke();
        handler(error.IsNone() ? ORNError.Error("no_login") : error, null, null);
    });
}

/// <inheritdoc cref="BaseLoginScene"/>
public abstract class FutureLoginScene(ORNConfiguration configuration) : IORNLoginScene
{
    protected ORNConfiguration Configuration { get; } = configuration;
    protected Action? OnThirdPartyTokenRetrieved { get; private set; }

    public void SetOnThirdTokenRetrieved(Action? onRetrieved) => OnThirdPartyTokenRetrieved = onRetrieved;

    public void CheckCandidate(ORNCheckCandidateResultHandler? handler) => handler?.Invoke(ORNError.Error("no_login"), null, null);
}

public class ORNGuestLoginScene(ORNConfiguration configuration) : FutureLoginScene(configuration);

public class ORNAccountLoginScene(ORNConfiguration configuration) : FutureLoginScene(configuration);

public class ORNAppleLoginScene(ORNConfiguration configuration) : FutureLoginScene(configuration);

public class ORNGameCenterLoginScene(ORNConfiguration configuration) : FutureLoginScene(configuration);

public class ORNGooglePGSLoginScene(ORNConfiguration configuration) : FutureLoginScene(configuration);

public class ORNThirdPartyAccountLoginScene(ORNConfiguration configuration) : FutureLoginScene(configuration)
{
    public ORNThirdAccountProfileDelegate? ThirdAccountAuthDelegate { get; private set; }

    /// <param name="isDelegateReusable">One answer does for both steps.</param>
    public void SetThirdAccountAuthDelegate(ORNThirdAccountProfileDelegate? profileDelegate, bool isDelegateReusable) => ThirdAccountAuthDelegate = profileDelegate;
}

/// <summary>The game's own login screen talks to this.</summary>
public class ORNPreparingLoginScene
{
    /// <summary>Decides what follows on the check of an account.</summary>
    public interface ICheckCandidateResultInspector
    {
        /// <summary><see cref="ORNLoginType.None"/> for all that have no inspector of their own.</summary>
        ORNLoginType LoginType { get; }
        void OnHasBind(ORNCheckCandidateResult result, Action? defaultAction);
        void OnHasNotBind(Action? defaultAction);
        void OnError(ORNError error, Action? defaultAction);
    }

    public ORNPreparingLoginScene(ORNConfiguration configuration, ORNAccountLoginDelegate loginDelegate) => AccountLoginDelegate += loginDelegate;

    public event ORNAccountLoginDelegate? AccountLoginDelegate;

    public List<ICheckCandidateResultInspector> CheckCandidateResultInspectors { get; } = [];

    public void AddCheckCandidateResultInspector(ICheckCandidateResultInspector inspector) => CheckCandidateResultInspectors.Add(inspector);

    public void LoginWithGuest() => Fail();
    public void LoginWithORNAccount() => Fail();
    public void LoginWithApple() => Fail();
    public void LoginWithGooglePGS() => Fail();
    public void LoginWithGameCenter() => Fail();
    public void LoginWithThirdPartyAccount(ORNThirdPartyAuthorizationProfile profile) => Fail();

    private void Fail() => AccountLoginDelegate?.Invoke(ORNError.Error("no_login"), null, "");
}
