namespace Brimhold.Toolkit.Resources;

/// <summary>The steps of bringing the client and its content up to date, as they are reported to the update scene.</summary>
public enum UpdateEventType
{
    NONE = 0,
    APP_VER_CHECK_BEGIN = 1,

    /// <summary>The client is current.</summary>
    APP_VER_CHECK_FINISH = 2,

    /// <summary>A new client must be downloaded; its size is known.</summary>
    APP_VER_NEED_UPDATE = 3,

    /// <summary>The player is advised to update the client.</summary>
    APP_VER_NEED_MINTIP = 4,
    APP_VER_DOWN_APK = 5,

    /// <summary>The client must be updated on the store's page.</summary>
    APP_VER_JUMP_STORE = 6,

    /// <summary>The new client is there, ready to install.</summary>
    APP_VER_INSTALL_APK = 7,
    APP_VER_ERROR_CHECK = 8,
    APP_VER_ERROR_DOWN = 9,
    APP_VER_ERROR_INSTALL = 10,
    ASSET_CHECK_BEGIN = 11,
    ASSET_CHECK_END = 12,

    /// <summary>File lists are compared.</summary>
    ASSET_CHECK_RESINFO = 13,

    /// <summary>Files must be downloaded; their sizes are known.</summary>
    ASSET_NEED_UPDATE = 14,
    ASSET_DOWNLOAD = 15,

    /// <summary>Archives are unpacked.</summary>
    ASSET_INSTALL = 16,

    /// <summary>The content is current.</summary>
    ASSET_CHECK_FINISH = 17,
    ASSET_ERROR_CHECK = 18,
    ASSET_ERROR_DOWN = 19,
    ASSET_ERROR_INSTALL = 20,

    /// <summary>Set by the update scene when it hands over to the game.</summary>
    GAME_PRE_LOADER_BEGIN = 21,
}

/// <summary>Why a step has failed, as far as the player can do something about it.</summary>
public enum UpdateFault
{
    /// <summary>The realm doesn't answer, or not to the end.</summary>
    Connection = 0,

    /// <summary>What arrives can't be stored: the disk is full as a rule.</summary>
    Storage = 1,

    /// <summary>What the realm offers isn't whole. Only its keepers can mend that.</summary>
    Release = 2,

    /// <summary>This device doesn't take the new client.</summary>
    Installer = 3,
}

/// <summary>Which downloads are meant.</summary>
public enum AssetFileDownType
{
    NONE = 0,

    /// <summary>What must be there before the game starts.</summary>
    ASSET_TYPE_NOW = 1,

    /// <summary>What may come while the game runs.</summary>
    ASSET_TYPE_PLAY = 2,
    ASSET_TYPE_ALL = 3,
}
