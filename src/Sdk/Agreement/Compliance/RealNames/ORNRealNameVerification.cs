using System;
using ORN.Core.Components;
using ORN.Core.Components.Module;
using ORN.Core.Error;
using ORN.Foundation.Log;
using ORN.Foundation.Net.HTTP;

namespace Brimhold.Sdk.Agreement;

/// <summary>
/// Knows whether a player has proved who he is, and whether he is a minor. What it has learned about one player is never told about another
/// who has logged in since.
/// </summary>
public class ORNRealNameVerification : AbstractModuleBase
{
    internal const string TokenTag = "ORNSDK_REALNAME_VERIFICATION";

    private const string TAG = "RealName", NoAnswer = "290102";

    private RealNameVerificationPanel? authPanel;

    /// <summary>Counts the ends of the platform. A page that one of them has closed is no player who comes back.</summary>
    private int ends;
    private ORNRealNameVerificationResultBackup? realNameVerificationState;

    /// <summary>Whom the held answer is about.</summary>
    private GameUser holder;

    private ORNRealNameVerificationResultBackup? Held => holder == GameUser.Current ? realNameVerificationState : null;

    /// <summary>What is known by now; asks nobody.</summary>
    public ORNRealNameVerificationState GetRealNameVerificationState() => Held?.RealNameVerificationResult?.State ?? ORNRealNameVerificationState.Unknown;

    public void RequestState(ORNRealNameVerificationListener? verificationListener) => RequestState(null, verificationListener);

    /// <param name="interceptor">Sees the request, if there is one.</param>
    /// <param name="verificationListener">Gets one answer. It is a failure when another player has logged in meanwhile.</param>
    public void RequestState(HTTPInterceptor? interceptor, ORNRealNameVerificationListener? verificationListener)
    {
        var user = GameUser.Current;
        var cache = CacheOf(user);
        var kept = cache.CreateFromCache();
        // A kept answer doesn't know whether today is a holiday, and with it whether a minor may play.
        if (cache.IsBackupValid(kept) && !kept!.RealNameVerificationResult!.IsMinor)
        {
            UniformLogger.Debug(TAG, "RealName data cache is ok");
            HandleVerificationResult(user, cache, ORNError.NoneError(), kept, verificationListener);
            return;
        }
        UniformLogger.Debug(TAG, kept == null ? "RealName data no cache" : "RealName data cache is invalid");
        var fallback = kept ?? Held;
        ComponentManager.SessionCmpt().RequestSSOTokenForWeb(TokenTag, (error, token) =>
        {
            if (error.IsOccurred())
                HandleVerificationResult(user, cache, error.GetError(), fallback, verificationListener);
            else
            {
                RealNameVerificationService.RequestState(interceptor, token, user.UserId, user.GameId,
                    (refusal, answer) => HandleVerificationResult(user, cache, refusal, answer ?? fallback, verificationListener));
            }
        });
    }

    /// <summary>Opens the page on which a player proves who he is.</summary>
    public void ShowPanel(ORNVerificationPanelDelegate? verificationPanelDelegate)
    {
        var user = GameUser.Current;
        var end = ends;
        authPanel = new RealNameVerificationPanel(Configuration);
        authPanel.Show(CurrentSession?.GetAccesskey() ?? "", user.UserId, user.GameId, Configuration.Family?.Entity?.Domain.Web ?? "", error =>
        {
            CacheOf(user).Invalidate();
            if (end != ends)
                return;
            try
            {
                verificationPanelDelegate?.Invoke(error);
            }
            catch (Exception e)
            {
                UniformLogger.Exception(TAG, "Whoever has opened the page failed when it closed", e);
            }
        });
    }

    public override void Destroy()
    {
        ends++;
        authPanel?.Close();
        authPanel = null;
    }

    private RealNameVerificationInternal CacheOf(GameUser user) => new(user.GameId, user.UserId, CurrentSession?.GetAccesskey() ?? "");

    /// <param name="cache">With the access key of the request.</param>
    /// <param name="answer">After an error what was known before, if anything.</param>
    private void HandleVerificationResult(GameUser user, RealNameVerificationInternal cache, ORNError error, ORNRealNameVerificationResultBackup? answer,
        ORNRealNameVerificationListener? listener)
    {
        // A fresh one always counts: by its time it might be older than the one that is held, when the clock has been set back.
        var isFresh = answer?.BackupsTimeStamp == 0;
        if (error.IsNone())
            cache.SaveToCacheIfNeeded(answer!);
        if (user != GameUser.Current)
        {
            listener?.OnFailed(ORNError.Error(NoAnswer), null);
            return;
        }
        if (error.IsOccurred())
        {
            answer?.RealNameVerificationResult?.IsLegalHoliday = false;
            listener?.OnFailed(answer == null ? error : ORNError.Error(NoAnswer), answer);
            return;
        }
        if (Held is not { } held || isFresh || answer!.BackupsTimeStamp > held.BackupsTimeStamp)
            (holder, realNameVerificationState) = (user, answer);
        listener?.OnSuccess(realNameVerificationState!.RealNameVerificationResult!);
    }
}
