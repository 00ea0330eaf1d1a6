namespace ORN.Core.Components;

/// <summary>What the SDK tells, and what comes with it.</summary>
public static class NotificationNames
{
    /// <summary>The player has logged in and signed what there was to sign.</summary>
    public const string StartUp = "NOTIFY_VEXA_START_UP";

    /// <summary>With a <c>PrimaryAppConfigLoadedEvent</c>, or nothing after a failure.</summary>
    public const string PrimaryAppConfLoaded = "NOTIFY_VEXA_PRIMARY_APPCONF_DID_LOADED";

    /// <summary>With the configuration's meta data as JSON text, which holds secrets.</summary>
    public const string MetaLoaded = "NOTIFY_VEXA_META_LOADED";

    /// <summary>With a <c>ServerTimeNotifyModel</c>.</summary>
    public const string SyncServerTime = "NOTIFY_VEXA_SYNC_SERVER_TIME";

    public const string GameSessionCreated = "NOTIFY_VEXA_CREATE_GAME_SESSION";

    /// <summary>With an <see cref="ORNGameIdChangedNotificationData"/>.</summary>
    public const string GameIdChanged = "NOTIFY_VEXA_GAME_ID_CHANGED";

    /// <summary>With an <see cref="ORNUserIdChangedNotificationData"/>, at each login and before <see cref="LoggedIn"/>.</summary>
    public const string UserIdChanged = "NOTIFY_VEXA_USER_ID_CHANGED";

    /// <summary>With the new session.</summary>
    public const string LoggedIn = "NOTIFY_VEXA_LOGINED";

    /// <summary>With the <c>ORNError</c>.</summary>
    public const string LoginFailed = "NOTIFY_VEXA_LOGIN_FAILED";

    /// <summary>With the session.</summary>
    public const string SessionExpired = "NOTIFY_VEXA_SESSION_EXPIRED";

    /// <inheritdoc cref="SessionExpired"/>
    public const string SessionInvalidated = "NOTIFY_VEXA_SESSION_INVALIDED";

    /// <summary>With the session, as user info the <c>ScenarioOnBanned</c>, and as extra info the id of the banned user.</summary>
    public const string AccountBanned = "NOTIFY_VEXA_ACCOUNT_NOT_ALLOW_OPERATION";

    /// <summary>With a JSON object.</summary>
    public const string AgreementPresigned = "NOTIFY_VEXA_AGREEMENT_PRE_SIGN";

    public const string AgreementSigned = "NOTIFY_VEXA_AGREEMENT_COMMIT_SIGN";

    /// <inheritdoc cref="AgreementPresigned"/>
    public const string AgreementChanged = "NOTIFY_VEXA_AGREEMENT_SIGN_CHANGE";

    /// <summary>With the <c>ORNRealNameVerificationState</c>.</summary>
    public const string RealNameState = "NOTIFY_VEXA_REAL_NAME_STATE";

    /// <summary>With a list of maps of texts.</summary>
    public const string FraudItemsLoaded = "NOTIFY_FRAUD_ITEMS_LOADED";

    /// <summary>Only ever posted on the bridge's own centre.</summary>
    public const string PushRegistered = "NOTIFY_PUSH_REGISTERED";
}
