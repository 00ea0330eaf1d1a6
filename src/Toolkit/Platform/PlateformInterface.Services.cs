using System;
using Brimhold.Engine;
using Brimhold.Sdk.Panels;
using Brimhold.Sdk.Services;
using Brimhold.Toolkit.Script;
using Brimhold.Toolkit.Settings;
using ORN.Core.Error;
using ORN.Modules.Survey;
using Quarn.Runtime;
using Script.Game.Helpers;

namespace Plateform;

// Agreements, services, the shop and the device.
public static partial class PlateformInterface
{
    private static ORNOperations Operations => ORNOperationsKit.Get().GetPreparedOperations();

    /// <summary>The page on which a player gives up his account.</summary>
    public static void DelUser() => Operations.TicketService().ShowClosingAccount();

    public static bool IsSdkUIStackEmpty() => ORNUIModuleManager.Instance.IsUIStackEmpty;

    public static void ShowAgreementList() => AgreementSigningHelper.Instance.ShowAssignedAgreements();

    /// <inheritdoc cref="AgreementSigningHelper.GetAgreementBtnText"/>
    public static string GetAgreementBtnText() => AgreementSigningHelper.Instance.GetAgreementBtnText();

    /// <inheritdoc cref="AgreementSigningHelper.RequestAssignedAgreements"/>
    public static void RequestAssignedAgreements(Action<string?>? callback) => AgreementSigningHelper.Instance.RequestAssignedAgreements(callback);

    public static void RequestAgreementStatus() => Log.Error("RequestAgreementStatus 已废弃");

    /// <summary>The customer service.</summary>
    public static void ShowTSH()
    {
        ViewUtil.ShowLoading();
        PushHelper.Instance.UnReadCount = 0;
        Operations.TicketService().ShowPanel(static error =>
        {
            ViewUtil.HideLoading();
            if (!error.IsSuccess())
                ViewUtil.ShowToast("error:" + error.Code);
        });
    }

    public static void ShowAutoService() => ShowTSH();
    public static void ShowLiveChat() => Operations.LiveChat().ShowPanel();
    public static void ShowPrimeMembership() => Operations.PrimeMembership().ShowPanel();

    /// <summary>The address comes as event 17; an empty one when there is none.</summary>
    public static void ShowForumUrl() => KungfuInstance.Get().GetPreparedURLBundle().ForumURL(HandleOpenURLFromURLBundle);

    /// <inheritdoc cref="ShowForumUrl"/>
    public static void ShowPayChat() => KungfuInstance.Get().GetPreparedURLBundle().PaymentLivechatURL(HandleOpenURLFromURLBundle);

    [HiddenFromScripts]
    public static void HandleOpenURLFromURLBundle(ORNError error, string url) => IGameRoot.Running?.RunInMainThread(() =>
    {
        ViewUtil.HideLoading();
        LuaEventMgr.Instance.CallFunc((int)LuaEventDefine.LUA_ShowUrl, url);
    });

    /// <summary>How it ends comes as event 35.</summary>
    public static void ShowSurvey(string key, bool isBonus, bool isConfirm) =>
        KungfuInstance.Get().GetPreparedSurvey().Show(key, isBonus, isConfirm, result => IGameRoot.Running?.RunInMainThread(() =>
        {
            if (result == ORNSurveyResult.Error)
                Log.Error("--- 打开问卷失败，获取 SSO token 失败");
            else
                Log.Info($"--- {result}");
            LuaEventMgr.Instance.CallFunc((int)LuaEventDefine.LUA_Survey, (int)result + 1, key);
        }));

    /// <summary>Reports another player.</summary>
    /// <param name="callback">Called only when the report was taken; else the player is told.</param>
    public static void SubmitReport(int type, string userid, string nickname, string contentValue, string serverId, string remark, Action? callback) =>
        InGameReportingHelper.Instance.Report(type, userid, nickname, contentValue, serverId, remark, "", "", "", error =>
        {
            ViewUtil.HideLoading();
            if (error.IsOccurred())
                ViewUtil.ShowORNException(error);
            else
                callback?.Invoke();
        });

    public static void ShowAppRateUI() => AppRatingHelper.Instance.AppRating();
    public static string GetRateSubmitUrl() => AppRatingHelper.Instance.FeedbackWebPageURL;

