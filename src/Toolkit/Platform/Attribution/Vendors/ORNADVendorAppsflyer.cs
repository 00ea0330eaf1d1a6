/*
 * Hands the SDK's events and the player's consent to AppsFlyerClient. The constructor sets up
 * under which names events and parameters go out, and Send passes them on as texts. Initialize
 * only prepares the client unless it is told to initialize fully; QuillonSDK.Initialize passes
 * false, so the start is left to SetUserConsent. Both ways of starting tell the client about
 * consent first and then meet in StartOnce, whose static flag is shared by all instances.
 */
using System.Collections.Generic;
using Brimhold.Engine;

namespace Quillon;

/// <summary>AppsFlyer learns which advertisement has brought a player. It starts once it is known what he allows.</summary>
[HiddenFromScripts]
public sealed class ORNADVendorAppsflyer : TranslatingVendor
{
    private const int LongestWait = 120;

    /// <summary>The client starts once, whichever vendor is there by then.</summary>
    private static bool appsflyerEnable;

    private readonly string devKey, appID;

    /// <param name="devKey">The game's key for the service.</param>
    /// <param name="appID">The game's id in the store.</param>
    public ORNADVendorAppsflyer(string devKey, string appID) : base("ADVendorAppsflyer", "Appsflyer-Vendor-Impl",
        "orn_spend_virtual_currency", "orn_earn_virtual_currency", "orn_level_up", "orn_unlock_achievement", "orn_purchase", "orn_ad_click",
        "orn_ad_impression", "Game_Start", "Story", "Story_Skip", "Tutorial", "Tutorial_Skip", "Battle_Start", "Battle_Win", "Battle_Lose",
        "Battle_Exit", "PVP_Start", "PVP_Win", "PVP_Lose", "PVP_Exit")
    {
        (this.devKey, this.appID) = (devKey, appID);
        // The name is looked up at each sending, not here, so ExposeFromAndroidVersion may be
        // called after the vendor is made. Version 10 gives ANDROID_10_AND_ABOVE; before any such
        // call the general name is used.
        Track(EventNames.PlatformVersionAbove, parameters => Send(QuillonSDK.RequireVersionEventName ?? EventNames.PlatformVersionAbove, parameters));
        Track("orn_join_group", "join_group", new() { ["orn_join_group_group_id"] = "group_id" });
        Track("orn_tutorial_begin", "tutorial_begin");
        Track("orn_complete_registration", "af_complete_registration", new() { ["orn_complete_registration_method"] = "af_registration_method" });
        Track("orn_tutorial_complete", "af_tutorial_completion", new()
        {
            ["orn_tutorial_complete_user_id"] = "userid",
            ["orn_tutorial_complete_content_id"] = "af_tutorial_id",
            ["orn_tutorial_complete_content"] = "af_content",
            ["orn_tutorial_complete_success"] = "af_success",
        });
        Track("Market_Research_Sign_Up", "SIGN_UP");
    }

    public override ORNADVendorType VendorType() => ORNADVendorType.AppsFlyer;

    public override void Initialize(string gameId, bool fullyInitialize)
    {
        Log(fullyInitialize ? "Init" : "PartyInitialize");
        AppsFlyerClient.Initialize(devKey, appID);
        // With two dollar signs only doubled braces insert a value, so the single ones stay as
        // JSON: the game id 12 gives {"g_id":"12"}.
        AppsFlyerClient.SetCustomerUserId($$"""{"g_id":"{{gameId}}"}""");
        AppsFlyerClient.WaitForTrackingAuthorization(LongestWait);
        if (fullyInitialize)
            StartSDKWithNonGDPR();
    }

    /// <summary>In Europe the answer about Google's analytics counts here, too, unless the player has refused this service by name.</summary>
    public override void SetUserConsent(string? userRegion, List<ORNADVendorType> agree, List<ORNADVendorType> disagree)
    {
        Log(Describe(userRegion, agree, disagree));
        if (!IsEurope(userRegion))
        {
            StartSDKWithNonGDPR();
            return;
        }
        // Agreement to Firebase together with refusal of AppsFlyer still starts the client, but
        // with consent denied. If neither list names Firebase, nothing is set and nothing starts.
        if (agree.Contains(ORNADVendorType.Firebase))
            StartWithGDPRUseWithConsent(!disagree.Contains(ORNADVendorType.AppsFlyer));
        // Checked last, so the refusal is what the client hears last if Firebase stands in both
        // lists.
        if (disagree.Contains(ORNADVendorType.Firebase))
            StartWithGDPRUseWithConsent(false);
    }

    public override void SetIsDebug(bool debug) => AppsFlyerClient.SetIsDebug(debug);

    public void StartSDKWithNonGDPR()
    {
        AppsFlyerClient.SetConsentForNonGDPRUser();
        StartOnce();
    }

    /// <summary>
    /// The consent is passed on at each call, even when the client already runs; only the start is
    /// skipped then. So a player's later change of mind still reaches the client.
    /// </summary>
    public void StartWithGDPRUseWithConsent(bool consentData)
    {
        AppsFlyerClient.SetConsentForGDPRUser(consentData);
        StartOnce();
    }

    /// <summary>Lets the service find out when the game is removed.</summary>
    /// <param name="customParam">The device's token.</param>
    public void TrackUninstall(string customParam) => AppsFlyerClient.SetUninstallToken(customParam);

    private protected override void Send(string name, Dictionary<string, object?> parameters) => AppsFlyerClient.SendEvent(name, ToTexts(parameters));

    private protected override void SendUnknown(string name, Dictionary<string, object?> parameters) => Send(name, parameters);

    /// <summary>
    /// The flag is set only after Start has returned: if Start throws, the next answer about
    /// consent tries again. Nothing in this class sets it back, so a vendor attached later finds
    /// the client started.
    /// </summary>
    private static void StartOnce()
    {
        if (appsflyerEnable)
            return;
        AppsFlyerClient.Start();
        appsflyerEnable = true;
    }
}
