namespace Brimhold.Sdk.Agreement;

/// <summary>How a panel has ended.</summary>
/// <param name="closeGame">The player hasn't signed, so the game is expected to end.</param>
public abstract class BaseAgreementInformingResult(bool closeGame)
{
    public bool CloseGame { get; } = closeGame;
}

/// <inheritdoc/>
public class ORNAgreementInformingNormalPanelResult(bool closeGame) : BaseAgreementInformingResult(closeGame);

/// <inheritdoc/>
public class ORNAgreementInformingEuropePanelResult(bool closeGame) : BaseAgreementInformingResult(closeGame);

/// <inheritdoc/>
public class ORNAgreementInformingKoreaPanelResult(bool closeGame) : BaseAgreementInformingResult(closeGame);
