namespace ORN.Core;

/// <summary>Switches that the game and the SDK's debugger set while the program runs.</summary>
public static class ORNSDKRunningTimeConfig
{
    /// <summary>Debug and info lines are wanted.</summary>
    public static bool ENABLE_LOG;

    public static bool PAYMENT_ITEMS_LOG;

    /// <summary>Errors are written as warnings.</summary>
    public static bool ERROR_LOG_DOWNGRADES;

    public static bool DEBUG_MODE;
}
