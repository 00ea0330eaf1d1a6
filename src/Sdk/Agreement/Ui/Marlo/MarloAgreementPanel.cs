using System;
using Brimhold.Engine;
using ORN.Base.Foundation.UI.Framework;

namespace Brimhold.Sdk.Agreement;

/// <summary>
/// The base of the agreement panels in the SDK's own look. Each is a part of <see cref="MarloAgreementSigningUIContainerBehaviour"/>, which
/// closes with it.
/// </summary>
/// <param name="states">The animator's states for coming and going, without "Enter" and "Exit" at their ends.</param>
public abstract class MarloAgreementPanel(string states) : MovingSubPanel(states + "Enter", states + "Exit")
{
    protected override void UpdateLayout()
    {
        base.UpdateLayout();
        AgreementPanelParts.ScrollTo(GameObject, 1);
    }

    /// <returns>false when the panel is going already, or gone</returns>
    protected bool Leave()
    {
        if (IsClosing || !GameObject.ActiveSelf)
            return false;
        CloseUIPanel();
        return true;
    }

    protected T? Find<T>(string name) where T : Component => AgreementPanelParts.Find<T>(GameObject, name);
    protected void Write(string name, string? text) => AgreementPanelParts.Write(GameObject, name, text);
    protected void OnTap(string button, Action tapped, bool isOnce = false) => AgreementPanelParts.OnTap(GameObject, button, () => Do(tapped), isOnce);
}
