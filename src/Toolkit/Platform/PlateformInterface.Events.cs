using Brimhold.Engine;

namespace Plateform;

// Stand-in for the game's own events, which will go to those who count them.
public static partial class PlateformInterface
{
    /// <summary>Counts an event of the start, in the log.</summary>
    public static void FirebaseLogEvent(string eventName, string userId) => EngineLog.Write($"Analytics: {eventName} {userId}".TrimEnd());

    /// <param name="jsonParams">Never in the log: it may tell by what a device logs in.</param>
    public static void SendFirebaseAdsEvent(string eventName, string jsonParams) => FirebaseLogEvent(eventName, "");

    public static void SendGeneralEvents() => TivGlobalMonoBehaviour.ShareInstance()?.SendGeneralEvents();
}
