using System;
using System.Collections.Generic;
using Brimhold.Sdk.Services;
using ORN.Core.Components;
using ORN.Core.Components.Session;
using ORN.Core.Configuration;
using ORN.Core.Error;
using ORN.Framework;

namespace Brimhold.Sdk.Account;

/// <summary>
/// The game's own login screen talks to this, with one call for each button. Every attempt ends in one report to all who listen, unless an
/// inspector has taken it over.
/// </summary>
public class ORNPreparingLoginScene
{
    private const string TAG = "ORNPreparingLoginScene";

    /// <param name="configuration">Not used.</param>
    public ORNPreparingLoginScene(ORNConfiguration configuration, ORNAccountLoginDelegate loginDelegate) => AccountLoginDelegate += loginDelegate;

    public event ORNAccountLoginDelegate? AccountLoginDelegate;

    /// <summary>Decides what follows on the check of an account: the default action now, later or never.</summary>
    public interface ICheckCandidateResultInspector
    {
        /// <summary><see cref="ORNLoginType.None"/> for all that have no inspector of their own.</summary>
        ORNLoginType LoginType { get; }
        void OnHasBind(ORNCheckCandidateResult result, Action? defaultAction);
        void OnHasNotBind(Action? defaultAction);
        void OnError(ORNError error, Action? defaultAction);
    }

    /// <summary>The first of each kind counts.</summary>
    public List<ICheckCandidateResultInspector> CheckCandidateResultInspectors { get; } = [];

    private static ORNLoginScenes LoginScenes => ModulesManager.ShareInstance().GetAccountManagementGuideline()!.GetAccountLoginScene();

    public void AddCheckCandidateResultInspector(ICheckCandidateResultInspector inspector) => CheckCandidateResultInspectors.Add(inspector);

    public void LoginWithGuest() => Check(LoginScenes.GetGuestLoginSceneV2(), ORNLoginType.Guest, error => ORNError.Error("115501", error));

    public void LoginWithORNAccount() => Check(LoginScenes.GetORNAccountLoginSceneV2(), ORNLoginType.ORNAccount,
        error => ORNError.Error(error.GetCode() == PassportErrors.Cancelled ? "115511" : "115502", error));

    public void LoginWithApple() => Check(LoginScenes.GetAppleLoginSceneV2(), ORNLoginType.Apple, error => error.GetCode() switch
    {
        AppleErrors.Cancelled => ORNError.Error(AppleErrors.Cancelled, error),
        AppleErrors.NoToken => ORNError.Error("115504", error),
        _ => ORNError.Error("115503"),
    });

    public void LoginWithGooglePGS() => Check(LoginScenes.GetGooglePGSLoginSceneV2(), ORNLoginType.GooglePGS, _ => ORNError.Error("115542"));

    public void LoginWithGameCenter() => Check(LoginScenes.GetGameCenterLoginSceneV2(), ORNLoginType.GameCenter, error => ORNError.Error(error.GetCode() switch
    {
        "115514" => "115512",
        "115513" => "115506",
        _ => "115507",
    }, error));

    /// <param name="profile">With the result of the sign-in, which the game has made by itself.</param>
    public void LoginWithThirdPartyAccount(ORNThirdPartyAuthorizationProfile profile)
    {
        var result = profile.GetThirdPartyAccountProfileResult();
        if (result != ORNThirdPartyAccountProfileResult.Success)
        {
            DispatchAccountLoginResult(ORNError.Error(result == ORNThirdPartyAccountProfileResult.Canceled ? "115510" : "115509"), null, "");
            return;
        }
        var scene = LoginScenes.GetThirdPartyAccountLoginSceneV2(new WrapThirdAuthProfileToProfileDelegate(profile), true);
        Check(scene, profile.GetPlatform(), error => ORNError.Error("115508", error));
    }

    private void Check(IORNLoginScene scene, ORNLoginType loginType, Func<ORNError, ORNError> translate) => scene.CheckCandidate((error, result, context) =>
    {
        context?.SetBandScene(ScenarioOnBanned.General);
        if (error.IsOccurred() || result == null || context == null)
        {
            var translated = translate(error);
            Dispatch(loginType, () => DispatchAccountLoginResult(translated, null, ""), (inspector, action) => inspector.OnError(translated, action));
        }
        else if (result.HasBound)
            Dispatch(loginType, () => context.Login(DispatchAccountLoginResult), (inspector, action) => inspector.OnHasBind(result, action));
        else
            Dispatch(loginType, () => context.CreateAndLogin(DispatchAccountLoginResult), (inspector, action) => inspector.OnHasNotBind(action));
    });

    private void Dispatch(ORNLoginType loginType, Action defaultAction, Action<ICheckCandidateResultInspector, Action> ask)
    {
        ICheckCandidateResultInspector? Find(ORNLoginType type) => CheckCandidateResultInspectors.Find(inspector => inspector.LoginType == type);
        var inspector = Find(loginType) ?? Find(ORNLoginType.None);
        if (inspector == null)
            defaultAction();
        else
            ask(inspector, defaultAction);
    }

    private void DispatchAccountLoginResult(ORNError error, ORNSession? session, string? bannedUserId)
    {
        EventComponent.LogError(error);
        GameCallback.Run(TAG, () => AccountLoginDelegate?.Invoke(error, session, bannedUserId));
    }
}
