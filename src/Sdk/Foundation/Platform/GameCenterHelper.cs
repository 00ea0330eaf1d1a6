/*
 * Asks the platform's game centre for the player's token and brings the answer back to the
 * caller's listener. GetProfile files the listener under a text key and gives that key, with two
 * static callbacks, to the platform's helper. The callbacks return the key, and Post takes the
 * answer to the main thread and through the task manager before it looks the listener up. The
 * static dictionary is the link between a request and its answer.
 */
using System;
using System.Collections.Generic;
using ORN.Base.Foundation.Platform;
using ORN.Core.Components;
using ORN.Foundation.Log;

namespace ORN.Foundation.Wrappers.Helpers;

/// <param name="token">Empty when there is none.</param>
/// <param name="cancel">The player didn't want to.</param>
public delegate void GameCenterLoginResultListener(string token, bool cancel);

public delegate void GameCenterLoginResultHandler(string target, string errorCode, string token);

public delegate void GameCenterLoginCancelHandler(string target);

/// <summary>Asks the platform's game centre who the player is. One object for each request.</summary>
public class GameCenterHelper
{
    private const string TAG = "GameCenterHelper";

    /// <summary>Main thread only. A listener stays until it has got a token.</summary>
    private static readonly Dictionary<string, GameCenterLoginResultListener?> gameCenterLoginResultListeners = [];

    private readonly ORNGameCenterHelper? gameCenterHelper = ORNPlatformActivator.SelectInstance<ORNGameCenterHelper>(
        new ORNGameCenterHelperOther(), new ORNGameCenterHelperIOS(), new ORNGameCenterHelperOther(), new ORNGameCenterHelperOther(), new ORNGameCenterHelperOther());

    public void GetProfile(GameCenterLoginResultListener loginResultListener)
    {
        // The key is the listener's hash followed by a number from 0 to 99: hash 5120 and 7 give
        // "51207". It is drawn again while another listener holds it; the same listener may get
        // its own key back, which replaces the entry with an equal one.
        string target;
        do
            target = $"{loginResultListener.GetHashCode()}{Random.Shared.Next(100)}";
        while (gameCenterLoginResultListeners.TryGetValue(target, out var other) && other != loginResultListener);
        UniformLogger.Debug(TAG, "GetProfile target:" + target);
        // Stored before the platform is asked, because ORNGameCenterHelperOther answers within the
        // call itself.
        gameCenterLoginResultListeners[target] = loginResultListener;
        gameCenterHelper?.GetProfile(target, GameCenterLoginResultHandlerImpl, GameCenterLoginCancelHandlerImpl);
    }

    /// <summary>From any thread, as is the next one.</summary>
    public static void GameCenterLoginResultHandlerImpl(string target, string errorCode, string token) => Post(target, token, errorCode is "2" or "6");

    public static void GameCenterLoginCancelHandlerImpl(string target) => Post(target, "", true);

    private static void Post(string target, string token, bool cancel) => Brimhold.Engine.MainThread.Post(() => ComponentManager.EngineCmpt().TaskManager.AddRunnable(() =>
    {
        UniformLogger.Debug(TAG, "GameCenterLoginResultHandlerImpl target:" + target);
        // An answer whose key is unknown is dropped, as is a second one that comes after a token
        // has removed the entry.
        if (!gameCenterLoginResultListeners.TryGetValue(target, out var listener) || listener == null)
        {
            UniformLogger.Debug(TAG, "!gameCenterLoginResultListeners.ContainsKey(target)");
            return;
        }
        UniformLogger.Debug(TAG, "The result has come for " + target);
        listener(token, cancel);
        // An empty token, from a cancel or a failure, leaves the entry in place for a later answer
        // with the same key. A listener that throws also keeps its entry, since this step isn't
        // reached.
        if (token.Length > 0)
            gameCenterLoginResultListeners.Remove(target);
    }));
}
