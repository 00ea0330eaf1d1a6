using Brimhold.Engine;
using Brimhold.Sdk.Account;
using ORN.Core.Components.Session;
using SdkLog = ORN.Foundation.Log.UniformLogger;

namespace Plateform;

/// <summary>Signs the player in on another platform and tells the account panels who he is there. Each request gets one answer.</summary>
[HiddenFromScripts]
public class ThirdPlatformAccountProfileHelper
{
    private const string TAG = "ThirdPlatformAccountProfileHelper";

    public void GetHuaweiProfile(ORNThirdAccountProfileResultDelegate thirdAccountProfileResultDelegate)
    {
        SdkLog.Debug(TAG, "GetHuaweiProfile");
        GetHuaweiProfileForReal(thirdAccountProfileResultDelegate);
    }

    public void GetHuaweiProfileForReal(ORNThirdAccountProfileResultDelegate thirdAccountProfileResultDelegate)
    {
        SdkLog.Debug(TAG, "GetHuaweiProfileForReal");
        HuaweiUtil.Login((openId, accessToken, displayName, _, _, _, playerId, unionId) =>
        {
            SdkLog.Debug(TAG, "HuaweiUtils login success");
            var profile = new ORNHuaweiAuthenticationProfile
            {
                PlayerId = playerId,
                DisplayName = displayName,
                AccessToken = accessToken,
                OpenId = openId,
                UnionId = unionId,
            };
            profile.SetPlatform(ORNLoginType.Huawei);
            thirdAccountProfileResultDelegate(ResultOf(accessToken), profile);
        }, isCancel =>
        {
            SdkLog.Debug(TAG, $"HuaweiUtils login failed, isCancel {isCancel}");
            thirdAccountProfileResultDelegate(isCancel ? ORNThirdPartyAccountProfileResult.Canceled : ORNThirdPartyAccountProfileResult.Error, null);
        });
    }

    public void GetFacebookProfile(ORNThirdAccountProfileResultDelegate thirdAccountProfileResultDelegate) =>
        GetFacebookProfileForReal(thirdAccountProfileResultDelegate);

    public void GetFacebookProfileForReal(ORNThirdAccountProfileResultDelegate thirdAccountProfileResultDelegate) => FacebookUtil.Login((result, token, idToken) =>
    {
        ORNFacebookAccountAuthorizationProfileV2? profile = null;
        if (result == ORNThirdPartyAccountProfileResult.Success && token.Length > 0)
        {
            profile = new ORNFacebookAccountAuthorizationProfileV2();
            profile.SetToken(token);
            profile.SetIDToken(idToken);
        }
        thirdAccountProfileResultDelegate(result, profile);
    });

    public void GetGameCenterProfile(ORNThirdAccountProfileResultDelegate thirdAccountProfileResultDelegate) =>
        GetGameCenterProfileReal(thirdAccountProfileResultDelegate);

    public void GetGameCenterProfileReal(ORNThirdAccountProfileResultDelegate thirdAccountProfileResultDelegate) => GameCenterUtil.Login(
        token => thirdAccountProfileResultDelegate(ResultOf(token), InstanceGameCenterAccountAuthenticationProfile(token)),
        code => thirdAccountProfileResultDelegate(
            code == GameCenterUtil.GC_ERROR_CANCELLED ? ORNThirdPartyAccountProfileResult.Canceled : ORNThirdPartyAccountProfileResult.Error, null));

    public void GetGooglePlayProfile(ORNThirdAccountProfileResultDelegate thirdAccountProfileResultDelegate) =>
        GetGooglePlayProfileReal(thirdAccountProfileResultDelegate);

    public void GetGooglePlayProfileReal(ORNThirdAccountProfileResultDelegate thirdAccountProfileResultDelegate)
    {
        SdkLog.Debug(TAG, "GetGooglePlayProfileReal");
        ORNGoogleLoginUtils.ShareInstance().FetchGooglePlayToken((activityResultCode, token) =>
        {
            ORNLog.Debug($"{activityResultCode}");
            var result = activityResultCode == 0 ? ORNThirdPartyAccountProfileResult.Canceled : ResultOf(token);
            thirdAccountProfileResultDelegate(result, InstanceGoogleAccountAuthenticationProfile(token));
        });
    }

