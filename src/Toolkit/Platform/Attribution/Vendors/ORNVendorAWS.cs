/*
 * Passes the game's events on to the publisher's library, whose entries here only write log lines.
 * The constructor registers the event translations, then creates the vendor, initializes the
 * library and attaches the vendor's handle to it. For each event the base class's SendEvent calls
 * PrepareSending, drops the names given to the base constructor, and runs a registered tracker or
 * SendUnknown. Renamed events pass through Send and meet the unknown ones in QLNSDK_Send_Raw;
 * purchases have an entry of their own.
 */
using System;
using System.Collections.Generic;
using System.Globalization;
using Brimhold.Engine;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Quillon;

/// <summary>Where the publisher's library sends its events. Never for the log.</summary>
public readonly record struct ORNAWSVendorConfiguration(
    string quillonKey, string version, string awsAccessKey, string awsSecretKey, string awsRegion, string awsStreamName);

public readonly record struct ORNAWSVendorMeta(string gameId, string cacheRootPath);

/// <summary>The publisher's own service takes most events as they are. For games that bring the keys of a data stream; this one has none.</summary>
[HiddenFromScripts]
public sealed class ORNVendorAWS : TranslatingVendor, ORNADVendorForAWS
{
    private readonly nint mVendor;

    /// <summary>
    /// The first two texts are the log tag and log name; the others fill the base's set of
    /// discarded names. SendEvent compares them exactly, so orn_level_up is logged as discarded and
    /// goes no further.
    /// </summary>
    public ORNVendorAWS(ORNAWSVendorConfiguration vendorConfiguration, ORNAWSVendorMeta configuration) : base("ORNVendorAWS", "aws-Vendor-Impl",
        "PLATFORM_VERSION_AND_ABOVE", "orn_spend_virtual_currency", "orn_earn_virtual_currency", "orn_level_up", "orn_unlock_achievement",
        "orn_complete_registration", "orn_ad_click", "orn_ad_impression")
    {
        // A tracker of its own, because the library takes a purchase's amount as a number and not
        // inside the JSON.
        Track("orn_purchase", SendPurchase);
        // These three give no parameter names, so Translate keeps them: orn_join_group with
        // group_id 5 goes out as join_group {"group_id":"5"}.
        Track("orn_tutorial_begin", "tutorial_begin");
        Track("orn_tutorial_complete", "tutorial_completion");
        Track("orn_join_group", "join_group");
        mVendor = QLNSDK_API.ORNVendor_Create(vendorConfiguration);
        QLNSDK_API.QLNSDK_Initialize(configuration);
        QLNSDK_API.QLNSDK_AttachVendor(mVendor);
        QLNSDK_API.QLNSDK_SetVersion(QuillonSDK.GetSDKVersion());
        QLNSDK_API.QLNSDK_SetName("quillon-sdk-unity");
    }

    public override ORNADVendorType VendorType() => ORNADVendorType.AWS;
    public override void Initialize(string gameId, bool fullyInitialize) => QLNSDK_API.QLNSDK_Start();
    public override void UnInitialize() => QLNSDK_API.QLNSDK_Uninitiallize();

    /// <summary>Can't be switched off again.</summary>
    public override void SetIsDebug(bool debug)
    {
        if (debug)
            QLNSDK_API.QLNSDK_EnableLog();
    }

    public void SetDomain(string domain) => QLNSDK_API.QLNSDK_SetApiDomain(domain);
    public void SetTimeout(int timeout) => QLNSDK_API.QLNSDK_SetApiTimeout(timeout);
    public void SetClientIP(string clientIP) => QLNSDK_API.QLNSDK_SetClientIP(clientIP);
    public void SetInstallIdentifer(string installId) => QLNSDK_API.QLNSDK_SetInstallIdentifier(installId);
    public void SetChannel(string channel) => QLNSDK_API.QLNSDK_SetChannel(channel);
    public void SetContext(ORNAWSContext context) => QLNSDK_API.ORNVendor_SetContext(mVendor, context.ToString());

    public void SetCacheRootPath(string? path)
    {
        // Null or empty makes no call, so a root set earlier isn't overwritten with nothing.
        if (!string.IsNullOrEmpty(path))
            QLNSDK_API.QLNSDK_SetCacheRoot(path);
    }

    /// <summary>Also for events that aren't sent.</summary>
    private protected override bool PrepareSending()
    {
        // Read anew before each event, so a change of user is told before the next event goes out;
        // a null or empty id makes no call.
        if (QuillonSDK.CurrentUserId is { Length: > 0 } userId)
            QLNSDK_API.ORNVendor_SetUser(mVendor, userId);
        return true;
    }

