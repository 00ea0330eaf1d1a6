using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Sdk.Account;
using Brimhold.Sdk.Foundation.Web;
using ORN.Base.Foundation.UI.Framework;
using ORN.Core.UI;

namespace Brimhold.Sdk.Tests.Account;

/// <summary>A player with a screen, on which he signs in at the realm's pages.</summary>
internal sealed class SignInStage : IDisposable
{
    public SignInStage()
    {
        Game = new AccountStage();
        PanelWorkshop.Prepare(UiStage.MakeCanvas("Canvas", null).GameObject, "en");
        Guest = Game.Start();
    }

    public AccountStage Game { get; }

    /// <summary>The player of this device.</summary>
    public string Guest { get; }

    /// <summary>What the game has heard of sign-ins, in their order.</summary>
    public List<string> Heard => Game.Heard;

    public static ORNAccountManagementGuidelineImpl Guideline => AccountStage.Module.Guideline;

    public static GameObject? Page => GameObject.Find("ORNCommonBrower.Browser.GUI");

    public void Dispose() => Game.Dispose();

    public static string Address => Page!.GetComponent<ORNBrowserView>()!.GetUrl();

    /// <summary>The cross at the page's corner.</summary>
    public static void Close() => GameObject.Find("ORNCommonBrower.Panel.Close")!.GetComponent<Button>()!.Clicked.Raise();

    /// <summary>Waits for a page that has such a link, and follows it.</summary>
    /// <param name="follows">false only reads the page</param>
    public void Choose(string link, bool follows = true)
    {
        ORNHyperlinkText? Find() => Page?.GetComponentsInChildren<ORNHyperlinkText>().FirstOrDefault(text => text.text.Contains(link) && text.Links.Count > 0);
        Game.Kernel.Stage.Until(() => Find() != null, link);
        if (!follows)
            return;
        var label = Find()!;
        label.onHrefClick.Raise(label.Links[0].name);
    }

    /// <summary>As if a page led the player there by itself.</summary>
    public void Lead(string address) => Page!.GetComponent<ORNBrowserView>()!.SetUrl(address);
}
