/*
 * Opens the agreement panels on demand, outside the usual login flow. Panels pairs each name in
 * the table with an action that builds a new workshop on the given root and runs the entry.
 * Entries without "SDK:" use the game's behaviours, either through the factory, which calls back
 * into WillSetupUIGameObjects for its objects, or by attaching them here; the "SDK:" entries go
 * through Open and the Marlo containers. Both kinds share the models built from the texts, and the
 * services come from ModulesManager, not from doubles.
 */
using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using ORN.Base.Foundation.ORNObject;
using ORN.Base.Foundation.UI.Framework;
using ORN.Framework;

namespace Brimhold.Sdk.Agreement;

/// <summary>
/// All agreement panels for the developers' console, in both looks, with texts of the workshop's language. What is signed or withdrawn there
/// counts for the player who is logged in, and whoever refuses leaves the game.
/// </summary>
internal sealed class AgreementPanelWorkshop(GameObject root) : ORNAgreementSigningUIDelegate
{
    private const string Templates = "ORNSDK/Prefabs/AgreementSigning/";

    /// <summary>
    /// The type of the model picks the factory's overload: ToChoose leads to the presenter for the
    /// start, ToChange to the one for the settings, though both use the same Europe panel. An entry
    /// whose view comes back null shows nothing.
    /// </summary>
    private static readonly (string Name, Action<AgreementPanelWorkshop> Show)[] pages =
    [
        ("Sign", workshop => workshop.Factory.AgreementsInformingView(workshop.ToSign)?.ShowUIPanel()),
        ("Choose and sign", workshop => workshop.Factory.AgreementsInformingEuropeView(workshop.ToChoose)?.ShowUIPanel()),
        ("Choices in the settings", workshop => workshop.Factory.AgreementsInformingEuropeView(workshop.ToChange)?.ShowUIPanel()),
        ("Tell one's age and sign", workshop => workshop.Factory.AgreementsInformingKoreaView(workshop.ToTellAge)?.ShowUIPanel()),
        ("Agreements", workshop => workshop.OpenEntrance()),
        ("Withdraw", workshop => workshop.OpenTermination()),
        ("SDK: Sign", workshop => Open("AgreementSigningDialog", container => container.AgreementInformingPanel,
            panel => panel.SetPresenter(new NormalAgreementInformingPresenterV2(panel, workshop.ToSign)))),
        ("SDK: Choose and sign", workshop => Open("AgreementSigningEuropeDialog", container => container.EuropeAgreementInformingPanel,
            panel => panel.SetPresenter(new EuropeAgreementInformingNonSettingPresenter(panel, workshop.ToChoose)))),
        ("SDK: Choices in the settings", workshop => Open("AgreementSigningEuropeDialog", container => container.EuropeAgreementInformingPanel,
            panel => panel.SetPresenter(new EuropeAgreementInformingSettingPresenter(panel, workshop.ToChange)))),
        ("SDK: Tell one's age and sign", workshop => Open("AgreementSigningKoreaDialog", container => container.KoreaAgreementInformingPanel,
            panel => panel.SetPresenter(new KoreaAgreementInformingPresenterV2(panel, workshop.ToTellAge)))),
        ("SDK: Agreements", workshop => Open("AgreementSignListDialog", container => container.AgreementListingPanel,
            panel => panel.SetPresenter(new AgreementListPresenter(panel, workshop.ToRead)))),
        ("SDK: Withdraw", workshop => workshop.OpenMarloTermination()),
    ];

    /// <summary>
    /// Read once for each workshop, and Panels makes a workshop whenever an entry is run, so a
    /// change of language counts from the next opening. If the asset is missing, Parse is given
    /// null.
    /// </summary>
    private readonly ORNJObjectSafe texts = ORNJObjectSafe.Parse(
        BuiltIn.Load<TextAsset>($"ORNSDK/i18n_YellowG/{ORNUIFramework.Instance.GetCurrentLanguage()}/agreements")?.Text);

    private static ORNAgreementSigningImpl Service => ModulesManager.ShareInstance().GetAgreementSigning();

