using System.Collections.Generic;

namespace Quillon;

/// <summary>What the game uses of AppsFlyer's client.</summary>
internal static class AppsFlyerClient
{
    private const string Service = "AppsFlyer";

    /// <param name="devKey">Never for the log.</param>
    public static void Initialize(string devKey, string appID) => TrackerLog.Write(Service, $"counts for the app {appID}");

    public static void SetIsDebug(bool shouldEnable) => TrackerLog.Write(Service, shouldEnable ? "debugs" : "doesn't debug");

    public static void SetCustomerUserId(string id) => TrackerLog.Write(Service, "the player is " + id);

    /// <summary>Some phones ask the player whether he may be tracked; nothing is sent before his answer.</summary>
    public static void WaitForTrackingAuthorization(int seconds) => TrackerLog.Write(Service, $"waits up to {seconds} s for an answer");

    public static void SetConsentForNonGDPRUser() => TrackerLog.Write(Service, "needs no consent");

    /// <param name="isGranted">For the use of data and for personal advertisements.</param>
    public static void SetConsentForGDPRUser(bool isGranted) => TrackerLog.Write(Service, isGranted ? "consent granted" : "consent denied");

    public static void Start() => TrackerLog.Write(Service, "starts");

    /// <param name="parameters">Texts.</param>
    public static void SendEvent(string name, Dictionary<string, object?> parameters) => TrackerLog.Write(Service, name, parameters);

    /// <param name="token">Never for the log.</param>
    public static void SetUninstallToken(string token) => TrackerLog.Write(Service, $"knows the device by a token of {token.Length} characters");
}
