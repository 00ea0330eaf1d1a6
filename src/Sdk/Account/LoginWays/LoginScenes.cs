using System;
using ORN.Core.Components;

namespace Brimhold.Sdk.Account;

/// <summary>A login with accounts of one other platform.</summary>
public abstract class PlatformLoginScene : IORNLoginScene
{
    private Action? onThirdPartyTokenRetrieved;

    private protected PlatformLoginScene() => Engine.ThirdProfileRetrieved += () => onThirdPartyTokenRetrieved?.Invoke();

    private protected BaseLoginScene Engine { get; } = new();

    public void SetOnThirdTokenRetrieved(Action? onRetrieved) => onThirdPartyTokenRetrieved = onRetrieved;
    public abstract void CheckCandidate(ORNCheckCandidateResultHandler? handler);

    /// <param name="makeContext">Gets the profile with which the check was made.</param>
    private protected void Check(ThirdPartyAuthorizationAction action, Func<ORNThirdPartyAuthorizationProfile?, ORNLoginOperationContext> makeContext,
        ORNCheckCandidateResultHandler? handler) => Engine.CheckCandidate(action, (error, profile, result) =>
        handler?.Invoke(error, result, error.IsNone() ? makeContext(profile) : null));

    /// <summary>The player isn't asked again.</summary>
    private protected ORNLoginOperationContext GoOnWith(ORNThirdPartyAuthorizationProfile? profile) =>
        new BaseThirdPartyLoginContext(Engine, new ProfileThirdPartyAuthorizationAction(profile));
}

/// <summary>The publisher's own account.</summary>
public class ORNAccountLoginScene : PlatformLoginScene
{
    private readonly OrnAccountAuthorizationAction accountThirdPartyAuthorizationAction = new(ORNAccountScenario.Login);

    public override void CheckCandidate(ORNCheckCandidateResultHandler? handler) => Check(accountThirdPartyAuthorizationAction,
        profile => new ORNAccountLoginContext(Engine, profile is ORNPassportAuthorizationProfile { IsAccountNewlyCreated: true }, profile), handler);
}

public class ORNAppleLoginScene : PlatformLoginScene
{
    private readonly AppleAuthorizationAction authorizationAction = new();

    public override void CheckCandidate(ORNCheckCandidateResultHandler? handler) => Check(authorizationAction, GoOnWith, handler);
}

public class ORNGameCenterLoginScene : PlatformLoginScene
{
    private readonly GameCenterAuthorizationAction authorizationAction = new();

    public override void CheckCandidate(ORNCheckCandidateResultHandler? handler) => Check(authorizationAction, GoOnWith, handler);
}

/// <summary>Its codes serve once, so the login asks Play Games again.</summary>
public class ORNGooglePGSLoginScene : PlatformLoginScene
{
    private readonly GooglePGSAuthorizationAction authorizationAction = new(ComponentManager.DataCenterCmpt().Configuration.GooglePGSWebClientId);

    public override void CheckCandidate(ORNCheckCandidateResultHandler? handler)
    {
        (authorizationAction.PGSPopStrategy, authorizationAction.Scene) = (null, "check_candidate");
        Check(authorizationAction, _ => new BaseThirdPartyLoginContext(Engine, authorizationAction), handler);
    }
}

/// <summary>Any platform whose client the game brings along.</summary>
public class ORNThirdPartyAccountLoginScene : PlatformLoginScene
{
    private ThirdPartyAuthorizationAction thirdAccountWebAuth = new ProfileDelegateAuthorizationAction(null);

    /// <param name="isDelegateReusable">One answer does for both steps.</param>
    public void SetThirdAccountAuthDelegate(ORNThirdAccountProfileDelegate? profileDelegate, bool isDelegateReusable)
    {
        thirdAccountWebAuth = new ProfileDelegateAuthorizationAction(profileDelegate);
        if (isDelegateReusable)
            thirdAccountWebAuth = new CachedProfileThirdPartyAuthorizationAction(thirdAccountWebAuth);
    }

    /// <summary>Also a failure brings a context.</summary>
    public override void CheckCandidate(ORNCheckCandidateResultHandler? handler)
    {
        // The player may begin another sign-in before this one has answered: who was checked is who logs in.
        var context = new BaseThirdPartyLoginContext(Engine, thirdAccountWebAuth);
        Engine.CheckCandidate(thirdAccountWebAuth, (error, _, result) => handler?.Invoke(error, result, context));
    }
}

/// <summary>The account of this device. There is nobody to ask, so the scene itself goes on.</summary>
public class ORNGuestLoginScene : IORNLoginScene, ORNLoginOperationContext
{
    private Action? onThirdPartyTokenRetrieved;

    public ScenarioOnBanned BandScene { get; private set; }

    public virtual void SetOnThirdTokenRetrieved(Action? onRetrieved) => onThirdPartyTokenRetrieved = onRetrieved;

    public virtual void CheckCandidate(ORNCheckCandidateResultHandler? handler)
    {
        onThirdPartyTokenRetrieved?.Invoke();
        var task = new CheckDeviceHasBindTask();
        task.SetCheckAccountBindStateDelegate((error, result) =>
        {
            if (error.IsNone() && result != null)
                handler?.Invoke(error, new ORNCheckCandidateResult { UserId = result.UserId, HasBound = result.HasBind() }, this);
            else
                handler?.Invoke(error, null, null);
        });
        task.CheckHasBind();
    }

    public virtual void SetBandScene(ScenarioOnBanned scene) => BandScene = scene;

    public virtual void Login(ORNAccountLoginDelegate? loginDelegate)
    {
        onThirdPartyTokenRetrieved?.Invoke();
        new DeviceLoginTask(BandScene).Login((error, result) => BaseLoginScene.Finish(error, result, loginDelegate));
    }

    public virtual void CreateAndLogin(ORNAccountLoginDelegate? loginDelegate)
    {
        onThirdPartyTokenRetrieved?.Invoke();
        new DeviceCreateAndLoginTask(BandScene).CreateAndLogin((error, result) => BaseLoginScene.Finish(error, result, loginDelegate));
    }
}
