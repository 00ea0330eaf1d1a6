/*
 * Turns the game's own panel objects into working views. Each request asks the delegate for its
 * objects, lets Make attach the matching behaviour to the named child, sets a presenter built from
 * the model, and then tells the delegate that the behaviour is ready. The factory keeps no view,
 * and showing it is left to the caller. A missing delegate, panel or child ends in null.
 */
using Brimhold.Engine;
using ORN.Base.Foundation.UIHelper;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Agreement;

/// <summary>Where the panels come from. null stands for one that can't be shown.</summary>
public interface IAgreementSigningViewFactory
{
    INormalAgreementInformingView? AgreementsInformingView(NormalAgreementInformingModelV2 model);
    IEuropeAgreementInformingView? AgreementsInformingEuropeView(EuropeAgreementInformingSettingModel model);
    IEuropeAgreementInformingView? AgreementsInformingEuropeView(EuropeAgreementInformingNonSettingModel model);
    IKoreaAgreementInformingView? AgreementsInformingKoreaView(KoreaAgreementInformingModelV2 model);
    IAgreementListView? SignedAgreementsView(AgreementListModel model);
}

/// <summary>Takes the panels from the game, anew for each request.</summary>
public class CorlaAgreementViewFactory(ORNAgreementSigningUIDelegate? agreementSigningUiDelegate) : IAgreementSigningViewFactory
{
    private const string TAG = "CorlaAgreementViewFactory", NotReady = "agreementSigningDialogsDelegate UI not ready.";

    public INormalAgreementInformingView? AgreementsInformingView(NormalAgreementInformingModelV2 model)
    {
        if (Make<ORNInformingBehaviour>(Objects(NotReady)?.AgreementInformingPanel, "AgreementSigningDialogRoot", "AgreementsInformingPanel == null") is not { } view)
            return null;
        view.SetPresenter(new NormalAgreementInformingPresenterV2(view, model));
        // Told only after SetPresenter, so the game's hook receives a behaviour that already has
        // its presenter. The static type of the view chooses the overload.
        agreementSigningUiDelegate?.DidSetUpSignedAgreementsObject(view);
        return view;
    }

    /// <summary>
    /// The two Europe overloads share panel and behaviour; only the presenter differs, and with it
    /// whether the panel works for the settings or for the start.
    /// </summary>
    public IEuropeAgreementInformingView? AgreementsInformingEuropeView(EuropeAgreementInformingSettingModel model) =>
        MakeEurope() is { } view ? Present(view, new EuropeAgreementInformingSettingPresenter(view, model)) : null;

    public IEuropeAgreementInformingView? AgreementsInformingEuropeView(EuropeAgreementInformingNonSettingModel model) =>
        MakeEurope() is { } view ? Present(view, new EuropeAgreementInformingNonSettingPresenter(view, model)) : null;

    public IKoreaAgreementInformingView? AgreementsInformingKoreaView(KoreaAgreementInformingModelV2 model)
    {
        if (Make<ORNInformingKoreaBehaviour>(Objects(NotReady)?.AgreementInformingKoreaPanel, KoreaPanelParts.Root, NotReady) is not { } view)
            return null;
        view.SetPresenter(new KoreaAgreementInformingPresenterV2(view, model));
        agreementSigningUiDelegate?.DidSetUpSignedAgreementsObject(view);
        return view;
    }

    public IAgreementListView? SignedAgreementsView(AgreementListModel model)
    {
        // Passing null to Objects means that a game without an interface causes no error entry
        // here, only the debug line from Make.
        if (Make<ORNSignedAgreementsBehaviour>(Objects(null)?.SignedAgreementsPanel, "AgreementSignListDialogRoot", "SignedAgreementsPanel == null") is not { } view)
            return null;
        view.SetPresenter(new AgreementListPresenter(view, model));
        agreementSigningUiDelegate?.DidSetUpInformingObject(view);
        return view;
    }

    private ORNInformingEuropeBehaviour? MakeEurope() =>
        Make<ORNInformingEuropeBehaviour>(Objects("Europe " + NotReady)?.AgreementInformingEuropePanel, EuropePanelParts.Root, "AgreementsInformingEuropeView == NULL");

    /// <summary>
    /// Takes the behaviour's own type rather than the interface, because the delegate's overloads
    /// are told apart by it.
    /// </summary>
    private IEuropeAgreementInformingView Present(ORNInformingEuropeBehaviour view, IEuropeAgreementInformingPresenter presenter)
    {
        view.SetPresenter(presenter);
        agreementSigningUiDelegate?.DidSetUpSignedAgreementsObject(view);
        return view;
    }

    /// <param name="complaint">For the log when the game has no interface yet.</param>
    private ORNAgreementUIGameObjects? Objects(string? complaint)
    {
        // Without a delegate the result is null too, just as when the delegate has no interface
        // yet. The callers pass that on through "?.", so Make gets a null panel and logs its own
        // complaint as well.
        var objects = agreementSigningUiDelegate?.WillSetupUIGameObjects();
        if (objects == null && complaint != null)
            UniformLogger.Error(TAG, complaint);
        return objects;
    }

    /// <summary>
    /// root names the child that carries the behaviour, such as "AgreementSigningDialogRoot". The
    /// complaint is the same whether the panel or that child is missing.
    /// </summary>
    private static T? Make<T>(GameObject? panel, string root, string complaint) where T : Component
    {
        if (panel && panel.Transform.Find(root) is { } found)
            return GameObjectComponentHelper.TryAttachingScript<T>(found);
        UniformLogger.Debug(TAG, complaint);
        return null;
    }
}
