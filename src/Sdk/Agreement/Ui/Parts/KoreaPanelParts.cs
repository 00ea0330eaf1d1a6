/*
 * Runs what both looks of the signing panel share: two age toggles, a list of policy boxes, one
 * box for everything and the sign button. Prepare resets the ages and the box for everything;
 * Write then fills in the texts, builds the policy boxes and sets the button. After that a changed
 * policy box calls UpdateAgreeButtonState, and the box for everything calls
 * ChangePolicyCheckboxState; both end in UpdateAgreeButton. The choices aren't stored here but
 * read from the toggles when they are needed.
 */
using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using ORN.Base.Foundation.Extensions.Components;
using ORN.Base.Foundation.UI.Framework;

namespace Brimhold.Sdk.Agreement;

/// <summary>
/// What both looks of the panel do on which a player says how old he is: they keep the button to sign and the box for everything in step
/// with the other boxes.
/// </summary>
/// <param name="load">Loads the pictures that the other two name.</param>
/// <param name="ageBackground">What lies behind an age, chosen or not.</param>
internal sealed class KoreaPanelParts(
    GameObject panel, Func<string, Sprite?> load, Func<bool, string> ageBackground, Func<ORNButtonStyle> signStyle, Func<bool> isYellow)
{
    public const string Root = "AgreementSigningDialogKoreaRoot", Names = "AgreementSigningDialogKorea.";
    public const string Above = "AboveAdolescence", Child = "Childhood";

    private readonly PolicyCheckboxes boxes = new(Names);

    private Toggle? ForAll => Find<Toggle>("All.PolicyCheckbox");
    private bool HasAge => IsChosen(Above) || IsChosen(Child);
    /// <summary>
    /// Only options whose required is 1 count, so a list with none of them, or an empty one,
    /// passes.
    /// </summary>
    private bool HasAgreedAllRequired => boxes.All.All(pair => pair.Option.required != 1 || pair.Box.IsOn);

    /// <summary>Nothing is chosen yet.</summary>
    public void Prepare(Action<bool> aboveChanged, Action<bool> childChanged)
    {
        if (Find<Text>("Message") is { } message)
            message.Alignment = AgreementPanelParts.UpperStart;
        foreach ((var age, var changed) in new[] { (Above, aboveChanged), (Child, childChanged) })
        {
            if (Find<Toggle>(age + ".Select") is not { } toggle)
                continue;
            // Old handlers go first, so that the reset below calls none of them and repeated calls
            // of Prepare don't pile them up.
            toggle.ValueChanged.Clear();
            SetAge(age, false);
            toggle.ValueChanged.Add(changed);
        }
        RightToLeft.PlaceLast(ForAll?.Transform, RightToLeft.IsOn);
        ForAll?.ValueChanged.Clear();
        ForAll?.SetSilently(false);
        ForAll?.ValueChanged.Add(ChangePolicyCheckboxState);
    }

    public void Write(ORNAgreementSigningFile? file, List<ORNAgreementSigningOption>? options, Action<string> linkTouched)
    {
        PanelParts.Write(Find<Text>("Title"), file?.LocalizedTitle);
        PanelParts.Write(Find<Text>("Message"), "\n" + file?.LocalizedCaption);
        PanelParts.Write(Find<Text>("Agree.Action.Text"), file?.LocalizedActionSign);
        PanelParts.Write(Find<Text>("All.PolicyCheckbox.Label"), file?.LocalizedAgreeAllPolicies);
        // null ticks nothing, so the boxes start off. Show sets that silently, which is why the
        // button needs its own update afterwards.
        boxes.Show(panel.FindBelow(Names + "PolicyCheckboxes"), options, Find<Text>("Title")?.Font, null, (_, _) => UpdateAgreeButtonState(), linkTouched);
        UpdateAgreeButton();
    }

    public void WriteAges(ORNAgreementSigningGuardianVerification? verification)
    {
        if (verification?.GuardianVerificationAboveAdolescence is { } above)
            PanelParts.Write(Find<Text>(Above + ".Select.Label"), above.lable);
        if (verification?.GuardianVerificationChildhood is { } child)
            PanelParts.Write(Find<Text>(Child + ".Select.Label"), child.lable);
    }

    /// <summary>
    /// Sets this one age only. The other age and the sign button are left to the caller, who can
    /// refresh the button with UpdateAgreeButtonState.
    /// </summary>
    public void SetAge(string age, bool isChosen)
    {
        AgreementPanelParts.SetPicture(Find<Image>(age), load(ageBackground(isChosen)));
        if (Find<Text>(age + ".Select.Label") is { } label)
            label.Color = !isChosen ? Color.Black : isYellow() ? new Color(1, 0.58f, 0.18f) : new Color(0.41f, 0.59f, 0.82f);
        if (Find<Toggle>(age + ".Select") is { } toggle)
            toggle.IsOn = isChosen;
    }

    public void UpdateAgreeButtonState()
    {
        // Silently, or ChangePolicyCheckboxState would copy this state to all boxes. With the
        // required box ticked and an optional one not, the box for everything goes on and the
        // optional one stays off.
        ForAll?.SetSilently(HasAgreedAllRequired);
        UpdateAgreeButton();
    }

    /// <param name="fault">What is missing; null for a required box, which the player sees by himself.</param>
    public bool CanSign(out string? fault)
    {
        // With a required box and the age both missing, fault is null and the result still false,
        // so callers must go by the result.
        fault = HasAgreedAllRequired && !HasAge ? "请勾选年龄项" : null;
        return HasAgreedAllRequired && HasAge;
    }

    private void ChangePolicyCheckboxState(bool isOn)
    {
        // Silently, or each box would call UpdateAgreeButtonState and set the box for everything
        // from a half-changed list. Optional boxes follow too.
        foreach ((var box, _) in boxes.All)
            box.SetSilently(isOn);
        UpdateAgreeButton();
    }

    private void UpdateAgreeButton()
    {
        if (Find<Button>("Agree.Action") is not { } button)
            return;
        var canSign = HasAge && HasAgreedAllRequired;
        var style = signStyle();
        button.Interactable = canSign;
        AgreementPanelParts.SetPicture(button.GetComponent<Image>(), load((canSign ? style.BackgroundPath : style.BackgroundDisabledPath)!));
        if (Find<Text>("Agree.Action.Text") is { } label)
            label.Color = canSign ? style.TextColor : style.TextDisabledColor;
    }

    /// <summary>
    /// A toggle that the template lacks counts as not chosen.
    /// </summary>
    private bool IsChosen(string age) => Find<Toggle>(age + ".Select") is { IsOn: true };

    private T? Find<T>(string name) where T : Component => AgreementPanelParts.Find<T>(panel, Names + name);
}
