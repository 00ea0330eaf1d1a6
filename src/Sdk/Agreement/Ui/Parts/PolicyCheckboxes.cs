using System.Collections.Generic;
using System;
using Brimhold.Engine;
using ORN.Base.Foundation.UI.Framework;
using ORN.Core.UI;

namespace Brimhold.Sdk.Agreement;

/// <summary>The boxes that a player ticks, made from the template's only one. Their texts hold links to the agreements.</summary>
/// <param name="names">Begins the names of the template's parts.</param>
internal sealed class PolicyCheckboxes(string names)
{
    private readonly List<(Toggle Box, ORNAgreementSigningOption Option)> boxes = [];

    /// <summary>In the order of the panel.</summary>
    public IReadOnlyList<(Toggle Box, ORNAgreementSigningOption Option)> All => boxes;

    /// <param name="area">Holds the template.</param>
    /// <param name="font">null leaves the template's.</param>
    /// <param name="ticked">By their items; nobody hears of these.</param>
    /// <param name="changed">Also hears of changes by code.</param>
    /// <param name="linkTouched">Gets the address.</param>
    public void Show(GameObject? area, List<ORNAgreementSigningOption>? options, Font? font, List<string>? ticked,
        Action<ORNAgreementSigningOption, bool> changed, Action<string> linkTouched)
    {
        foreach ((var box, _) in boxes)
        {
            if (box)
                EngineObject.DestroyNow(box.Transform.Parent!.GameObject);
        }
        boxes.Clear();
        if (area?.Transform.Find(names + "PolicyCheckbox.Item")?.GameObject is not { } template)
            return;
        template.SetActive(false);
        foreach (var option in options ?? [])
        {
            var row = EngineObject.Copy(template, template.Transform.Parent);
            row.SetActive(true);
            if (row.Transform.Find(names + "PolicyCheckbox")?.GetComponent<Toggle>() is not { } box)
                continue;
            RightToLeft.PlaceLast(box.Transform, RightToLeft.IsOn);
            if (row.Transform.Find(names + "PolicyCheckbox.Label")?.GameObject is { } label)
                Write(label, option, font, linkTouched);
            box.ValueChanged.Clear();
            box.SetSilently(ticked?.Contains(option.ItemId!) == true);
            box.ValueChanged.Add(isOn => changed(option, isOn));
            boxes.Add((box, option));
        }
    }

    /// <returns>the text of a box, with a link in the place of each agreement's name</returns>
    internal static string Label(ORNAgreementSigningOption? option, Dictionary<string, ORNHyperlinkText.ORNHyperlinkTextStyle> styles)
    {
        if (option?.agreements == null || string.IsNullOrEmpty(option.lable))
            return "";
        var text = option.lable;
        foreach ((var name, var agreement) in option.agreements)
        {
            var address = agreement?.URL ?? "";
            text = text.Replace($"#{name}#", $"<a href={address}>{agreement?.LocalizedName}</a>", StringComparison.Ordinal);
            if (agreement?.PolicyTextStyle is { } style)
                styles.TryAdd(address, new() { CustomColor = style.Color, EnableBoldface = style.Bold, EnableItalics = style.Italic });
        }
        return text;
    }

    private static void Write(GameObject label, ORNAgreementSigningOption option, Font? font, Action<string> linkTouched)
    {
        if (label.GetComponent<ORNHyperlinkText>() is not { } text)
        {
            EngineObject.DestroyNow(label.GetComponent<Text>());
            text = label.AddComponent<ORNHyperlinkText>();
        }
        if (font)
            text.Font = font;
        text.Color = new Color(0.4f, 0.4f, 0.4f);
        text.Alignment = AgreementPanelParts.MiddleStart;
        text.FontSize = 24;
        var styles = new Dictionary<string, ORNHyperlinkText.ORNHyperlinkTextStyle>();
        text.SetTextCustom(Label(option, styles));
        text.SetHyperlinkTextStyles(styles);
        text.onHrefClick.Add(linkTouched);
    }
}
