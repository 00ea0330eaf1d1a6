using System;
using Brimhold.Engine;
using ORN.Base.Foundation.Extensions.Components;
using ORN.Base.Foundation.UI.Framework;

namespace Brimhold.Sdk.Panels;

/// <summary>What a dialog about a permission says, and the player's two answers. Both looks have the same parts.</summary>
/// <param name="name">With which the names of the parts begin.</param>
/// <param name="labels">With which the keys of the buttons' labels begin.</param>
internal sealed record PermissionDialogParts(string name, string labels)
{
    public static readonly PermissionDialogParts Explanation = new("RationaleForShowSystemPermissionDialog", "Android_Permission_First_Dialog_");
    public static readonly PermissionDialogParts Settings = new("RationaleForGoSystemPermissionSettingsDialog", "Android_Permission_Second_Dialog_");

    public void Fill(GameObject panel, string? title, string? message, Action refuse, Action agree)
    {
        PanelParts.Write(Find<Text>(panel, ".Title"), title);
        var text = Find<Text>(panel, ".Message");
        PanelParts.Write(text, message);
        text?.GetComponent<ORNCustomizedText>()?.SetTextArbAlignment();
        PanelParts.WriteKey(Find<Text>(panel, ".Left.Text"), labels + "Left_Button_Label");
        PanelParts.WriteKey(Find<Text>(panel, ".Right.Text"), labels + "Right_Button_Label");
        PanelParts.OnClick(Find<Button>(panel, ".Left"), refuse);
        PanelParts.OnClick(Find<Button>(panel, ".Right"), agree);
    }

    private T? Find<T>(GameObject panel, string part) where T : Component => panel.FindBelow(name + part)?.GetComponent<T>();
}

/// <summary>A dialog about a permission in the SDK's own look. The back key doesn't close it.</summary>
public abstract class MarloPermissionPanel : ORNUIModuleBaseBehaviour
{
    private Action? leftClickAction, rightClickAction;
    private string? titleTextString, messageTextString;

    private protected abstract PermissionDialogParts Parts { get; }

    // Without one, what lies behind it would close.
    public override ORNBackKeyHandler? GetUIBackKeyHandler() => static () => { };

    /// <param name="shown">Called when the dialog is filled.</param>
    public void ShowData(string? title, string? message, Action refuse, Action agree, Action shown)
    {
        (titleTextString, messageTextString, leftClickAction, rightClickAction) = (title, message, refuse, agree);
        ShowUIPanel();
        shown();
    }

    protected override void OnBindObject()
    {
    }

    protected override void OnBindData() =>
        Parts.Fill(GameObject, titleTextString, messageTextString, () => Answer(leftClickAction), () => Answer(rightClickAction));

    private void Answer(Action? action)
    {
        if (IsClosing)
            return;
        CloseUIPanel();
        action?.Invoke();
    }
}

public class ORNMarloShowSystemPermissionDialogPanelBehaviour : MarloPermissionPanel
{
    private protected override PermissionDialogParts Parts => PermissionDialogParts.Explanation;
}

public class ORNMarloGotoSystemPermissionSettingsPanelBehaviour : MarloPermissionPanel
{
    private protected override PermissionDialogParts Parts => PermissionDialogParts.Settings;
}

/// <summary>A dialog about a permission that the game has placed in its scene. Going back is a refusal.</summary>
public abstract class CorlaPermissionPanel() : ScenePanel("Enter", "Leave", "AndroidPermissionPanel")
{
    private Action? leftClickAction, rightClickAction;
    private string? title, message;

    private protected abstract PermissionDialogParts Parts { get; }

    public void ShowData(string? title, string? message, Action refuse, Action agree)
    {
        (this.title, this.message, leftClickAction, rightClickAction) = (title, message, refuse, agree);
        ShowUIPanel();
    }

    public override void Close() => Answer(leftClickAction);

    protected override void Bind() => Parts.Fill(GameObject, title, message, Close, () => Answer(rightClickAction));

    /// <summary>The game has heard already.</summary>
    protected override void OnDismissed()
    {
    }

    /// <summary>The template's animator decides by itself where a trigger leads.</summary>
    protected override bool Move(Animator animator, bool isEntering)
    {
        animator.SetTrigger(isEntering ? "Enter" : "Leave");
        return true;
    }

    /// <summary>The game hears that the dialog goes before the answer, which may open the next one.</summary>
    private void Answer(Action? action)
    {
        if (!Leave())
            return;
        LifeCycle?.OnDismiss();
        action?.Invoke();
    }
}

public class ORNShowSystemPermissionDialogPanelBehaviour : CorlaPermissionPanel
{
    private protected override PermissionDialogParts Parts => PermissionDialogParts.Explanation;
}

public class ORNGotoSystemPermissionSettingsPanelBehaviour : CorlaPermissionPanel
{
    private protected override PermissionDialogParts Parts => PermissionDialogParts.Settings;
}
