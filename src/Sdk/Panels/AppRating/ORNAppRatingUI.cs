using Brimhold.Sdk.Services;
using ORN.Core.Error;

namespace Brimhold.Sdk.Panels;

/// <param name="status">null with an error.</param>
public delegate void ORNAppRatingCallback(ORNError error, ORNAppRatingStatus? status);

/// <summary>Asks players what they think of the game.</summary>
public interface ORNAppRatingUI
{
    /// <summary>Counts for later requests, like the next.</summary>
    void SetAppRatingUiActionDelegate(ORNAppRatingUIActionDelegate? appRatingUiActionDelegate);

    /// <param name="useWeb">Whether players write on a web page, not on a panel.</param>
    void SetIsEnableWebFeedback(bool useWeb);

    /// <summary>Does nothing while an earlier request runs or shows a panel.</summary>
    /// <param name="callback">Called only when nothing is shown.</param>
    void RequestReview(ORNAppRatingCallback? callback);
}

/// <summary>Hears what the player does.</summary>
public interface ORNAppRatingUIActionDelegate
{
    void OnLike();
    void OnDislike();

    /// <summary>The player was led to the store; what he does there nobody learns.</summary>
    void OnInStoreRating();
    void OnFeedbackSubmitted();
    void OnFeedbackSubmittingFailed();
}
