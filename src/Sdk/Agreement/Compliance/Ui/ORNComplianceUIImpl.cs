using System;
using Brimhold.Sdk.Payment;
using ORN.Core.Components.Module;
using ORN.Framework;

namespace Brimhold.Sdk.Agreement;

/// <summary>The panels on which the law of mainland China speaks to a player: when he logs in, and when he pays.</summary>
public class ORNComplianceUIImpl : AbstractModuleBase
{
    private readonly ORNComplianceUIController controller;

    public ORNComplianceUIImpl()
    {
        controller = new ORNComplianceUIController(new MarloComplianceViewFactory(), (status, restrictions) => ComplianceListener?.Invoke(status, restrictions));
        controller.SwitchAccountAction.SetCodeDefaultValue(() => ModulesManager.ShareInstance().GetAccountUI().ShowAccountSwitchPanel());
    }

    public ORNComplianceListener? ComplianceListener { get; set; }

    /// <summary>The game's own way to another account.</summary>
    public Action? SwitchAccountAction
    {
        set => controller.SwitchAccountAction.SetUserCustomerValue(value);
    }

    public override void Destroy() => controller.End();

    /// <summary>For each login. <see cref="ComplianceListener"/> hears when the player may play.</summary>
    /// <inheritdoc cref="ORNCompliance.Check"/>
    public void CheckCompliance() => controller.OnCheckCompliance();

    /// <summary>Tells the player which limit has kept him from paying.</summary>
    public virtual void ShowPurchaseRestrictionPanel(ORNPurchaseRestrictionRuleImposedOn? ruleImposedOn) =>
        controller.GetPurchaseRestrictionPanel(ruleImposedOn)?.ShowUIPanel();
}
