using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Realm.Services;
using Brimhold.Sdk.Agreement;
using Brimhold.Sdk.Tests.Foundation.Ui;
using ORN.Base.Foundation.UI.Framework;
using ORN.Core;
using ORN.Core.Error;
using ORN.Core.UI;
using ORN.Framework;

namespace Brimhold.Sdk.Tests.Agreement.Ui;

/// <summary>A player before the panels that the game brings along, with hands that touch them.</summary>
internal sealed class AgreementPanelStage : ORNAgreementSigningUIDelegate, IDisposable, ORNAgreementSigningCallbackV2, ORNShowAssignedAgreementsCallback
{
    private const string Templates = "ORNSDK/Prefabs/AgreementSigning/";

    private readonly Dictionary<string, GameObject> placed = [];
    private readonly PanelStage panels;

    private float waited;

    public AgreementPanelStage(RealmRegion region, string language = "en", int width = 720, int height = 1280, bool isLoggedIn = false)
    {
        Agreements = PanelStage.IsSeen ? new AgreementStage(width, height) : new AgreementStage();
        Agreements.Service.Region = region;
        var ui = new UiStage(Agreements.Account.Kernel.Stage);
        if (isLoggedIn)
            Agreements.Account.Start();
        else
            Agreements.Account.Kernel.Initialize();
        ORNSDKContext.GetNowTimeStampMillisecondAction = () => DateTimeOffset.UtcNow.ToUnixTimeMilliseconds() + (long)(waited * 1000);
        panels = new PanelStage(ui, language);
        Ui.SetAsCorla(this);
    }

    public AgreementStage Agreements { get; }

    /// <summary>What the game has heard.</summary>
    public List<string> Heard { get; } = [];

    public static ORNAgreementSigningUIImpl Ui => ModulesManager.ShareInstance().GetAgreementSigningUIV2();

    public void Dispose() => Agreements.Dispose();

    /// <summary>Asks what there is to sign, and waits for the panel.</summary>
    public void Check()
    {
        Ui.CheckAgreementsPendingSigning(null, this);
        Await();
    }

    /// <summary>Waits until the game has heard something.</summary>
    public void Await()
    {
        Agreements.Account.Kernel.Stage.Until(() => Heard.Count > 0);
        Seconds(0.4f);
    }

    /// <summary>Until the player need not wait any more.</summary>
    public void AwaitRest()
    {
        Agreements.Account.Kernel.Stage.Until(() => !GameObject.FindAll<ORNCommonLoadingDialog>().Any(dialog => dialog.IsActiveAndEnabled));
        Seconds(0.4f);
    }

    public string Take()
    {
        var all = string.Join(", ", Heard);
        Heard.Clear();
        return all;
    }

    public void Seconds(float seconds) => panels.Seconds(seconds);
    public void Picture(string name) => panels.Picture(name);
    public void Touch(string name) => panels.Touch(name);
    public void Touch(GameObject target) => panels.Touch(target);

    /// <summary>Waits for a web page, and touches the link to that address on it.</summary>
    /// <param name="address">A part of it; null only reads the page.</param>
    public void FollowLink(string? address)
    {
        var stage = Agreements.Account.Kernel.Stage;
        stage.Until(() => Page().Length > 0);
        Seconds(0.4f);
        if (address == null)
            return;
        var (text, name) = Page().SelectMany(label => label.Links.Select(link => (label, link.name))).First(link => link.name.Contains(address));
        text.onHrefClick.Raise(name);
        stage.Until(() => Page().All(label => label != text));
        Seconds(0.4f);

        static ORNHyperlinkText[] Page() => GameObject.Find("ORNCommonBrower.Browser.GUI")?.GetComponentsInChildren<ORNHyperlinkText>() ?? [];
    }

    /// <summary>Touches, and waits until a second touch would count.</summary>
    public void TouchOnce(string name)
    {
        panels.Touch(name);
        Seconds(0.4f);
        waited += 2;
    }

    /// <summary>Those that can be seen.</summary>
    public static T[] All<T>(string name) where T : Component => [.. GameObject.FindAll<T>().Where(part => part.Name == name && part.GameObject.ActiveInHierarchy)];

    public override ORNAgreementUIGameObjects? WillSetupUIGameObjects() => new ORNAgreementUIGameObjects(
        Place("AgreementSignedConfirmDialog"), Place("AgreementSignedDialog"), Place("AgreementSignListDialog"), Place("AgreementSigningDialog"),
        Place("AgreementSigningKoreaDialog"), Place("AgreementSigningEuropeDialog"), Place("SignedAgreementsEntrance"), Place("SignedAgreementsEntrance"));

    void ORNAgreementSigningCallbackV2.OnShowAgreementsToSign(ORNAgreementSigningStatus? status, List<string>? agree, List<string>? disagree) => Heard.Add("shown");

    void ORNAgreementSigningCallbackV2.OnSigningFinished(ORNError error, ORNAgreementSigningStatus? status, List<string>? agree, List<string>? disagree) =>
        Hear("signed", error, agree, disagree);

    void ORNAgreementSigningCallbackV2.OnSignedInThePast(ORNError error, ORNAgreementSigningStatus? status, List<string>? agree, List<string>? disagree) =>
        Heard.Add("past");

    void ORNShowAssignedAgreementsCallback.OnShowAssignedAgreements(ORNAgreementSigningInSetting? inSetting) => Heard.Add("shown");

    void ORNShowAssignedAgreementsCallback.OnSigningFinished(ORNError error, ORNAgreementSigningInSetting? inSetting, List<string>? agree, List<string>? disagree) =>
        Hear("saved", error, agree, disagree);

    private void Hear(string what, ORNError error, List<string>? agree, List<string>? disagree) =>
        Heard.Add($"{what} {error.GetCode()} +{string.Join('+', agree ?? [])} -{string.Join('-', disagree ?? [])}");

    private GameObject Place(string name)
    {
        if (!placed.TryGetValue(name, out var panel))
            placed[name] = panel = EngineObject.Copy(BuiltIn.Load<GameObject>($"{Templates}{name}YellowG")!, GameObject.Find("Canvas")!.Transform);
        // Below web pages.
        panel.Transform.SetAsFirstSibling();
        return panel;
    }
}