    private static ORNAgreementSigningUIImpl Pages => ModulesManager.ShareInstance().GetAgreementSigningUIV2();

    /// <summary>
    /// Passes this workshop as the delegate, so the factory gets its panels from
    /// WillSetupUIGameObjects below.
    /// </summary>
    private CorlaAgreementViewFactory Factory => new(this);

    /// <summary>
    /// Evaluated at each read. ToChoose reads it twice, once for SigningStatus and once for
    /// Options.
    /// </summary>
    private ORNAgreementSigningStatus Status => new AgreementSigningServiceV2().CreateStatusFromResponse(texts);

    private NormalAgreementInformingModelV2 ToSign => new() { Service = Service, Status = Status, OnAgreementClickAction = Pages.OnShowAgreement };

    private EuropeAgreementInformingNonSettingModel ToChoose => new()
    {
        Service = Service,
        SigningStatus = Status,
        Options = Status.AgreementSigningOptions,
        AgreementClickedAction = Pages.OnShowAgreement,
    };

    /// <summary>
    /// Differs from ToChoose in its source: the file is built for the settings from the same texts
    /// and wrapped in SigningSetting, while the options still come from Status.
    /// </summary>
    private EuropeAgreementInformingSettingModel ToChange => new()
    {
        Service = Service,
        SigningSetting = new() { AgreementSigningFile = ORNAgreementSigningFile.CreateAgreementSigningFileForSettingV2(texts) },
        Options = Status.AgreementSigningOptions,
        AgreementClickedAction = Pages.OnShowAgreement,
    };

    private KoreaAgreementInformingModelV2 ToTellAge => new()
    {
        Service = Service,
        Status = Status,
        OpenUrlAction = Pages.OnOpenUrl,
        ShowGuardianVerificationPanelAction = Pages.ShowGuardianVerificationPanel,
    };

    private AgreementListModel ToRead => new()
    {
        Agreements = new() { Agreements = ORNAgreement.CreateAgreements(texts) },
        OnAgreementClickedAction = Pages.OnShowAgreement,
    };

    /// <param name="root">Where the panels are to be drawn.</param>
    public static IEnumerable<(string Name, Action Show)> Panels(Func<GameObject> root) =>
        pages.Select(page => (page.Name, (Action)(() => page.Show(new AgreementPanelWorkshop(root())))));

    /// <summary>
    /// The factory calls this for each view it makes and then picks one member, so each call places
    /// new copies. Members not set here stay null; the entrance and the termination panels are
    /// placed by OpenEntrance and OpenTermination instead.
    /// </summary>
    public override ORNAgreementUIGameObjects? WillSetupUIGameObjects() => new ORNAgreementUIGameObjects
    {
        AgreementInformingPanel = Place("AgreementSigningDialog"),
        AgreementInformingEuropePanel = Place("AgreementSigningEuropeDialog"),
        AgreementInformingKoreaPanel = Place("AgreementSigningKoreaDialog"),
        SignedAgreementsPanel = Place("AgreementSignListDialog"),
    };

    /// <summary>
    /// Loads a container by its template's name, has part pick the panel inside it, and lets
    /// present give that panel its presenter. "AgreementSigningDialog", for example, becomes
    /// "ORNSDK/Prefabs/AgreementSigning/AgreementSigningDialogYellowG". If the container or the
    /// panel is null, present isn't called and nothing is shown.
    /// </summary>
    private static void Open<T>(string template, Func<MarloAgreementSigningUIContainerBehaviour, T?> part, Action<T> present) where T : ORNUIModuleSubPanelBehaviour
    {
        var container = ORNUILoader.InstantiateUIPrefab<MarloAgreementSigningUIContainerBehaviour>($"{Templates}{template}YellowG");
        if (container == null || part(container) is not { } panel)
            return;
        // The presenter comes before the two calls that show, so that it is in place when the
        // panel appears. The container is shown as well as the panel within it.
        present(panel);
        container.ShowUIPanel();
        panel.ShowUIPanel();
    }

