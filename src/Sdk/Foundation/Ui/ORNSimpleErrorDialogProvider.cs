using System;

namespace ORN.Base.Foundation.UI.Framework;

/// <summary>What a simple error dialog shows and does. It has either one OK button or a left and a right one.</summary>
public class ORNSimpleErrorDialogProvider
{
    private const string TAG = "ORNSimpleErrorDialogProvider";

    public string? Title { get; set; }
    public string? Message { get; set; }

    /// <summary>Empty labels take the usual words.</summary>
    public string? OKButtonLabel { get; set; }
    public string? LeftButtonLabel { get; set; }
    public string? RightButtonLabel { get; set; }

    /// <summary>Whether the right button is the one that stands out. Templates have it on the left.</summary>
    public bool IsRightStressed { get; set; }

    public Action? OKButtonAction { get; private set; }
    public Action? LeftButtonAction { get; private set; }
    public Action? RightButtonAction { get; private set; }

    /// <summary>The close button, or the back key.</summary>
    public Action? CloseAction { get; set; }

    /// <summary>The dialog is gone, however it was closed.</summary>
    public Action? DismissAction { get; set; }
    public bool DisableAutoClose { get; set; }
    public bool CanHandleBackKey { get; set; }
    public bool HideCloseButton { get; set; }

    /// <summary>Without any action everything stays as it was.</summary>
    public void SetButtonAction(Action? leftAction, Action? rightAction)
    {
        if (leftAction == null && rightAction == null)
            return;
        (LeftButtonAction, RightButtonAction, OKButtonAction) = (leftAction, rightAction, null);
    }

    public void SetButtonAction(Action? okAction) => (LeftButtonAction, RightButtonAction, OKButtonAction) = (null, null, okAction);

    public void SetMessage(string? message, string? errorCode)
    {
        FoundationLog.Debug(TAG, $"message : {message} , errorCode : {errorCode}");
        Message = GetMessageAppendErrorCode(message, errorCode);
    }

    public static string? GetMessageAppendErrorCode(string? message, string? errorCode) =>
        string.IsNullOrEmpty(errorCode) ? message : $"{message}\n({errorCode})";
}
