/*
 * Passes the SDK's events to FirebaseClient.Client and guards them by two separate states.
 * isAvailable comes from the check that Initialize starts, and PrepareSending reports it;
 * consentEnable follows the player's answer and decides whether the analytics id is given out. The
 * constructor sets up the names, and events with a translation leave through Send, which keeps the
 * types of values, while unknown ones go out as texts. QuillonSDK.Initialize asks for no full
 * initialization, so consent is then left to SetUserConsent.
 */
using System;
using System.Collections.Generic;
using System.Linq;
using System.Threading.Tasks;
using Brimhold.Engine;
using Plateform;

namespace Quillon;

/// <summary>Firebase counts nearly everything, once its client runs. In Europe it waits for the player's consent.</summary>
[HiddenFromScripts]
public sealed class ORNADVendorFirebase : TranslatingVendor, IOptionInfoTask
{
    /// <summary>
    /// Each is both the name of an event and, with an underscore after it, the beginning of its
    /// parameters' names.
    /// </summary>
    private const string Earned = "orn_earn_virtual_currency", Spent = "orn_spend_virtual_currency";

    /// <summary>
    /// Volatile because the client may report its state on another thread than the one that sends
    /// events.
    /// </summary>
    private volatile bool isAvailable;
    private bool consentEnable;

    public ORNADVendorFirebase() : base("ADVendorFirebase", "Firebase-Vendor-Impl",
        "orn_purchase", "orn_complete_registration", "orn_ad_click", "orn_ad_impression", "Market_Research_Sign_Up", "ORN_AD_PRICE")
    {
        // A new dictionary with the method alone, so the ids of player and character that SendOwn
        // adds don't go out. The indexer throws if the method is missing; SendGeneralEvents puts
        // it in.
        Track(EventNames.SignUp, parameters => Send(EventNames.SignUp, new() { ["method"] = parameters["method"] }));
        Track(EventNames.AppLaunch, _ => Send(EventNames.AppLaunch, []));
        Track(EventNames.PlatformVersionAbove, _ => Send(QuillonSDK.RequireVersionEventName ?? EventNames.PlatformVersionAbove, []));
        Track(EventNames.Day2Retention, _ => Send(EventNames.Day2Retention, []));
        Track("orn_level_up", "level_up", new() { ["orn_level_up_character"] = "character", ["orn_level_up_level"] = "level" });
        Track("orn_tutorial_begin", "tutorial_begin", new() { ["userid"] = null });
        Track("orn_tutorial_complete", "tutorial_complete", new()
        {
            ["orn_tutorial_complete_content"] = null,
            ["orn_tutorial_complete_success"] = null,
            ["orn_tutorial_complete_content_id"] = null,
            ["orn_tutorial_complete_user_id"] = null,
            ["userid"] = null,
        });
        Track("orn_join_group", "join_group", new() { ["orn_join_group_group_id"] = "group_id", ["userid"] = null });
        Track("orn_unlock_achievement", "unlock_achievement", new() { ["orn_unlock_achievement_achievement_id"] = "achievement_id" });
        TrackMoney(Earned, "earn_virtual_currency", new()
        {
            [Earned + "_currencyname"] = "virtual_currency_name",
            [Earned + "_value"] = "value",
        });
        TrackMoney(Spent, "spend_virtual_currency", new()
        {
            [Spent + "_content"] = "virtual_currency_name",
            [Spent + "_item_name"] = "item_name",
            [Spent + "_value"] = "value",
            [Spent + "_content_id"] = null,
            [Spent + "_content_type"] = null,
        });
    }

    public override ORNADVendorType VendorType() => ORNADVendorType.Firebase;

    public override void Initialize(string gameId, bool fullyInitialize)
    {
        Log(fullyInitialize ? "FullyInitialize" : "PartInitialize");
        // The callback may run before this method returns, as with the client's own
        // implementation, or later on another thread. Until then isAvailable is false.
        FirebaseClient.Client.CheckAndFixDependencies(state =>
        {
            isAvailable = state == FirebaseClient.Available;
            // Only ever set to true here: a failed check leaves the shared flag as it was.
            if (isAvailable)
                PlateformInterface.isFirebaseInit = true;
            Log(isAvailable ? $"resolve all Firebase dependencies: {state}" : $"Could not resolve all Firebase dependencies: {state}");
            FirebaseClient.Client.SetAnalyticsCollectionEnabled(true);
            if (fullyInitialize)
                EnableConsent();
        });
    }

    public override void SetUserConsent(string? userRegion, List<ORNADVendorType> agree, List<ORNADVendorType> disagree)
    {
        Log(Describe(userRegion, agree, disagree));
        // Outside Europe consent is granted whatever the lists say. In Europe a service named in
        // neither list changes nothing, and one named in both ends up denied, because the refusal
        // is handled second.
        if (!IsEurope(userRegion) || agree.Contains(ORNADVendorType.Firebase))
            EnableConsent();
        if (IsEurope(userRegion) && disagree.Contains(ORNADVendorType.Firebase))
            DisableConsent();
    }

    public void EnableConsent() => SetConsent(true);

    public void DisableConsent() => SetConsent(false);

    /// <summary>
    /// The task is already completed and the continuation runs within this call. Without consent
    /// the client isn't asked and the id is empty, so SendLaunchEvent leaves it out. A null
    /// continuation does nothing.
    /// </summary>
    public void GetFirebaseAnalyticsInstanceId(Action<Task<string>>? continuation) =>
        continuation?.Invoke(Task.FromResult(consentEnable ? FirebaseClient.Client.GetAnalyticsInstanceId() : ""));

    private protected override bool PrepareSending()
    {
        if (!isAvailable)
            Log("请检测手机上的谷歌服务是否正常。|| ");
        return isAvailable;
    }

    /// <summary>
    /// The parameters go out as a sequence and not as a dictionary, because Typed may give several
    /// of them the same empty name. A level of 12 as a long keeps its name and value; as an int it
    /// would lose both.
    /// </summary>
    private protected override void Send(string name, Dictionary<string, object?> parameters) =>
        FirebaseClient.Client.LogEvent(name, parameters.Select(parameter => Typed(parameter.Key, parameter.Value)));

    private protected override void SendUnknown(string name, Dictionary<string, object?> parameters) => FirebaseClient.Client.LogEvent(name, ToTexts(parameters));

    /// <summary>The service knows three kinds of values. Of any other it gets a parameter without name and value.</summary>
    private static KeyValuePair<string, object?> Typed(string name, object? value) => value is long or double or string ? new(name, value) : new("", "");

    /// <summary>The vendors after this one get the currency, too.</summary>
    private void TrackMoney(string name, string serviceName, Dictionary<string, string?> names) => Track(name, parameters =>
    {
        // The indexer replaces a currency that is already there, where Add would throw.
        parameters["currency"] = "USD";
        Send(serviceName, Translate(parameters, names));
    });

    private void SetConsent(bool isGranted)
    {
        // The client comes first: if it throws, consentEnable keeps its former value.
        FirebaseClient.Client.SetConsent(isGranted);
        consentEnable = isGranted;
    }
}
