using System;
using Brimhold.Engine;

namespace Brimhold.Sdk.Agreement;

/// <summary>A kind of panel: which buttons it has, and what they do. The back key does the same as the first of them.</summary>
public abstract class CompliancePanelConfigurations
{
    public event Action? OnRealname;

    public event Action? OnConfirm;

    public event Action? OnExitGame;

    public event Action? OnEnterGame;

    public event Action? OnSwitchAccount;

    public virtual TextAnchor MessageTextAnchor => default;
    public string? LeftText => Left?.Text;
    public Action? LeftAction => Left?.Action;
    public string? CenterText => Center?.Text;
    public Action? CenterAction => Center?.Action;
    public string? RightText => Right?.Text;
    public Action? RightAction => Right?.Action;
    public Action? BackAction => LeftAction ?? CenterAction;

    protected virtual Choice? Left => null;
    protected virtual Choice? Center => null;
    protected virtual Choice? Right => null;

    // The law is that of mainland China, and so is the panels' language.
    protected Choice Confirm => new("确定", () => OnConfirm?.Invoke());
    protected Choice ConfirmAndEnter => new("确定", () => OnEnterGame?.Invoke());
    protected Choice EnterGame => new("进入游戏", () => OnEnterGame?.Invoke());
    protected Choice ExitGame => new("退出游戏", () => OnExitGame?.Invoke());
    protected Choice SwitchAccount => new("切换账号", () => OnSwitchAccount?.Invoke());
    protected Choice RealName => new("实名认证", () => OnRealname?.Invoke());

    protected sealed record Choice(string Text, Action Action);
}

/// <summary>A guest can't pay.</summary>
public class GuestInGamePurchaseRestrictionPanel : CompliancePanelConfigurations
{
    protected override Choice Left => Confirm;
    protected override Choice Right => RealName;
}

/// <summary>A guest must say who he is before he plays.</summary>
public class GuestLoginForceRealNamePanel : CompliancePanelConfigurations
{
    protected override Choice Left => ExitGame;
    protected override Choice Right => RealName;
}

/// <summary>A guest may say who he is.</summary>
public class GuestLoginNotificationPanel : CompliancePanelConfigurations
{
    protected override Choice Left => EnterGame;
    protected override Choice Right => RealName;
}

/// <summary>A guest may not play now.</summary>
public class GuestLoginRestrictionPanel : CompliancePanelConfigurations
{
    protected override Choice Left => ExitGame;
    protected override Choice Center => SwitchAccount;
    protected override Choice Right => RealName;
}

/// <inheritdoc/>
public class GuestTimeRestrictedPanel : GuestLoginRestrictionPanel;

/// <summary>A minor can't pay as much.</summary>
public class MinorsInGamePurchaseRestrictionPanel : CompliancePanelConfigurations
{
    protected override Choice Center => Confirm;
}

/// <summary>Tells a minor what holds for him.</summary>
public class MinorsLoginNotificationPanel : CompliancePanelConfigurations
{
    protected override Choice Center => ConfirmAndEnter;
}

/// <summary>A minor may not play now.</summary>
public class MinorsTimeRestrictedPanel : CompliancePanelConfigurations
{
    protected override Choice Left => ExitGame;
    protected override Choice Right => SwitchAccount;
}
