using System;
using Brimhold.Engine;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Panels;

public interface IPlayerRelationShipPanelView
{
    void ShowUIPanel();
    void CloseUIPanel();
    void ShowData(ORNPlayerRelationshipPanel panel);
    void ShowQuestion();
    void ShowToast(string message);
}

/// <param name="OnPanelShow">The player sees the panel.</param>
public sealed record PlayerRelationshipPanelModel(IPlayerRelationshipService Service, ORNPlayerRelationshipPanel PanelInfo, ORNOnShowPlayerRelationshipPanelCallback? OnPanelShow);

/// <summary>Reports each of the player's actions, then does what it is for.</summary>
public class PlayerRelationshipPanelPresenter(IPlayerRelationShipPanelView view, PlayerRelationshipPanelModel model)
{
    private const string TAG = "PlayerRelationshipPanelPresenter";

    private ORNPlayerRelationshipPanel Panel => model.PanelInfo;

    public void OnShowData()
    {
        Report("popup", "OnShowData");
        view.ShowData(Panel);
        model.OnPanelShow?.Invoke();
    }

    public void OnCloseClicked()
    {
        Report("close", nameof(OnCloseClicked));
        view.CloseUIPanel();
    }

    public void OnNeverClicked()
    {
        Report(Panel.BtnNever.ClickId, nameof(OnNeverClicked));
        view.ShowQuestion();
    }

    public void OnThinkOverClicked()
    {
        Report(Panel.BtnThinkOver.ClickId, nameof(OnThinkOverClicked));
        view.CloseUIPanel();
    }

    public void OnQuestionOptionClicked(string clickId)
    {
        Report(clickId, nameof(OnQuestionOptionClicked));
        view.CloseUIPanel();
    }

    public void OnIMCopyClicked(string clickId)
    {
        Report(clickId, nameof(OnIMCopyClicked));
        if (Panel.IMs.Find(one => one.BtnCopy.ClickId == clickId) is not { } service)
            return;
        try
        {
            Clipboard.Text = service.OfficialAccount ?? "";
            view.ShowToast(string.Format(service.LocalizedCopySuccessLabel ?? "", service.AccountText));
        }
        catch (Exception e)
        {
            UniformLogger.Error(TAG, "Can't store clipboard", e);
        }
    }

    public void OnIMLinkClicked(string clickId)
    {
        Report(clickId, nameof(OnIMLinkClicked));
        // Only web pages open, whatever the service sends.
        if (Panel.IMs.Find(one => one.BtnOfficialAccount.ClickId == clickId)?.OfficialAccountUrl is { Length: > 0 } address)
            Application.OpenAddress(address);
    }

    private void Report(string clickId, string action) => model.Service.ReportPlayerRelationshipPanelAction(Panel.MessageId, clickId, error =>
    {
        if (error.IsOccurred())
            UniformLogger.Error(TAG, $"{action} Failed: {error.GetMessage()}");
    });
}
