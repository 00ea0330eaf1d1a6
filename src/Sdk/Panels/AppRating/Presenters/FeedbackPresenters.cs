/*
 * Handles what displeased players do after their dislike. The first presenter leads from the
 * question to a place to write, either the feedback panel or a web page whose address the service
 * has to supply. The second sends stars and words to the service and keeps its panel open until
 * the answer is there. Success closes the panel and leads to the thanks; failure shows a message
 * and lets the player try again. What comes next is given in the models as actions, so neither
 * presenter makes a panel.
 */
using System;
using Brimhold.Sdk.Services;
using ORN.Core.Components;
using ORN.Foundation.Log;
using ORN.Foundation.Wrappers.Helpers;
using ORN.Framework;

namespace Brimhold.Sdk.Panels;

// What the panels for displeased players need, and what their buttons do.

public sealed record StandardRatingNegativeUIModel(ORNStandardAppRating AppRating, bool UseWebFeedback, Action? ShowStandardRatingFeedbackView);

public class StandardRatingNegativeUIPresenter(IStandardRatingNegativeView view, StandardRatingNegativeUIModel model)
{
    public void OnShowFeedbackView()
    {
        view.CloseView();
        if (!model.UseWebFeedback)
        {
            model.ShowStandardRatingFeedbackView?.Invoke();
            return;
        }
        view.UpdateLoadingState(true);
        model.AppRating.GetFeedbackWebPageURL(url =>
        {
            view.UpdateLoadingState(false);
            WebviewDialogHelper.Show(url, ModulesManager.ShareInstance().GetWindowsWebView().GetWindowsWebView(), null, null, null, null, null, null, 0, 0, true);
        });
    }
}

public sealed record StandardRatingFeedbackUIModel(ORNStandardAppRating AppRating, Action? OnFeedbackSubmitted, Action? OnFeedbackSubmittingFailed,
    Action? ShowStandardRatingNegativeSuccessView);

public class StandardRatingFeedbackUIPresenter(IStandardRatingFeedbackView view, StandardRatingFeedbackUIModel model)
{
    private const string TAG = "StandardRatingFeedbackUIPresenter";

    /// <summary>The only kind that the report centre has for players of the game.</summary>
    private const string FeedbackType = "1";

    /// <summary>
    /// True from sending until the service answers, so a second tap meanwhile doesn't send the same
    /// words twice.
    /// </summary>
    private bool isSending;

    /// <summary>The panel stays open until the words have arrived.</summary>
    /// <param name="rating">0 when no star was touched.</param>
    public void OnSubmit(int rating, string? message)
    {
        if (isSending)
            return;
        // Only null and a text of length 0 are turned away. The rating isn't checked: words with 0
        // stars are sent as they are.
        if (string.IsNullOrEmpty(message))
        {
            UniformLogger.Debug(TAG, "StringHelper.IsEmpty(message)");
            Complain("AppRating_Feedback_Content_Empty", "");
            return;
        }
        UniformLogger.Debug(TAG, "StandardSuggestionSubmit == 1");
        isSending = true;
        view.UpdateLoadingState(true);
        model.AppRating.Feedback(new ORNAppRatingFeedback(rating, FeedbackType, message), error =>
        {
            // Cleared before the error is looked at, so that after a failure the panel, still
            // open, can send again.
            isSending = false;
            view.UpdateLoadingState(false);
            UniformLogger.Debug(TAG, "StandardSuggestionSubmit == 2");
            if (error.IsOccurred())
            {
                model.OnFeedbackSubmittingFailed?.Invoke();
                Complain("Common_Commit_Fail", error.GetReadableUniqueCode());
                return;
            }
            // The panel is closed before the thanks are made, so that the two don't compete for
            // the screen.
            view.CloseView();
            model.OnFeedbackSubmitted?.Invoke();
            model.ShowStandardRatingNegativeSuccessView?.Invoke();
        });
    }

    /// <summary>
    /// The key picks the message, while the heading is the same for all. An empty code means that
    /// the fault lies in the input and no service error belongs to it.
    /// </summary>
    private void Complain(string key, string? code)
    {
        var texts = ComponentManager.I18NCmpt();
        view.ShowErrorMessage(texts.GetString("Common_Error_Label"), texts.GetString(key), code, true);
    }
}
