using System;
using Brimhold.Engine;
using Brimhold.Sdk.Panels;
using ORN.Base.Foundation.Extensions.Components;
using ORN.Base.Foundation.UI.Framework;
using ORN.Base.Foundation.UIHelper;

namespace Brimhold.Sdk.Agreement;

/// <summary>A button that the game has placed somewhere and that leads to the player's agreements.</summary>
public class ORNSignedAgreementsEntranceBehaviour : Behaviour, ISignedAgreementsEntranceView
{
    private Action? onClick;
    private SignedAgreementsEntrancePresenter? presenter;

    /// <summary>Takes the place of what the button would do.</summary>
    public void SetClickAction(Action? onClick) => this.onClick = onClick;

    public void UpdateView(SignedAgreementsEntrancePresenter presenter)
    {
        this.presenter = presenter;
        AgreementEntrance.Bind(GameObject, ShowAssignedAgreements);
        AgreementEntrance.Write(GameObject, ORNUIFramework.Instance.GetI18NString("SignedAgreements_Entrance_Tip"));
        ORNUIFramework.Instance.ConvertTexts(GameObject);
    }

    public void ShowAssignedAgreements()
    {
        if (onClick != null)
            onClick();
        else
            presenter?.OnShowAssignedAgreements();
    }
}

/// <summary>The button in the game's settings, with the service's text.</summary>
public class ORNAgreementsEntranceInSettingBehaviour : Behaviour, IAgreementsEntranceInSettingView
{
    private AgreementsEntranceInSettingPresenter? presenter;

    public virtual void UpdateView(AgreementsEntranceInSettingPresenter presenter)
    {
        this.presenter = presenter;
        AgreementEntrance.Bind(GameObject, ShowAssignedAgreements);
        presenter.OnBindData();
        ORNUIFramework.Instance.ConvertTexts(GameObject);
    }

    public virtual void SetText(string txt) => AgreementEntrance.Write(GameObject, txt);
    public virtual void SetActive(bool active) => GameObject.SetActive(active);
    public void ShowAssignedAgreements() => presenter?.OnShowAgreements();
}

internal static class AgreementEntrance
{
    public static void Bind(GameObject entrance, Action clicked)
    {
        UIPrefabLogger.SendEventLog(entrance.Name);
        PanelParts.OnClick(GameObjectComponentHelper.GetAttachedScript<Button>(entrance), clicked);
    }

    public static void Write(GameObject entrance, string? text) =>
        PanelParts.Write(entrance.FindBelow("SignedAgreementsEntrance.Text")?.GetComponent<Text>(), text);
}
