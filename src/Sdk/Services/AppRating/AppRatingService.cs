/*
 * Talks to two web services: one tells which store distributes a game, the other takes a player's
 * stars and words. Both requests are built through the service component, and a listener with the
 * service's own error codes turns the response into a call of the caller's delegate. The store
 * lookup gives either NoneError with a store or an error with null; feedback gives an error object
 * alone, which is NoneError on success.
 */
using System.Collections.Generic;
using System.Globalization;
using Brimhold.Engine;
using ORN.Base.Foundation.ORNObject;
using ORN.Core;
using ORN.Core.Components;
using ORN.Core.Components.Service;
using ORN.Core.Components.Service.Refactor;
using ORN.Core.Error;
using ORN.Foundation.Helpers;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Services;

/// <summary>Knows which store distributes the game.</summary>
public sealed class AppRatingService
{
    private static readonly BaseErrorCodeAdaptor codes = new("310101", "310102", "310102", "310102", "310103", "310103", "310107");

    /// <param name="distributor">May be empty.</param>
    public void RequestDistributorAppStore(string gameId, string distributor, ORNGetDistributorAppStoreResultDelegate resultDelegate)
    {
        // Each part brings its own slash, so an empty one leaves no gap: "g1" with "s" gives
        // "/g1/s", "g1" alone gives "/g1", and two empty ones give "".
        var path = string.IsNullOrEmpty(gameId) ? "" : "/" + gameId;
        if (!string.IsNullOrEmpty(distributor))
            path += "/" + distributor;
        ComponentManager.ServiceCmpt().CreateServiceBuilder(ServiceModuleType.AppRating, ComponentManager.ServiceCmpt().GetGeneralUrl("config").URL() + "/appdist")
            .SetPath(path).SetMethod("GET").SetHeader(new() { ["Accept-Language"] = SystemInfo.Language.ToString() }).Build().Request(response =>
            {
                // Captures the game id, because the store takes it from the request and not from
                // the response.
                LinkResponseDataFormatListener<ORNDistributorAppStore>.OnFormatData read = data => Read(gameId, data);
                new LinkResponseDataFormatListener<ORNDistributorAppStore>(response, codes).Callback(read, store => resultDelegate(ORNError.NoneError(), store),
                    error => resultDelegate(error, null), null);
            });
    }

    /// <summary>
    /// A field that the response lacks becomes null and the lookup still counts as a success, so
    /// receivers have to be ready for a store without a name, address or id.
    /// </summary>
    private static ORNDistributorAppStore Read(string gameId, ORNJObject data) => new(gameId)
    {
        Name = data.GetFiled<string>("store.name", null),
        BundleId = data.GetFiled<string>("store.bundle_id", null),
        WebURL = data.GetFiled<string>("store.web_url", null),
        AppId = data.GetFiled<string>("store.id", null),
    };
}

/// <summary>Brings stars and words to the publisher's report centre.</summary>
public sealed class ReportInfoService
{
    private const string TAG = "ReportInfoService";

    private static readonly BaseErrorCodeAdaptor codes = new("310109", "310110", "310110", "310110", "310111", "310111", "310112");

    public delegate void FeedbackResultDelegate(ORNError error);

    /// <param name="score">0 when the player gave no stars.</param>
    public void Feedback(string? gameId, string? userId, int score, string? type, string? content, FeedbackResultDelegate resultDelegate)
    {
        UniformLogger.Debug(TAG, $"Feedback {gameId} {userId} {score} {type} {content}");
        // Only these three are required; type may be null and the score isn't checked. A refusal
        // reaches the delegate before Feedback returns, and no request is sent.
        if (string.IsNullOrEmpty(gameId) || string.IsNullOrEmpty(userId) || string.IsNullOrEmpty(content))
        {
            UniformLogger.Error(TAG, $"param error  gameid={gameId} userId={userId} content={content}");
            // This code isn't in the table above, so it tells refused input from a failed request.
            resultDelegate(ORNError.Error("310113"));
            return;
        }
        // Numbers are written in the invariant culture, so the signed text doesn't depend on the
        // device's language.
        var parameters = new Dictionary<string, string?>
        {
            ["game_id"] = gameId,
            ["user_id"] = userId,
            ["content"] = content,
            ["timestamp"] = ORNSDKContext.GetNowTimeStamp().ToString(CultureInfo.InvariantCulture),
            ["type_id"] = type,
            ["star"] = score.ToString(CultureInfo.InvariantCulture),
        };
        // Signs the six fields above and has to come last: a field added or changed after this
        // line would be sent without being covered by the signature.
        parameters["sign"] = new HTTPParamsSignWithMD5Helper().SignByOrderAsc(parameters, false);
        ComponentManager.ServiceCmpt().CreateServiceBuilder(ServiceModuleType.ReportCenter).SetPath("/report_center/report_info/score/do").SetMethod("POST")
            .SetBody(parameters).Build().Request(response =>
                new LinkResponseListener(response, codes).Callback(() => resultDelegate(ORNError.NoneError()), resultDelegate.Invoke, null));
    }
}
