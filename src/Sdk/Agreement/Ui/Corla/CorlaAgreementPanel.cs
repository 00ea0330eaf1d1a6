using System;
using Brimhold.Engine;
using ORN.Base.Foundation.Extensions.Components;
using ORN.Base.Foundation.UI.Framework;

namespace Brimhold.Sdk.Agreement;

/// <summary>The base of the agreement panels that a game brings along.</summary>
/// <param name="states">The animator's states for coming and going, without "Enter" and "Exit" at their ends.</param>
/// <param name="clips">The names of their clips, in the same way.</param>
public abstract class CorlaAgreementPanel(string states, string clips) : ScenePanel(states + "Enter", states + "Exit", clips)
{
    /// <summary>Whether the template is in the light theme.</summary>
    protected bool IsYellow { get; private set; } = true;

    protected sealed override void Bind()
    {
        if (GameObject.FindBelow("StyleType")?.GetComponent<Text>()?.text is { } theme)
            IsYellow = theme == "YellowG";
        BindButtons();
        Fill();
        AgreementPanelParts.ScrollTo(GameObject, 1);
    }

    /// <summary>Gives the buttons their work.</summary>
    protected abstract void BindButtons();

    /// <summary>Has the presenter fill the panel.</summary>
    protected abstract void Fill();

    protected T? Find<T>(string name) where T : Component => AgreementPanelParts.Find<T>(GameObject, name);
    protected void Write(string name, string? text) => AgreementPanelParts.Write(GameObject, name, text);
    protected void OnTap(string button, Action tapped, bool isOnce = false) => AgreementPanelParts.OnTap(GameObject, button, () => Do(tapped), isOnce);
}
