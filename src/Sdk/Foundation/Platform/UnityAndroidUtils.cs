/*
 * Gets the running Android activity from a static field of the engine's player class, and logs a
 * failure and returns null.
 */
using System;
using Brimhold.Engine;

namespace ORN.Base.Foundation;

public static class UnityAndroidUtils
{
    private static JavaClass? player;

    /// <returns>null where there is no activity</returns>
    public static JavaObject? CurrentActivity()
    {
        try
        {
            // Only the class handle is kept; the activity is read anew each time. If creating the
            // handle throws, the field stays null and the next call tries again.
            player ??= new JavaClass(GameActivity.PlayerClass);
            return player.GetStatic<JavaObject?>("currentActivity");
        }
        catch (Exception e)
        {
            FoundationLog.Exception("UnityAndroidUtils", "CurrentActivity", e);
            return null;
        }
    }
}
