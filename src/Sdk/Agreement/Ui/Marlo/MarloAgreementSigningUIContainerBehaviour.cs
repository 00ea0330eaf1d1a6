using ORN.Base.Foundation.UI.Framework;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Agreement;

/// <summary>Holds one agreement panel in the SDK's own look.</summary>
public class MarloAgreementSigningUIContainerBehaviour : SubPanelContainer
{
    private const string TAG = "MarloAgreementSigningUIContainerBehaviour";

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
}
