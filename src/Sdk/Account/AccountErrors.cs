namespace Brimhold.Sdk.Account;

/// <summary>The errors of the account module that the game treats in ways of their own.</summary>
public static class AccountErrors
{
    public const string SessionExpired = "110101", SessionInvalidated = "110102", Banned = "110103";

    /// <summary>Something has failed that shouldn't.</summary>
    public const string Unexpected = "110104";

    public const string BoundToOtherUser = "111411";
}

/// <summary>How a player's way in through another platform ends, as the login scenes tell the panels.</summary>
internal static class SceneErrors
{
    /// <summary>He has turned back: on the game's own page or the publisher's, before anybody was asked whose account it is.</summary>
    public const string ProfileCancelled = "115510", PassportCancelled = "115511";

    /// <summary>He has turned back at Game Center: before that question, while logging in, while binding.</summary>
    public const string GameCenterCheckCancelled = "115512", GameCenterCancelled = "115514", GameCenterBindingCancelled = "115516";

    /// <summary>As <see cref="GameCenterCancelled"/>, by other clients' scenes; none here gives it.</summary>
    public const string GameCenterGivenUp = "115518";

    /// <summary>The game's own page, while logging in.</summary>
    public const string PageCancelled = "115611", PageFailed = "115612";

    /// <inheritdoc cref="PageCancelled"/>
    public const string BindingPageCancelled = "115613";

    /// <summary>The game's own page has failed; what it told itself.</summary>
    public const string NoProfile = "117001";

    /// <summary>Shown below the panels' own message that a login or binding has failed.</summary>
    public const string Shown = "115401";
}
