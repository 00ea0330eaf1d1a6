using System;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Sdk.Account;
using Brimhold.Sdk.Agreement;
using Brimhold.Sdk.Tests.Foundation.Ui;
using ORN.Core.Components.Session;
using ORN.Core.Error;
using ORN.Framework;

namespace Brimhold.Sdk.Tests.Account.Ui;

/// <summary>A guest before the account panels, with hands that touch them. He signs in to other platforms under any name he likes.</summary>
internal sealed class AccountPanelStage : IDisposable, ORNThirdAccountProfileDelegate, ORNAccountManagerUIListener, ORNAccountUIOptionalListener
{
    private readonly PanelStage panels;

    public AccountPanelStage(string language = "en", int width = 720, int height = 1280)
    {
        Game = PanelStage.IsSeen ? new AccountStage(width, height) : new AccountStage();
        var ui = new UiStage(Game.Kernel.Stage);
        Guest = Game.Start();
        panels = new PanelStage(ui, language);
        Game.Kernel.Kungfu.PrepareMarloAccountUI(
            new() { [ORNLoginType.GooglePlus] = this, [ORNLoginType.ORNAccount] = new ORNAccountProfileDelegateImpl(), [ORNLoginType.Guest] = new ORNDeviceAccountProfileDelegateImpl() }, null);
        Ui.SetAccountManagerUIListener(this);
        Ui.SetAccountOptionalListener(this);
    }

    public AccountStage Game { get; }

    /// <summary>The player of this device.</summary>
    public string Guest { get; }

    /// <summary>Under which the player signs in next; null when he turns back.</summary>
    public string? Name { get; set; } = "anna";

    public static ORNAccountUIImpl Ui => ModulesManager.ShareInstance().GetAccountUI();

    public static string Player => AccountStage.Session.GetUserId();

    public void Dispose() => Game.Dispose();

    public void Seconds(float seconds) => panels.Seconds(seconds);

    public void Picture(string name) => panels.Picture(name);

    /// <summary>Waits until it can be seen, and has come to rest.</summary>
    public GameObject Await(string name)
    {
        Game.Kernel.Stage.Until(() => GameObject.Find(name) != null, name);
        Seconds(0.4f);
        return GameObject.Find(name)!;
    }

    public void Touch(string name)
    {
        panels.Touch(Await(name));
        Seconds(0.4f);
    }

    /// <summary>Touches the button that has this text.</summary>
    public void Choose(string text)
    {
        Game.Kernel.Stage.Until(() => Button() != null, text);
        Seconds(0.4f);
        panels.Touch(Button()!);
        Seconds(0.4f);

        GameObject? Button() => GameObject.FindAll<Button>().FirstOrDefault(button => button.GetComponentsInChildren<Text>().Any(label => label.text == text))?.GameObject;
    }

    public static string? Text(string name) => GameObject.Find(name)?.GetComponent<Text>()?.text;

    /// <summary>What the game has heard since it was asked last.</summary>
    public string Heard()
    {
        var all = string.Join(", ", Game.Heard);
        Game.Heard.Clear();
        return all;
    }

    void ORNThirdAccountProfileDelegate.Get(ORNThirdAccountProfileResultDelegate? resultDelegate)
    {
        if (Name == null)
        {
            resultDelegate!(ORNThirdPartyAccountProfileResult.Canceled, null);
            return;
        }
        var profile = new ORNGoogleAccountAuthenticationProfile();
        profile.SetToken(Name + ".1");
        resultDelegate!(ORNThirdPartyAccountProfileResult.Success, profile);
    }

    void ORNAccountManagerUIListener.OnLoggedIn(ORNSession session, ScenarioOnLogin scenario) => Game.Heard.Add($"{scenario} to {session.GetUserId()}");
    void ORNAccountManagerUIListener.OnRealNameVerificationStateUpdated(ORNRealNameVerificationState state) => Game.Heard.Add($"{state}");
    void ORNAccountUIOptionalListener.OnLoginFailed(ORNError error, ScenarioOnLogin scenario) => Game.Heard.Add($"{scenario} failed {error.GetReadableUniqueCode()}");
    void ORNAccountUIOptionalListener.OnBinded() => Game.Heard.Add("bound");
    void ORNAccountUIOptionalListener.OnBindingFailed() => Game.Heard.Add("not bound");
}