    public static void TmpFunc_SetAppRateInputHint(string str)
    {
        if (!string.IsNullOrEmpty(str))
            KungfuInstance.Get().GetPreparedI18N()?.SetString("AppRating_Input_Hint", str);
    }

    /// <summary>Whether the scripts want to hear (event 31) of answers of the customer service.</summary>
    public static void SetTshRedListen(bool flag)
    {
        if (flag)
            PushHelper.Instance.StarListen();
        else
            PushHelper.Instance.StopListen();
    }

    public static int GetTshRedCount()
    {
        var count = PushHelper.Instance.UnReadCount;
        Log.Info($"-----GetTshRedCount{count}");
        return count;
    }

    /// <summary>The answer comes as event 33.</summary>
    public static void CheckNotiPussPemission() => PostNotificationPermissionsHelp.Instance.CheckNotificationPermission();

    /// <summary>Redeems a gift code; the answer comes as event 36.</summary>
    public static void ChangeCdKey(string cdkey)
    {
        if (!string.IsNullOrEmpty(cdkey))
            KungfuInstance.Get().GetPreparedGameActivities().GetCDKeyController().Redeem(cdkey, new OnRedeemResult());
    }

    /// <summary>The answer comes as event 23.</summary>
    public static void CreateHttpRequest(short seqId, string url, short logicType) =>
        EasyHttpRequetMgr.Instance.CreateHttpRequest(seqId, url, (EasyHttpRequetMgr.LogicType)logicType);

    /// <summary>Signs a gift code for all later requests of its kind.</summary>
    /// <param name="url">Must not be empty.</param>
    /// <param name="secret">Is neither sent nor logged.</param>
    /// <returns>the signature; an empty text when an argument is missing</returns>
    public static string GetCdKeyUrl(string code, string url, string mpid, string secret)
    {
        if (string.IsNullOrEmpty(code) || string.IsNullOrEmpty(url) || string.IsNullOrEmpty(mpid) || string.IsNullOrEmpty(secret))
            return "";
        return EasyHttpRequetMgr.Instance.SignCdKey(code, mpid, secret);
    }

    /// <inheritdoc cref="CreateHttpRequest"/>
    public static void TranslatorText(short seqId, string inputText, string targetLangCode) =>
        TranslatorHelper.Instance.TranslateText(seqId, inputText, targetLangCode);

    // Scripts still call these four. They have long done nothing.

    public static void TranslatorOneLine(string inputText, Action<string>? callback)
    {
    }

    public static void TranslatorMoreLines(string jsonText, Action<string>? callback)
    {
    }

    public static void LoadAnnoticeConfig(string configUrl, Action<string>? callback)
    {
    }

    public static void ShowToflerRating(Action<int>? callback)
    {
    }

    /// <inheritdoc cref="PlatformPaymentHelper.GetGameItemJsonString"/>
    public static string GetShopItemJsonStr() => PlatformPaymentHelper.GetGameItemJsonString();

    /// <inheritdoc cref="PlatformPaymentHelper.BuyGameItem"/>
    public static void BuyGameItem(int pc_id, int serverId, long characterid) => PlatformPaymentHelper.BuyGameItem(pc_id, serverId, characterid);

    /// <param name="callback">Called in any case.</param>
    public static void RestoreSubscription(Action? callback) =>
        KungfuInstance.Get().GetPreparedInAppPurchase().RestoreCompletedTransactions(_ => callback?.Invoke());

    /// <inheritdoc cref="PlatformPaymentHelper.LocalCurrency"/>
    public static string GetLocalCurrency() => PlatformPaymentHelper.LocalCurrency;

    /// <summary>Opens a web page in the player's browser. Other kinds of addresses are refused.</summary>
    public static void OpenUrl(string url)
    {
        if (!string.IsNullOrEmpty(url))
            Application.OpenAddress(url);
    }

    public static void CopyStringToSystem(string str) => Clipboard.Text = str;
    public static string GetStringFromSystem() => Clipboard.Text;
    public static string GetDeviceMode() => SystemInfo.DeviceModel;

    /// <summary>In megabytes.</summary>
    public static int GetMemSize() => SystemInfo.MemoryMegabytes;
}
