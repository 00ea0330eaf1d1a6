using System;
using System.Collections.Generic;
using System.Threading.Tasks;

namespace Quillon;

public enum ORNADVendorType
{
    Facebook = 0,
    Firebase = 1,
    AppsFlyer = 2,
    AWS = 3,
}

/// <summary>A service that learns where players come from and what they do.</summary>
public interface ORNADVendor
{
    void Initialize(string gameId, bool fullyInitialize);

    /// <summary>What the player has allowed and refused, by the law of his region.</summary>
    void SetUserConsent(string? userRegion, List<ORNADVendorType> agree, List<ORNADVendorType> disagree);

    /// <param name="customParams">The next vendor gets the same object.</param>
    void SendEvent(string name, Dictionary<string, object?> customParams);
    void UnInitialize();
    void SetIsDebug(bool debug);
}

/// <summary>The publisher's own service.</summary>
public interface ORNADVendorForAWS : ORNADVendor;

/// <summary>A vendor that has a name of its own for this installation.</summary>
public interface IOptionInfoTask
{
    /// <param name="continuation">Gets the finished look-up, whose text may be empty.</param>
    void GetFirebaseAnalyticsInstanceId(Action<Task<string>>? continuation);
}

public class ORNPlayer(string userId)
{
    public string userId = userId, charId = "";

    public string GetUserId() => userId;
    public string GetCharId() => charId;
}

/// <summary>The events that vendors know by name. All others are the game's own.</summary>
public static class EventNames
{
    public const string SignUp = "SIGN_UP", AppLaunch = "APP_LAUNCH", Day2Retention = "DAY2_RETENTION", PlatformVersionAbove = "PLATFORM_VERSION_AND_ABOVE";

    private static readonly HashSet<string> known =
    [
        SignUp, AppLaunch, Day2Retention, PlatformVersionAbove,
        "Market_Research_Sign_Up", "Game_Start", "Story", "Story_Skip", "Tutorial", "Tutorial_Skip", "Battle_Start", "Battle_Win", "Battle_Lose",
        "Battle_Exit", "PVP_Start", "PVP_Win", "PVP_Lose", "PVP_Exit",
        "orn_tutorial_begin", "orn_tutorial_complete", "orn_join_group", "orn_spend_virtual_currency", "orn_earn_virtual_currency", "orn_level_up",
        "orn_unlock_achievement", "orn_purchase", "orn_complete_registration", "orn_ad_click", "orn_ad_impression",
    ];

    public static bool IsCustomEvent(string name) => !known.Contains(name);
}
