using System.Collections.Generic;
using Brimhold.Engine;
using Newtonsoft.Json.Linq;
using Quillon;

namespace Plateform;

// Stand-in for the game's own events.
public static partial class PlateformInterface
{
    /// <summary>Counts an event of the start, in the log.</summary>
    public static void FirebaseLogEvent(string eventName, string userId) => EngineLog.Write($"Analytics: {eventName} {userId}".TrimEnd());

    /// <param name="jsonParams">The members of an object, or an empty text.</param>
    public static void SendFirebaseAdsEvent(string eventName, string jsonParams) => QuillonSDK.SendEvent(
        eventName, string.IsNullOrEmpty(jsonParams) ? [] : JObject.Parse(jsonParams).ToObject<Dictionary<string, object?>>()!);

    public static void SendGeneralEvents() => TivGlobalMonoBehaviour.ShareInstance()?.SendGeneralEvents();
}
