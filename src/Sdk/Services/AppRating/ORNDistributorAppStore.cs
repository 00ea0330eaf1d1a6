using System;
using ORN.Core.Components;
using ORN.Core.Configuration;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Services;

/// <summary>The store that distributes the game. What the service leaves out is null.</summary>
public class ORNDistributorAppStore(string gameId)
{
    private const string TAG = "ORNDistributorAppStore";

    public string? Name { get; set; }
    public string? BundleId { get; set; }
    public string? WebURL { get; set; }
    public string? AppId { get; set; }

    private DistributorAppStoreHelper Helper => new(Name, BundleId, AppId, WebURL, gameId);

    public void OpenStore()
    {
        UniformLogger.Debug(TAG, "OpenStore");
        Helper.OpenStore();
    }

    public void OpenInAppRattingDialog()
    {
        UniformLogger.Debug(TAG, "OpenInAppRattingDialog");
        Helper.OpenInAppRattingDialog();
    }

    public bool CanUseInAppRattingDialog()
    {
        var can = Helper.CanUseInAppRattingDialog();
        UniformLogger.Info(TAG, $"CanUseInAppRattingDialog ：{can}");
        return can;
    }
}

/// <summary>The player is asked for stars in the store, and for nothing else.</summary>
/// <param name="inAppRatingEnable">Whether the store's own dialog may ask.</param>
public class ORNMinimizedAppRating(ORNDistributorAppStore distributorAppStore, bool inAppRatingEnable)
{
    public ORNDistributorAppStore DistributorAppStore => distributorAppStore;
    public bool InAppRatingEnable => inAppRatingEnable;
}

/// <summary>What a player thinks of the game: praise goes to the store, everything else to the publisher.</summary>
/// <param name="inAppRatingEnable">Whether the store's own dialog may ask.</param>
public class ORNStandardAppRating(ORNConfiguration configuration, ORNDistributorAppStore distributorAppStore, bool inAppRatingEnable)
{
    private const string TAG = "ORNStandardAppRating";

    private readonly ReportInfoService service = new();

    /// <summary>Nobody learns whether the player has rated there.</summary>
    public void Like(ORNAppRatingResultDelegate? resultDelegate)
    {
        UniformLogger.Info(TAG, $"Like -- inAppRatingEnable : {inAppRatingEnable}");
        if (inAppRatingEnable && distributorAppStore.CanUseInAppRattingDialog())
        {
            UniformLogger.Debug(TAG, "Like OpenInAppRattingDialog");
            distributorAppStore.OpenInAppRattingDialog();
        }
        else
        {
            UniformLogger.Debug(TAG, "Like OpenStore");
            distributorAppStore.OpenStore();
        }
        resultDelegate?.Invoke(ORNError.NoneError());
    }

    public void Feedback(ORNAppRatingFeedback feedback, ORNFeedbackResultDelegate resultDelegate)
    {
        UniformLogger.Info(TAG, "Feedback");
        service.Feedback(configuration.GameId, ComponentManager.SessionCmpt().CurrentSession?.GetUserId(),
            feedback.GetScore(), feedback.GetTypeVaule(), feedback.GetContent(), resultDelegate.Invoke);
    }

    /// <summary>The page on which the player writes; without a token it doesn't know him.</summary>
    public void GetFeedbackWebPageURL(ORNFeedbackWebPageURLResultDelegate? resultDelegate)
    {
        UniformLogger.Info(TAG, "GetFeedbackWebPageURL");
        ComponentManager.SessionCmpt().RequestSSOTokenForWeb("ORNSDK_APPRATING_FEEDBACK", (_, token) =>
        {
            if (string.IsNullOrEmpty(token))
                UniformLogger.Debug(TAG, "GetFeedbackWebPageURL token is null");
            var page = $"{ComponentManager.ServiceCmpt().GetWebUrl("report-info").URL()}/score?game_id={configuration.GameId}&sso_token=";
            UniformLogger.Debug(TAG, "GetFeedbackWebPageURL url:" + page);
            resultDelegate?.Invoke(page + Uri.EscapeDataString(token ?? ""));
        });
    }
}

/// <param name="type">A number that the publisher's report centre knows.</param>
public class ORNAppRatingFeedback(int score, string type, string content)
{
    public int GetScore() => score;
    public string GetTypeVaule() => type;
    public string GetContent() => content;
}
