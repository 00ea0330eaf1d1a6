using System;
using ORN.Foundation.Log;
using ORN.Foundation.Wrappers.Helpers;
using ORN.Framework.Internal;

namespace Brimhold.Sdk.Account;

/// <summary>Makes the action with which the game shows a failed login. Players who were told in another way don't hear of it again.</summary>
public static class ShowLoginFailureAlertAction
{
    private const string TAG = "ShowLoginFailureAlertAction";

    private static readonly Action exit = () =>
    {
        UniformLogger.Debug(TAG, "exitAction");
        ApplicationHelper.Quit();
    };

    public static ORNShowLoginFailureAlertAction GetShowLoginFailureAlertAction(Action? retryAction) => GetShowLoginFailureAlertAction(exit, () =>
    {
        UniformLogger.Debug(TAG, "retryAction");
        retryAction?.Invoke();
    });

    /// <summary>Both are for games that bring none of their own.</summary>
    public static ORNShowLoginFailureAlertAction GetShowLoginFailureAlertAction(Action exitAction, Action retryAction) => (error, ownExit, ownRetry) =>
    {
        UniformLogger.Debug(TAG, "error code : " + error.GetCode());
        if (error.GetCode() is AccountErrors.SessionExpired or AccountErrors.SessionInvalidated or AccountErrors.Banned)
            return;
        var presenter = new QuickLoginFailPresenter(error);
        presenter.SetExitAction(ownExit ?? exitAction);
        presenter.SetRetryAction(ownRetry ?? retryAction);
        presenter.Show();
    };
}
