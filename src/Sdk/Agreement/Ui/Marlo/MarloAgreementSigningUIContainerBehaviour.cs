using System;
using Brimhold.Engine;
using Brimhold.Sdk.Panels;
using ORN.Base.Foundation.UI.Framework;
using ORN.Base.Foundation.UIHelper;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Agreement;

/// <summary>Holds one agreement panel in the SDK's own look, hands it the back key, and closes with it. Which one it is, the first that is asked for decides.</summary>
public class MarloAgreementSigningUIContainerBehaviour : ORNUIModuleBaseBehaviour, ORNSDKBehaviourLifecycleListener
{
    private const string TAG = "MarloAgreementSigningUIContainerBehaviour";

    private ORNUIModuleSubPanelBehaviour? child;
    private GameObject? childRootObject;

    // Each of these readies its panel to be shown, and so hides it.
    public ORNMarloAgreementInformingPanelBehaviour? AgreementInformingPanel
    {
        get
        {
            UniformLogger.Debug(TAG, "ShowInformingPanel");
            return Host<ORNMarloAgreementInformingPanelBehaviour>(ORNMarloAgreementInformingPanelBehaviour.RootNodeName);
        }
    }

    public ORNMarloAgreementInformingEuropePanelBehaviour? EuropeAgreementInformingPanel =>
        Host<ORNMarloAgreementInformingEuropePanelBehaviour>(ORNMarloAgreementInformingEuropePanelBehaviour.RootNodeName);

    public ORNMarloAgreementInformingKoreaPanelBehaviour? KoreaAgreementInformingPanel =>
        Host<ORNMarloAgreementInformingKoreaPanelBehaviour>(ORNMarloAgreementInformingKoreaPanelBehaviour.RootNodeName);

    public ORNMarloAgreementListingPanelBehaviour? AgreementListingPanel =>
        Host<ORNMarloAgreementListingPanelBehaviour>(ORNMarloAgreementListingPanelBehaviour.RootNodeName);

    public ORNMarloAgreementTerminationPanelBehaviour? AgreementTerminationPanel =>
        Host<ORNMarloAgreementTerminationPanelBehaviour>(ORNMarloAgreementTerminationPanelBehaviour.RootNodeName);

    public ORNMarloAgreementTerminationConfirmPanelBehaviour? AgreementTerminationConfirmPanel =>
        Host<ORNMarloAgreementTerminationConfirmPanelBehaviour>(ORNMarloAgreementTerminationConfirmPanelBehaviour.RootNodeName);

    public override ORNUIPriority GetUIPriority() => ORNUIPriority.Priority;

    public override ORNBackKeyHandler? GetUIBackKeyHandler() => child ? () => child.OnBackKey() : null;

    public void UIModulePreparing(ORNBaseBehaviour behaviour, Type typeOfBehaviour)
    {
    }

    public void UIModuleShown(ORNBaseBehaviour behaviour, Type typeOfBehaviour)
    {
    }

    public void UIModuleClosed(ORNBaseBehaviour behaviour, Type typeOfBehaviour)
    {
        if (child && behaviour == child)
            CloseUIPanel();
    }

    /// <summary>It hears of its panel only while it is open itself.</summary>
    protected override void OnBindObject() => ORNUIModuleManager.Instance.AddLifecycleListener(this);

    protected override void OnBindData()
    {
    }

    /// <summary>Also when the object is destroyed.</summary>
    protected override void OnClosed() => ORNUIModuleManager.Instance.RemoveLifecycleListener(this);

    private T? Host<T>(string rootNodeName) where T : ORNUIModuleSubPanelBehaviour
    {
        childRootObject = BindGameObject(childRootObject, rootNodeName);
        childRootObject?.SetActive(false);
        var panel = GameObjectComponentHelper.TryAttachingScript<T>(childRootObject);
        child = panel;
        return panel;
    }
}
