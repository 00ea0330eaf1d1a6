using ORN.Core.Components;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Account;

/// <summary>Gives the player who is logged in one more account to log in with.</summary>
public interface IORNBindingScene
{
    /// <summary>Several may be under way; each delegate is called once.</summary>
    void Bind(ORNThirdPartyAccountBindDelegate? accountBindingDelegate);
}

/// <summary>One binding, from the sign-in on.</summary>
public interface BindingFlow
{
    void Bind(ORNThirdPartyAccountBindDelegate? accountBindingDelegate);
}

/// <summary>Makes one answer of the three that a binding can have.</summary>
public class ThirdPartyBindingFlow(ThirdPartyAuthorizationAction thirdPartyAuthorizationAction) : BindingFlow
{
    public virtual void Bind(ORNThirdPartyAccountBindDelegate? accountBindingDelegate)
    {
        UniformLogger.Debug("ThirdPartyBindingFlow", "Bind");
        new ThirdPartyBindingTask(thirdPartyAuthorizationAction).Bind(
            _ => accountBindingDelegate?.Invoke(ORNError.NoneError(), ""),
            (error, userId) => accountBindingDelegate?.Invoke(error, userId),
            error => accountBindingDelegate?.Invoke(error, null));
    }
}

/// <summary>Offers a profile that the game already has wherever somebody is to be asked for one.</summary>
public class WrapThirdAuthProfileToProfileDelegate(ORNThirdPartyAuthorizationProfile profile) : ORNThirdAccountProfileDelegate
{
    public virtual void Get(ORNThirdAccountProfileResultDelegate? resultDelegate) => resultDelegate?.Invoke(ORNThirdPartyAccountProfileResult.Success, profile);
}

/// <summary>The publisher's own account.</summary>
public class ORNAccountBindingScene : IORNBindingScene
{
    private readonly OrnAccountAuthorizationAction accountThirdPartyAuthorizationAction = new(ORNAccountScenario.Binding);

    public virtual void Bind(ORNThirdPartyAccountBindDelegate? accountBindingDelegate) =>
        new ThirdPartyBindingFlow(accountThirdPartyAuthorizationAction).Bind(accountBindingDelegate);
}

public class ORNAppleBindingScene : IORNBindingScene
{
    public virtual void Bind(ORNThirdPartyAccountBindDelegate? accountBindingDelegate) =>
        new ThirdPartyBindingFlow(new AppleAuthorizationAction()).Bind(accountBindingDelegate);
}

public class ORNGameCenterBindingScene : IORNBindingScene
{
    public virtual void Bind(ORNThirdPartyAccountBindDelegate? accountBindingDelegate) =>
        new ThirdPartyBindingFlow(new GameCenterAuthorizationAction()).Bind((error, userId) => accountBindingDelegate?.Invoke(
            error.IsNone() ? error : ORNError.Error(error.GetCode() == "117102" ? "115516" : "115515", error), userId));
}

public class ORNGooglePGSBindingScene : IORNBindingScene
{
    public virtual void Bind(ORNThirdPartyAccountBindDelegate? accountBindingDelegate)
    {
        var client = ComponentManager.DataCenterCmpt().Configuration.GooglePGSWebClientId;
        new ThirdPartyBindingFlow(new GooglePGSAuthorizationAction(client) { Scene = "auto_bind" }).Bind(accountBindingDelegate);
    }
}

/// <summary>Any platform whose client the game brings along.</summary>
public class ORNThirdPartyAccountBindingScene : IORNBindingScene, ThirdPartyAuthorizationAction
{
    private const string Failed = "115614", Cancelled = "115613";

    /// <summary>Who is asked by the next binding.</summary>
    public ORNThirdAccountProfileDelegate? thirdAuthDelegate;

    public virtual void Bind(ORNThirdPartyAccountBindDelegate? accountBindingDelegate) => new ThirdPartyBindingFlow(this).Bind(accountBindingDelegate);

    public virtual void GetProfile(OnGetThirdPartyAuthorizationDelegate? getThirdPartyAuthorizationDelegate)
    {
        UniformLogger.Debug("ORNThirdPartyAccountBindingScene", "Get ThirdPartyAuthorizationDelegate");
        var answer = GameAnswer.Once((result, profile) => getThirdPartyAuthorizationDelegate?.Invoke(result switch
        {
            ORNThirdPartyAccountProfileResult.Success => ORNError.NoneError(),
            ORNThirdPartyAccountProfileResult.Canceled => SignInErrors.Make(Cancelled),
            _ => SignInErrors.Make(Failed),
        }, profile));
        if (thirdAuthDelegate == null)
            answer(ORNThirdPartyAccountProfileResult.Error, null);
        else
            thirdAuthDelegate.Get(answer);
    }

    public void InternalSetAuthDelegate(ORNThirdAccountProfileDelegate? profileDelegate) => thirdAuthDelegate = profileDelegate;
}