    private void OpenList() => Factory.SignedAgreementsView(ToRead)?.ShowUIPanel();

    /// <summary>The game's own button, which goes once it has been used.</summary>
    private void OpenEntrance()
    {
        var button = Place("SignedAgreementsEntrance");
        // Makes the button visible whatever state its template was saved in.
        button.SetActive(true);
        var entrance = button.AddComponent<ORNSignedAgreementsEntranceBehaviour>();
        // The action captures the button so that it can destroy it before the list opens.
        entrance.UpdateView(new SignedAgreementsEntrancePresenter(new SignedAgreementsEntranceModel(() =>
        {
            EngineObject.Destroy(button);
            OpenList();
        })));
    }

    private void OpenTermination()
    {
        var panel = Attach<ORNTerminationBehaviour>("AgreementSignedDialog");
        // The question is not built with the panel. It is attached only when the model's
        // NeedConfirmAction is called, with the alert to show and the action that carries on with
        // the withdrawal.
        panel.SetPresenter(new AgreementTerminationUIPresenter(panel, ToWithdraw((alert, goOn) =>
        {
            var question = Attach<ORNTerminationConfirmingBehaviour>("AgreementSignedConfirmDialog");
            question.SetPresenter(new AgreementTerminationConfirmUIPresenter(question, new() { TerminationAlert = alert, TerminationAction = goOn }));
            question.ShowUIPanel();
        })));
        panel.ShowUIPanel();
    }

    /// <summary>
    /// Takes the same two steps as OpenTermination and shares its model, but gets both panels from
    /// containers. Open shows them itself, so there is no ShowUIPanel call here.
    /// </summary>
    private void OpenMarloTermination() => Open("AgreementSignedDialog", container => container.AgreementTerminationPanel,
        panel => panel.SetPresenter(new AgreementTerminationUIPresenter(panel, ToWithdraw((alert, goOn) =>
            Open("AgreementSignedConfirmDialog", container => container.AgreementTerminationConfirmPanel,
                question => question.SetPresenter(new AgreementTerminationConfirmUIPresenter(question, new() { TerminationAlert = alert, TerminationAction = goOn })))))));

    /// <summary>
    /// Builds the model for both withdrawal panels; confirm is the only part that differs, as it
    /// decides which kind of question appears.
    /// </summary>
    private AgreementTerminationUIModel ToWithdraw(Action<ORNAgreementTerminationAlert?, Action> confirm)
    {
        // Text("title") asks for "withdrawal.title", and null is the default for a missing entry.
        string? Text(string name) => texts.GetFiled<string>("withdrawal." + name, null);
        var file = new ORNAgreementSigningFile
        {
            LocalizedTitle = Text("title"),
            LocalizedCaption = Text("content"),
            LocalizedActionSign = Text("keep"),
            LocalizedActionRefuse = Text("withdraw"),
        };
        file.SetAgreements(ORNAgreement.CreateAgreements(texts));
        return new AgreementTerminationUIModel
        {
            Service = Service,
            Agreements = file,
            TerminationAlert = new(Text("alertTitle"), Text("alertContent"), Text("dismiss"), Text("terminate")),
            AgreementClickedAction = Pages.OnShowAgreement,
            NeedConfirmAction = confirm,
        };
    }

    /// <summary>
    /// Adds the behaviour to the child named after the template, not to the copy itself:
    /// "AgreementSignedDialog" must hold "AgreementSignedDialogRoot". A template without that child
    /// fails here.
    /// </summary>
    private T Attach<T>(string template) where T : Component => Place(template).Transform.Find(template + "Root")!.GameObject.AddComponent<T>();

    private GameObject Place(string template)
    {
        // The copy goes below the workshop's root object, and a missing template is not tolerated.
        var made = EngineObject.Copy(BuiltIn.Load<GameObject>($"{Templates}{template}YellowG")!, root.Transform);
        // Web pages, waiting signs and errors lie above.
        made.Transform.SetAsFirstSibling();
        return made;
    }
}
