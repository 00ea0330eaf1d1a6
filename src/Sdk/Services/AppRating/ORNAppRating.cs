using ORN.Core.Error;

namespace Brimhold.Sdk.Services;

/// <summary>Decides whether and how a player is asked what he thinks of the game. It shows nothing itself.</summary>
public interface ORNAppRating
{
    /// <summary>As the latest configuration has it. Always the same object.</summary>
    ORNAppRatingStatus AppRatingStatus { get; }

    /// <summary>Each request has an answer of its own.</summary>
    void RequestReview(ORNRequestReviewListener? listener);
}

/// <summary>Hears one of the four answers to a request for a review.</summary>
public interface ORNRequestReviewListener
{
    void OnStandardModeEnabled(ORNStandardAppRating appRating);
    void OnMinimizedModeEnabled(ORNMinimizedAppRating appRating);
    void OnDisabled(ORNAppRatingStatus status);
    void OnError(ORNError error);
}

/// <param name="store">null with an error.</param>
public delegate void ORNGetDistributorAppStoreResultDelegate(ORNError error, ORNDistributorAppStore? store);

public delegate void ORNAppRatingResultDelegate(ORNError error);

public delegate void ORNFeedbackResultDelegate(ORNError error);

public delegate void ORNFeedbackWebPageURLResultDelegate(string url);