    /// <summary>
    /// TextOf formats with the invariant culture and turns null into an empty text, so a level of 5
    /// arrives as "5".
    /// </summary>
    private protected override void Send(string name, Dictionary<string, object?> parameters) => SendUnknown(name, ToTexts(parameters));

    /// <summary>
    /// Keeps the types of the values: here a level of 5 stays 5 in the JSON.
    /// </summary>
    private protected override void SendUnknown(string name, Dictionary<string, object?> parameters) =>
        QLNSDK_API.QLNSDK_Send_Raw(name, JsonConvert.SerializeObject(parameters));

    /// <summary>
    /// All three keys must be there: a missing one throws, and SendEvent logs that instead of
    /// sending. A null amount becomes 0, while a null currency or null parameters stay null. The
    /// invariant culture reads the text "4.99" alike in every locale.
    /// </summary>
    private static void SendPurchase(Dictionary<string, object?> parameters) => QLNSDK_API.QLNSDK_SendPurchase(
        Convert.ToSingle(parameters["orn_purchase_amount"], CultureInfo.InvariantCulture),
        parameters["orn_purchase_currency"]?.ToString(),
        parameters["orn_purchase_parameters"] is { } more ? JsonConvert.SerializeObject(more) : null);
}

/// <summary>Who plays, on which device. What is empty is left out.</summary>
[HiddenFromScripts]
public sealed class ORNAWSContext(string? adid, string? userID, string? sessionID, string? uiid, string? udid, string? gameID)
{
    public override string ToString()
    {
        var context = new JObject();
        foreach (var (name, value) in ((string, string?)[])
            [("adid", adid), ("user_id", userID), ("session_id", sessionID), ("uiid", uiid), ("udid", udid), ("game_id", gameID)])
        {
            // An adid of "a" and an empty userID give {"adid":"a"}; with nothing set the result is
            // {}.
            if (!string.IsNullOrEmpty(value))
                context[name] = value;
        }
        return context.ToString(Formatting.None);
    }
}

/// <summary>The entries of the publisher's library, which this machine doesn't have: they write what they are told to the log.</summary>
internal static class QLNSDK_API
{
    private const string Service = "qlnsdk";

    /// <summary>
    /// Takes only the stream name from the configuration, which keeps the keys out of the log. The
    /// 1 is the handle for later calls, whose entries don't look at it.
    /// </summary>
    public static nint ORNVendor_Create(ORNAWSVendorConfiguration configuration)
    {
        TrackerLog.Write(Service, "sends to " + configuration.awsStreamName);
        return 1;
    }

    public static void QLNSDK_Initialize(ORNAWSVendorMeta meta) => TrackerLog.Write(Service, "game " + meta.gameId);
    public static void QLNSDK_AttachVendor(nint vendor) => TrackerLog.Write(Service, "has a vendor");
    public static void QLNSDK_SetVersion(string version) => TrackerLog.Write(Service, "version " + version);
    public static void QLNSDK_SetName(string name) => TrackerLog.Write(Service, "name " + name);
    public static void QLNSDK_Start() => TrackerLog.Write(Service, "starts");
    public static void QLNSDK_Uninitiallize() => TrackerLog.Write(Service, "ends");
    public static void QLNSDK_EnableLog() => TrackerLog.Write(Service, "debugs");
    public static void QLNSDK_SetApiDomain(string domain) => TrackerLog.Write(Service, "domain " + domain);
    public static void QLNSDK_SetApiTimeout(int timeout) => TrackerLog.Write(Service, $"timeout {timeout}");
    public static void QLNSDK_SetClientIP(string ip) => TrackerLog.Write(Service, "address " + ip);
    public static void QLNSDK_SetInstallIdentifier(string id) => TrackerLog.Write(Service, "installation " + id);
    public static void QLNSDK_SetChannel(string channel) => TrackerLog.Write(Service, "channel " + channel);
    public static void QLNSDK_SetCacheRoot(string path) => TrackerLog.Write(Service, "keeps its files in " + path);
    public static void ORNVendor_SetUser(nint vendor, string userId) => TrackerLog.Write(Service, "user " + userId);
    public static void ORNVendor_SetContext(nint vendor, string context) => TrackerLog.Write(Service, "context " + context);
    public static void QLNSDK_Send_Raw(string name, string json) => TrackerLog.Write(Service, $"{name} {json}");

    /// <summary>
    /// TextOf writes the amount with a point in any locale. TrimEnd removes the blanks that a null
    /// currency and json leave: 4.99 alone gives "purchase 4.99".
    /// </summary>
    public static void QLNSDK_SendPurchase(float amount, string? currency, string? json) =>
        TrackerLog.Write(Service, $"purchase {TrackerLog.TextOf(amount)} {currency} {json}".TrimEnd());
}
