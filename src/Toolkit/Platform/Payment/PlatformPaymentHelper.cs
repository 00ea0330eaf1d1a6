using System;
using System.Globalization;
using Brimhold.Engine;
using Brimhold.Sdk.Native;
using Brimhold.Sdk.Payment;
using Brimhold.Toolkit.Script;
using ORN.Base.Foundation.UI.Framework;
using ORN.Framework;
using ORN.Framework.Delegate;
using Plateform;
using Quarn.Runtime;

namespace Script.Game.Helpers;

/// <summary>Messages of the shop, by the numbers under which the scripts know their texts.</summary>
public enum LanguageCode
{
    Purchase_1 = 1,
    Purchase_2,
    Purchase_3,
    Purchase_4,
    Purchase_5,
    Purchase_6,
    Purchase_7,
    Purchase_8,
    Purchase_9,
    Purchase_10,
    Purchase_11,
    Purchase_12,
    Purchase_22,
    Purchase_23,
    Purchase_24,
    Purchase_25,
    Common_155 = 71,
}

/// <summary>Lets the scripts sell what the SDK's shop has: they read the items as one text and begin purchases; how these end, the game hears.</summary>
public static partial class PlatformPaymentHelper
{
    private const int BoughtOnce = 1, Subscription = 2;

    /// <summary>On which purchases count while a client is being reviewed.</summary>
    public static int CheckServerIdForPay = 99999;

    /// <summary>Whether the shop has started; else <see cref="ErrorCode"/> says why not.</summary>
    public static bool IsInitSucc;
    public static string? ErrorCode;

    private static ORNInAppPurchase? sPayment;
    private static OnPaymentListener? sOnPaymentListener;

    static PlatformPaymentHelper() => GameSession.Ended += static () =>
    {
        (sPayment, sOnPaymentListener, IsInitSucc, ErrorCode) = (null, null, false, null);
        sGameItemsUpdateListener = null;
    };

    /// <summary>Starts the shop. Purchases that were left over may be told before it has started.</summary>
    [HiddenFromScripts]
    public static void InitPayment(ORNOnPreparedCallback onPrepared, OnPaymentListener? onPaymentListener)
    {
        sOnPaymentListener = onPaymentListener;
        SampleStoreSheet.Language = static () => PanelTexts.Language;
        var listener = new OnCompletePaymentListener();
        var kungfu = KungfuInstance.Get();
        kungfu.PrepareInAppPurchase(listener, error =>
        {
            sPayment = kungfu.GetPreparedInAppPurchase(); // also after a failure: the store may start later
            sPayment.SetPreferStandardPriceWhenFailover(true);
            sPayment.SetGameSupportMultipleRoles(false);
            onPrepared(error);
        }, null);
        kungfu.GetPreparedInAppPurchase().SetSubscriptionListener(listener);
    }

    [HiddenFromScripts]
    public static void SetOnPaymentListener(OnPaymentListener? listener) => sOnPaymentListener = listener;

    [HiddenFromScripts]
    public static void SetPurchaseDialog(ORNMockPurchaseDialog? purchaseDialog) => sPayment?.SetPurchaseDialog(purchaseDialog);

    /// <returns>0 for none</returns>
    public static int GetPurchaseLimit() => sPayment?.GetPurchaseLimit() ?? 0;

    /// <summary>Begins a purchase, or tells the player why not.</summary>
    /// <param name="serverId">Not used: the scripts are asked where the player is.</param>
    /// <param name="targetCharid">Who gets the item; 0 for the player himself.</param>
    public static void BuyGameItem(int pc_id, int serverId, long targetCharid)
    {
        if (GetGameItem(pc_id) is not { } item)
        {
            ShowPurshceErrorMsg(LanguageCode.Purchase_2, "");
            return;
        }
        if (!GameUserInfoHelper.ShareInstance().TryCheckVaild())
        {
            ShowPurshceErrorMsg(LanguageCode.Common_155, "155");
            return;
        }
        Log.Info(item.title);
        switch (GetPurchaseLimit())
        {
            case 0:
                if (!CheckPaymentOfGameItemAvailable(item, targetCharid))
                    ShowPurshceErrorMsg(LanguageCode.Purchase_1, ErrorCode);
                break;
            case 1:
                ShowPurshceErrorMsg(LanguageCode.Purchase_3, "");
                break;
            case 2:
                ShowPurshceErrorMsg(LanguageCode.Purchase_4, "");
                break;
            case 3:
                ShowPurshceErrorMsg(LanguageCode.Purchase_5, "");
                break;
            case 4:
                ShowPurshceErrorMsg(LanguageCode.Purchase_6, "");
                break;
            case var unknown:
                ViewUtil.ShowToast($"Purshce errorcode:{unknown}");
                Log.Info($"未知限制:{unknown}");
                break;
        }
    }

