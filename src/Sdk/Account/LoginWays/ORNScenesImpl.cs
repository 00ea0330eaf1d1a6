using ORN.Foundation.Log;

namespace Brimhold.Sdk.Account;

/// <inheritdoc/>
public class ORNLoginScenesImpl : ORNLoginScenes
{
    private readonly ORNGuestLoginScene guestLoginScene = new();
    private readonly ORNThirdPartyAccountLoginScene thirdPartyAccountLoginScene = new();
    private readonly ORNAccountLoginScene ornPassportLoginScene = new();
    private readonly ORNAppleLoginScene appleLoginScene = new();
    private readonly ORNGameCenterLoginScene gameCenterLoginScene = new();
    private readonly ORNGooglePGSLoginScene googlePGSLoginScene = new();

    public IORNLoginScene GetGuestLoginSceneV2() => HandOut(guestLoginScene);

    public IORNLoginScene GetThirdPartyAccountLoginSceneV2(ORNThirdAccountProfileDelegate? profileDelegate, bool isProfileReusable)
    {
        UniformLogger.Debug("ORNLoginScenesImpl", "GetThirdParty AccountLoginSceneNew");
        thirdPartyAccountLoginScene.SetThirdAccountAuthDelegate(profileDelegate, isProfileReusable);
        return HandOut(thirdPartyAccountLoginScene);
    }

    public IORNLoginScene GetORNAccountLoginSceneV2() => HandOut(ornPassportLoginScene);
    public IORNLoginScene GetAppleLoginSceneV2() => HandOut(appleLoginScene);
    public IORNLoginScene GetGameCenterLoginSceneV2() => HandOut(gameCenterLoginScene);
    public IORNLoginScene GetGooglePGSLoginSceneV2() => HandOut(googlePGSLoginScene);

    /// <summary>The former caller's wish isn't the next one's.</summary>
    private static IORNLoginScene HandOut(IORNLoginScene scene)
    {
        scene.SetOnThirdTokenRetrieved(null);
        return scene;
    }
}

/// <inheritdoc/>
public class ORNBindScenesImpl : ORNBindScenes
{
    private readonly ORNThirdPartyAccountBindingScene thirdPartyAccountBindingScene = new();
    private readonly ORNAccountBindingScene ornPassportBindingScene = new();
    private readonly ORNAppleBindingScene appleBindingScene = new();
    private readonly ORNGameCenterBindingScene gameCenterBindingScene = new();
    private readonly ORNGooglePGSBindingScene googlePGSBindingScene = new();

    public IORNBindingScene GetThirdPartyAccountBindingSceneV2(ORNThirdAccountProfileDelegate? profile)
    {
        thirdPartyAccountBindingScene.thirdAuthDelegate = profile;
        return thirdPartyAccountBindingScene;
    }

    public IORNBindingScene GetORNAccountBindingSceneV2() => ornPassportBindingScene;
    public IORNBindingScene GetAppleBindingSceneV2() => appleBindingScene;
    public IORNBindingScene GetGameCenterBindingSceneV2() => gameCenterBindingScene;
    public IORNBindingScene GetGooglePGSBindingSceneV2() => googlePGSBindingScene;
}
