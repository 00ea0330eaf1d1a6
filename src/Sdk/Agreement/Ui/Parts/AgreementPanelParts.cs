using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using ORN.Base.Foundation.Extensions.Components;
using ORN.Base.Foundation.Helper;
using ORN.Base.Foundation.UI.Framework;
using ORN.Core.Components;
using ORN.Core.Error;
using ORN.Foundation.Helpers;

namespace Brimhold.Sdk.Agreement;

/// <summary>What all agreement panels do with their parts.</summary>
internal static class AgreementPanelParts
{
    /// <summary>What links to agreements look like on light paper, and on the dark.</summary>
    public const string OnPaper = "#666666", OnDark = "#ffffff";

    public static void ShowFailure(IORNErrorView view, ORNError error)
    {
        var texts = ComponentManager.I18NCmpt();
        view.ShowErrorMessage(texts.GetString("Common_Error_Label"), texts.GetString("Common_Operate_Fail"), error.GetReadableUniqueCode(), true);
    }

    /// <summary>Parts are looked for each time: turning a text round for a language replaces it.</summary>
    public static T? Find<T>(GameObject panel, string name) where T : Component => panel.FindBelow(name)?.GetComponent<T>();

    public static void Write(GameObject panel, string name, string? text) => PanelParts.Write(Find<Text>(panel, name), text);

    /// <summary>The question that a player is asked before he withdraws what he has signed.</summary>
    public static void WriteAlert(GameObject panel, string names, ORNAgreementTerminationAlert? alert)
    {
        Write(panel, names + "Tilte", alert?.LocalizedTitle);
        Write(panel, names + "Message", alert?.LocalizedCaption);
        Write(panel, names + "DisagreeText", alert?.LocalizedActionTerminate);
        Write(panel, names + "AgreeText", alert?.LocalizedActionDismiss);
    }

    /// <param name="isOnce">Several taps in a second count as one.</param>
    public static void OnTap(GameObject panel, string name, Action tapped, bool isOnce)
    {
        if (Find<Button>(panel, name) is not { } button)
            return;
        button.Clicked.Clear();
        if (isOnce)
            AgainstShakeClickListener.AddListener(button, tapped);
        else
            button.Clicked.Add(tapped);
    }

    /// <summary>The panel's long text, which may lie on the panel itself.</summary>
    public static ScrollView? ScrollOf(GameObject panel) => panel.GetComponentsInChildren<ScrollView>(true).FirstOrDefault();

    /// <param name="position">1 is the top.</param>
    public static void ScrollTo(GameObject panel, float position)
    {
        if (ScrollOf(panel) is not { Content: { } content } scroll)
            return;
        LayoutRebuilder.RebuildNow(content);
        scroll.StopMovement();
        scroll.VerticalPosition = position;
    }

    /// <summary>A picture that is missing leaves the template's.</summary>
    public static void SetPicture(Image? image, Sprite? picture)
    {
        if (image)
            image.Sprite = picture ?? image.Sprite;
    }

    /// <summary>Leaves only the row's template, which is never shown, and the panel's other parts: rows of an earlier time go.</summary>
    public static void ClearRows(GameObject? template, params Component?[] kept)
    {
        if (template?.Transform.Parent is not { } list)
            return;
        template.SetActive(false);
        var hasButton = false;
        foreach (var child in PanelParts.ChildrenOf(template.Transform))
        {
            if (!hasButton && child.GetComponentsInChildren<Button>(true).Length > 0)
                hasButton = true;
            else
                EngineObject.DestroyNow(child);
        }
        foreach (var child in PanelParts.ChildrenOf(list))
        {
            if (child != template && !kept.Any(part => part && part.Transform.IsChildOf(child.Transform)))
                EngineObject.DestroyNow(child);
        }
    }

    /// <summary>Shows a link to each agreement, two in a row.</summary>
    /// <param name="color">For those to which the service gives none.</param>
    public static void AddRows(GameObject? template, IEnumerable<ORNAgreement>? agreements, string color, Action<ORNAgreement> clicked)
    {
        if (!template)
            return;
        Button? link = null;
        var count = 0;
        foreach (var agreement in agreements ?? [])
        {
            if (count++ % 2 == 0)
            {
                var row = EngineObject.Copy(template, template.Transform.Parent);
                row.SetActive(true);
                link = row.GetComponentsInChildren<Button>(true).FirstOrDefault();
            }
            else if (link)
            {
                link = EngineObject.Copy(link, link.Transform.Parent);
                RightToLeft.PlaceLast(link.Transform, !RightToLeft.IsOn);
            }
            PanelParts.OnClick(link, () => clicked(agreement));
            if (link?.GetComponentsInChildren<Text>(true).FirstOrDefault() is { } label)
                WriteLink(label, agreement, color);
        }
        LayoutRebuilder.RebuildNow(template.Transform.Parent as RectTransform);
    }

    public static TextAnchor UpperStart => RightToLeft.IsOn ? TextAnchor.UpperRight : TextAnchor.UpperLeft;
    public static TextAnchor MiddleStart => RightToLeft.IsOn ? TextAnchor.MiddleRight : TextAnchor.MiddleLeft;

    private static void WriteLink(Text label, ORNAgreement agreement, string color)
    {
        var style = agreement.PolicyTextStyle;
        PanelParts.Write(label, agreement.LocalizedName);
        if (Color.TryParse(style?.Color is { Length: > 0 } own && StringHelper.IsColorString(own) ? own : color, out var parsed))
            label.Color = parsed;
        label.FontStyle = style switch
        {
            { Bold: true, Italic: true } => FontStyle.BoldItalic,
            { Bold: true } => FontStyle.Bold,
            { Italic: true } => FontStyle.Italic,
            _ => FontStyle.Normal,
        };
    }
}
