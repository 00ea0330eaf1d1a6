using Brimhold.Engine;
using Brimhold.Sdk.Agreement;
using ORN.Base.Foundation.UI.Framework;

namespace Plateform;

/// <summary>Gives the SDK the game's panels for agreements, and lets the back key close them.</summary>
[HiddenFromScripts]
public class DemoAgreementSigningUIDelegateImpl : ORNAgreementSigningUIDelegate
{
    public override ORNAgreementUIGameObjects? WillSetupUIGameObjects()
    {
        var panels = TivUICreater.Instance;
        var entrance = Place(panels.SignedAgreementsEntrance);
        return new ORNAgreementUIGameObjects(
            Place(panels.AgreementSignedConfirmDialog),
            Place(panels.AgreementSignedDialog),
            Place(panels.AgreementSignListDialog),
            Place(panels.AgreementSigningDialog),
            Place(panels.AgreementSigningKorea),
            Place(panels.AgreementSigningEurope),
            entrance,
            entrance);
    }

    public override void DidSetUpTerminationConfirmingObject(ORNTerminationConfirmingBehaviour behaviour) =>
        Follow(behaviour, "CustomAgreementSignedDisagreeConfirmDialog");

    public override void DidSetUpTerminationObject(ORNTerminationBehaviour behaviour) => Follow(behaviour, "CustomAgreementSignedDisagreeDialog");

    public override void DidSetUpSignedAgreementsObject(ORNInformingBehaviour behaviour) => Follow(behaviour, "CustomAgreementSigningListDialog");

    public override void DidSetUpSignedAgreementsObject(ORNInformingKoreaBehaviour behaviour) => Follow(behaviour, "CustomAgreementSigningKoreaDialog");

    public override void DidSetUpSignedAgreementsObject(ORNInformingEuropeBehaviour behaviour) => Follow(behaviour, "CustomAgreementSigningEuropeDialog");

    public override void DidSetUpInformingObject(ORNSignedAgreementsBehaviour behaviour) => Follow(behaviour, "CustomAgreementSigningAgreeDialog");

    private static GameObject? Place(GameObject? panel)
    {
        TivUICreater.TrySetTivUIAsParent(panel, true);
        return panel;
    }

    private static void Follow(ORNBaseMonoBehaviour behaviour, string name) => behaviour.SetLifeCycle(new PanelLifeCycle(behaviour, name));

    private sealed class PanelLifeCycle(ORNBaseMonoBehaviour behaviour, string name) : ORNBehaviourLifeCycleInterface
    {
        public void OnPrepared() => ORNLog.Debug(name + " OnPrepared");

        public void OnShow()
        {
            ORNLog.Debug(name + " OnShow");
            TivGlobalMonoBehaviour.ShareInstance()?.AddCommonMonoBehaviour(behaviour);
        }

        public void OnDismiss() => ORNLog.Debug(name + " OnDismiss");
    }
}
