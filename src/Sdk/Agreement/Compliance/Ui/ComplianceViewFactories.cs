using Brimhold.Engine;
using ORN.Base.Foundation.UI.Framework;
using ORN.Base.Foundation.UIHelper;
using ORN.Foundation.Wrappers.Helpers;

namespace Brimhold.Sdk.Agreement;

/// <summary>Where the panels come from. They aren't shown yet; null stands for one that can't be.</summary>
public interface IORNComplianceViewFactory : IORNLoadingView
{
    IComplianceView? GetGuestLoginRestrictionView();
    IComplianceView? GetGuestLoginNotificationView();
    IComplianceView? GetGuestLoginForceRealNameView();
    IComplianceView? GetMinorsLoginNotificationView();
    IComplianceView? GetGuestInGamePurchaseView();
    IComplianceView? GetMinorsInGamePurchaseView();
    IComplianceView? GetMinorsTimeRestrictedView();
    IComplianceView? GetGuestTimeRestrictedView();
}

/// <summary>All kinds look alike, so they are made in one way.</summary>
public abstract class ComplianceViewFactory : IORNComplianceViewFactory
{
    private readonly ORNCommonVirtualView waiting = new();

    public void UpdateLoadingState(bool isLoading) => waiting.UpdateLoadingState(isLoading);

    public IComplianceView? GetGuestLoginRestrictionView() => Make("GuestLoginRestriction");
    public IComplianceView? GetGuestLoginNotificationView() => Make("GuestLoginNotification");
    public IComplianceView? GetGuestLoginForceRealNameView() => Make("GuestLoginForceRealName");
    public IComplianceView? GetMinorsLoginNotificationView() => Make("MinorsLoginNotification");
    public IComplianceView? GetGuestInGamePurchaseView() => Make("GuestInGamePurchase");
    public IComplianceView? GetMinorsInGamePurchaseView() => Make("MinorsInGamePurchase");
    public IComplianceView? GetMinorsTimeRestrictedView() => Make("MinorsTimeRestricted");
    public IComplianceView? GetGuestTimeRestrictedView() => Make("GuestTimeRestricted");

    protected abstract IComplianceView? Make(string name);
}

/// <summary>Makes panels of the SDK's own look from the template that comes with the program.</summary>
public class MarloComplianceViewFactory(ORNDidSetupComplianceUIListener? uiListener = null) : ComplianceViewFactory
{
    private MarloCompliancePanelContainerBehaviour? container;

    internal static string TemplatePath => $"ORNSDK/Prefabs/Compliance/ComplianceDialog{(ApplicationHelper.IsPortrait() ? "Portrait" : "")}YellowG";

    protected override IComplianceView? Make(string name)
    {
        if (!container)
            container = ORNUILoader.InstantiateUIPrefab<MarloCompliancePanelContainerBehaviour>(TemplatePath);
        container?.SetDidSetupComplianceUIListener(uiListener);
        return container?.GetCompliancePanel<ORNMarloCompliancePanelBehaviour>(name);
    }
}

/// <summary>The game's own panel for all that the law asks of its players.</summary>
public record struct ORNComplianceUIGameObjects(GameObject? CompliancePanel);

/// <summary>Supplies the game's own panel, in place of the SDK's.</summary>
public abstract class ORNComplianceUIDelegate
{
    public abstract ORNComplianceUIGameObjects WillSetupUIGameObjects();
}

/// <summary>Takes the panel from the game, anew for each request.</summary>
public class CorlaComplianceViewFactory(ORNComplianceUIDelegate uiDelegate) : ComplianceViewFactory
{
    protected override IComplianceView? Make(string name) =>
        GameObjectComponentHelper.TryAttachingScript<ORNCompliancePanelBehaviour>(uiDelegate.WillSetupUIGameObjects().CompliancePanel);
}
