/*
 * Translates the SDK's events into Facebook's names and hands them to FacebookEvents.Client. Most
 * translations are tables of names set up in the constructor, while purchases and spending have
 * methods of their own, because their amount goes out as a number apart from the other parameters.
 * Initialize brings up the client and reports the game as open, whatever fullyInitialize says. The
 * client keeps the state IsInitialized, on which SendUnknown depends.
 */
using System;
using System.Collections.Generic;
using System.Globalization;
using Brimhold.Engine;

namespace Quillon;

/// <summary>Facebook counts purchases, levels and how far players come. It asks for no consent.</summary>
[HiddenFromScripts]
public sealed class ORNADVendorFacebook : TranslatingVendor
{
    /// <summary>
    /// Ends with an underscore, so that Spent + "value" is the key that SendSpendVirtualCurrency
    /// fills in.
    /// </summary>
    private const string Spent = "orn_spend_virtual_currency_";

    public ORNADVendorFacebook() : base("ADVendorFacebook", "Facebook-Vendor-Impl",
        "SIGN_UP", "APP_LAUNCH", "PLATFORM_VERSION_AND_ABOVE", "orn_tutorial_begin", "orn_join_group", "orn_earn_virtual_currency",
        "Market_Research_Sign_Up", "Game_Start", "Story", "Story_Skip", "Tutorial", "Tutorial_Skip", "Battle_Start", "Battle_Win", "Battle_Lose",
        "Battle_Exit", "PVP_Start", "PVP_Win", "PVP_Lose", "PVP_Exit", "ORN_AD_PRICE")
    {
        Track("orn_purchase", SendPurchase);
        Track("orn_level_up", "fb_mobile_level_achieved", new() { ["orn_level_up_level"] = "fb_level", ["orn_level_up_character"] = null });
        Track("orn_complete_registration", "fb_mobile_complete_registration", new()
        {
            ["orn_complete_registration_method"] = "fb_registration_method",
            ["userid"] = null,
            ["char_id"] = null,
        });
        Track("orn_tutorial_complete", "fb_mobile_tutorial_completion", new()
        {
            ["orn_tutorial_complete_content"] = "fb_content",
            ["orn_tutorial_complete_content_id"] = "fb_content_id",
            ["orn_tutorial_complete_success"] = "fb_success",
            ["orn_tutorial_complete_user_id"] = null,
        });
        Track("orn_spend_virtual_currency", SendSpending);
        Track("orn_unlock_achievement", "fb_mobile_achievement_unlocked", new() { ["orn_unlock_achievement_achievement_id"] = "fb_description" });
        Track("orn_ad_click", "AdClick", new() { ["orn_ad_click_ad_type"] = "ad_type" });
        Track("orn_ad_impression", "AdImpression", new() { ["orn_ad_impression_ad_type"] = "ad_type" });
    }

    public override ORNADVendorType VendorType() => ORNADVendorType.Facebook;

    public override void Initialize(string gameId, bool fullyInitialize)
    {
        Log("Init");
        // A client that already runs only reports the game as open. Otherwise ActivateApp is
        // handed over as the callback, so it can't come before the client is ready.
        if (FacebookEvents.Client.IsInitialized)
            FacebookEvents.Client.ActivateApp();
        else
            FacebookEvents.Client.Initialize(FacebookEvents.Client.ActivateApp);
    }

    private protected override void Send(string name, Dictionary<string, object?> parameters) => FacebookEvents.Client.LogAppEvent(name, null, parameters);

    private protected override void SendUnknown(string name, Dictionary<string, object?> parameters)
    {
        // An event that comes too early is logged and dropped, not kept for later. The copy is
        // made because SendEvent gives one dictionary to all vendors in turn.
        if (FacebookEvents.Client.IsInitialized)
            Send(name, new(parameters));
        else
            Log($"{name} came before the client was there");
    }

    /// <summary>
    /// A missing amount counts as 0, since Convert turns null into 0; a text that is no number
    /// throws. The invariant culture reads "4.99" alike on phones that write a decimal comma. Inner
    /// parameters of another type become null, which LogPurchase replaces with an empty set.
    /// </summary>
    private void SendPurchase(Dictionary<string, object?> parameters) => FacebookEvents.Client.LogPurchase(
        Convert.ToSingle(parameters.GetValueOrDefault("orn_purchase_amount"), CultureInfo.InvariantCulture),
        TrackerLog.TextOf(parameters.GetValueOrDefault("orn_purchase_currency")),
        parameters.GetValueOrDefault("orn_purchase_parameters") as Dictionary<string, object?>);

    /// <summary>
    /// The value goes out as the number that the service adds up, which is why the table has no
    /// name for it. It comes as a double and becomes a float, exact for whole numbers up to
    /// 16,777,216.
    /// </summary>
    private void SendSpending(Dictionary<string, object?> parameters) => FacebookEvents.Client.LogAppEvent(
        "fb_mobile_spent_credits",
        Convert.ToSingle(parameters.GetValueOrDefault(Spent + "value"), CultureInfo.InvariantCulture),
        Translate(parameters, new()
        {
            [Spent + "content"] = "fb_content",
            [Spent + "content_id"] = "fb_content_id",
            [Spent + "content_type"] = "fb_content_type",
            [Spent + "value"] = null,
            [Spent + "item_name"] = null,
        }));
}

/// <summary>What the vendor uses of Facebook's client.</summary>
internal class FacebookEvents
{
    private const string Service = "Facebook";

    /// <summary>
    /// Looked up anew at each use, so a client put in its place serves the calls that follow.
    /// </summary>
    internal static FacebookEvents Client { get; set; } = new();

    public virtual bool IsInitialized { get; private set; }

    public virtual void Initialize(Action completed)
    {
        // Set before the callback runs, so that whatever the callback sends already finds the
        // client initialized.
        IsInitialized = true;
        completed();
    }

    public void ActivateApp() => TrackerLog.Write(Service, "the game is open");

    /// <param name="valueToSum">What the service adds up over all such events.</param>
    public void LogAppEvent(string name, float? valueToSum, Dictionary<string, object?> parameters) =>
        TrackerLog.Write(Service, valueToSum is { } value ? $"{name} {TrackerLog.TextOf(value)}" : name, parameters);

    public void LogPurchase(float amount, string currency, Dictionary<string, object?>? parameters) =>
        TrackerLog.Write(Service, $"purchase {TrackerLog.TextOf(amount)} {currency}", parameters ?? []);
}
