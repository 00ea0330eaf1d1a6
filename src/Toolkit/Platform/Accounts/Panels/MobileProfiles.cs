using System;
using Brimhold.Sdk.Account;
using Plateform;

namespace Script.Game.Helpers;

/// <summary>Signs the player in with the client of another platform.</summary>
internal abstract class MobileProfile(Action<ThirdPlatformAccountProfileHelper, ORNThirdAccountProfileResultDelegate> signIn) : ORNThirdAccountProfileDelegate
{
    public void Get(ORNThirdAccountProfileResultDelegate? resultDelegate) =>
        signIn(new ThirdPlatformAccountProfileHelper(), (result, profile) => resultDelegate?.Invoke(result, profile));
}

internal sealed class GoogleProfileMobile() : MobileProfile(static (helper, answer) => helper.GetGooglePlayProfile(answer));

internal sealed class FacebookProfileMobile() : MobileProfile(static (helper, answer) => helper.GetFacebookProfile(answer));

internal sealed class HuaweiProfileMobile() : MobileProfile(static (helper, answer) => helper.GetHuaweiProfile(answer));

internal sealed class VKProfileMobile() : MobileProfile(static (helper, answer) => helper.GetVKProfile(answer));
