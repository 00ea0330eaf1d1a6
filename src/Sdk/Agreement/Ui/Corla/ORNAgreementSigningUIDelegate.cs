using Brimhold.Engine;

namespace Brimhold.Sdk.Agreement;

/// <summary>The game's own panels for agreements. Each holds an object with its panel's name.</summary>
public record struct ORNAgreementUIGameObjects(
    GameObject? TerminationConfirmingPanel,
    GameObject? TerminationPanel,
    GameObject? SignedAgreementsPanel,
    GameObject? AgreementInformingPanel,
    GameObject? AgreementInformingKoreaPanel,
    GameObject? AgreementInformingEuropePanel,
    GameObject? SignedAgreementsEntrance,
    GameObject? AgreementsEntranceInSettting);

/// <summary>Supplies the game's own panels, and hears when each has got its behaviour. The names don't follow the panels: their types do.</summary>
public abstract class ORNAgreementSigningUIDelegate
{
    /// <returns>null while the game has no interface</returns>
    public abstract ORNAgreementUIGameObjects? WillSetupUIGameObjects();

    public virtual void DidSetUpTerminationConfirmingObject(ORNTerminationConfirmingBehaviour behaviour)
    {
    }

    public virtual void DidSetUpTerminationObject(ORNTerminationBehaviour behaviour)
    {
    }

    public virtual void DidSetUpSignedAgreementsObject(ORNInformingBehaviour behaviour)
    {
    }

    public virtual void DidSetUpSignedAgreementsObject(ORNInformingKoreaBehaviour behaviour)
    {
    }

    public virtual void DidSetUpSignedAgreementsObject(ORNInformingEuropeBehaviour behaviour)
    {
    }

    public virtual void DidSetUpInformingObject(ORNSignedAgreementsBehaviour behaviour)
    {
    }
}
