using System;
using System.Collections.Generic;
using System.Globalization;
using Plateform.AdsEvent;
using Quarn.Runtime;
using Quillon;

namespace Plateform;

// What the game tells of its players, to learn which advertisements bring them and how far they come.
public static partial class PlateformInterface
{
    /// <summary>Whether Firebase's client has been looked at. Once true it stays so.</summary>
    public static volatile bool isFirebaseInit;

    private static BasePlateform Senders => PlateformMangaer.Instance.PlateformFacade;

    /// <summary>Sends an event to all vendors.</summary>
    /// <param name="jsonParams">The members of an object, or an empty text.</param>
    public static void SendAdsEvent(string eventName, string jsonParams)
    {
        if (!string.IsNullOrEmpty(eventName))
            QuillonSDK.SendEvent(eventName, SdkEventHelper.JsonToDict(jsonParams));
    }

    public static void ORNSendEvents(string name) => QuillonSDK.SendEvent(name, []);

    /// <inheritdoc cref="FirebaseEventTracker"/>
    public static void SendFirebaseAdsEvent(string eventName, string jsonParams) => Senders.SendFirebaseAdsEvent(eventName, jsonParams);

    /// <summary>Sends an event to AppsFlyer alone. One that carries something also says who plays.</summary>
    /// <inheritdoc cref="SendAdsEvent" path="/param"/>
    public static void SendAFAdsEvent(string eventName, string jsonParams)
    {
        Log.Info("---SendAFAdsEvent:{0} ,{1}", eventName, jsonParams);
        Dictionary<string, object?> parameters = [];
        if (!string.IsNullOrEmpty(jsonParams))
        {
            foreach (var (name, value) in SdkEventHelper.Read(jsonParams))
                parameters[name] = value == null ? "" : SdkEventHelper.TextOf(value);
            parameters["userid"] = Text(TivGameProperty.Instance.ZevId);
            parameters["timeKey"] = Text(DateTime.Now.Millisecond);
        }
        AppsFlyerClient.SendEvent(eventName, parameters);
    }

    /// <param name="num_items">What was paid.</param>
    /// <param name="product_title">In which currency.</param>
    public static void Purchase(float num_items, string product_title) =>
        QuillonSDK.SendPurchase(num_items, product_title, new() { ["product_title"] = product_title, ["num_items"] = num_items });

    public static void LevelUp(int charId, int level) => QuillonSDK.SendLevelUp(Text(charId), level);

    /// <summary>A guide goes on whatever becomes of this, like <see cref="TutorialComplete"/>.</summary>
    public static void TutorialBegin()
    {
        try
        {
            QuillonSDK.SendTutorialBegin();
        }
        catch (Exception e)
        {
            Log.Error("TutorialBegin Error {0}", e.Message);
        }
    }

    public static void TutorialComplete(string id, string title)
    {
        try
        {
            QuillonSDK.SendTutorialComplete(title, id, true);
        }
        catch (Exception e)
        {
            Log.Error("TutorialComplete Error {0}", e.Message);
        }
    }

    public static void JoinGroup(string groupId)
    {
        Log.Info("----JoinGroup {0}", groupId);
        QuillonSDK.SendJoinGroup(groupId);
    }

    public static void UnlockedAchievement(int achievementId) => QuillonSDK.SendUnlockAchievement(Text(achievementId));
    public static void EarnVirtualCurrency(string name, int num) => QuillonSDK.SendEarnVirtualCurrency(name, num);

    public static void SpendVirtualCurrency(string content, int contentId, string contentType, double costnum, string itemname) =>
        QuillonSDK.SendSpendVirtualCurrency(content, Text(contentId), contentType, costnum, itemname);

    /// <summary>After a login.</summary>
    public static void SendGeneralEvents() => TivGlobalMonoBehaviour.ShareInstance()?.SendGeneralEvents();

    /// <summary>Looks whether Firebase's client can run. Events go out either way.</summary>
    public static void StartFirebase()
    {
        if (isFirebaseInit)
            return;
        FirebaseClient.Client.CheckAndFixDependencies(static state =>
        {
            isFirebaseInit = true;
            if (state == FirebaseClient.Available)
                Log.Info("Firebase Succed");
            else
                Log.Error("Could not resolve all Firebase dependencies: {0}", state);
        });
    }

    public static bool IsFirebaseInit() => isFirebaseInit;

    public static void SetFirebaseInit() => isFirebaseInit = true;

    /// <summary>Counts an event of the start at Firebase alone.</summary>
    public static void FirebaseLogEvent(string eventName, string userid)
    {
        if (!isFirebaseInit)
            return;
        if (string.IsNullOrEmpty(userid))
            FirebaseClient.Client.LogEvent(eventName);
        else
            FirebaseClient.Client.LogEvent(eventName, new KeyValuePair<string, object?>("userid", userid));
        Log.Info("PlateformInterface - FirebaseLogEvent SendEvent {0} {1} ", eventName, userid);
    }

    private static string Text(long number) => number.ToString(CultureInfo.InvariantCulture);
}
