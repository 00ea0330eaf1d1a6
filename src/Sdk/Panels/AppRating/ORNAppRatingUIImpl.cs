using Brimhold.Sdk.Services;
using ORN.Core.Components.Module;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Panels;

/// <inheritdoc cref="ORNAppRatingUI"/>
public class ORNAppRatingUIImpl : AbstractModuleBase, ORNAppRatingUI
{
    private const string TAG = "ORNAppRatingUI";

    private readonly MarloAppRatingViewFactory appRatingUI = new(null);
    private ORNAppRatingUIActionDelegate? appRatingUiActionDelegate;
    private bool useWebFeedback, isAsking;

    /// <summary>A store that is being looked up won't answer any more, and the game may keep this for the platform's next start.</summary>
    public override void Destroy() => isAsking = false;

    public virtual void SetAppRatingUiActionDelegate(ORNAppRatingUIActionDelegate? appRatingUiActionDelegate) =>
        this.appRatingUiActionDelegate = appRatingUiActionDelegate;

    public virtual void SetIsEnableWebFeedback(bool useWeb) => useWebFeedback = useWeb;

    public virtual void RequestReview(ORNAppRatingCallback? callback)
    {
        UniformLogger.Debug(TAG, "RequestReview");
        // Nothing shows while the store is looked up, so players tap again.
        if (isAsking || appRatingUI.IsShowing)
            return;
        isAsking = true;
        var controller = new ORNAppRatingUIController(appRatingUI, new AppRatingUIModel(appRatingUiActionDelegate, useWebFeedback));
        controller.AppRatingStatus.SetInAppRatingStatus(ORNInAppRatingStatus.Default);
        controller.OnRequestReview(callback, () => isAsking = false);
    }
}
