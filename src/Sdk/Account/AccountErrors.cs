namespace Brimhold.Sdk.Account;

/// <summary>The errors of the account module that the game treats in ways of their own.</summary>
public static class AccountErrors
{
    public const string SessionExpired = "110101", SessionInvalidated = "110102", Banned = "110103";

    /// <summary>Something has failed that shouldn't.</summary>
    public const string Unexpected = "110104";

    public const string BoundToOtherUser = "111411";
}
