using Brimhold.Sdk.Panels;
using Brimhold.Sdk.Services;
using Brimhold.Toolkit.Script;
using Quarn.Runtime;

namespace Plateform;

/// <summary>Asks the player what he thinks of the game. What he does reaches the scripts as event 28.</summary>
public class AppRatingHelper : TSingleton<AppRatingHelper>, ORNAppRatingUIActionDelegate
{
    private ORNAppRatingUI? appRatingUI;
    private ORNAppRating? appRating;

    /// <summary>Players write on a panel, so there is no page.</summary>
    public string FeedbackWebPageURL { get; set; } = "";

    public void AppRating()
    {
        InitView();
        Log.Info("Current GameId:" + KungfuInstance.Get().Configuration.GameId);
        appRatingUI!.SetIsEnableWebFeedback(false);
        appRatingUI.RequestReview((error, _) =>
        {
            if (error.IsOccurred())
                ViewUtil.ShowORNException(error);
        });
    }

    public void OnLike() => Tell(nameof(OnLike), 0);
    public void OnDislike() => Tell(nameof(OnDislike), 1);
    public void OnFeedbackSubmittingFailed() => Tell(nameof(OnFeedbackSubmittingFailed), 2);
    public void OnFeedbackSubmitted() => Tell(nameof(OnFeedbackSubmitted), 3);
    public void OnInStoreRating() => Tell(nameof(OnInStoreRating), 4);

    protected override void OnDispose()
    {
        base.OnDispose();
        appRatingUI?.SetAppRatingUiActionDelegate(null);
        (appRatingUI, appRating) = (null, null);
    }

    private void InitView()
    {
        Log.Info("AppRatingDemoMonoBehaviour InitView");
        if (appRating != null)
            return;
        var kungfu = KungfuInstance.Get();
        appRating = kungfu.GetPreparedAppRating();
        kungfu.PrepareMarloAppRatingUI(null);
        appRatingUI = kungfu.GetPreparedAppRatingUI();
        appRatingUI.SetAppRatingUiActionDelegate(this);
    }

    private static void Tell(string what, int number)
    {
        Log.Info(what);
        LuaEventMgr.Instance.CallFunc((int)LuaEventDefine.LUA_TivAppRate, number);
    }
}