    /// <summary>Begins a purchase.</summary>
    /// <returns>false while there is no shop; all else that keeps it from beginning is only logged</returns>
    [HiddenFromScripts]
    public static bool CheckPaymentOfGameItemAvailable(ORNGameItem item, long characterid)
    {
        if (sPayment is not { } payment || !payment.IsAvailable())
            return false;
        if (item.type is not (BoughtOnce or Subscription))
        {
            Log.Error($"出现不支持的商品类型:{item.type}");
            return true;
        }
        ViewUtil.ShowLoading();
        if (GetPaymentPayload(characterid) is not { } payload)
        {
            ViewUtil.HideLoading();
            Log.Error("获取角色ID/ServerId失败,中止购买");
            return true;
        }
        if (item.type == BoughtOnce)
            payment.Pay(item, null, payload);
        else
            payment.SubscribeTo(item, null, payload);
        return true;
    }

    /// <summary>To whom and on which server the goods go. The scripts are asked each time.</summary>
    /// <returns>null while the player has no character</returns>
    [HiddenFromScripts]
    public static ORNPaymentPayload? GetPaymentPayload(long targetUserId)
    {
        var user = GameUserInfoHelper.ShareInstance();
        var serverId = user.Serverid;
        if (TivGameProperty.Instance.appConfigInfo?.IsOpenCheckServer() == true)
            serverId = CheckServerIdForPay;
        var character = user.GameCharacter.GetCharId();
        if (character == GameUserInfoHelper.DefaultCharId)
            return null;
        var payload = new ORNPaymentPayload(character, serverId);
        if (targetUserId > 0)
            payload.SetValue("targetUserId", targetUserId.ToString(CultureInfo.InvariantCulture));
        return payload;
    }

    /// <summary>The scripts' text in the player's language; empty without one.</summary>
    public static string GetPurshceMsg(LanguageCode type) =>
        LuaEventMgr.Instance.InvokeFunc((int)LuaEventDefine.LUA_GetTivPurchseMessage, (int)type) is [var text, ..]
            ? Convert.ToString(text, CultureInfo.InvariantCulture) ?? ""
            : "";

    public static void ShowPurshceErrorMsg(LanguageCode type, string? errorCode)
    {
        Log.Info($"-----ORN ShowPurshceErrorMsg:{type}");
        var text = GetPurshceMsg(type);
        if (text.Length == 0)
            Log.Info($"-----ORN ShowPurshceErrorMsg: Purshce Tip Lose --{type}");
        if (text + errorCode is { Length: > 0 } message)
            ViewUtil.ShowToast(message);
    }

    /// <summary>Offers an ordinary purchase to a player who can't subscribe.</summary>
    [HiddenFromScripts]
    public static void OnSubInsteadAction(ORNGameItem? item)
    {
        Log.Info($"OnSubInsteadAction, item is null : {item == null}");
        if (item == null)
            return;
        var question = new ORNSimpleErrorDialogProvider
        {
            Message = $"当前账号无法订阅，请购买等价类商品。\n商品 ID:{item.ID}\n {item.GetPricing().GetPriceTag()?.GetText()}",
            LeftButtonLabel = "取消",
            RightButtonLabel = "购买",
            IsRightStressed = true,
        };
        question.SetButtonAction(null, () => CheckPaymentOfGameItemAvailable(item, 0));
        ORNErrorDialogUtils.SharedInstance().ShowErrorDialog(question);
    }
}
