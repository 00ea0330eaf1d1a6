using System;
using Brimhold.Engine;
using ORN.Foundation.Log;

namespace ORN.Base.Foundation.UI.Framework;

/// <summary>A title, a message, and one button or two. It lives on a <see cref="SimpleErrorDialogBackground"/>.</summary>
public class ORNSimpleErrorDialog : ORNUIModuleBaseBehaviour
{
    public const string RootNodeName = "ErrorTipDialogRoot";

    private const string TAG = "ORNSimpleErrorDialog";
    private const int SmallestMessage = 22;
    private const string titleLabelName = "ErrorTipDialog.Title", messageTextName = "ErrorTipDialog.Message";
    private const string closeButtonName = "ErrorTipDialog.Close", okButtonName = "ErrorTipDialog.OK";
    private const string leftButtonName = "ErrorTipDialog.Left", rightButtonName = "ErrorTipDialog.Right";

    // A template may name its parts itself.
    [Stored] private Text? titleLabel;
    [Stored] private Text? messageText;
    [Stored] private Button? closeButton;
    [Stored] private Button? okButton;
    [Stored] private Button? leftButton;
    [Stored] private Button? rightButton;
    private ORNSimpleErrorDialogProvider? provider;

    protected override ORNAnimatorControllerInfo AnimatorControllerInfo { get; } = new() { EnterStateName = "ErrorTipDialog_Enter", ExitStateName = "ErrorTipDialog_Exit" };

    public void SetProvider(ORNSimpleErrorDialogProvider? provider) => this.provider = provider;

    /// <summary>Its background gets the back key and asks it.</summary>
    public override ORNUIPriority GetUIPriority() => ORNUIPriority.Invalid;

    public override ORNBackKeyHandler? GetUIBackKeyHandler() => null;

    public void OnCloseClick() => Answer(provider?.CloseAction);

    public void OnOkClick() => Answer(provider?.OKButtonAction);

    public void OnLeftClick() => Answer(provider?.LeftButtonAction);

    public void OnRightClick() => Answer(provider?.RightButtonAction);

    /// <returns>always true: the key goes no further, whether it closes the dialog or not</returns>
    public bool OnBackKey()
    {
        if (provider is not { CanHandleBackKey: false })
            OnCloseClick();
        return true;
    }

    protected override void OnBindObject()
    {
        UniformLogger.Info(TAG, "Start");
        titleLabel = BindGameObject(titleLabel, titleLabelName);
        closeButton = BindGameObject(closeButton, closeButtonName);
        messageText = BindGameObject(messageText, messageTextName);
        okButton = BindGameObject(okButton, okButtonName);
        leftButton = BindGameObject(leftButton, leftButtonName);
        rightButton = BindGameObject(rightButton, rightButtonName);
    }

    protected override void OnBindData()
    {
        if (provider == null)
        {
            UniformLogger.Error(TAG, "There is no provider to update view.");
            return;
        }
        UniformLogger.Info(TAG, $"title: {provider.Title}, message: {provider.Message}");
        var hasTwo = provider.LeftButtonAction != null || provider.RightButtonAction != null;
        Set(closeButton, !provider.HideCloseButton, OnCloseClick);
        Set(okButton, !hasTwo, OnOkClick);
        Set(leftButton, hasTwo, OnLeftClick);
        Set(rightButton, hasTwo, OnRightClick);
        if (titleLabel)
            titleLabel.text = provider.Title ?? "";
        if (messageText)
            messageText.text = provider.Message ?? "";
        SetLabel(leftButton, provider.LeftButtonLabel, "Common_Prompt_Action_Confirm");
        SetLabel(rightButton, provider.RightButtonLabel, "Common_Prompt_Action_Cancel");
        SetLabel(okButton, provider.OKButtonLabel, "Common_Prompt_Action_Confirm");
        if (provider.IsRightStressed && leftButton && rightButton)
            ExchangeLooks(leftButton.GameObject, rightButton.GameObject);
    }

    protected override void UpdateLayout()
    {
        base.UpdateLayout();
        KeepOnScreen();
    }

    protected override void OnShown()
    {
        base.OnShown();
        LayoutRebuilder.RebuildNow(Transform as RectTransform);
    }

    protected override void OnClosed() => provider?.DismissAction?.Invoke();

    /// <summary>Under a very long message its buttons would lie below the screen, so it is written smaller.</summary>
    private void KeepOnScreen()
    {
        var dialog = (RectTransform)Transform;
        if (!messageText || dialog.Parent is not RectTransform screen)
            return;
        LayoutRebuilder.RebuildNow(dialog);
        var tooHigh = dialog.Rect.height - screen.Rect.height * 0.94f;
        if (tooHigh <= 0 || messageText.GetComponent<LayoutElement>() is not { } room)
            return;
        (room.MinHeight, room.PreferredHeight) = (0, messageText.RectTransform.Rect.height - tooHigh);
        (messageText.BestFit, messageText.BestFitMaxSize, messageText.BestFitMinSize) = (true, messageText.FontSize, SmallestMessage);
    }

    /// <summary>The first answer counts: while the dialog goes its buttons can still be seen, and touched.</summary>
    private void Answer(Action? action)
    {
        if (IsClosing || !GameObject.ActiveSelf)
            return;
        CloseUIPanel();
        action?.Invoke();
    }

    private static void Set(Button? button, bool isThere, Action onClick)
    {
        if (!button)
            return;
        button.GameObject.SetActive(isThere);
        button.Clicked.Clear();
        button.Clicked.Add(onClick);
    }

    private static void ExchangeLooks(GameObject left, GameObject right)
    {
        if (left.GetComponent<Image>() is { } one && right.GetComponent<Image>() is { } other)
            (one.Sprite, other.Sprite) = (other.Sprite, one.Sprite);
        if (FindComponentInChildren<Text>(left) is { } label && FindComponentInChildren<Text>(right) is { } otherLabel)
            (label.Color, otherLabel.Color) = (otherLabel.Color, label.Color);
    }

    private static void SetLabel(Button? button, string? text, string usualKey)
    {
        if (button && FindComponentInChildren<Text>(button.GameObject) is { } label)
            label.text = (string.IsNullOrEmpty(text) ? GetI18NString(usualKey) : text) ?? "";
    }
}