    /// <summary>The game has no client of this platform.</summary>
    public void GetVKProfile(ORNThirdAccountProfileResultDelegate thirdAccountProfileResultDelegate) => GetVKProfileReal(thirdAccountProfileResultDelegate);

    /// <inheritdoc cref="GetVKProfile"/>
    public void GetVKProfileReal(ORNThirdAccountProfileResultDelegate thirdAccountProfileResultDelegate) =>
        thirdAccountProfileResultDelegate(ORNThirdPartyAccountProfileResult.Error, null);

    // For development: test accounts of the publisher take the place of real ones.

    public void GetFacebookProfileForVirtual(ORNThirdAccountProfileResultDelegate thirdAccountProfileResultDelegate)
    {
        SdkLog.Debug(TAG, "Click Facebook(Virtual) bind");
        PickVirtualAccount(ORNLoginType.Facebook, token => thirdAccountProfileResultDelegate(ResultOf(token), InstanceThirdPartyAuthorizationProfile(token)));
    }

    public void GetGameCenterProfileVirtual(ORNThirdAccountProfileResultDelegate thirdAccountProfileResultDelegate) => PickVirtualAccount(
        ORNLoginType.GameCenter, token => thirdAccountProfileResultDelegate(ResultOf(token), InstanceGameCenterAccountAuthenticationProfile(token)));

    public void GetGooglePlayProfileVirtual(ORNThirdAccountProfileResultDelegate thirdAccountProfileResultDelegate) => PickVirtualAccount(
        ORNLoginType.GooglePlus, token => thirdAccountProfileResultDelegate(ResultOf(token), InstanceGoogleAccountAuthenticationProfile(token)));

    /// <inheritdoc cref="GetVKProfile"/>
    public void GetVKProfileVirtual(ORNThirdAccountProfileResultDelegate thirdAccountProfileResultDelegate)
    {
        SdkLog.Debug(TAG, "GetVKProfileVirtual not impl");
        thirdAccountProfileResultDelegate(ORNThirdPartyAccountProfileResult.Error, null);
    }

    public ORNThirdPartyAuthorizationProfile InstanceThirdPartyAuthorizationProfile(string? token) =>
        Fill(new ORNThirdPartyAuthorizationProfile(), ORNLoginType.Facebook, token);

    public ORNGameCenterAccountAuthenticationProfile InstanceGameCenterAccountAuthenticationProfile(string? token) =>
        Fill(new ORNGameCenterAccountAuthenticationProfile(), ORNLoginType.GameCenter, token);

    public ORNGoogleAccountAuthenticationProfile InstanceGoogleAccountAuthenticationProfile(string? token) =>
        Fill(new ORNGoogleAccountAuthenticationProfile(), ORNLoginType.GooglePlus, token);

    public ORNThirdPartyAuthorizationProfile InstanceVKAccountAuthenticationProfile(string? token) =>
        Fill(new ORNVKAccountAuthenticationProfileV2(), ORNLoginType.VK, token);

    private static T Fill<T>(T profile, ORNLoginType platform, string? token) where T : ORNThirdPartyAuthorizationProfile
    {
        profile.SetPlatform(platform);
        profile.SetToken(token);
        return profile;
    }

    private static ORNThirdPartyAccountProfileResult ResultOf(string? token) =>
        string.IsNullOrEmpty(token) ? ORNThirdPartyAccountProfileResult.Error : ORNThirdPartyAccountProfileResult.Success;

    private static void PickVirtualAccount(ORNLoginType platform, System.Action<string?> picked) =>
        KungfuInstance.Get().GetPreparedModuleMocker().GetVirtualPlatformAccountShower().GetVirtualPlatformToken(platform.Name, (_, token) => picked(token));
}
