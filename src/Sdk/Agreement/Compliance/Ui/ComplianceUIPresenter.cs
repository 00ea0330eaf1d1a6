using System;
using Brimhold.Engine;
using ORN.Core.Components;

namespace Brimhold.Sdk.Agreement;

/// <summary>The player may play, under these restrictions. It also comes to one who plays already and has just said who he is.</summary>
public delegate void ORNComplianceListener(ORNComplianceStatus? status, ORNComplianceRestrictions? restrictions);

/// <summary>What a panel needs to know and can do.</summary>
public class ComplianceUIModel(CompliancePanelConfigurations panelConfig)
{
    public CompliancePanelConfigurations PanelConfig { get; } = panelConfig;
    public string? Message { get; set; }
    public Action? SwitchAccountAction { get; set; }

    /// <summary>null ends the program.</summary>
    public Action? ExitGameAction { get; set; }
    public Action? CheckComplianceAction { get; set; }
    public Action<ORNVerificationPanelDelegate>? RealnameVerifyAction { get; set; }
    public ORNComplianceListener? ComplianceListener { get; set; }
    public ORNComplianceStatus? ComplianceStatus { get; set; }
    public ORNComplianceRestrictions? ComplianceRestrictions { get; set; }
}

public interface IComplianceView
{
    void SetPresenter(ComplianceUIPresenter? presenter);
    void ShowUIPanel();
    void SetMessage(string? message, TextAnchor alignment);
    void CloseView();

    /// <summary>Ends the program.</summary>
    void CloseGameView();

    /// <param name="group">The row of buttons to show: 1 for a single one, 2 for two at the sides, 3 for all.</param>
    void UpdateButtonText(int group, string left, string center, string right);
}

/// <summary>Decides what the buttons of a panel do. Once it goes they do nothing, and it goes by itself when another player logs in.</summary>
public class ComplianceUIPresenter : INotificationObserver
{
    private readonly IComplianceView view;
    private readonly ComplianceUIModel model;
    private bool isVerifying;

    public ComplianceUIPresenter(IComplianceView view, ComplianceUIModel model)
    {
        (this.view, this.model) = (view, model);
        var panel = model.PanelConfig;
        panel.OnConfirm += CloseView;
        panel.OnRealname += ShowRealName;
        panel.OnEnterGame += EnterGame;
        panel.OnExitGame += ExitGame;
        panel.OnSwitchAccount += () => model.SwitchAccountAction?.Invoke();
        ComponentManager.NotificationCenterCmpt().AddObserver(NotificationNames.UserIdChanged, this);
    }

    /// <summary>Its panel may show another one's content by now.</summary>
    public bool IsClosed { get; private set; }

    public void OnNotification(ORNNotification notification) => CloseView();

    public void OnBindData()
    {
        var panel = model.PanelConfig;
        view.SetMessage(model.Message, panel.MessageTextAnchor);
        var group = (panel.LeftAction, panel.CenterAction, panel.RightAction) switch
        {
            (null, not null, null) => 1,
            (not null, null, not null) => 2,
            _ => 3,
        };
        view.UpdateButtonText(group, panel.LeftText ?? "", panel.CenterText ?? "", panel.RightText ?? "");
    }

    public void OnLeftClicked() => Do(model.PanelConfig.LeftAction);
    public void OnCenterClicked() => Do(model.PanelConfig.CenterAction);
    public void OnRightClicked() => Do(model.PanelConfig.RightAction);

    /// <returns>whether the key is still free</returns>
    public bool OnBackKey()
    {
        Do(model.PanelConfig.BackAction);
        return model.PanelConfig.BackAction == null;
    }

    public void CloseView()
    {
        if (IsClosed)
            return;
        OnViewClosed();
        view.CloseView();
    }

    /// <summary>The panel goes, whoever has closed it.</summary>
    public void OnViewClosed()
    {
        IsClosed = true;
        ComponentManager.NotificationCenterCmpt().RemoveObserver(NotificationNames.UserIdChanged, this);
    }

    private void Do(Action? action)
    {
        if (!IsClosed)
            action?.Invoke();
    }

    /// <summary>The page may never tell that it has closed, so only this button waits for it.</summary>
    private void ShowRealName()
    {
        if (isVerifying || model.RealnameVerifyAction == null)
            return;
        isVerifying = true;
        model.RealnameVerifyAction(error =>
        {
            isVerifying = false;
            if (IsClosed || error.IsOccurred())
                return;
            CloseView();
            model.CheckComplianceAction?.Invoke();
        });
    }

    private void EnterGame()
    {
        CloseView();
        model.ComplianceListener?.Invoke(model.ComplianceStatus, model.ComplianceRestrictions);
    }

    private void ExitGame()
    {
        CloseView();
        if (model.ExitGameAction != null)
            model.ExitGameAction();
        else
            view.CloseGameView();
    }
}
