using System;
using System.Linq;
using Brimhold.Engine;
using ORN.Base.Foundation.Extensions.Components;

namespace Brimhold.Sdk.Agreement;

/// <summary>What the panels without boxes do in both looks: they show a text and links to the agreements, above a button that keeps them.</summary>
/// <param name="Names">Begins the names of the panel's parts.</param>
/// <param name="Row">The template of the links.</param>
/// <param name="Keep">The button with which one signs, or stays with it.</param>
internal sealed record PlainPanelParts(string Names, string Row, string Keep)
{
    public static readonly PlainPanelParts Signing = new("AgreementSigning.Signing.", "TwoAgreements", "Sign");
    public static readonly PlainPanelParts Termination = new("AgreementSigning.Signed.", "Agreements.One", "Agree");

    /// <summary>At each showing.</summary>
    public void Prepare(GameObject panel)
    {
        if (AgreementPanelParts.Find<Text>(panel, Names + "Message") is { } message)
            message.Alignment = AgreementPanelParts.UpperStart;
        AgreementPanelParts.ClearRows(FindRow(panel), [.. new[] { "Tilte", "Message", Keep, "Disagree" }.Select(name => panel.FindBelow(Names + name)?.Transform)]);
    }

    /// <param name="isYellow">Whether the template is in the light theme.</param>
    public void Show(GameObject panel, ORNAgreementSigningFile? file, bool isYellow, Action<ORNAgreement> clicked)
    {
        AgreementPanelParts.Write(panel, Names + "Tilte", file?.LocalizedTitle);
        AgreementPanelParts.Write(panel, Names + "Message", file?.LocalizedCaption);
        AgreementPanelParts.Write(panel, Names + Keep + "Text", file?.LocalizedActionSign);
        AgreementPanelParts.Write(panel, Names + "DisagreeText", file?.LocalizedActionRefuse);
        AgreementPanelParts.AddRows(FindRow(panel), file?.GetAgreements(), isYellow ? AgreementPanelParts.OnPaper : AgreementPanelParts.OnDark, clicked);
    }

    private GameObject? FindRow(GameObject panel) => panel.FindBelow(Names + Row);
}
