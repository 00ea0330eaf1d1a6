/*
 * Turns the service's answer and the kept file into one outcome for the notice hub. Query reads
 * the file first, sends the request, and in the response prefers the fresh entries, then the kept
 * ones, then an error. Fresh entries are written back through ORNNoticeHubCache, which Query and
 * the constructor also read from. The player field ties Current and pending responses to one game
 * and user, so a Query for somebody else must come before his notices count.
 */
using System;
using System.IO;
using System.Text;
using Brimhold.Formats;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.Helper;
using ORN.Base.Foundation.ORNObject;
using ORN.Bridge.Common;
using ORN.Bridge.Error;
using ORN.Bridge.Service;
using ORN.Core;

namespace Brimhold.Sdk.Services;

/// <summary>Asks the service for a player's notices. What it has answered last, kept in a file, stands in for it when it can't.</summary>
internal sealed class ORNNoticeHubDataProcessor
{
    private const string TAG = "ORNNoticeHubDataProcessor", DamagedCache = "710105", NothingUsable = "710104";

    private static readonly ORNBridgeBaseErrorCodeAdaptor errors = new("710101", "710102", "710102", "710102", "710103", "710103", NothingUsable);

    /// <summary>
    /// Whom Current belongs to, and whose responses still count. It changes together with Current,
    /// so that one player's notices never stand under another's name.
    /// </summary>
    private (string? GameId, string? UserId) player;

    /// <summary>
    /// Fills Current from the file, so that a panel closed before the first Query already finds
    /// counts to clear.
    /// </summary>
    public ORNNoticeHubDataProcessor(string? gameId, string? userId) =>
        (player, Current) = ((gameId, userId), ReadKept(ORNNoticeHubCache.Read(gameId, userId)));

    /// <summary>What the player was shown last; null before there was anything.</summary>
    public ORNUserNoticeResult? Current { get; private set; }

    public void Query(string gameId, string userId, string token, ORNUserNoticeRefreshListener done)
    {
        // The text is held beside its parsed form because a file that exists but gives no result
        // has an error of its own below.
        var keptText = ORNNoticeHubCache.Read(gameId, userId);
        var kept = ReadKept(keptText);
        // For the same player Current stays as it is until the response comes, with the counts
        // that closed panels have set to 0.
        if (player != (gameId, userId))
            (player, Current) = ((gameId, userId), kept);
        ORNBridge.SendRequestV2(new ORNBridgeRequest
        {
            Path = "/business/message_integration/get_notice",
            Query = new() { ["game_id"] = gameId, ["user_id"] = userId, ["sso_token"] = token },
        }, response =>
        {
            // If A's request is under way when Query runs for B, A's response ends here: nothing
            // is saved and his done is not called.
            if (player != (gameId, userId))
                return; // somebody else plays by now
            var answer = ORNBridgeLinkResponseProcess.Generator(response, errors);
            var error = answer.Error;
            // Holds the raw array that the conversion was given, so that the file gets the entries
            // as they came, also those without a property.
            JArray? entries = null;
            // A count that is no number is a failure of the service, too.
            var fresh = !answer.IsSuccess() ? null
                : answer.FormatArrayData(data => ORNUserNoticeResult.ProcessWithResponseData(entries = data), failure => error = failure);
            // An empty array converts to null, so it does not overwrite the file; the kept notices
            // are then shown with isCache true.
            if (fresh != null)
                ORNNoticeHubCache.Save(entries!, gameId, userId);
            // The order decides what is heard. With no fresh result, a readable file hides the
            // service's error, and an unreadable one replaces it with 710105. Without any file,
            // the error itself is passed on, or 710104 if the service reported success but gave
            // nothing usable.
            if ((fresh ?? kept) is { } result)
            {
                Current = result;
                done(ORNModuleError.NoneError(), fresh == null, result);
            }
            else if (!string.IsNullOrEmpty(keptText))
                done(ORNModuleError.Error(DamagedCache), false, null);
            else
                done(error.IsSuccess() ? ORNModuleError.Error(NothingUsable) : error, false, null);
        }, null);
    }

    /// <summary>Whether there is something new in the membership only the service knows.</summary>
    private static ORNUserNoticeResult? ReadKept(string? text)
    {
        if (string.IsNullOrEmpty(text))
            return null;
        // Text that can't be parsed, or a count that is no number, ends as null; since the text is
        // not empty, Query can tell this from a missing file.
        try
        {
            var result = ORNUserNoticeResult.ProcessWithResponseData(JsonText.ParseArray(text));
            if (result?.PrimeMembershipNotice is { } prime)
                prime.Notice = 0;
            return result;
        }
        catch (Exception e) when (e is JsonException or FormatException or ArgumentException or OverflowException)
        {
            ORNBridgeLog.Warn(TAG, "The kept notices can't be read", e);
            return null;
        }
    }
}

/// <summary>The notices of each game and player, in files whose names tell nothing of them.</summary>
internal static class ORNNoticeHubCache
{
    private const string TAG = "ORNNoticeHubCache";

    /// <returns>null when there is none, or nobody plays</returns>
    public static string? Read(string? gameId, string? userId)
    {
        try
        {
            return PathOf(gameId, userId) is { } path && File.Exists(path) ? File.ReadAllText(path) : null;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            ORNBridgeLog.Warn(TAG, "read", e);
            return null;
        }
    }

    /// <summary>
    /// A failed write is only logged, and Query still delivers the fresh result.
    /// </summary>
    public static void Save(JArray entries, string gameId, string userId)
    {
        if (PathOf(gameId, userId) is not { } path)
            return;
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            var text = Encoding.UTF8.GetBytes(entries.ToString());
            WholeFile.Write(path, text, text.Length);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            ORNBridgeLog.Warn(TAG, "save", e);
        }
    }

    /// <summary>
    /// Read and Save both get their path here, so a change to the key makes earlier files
    /// unfindable. Without both ids there is no path, and nothing is read or written.
    /// </summary>
    private static string? PathOf(string? gameId, string? userId) => string.IsNullOrEmpty(gameId) || string.IsNullOrEmpty(userId) ? null
        : ORNSDKContext.DataPathAppend("OPS/NoticeHub/" + MD5Helper.GetMd5String($"ORNUserNoticeCache_{gameId}_{userId}"));
}
